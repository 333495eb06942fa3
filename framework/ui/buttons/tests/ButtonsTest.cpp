#include "framework/ui/buttons/ArrowOptionsPanel.h"
#include "framework/ui/buttons/MessageSenders.h"
#include "framework/ui/buttons/WaysOfTaps.h"
#include "framework/ui/testing/NamesPopup.h"

namespace dawn {

class ButtonsTest : public NamesTest {};

TEST_F(ButtonsTest, DesignersHearOfTaps) {
    struct Listener : MessageReactor {
        void React(const IContextMessage& message) override {
            heard +=
                Types::NameFor(typeid(message)) + " " + ToText(message.Get<Vector3>(ContextProperty::Position).x) + " ";
        }
        std::string heard;
    };
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    auto& listener = SceneObject::Create("Listener").Add<Listener>();
    Find("helpButton")->Add<ButtonMessageSender>().gate.gate = &listener;
    Pass();
    Tap("helpButton");
    EXPECT_EQ(listener.heard, "ButtonClickMessage 0 ");
    listener.heard.clear();
    SceneObject::Create("Taps").Add<AnyClickAtAllReactor>().reactor = &listener;
    Input::Get().Tap({540, 1});
    Pass();
    EXPECT_EQ(listener.heard, "EmptyContextMessage 540 ");
}

TEST_F(ButtonsTest, TapsGoOnToWhatLiesBelow) {
    SceneObject& root = Canvas::Create("canvas").Owner();
    Button& card = Widgets::TextButton("card", root);
    Widgets::SetSize(card.Owner(), {400, 400});
    Image& picture = Widgets::Picture("picture", card.Owner(), 200);
    Button& own = picture.Owner().Add<Button>();
    int taps = 0, ownTaps = 0;
    card.Clicks().Subscribe(life, [&] { ++taps; });
    own.Clicks().Subscribe(life, [&] { ++ownTaps; });
    const auto tap = [&] {
        Pass(0.1);
        Input::Get().Tap(Screen::Get().ToPixel(picture.Owner().Rect()->WorldRect().Center()));
        Pass(0.1);
        return std::pair(ownTaps, taps);
    };
    EXPECT_EQ(tap(), std::pair(1, 0));
    picture.Owner().Add<TapForwarder>();
    EXPECT_EQ(tap(), std::pair(2, 1));
}

}  // namespace dawn

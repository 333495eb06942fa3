/*
 * Taps buttons on screens and checks what follows: messages sent, screens opened or closed, looks
 * switched. DesignedButtonsTest writes a layout for a popup with one button, so components are set
 * up by layout text and reached through Tap; the cases of ButtonCasesTest differ in that layout
 * and in the screens expected to be open afterwards. Tests on the plain fixture add their
 * components in code.
 */
#include "framework/ui/buttons/ArrowOptionsPanel.h"
#include "framework/ui/buttons/ButtonActions.h"
#include "framework/ui/buttons/MessageSenders.h"
#include "framework/ui/buttons/WaysOfTaps.h"
#include "framework/ui/skins/SkinSwitcher.h"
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
    // The sender subscribes to the button in its OnStart, so it needs this pass before the tap.
    Pass();
    Tap("helpButton");
    // One message, though the sender both subscribes to the button and handles pointer clicks; 0
    // stands for the position it doesn't carry.
    EXPECT_EQ(listener.heard, "ButtonClickMessage 0 ");
    listener.heard.clear();
    SceneObject::Create("Taps").Add<AnyClickAtAllReactor>().reactor = &listener;
    Input::Get().Tap({540, 1});
    Pass();
    EXPECT_EQ(listener.heard, "EmptyContextMessage 540 ");
}

// Screens whose buttons do only what their layout says.
class NumberPopup : public UIElement<int> {
    void OnShow(int) override {}
};
class PlainView : public UIElement<> {
    void OnShow() override {}
};
class DesignedPopup : public UIElement<> {
public:
    Handle<Button> someButton;
    void Describe(Fields& fields) override { FIELDS(someButton); }

private:
    void OnShow() override {}
};

class DesignedButtonsTest : public ScreenTest {
protected:
    UIElementBase& OpenWith(const std::string& layout) {
        AddScreen<DesignedPopup>(Types::Get(), Screens::HowToPopup);
        AddScreen<NumberPopup>(Types::Get(), Screens::Tutorial);
        // May stand beside another screen, so it opens over the popup without `force`, while
        // Tutorial has to wait.
        AddScreen<PlainView>(Types::Get(), Screens::GameTabs, {.allowOther = true});
        Assets::Get().AddText("designed.json5", "{ Layout: { DesignedPopup: {" + layout + "} } }");
        return *Open(Screens::HowToPopup);
    }
};
static std::string OnTheButton(const std::string& with) { return "parts: { someButton: { with: [" + with + "] } }"; }

struct ButtonCase {
    std::string layout, open;
};
class ButtonCasesTest : public DesignedButtonsTest, public testing::WithParamInterface<ButtonCase> {};

TEST_P(ButtonCasesTest, OpenAndCloseWhatTheLayoutSays) {
    OpenWith(GetParam().layout);
    Tap("someButton");
    std::string open;
    for (const auto& element : ui.ActiveElements()) {
        // A number follows the name where a context was given: Tutorial shown with 3 reads
        // `Tutorial3`, while the popup itself has none.
        open += NameOf(element->Type()) + (element->Context() ? ToText(element->Context().Get<int>()) : "") + " ";
    }
    EXPECT_EQ(open, GetParam().open) << GetParam().layout;
}

static ButtonCase With(const std::string& with, const char* open) { return {OnTheButton(with), open}; }
// Without `force`, Tutorial stays shut while the popup is open. A screen named by its class has no
// id, hence Unknown, and gets the default number 0. HideInvoker does nothing on the button, whose
// object holds no screen; in the last case it sits on the popup, names the button, and closes the
// popup.
INSTANTIATE_TEST_SUITE_P(
    All, ButtonCasesTest,
    testing::Values(
        With(R"({ class: "ShowElementsButton", elementType: "Tutorial" })", "HowToPopup "),
        With(R"({ class: "ShowElementsButton", elementType: "Tutorial", force: true, context: 3 })",
             "HowToPopup Tutorial3 "),
        With(R"({ class: "ShowElementsButton", elementInfo: "NumberPopup", force: true })", "HowToPopup Unknown0 "),
        With(R"({ class: "HideAndShowButton", hideElement: "HowToPopup", showElement: "Tutorial", context: 2 })",
             "Tutorial2 "),
        With(R"("HideOnButton")", ""), With(R"("HideOnPointerClick")", ""), With(R"("HideOnPointerDown")", ""),
        With(R"("HideInvoker")", "HowToPopup "),
        With(R"({ class: "GenericInputHandler", elementType: "GameTabs" })", "HowToPopup GameTabs "),
        ButtonCase{R"(with: [{ class: "HideInvoker", hideButton: "someButton" }])", ""}),
    [](const auto& each) { return std::to_string(each.index); });

TEST_F(DesignedButtonsTest, EachClickSwitchesOnceHoweverManyListen) {
    OpenWith(OnTheButton(R"({ class: "OnOffButton", selected: true, on: { scale: 1.5 }, off: { scale: 0.5 } })"));
    SceneObject& object = *Find("someButton");
    EXPECT_EQ(object.LocalScale().x, 1.5f);
    std::string heard;
    for (int i = 0; i < 2; ++i)
        object.Get<OnOffButton>()->Selected().Subscribe(life, [&](bool isOn) { heard += isOn ? "on " : "off "; });
    // Both subscribers heard the present state on subscribing, hence `on on`. This tap switches
    // once and both hear `off`; were the switch made per listener, it would be back on.
    Tap("someButton");
    EXPECT_EQ(heard, "on on off off ");
    EXPECT_EQ(object.LocalScale().x, 0.5f);
}

TEST_F(DesignedButtonsTest, ASwitcherFollowsItsButton) {
    OpenWith(OnTheButton(R"("SkinSwitcher", { class: "SkinTransition", normalSkin: 1, pressedSkin: 2 })"));
    SceneObject& object = *Find("someButton");
    const Vector2 pixel = Screen::Get().ToPixel(object.Rect()->WorldRect().Center());
    // The comma lets a pass go by before the index is read, so the switcher has had time to
    // follow.
    const auto skin = [&] { return Pass(), object.Get<SkinSwitcher>()->Index(); };
    EXPECT_EQ(skin(), 1);
    Input::Get().PointerDown(pixel);
    EXPECT_EQ(skin(), 2);
    Input::Get().PointerUp(pixel);
    EXPECT_EQ(skin(), 1) << "although the pointer is still over it";
    object.Get<Button>()->SetInteractable(false);
    EXPECT_EQ(skin(), 1);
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
    // Running totals, the picture's own first: the second tap adds one to both, since the
    // forwarder doesn't take the tap from the button beside it.
    EXPECT_EQ(tap(), std::pair(2, 1));
}

}  // namespace dawn

/*
 * Checks how the city screen copes with too many buttons, an idle player and a generator without
 * water. Twelve extra token panels enter the global panel list before the city is set up, so the
 * view has more than it can fit, and the old list returns when the test ends. Each test acts
 * through taps, time or the data, then searches the view or the readable text for the outcome.
 */
#include "game/account/AccountScreenIds.h"
#include "game/app/tests/CityTest.h"
#include "game/modules/MainModule.h"
#include "game/screens/city/GameView.h"

namespace dawn {

// More tokens than there is room for.
struct ManyButtons {
    template <int N>
    struct Extra : ScreenButton {
        Extra() {
            screen = Screens::Settings;
            picture.guid = "🎁";
            caption.key = "Extra";
        }
        void OnShow() override {
            ScreenButton::OnShow();
            Owner().SetName("extra" + std::to_string(N));
        }
    };
    template <int... N>
    static void Add(std::integer_sequence<int, N...>) {
        (GameViewPanels().push_back({GameViewPlace::Token, GameViewPriorities::Feature + 1 + N,
                                     [] { return std::shared_ptr<UIElementBase>(std::make_shared<Extra<N>>()); }}),
         ...);
    }
    // The sequence gives N from 0 to 11 and each priority is Feature + 1 + N, so extra11 ranks
    // highest of the twelve and extra0 lowest.
    ManyButtons() { Add(std::make_integer_sequence<int, 12>()); }
    ~ManyButtons() { GameViewPanels() = before; }
    // Copied before the constructor body runs, so it holds the list without the extras.
    std::vector<GameViewPanel> before = GameViewPanels();
};

// ManyButtons has to stay the first base: it is built before CityTest and destroyed after it.
class GameViewTest : ManyButtons, public CityTest {
protected:
    // Whether a tap would reach the widget.
    bool IsInReach(const std::string& name) {
        SceneObject* object = nullptr;
        ui.GetActiveUiElement<GameView>()->Owner().Walk([&](SceneObject& one) {
            if (one.IsActive() && one.Name() == name) object = &one;
            return !object;
        });
        return object != nullptr;
    }
};

TEST_F(GameViewTest, ButtonsForWhichThereIsNoRoomWaitBehindAnother) {
    EXPECT_TRUE(IsInReach("storeButton"));
    EXPECT_TRUE(IsInReach("extra11")) << "the most important of them";
    EXPECT_FALSE(IsInReach("extra0"));
    DoubleClick("moreButton");
    EXPECT_TRUE(IsInReach("extra0"));
    const Rect drawer = Find("drawer")->Rect()->WorldRect();
    EXPECT_LE(Screen::Get().ToPixel({drawer.Right(), drawer.y}).x, Screen::Get().PixelSize().x);
    Input::Get().Tap({540, 2190});
    Pass();
    EXPECT_FALSE(IsInReach("extra0"));

    // Whoever is sent to it gets there.
    Tap("extra0");
    EXPECT_TRUE(ui.IsShowing(Screens::Settings));
    ui.HideUiElement(Screens::Settings);
    Pass();

    // With room again, they come back in their order.
    for (int i = 11; i > 1; --i) {
        // Hides ten of the twelve, extra11 down to extra2, so that extra1 and extra0 fit.
        if (SceneObject* extra = Find("extra" + std::to_string(i))) extra->SetActive(false);
    }
    Pass();
    EXPECT_FALSE(IsInReach("moreButton"));
    EXPECT_TRUE(IsInReach("extra0"));
    EXPECT_GT(Find("extra0")->Position().x, Find("extra1")->Position().x);
}

TEST_F(GameViewTest, QuestsShineForWhoeverDoesNothing) {
    Input::Get().Tap({540, 2190});
    // Counted from the tap, the shine must still be absent after 6 and present after 8.
    Pass(6);
    EXPECT_FALSE(IsInReach("shineBackground"));
    Pass(2);
    EXPECT_TRUE(IsInReach("shineBackground"));
    Input::Get().Tap({540, 2190});
    Pass();
    EXPECT_FALSE(IsInReach("shineBackground"));
}

TEST_F(GameViewTest, WhoseGeneratorRunsDryIsToldWhyItGetsHot) {
    auto& generator = *MainModuleController::Current();
    const std::string news = "The generator has stopped";
    generator.SetActive(true);
    generator.SetActive(false);
    Pass(1);
    EXPECT_FALSE(CanRead(news)) << "that was the player";
    generator.SetActive(true);
    Data(Currency::Water)->TrySpend(Data(Currency::Water)->Amount(), {});
    // Bounded, so that a generator that keeps running fails the check below instead of hanging the
    // test.
    for (int i = 0; i < 60 && generator.Active(); ++i) Pass(1);  // it drinks once an hour of the city
    Pass(1);
    EXPECT_FALSE(generator.Active());
    EXPECT_TRUE(CanRead(news));
}

}  // namespace dawn

/*
 * Plays through how screens behave together: what closes them, which lies on top, how they come
 * and go, and where tips and notches put things. Most tests open the popup of NamesTest, let time
 * pass and read the state of the UiManager or the place of an object. Time only moves through
 * Pass(), so the waits between steps decide which phase of a transition is seen. The tests for
 * aligning and the safe area need no screens and make their own Frame and World.
 */
#include "framework/ui/Aligners.h"
#include "framework/ui/ElementTransition.h"
#include "framework/ui/Highlight.h"
#include "framework/ui/SafeArea.h"
#include "framework/ui/Screens.h"
#include "framework/ui/TakenPlaces.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/popups/TechMessages.h"
#include "framework/ui/testing/NamesPopup.h"

namespace dawn {

class ScreensTest : public NamesTest {};

TEST_F(ScreensTest, ScreensCloseByTheirButtonAndTheBackButton) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    Tap("close");
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup));
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    Input::Get().KeyDown(Key::Escape);
    Pass();
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup));
}

TEST_F(ScreensTest, ATapBesideAWindowClosesItAndOneOnItDoesNot) {
    ui.ShowUiElement(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    // Kept short on purpose, so that the first tap comes while the window is still new. Open()
    // would have waited half a second.
    Pass(0.1);
    const Rect window = Find("window")->MakeRect().WorldRect();
    const auto tap = [this](Vector2 place) {
        Input::Get().PointerDown(Screen::Get().ToPixel(place));
        Pass(0.1);
        Input::Get().PointerUp(Screen::Get().ToPixel(place));
        Pass();
    };
    // 40 units below the lower edge of the window, as y grows upwards.
    const Vector2 beside{window.Center().x, window.y - 40};
    tap(beside);
    EXPECT_TRUE(ui.IsShowing(Screens::HowToPopup)) << "that was meant for what lay there a moment ago";
    Pass(0.5);
    // Just inside the left edge, 12 units in and halfway up.
    tap({window.x + 12, window.Center().y});
    EXPECT_TRUE(ui.IsShowing(Screens::HowToPopup));
    ShowNotification({}, "Somebody waves");
    Pass(0.1);
    // Order 1000 puts this canvas over the popup. The same tap is tried again below with order 0,
    // so that nothing but the order makes the difference.
    SceneObject& words = Canvas::Create("words", 1000).Owner();
    words.Add<CoversSigns>();
    tap(beside);
    EXPECT_TRUE(ui.IsShowing(Screens::HowToPopup)) << "that was meant for what a guide says over it";
    words.Get<Canvas>()->order = 0;
    tap(beside);
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup)) << "neither what it covers nor what is only read is in the way";
}

// Opens a message box, a confirmation and the message box again, then follows what is left after
// each press of the back button.
TEST_F(ScreensTest, TheBackButtonConcernsTheTopmostWindow) {
    // The names of all active elements in their order, each followed by a space.
    const auto open = [&] {
        std::string names;
        for (const auto& element : ui.ActiveElements()) names += NameOf(element->Type()) + " ";
        return names;
    };
    const auto press = [&] {
        Input::Get().KeyDown(Key::Escape);
        Pass();
        return open();
    };
    Open(Screens::MessageBox, MessageBoxInfo{"A", "B"}, {.force = true});
    Open(Screens::ConfirmationScreen, Confirmation{"C", "D"}, {.force = true});
    // The type is open already, so this brings the same box back to the top instead of adding a
    // second one. That is why one press leaves the confirmation alone.
    Open(Screens::MessageBox, MessageBoxInfo{"E", "F"}, {.force = true});
    EXPECT_EQ(press(), "ConfirmationScreen ") << "it has come to the top again";
    Open(Screens::TechMessageScreen, TechMessageContext{}, {.force = true});
    // Both presses must leave the list as it was: the tech message doesn't close, and it also
    // keeps the press from the confirmation below it.
    EXPECT_EQ(press() + press(), "ConfirmationScreen TechMessageScreen ConfirmationScreen TechMessageScreen ")
        << "it has no way out";
    ui.HideUiElement(Screens::TechMessageScreen);
    EXPECT_EQ(press(), "");
}

TEST_F(ScreensTest, HighlightsLieAboveEverything) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    SceneObject& button = *Find("helpButton");
    Open(Screens::MessageBox, MessageBoxInfo{"Over it", "", ""}, {.force = true});
    // Stays valid for all three checks, since lifting the button changes what it is drawn over but
    // not its place.
    const Vector2 pixel = Screen::Get().ToPixel(button.MakeRect().WorldRect().Center());
    EXPECT_FALSE(Screen::Get().Find(pixel)->IsBelow(button));
    PlaceOnTop(button);
    EXPECT_TRUE(Screen::Get().Find(pixel)->IsBelow(button));
    CancelPlaceOnTop(button);
    EXPECT_FALSE(Screen::Get().Find(pixel)->IsBelow(button));
}

// Runs the lift on a button that was given its own canvas and on the popup itself. Cancelling has
// to restore the order that was there before.
TEST_F(ScreensTest, AHighlightWithACanvasOfItsOwnGoesBackToItsPlace) {
    SceneObject& popup = Open(Screens::HowToPopup, std::vector<std::string>{"Anna"})->Owner();
    SceneObject& button = *Find("helpButton");
    button.Add<Canvas>();
    const Vector2 pixel = Screen::Get().ToPixel(button.MakeRect().WorldRect().Center());
    const auto isOnTop = [&] { return Screen::Get().Find(pixel)->IsBelow(button); };
    for (SceneObject* lifted : {&button, &popup}) {
        SCOPED_TRACE(lifted->Name());
        Open(Screens::MessageBox, MessageBoxInfo{"Over it", "", ""}, {.force = true});
        PlaceOnTop(*lifted);
        // Lifting twice must not make the raised order count as the original one: a single cancel
        // has to undo both.
        PlaceOnTop(*lifted, 500);
        EXPECT_TRUE(isOnTop());
        CancelPlaceOnTop(*lifted);
        EXPECT_FALSE(isOnTop());
        // With the message box gone, the button must be reachable again in its normal place, which
        // shows that the cancel didn't leave it too low.
        ui.HideUiElement(Screens::MessageBox);
        Pass();
        EXPECT_TRUE(isOnTop());
    }
    // Here the popup is opened again while it is lifted. Cancelling the old lift must then not
    // push it back under the message box.
    Open(Screens::MessageBox, MessageBoxInfo{"Over it", "", ""}, {.force = true});
    PlaceOnTop(popup);
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    CancelPlaceOnTop(popup);
    EXPECT_TRUE(isOnTop()) << "it was shown anew meanwhile";
}

// The place is the middle of the tip's edge that faces the anchor, 20 units away from it. For the
// first case that is x = 450, the anchor's centre, and y = 900 + 100 + 20 = 1020.
TEST(AlignTest, ATipGoesWhereThereIsRoom) {
    Frame frame;
    World world;
    SceneObject& tip = SceneObject::Create("tip");
    tip.MakeRect().sizeDelta = {200, 100};
    const Rect screen{0, 0, 1000, 2000};
    struct Case {
        Rect anchor;
        AlignMode wanted, expected;
        Vector2 place;
    };
    // In the second case the tip would reach 2000 + 20 + 100, past the top of the screen, so it
    // goes below, at 1900 - 20 = 1880. In the third there is no room to the left, so it goes on
    // top; centred on x = 50 it would start at -50, so it is moved to the margin of 10, which puts
    // its centre at 10 + 100 = 110.
    for (const Case& c : {Case{{400, 900, 100, 100}, AlignMode::Top, AlignMode::Top, {450, 1020}},
                          Case{{400, 1900, 100, 100}, AlignMode::Top, AlignMode::Bottom, {450, 1880}},
                          Case{{0, 900, 100, 100}, AlignMode::Left, AlignMode::Top, {110, 1020}},
                          Case{{0, 900, 100, 100}, AlignMode::Right, AlignMode::Right, {120, 950}}}) {
        EXPECT_EQ(AlignUtility::AlignElement(tip, screen, c.anchor, 20, 10, c.wanted), c.expected);
        EXPECT_EQ(Vector2(tip.Position().x, tip.Position().y), c.place);
    }
}

TEST(SafeAreaTest, NothingLiesBelowTheNotch) {
    struct Case {
        Vector2 window;
        float notch;  // in pixels
        int offset;   // in units
    };
    // Offsets are in canvas units, of which the width has 1080. A window 720 pixels wide has 1.5
    // units to a pixel, so a notch of 80 becomes 120. The last case makes sure that a tiny
    // fraction of a pixel counts as none.
    for (const Case& c : {Case{{1080, 2196}, 0, 0}, Case{{1080, 2196}, 80, 80}, Case{{720, 1464}, 80, 120},
                          Case{{1080, 2196}, 0.005f, 0}}) {
        // New for each case, so that no canvas or size is left from the one before.
        Frame frame;
        World world;
        Application::Get().windowSize = c.window;
        Screen::Get().SetSafeArea({0, 0, c.window.x, c.window.y - c.notch});
        EXPECT_EQ(SafeAreaUtility::TopOffset(), c.offset);
        SceneObject& canvas = Canvas::Create("canvas").Owner();
        const auto make = [&](const char* name, auto& add) -> RectTransform& {
            SceneObject& object = SceneObject::Create(name, &canvas);
            object.MakeRect().SetSize({100, 300});
            add(object);
            return object.MakeRect();
        };
        const auto fitter = [](SceneObject& object) { object.Add<SafeAreaFitter>(); };
        const auto extender = [](SceneObject& object) { object.Add<SafeAreaExtender>(); };
        // The fitter moves its object down by the offset, while the extender keeps the object
        // reaching up and makes it higher: with 120, from 300 to 420.
        EXPECT_EQ(make("sign", fitter).anchoredPosition.y, static_cast<float>(-c.offset));
        EXPECT_EQ(make("shade", extender).Size().y, static_cast<float>(300 + c.offset));
    }
}

// Shows nothing of its own, for tests in which only the coming and going counts.
class AnyPanel : public UIElement<> {
    void OnShow() override {}
};

TEST_F(ScreensTest, EachKindOfShowingMayLookDifferent) {
    SceneObject& list = Canvas::Create("list").Owner();
    SceneObject& object = SceneObject::Create("panel", &list);
    object.MakeRect().SetSize({100, 50});
    auto& panel = object.Add<AnyPanel>();
    object.Add<ElementTransition>([](ElementTransition& transition) {
        transition.duration = 0.2f;
        transition.ease = Ease::Linear;
        // Two entries fit Store and one fits Next, so the test can tell which is picked. A showing
        // that fits none falls back on the 0.2 seconds set above.
        transition.coming = {{.mode = TransitionMode::Next | TransitionMode::Store,
                              .beside = {1, 0},
                              .duration = 1,
                              .ease = Ease::Linear},
                             {.mode = TransitionMode::Store, .offset = {0, 40}, .duration = 1, .ease = Ease::Linear}};
        transition.leaving = {{.mode = TransitionMode::Next, .beside = {-1, 0}, .duration = 1, .ease = Ease::Linear}};
    });
    const auto after = [&](double seconds) {
        Pass(seconds);
        return object.Rect()->anchoredPosition;
    };
    panel.Show({}, TransitionMode::Next);
    // The way is one width of the list, 1080 units, not of the panel. Half of a linear second
    // leaves 540.
    EXPECT_NEAR(after(0.5).x, 540, 40) << "from the right";
    EXPECT_EQ(after(1), Vector2());
    panel.Hide(TransitionMode::Next);
    EXPECT_NEAR(after(0.5).x, -540, 40) << "to the left";
    // Comes while the panel is still halfway out. No entry fits a plain Show(), so it takes the
    // 0.2 seconds and is back within 0.3.
    panel.Show();
    EXPECT_EQ(after(0.3), Vector2()) << "from where it was";
    panel.Hide(TransitionMode::Force);
    EXPECT_FALSE(object.IsActive());
    panel.Show({}, TransitionMode::Store);
    // Both entries fit, and the later one wins: half of its offset of 40 is 20.
    EXPECT_NEAR(after(0.5).y, 20, 3) << "the last that fits";
    EXPECT_EQ(object.Get<CanvasGroup>()->blocksTaps, true);
}

TEST_F(ScreensTest, OthersCloseUpWhileAPanelLeavesItsList) {
    SceneObject& list = Widgets::Box("list", Canvas::Create("canvas").Owner());
    list.Rect()->Stretch();
    SceneObject& object = Widgets::Box("panel", list);
    Widgets::Text("name", object).SetText("Anna");
    // 50 on each side makes the panel at least 100 high, whatever the text needs.
    object.Get<LayoutGroup>()->SetPadding(50);
    auto& panel = object.Add<AnyPanel>();
    object.Add<ElementTransition>([](ElementTransition& transition) {
        transition.room = 0;
        transition.duration = 1;
        transition.ease = Ease::Linear;
    });
    SceneObject& below = SceneObject::Create("below", &list);
    Widgets::SetSize(below, {100, 100});
    // Force skips the transition, so that height and place are measured at their final values.
    panel.Show({}, TransitionMode::Force);
    Pass(0.1);
    const float height = object.Rect()->Size().y, place = below.Rect()->WorldRect().Top();
    EXPECT_GE(height, 100);
    panel.Hide();
    Pass(0.5);
    // Halfway through a linear second the panel takes up half of its room, so what lies below has
    // risen by half its height.
    EXPECT_NEAR(below.Rect()->WorldRect().Top() - place, height / 2, 5);
    panel.Show();
    Pass(1.5);
    EXPECT_NEAR(below.Rect()->WorldRect().Top(), place, 0.1f);
}

TEST_F(ScreensTest, OneScreenBringsAnotherAndGoesByItself) {
    Assets::Get().AddText("links", R"({ Layout: { NamesPopup: { with: [
        { class: "AutoHide", delay: 2 }, { class: "LinkedScreen", screen: "GameTabs" }] } } })");
    AddScreen<AnyPanel>(Types::Get(), Screens::GameTabs, {.allowOther = true});
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    EXPECT_TRUE(ui.IsShowing(Screens::GameTabs));
    // Together with the half second in Open() that makes 2.2 seconds, just past the delay of 2.
    Pass(1.7);
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup));
    EXPECT_FALSE(ui.IsShowing(Screens::GameTabs));
}

TEST_F(ScreensTest, ATapBesideAWindowClosesAlsoWhatItHasBrought) {
    // There is no AutoHide this time, so only the tap can close the two.
    Assets::Get().AddText("links",
                          R"({ Layout: { NamesPopup: { with: [{ class: "LinkedScreen", screen: "GameTabs" }] } } })");
    AddScreen<AnyPanel>(Types::Get(), Screens::GameTabs, {.allowOther = true});
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    // Lets the moment go by in which a new window doesn't yet heed taps beside it.
    Pass(0.5);
    ASSERT_TRUE(ui.IsShowing(Screens::GameTabs));
    const Rect window = Find("window")->MakeRect().WorldRect();
    const Vector2 beside = Screen::Get().ToPixel({window.Center().x, window.y - 40});
    Input::Get().PointerDown(beside);
    Pass(0.1);
    Input::Get().PointerUp(beside);
    Pass();
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup));
    EXPECT_FALSE(ui.IsShowing(Screens::GameTabs));
}

TEST_F(ScreensTest, SignsKnowWhereButtonsLieOverTheWorld) {
    AddScreen<AnyPanel>(Types::Get(), Screens::GameTabs, {.allowOther = true});
    UIElementBase& view = *Open(Screens::GameTabs);
    SceneObject& button = SceneObject::Create("button", &view.Owner());
    button.MakeRect().SetSize({100, 100});
    button.Add<Button>();
    Pass(1);
    const Rect place = button.Rect()->WorldRect();
    // The button is 100 wide, so the first one overlaps its last 40 units, and the other starts 10
    // units to the right of it.
    const Rect half{place.x + 60, place.y, 80, 80}, beside{place.Right() + 10, place.y, 80, 80};
    EXPECT_TRUE(LiesUnderControls(half));
    EXPECT_FALSE(LiesUnderControls(beside));
    // Fades the whole view, not the button: what lies above a button in the tree decides too
    // whether it counts.
    view.Owner().GetOrAdd<CanvasGroup>().alpha = 0;
    Pass(1);
    EXPECT_FALSE(LiesUnderControls(half)) << "it has stepped back";
}

}  // namespace dawn

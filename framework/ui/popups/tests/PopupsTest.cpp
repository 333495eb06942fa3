/*
 * Checks bubbles, notifications, questions and the message about a lost network through the real
 * UI. The tests open a window or popup, send taps, keys or wheel turns, let time pass and then
 * look at what is showing and where it stands. Time has to pass after a request before its result
 * can be seen, which is why nearly every step is followed by Pass.
 */
#include "engine/camera/Camera.h"
#include "framework/camera/CameraController.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/popups/TechMessages.h"
#include "framework/ui/testing/NamesPopup.h"

namespace dawn {

class PopupsTest : public NamesTest {};

// The first half closes the bubble by a tap in a corner of the screen, and the window below must
// survive that tap. The second half closes it by its own button, which must also call the given
// function exactly once.
TEST_F(PopupsTest, ABubbleStaysUntilTheNextTap) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    Tap("helpButton");
    ASSERT_TRUE(ui.IsShowing<Bubble>());
    EXPECT_EQ(Text("message"), "Nobody has two");
    const Rect bubble = ui.GetActiveUiElement<Bubble>()->Owner().MakeRect().WorldRect();
    const Rect button = Find("helpButton")->MakeRect().WorldRect();
    EXPECT_GT(bubble.height, 50);
    EXPECT_NEAR(bubble.y, button.Top() + 20, 1) << "above the button";
    Input::Get().Tap({5, 5});
    Pass(5);
    EXPECT_FALSE(ui.IsShowing<Bubble>());
    EXPECT_TRUE(ui.IsShowing(Screens::HowToPopup));

    int led = 0;
    ShowBubble(BubbleData::TitleMessageButton("Names", "More of them", [&] { ++led; }),
               AlignSettings(*Find("helpButton")->Get<Button>()));
    Pass();
    Tap("goText");
    EXPECT_EQ(led, 1);
    EXPECT_FALSE(ui.IsShowing<Bubble>());
}

TEST_F(PopupsTest, ABubbleGoesWithItsControlWhenTheWindowChanges) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    Tap("helpButton");
    // One wide and one tall window, because the layout moves the button in between. The bubble has
    // to keep its 20 units above the button and must not reach beyond the right edge, which lies
    // at half the width since the origin is in the middle.
    for (const Vector2 window : {Vector2{3000, 1000}, Vector2{900, 1600}}) {
        Application::Get().windowSize = window;
        Pass(5);
        ASSERT_TRUE(ui.IsShowing<Bubble>());
        const Rect bubble = ui.GetActiveUiElement<Bubble>()->Owner().MakeRect().WorldRect();
        EXPECT_NEAR(bubble.y, Find("helpButton")->MakeRect().WorldRect().Top() + 20, 1);
        EXPECT_LE(bubble.Right(), Screen::Get().Size().x / 2);
    }
}

TEST_F(PopupsTest, ABubbleGoesWhenItsControlIsScrolledAway) {
    // Fifty names make the list longer than its view, so that it can scroll at all.
    Open(Screens::HowToPopup, std::vector<std::string>(50, "Anna"));
    const auto& names = *ui.GetActiveUiElement<NamesPopup>()->names;
    ShowBubble(BubbleData::MessageOnly("She has a twin"), AlignSettings(*names.Panels()[2]));
    Pass();
    ASSERT_TRUE(ui.IsShowing<Bubble>());
    const Rect list = names.Owner().GetAbove<ScrollView>()->Owner().Rect()->WorldRect();
    // The wheel acts on what lies under the pointer, so it is first moved into the list, 20 units
    // above its lower edge.
    Input::Get().PointerMove(Screen::Get().ToPixel({list.Center().x, list.y + 20}));
    Input::Get().Wheel(-1);
    Pass();
    EXPECT_FALSE(ui.IsShowing<Bubble>());
}

// Here the bubble hangs on a row of the popup, and nobody taps: hiding the popup alone has to take
// it away.
TEST_F(PopupsTest, ABubbleGoesWithTheWindowThatItExplains) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    auto& popup = *ui.GetActiveUiElement<NamesPopup>();
    ShowBubble(BubbleData::MessageOnly("She has a twin"), AlignSettings(*popup.names->Panels()[0]));
    Pass();
    ASSERT_TRUE(ui.IsShowing<Bubble>());
    popup.Hide();
    Pass();
    EXPECT_FALSE(ui.IsShowing<Bubble>());
}

TEST_F(PopupsTest, ABubbleStandsOverAThingInTheWorld) {
    SceneObject &rig = SceneObject::Create("rig"), &eye = SceneObject::Create("eye", &rig);
    eye.SetLocalPosition({0, 0, -100});
    eye.Add<Camera>().orthographicSize = 50;
    rig.Add<OrthographicCameraClamp>();
    rig.Add<CameraMovementController>();
    rig.Add<OrthographicCameraZoomController>();
    rig.Add<CameraController>();
    SceneObject& barrel = SceneObject::Create("barrel");
    barrel.SetPosition({5, 20, 0});
    AlignSettings beside;
    beside.anchorFrame = &barrel;
    ShowBubble(BubbleData::MessageOnly("I listen"), beside);
    Pass();
    // Seen from the first place the barrel is 5 to the right and 20 up, from the second 10 to the
    // right and 10 up. The bubble has to follow although the barrel itself never moves.
    for (const Vector3 view : {Vector3{}, Vector3{-5, 10, 0}}) {
        rig.SetPosition(view);
        Pass();
        const Rect bubble = ui.GetActiveUiElement<Bubble>()->Owner().MakeRect().WorldRect();
        const Vector2 seen = Screen::Get().FromPixel(eye.Get<Camera>()->WorldToScreen(barrel.Position()).XY());
        EXPECT_GT(seen.y, 100);
        EXPECT_NEAR(bubble.Center().x, seen.x, 1);
        EXPECT_NEAR(bubble.y, seen.y + beside.margin, 1);
    }
    // Now the barrel is 480 below the middle of the view, far outside it. The bubble must stop at
    // the lower edge of the screen instead of following.
    rig.SetPosition({0, 500, 0});
    Pass();
    const Rect bubble = ui.GetActiveUiElement<Bubble>()->Owner().MakeRect().WorldRect();
    EXPECT_GT(bubble.y, -Screen::Get().Size().y / 2) << "it can be read also where the barrel is out of sight";
    // Aligning to a thing in the world must not give it a rectangle.
    EXPECT_FALSE(barrel.Rect()) << "it stays what it was";
}

// Of a kind that says nothing about how it closes.
struct MenuBubble : UIElement<int> {
    Handle<Button> first;
    Handle<Label> thing;  // explains itself
    int taps = 0;
    void OnShow(int) override {
        first->Clicks().Subscribe(showing, [this] { ++taps; });
        thing->SetText("A thing");
        thing->Owner().GetOrAdd<BubbleInvoker>().message = {"thing", "What it is"};
    }
    void Describe(Fields& fields) override { FIELDS(first, thing); }
};

// Goes through the ways in which a bubble closes or stays: its own button, a second bubble opened
// from within it, taps beside both, the Escape key, and a tap on the window below.
TEST_F(PopupsTest, ATapBesideAnyBubbleClosesIt) {
    const auto open = [this] {
        ui.ShowUiElement(UiElementInfo::Of<MenuBubble>(), 1, {.force = true});
        Pass();
        return ui.GetActiveUiElement<MenuBubble>();
    };
    const MenuBubble* menu = open();
    ASSERT_TRUE(menu);
    Tap("first");
    ASSERT_TRUE(ui.IsShowing<MenuBubble>()) << "its own button says what happens then";
    EXPECT_EQ(menu->taps, 1);
    const Vector2 thing = Screen::Get().ToPixel(menu->thing->Owner().Rect()->WorldRect().Center());
    // Press and release are 0.1 apart instead of in one call, and must still count as one tap on
    // the thing.
    Input::Get().PointerDown(thing);
    Pass(0.1);
    Input::Get().PointerUp(thing);
    Pass();
    EXPECT_EQ(Text("message"), "What it is") << "a hand takes its time";
    Input::Get().Tap({5, 5});
    Pass();
    EXPECT_FALSE(ui.IsShowing<Bubble>());
    ASSERT_TRUE(ui.IsShowing<MenuBubble>()) << "there may be more to look at";
    // The tap before closed only the inner bubble. It takes a second one to close the menu, so
    // each tap beside them removes one layer.
    Input::Get().Tap({5, 5});
    Pass();
    EXPECT_FALSE(ui.IsShowing<MenuBubble>());
    open();
    Input::Get().KeyDown(Key::Escape);
    Pass();
    EXPECT_FALSE(ui.IsShowing<MenuBubble>());
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    open();
    Tap("thing");
    EXPECT_EQ(Text("message"), "What it is");
    // Here both bubbles are open, but the tap hits a button of the window below, and this one tap
    // has to close the menu too.
    Tap("close");
    EXPECT_FALSE(ui.IsShowing<MenuBubble>()) << "whoever is on to something else has looked at it all";
}

TEST_F(PopupsTest, NotificationsComeOverEverythingAndGo) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    ShowWarning("Not yet");
    Pass();
    EXPECT_EQ(Text("message"), "Not yet");
    // The handle is taken while the message is there. It becomes empty when its object is
    // destroyed, so the last check tells a destroyed object from one that is merely hidden.
    const Handle<SceneObject> message = Find("message");
    Pass(4);
    EXPECT_EQ(Find("message"), nullptr);
    EXPECT_FALSE(message) << "nothing is left of it";
}

// Each new message is compared with all that came before it, and none may overlap.
TEST_F(PopupsTest, NotificationsLeaveEachOtherToBeRead) {
    std::vector<Rect> places;
    for (const char* message : {"Not yet", "Nor now", "Thank you"}) {
        ShowWarning(message);
        Pass();
        places.push_back(Find("message")->Rect()->WorldRect());
        for (size_t i = 0; i + 1 < places.size(); ++i) EXPECT_FALSE(places[i].Overlaps(places.back())) << message;
    }
    Pass(4);
    // All three are gone by now, so the first line is free again and the new message must stand
    // exactly where the first one stood.
    ShowWarning("Again");
    Pass();
    EXPECT_EQ(Find("message")->Rect()->WorldRect().y, places[0].y);
}

TEST_F(PopupsTest, QuestionsCloseBeforeTheirAnswerIsActedUpon) {
    ConfirmationScreenInfo info;
    info.title.defaultText = "Leave?";
    std::string answers;
    auto answer = [&](const char* text) {
        // The check sits inside the callback, because only there can it be seen that the screen
        // was closed before the answer was acted upon.
        return [this, &answers, text] {
            answers += text;
            EXPECT_FALSE(ui.IsShowing(Screens::ConfirmationScreen));
        };
    };
    info.Show(answer("yes "), answer("no "));
    Pass();
    Tap("confirmButton");
    info.Show(answer("yes "), answer("no "));
    Pass();
    Tap("cancelButton");
    // Without callbacks the question must still close on a tap, and the answers stay as they were.
    info.Show({});
    Pass();
    Tap("confirmButton");
    EXPECT_EQ(answers, "yes no ");
    EXPECT_FALSE(ui.IsShowing(Screens::ConfirmationScreen));
}

// What waits for the answer must go on, and only once.

TEST_F(PopupsTest, QuestionsAreAnsweredOnceHoweverTheyClose) {
    std::string answers;
    const auto ask = [&](EHideButtonActionType closing) {
        StylizableConfirmationContext question;
        question.hideButtonAction = closing;
        question.Show([&] { answers += "yes "; }, [&] { answers += "no "; });
        Pass();
    };
    const auto press = [&] {
        Input::Get().KeyDown(Key::Escape);
        Pass();
        return ui.IsShowing(Screens::StylizableConfirmationScreen);
    };
    ask(EHideButtonActionType::Cancel);
    // The second press happens only if the first has closed the question. It finds nothing to
    // answer, so "no " is written once and not twice.
    EXPECT_FALSE(press() || press());
    ask(EHideButtonActionType::Confirm);
    EXPECT_FALSE(press());
    EXPECT_EQ(std::exchange(answers, ""), "no yes ");

    // Escape leaves this question open. The next one then replaces it, and being replaced counts
    // as "no ".
    ask(EHideButtonActionType::None);
    EXPECT_TRUE(press()) << "this one needs an answer";
    ask(EHideButtonActionType::Confirm);
    EXPECT_EQ(std::exchange(answers, ""), "no ") << "another one has taken its place";
    // The question still open would take Escape as a yes. Closed by the game it answers no all the
    // same, because hiding without an answer goes to onCancel.
    ui.HideAllElements();
    EXPECT_EQ(answers, "no ") << "the game has closed it";
}

TEST_F(PopupsTest, TryingAgainHelpsAllThatWaitForTheNetwork) {
    // The daemon has to subscribe before the first message is published, or nobody would receive
    // it.
    SequenceSSM::CreateAndRun({TechMessageDaemon::Init()});
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    int loaded = 0;
    struct Wait : InstantState {
        // Never goes on by itself, so the loading stays unfinished. The daemon would forget a
        // finished one and not ask again.
        void Enter(IStackStateMachine&) override {}
    };
    std::vector<std::shared_ptr<SequenceSSM>> loads;
    for (int i = 0; i < 2; ++i) {
        loads.push_back(SequenceSSM::CreateAndRun({std::make_shared<Wait>()}));
        Message::Publish(NoInternetMessage{loads.back(), {[&] { ++loaded; }}});
        Pass();
    }
    ASSERT_TRUE(ui.IsShowing(Screens::TechMessageScreen)) << "also over a screen that allows no others";
    ui.HideAllElements();
    Pass();
    ASSERT_TRUE(ui.IsShowing(Screens::TechMessageScreen)) << "it comes back while somebody waits";
    for (int i = 0; i < 2; ++i) {  // others take the input away, give it back, and take it again
        if (i > 0) input.SwitchToRegular();
        input.SwitchToRestricted();
    }
    Tap("retryButton");
    // Longer than the delay of 1 before the retry states are put in. Both loads must then have run
    // theirs, though the button was pressed only once.
    Pass(2);
    EXPECT_EQ(loaded, 2);
    EXPECT_FALSE(ui.IsShowing(Screens::TechMessageScreen));
}

}  // namespace dawn

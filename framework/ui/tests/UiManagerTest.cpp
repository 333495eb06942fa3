/*
 * Drives the UiManager singleton through short frames and checks which screens open, are refused
 * or wait. Requests go into a queue that is worked off in a frame pass, so a test asks, calls Pass
 * and then reads the outcome. The lettered screens write to one shared diary when they show and
 * hide, and Ask adds the answer to its request, so a single string proves the order of events.
 * Diary() empties the string as it reads it, so an expectation covers what happened since the last
 * reading.
 */
#include "framework/ui/UiManager.h"

#include <gtest/gtest.h>

#include "engine/binding/Layouts.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/ui/Companions.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiStates.h"

namespace dawn {

#define SCREENS_OF_TESTS(X) X(Store, 6) X(Rate, 7) X(Quests, 21) X(StatInfo, 29) X(Riot, 37)
MORE_NAMES(UiElementType, Screens, SCREENS_OF_TESTS)
using namespace Screens;

// Screens that write down what happens to them.
static std::string diary;

// The letter makes each screen a class of its own, so onShow, though static, is separate for A, B
// and C. The hook runs inside OnShow, which lets a test hide, throw or change the queue in
// mid-show.
template <char Name>
class TestScreen : public UIElement<> {
public:
    static inline Callback<void(UIElementBase&)> onShow;

protected:
    void OnShow() override {
        diary += std::string(1, Name) + "+ ";
        if (onShow) onShow(*this);
    }
    void OnHide() override { diary += std::string(1, Name) + "- "; }
};
using ScreenA = TestScreen<'A'>;
using ScreenB = TestScreen<'B'>;
using ScreenC = TestScreen<'C'>;

class NumberScreen : public UIElement<int> {
public:
    int number = 0;

protected:
    void OnShow(int shown) override { number = shown; }
};

class FailingScreen : public UIElement<> {
    void OnShow() override {}
};

class UiManagerTest : public testing::Test {
protected:
    UiManagerTest() {
        diary = "";
        AddScreen<ScreenA>(Types::Get(), Quests);
        AddScreen<ScreenB>(Types::Get(), Store);
        AddScreen<ScreenC>(Types::Get(), GameView, {.allowOther = true});
        AddScreen<NumberScreen>(Types::Get(), StatInfo);
        manager.Initialize();
    }
    ~UiManagerTest() override {
        // The hooks are static and may refer to locals of the test, so they must be emptied before
        // the next test shows these screens.
        ScreenA::onShow = ScreenB::onShow = ScreenC::onShow = {};
        Types::Get().Clear();
    }

    void Pass(int frames = 1) {
        while (frames-- > 0) frame.Run(0.1);
    }
    // A request whose answer goes to the diary.
    void Ask(UiElementType type, UiCommand command = {}) {
        command.callback = [type](UIElementBase* element) {
            diary += element ? "opened:" + NameOf(type) + " " : "refused:" + NameOf(type) + " ";
        };
        manager.ShowUiElement(type, {}, std::move(command));
    }
    std::string Diary() { return std::exchange(diary, ""); }

    Frame frame;
    World world;
    UiManager& manager = UiManager::Get();
};

TEST_F(UiManagerTest, OpensByPriorityAndRefusesWhatIsLockedOut) {
    Ask(Store);
    Ask(Quests, {.priority = 5});
    Ask(GameView, {.priority = -5});
    Ask(Rate, {.persistent = true});  // has no class
    EXPECT_EQ(Diary(), "") << "nothing before the pass";
    Pass();
    // Quests goes first for its priority of 5 and locks the rest out. Rate has no class and is
    // refused although persistent; Store is refused since it does not wait; GameView comes last at
    // -5 and may stand beside others. Among equal priorities the later request is answered first,
    // hence Rate before Store.
    EXPECT_EQ(Diary(), "A+ opened:Quests refused:Rate refused:Store C+ opened:GameView ");
    EXPECT_TRUE(manager.IsLocked());

    Ask(Store, {.force = true});
    Ask(Quests);
    Pass();
    EXPECT_EQ(Diary(), "A+ opened:Quests B+ opened:Store ") << "an open one is shown again, a forced one passes";
    EXPECT_EQ(manager.LastSortingOrder(), 4);
    manager.HideUiElement(Quests);
    manager.HideUiElement(Quests);
    EXPECT_EQ(Diary(), "A- ");
    EXPECT_TRUE(manager.IsLocked());
    manager.HideAllElements();
    EXPECT_EQ(Diary(), "B- C- ");
    EXPECT_FALSE(manager.IsLocked());
}

TEST_F(UiManagerTest, AWindowStandsOnceAndShowsTheLastThing) {
    const auto show = [this](int number, bool isBubble) {
        manager.ShowUiElement(UiElementInfo::Of<NumberScreen>({.allowOther = isBubble}), number, {.force = true});
        Pass();
    };
    show(1, false);
    show(2, false);
    EXPECT_EQ(manager.NumberOfActiveElements(), 1);
    EXPECT_EQ(manager.GetActiveUiElement<NumberScreen>()->number, 2);
    show(3, true);
    show(4, true);
    EXPECT_EQ(manager.NumberOfActiveElements(), 3) << "of bubbles there may be many";
}

TEST_F(UiManagerTest, RefusesAllWhileItIsDisabled) {
    Ask(Quests);
    Pass();
    Ask(Store, {.persistent = true});
    // Disable answers without a pass: Store, which was waiting behind Quests, is refused, and so
    // is GameView, asked for afterwards. Quests stays open, as the count of two at the end shows.
    manager.Disable();
    Ask(GameView);
    EXPECT_EQ(Diary(), "A+ opened:Quests refused:Store refused:GameView ");
    manager.Enable();
    Ask(GameView);
    Pass();
    EXPECT_EQ(manager.NumberOfActiveElements(), 2);
}

TEST_F(UiManagerTest, AScreenThatIsReleasedIsMadeAnew) {
    Ask(Quests);
    Pass();
    const Handle<UIElementBase> first = manager.GetActiveUiElement(Quests);
    first->Owner().Add<ReleaseHideHandler>();
    first->Hide();
    // A frame is 0.1 seconds. After 2 seconds hidden the screen can still be reused, and showing
    // it again must call off the release, or the next 4 seconds would be enough to destroy it.
    // Hidden for 4 seconds it is gone and the handle turns empty.
    Pass(20);
    Ask(Quests);
    Pass(40);
    ASSERT_TRUE(first && first->IsShowing()) << "it was back in time";
    first->Hide();
    Pass(40);
    EXPECT_FALSE(first);
    Ask(Quests);
    Pass();
    EXPECT_TRUE(manager.IsShowing(Quests));
}

TEST_F(UiManagerTest, TellsWhichIdsHaveNoScreenOrTwo) {
    AddScreen<ScreenA>(Types::Get(), Store);
    std::string told;
    const LogReader before = SetLogReader([&](LogLevel, const std::string& text) { told += text + "\n"; });
    UiManager::WhatIsNotHere();
    SetLogReader(before);
    EXPECT_TRUE(told.starts_with("UI Manager: больше одного объекта с типом Store\nUI Manager: отсутствуют ")) << told;
    EXPECT_NE(told.find(", Rate, "), told.npos);
    for (const char* there : {"Quests", "Unknown", "All"}) EXPECT_EQ(told.find(there), told.npos) << there;
}

TEST_F(UiManagerTest, AWindowGivesWayToWhatIsTappedBesideIt) {
    Ask(GameView);
    Ask(Quests);
    Pass();
    Diary();
    // Quests closes here because it locks others out, while GameView allows them and stays.
    // Otherwise Store would be refused, as it is not persistent.
    GiveWay();
    Ask(Store);
    Pass();
    EXPECT_EQ(Diary(), "A- B+ opened:Store ");
    EXPECT_TRUE(manager.IsShowing(GameView));
}

TEST_F(UiManagerTest, PersistentRequestsWaitForTheirMoment) {
    bool isTime = false;
    Ask(Quests);
    Pass();
    // A persistent request stays in the queue instead of being refused, and its condition is asked
    // again in later passes. Store needs both: Quests gone and isTime true.
    Ask(Store, {.persistent = true, .condition = [&] { return isTime; }});
    Lifetime wanted;
    Ask(StatInfo, {.persistent = true, .cancel = CancellationToken(wanted)});
    Pass(3);
    EXPECT_EQ(Diary(), "A+ opened:Quests ");
    // Ending the lifetime cancels the token, and the request goes without its callback being run.
    wanted.End();
    manager.HideUiElement(Quests);
    Pass();
    EXPECT_EQ(Diary(), "A- ") << "it is not time yet, and a cancelled request has no answer";
    isTime = true;
    Pass();
    EXPECT_EQ(Diary(), "B+ opened:Store ");
}

TEST_F(UiManagerTest, AScreenThatCannotShowItsContextLocksNobodyOut) {
    // Ask passes an empty context, but this screen needs an int. The answer still carries the
    // element, so a callback that gets one cannot take it as proof that the screen is open.
    Ask(StatInfo);
    Pass();
    EXPECT_EQ(Diary(), "opened:StatInfo ");
    EXPECT_FALSE(manager.IsShowing(StatInfo) || manager.IsLocked());
    manager.ShowUiElement(StatInfo, 5);
    Pass();
    EXPECT_EQ(manager.GetActiveUiElement<NumberScreen>()->number, 5);
    manager.ShowUiElement(StatInfo, "five");
    Pass();
    EXPECT_EQ(manager.GetActiveUiElement<NumberScreen>()->number, 5);
}

TEST_F(UiManagerTest, AScreenThatRaisesLeavesNoPanelListening) {
    Subject<Unit> bell;
    const auto listen = [&](UIElementBase& element) {
        // The subscription lasts as long as the showing of its element. The bell proves it: after
        // the throw neither A nor the panel below it may still be listening.
        bell.Stream().Subscribe(element.Showing(), [] { diary += "heard "; });
    };
    ScreenB::onShow = listen;
    ScreenA::onShow = [&](UIElementBase& screen) {
        listen(screen);
        SceneObject::Create("panel", &screen.Owner()).Add<ScreenB>().Show();
        throw InvalidOperation("it does not add up");
    };
    manager.ShowUiElement(Quests);
    Pass();
    bell.Emit();
    EXPECT_EQ(Diary(), "A+ B+ B- ");
    EXPECT_FALSE(manager.IsShowing(Quests) || manager.IsLocked());

    ScreenA::onShow = {};
    manager.ShowUiElement(Quests);
    Pass();
    EXPECT_TRUE(manager.IsShowing(Quests));
}

TEST_F(UiManagerTest, WhatRaisesWhileAScreenGoesLeavesItNotOpen) {
    // Two listeners throw during one hide: this handler and the subscriber to Purges. Neither may
    // keep the lock from being lifted or the object from being switched off.
    struct Broken : Behaviour, IElementHideHandler {
        void OnElementHidden(UIElementBase&, TransitionMode) override { throw InvalidOperation("its camera is gone"); }
    };
    manager.ShowUiElement(Quests);
    Pass();
    UIElementBase& screen = *manager.GetActiveUiElement(Quests);
    screen.Owner().Add<Broken>();
    screen.Purges().Subscribe(screen.UntilDestroyed(), [] { throw InvalidOperation("nobody there"); });
    screen.Hide();
    EXPECT_FALSE(manager.IsLocked());
    Pass(10);
    EXPECT_FALSE(screen.Owner().IsActive());
}

TEST_F(UiManagerTest, OneScreenIsLoadedAtATime) {
    Types::Get().Add<Layout>();
    Assets::Get().AddText("layouts", "{ Layout: { NumberScreen: {} } }");
    // Loading this screen takes two frames. StatInfo starts first, by priority; meanwhile Quests
    // is refused, GameView passes by ignorePreparing, and Store waits because it is persistent.
    Loads::Get().Script("NumberScreen", {.frames = 2});
    manager.ShowUiElement(StatInfo, 5, {.priority = 1});
    Ask(Quests);
    Ask(GameView, {.ignorePreparing = true});
    Ask(Store, {.persistent = true});
    Pass();
    EXPECT_EQ(Diary(), "C+ opened:GameView refused:Quests ");
    EXPECT_TRUE(manager.IsPreparingElement());
    Pass(2);
    EXPECT_TRUE(manager.IsShowing(StatInfo));
    EXPECT_FALSE(manager.IsPreparingElement());
    EXPECT_EQ(Diary(), "") << "the screen that was loaded allows no others";
    manager.HideUiElement(StatInfo);
    Pass();
    EXPECT_EQ(Diary(), "B+ opened:Store ");

    // What can't be loaded is refused, and tried anew the next time.
    AddScreen<FailingScreen>(Types::Get(), Riot);
    Assets::Get().AddText("more", "{ Layout: { FailingScreen: {} } }");
    Loads::Get().Script("FailingScreen", {.fails = true});
    manager.HideAllElements();
    Diary();
    Ask(Riot);
    Pass();
    EXPECT_EQ(Diary(), "refused:Riot ");
    Loads::Get().Script("FailingScreen", {});
    Ask(Riot);
    Pass();
    EXPECT_EQ(Diary(), "opened:Riot ");
}

TEST_F(UiManagerTest, TheQueueMayChangeInThePass) {
    // The queue is emptied in the middle of the pass that is walking it. The two waiting requests
    // are refused right there, before Quests has its own answer, and A is not hidden by the call:
    // the diary has no A- in it.
    ScreenA::onShow = [&](UIElementBase&) { manager.HideAllElements(); };
    Ask(Store);
    Ask(GameView);
    Ask(Quests, {.priority = 5});
    Pass();
    EXPECT_EQ(Diary(), "A+ refused:GameView refused:Store opened:Quests ");

    // What is asked for in an answer to a purge waits for the next pass.
    manager.ShowUiElement(Store, {}, {.callback = [&](UIElementBase*) { Ask(GameView); }});
    manager.Purge();
    Pass();
    EXPECT_EQ(Diary(), "C+ opened:GameView ");

    // One that hides itself while it shows was never open.
    ScreenB::onShow = [](UIElementBase& screen) { screen.Hide(); };
    manager.HideAllElements();
    Diary();
    Ask(Store);
    Pass();
    // The answer still carries the element, though it is already hidden.
    EXPECT_EQ(Diary(), "B+ B- opened:Store ");
    EXPECT_FALSE(manager.IsShowing(Store));
    EXPECT_FALSE(manager.GetActiveUiElement(Store));
}

TEST_F(UiManagerTest, HidingOneMayHideOthers) {
    manager.ShowUiElement(Quests, {}, {.force = true});
    Pass();
    manager.ShowUiElement(Store, {}, {.force = true});
    Pass();
    Lifetime life;
    // Quests may be hidden by the sweep and by this subscriber too. The diary must show a single
    // A-, and the sweep must cope with a list that changes while it runs.
    manager.OnAfterHide().Subscribe(life, [&](const Handle<UIElementBase>& element) {
        if (element->Type() == Store) manager.HideUiElement(Quests);
    });
    manager.HideElementsExcept(TransitionMode::OpenOrClose, {GameView});
    EXPECT_EQ(Diary(), "A+ B+ A- B- ");
}

TEST_F(UiManagerTest, FlowsWaitForScreens) {
    Ask(Quests);
    Pass();
    // The flow stays in its first step while Quests locks Store out. Once the way is free,
    // showing, the step in between and hiding run in one pass. Its request does not go through
    // Ask, so the diary gets no answer.
    auto flow = SequenceSSM::CreateAndRun({ShowUiElements(Store), [] { diary += "done "; }, HideUiState()});
    Pass(2);
    EXPECT_EQ(Diary(), "A+ opened:Quests ");
    manager.HideUiElement(Quests);
    Pass();
    EXPECT_EQ(Diary(), "A- B+ done B- ");
    EXPECT_TRUE(flow->IsCompleted());

    Ask(Quests);
    Pass();
    flow = SequenceSSM::CreateAndRun({ShowUiElements(Store)});
    flow->Cancel();
    EXPECT_TRUE(flow->IsFailed());
    manager.HideUiElement(Quests);
    Diary();
    Pass();
    EXPECT_EQ(Diary(), "");
}

TEST_F(UiManagerTest, APartCanCloseItsScreen) {
    Ask(Quests);
    Pass();
    UIElementBase* screen = manager.GetActiveUiElement(Quests);
    SceneObject& button = SceneObject::Create("Button", &screen->Owner());
    // The message climbs from the button to the screen above it. The screen counts as closed at
    // once, but its object stays active until the fade ends, within 4 frames or 0.4 seconds.
    SendHierarchy(button.Add<Behaviour>(), HideIntentionMessage{});
    EXPECT_FALSE(manager.IsShowing(Quests));
    EXPECT_TRUE(screen->Owner().IsActive()) << "it fades away";
    Pass(4);
    EXPECT_FALSE(screen->Owner().IsActive());
}

// A panel of a list that is shorter this time.
TEST_F(UiManagerTest, WhatWasShownLastTimeIsGone) {
    ScreenA::onShow = [](UIElementBase& screen) {
        SceneObject& part = SceneObject::Create("Part", &screen.Owner());
        part.Add<NumberScreen>().Show(1);
    };
    Ask(Quests);
    Pass();
    auto* part = manager.GetActiveUiElement(Quests)->Owner().GetHereOrBelow<NumberScreen>();
    manager.HideUiElement(Quests);
    EXPECT_FALSE(part->IsShowing()) << "nobody can see it";
    // The part is hidden while it is already not showing. That must still switch its object off,
    // or the old panel would come back with its screen.
    ScreenA::onShow = [part](UIElementBase&) { part->Hide(); };
    Ask(Quests);
    Pass();
    EXPECT_FALSE(part->Owner().IsActive());
}

}  // namespace dawn

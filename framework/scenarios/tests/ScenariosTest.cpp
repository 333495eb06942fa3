/*
 * Plays whole scenarios: a test writes one as asset text, lets the tutorial create it, then sends
 * signals, frames, taps or a save and load, and compares what was said and announced. `SayStep`
 * writes to a static string and `SignalTrigger` listens to a static subject, which is how the test
 * reaches objects that are built from text. `ScenariosTest` registers types and services before it
 * starts the tutorial, and `GuidedTapsTest` adds input, a canvas and tagged buttons. Scenarios
 * begin only after `Enable`, which `GuidedTapsTest` calls in its constructor; elsewhere a test
 * calls it when it is ready.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/EntityStates.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/TutorialObjects.h"
#include "framework/scenarios/WaitForClicks.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/UiManager.h"

namespace dawn {

#define SCREENS_OF_TESTS(X) X(Quests, 21)
MORE_NAMES(UiElementType, Screens, SCREENS_OF_TESTS)

#define SCENARIOS_TEST_TUTORIALS(X) X(C1_Main, 1) X(C1_End, 8) X(C1_Dorm, 5) X(C1_Food_Collected, 6)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, SCENARIOS_TEST_TUTORIALS)

struct SayStep : ScenarioStep {
    // Kept across `SaveAndLoad`, so a step that runs again after a load shows up as a second word.
    // The fixture clears it for each test.
    static inline std::string said;
    void Describe(Fields& fields) override { FIELDS(text); }
    void PerformState(IStackStateMachine& machine) override {
        said += text + " ";
        // Completes within the call, so several of these in a row can speak during a single
        // `Emit`, without a frame in between.
        machine.StateCompleted(*this);
    }
    std::string text;
};

// Fires when the test emits its name. It also serves as a step, where it holds the scenario until
// that signal comes.
struct SignalTrigger : ScenarioTrigger {
    // Points into the running fixture, whose constructor sets it again for each test; it must be
    // set before a trigger is enabled.
    static inline Subject<std::string>* signals = nullptr;
    void Describe(Fields& fields) override { FIELDS(name); }
    void OnEnable(Entity*) override {
        signals->Subscribe(enabled, [this](const std::string& signal) {
            if (signal == name) InvokeOnTrigger();
        });
    }
    std::string name;
};

namespace {

struct ScenariosTest : testing::Test {
    // Members are destroyed in reverse order, so the frame and the world, declared first, outlast
    // the rest.
    Frame frame;
    World world;
    Lifetime life;
    VersionsController versions;
    MessageService messages;
    Subject<std::string> signals;
    std::unique_ptr<Dimension> general = std::make_unique<Dimension>(DimensionName::General);
    ServerTimeController serverTime;
    Tutorial* tutorial = nullptr;
    std::string completed;

    ScenariosTest() {
        SayStep::said.clear();
        SignalTrigger::signals = &signals;
        Types& types = Types::Get();
        // The registry outlives a single test, so it is emptied first and filled before
        // `StartTutorial` looks up "Tutorial" by name.
        types.Clear();
        RegisterEntities(types);
        RegisterScenarios(types);
        types.Add<SayStep>();
        types.Add<SignalTrigger>();
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
        ServicesRegistry::Register(life, serverTime);
        // Asks for `general` at each call instead of keeping the pointer, because `SaveAndLoad`
        // puts another dimension there.
        DimensionsUtility::Configure({.dimension = [this](DimensionName) { return general.get(); },
                                      .messages = [this](DimensionName) { return &messages; }});
        messages.Receive<ScenarioCompletedMessage>().Subscribe(
            life, [this](const ScenarioCompletedMessage& message) { completed += NameOf(message.info.type) + " "; });
        StartTutorial();
    }
    ~ScenariosTest() override {
        // Runs while the dimension, the services and the types still exist; the members go only
        // after this body.
        for (MainController* controller : general->GetAllMainControllers()) controller->Disable();
        Types::Get().Clear();
    }

    // Starting must finish within `CreateAndRun`, since the tutorial is fetched right after it. A
    // load calls this again so that `tutorial` points to the one now in use.
    void StartTutorial() {
        Dimension::SetCurrent(general.get());
        SequenceSSM::CreateAndRun({std::make_shared<InitOrCreate>(TypeNamed("Tutorial"))});
        tutorial = ServicesRegistry::Get<Tutorial>();
    }
    // What the player does between two games.
    void SaveAndLoad() {
        // The bytes are taken before anything is reset or disabled, so the save holds scenarios as
        // they were in the middle of play.
        const std::string bytes = SaveStream::GetBytes({general.get()});
        tutorial->Reset();
        for (MainController* controller : general->GetAllMainControllers()) controller->Disable();
        auto [loaded] = SaveStream::LoadFromBytes<Dimension>(bytes);
        const auto all = loaded->GetAllEntities();
        general = std::make_unique<Dimension>(DimensionName::General);
        // The new dimension gets shared pointers, so the entities live on when `loaded` goes at
        // the end of this function.
        for (Entity* entity : all) general->AddExistingEntity(entity->shared_from_this());
        StartTutorial();
        // Loaded scenarios are initialized by hand, as `Add` does for new ones, and before
        // `Enable` lets them begin.
        for (Entity* entity : general->GetEntitiesByType(TypeNamed("Scenario")))
            (void)entity->MainController()->Initialize();
        tutorial->Enable();
    }
    static void Describe(const std::string& name, const std::string& steps) {
        Assets::Get().AddText(name, "{ EntityBuilder: { " + name + R"(: { components: [
            { class: "TypeComponent", alias: "Scenario" }, { class: "ScenarioStepsComponent", )" +
                                        steps + "}]}}}");
    }
    // Needs a description under this name already. Gives null where the tutorial makes no entity,
    // as for a one-shot scenario that was completed.
    Scenario* Add(const std::string& name) {
        Entity* entity = tutorial->CreateScenarioEntity(*general, Assets::Get().Find<EntityBuilder>(name)->Id());
        if (!entity) return nullptr;
        auto* scenario = entity->MainController<Scenario>();
        (void)scenario->Initialize();
        return scenario;
    }
    Scenario* Add(const std::string& name, const std::string& steps) {
        Describe(name, steps);
        return Add(name);
    }
};

// Covers nesting, an empty composite, which must not stall, and parallel branches, where "three"
// is said while the other branch still counts its two frames.
TEST_F(ScenariosTest, AOneShotScenarioRunsItsStepsAndNeverComesAgain) {
    Add("Intro", R"(info: { type: "C1_Main", oneShot: true },
        triggers: ["InstantTrigger", { class: "SignalTrigger", name: "go" }],
        steps: [{ class: "SayStep", text: "one" },
                { class: "CompositeStep", steps: [{ class: "SayStep", text: "two" }, { class: "CompositeStep" }] },
                { class: "WhenAllStep", branches: [{ class: "WaitForFramesStep", frames: 2 },
                                                   { class: "SayStep", text: "three" }] },
                { class: "SayStep", text: "four" }])");
    // A handle, since the entity is removed once the one-shot scenario has run.
    Handle<Scenario> intro = general->GetEntitiesByType(TypeNamed("Scenario"))[0]->MainController<Scenario>();
    signals.Emit("go");
    EXPECT_EQ(intro->Status(), ScenarioStatus::None) << "nothing begins before the game is ready";
    tutorial->Enable();
    int announced = 0;
    tutorial->OnScenarioCompleted(Tutorials::C1_Main).Subscribe(life, [&] { ++announced; });
    signals.Emit("go");
    // The instant trigger and the signal have both fired by now, yet each word stands there once:
    // a running scenario isn't started a second time.
    EXPECT_EQ(SayStep::said, "one two three ");
    EXPECT_TRUE(tutorial->IsScenarioRunning(Tutorials::C1_Main));
    EXPECT_TRUE(tutorial->IsActivationRestricted());
    frame.Run(0.1);
    frame.Run(0.1);
    EXPECT_EQ(SayStep::said, "one two three four ");
    EXPECT_EQ(completed, "C1_Main ");
    EXPECT_FALSE(tutorial->IsActivationRestricted());
    EXPECT_FALSE(tutorial->IsAnyScenarioActive());
    EXPECT_TRUE(general->GetEntitiesByType(TypeNamed("Scenario")).empty());
    EXPECT_EQ(Add("Intro"), nullptr);
    // Whoever subscribes after the completion is told as well: the run made `announced` 1, and
    // this makes it 2.
    tutorial->OnScenarioCompleted(Tutorials::C1_Main).Subscribe(life, [&] { ++announced; });
    EXPECT_EQ(announced, 2);
}

TEST_F(ScenariosTest, WhoeverHasDoneItIsNotTaughtIt) {
    // The text closes the steps component itself and opens a `KnownAlready` one, whose closing
    // brace comes from `Describe`. Changing the braces on one side breaks the other.
    const char* lesson =
        R"(info: { type: "C1_Dorm", oneShot: true }, triggers: [{ class: "SignalTrigger", name: "lull" }],
        steps: [{ class: "SayStep", text: "drink" }] },
        { class: "KnownAlready", triggers: [{ class: "SignalTrigger", name: "drank" }] )";
    Add("Lesson", lesson);
    tutorial->Enable();
    // Loading first shows that `KnownAlready` also listens in a scenario that comes from a save.
    SaveAndLoad();
    signals.Emit("drank");
    // The lesson's own trigger comes too late: "drank" has completed it, so "drink" isn't said.
    signals.Emit("lull");
    EXPECT_EQ(SayStep::said, "");
    EXPECT_EQ(completed, "C1_Dorm ") << "whatever waits for the lesson comes all the same";
    EXPECT_FALSE(tutorial->IsActivationRestricted());
}

TEST_F(ScenariosTest, TheMostImportantGoesFirstAndMayHoldOthersBack) {
    tutorial->Enable();
    // Each scenario says its name and then waits for a signal of that name, so the test decides
    // when it ends and lets others in.
    const auto add = [this](const std::string& name, int priority, const std::string& rules) {
        Add(name, "priority: " + std::to_string(priority) + R"(, info: { type: "C1_End", )" + rules +
                      R"(}, triggers: [{ class: "SignalTrigger", name: "go" }], steps: [{ class: "SayStep", text: ")" +
                      name + R"(" }, { class: "SignalTrigger", name: ")" + name + R"(" }])");
    };
    add("First", 0, "");
    // Only "First" exists yet. It starts, and as it doesn't set `restrictOtherScenarios` to false,
    // it holds back those that follow.
    signals.Emit("go");
    add("Seven", 7, "restrictOtherScenarios: false");
    add("Five", 5, "");
    add("AlsoFive", 5, "");
    add("Three", 3, "restrictOtherScenarios: false");
    add("Free", 1, "restrictOtherScenarios: false, ignoreRestriction: true");
    // All five new ones are triggered, but only "Free" ignores the restriction; the other four
    // wait for "First" to end.
    signals.Emit("go");
    EXPECT_EQ(SayStep::said, "First Free ");
    // "Seven" has the highest priority and begins, but restricts nobody, so one of priority 5 may
    // begin too. That one does restrict, and so "Five" and "Three" go on waiting.
    signals.Emit("First");
    EXPECT_EQ(SayStep::said, "First Free Seven AlsoFive ") << "of equals, the one that was triggered last";
    signals.Emit("AlsoFive");
    EXPECT_EQ(SayStep::said, "First Free Seven AlsoFive Five ");
    signals.Emit("Five");
    EXPECT_EQ(SayStep::said, "First Free Seven AlsoFive Five Three ");
}

TEST_F(ScenariosTest, OneThatIsCutShortBeginsAnew) {
    // Leaving during the wait must not grant what comes after it.
    Add("Gift", R"(info: { type: "C1_Food_Collected", oneShot: true }, triggers: ["InstantTrigger"],
        steps: [{ class: "SayStep", text: "wait" }, { class: "WaitForFramesStep", frames: 3 },
            { class: "SayStep", text: "gift" }])");
    tutorial->Enable();
    // One of the three frames of the wait passes before the save.
    frame.Run(0.1);
    SaveAndLoad();
    // The second "wait" shows that the load began at the first step and not in the middle; "gift"
    // hasn't been said.
    EXPECT_EQ(SayStep::said, "wait wait ");
    EXPECT_EQ(completed, "");
    EXPECT_TRUE(tutorial->IsActivationRestricted());
    // The wait starts over with the scenario, so it gets its full three frames again.
    for (int i = 0; i < 3; ++i) frame.Run(0.1);
    EXPECT_EQ(SayStep::said, "wait wait gift ");
    EXPECT_EQ(completed, "C1_Food_Collected ");
    EXPECT_FALSE(tutorial->IsActivationRestricted()) << "it ran once, so it restricts once";
    // A second load checks that the completion itself is saved, not just remembered by the running
    // tutorial.
    SaveAndLoad();
    EXPECT_TRUE(tutorial->IsCompleted(Tutorials::C1_Food_Collected));
}

TEST_F(ScenariosTest, OneThatWasHeldBackIsTakenUpAfterALoad) {
    // "NeverTrigger" as a step keeps this scenario running for as long as the test looks at it.
    Add("Long",
        R"(info: { type: "C1_Dorm" }, triggers: [{ class: "SignalTrigger", name: "long" }], steps: ["NeverTrigger"])");
    Add("Held",
        R"(info: { type: "C1_End" }, triggers: ["InstantTrigger"], steps: [{ class: "SayStep", text: "held" }])");
    // Raised before `Enable`, so the instant trigger of "Held" fires while nothing may begin.
    tutorial->IncreaseRestrictions();
    tutorial->Enable();
    EXPECT_EQ(SayStep::said, "");
    SaveAndLoad();
    // The restriction set by hand doesn't survive the load, but the fact that "Held" was triggered
    // does: it starts without a new signal.
    EXPECT_EQ(SayStep::said, "held ");
    EXPECT_FALSE(tutorial->IsActivationRestricted());
    // "Long" wasn't triggered before the save, so its trigger must still be listening after the
    // load.
    signals.Emit("long");
    EXPECT_TRUE(tutorial->IsScenarioRunning(Tutorials::C1_Dorm));
}

TEST_F(ScenariosTest, AStepMayRestrictOthersLater) {
    tutorial->Enable();
    // The info says that it restricts nobody; the steps do it later. The step stands there twice
    // to check that the end of the scenario gives back all that was taken, not just one share.
    Add("Quiet", R"(info: { type: "C1_Dorm", restrictOtherScenarios: false }, triggers: ["InstantTrigger"],
        steps: ["RestrictOtherScenariosActivationStep", "RestrictOtherScenariosActivationStep", "WaitForFramesStep"])");
    EXPECT_TRUE(tutorial->IsActivationRestricted());
    frame.Run(0.1);
    EXPECT_FALSE(tutorial->IsActivationRestricted());
}

struct Quests : UIElement<int> {
    // Static, because the UI manager makes the screen and the test only reads what context arrived
    // last.
    static inline int shown = 0;
    void OnShow(int number) override { shown = number; }
};
// Has no id in `Screens` and is opened by its type name. It inherits `shown`, so its context is
// read from `Quests::shown` too.
struct Letter : Quests {};

TEST_F(ScenariosTest, ItShowsScreensAndWaitsForThePlayerToCloseThem) {
    Types& types = Types::Get();
    AddScreen<Quests>(types, Screens::Quests);
    UiManager& screens = UiManager::Get();
    screens.Initialize();
    tutorial->Enable();
    // Screens may need some frames to come and go, so each change is followed by three.
    const auto pass = [&] {
        for (int i = 0; i < 3; ++i) frame.Run(0.1);
    };
    // Closing the screen is the trigger, while the first step waits for it to open. So the player
    // has to open and close it once before anything counts, and open it again for "open".
    Add("Screens", R"(info: { type: "C1_End" },
        triggers: [{ class: "WaitForUiElementHideTrigger", elementType: "Quests" }],
        steps: [{ class: "WaitForUIElementOpenStep", uiElement: "Quests" }, { class: "SayStep", text: "open" },
                "WaitForNoScreensOpened", { class: "SayStep", text: "free" },
                { class: "ShowUiStep", uiElementType: "Quests", context: 5 }, { class: "SayStep", text: "shown" },
                { class: "WaitForUiElementHideStep", elementType: "Quests" }, { class: "SayStep", text: "closed" }])");
    const auto open = [&] {
        screens.ShowUiElement(Screens::Quests, 1);
        pass();
    };
    const auto close = [&] {
        screens.HideUiElement(Screens::Quests);
        pass();
    };
    open();
    EXPECT_EQ(SayStep::said, "");
    // This starts the scenario, which now waits for the next opening; hence still no word.
    close();
    EXPECT_EQ(SayStep::said, "");
    open();
    EXPECT_EQ(SayStep::said, "open ");
    // With no screen left, "free" follows, and the scenario opens the screen itself with context
    // 5. "shown" comes while it is still open: `ShowUiStep` doesn't wait for it to be closed.
    close();
    EXPECT_EQ(SayStep::said, "open free shown ");
    EXPECT_EQ(Quests::shown, 5);
    close();
    EXPECT_EQ(SayStep::said, "open free shown closed ");

    types.Add<Letter>();
    Add("Post", R"(info: { type: "C1_End" }, triggers: ["InstantTrigger"],
        steps: [{ class: "ShowUiElementInfoStep", element: "Letter", context: 7 },
            { class: "SayStep", text: "read" }])");
    pass();
    EXPECT_EQ(Quests::shown, 7);
    EXPECT_TRUE(screens.IsShowing<Letter>());
    EXPECT_EQ(SayStep::said, "open free shown closed read ");
}

TEST_F(ScenariosTest, WithNothingToLookAtItIsCancelled) {
    tutorial->Enable();
    // Nothing here bears the tag "gate". The first two steps must pass without a target, and
    // `FocusCamera` then cancels the scenario instead of waiting.
    Scenario* scenario = Add("Look", R"(info: { type: "C1_End" }, triggers: ["InstantTrigger"],
        steps: ["StopFocusCamera", "FocusEveryFrameStep",
            { class: "FocusCamera", mode: "CameraTargetTag", targetTag: "gate" },
                { class: "SayStep", text: "never" }])");
    EXPECT_EQ(scenario->Status(), ScenarioStatus::Canceled);
    // Joined to check two things at once: "never" wasn't said, and a cancelled scenario isn't
    // announced as completed.
    EXPECT_EQ(SayStep::said + completed, "");
    EXPECT_FALSE(tutorial->IsActivationRestricted()) << "others may speak";
}

TEST_F(ScenariosTest, AnyClickEndsAWait) {
    auto waiting = SequenceSSM::CreateAndRun({std::make_shared<WaitForAnyClickState>()});
    // A frame without input must not end the wait, or the second check would prove nothing.
    frame.Run(0.1);
    EXPECT_FALSE(waiting->IsFinished());
    Input::Get().Tap({1, 1});
    // The tap is noticed in the update of the next frame, so the state completes here and not
    // inside `Tap`.
    frame.Run(0.1);
    EXPECT_TRUE(waiting->IsCompleted());
}

TEST_F(ScenariosTest, ATriggerWaitsForOtherScenarios) {
    tutorial->Enable();
    Add("After", R"(info: { type: "C1_End" }, steps: [{ class: "SayStep", text: "after" }],
        triggers: [{ class: "ScenarioCompletedTrigger", types: ["C1_Main", "C1_Dorm"] }])");
    const AuxiliaryTutorialType both[] = {Tutorials::C1_Main, Tutorials::C1_Dorm};
    // The span holds just the first entry, C1_Main, so the trigger still lacks C1_Dorm.
    Tutorial::MarkOneShotTutorialAsCompleted(*general, std::span(both, 1));
    EXPECT_EQ(SayStep::said, "");
    Tutorial::MarkOneShotTutorialAsCompleted(*general, both);
    EXPECT_EQ(SayStep::said, "after ");
    // C1_Main stands there twice because the second call marks it again, and marking announces it
    // each time.
    EXPECT_EQ(completed, "C1_Main C1_Main C1_Dorm C1_End ");
}

// ---- what the player taps ----

struct GuidedTapsTest : ScenariosTest {
    InputController& input = SceneObject::Create("Input").Add<InputController>();
    SceneObject& canvas = Canvas::Create("Canvas").Owner();

    GuidedTapsTest() {
        input.Initialize();
        ServicesRegistry::Register(life, input);
        // The tutorial is enabled before a test adds anything, so the instant triggers in `Guide`
        // fire as soon as their scenario is added.
        tutorial->Enable();
    }
    // `prepare` runs after the tag is set and may change the other fields. The frame that follows
    // lets the button settle before a scenario looks for it.
    Button& AddButton(const std::string& tag, const std::function<void(ButtonInputObject&)>& prepare = {}) {
        SceneObject& object = SceneObject::Create(tag, &canvas);
        object.MakeRect();
        Button& button = object.Add<Button>();
        object.Add<ButtonInputObject>([&](ButtonInputObject& added) {
            added.inputObjectTag = tag;
            if (prepare) prepare(added);
        });
        frame.Run(0.1);
        return button;
    }
    void Pass(int frames = 5) {
        for (int i = 0; i < frames; ++i) frame.Run(0.1);
    }
    // Numbers the names so that each call describes a new asset. It returns a handle, as the
    // scenario may have ended within the five frames of `Pass`.
    Handle<Scenario> Guide(const std::string& steps) {
        const Handle<Scenario> added =
            Add("Guide" + std::to_string(++guides),
                R"(info: { type: "C1_End" }, triggers: ["InstantTrigger"], steps: [)" + steps + "]");
        Pass();
        return added;
    }
    int guides = 0;
};

TEST_F(GuidedTapsTest, NothingElseCanBeUsedUntilTheRightThingWasTapped) {
    Button& stove = AddButton("stove", [](ButtonInputObject& added) {
        added.interactionsCount = 3;
        added.backButtonCounts = true;
    });
    // Bears the same tag, but the checks below are about the first one, which wants three
    // interactions.
    AddButton("stove");
    Guide(
        R"({ class: "InteractWithObject", inputObjectTag: "stove" }, { class: "SayStep", text: "cooked" },
            { class: "WaitForFramesStep", frames: 3 }, "EnableInput")");
    EXPECT_TRUE(input.RestrictedMode());
    EXPECT_TRUE(input.IsAllowed(&stove.Owner()));
    stove.Click();
    stove.Click();
    frame.Run(0.1);
    EXPECT_EQ(SayStep::said, "");
    // The back button is the third interaction after two clicks, as `backButtonCounts` is set: 2 +
    // 1 = 3.
    Input::Get().KeyDown(Key::Escape);
    frame.Run(0.1);
    frame.Run(0.1);
    frame.Run(0.1);
    EXPECT_EQ(SayStep::said, "cooked ");
    EXPECT_TRUE(input.RestrictedMode()) << "until a step says otherwise";
    // The step is over, so even the stove is closed to taps until "EnableInput" comes three frames
    // later.
    EXPECT_FALSE(input.IsAllowed(&stove.Owner()));
    Pass();
    EXPECT_FALSE(input.RestrictedMode());
}

TEST_F(GuidedTapsTest, ATapThatClosesItsScreenCounts) {
    Button& leave = AddButton("leave");
    // Subscribed before the scenario exists. The click switches off the canvas that holds the
    // button, and the step must still count it.
    leave.Clicks().Subscribe(life, [&] { canvas.SetActive(false); });
    Guide(
        R"({ class: "InteractWithObject", inputObjectTag: "leave", restrictOtherInteractions: false },
            { class: "SayStep", text: "left" })");
    leave.Click();
    Pass();
    EXPECT_EQ(SayStep::said, "left ");
}

// Whatever becomes of the target, the player gets his game back.
TEST_F(GuidedTapsTest, AScenarioWithoutItsTargetLeavesNothingBehind) {
    Button& stove = AddButton("stove", [](ButtonInputObject& added) { added.placeOnTop = true; });
    Guide(R"({ class: "InteractWithObject", inputObjectTag: "stove" }, { class: "SayStep", text: "never" })");
    ASSERT_TRUE(input.RestrictedMode());
    // The target goes while the step waits for it. The restriction has to be lifted although no
    // tap will ever come.
    Destroy(&stove.Owner());
    Pass();
    EXPECT_FALSE(input.RestrictedMode());

    // Now the tag is missing from the start. What "DisableInput" took before must be given back as
    // well when the scenario is cancelled.
    Guide(
        R"("DisableInput", { class: "InteractWithObject", inputObjectTag: "stove" },
            { class: "SayStep", text: "never" })");
    EXPECT_FALSE(input.RestrictedMode()) << "it is not there";
    EXPECT_EQ(SayStep::said + completed, "");
}

struct Lamp : TutorialObject {
    static inline std::string log;
    // Writes the tag, then the context: "lamp-1" is the tag "lamp" with -1, the value for a step
    // that brings none.
    void EnableObject(int context) override { log += tutorialObjectTag + std::to_string(context) + " "; }
    void DisableObject() override { log += tutorialObjectTag + " off "; }
};

TEST_F(GuidedTapsTest, ThingsAreSwitchedByTheirTagAndBackWhenTheScenarioIsCutShort) {
    Types::Get().Add<Lamp>();
    Lamp::log.clear();
    // Two objects share the tag, so each step has to leave two entries in the log.
    for (int i = 0; i < 2; ++i)
        SceneObject::Create("lamp").Add<Lamp>([](Lamp& lamp) { lamp.tutorialObjectTag = "lamp"; });
    frame.Run(0.1);
    Guide(
        R"({ class: "EnableTutorialObjectStep", tutorialObjectTag: "lamp" },
            { class: "DisableTutorialObjectStep", tutorialObjectTag: "lamp" })");
    EXPECT_EQ(Lamp::log, "lamp-1 lamp-1 lamp off lamp off ");
    Lamp::log.clear();
    const auto scenario =
        Guide(R"({ class: "EnableTutorialObjectStep", tutorialObjectTag: "lamp", context: 4 }, "NeverTrigger")");
    // The scenario hangs in "NeverTrigger" and has no step that switches the lamps off; cutting it
    // short must do that.
    scenario->Disable();
    EXPECT_EQ(Lamp::log, "lamp4 lamp4 lamp off lamp off ");
}

// Designers are told before a player is stuck.
TEST_F(ScenariosTest, AStepThatAsksForATagNobodyHasIsAMistake) {
    // Only described, not added: `Check` finds the mistakes in the text without a scenario being
    // created. The second step is a bare name, so its tag is missing.
    Describe("Lost", R"(info: { type: "C1_End" },
        steps: [{ class: "DisableTutorialObjectStep", tutorialObjectTag: "moon" }, "InteractWithObject"])");
    std::string all;
    for (const std::string& problem : Assets::Get().Check()) all += problem + "\n";
    EXPECT_NE(all.find("there is no \"moon\""), std::string::npos) << all;
    EXPECT_NE(all.find("inputObjectTag: expected a tag"), std::string::npos) << all;
    EXPECT_NE(all.find("Lost: line 3"), std::string::npos) << all;
}

}  // namespace
}  // namespace dawn

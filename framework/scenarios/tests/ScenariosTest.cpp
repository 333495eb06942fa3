#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/EntityStates.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/WaitForClicks.h"
#include "framework/ui/UiManager.h"

namespace dawn {

struct SayStep : ScenarioStep {
    static inline std::string said;
    void Describe(Fields& fields) override { fields.Add("text", text); }
    void PerformState(IStackStateMachine& machine) override {
        said += text + " ";
        machine.StateCompleted(*this);
    }
    std::string text;
};

struct SignalTrigger : ScenarioTrigger {
    static inline Subject<std::string>* signals = nullptr;
    void Describe(Fields& fields) override { fields.Add("name", name); }
    void OnEnable(Entity*) override {
        signals->Subscribe(enabled, [this](const std::string& signal) {
            if (signal == name) InvokeOnTrigger();
        });
    }
    std::string name;
};

namespace {

struct ScenariosTest : testing::Test {
    Frame frame;
    World world;
    Lifetime life;
    VersionsController versions{"0.26.3"};
    MessageService messages;
    Subject<std::string> signals;
    std::unique_ptr<Dimension> general = std::make_unique<Dimension>(DimensionName::General);
    Tutorial* tutorial = nullptr;
    std::string completed;

    ScenariosTest() {
        SayStep::said.clear();
        SignalTrigger::signals = &signals;
        Types& types = Types::Get();
        types.Clear();
        RegisterEntities(types);
        RegisterScenarios(types);
        types.Add<SayStep>();
        types.Add<SignalTrigger>();
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
        DimensionsUtility::Configure({.dimension = [this](DimensionName) { return general.get(); },
                                      .messages = [this](DimensionName) { return &messages; }});
        messages.Receive<ScenarioCompletedMessage>().Subscribe(life, [this](const ScenarioCompletedMessage& message) {
            completed += NameOf(message.info.type) + " ";
        });
        StartTutorial();
    }
    ~ScenariosTest() override {
        for (MainController* controller : general->GetAllMainControllers()) controller->Disable();
        Types::Get().Clear();
    }

    void StartTutorial() {
        Dimension::SetCurrent(general.get());
        SequenceSSM::CreateAndRun({std::make_shared<InitOrCreate>(TypeAlias::Tutorial)});
        tutorial = ServicesRegistry::Get<Tutorial>();
    }
    // What the player does between two games.
    void SaveAndLoad() {
        const std::string bytes = SaveStream::GetBytes({general.get()});
        tutorial->Reset();
        for (MainController* controller : general->GetAllMainControllers()) controller->Disable();
        auto [loaded] = SaveStream::LoadFromBytes<Dimension>(bytes);
        const auto all = loaded->GetAllEntities();
        general = std::make_unique<Dimension>(DimensionName::General);
        for (Entity* entity : all) general->AddExistingEntity(entity->shared_from_this());
        StartTutorial();
        for (Entity* entity : general->GetEntitiesByType(TypeAlias::Scenario)) (void)entity->MainController()->Initialize();
        tutorial->Enable();
    }
    static void Describe(const std::string& name, const std::string& steps) {
        Assets::Get().AddText(name, "{ EntityBuilder: { " + name + R"(: { components: [
            { class: "TypeComponent", alias: "Scenario" }, { class: "ScenarioStepsComponent", )" + steps + "}]}}}");
    }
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

TEST_F(ScenariosTest, AOneShotScenarioRunsItsStepsAndNeverComesAgain) {
    Add("Intro", R"(info: { type: "C1_Main", oneShot: true },
        triggers: ["InstantTrigger", { class: "SignalTrigger", name: "go" }],
        steps: [{ class: "SayStep", text: "one" },
                { class: "CompositeStep", steps: [{ class: "SayStep", text: "two" }, { class: "CompositeStep" }] },
                { class: "WhenAllStep", branches: [{ class: "WaitForFramesStep", frames: 2 },
                                                   { class: "SayStep", text: "three" }] },
                { class: "SayStep", text: "four" }])");
    Handle<Scenario> intro = general->GetEntitiesByType(TypeAlias::Scenario)[0]->MainController<Scenario>();
    signals.Emit("go");
    EXPECT_EQ(intro->Status(), ScenarioStatus::None) << "nothing begins before the game is ready";
    tutorial->Enable();
    int announced = 0;
    tutorial->OnScenarioCompleted(AuxiliaryTutorialType::C1_Main).Subscribe(life, [&] { ++announced; });
    signals.Emit("go");
    EXPECT_EQ(SayStep::said, "one two three ");
    EXPECT_TRUE(tutorial->IsScenarioRunning(AuxiliaryTutorialType::C1_Main));
    EXPECT_TRUE(tutorial->IsActivationRestricted());
    frame.Run(0.1);
    frame.Run(0.1);
    EXPECT_EQ(SayStep::said, "one two three four ");
    EXPECT_EQ(completed, "C1_Main ");
    EXPECT_FALSE(tutorial->IsActivationRestricted());
    EXPECT_FALSE(tutorial->IsAnyScenarioActive());
    EXPECT_TRUE(general->GetEntitiesByType(TypeAlias::Scenario).empty());
    EXPECT_EQ(Add("Intro"), nullptr);
    tutorial->OnScenarioCompleted(AuxiliaryTutorialType::C1_Main).Subscribe(life, [&] { ++announced; });
    EXPECT_EQ(announced, 2);
}

TEST_F(ScenariosTest, TheMostImportantGoesFirstAndMayHoldOthersBack) {
    tutorial->Enable();
    const auto add = [this](const std::string& name, int priority, const std::string& rules) {
        Add(name, "priority: " + std::to_string(priority) + R"(, info: { type: "C1_End", )" + rules +
                      R"(}, triggers: [{ class: "SignalTrigger", name: "go" }], steps: [{ class: "SayStep", text: ")" +
                      name + R"(" }, { class: "SignalTrigger", name: ")" + name + R"(" }])");
    };
    add("First", 0, "");
    signals.Emit("go");
    add("Seven", 7, "restrictOtherScenarios: false");
    add("Five", 5, "");
    add("AlsoFive", 5, "");
    add("Three", 3, "restrictOtherScenarios: false");
    add("Free", 1, "restrictOtherScenarios: false, ignoreRestriction: true");
    signals.Emit("go");
    EXPECT_EQ(SayStep::said, "First Free ");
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
        steps: [{ class: "SayStep", text: "wait" }, { class: "WaitForFramesStep", frames: 3 }, { class: "SayStep", text: "gift" }])");
    tutorial->Enable();
    frame.Run(0.1);
    SaveAndLoad();
    EXPECT_EQ(SayStep::said, "wait wait ");
    EXPECT_EQ(completed, "");
    EXPECT_TRUE(tutorial->IsActivationRestricted());
    for (int i = 0; i < 3; ++i) frame.Run(0.1);
    EXPECT_EQ(SayStep::said, "wait wait gift ");
    EXPECT_EQ(completed, "C1_Food_Collected ");
    EXPECT_FALSE(tutorial->IsActivationRestricted()) << "it ran once, so it restricts once";
    SaveAndLoad();
    EXPECT_TRUE(tutorial->IsCompleted(AuxiliaryTutorialType::C1_Food_Collected));
}

TEST_F(ScenariosTest, OneThatWasHeldBackIsTakenUpAfterALoad) {
    Add("Long", R"(info: { type: "C1_Dorm" }, triggers: [{ class: "SignalTrigger", name: "long" }], steps: ["NeverTrigger"])");
    Add("Held", R"(info: { type: "C1_End" }, triggers: ["InstantTrigger"], steps: [{ class: "SayStep", text: "held" }])");
    tutorial->IncreaseRestrictions();
    tutorial->Enable();
    EXPECT_EQ(SayStep::said, "");
    SaveAndLoad();
    EXPECT_EQ(SayStep::said, "held ");
    EXPECT_FALSE(tutorial->IsActivationRestricted());
    signals.Emit("long");
    EXPECT_TRUE(tutorial->IsScenarioRunning(AuxiliaryTutorialType::C1_Dorm));
}

TEST_F(ScenariosTest, AStepMayRestrictOthersLater) {
    tutorial->Enable();
    Add("Quiet", R"(info: { type: "C1_Dorm", restrictOtherScenarios: false }, triggers: ["InstantTrigger"],
        steps: ["RestrictOtherScenariosActivationStep", "RestrictOtherScenariosActivationStep", "WaitForFramesStep"])");
    EXPECT_TRUE(tutorial->IsActivationRestricted());
    frame.Run(0.1);
    EXPECT_FALSE(tutorial->IsActivationRestricted());
}

struct Quests : UIElement<int> {
    static inline int shown = 0;
    void OnShow(int number) override { shown = number; }
};
struct Letter : Quests {};

TEST_F(ScenariosTest, ItShowsScreensAndWaitsForThePlayerToCloseThem) {
    Types& types = Types::Get();
    AddScreen<Quests>(types, UiElementType::Quests);
    UiManager& screens = UiManager::Get();
    screens.Initialize();
    tutorial->Enable();
    const auto pass = [&] {
        for (int i = 0; i < 3; ++i) frame.Run(0.1);
    };
    Add("Screens", R"(info: { type: "C1_End" },
        triggers: [{ class: "WaitForUiElementHideTrigger", elementType: "Quests" }],
        steps: [{ class: "WaitForUIElementOpenStep", uiElement: "Quests" }, { class: "SayStep", text: "open" },
                "WaitForNoScreensOpened", { class: "SayStep", text: "free" },
                { class: "ShowUiStep", uiElementType: "Quests", context: 5 }, { class: "SayStep", text: "shown" },
                { class: "WaitForUiElementHideStep", elementType: "Quests" }, { class: "SayStep", text: "closed" }])");
    const auto open = [&] {
        screens.ShowUiElement(UiElementType::Quests, 1);
        pass();
    };
    const auto close = [&] {
        screens.HideUiElement(UiElementType::Quests);
        pass();
    };
    open();
    EXPECT_EQ(SayStep::said, "");
    close();
    EXPECT_EQ(SayStep::said, "");
    open();
    EXPECT_EQ(SayStep::said, "open ");
    close();
    EXPECT_EQ(SayStep::said, "open free shown ");
    EXPECT_EQ(Quests::shown, 5);
    close();
    EXPECT_EQ(SayStep::said, "open free shown closed ");

    types.Add<Letter>();
    Add("Post", R"(info: { type: "C1_End" }, triggers: ["InstantTrigger"],
        steps: [{ class: "ShowUiElementInfoStep", element: "Letter", context: 7 }, { class: "SayStep", text: "read" }])");
    pass();
    EXPECT_EQ(Quests::shown, 7);
    EXPECT_TRUE(screens.IsShowing<Letter>());
    EXPECT_EQ(SayStep::said, "open free shown closed read ");
}

TEST_F(ScenariosTest, WithNothingToLookAtItIsCancelled) {
    tutorial->Enable();
    Scenario* scenario = Add("Look", R"(info: { type: "C1_End" }, triggers: ["InstantTrigger"],
        steps: ["StopFocusCamera", "FocusEveryFrameStep", { class: "FocusCamera", mode: "CameraTargetTag", targetTag: "gate" },
                { class: "SayStep", text: "never" }])");
    EXPECT_EQ(scenario->Status(), ScenarioStatus::Canceled);
    EXPECT_EQ(SayStep::said + completed, "");
}

TEST_F(ScenariosTest, AnyClickEndsAWait) {
    auto waiting = SequenceSSM::CreateAndRun({std::make_shared<WaitForAnyClickState>()});
    frame.Run(0.1);
    EXPECT_FALSE(waiting->IsFinished());
    Input::Get().Tap({1, 1});
    frame.Run(0.1);
    EXPECT_TRUE(waiting->IsCompleted());
}

TEST_F(ScenariosTest, ATriggerWaitsForOtherScenarios) {
    tutorial->Enable();
    Add("After", R"(info: { type: "C1_End" }, steps: [{ class: "SayStep", text: "after" }],
        triggers: [{ class: "ScenarioCompletedTrigger", types: ["C1_Main", "C1_Dorm"] }])");
    const AuxiliaryTutorialType both[] = {AuxiliaryTutorialType::C1_Main, AuxiliaryTutorialType::C1_Dorm};
    Tutorial::MarkOneShotTutorialAsCompleted(*general, std::span(both, 1));
    EXPECT_EQ(SayStep::said, "");
    Tutorial::MarkOneShotTutorialAsCompleted(*general, both);
    EXPECT_EQ(SayStep::said, "after ");
    EXPECT_EQ(completed, "C1_Main C1_Main C1_Dorm C1_End ");
}

}  // namespace
}  // namespace dawn

#pragma once

#include <vector>

#include "engine/content/AssetReference.h"
#include "framework/entities/Component.h"
#include "framework/scenarios/ScenarioStep.h"

// What is known of a scenario: its id, when it may run, how far it is. See Scenario.h for how it runs.
namespace dawn {

// Scenarios that the game asks about have an id. Content names it beside the scenario; features, the ones they wait
// for. Saves hold the numbers.
#define NO_TUTORIAL(X) X(None, 0)
OPEN_ENUM(AuxiliaryTutorialType, uint8_t, NO_TUTORIAL)

// Single bits, so that several can be asked for at once.
enum class ScenarioStatus : int32_t {
    None = 0,
    WaitForTrigger = 1,
    Triggered = 2,  // waits for those that restrict it
    InProgress = 4,
    Finished = 8,
    Canceled = 16,
    Destroyed = 32,
    CompletedSomehow = Finished | Destroyed,
};

struct ScenarioInfo {
    AuxiliaryTutorialType type = AuxiliaryTutorialType::None;
    // While it runs, only those start that ignore restrictions.
    bool restrictOtherScenarios = true;
    bool ignoreRestriction = false;
    // Once completed, it never comes again.
    bool oneShot = false;

    static ScenarioInfo OneShot(AuxiliaryTutorialType type) { return {.type = type, .oneShot = true}; }
    void Describe(Fields& fields);
};

// Published for every scenario that came to its end.
struct ScenarioCompletedMessage {
    ScenarioInfo info;
    int blueprint = 0;  // 0 if it was only marked as seen
};

// The blueprint of a scenario. Its triggers and steps are copied for each run.
struct ScenarioStepsComponent : SettingsComponent {
    void Describe(Fields& fields) override;
    int priority = 0;  // the highest starts first
    ScenarioInfo info;
    std::vector<std::shared_ptr<ScenarioTrigger>> triggers;  // one after the other
    std::vector<std::shared_ptr<ScenarioStep>> steps;
};

struct ScenarioStatusComponent : Component {
    void Save(SaveStream& s) override { s(status); }
    ScenarioStatus status = ScenarioStatus::None;
};

// The scenarios that come with a city, a battle or whatever else carries this.
struct ScenariosComponent : SettingsComponent {
    void Describe(Fields& fields) override { FIELDS(scenarios); }
    std::vector<AssetId> scenarios;
};

// What the player has been through.
struct TutorialStatusComponent : Component {
    void Save(SaveStream& s) override {
        s(completed);
        if (s.Since(3300)) s(brought);
    }
    bool IsCompleted(AuxiliaryTutorialType type) const;
    void OnCompleted(const ScenarioInfo& info);
    // Notes the scenarios with which cities have come.
    void Bring(const std::vector<AssetId>& scenarios);
    std::vector<AuxiliaryTutorialType> completed;
    std::vector<int32_t> brought;  // the only trace of those without an id
};

struct VirodaTutorialStatus : Component {
    void Save(SaveStream& s) override { s(everLoaded); }
    bool everLoaded = false;
};

}  // namespace dawn

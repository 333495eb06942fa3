/*
 * Registers the types that totems need and defines two parts for scenarios: a step that tops up a
 * totem and a trigger that waits for an amount. Both look the totem up by its id through the
 * mechanic. If either is missing, the step completes without granting anything, while the trigger
 * does not subscribe and so stays silent.
 */
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/totems/TotemAutopilot.h"
#include "game/totems/TotemQuests.h"
#include "game/totems/TotemRewards.h"
#include "game/totems/TotemsMechanic.h"
#include "game/totems/TotemsModuleController.h"

namespace dawn {

// ---- steps and triggers of scenarios ----

// Gives so many totems of a kind, for a scenario that goes on with them.
struct GrantMissingTotems : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        TotemsMechanic* mechanic = TotemsMechanic::Get();
        Totem* totem = mechanic ? mechanic->GetExistingTotem(totemId) : nullptr;
        // Grants only what is lacking: with 3 in total and 5 needed it gives 2, and with 5 or more
        // it gives none. Running the step again therefore adds nothing extra.
        if (totem && neededAmount > totem->Total())
            mechanic->GrantTotem(totem->Config(), neededAmount - totem->Total());
        // Reached in every case, so a missing totem can't hold up the scenario.
        machine.StateCompleted(*this);
    }
    void Describe(Fields& fields) override { FIELDS(totemId, neededAmount); }
    std::string totemId;
    int neededAmount = 0;
};

struct TotemAmountTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        TotemsMechanic* mechanic = TotemsMechanic::Get();
        Totem* totem = mechanic ? mechanic->GetExistingTotem(totemId) : nullptr;
        if (!totem) return;
        // First lets a single matching total through, so the trigger fires at most once each time
        // it is enabled, even if the total drops and climbs again.
        totem->Total().Stream().First([this](int total) { return total >= neededAmount; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
    void Describe(Fields& fields) override { FIELDS(totemId, neededAmount); }
    std::string totemId;
    int neededAmount = 0;
};

void RegisterTotems(Types& types) {
    types.Add<TotemsMechanic>(30057);
    types.Add<TotemsSettingsComponent>(30058);
    types.Add<TotemsStatusComponent>(30059);
    types.Add<TotemData>(30063);
    types.Add<TotemsModuleController>(30060);
    types.Add<TotemsModuleStatusComponent>(30061);
    types.Add<TotemsModuleSettingsComponent>(30062);
    types.Add<TotemConfig>();
    types.Add<TotemEffectsConfig>();
    types.Add<TotemUiConfig>();
    types.Add<TotemList>();
    types.Add<TotemUpgradeQuestInfo>();
    types.Add<EvolveSomeTotemsQuestInfo>();
    types.Add<TotemEvolveQuestInfo>();
    types.Add<GrantMissingTotems>();
    types.Add<TotemAmountTrigger>();
    RegisterTotemAutopilot(types);
}

}  // namespace dawn

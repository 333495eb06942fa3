/*
 * Ties the drifters to quests, to the automated player and to scenarios. Quests count exchange
 * messages, the automated player trades with whoever is ready, and the scenario steps bring a
 * drifter in, open his popup and wait for the end of the visit. The steps hand nothing to each
 * other but what the drifter mechanics and the UI already hold, so a scenario names the same
 * drifter in each. RegisterDrifters makes the types known and gives exchange quests the same
 * action that the autopilot state performs.
 */
#include <ranges>

#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/UiManager.h"
#include "game/drifters/DrifterCenter.h"
#include "game/drifters/DrifterExchanges.h"
#include "game/drifters/DrifterQuests.h"
#include "game/drifters/DrifterScreenIds.h"
#include "game/quests/QuestAutopilot.h"

namespace dawn {

void DrifterExchangeQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<DrifterExchangeMessage>()); }

namespace {

// ---- the automated player ----

// Whoever came last is asked first.
struct DrifterExchangeAction : IAutopilotAction {
    // Makes at most one exchange per call. The drifters present are held in a local vector, so an
    // exchange that changes who is present can't upset the loop.
    AutopilotActionResult Perform() override {
        const auto* center = DrifterCenterMechanic::Current();
        if (!center) return AutopilotActionResult::Fail();
        const std::vector<Handle<DrifterController>> present = center->PresentDrifters().Items();
        for (const auto& drifter : present | std::views::reverse) {
            // A drifter whose AutoExchange gives false is passed over, and the one who came before
            // him is tried.
            if (drifter && drifter->IsReadyForExchange() && drifter->Exchange().AutoExchange())
                return AutopilotActionResult::Success();
        }
        return AutopilotActionResult::Fail();
    }
};
struct DrifterExchangeAutopilotState : IAutopilotState {
    AutopilotActionResult Perform() override { return DrifterExchangeAction().Perform(); }
};

// ---- steps of scenarios ----

// Brings a drifter to the city, if there is room.
struct SpawnDrifterStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELD(id, Required()); }
    void PerformState(IStackStateMachine& machine) override {
        // The result isn't looked at: the scenario goes on at once, whether or not a drifter came
        // and even without a center.
        if (auto* center = DrifterCenterMechanic::Current()) center->TrySpawnDrifter(id);
        machine.StateCompleted(*this);
    }
    DrifterId id = DrifterId::None;
};
struct ShowDrifterPopupStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELD(id, Required()); }
    void PerformState(IStackStateMachine& machine) override {
        UiManager::Get().ShowUiElement(Screens::DrifterPopup, &DrifterMechanic::Get()->GetDrifter(id), {.force = true});
        // Completes without waiting for the popup to close; WaitForDrifterStep does the waiting.
        machine.StateCompleted(*this);
    }
    DrifterId id = DrifterId::None;
};
// Goes on when the player has taken what a drifter brought, or has closed his window.
struct WaitForDrifterStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELD(id, Required()); }
    void PerformState(IStackStateMachine& machine) override {
        // The drifter is captured by reference and has to outlive the wait.
        const auto isDone = [&drifter = DrifterMechanic::Get()->GetDrifter(id)](Unit) {
            const UiManager& ui = UiManager::Get();
            // A popup still being prepared counts as open. Otherwise the wait could end between
            // the request for the popup and its appearance, while the drifter is still ready.
            return !drifter.IsReadyForExchange() || !(ui.IsPreparingElement() || ui.IsShowing(Screens::DrifterPopup));
        };
        UiManager::Get().OnAfterUpdate().First(isDone).Subscribe(running,
                                                                 [this, &machine] { machine.StateCompleted(*this); });
    }
    DrifterId id = DrifterId::None;
};

}  // namespace

// The entry in the list of what the automated player does.
struct TradeWithDrifters : SimpleActionConfig<DrifterExchangeAutopilotState> {};

void RegisterDrifterExchanges(Types& types);
void RegisterBargains(Types& types);
void RegisterDrifterCenter(Types& types);
void RegisterDrifterCamp(Types& types);

void RegisterDrifters(Types& types) {
    types.Add<DrifterMechanic>(30035);
    types.Add<DrifterMechanicSettings>(30033);
    types.Add<DrifterMechanicStatus>(30038);
    types.Add<DrifterStatusComponent>(30036);
    types.Add<DrifterConfig>();
    RegisterDrifterExchanges(types);
    RegisterBargains(types);
    RegisterDrifterCenter(types);
    RegisterDrifterCamp(types);
    types.Add<DrifterExchangeQuestInfo>();
    types.Add<SpawnDrifterStep>();
    types.Add<ShowDrifterPopupStep>();
    types.Add<WaitForDrifterStep>();
    types.Add<TradeWithDrifters>();
    FulfilQuests<DrifterExchangeQuestInfo>(
        [](const Quest&, const DrifterExchangeQuestInfo&) -> std::unique_ptr<IAutopilotAction> {
            return std::make_unique<DrifterExchangeAction>();
        });
}

}  // namespace dawn

/*
 * Adds battle steps to tutorials: finding a hero's card in the arena, waiting for a state of the
 * battle, and pointing at a skill that is ready. The steps report to the state machine that runs
 * them, while the pointer follows a unit panel's property until it is disabled.
 */
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/TutorialObjects.h"
#include "game/battles/BattleInstance.h"
#include "game/screens/battles/ArenaScreens.h"
#include "game/screens/battles/BattlerViewScreen.h"

namespace dawn {

namespace {

// Finds a hero whom the player can take along into the arena.
struct FindArenaCardStep : FindUiElementAndSetAsContext<AdventureViewScreen> {
    void Describe(Fields& fields) override { FIELD(index, AtLeast(0)); }
    Behaviour* GetElement(AdventureViewScreen& screen) const override {
        return screen.selectionPanel->GetCardPanel(index);
    }
    // Clears the context first, so that an element found by an earlier step isn't taken for this
    // card while the search goes on.
    void Do(IStackStateMachine& machine) override {
        SetContextUiElement(machine, nullptr);
        FindUiElementAndSetAsContext::Do(machine);
    }
    int index = 0;
};

struct WaitForBattleStateStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(state); }
    void PerformState(IStackStateMachine& machine) override {
        const auto* battle = ServicesRegistry::Get<IBattleController>();
        // Without a battle the state could never come, so the step is completed at once and
        // doesn't hold up the scenario.
        if (!battle) return machine.StateCompleted(*this);
        battle->CurrentState()
            .Stream()
            .First([this](BattleState now) { return now == state; })
            .Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
    BattleState state = BattleState::Active;
};

// Shows a hand over a unit's panel, as long as its skill can be used.
class SkillPointerTutorialObject : public PointerTutorialObject {
    Handle<BattlerAgentPanel> panel;  // its own, unless another is set
    Lifetime watching;

    void EnableObject(int context) override {
        // Ends an earlier watch first, so enabling twice doesn't leave two subscriptions.
        DisableObject();
        const auto* watched = panel ? panel.Get() : Owner().GetHereOrAbove<BattlerAgentPanel>();
        if (!watched) return;
        // The hand comes and goes with the skill. Only the base class is called to hide it, since
        // this class's DisableObject would end the watch as well.
        watched->IsSkillAvailable().Subscribe(watching, [this, context](bool isAvailable) {
            if (isAvailable) PointerTutorialObject::EnableObject(context);
            else PointerTutorialObject::DisableObject();
        });
    }
    void DisableObject() override {
        // The watch ends before the hand is hidden; otherwise the next change could bring it back.
        watching.Renew();
        PointerTutorialObject::DisableObject();
    }
    void Describe(Fields& fields) override {
        PointerTutorialObject::Describe(fields);
        FIELDS(panel);
    }
};

}  // namespace

void RegisterBattleSteps(Types& types) {
    types.Add<FindArenaCardStep>();
    types.Add<WaitForBattleStateStep>();
    types.Add<SkillPointerTutorialObject>();
}

}  // namespace dawn

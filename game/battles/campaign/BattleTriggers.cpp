#include "engine/base/Types.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/modes/AdventureMode.h"

// What scenarios about battles wait for. Only content names them.
namespace dawn {

namespace {

// Fires when that battle is won; the first one is 0.
struct BattleCompletedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(index); }
    void OnEnable(Entity*) override {
        BattlerMode::Get()
            ->BattleIndex()
            .Stream()
            .First([this](int next) { return next > index; })
            .Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    int index = 0;
};

// Fires when the next battle is one of those.
struct BattleIndexTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(minIndex, maxIndex); }
    void OnEnable(Entity*) override {
        BattlerMode::Get()
            ->BattleIndex()
            .Stream()
            .First([this](int next) { return next >= minIndex && next <= maxIndex; })
            .Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    int minIndex = 0, maxIndex = 0;
};

struct ArenaStartedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        AdventureMode::Get()
            ->CurrentState()
            .Stream()
            .First([](AdventureState now) { return now != AdventureState::NotStarted; })
            .Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};

// A scenario leads the player through the next fight.
struct SetTutorialArenaStep : InstantStep {
    void Do(IStackStateMachine& machine) override {
        WhenCutShort(machine, [] { AdventureMode::Get()->isTutorial = false; });
        AdventureMode::Get()->isTutorial = true;
    }
};
struct SetTutorialBattleStep : InstantStep {
    void Do(IStackStateMachine& machine) override {
        WhenCutShort(machine, [] { BattlerMode::Get()->isTutorial = false; });
        BattlerMode::Get()->isTutorial = true;
    }
};

}  // namespace

void RegisterBattleTriggers(Types& types) {
    types.Add<BattleCompletedTrigger>();
    types.Add<BattleIndexTrigger>();
    types.Add<ArenaStartedTrigger>();
    types.Add<SetTutorialArenaStep>();
    types.Add<SetTutorialBattleStep>();
}

}  // namespace dawn

#include "engine/base/Types.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/modes/BattlerMode.h"

// What scenarios about battles wait for. Only content names them.
namespace dawn {

struct BattlesWonTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { fields.Add("battles", battles); }
    void OnEnable(Entity*) override {
        BattlerMode::Get()->BattleIndex().Stream().First([this](int won) { return won >= battles; }).Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    int battles = 1;
};

void RegisterBattleTriggers(Types& types) { types.Add<BattlesWonTrigger>(); }

}  // namespace dawn

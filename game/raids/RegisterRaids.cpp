#include "engine/base/Types.h"
#include "framework/core/TypeAliases.h"
#include "game/raids/RaidAutopilot.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidQuests.h"
#include "game/raids/RaidSkill.h"

namespace dawn {

void RegisterRaidPatches(Types& types);

void RegisterRaids(Types& types) {
    types.Add<RaidTroopsConfig>();
    types.Add<RaidViewConfig>();
    types.Add<RaidTemplate>();
    types.Add<RaidTierConfig>();
    types.Add<RaidSkillInfo>();
    types.Add<RaidMechanicSettings>(TypeAlias::RaidMechanicSettings);
    types.Add<RaidMechanicStatus>(TypeAlias::RaidMechanicStatus);
    types.Add<RaidInstanceData>(TypeAlias::RaidInstanceData);
    types.Add<RaidEnemyArmy>(TypeAlias::RaidEnemyArmy);
    types.Add<RaidPlayerArmy>(TypeAlias::RaidPlayerArmy);
    types.Add<RaidMechanic>(TypeAlias::RaidMechanic);
    types.Add<TroopsProductionSettings>(TypeAlias::TroopsProductionSettings);
    types.Add<TroopsProductionStatus>(TypeAlias::TroopsProductionStatus);
    types.Add<TroopsProduction>(TypeAlias::TroopsProduction);
    RegisterRaidQuests(types);
    RegisterRaidAutopilot(types);
    RegisterRaidPatches(types);
}

}  // namespace dawn

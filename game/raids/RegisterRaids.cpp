/*
 * Adds the types of raids and troop training to the registry it is given, then has quests,
 * autopilot and patches add theirs.
 */
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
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
    // The numbers are distinct but don't follow the order of the lines, so check a new one against
    // them all.
    types.Add<RaidMechanicSettings>(30045);
    types.Add<RaidMechanicStatus>(30049);
    types.Add<RaidInstanceData>(30046);
    types.Add<RaidEnemyArmy>(30047);
    types.Add<RaidPlayerArmy>(30048);
    types.Add<RaidMechanic>(30044);
    types.Add<TroopsProductionSettings>(30052);
    types.Add<TroopsProductionStatus>(30054);
    types.Add<TroopsProduction>(30053);
    RegisterRaidQuests(types);
    RegisterRaidAutopilot(types);
    RegisterRaidPatches(types);
}

}  // namespace dawn

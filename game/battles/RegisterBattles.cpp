/*
 * Adds the types that battles need to the given registry, then passes it on for the kinds of skill
 * effects.
 */
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
#include "game/battles/BattleInstance.h"
#include "game/battles/SkillEffects.h"

namespace dawn {

void RegisterBattles(Types& types) {
    types.Add<FightingSettings>(21007);
    types.Add<AutoAttackInfo>();
    types.Add<SkillInfo>();
    types.Add<BattleFieldLayout>();
    RegisterSkillEffects(types);
}

}  // namespace dawn

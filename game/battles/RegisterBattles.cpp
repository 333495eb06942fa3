#include "engine/base/Types.h"
#include "framework/core/TypeAliases.h"
#include "game/battles/BattleInstance.h"
#include "game/battles/SkillEffects.h"

namespace dawn {

void RegisterBattles(Types& types) {
    types.Add<FightingSettings>(TypeAlias::FightingSettings);
    types.Add<AutoAttackInfo>();
    types.Add<SkillInfo>();
    types.Add<BattleFieldLayout>();
    RegisterSkillEffects(types);
}

}  // namespace dawn

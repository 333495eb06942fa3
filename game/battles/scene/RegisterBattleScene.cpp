/*
 * Makes the types of the battle scene known to the registry it is given: the figures and what they
 * throw, the scene and its camera, the skills' areas and staging, and the units' bars and effects.
 */
#include "engine/base/Types.h"
#include "game/battles/scene/BattlerBehaviour.h"
#include "game/battles/scene/SkillArea.h"
#include "game/battles/scene/SkillStaging.h"
#include "game/battles/scene/UnitBars.h"

namespace dawn {

void RegisterBattleScene(Types& types) {
    types.Add<BattlerFigure>();
    types.Add<FightSounds>();
    types.Add<ThrownObject>();
    types.Add<BattlerBehaviour>();
    types.Add<BattleCameraBehaviour>();
    types.Add<SkillAreaHandler>();
    types.Add<SkillUsageBehaviour>();
    types.Add<SkillUsageMaterialBehaviour>();
    types.Add<SkillUsageParticleBehaviour>();
    types.Add<TemporaryEffectsUIConfig>();
    types.Add<BattlerUnitEffectsPanel>();
    types.Add<UnitBarHandler>();
}

}  // namespace dawn

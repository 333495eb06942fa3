/*
 * Adds the city's effect handlers and the behaviours of its main module, vents and decor to the
 * type registry it is given. It keeps no state and only fills that registry, so a new handler or
 * behaviour of the city's effects needs its own line here.
 */
#include "engine/base/Types.h"
#include "game/effects/city/Environment.h"
#include "game/effects/city/MainModuleReactors.h"
#include "game/effects/city/ModuleBadges.h"
#include "game/effects/city/ObjectEffects.h"

namespace dawn {

void RegisterCityEffects(Types& types) {
    types.Add<ModuleInfoEffectHandler>();
    types.Add<MainModuleWarningEffectHandler>();
    types.Add<CanteenStockEffectHandler>();
    types.Add<WorkstationSlotEffectHandler>();

    types.Add<MainModuleAnimationSwitcher>();
    types.Add<MainModuleReactorAction>();
    types.Add<MainModuleReactorMaterialSwitcher>();
    types.Add<MainModuleReactorTubeFlow>();
    types.Add<MainModuleWaterEffectBehaviour>();
    types.Add<MainModuleWaterEffectBehaviour1>();
    types.Add<VentRotatorBehaviour>();
    types.Add<MainModuleToggleEnvironmentBehaviour>();
    types.Add<DecorScaleBehaviour>();

    types.Add<HighlightMaterialEffectHandler>();
    types.Add<MeshRendererEffectHandler>();
    types.Add<VirodaSkillEffectHandler>();
}

}  // namespace dawn

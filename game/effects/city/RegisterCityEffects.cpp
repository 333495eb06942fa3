#include "engine/base/Types.h"
#include "game/effects/city/ModuleBadges.h"

namespace dawn {

void RegisterCityEffects(Types& types) {
    types.Add<ModuleInfoEffectHandler>();
    types.Add<MainModuleWarningEffectHandler>();
    types.Add<WorkstationSlotEffectHandler>();
}

}  // namespace dawn

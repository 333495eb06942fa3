/*
 * Turns the watchtower's first property, a percentage, into a share of speed, scaled by the
 * manager's effect and a temporary boost; the effect info for its properties reports the same
 * factor.
 */
#include "game/modules/OtherModules.h"

#include "game/effects/EffectsDatabase.h"
#include "game/modules/TemporaryEffects.h"

namespace dawn {

void WatchtowerModuleController::SetEntity(Entity& e) {
    ModuleController::SetEntity(e);
    (void)e.Settings<ModulePropertiesSettings>();
}

void WatchtowerModuleController::PrimeInitialization() {
    ModuleController::PrimeInitialization();
    wallDefenceInfo = ShowOverBuilding(EffectsDatabase::Get().wallDefenceInfo);
}

float WatchtowerModuleController::SpeedPercent() const {
    // An effect of 20 with a factor of 1.5 gives 0.3.
    return (Property0()->Effect() / 100).AsFloat() * SpeedFactor();
}

float WatchtowerModuleController::SpeedFactor() const {
    return ManagerEffect() * (1 + GetTemporaryEffect(RefContext(), BoostedProperty::AgentSpeed));
}

std::shared_ptr<PropertyEffectInfo> WatchtowerModuleController::GetPropertyEffectInfo(int) {
    return std::make_shared<SimpleEffectInfo>(PropertyEffectType::Speed, [this] { return SpeedFactor(); });
}

}  // namespace dawn

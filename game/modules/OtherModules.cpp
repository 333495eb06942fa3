#include "game/modules/OtherModules.h"

#include "game/effects/EffectsDatabase.h"
#include "game/modules/TemporaryEffects.h"

namespace dawn {

void WatchtowerModuleController::PrimeInitialization() {
    ModuleController::PrimeInitialization();
    wallDefenceInfo = ShowOverBuilding(EffectsDatabase::Get().wallDefenceInfo);
}

float WatchtowerModuleController::SpeedPercent() const {
    const float boost = 1 + GetTemporaryEffect(RefContext(), BoostedProperty::AgentSpeed);
    return (Property0()->Effect() / 100).AsFloat() * ManagerEffect() * boost;
}

}  // namespace dawn

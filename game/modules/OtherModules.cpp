#include "game/modules/OtherModules.h"

#include "game/effects/EffectsDatabase.h"
#include "game/modules/TemporaryEffects.h"

namespace dawn {

void WatchtowerModuleController::PrimeInitialization() {
    ModuleController::PrimeInitialization();
    const auto update = [this] {
        const float boost = 1 + GetTemporaryEffect(RefContext(), BoostedProperty::AgentSpeed);
        speedPercent = (Property0()->Effect() / 100).AsFloat() * boost;
    };
    PropertyLevels().Subscribe(UntilDisabled(), update);
    OnTemporaryEffectUpdated(RefContext(), BoostedProperty::AgentSpeed).Subscribe(UntilDisabled(), update);
    wallDefenceInfo = ShowOverBuilding(EffectsDatabase::Get().wallDefenceInfo);
}

}  // namespace dawn

#include "game/effects/EffectsDatabase.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "game/effects/ResourceEffects.h"
#include "game/effects/RewardFlight.h"

namespace dawn {

const EffectsDatabase& EffectsDatabase::Get() {
    if (const EffectsDatabase* found = Assets::Get().FindUnique<EffectsDatabase>()) return *found;
    return Frame::Get().Own<EffectsDatabase>();
}

void EffectsDatabase::ShowDamageEffect(const EffectTarget& target, float damage, float modifier) const {
    if (std::abs(damage) < 1e-6f) return noDamageEffect.Show(target);
    const CanvasEffectInfo& number = modifier > 1 ? highDamageNumber : modifier < 1 ? lowDamageNumber : damageNumber;
    number.Show(target, Context().Add(ContextProperty::Number, -ToInt(damage)));
}

void EffectsDatabase::Describe(Fields& fields) {
#define EFFECTS(X)                                                                                                     \
    X(hpBar) X(hpBarEnemy) X(hpBarBoss) X(agentStatChangeInfo) X(agentStatComplaint) X(agentName)                      \
    X(workstationInteraction) X(storehouseInteraction) X(storehouseStock) X(simpleInteraction) X(resourceReceived)     \
    X(resourceSpent) X(statReceived) X(moduleInfo) X(gamblingModuleInfo) X(dormHydration) X(mainModuleWarning)         \
    X(narrativeModuleInfo) X(canteenStock) X(tiredEffect) X(damageNumber) X(highDamageNumber) X(lowDamageNumber)       \
    X(noDamageEffect) X(healNumber) X(shieldNumber) X(truckInfo) X(trailerInfo) X(alchemyInfo) X(wanderersInfo)        \
    X(wallDefenceInfo) X(barInfo) X(oneTimeSubscriptionInfo) X(replicaBubbleInfo) X(hpBarEnemyWallDefence)             \
    X(hpBarEnemyRoadChase) X(damageNumberWallDefence) X(damageNumberRoadChase) X(stunEffect) X(deathEffect)            \
    X(agentHydration) X(moduleBuff) X(poofEffect) X(positiveReactionEffect) X(negativeReactionEffect)
#define ADD(effect) fields.Add(#effect, effect);
    EFFECTS(ADD)
}

void RegisterEffects(Types& types) {
    types.Add<EffectsDatabase>();
    types.Add<ResourceClaimedMessageModifier>();
    types.Add<RewardEffectHandler>();
    types.Add<NumberEffectHandler>();
    types.Add<FillImageProgressBarEffectHandler>();
    types.Add<SpriteEffectHandler>();
    types.Add<GraphicColorEffectHandler>();
    types.Add<FadeOutEffectHandler>();
    types.Add<ProgressEffectHandler>();
}

}  // namespace dawn

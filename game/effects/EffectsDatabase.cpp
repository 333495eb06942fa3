/*
 * Finds the one database of shared effects, picks the effect that fits a hit, and registers the
 * effect types. Callers go through Get, which falls back to a default database owned by the frame,
 * so they need no check for missing content.
 */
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
    // A hit of practically nothing gets its own effect whatever the modifier is; the tolerance
    // absorbs rounding in the float.
    if (std::abs(damage) < 1e-6f) return noDamageEffect.Show(target);
    const CanvasEffectInfo& number = modifier > 1 ? highDamageNumber : modifier < 1 ? lowDamageNumber : damageNumber;
    // The number is shown as a loss: damage 12 with modifier 1.5 gives -12 in highDamageNumber,
    // and a modifier of exactly 1 uses damageNumber.
    number.Show(target, Context().Add(ContextProperty::Number, -ToInt(damage)));
}

void EffectsDatabase::Describe(Fields& fields) {
    // An effect added to the class has to be listed here too, or Fields won't know it.
    FIELDS(hpBar, hpBarEnemy, hpBarBoss, agentStatChangeInfo, agentStatComplaint, agentName, workstationInteraction,
           storehouseInteraction, storehouseStock, simpleInteraction, resourceReceived, resourceSpent, statReceived,
           moduleInfo, gamblingModuleInfo, dormHydration, mainModuleWarning, narrativeModuleInfo, canteenStock,
           tiredEffect, damageNumber, highDamageNumber, lowDamageNumber, noDamageEffect, healNumber, shieldNumber,
           trailerInfo, alchemyInfo, wanderersInfo, wallDefenceInfo, barInfo, oneTimeSubscriptionInfo,
           replicaBubbleInfo, hpBarEnemyWallDefence, hpBarEnemyRoadChase, damageNumberWallDefence,
           damageNumberRoadChase, stunEffect, deathEffect, agentHydration, moduleBuff, poofEffect,
           positiveReactionEffect, negativeReactionEffect);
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

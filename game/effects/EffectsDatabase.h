#pragma once

#include "engine/content/Asset.h"
#include "framework/presentation/Effects.h"

namespace dawn {

class Types;

// The effects that the game shows again and again. Each reads the values named behind it from its context.
class EffectsDatabase : public Asset {
public:
    // Content has one. Without it nothing is shown.
    static const EffectsDatabase& Get();

    // ---- over things, on the screen ----

    CanvasEffectInfo hpBar, hpBarEnemy, hpBarBoss;  // the fighter
    CanvasEffectInfo agentStatChangeInfo;           // StatChange, Duration
    CanvasEffectInfo agentStatComplaint;            // the need
    CanvasEffectInfo agentName;                     // Text
    CanvasEffectInfo workstationInteraction;        // Progress, SpriteSource, the place of work
    CanvasEffectInfo storehouseInteraction;         // Progress
    CanvasEffectInfo storehouseStock;               // BigNumber, SpriteSource
    CanvasEffectInfo simpleInteraction;             // Progress
    CanvasEffectInfo resourceReceived;              // BigNumber, SpriteSource
    CanvasEffectInfo resourceSpent;                 // BigNumber, SpriteSource
    CanvasEffectInfo statReceived;                  // BigNumber, Color, SpriteSource
    CanvasEffectInfo moduleInfo, gamblingModuleInfo, dormHydration, mainModuleWarning, narrativeModuleInfo,
        canteenStock;                                                  // the module
    CanvasEffectInfo tiredEffect;                                      // the survivor
    CanvasEffectInfo damageNumber, highDamageNumber, lowDamageNumber;  // Number
    CanvasEffectInfo noDamageEffect;
    CanvasEffectInfo healNumber, shieldNumber;                                           // Number
    CanvasEffectInfo trailerInfo, alchemyInfo, wanderersInfo, wallDefenceInfo, barInfo;  // what it is over
    CanvasEffectInfo oneTimeSubscriptionInfo;
    CanvasEffectInfo replicaBubbleInfo;                               // ReplicaType, Text
    CanvasEffectInfo damageNumberWallDefence, damageNumberRoadChase;  // Number

    // ---- in the world ----

    WorldEffectInfo hpBarEnemyWallDefence, hpBarEnemyRoadChase;  // the enemy
    WorldEffectInfo stunEffect, deathEffect, agentHydration, moduleBuff, poofEffect;
    WorldEffectInfo positiveReactionEffect, negativeReactionEffect;

    // Shows the damage in another colour when a hit did more or less than usual.
    void ShowDamageEffect(const EffectTarget& target, float damage, float modifier) const;

    void Describe(Fields& fields) override;
};

void RegisterEffects(Types& types);

}  // namespace dawn

#pragma once

#include "framework/entities/EntityBuilder.h"
#include "framework/scenarios/Dialogue.h"
#include "game/cards/CardConfig.h"
#include "game/clans/RaidsForClans.h"
#include "game/numbers/ProgressiveValues.h"
#include "game/raids/Troops.h"
#include "game/rewards/RewardInfo.h"

// What designers set for raids: camps, how strong they are and what they hold, and in which order players meet them.
namespace dawn {

#define RAID_VIEWS(X)                                                                                             \
    X(Random, 0) X(BanditCamp, 1) X(GloomyFactory, 2) X(SlaverMine, 3) X(Oilfields, 4) X(AbandonedStation, 5)     \
    X(BanditConvoy, 6) X(SupplyStorage, 7)
NAMED_ENUM(RaidView, uint8_t, RAID_VIEWS)

// How a camp looks and what it is called.
class RaidViewConfig : public Asset {
public:
    RaidView view = RaidView::BanditCamp;
    LocalizableText title, description;
    SpriteSource picture;
    std::string place;  // the template of what stands there on the map
    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
};

#define ENEMY_MODES(X) X(Random, 0) X(Manual, 1)
NAMED_ENUM(EnemyMode, int32_t, ENEMY_MODES)

// A raid that may come up. Its name is the raid's id.
class RaidTemplate : public Asset {
public:
    int priority = 1;  // higher ones come first
    int difficulty = 1;
    int durationInMinutes = 1;
    float oilRewardFactor = 1;  // oil for each point of the enemy's power; 0: no oil
    RaidView view = RaidView::Random;
    RaidRarity rarity = RaidRarity::UncommonGreen;
    Handle<ProgressiveValueAsset> enemyArmyPower;  // by difficulty
    EnemyMode enemyMode = EnemyMode::Random;
    TroopsType enemyTroopsTypes = static_cast<TroopsType>(7);         // for `Manual`: flags of the kinds that it has
    int oneUnitWeight = 1, twoUnitsWeight = 0, threeUnitsWeight = 0;  // for `Random`: one kind of troops, or more
    std::vector<RewardInfo> rewards;

    std::vector<TroopsType> DrawEnemyTypes() const;
    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
};

class RaidTierConfig : public Asset {
public:
    int raidsForUp = 5;  // victories that lead to the next tier
    std::vector<Handle<const RaidTemplate>> templates;
    std::vector<RewardInfo> rewards;         // given when the player leaves this tier
    Handle<const Dialogue> levelUpDialogue;  // played when he reaches it; may be none
    void Describe(Fields& fields) override;
};

struct RaidMechanicSettings : SettingsComponent {
    int availableInCity = 3;  // the number of the city where raids begin
    std::vector<Handle<const RaidTroopsConfig>> units;
    float m = 0.5f;  // the player wins with more than this share of the enemy's power
    int rollSackHours = 8;
    int totalMapRaids = 4, maxMapRaids = 2;  // places on the map, and raids there at once
    Handle<ProgressiveValueAsset> speedUpCostProgression, speedUpRaidProgression;  // gems, by minutes left
    float recommendedPowerArmyRatio = 1.5f;
    std::vector<Handle<const RaidViewConfig>> views;
    std::vector<Handle<const RaidTierConfig>> tiers;
    std::vector<Handle<const FactionConfig>> heroFactions;  // of the heroes that a raid takes, one for each place

    const RaidTroopsConfig* GetConfig(TroopsType type) const;
    // `Random` gives any of the looks.
    const RaidViewConfig& GetView(RaidView view) const;
    // Finds the tier with that index. Beyond the last one it is the last.
    const RaidTierConfig& GetTier(int index) const;
    const RaidTemplate& GetTemplate(int tierIndex, int templateIndex) const;
    void Describe(Fields& fields) override;
};

}  // namespace dawn

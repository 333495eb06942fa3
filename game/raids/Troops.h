#pragma once

#include "engine/content/Asset.h"
#include "framework/assets/SpriteLoader.h"
#include "game/resources/PriceItem.h"

// The kinds of troops that raids are made with: what they can do, and what that costs by level.
namespace dawn {

// These are flags, so that designers can name several of them at once. Everything else takes one.
#define TROOPS_TYPES(X) X(Moto, 1) X(Cars, 2) X(Trucks, 4)
NAMED_ENUM(TroopsType, int32_t, TROOPS_TYPES)
inline constexpr TroopsType AllTroopsTypes[] = {TroopsType::Moto, TroopsType::Cars, TroopsType::Trucks};

// These raise an error for anything that is not one kind of troops.
struct RaidsExtensions {
    static int ToIndex(TroopsType troopsType);
    // The currency in which the player's own troops are counted.
    static Currency ToCurrency(TroopsType troopsType);
    // The kind of troops that these beat easily...
    static TroopsType FavoredEnemy(TroopsType troopsType);
};

// How many troops the player has, without those that are away on raids.
int AvailableTroops(TroopsType type);

// What screens tell of a kind of troops.
#define TROOPS_STAT_TYPES(X) X(Power, 0) X(TrainingCost, 1) X(TrainingCapacity, 2) X(RaidCost, 20) X(TrainingTime, 21)
NAMED_ENUM(TroopsStatType, int32_t, TROOPS_STAT_TYPES)

struct RaidTroopsUpgradeCost {
    std::vector<SingleCurrencyInstance> cost;
    Handle<const IPriceItem> requiredItem;  // a thing that it costs besides, if any

    CurrencyInstance Cost() const;
    void Describe(Fields& fields);
};

struct RaidTroopsLevelSettings {
    int power = 0;                      // of one vehicle
    int trainCost = 0;                  // in oil, for one vehicle
    int trainCapacity = 0;              // how many are trained together at most
    RaidTroopsUpgradeCost upgradeCost;  // to the next level

    int GetStat(TroopsStatType type) const;
    void Describe(Fields& fields);
};

class RaidTroopsConfig : public Asset {
public:
    TroopsType type = TroopsType::Moto;
    SpriteSource picture;
    int trainTimeInMinutes = 0;  // for one vehicle
    int raidCost = 0;            // in oil, for each vehicle that is sent
    std::vector<RaidTroopsLevelSettings> levels;

    int MaxLevel() const { return static_cast<int>(levels.size()); }
    // The first level has index 0. Beyond the last level, the last one counts.
    const RaidTroopsLevelSettings& GetSettings(int levelIndex) const;
    int GetStat(TroopsStatType stat, int levelIndex) const;
    void Describe(Fields& fields) override;
};

}  // namespace dawn

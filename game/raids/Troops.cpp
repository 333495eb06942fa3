/*
 * Answers questions about a kind of troops: its index, its currency, which kind it beats, and what
 * it costs or can do at a level. The lookups by kind go through ToIndex, which accepts a single
 * kind. Stats are asked of the config, which answers for those that are the same at all levels and
 * passes the rest to the settings of the level.
 */
#include "game/raids/Troops.h"

#include <algorithm>

#include "engine/base/Fields.h"

namespace dawn {

int RaidsExtensions::ToIndex(TroopsType troopsType) {
    switch (troopsType) {
        case TroopsType::Moto: return 0;
        case TroopsType::Cars: return 1;
        case TroopsType::Trucks: return 2;
    }
    // Flags that are combined end up here too: Moto and Cars together are 3, which no case
    // matches.
    throw ArgumentOutOfRange("troopsType");
}
Currency RaidsExtensions::ToCurrency(TroopsType troopsType) {
    static constexpr Currency armies[] = {Currency::ArmyMoto, Currency::ArmyCars, Currency::ArmyTrucks};
    return armies[ToIndex(troopsType)];
}
TroopsType RaidsExtensions::FavoredEnemy(TroopsType troopsType) {
    // Two steps on is one step back around the circle: Moto beats Trucks, Cars beat Moto and
    // Trucks beat Cars.
    return AllTroopsTypes[(ToIndex(troopsType) + 2) % 3];
}

int AvailableTroops(TroopsType type) {
    const ICurrencyData* army = Data(RaidsExtensions::ToCurrency(type));
    return army ? army->Amount()->AsInt() : 0;
}

CurrencyInstance RaidTroopsUpgradeCost::Cost() const {
    CurrencyInstance all(cost);
    if (requiredItem) all.Append(requiredItem->AsPrice());
    return all;
}
void RaidTroopsUpgradeCost::Describe(Fields& fields) { FIELDS(cost, requiredItem); }

int RaidTroopsLevelSettings::GetStat(TroopsStatType type) const {
    switch (type) {
        case TroopsStatType::Power: return power;
        case TroopsStatType::TrainingCost: return trainCost;
        case TroopsStatType::TrainingCapacity: return trainCapacity;
        default: return 0;
    }
}
void RaidTroopsLevelSettings::Describe(Fields& fields) { FIELDS(power, trainCost, trainCapacity, upgradeCost); }

const RaidTroopsLevelSettings& RaidTroopsConfig::GetSettings(int levelIndex) const {
    return levels.at(static_cast<size_t>(std::clamp(levelIndex, 0, std::max(0, MaxLevel() - 1))));
}
int RaidTroopsConfig::GetStat(TroopsStatType stat, int levelIndex) const {
    switch (stat) {
        case TroopsStatType::TrainingTime: return trainTimeInMinutes;
        case TroopsStatType::RaidCost: return raidCost;
        default: return GetSettings(levelIndex).GetStat(stat);
    }
}
void RaidTroopsConfig::Describe(Fields& fields) {
    FIELDS(type, picture, trainTimeInMinutes, raidCost);
    FIELD(levels, AtLeast(1));
}

}  // namespace dawn

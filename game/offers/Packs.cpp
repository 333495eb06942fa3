#include "game/offers/Packs.h"

#include "engine/base/Types.h"

namespace dawn {

void PackConfig::Describe(Fields& fields) {
    FIELDS(packName);
    FIELD(rewards, AtLeast(1));
    FIELD(price, Required());
}

bool PackController::IsFree(const PackConfig& pack) const {
    return dynamic_cast<FreePrice*>(pack.price.get()) && !status.purchasedCount.Contains(pack.Id());
}

int PackController::GetFreePackCount(int dayIndex) const {
    int count = 0;
    for (int day = 0; day <= dayIndex && day < static_cast<int>(days.size()); ++day) {
        for (const auto& pack : days[static_cast<size_t>(day)]->packs) count += IsFree(*pack);
    }
    return count;
}

std::vector<RewardInfo> PackController::TakeFreePacks() {
    std::vector<RewardInfo> all;
    for (const auto& day : days) {
        for (const auto& pack : day->packs) {
            if (!IsFree(*pack)) continue;
            ++status.purchasedCount[pack->Id()];
            all.insert(all.end(), pack->rewards.begin(), pack->rewards.end());
        }
    }
    return all;
}

void PackController::ProcessPurchase(const PackConfig& pack) {
    ++status.purchasedCount[pack.Id()];
    GiveBought(pack.rewards, *pack.price);
    purchased.Emit(&pack);
}

void RegisterPacks(Types& types) {
    types.Add<PackConfig>();
    types.Add<PackCollection>();
}

}  // namespace dawn

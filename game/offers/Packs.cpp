/*
 * Describes a pack to the content system, counts the free packs that still wait, and books a pack
 * whose price was paid.
 */
#include "game/offers/Packs.h"

#include "engine/base/Types.h"

namespace dawn {

void PackConfig::Describe(Fields& fields) {
    FIELDS(packName);
    FIELD(rewards, AtLeast(1));
    FIELD(price, Required());
}

int PackController::GetFreePackCount(int dayIndex) const {
    int count = 0;
    // Both ends count: dayIndex 2 looks at days 0, 1 and 2, or fewer if the list is shorter.
    for (int day = 0; day <= dayIndex && day < static_cast<int>(days.size()); ++day) {
        for (const auto& pack : days[static_cast<size_t>(day)]->packs)
            count += dynamic_cast<FreePrice*>(pack->price.get()) && !status.purchasedCount.Contains(pack->Id());
    }
    return count;
}

void PackController::ProcessPurchase(const PackConfig& pack) {
    // Counted before the stream tells of it, so listeners already find the new PurchasedCount.
    ++status.purchasedCount[pack.Id()];
    GiveBought(pack.rewards, *pack.price);
    purchased.Emit(&pack);
}

void RegisterPacks(Types& types) {
    types.Add<PackConfig>();
    types.Add<PackCollection>();
}

}  // namespace dawn

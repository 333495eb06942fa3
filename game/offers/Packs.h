#pragma once

#include "game/offers/ChainOfOffers.h"

// Packs that an event puts on its shelf, some more each day. Each is bought once, for whatever its price says.
namespace dawn {

class PackConfig : public Asset {
public:
    LocalizableText packName;
    std::vector<RewardInfo> rewards;
    std::shared_ptr<PriceImplementation> price;
    void Describe(Fields& fields) override;
};
// The packs that are sold on one day.
class PackCollection : public Asset {
public:
    std::vector<Handle<PackConfig>> packs;
    void Describe(Fields& fields) override { FIELDS(packs); }
};

// Part of its event's status.
struct PackStatus {
    OrderedMap<int, int> purchasedCount;  // by the pack's id
    void Save(SaveStream& s) { s(purchasedCount); }
};

//     packs.ProcessPurchase(pack);     // once its price was paid: see AnyPricePanel
class PackController {
public:
    PackController(PackStatus& status, std::vector<Handle<PackCollection>> days)
        : status(status), days(std::move(days)) {}

    Stream<const PackConfig*> OnPackPurchased() const { return purchased.Stream(); }
    int PurchasedCount(const PackConfig& pack) const { return status.purchasedCount.GetOr(pack.Id(), 0); }
    // How many packs cost nothing and wait to be taken, up to that day.
    int GetFreePackCount(int dayIndex) const;
    void ProcessPurchase(const PackConfig& pack);

private:
    PackStatus& status;
    const std::vector<Handle<PackCollection>> days;
    Subject<const PackConfig*> purchased;
};

void RegisterPacks(Types& types);

}  // namespace dawn

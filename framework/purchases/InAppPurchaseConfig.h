#pragma once

#include "engine/content/Asset.h"
#include "engine/services/PlatformStore.h"
#include "framework/purchases/Gain.h"
#include "framework/time/TimeInterval.h"

namespace dawn {

class Fields;

// Something that is sold for real money. Each kind of goods is a class, which gives them; each product is an asset of
// such a class, and its name is the product's id at the store:
//
//     class MapPurchaseConfig : public InAppPurchaseConfig {
//         bool InnerTryApplyPurchase() override { return ServicesRegistry::Get<MapService>()->TryUnlock(); }
//     };
class InAppPurchaseConfig : public Asset {
public:
    ProductKind productType = ProductKind::Consumable;
    // About what it costs, in US cents: by that, offers know how much a player has spent.
    int segmentationPrice = 0;
    // So much must be left of what it is for, or it isn't sold any more. What was paid before is given all the same.
    TimeInterval timeToUse;

    const std::string& ProductId() const { return Name(); }
    virtual ProductKind ProductType() const { return productType; }
    // What the store says of it at present: its price, and whether it is owned. None for what the store does not know.
    StoreProductPtr Product() const;

    // What the player would get for his money now. Where that is nothing, it isn't sold.
    virtual Gain Brings() const { return {}; }
    // How long what it is for goes on, such as an event. None for what is of use for ever.
    virtual std::optional<TimeSpan> EndsIn() const { return std::nullopt; }
    // What it brings, or nothing when it is too late to use it.
    Gain BringsInTime() const;
    // False when it cannot be given now; then it is tried again.
    bool TryApplyPurchase();

    void Describe(Fields& fields) override;

protected:
    virtual bool InnerTryApplyPurchase() = 0;
    virtual void OnAfterPurchased() {}
};

}  // namespace dawn

#pragma once

#include "engine/content/Asset.h"
#include "engine/services/PlatformStore.h"
#include "framework/purchases/Gain.h"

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

    const std::string& ProductId() const { return Name(); }
    virtual ProductKind ProductType() const { return productType; }
    // What the store says of it at present: its price, and whether it is owned. None for what the store does not know.
    StoreProductPtr Product() const;

    // What the player would get for his money now. Where that is nothing, it isn't sold.
    virtual Gain Brings() const { return {}; }
    // False when it cannot be given now; then it is tried again.
    bool TryApplyPurchase();

    void Describe(Fields& fields) override;

protected:
    virtual bool InnerTryApplyPurchase() = 0;
    virtual void OnAfterPurchased() {}
};

}  // namespace dawn

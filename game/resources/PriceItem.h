#pragma once

#include "game/resources/CurrencyInstance.h"
#include "game/resources/ResourceSkin.h"

// Prices can also ask for a thing, which the player has or has not. It is an asset, and content names it:
//
//     Handle<const IPriceItem> requiredItem;
//
//     if (requiredItem) price.Append(requiredItem->AsPrice());
namespace dawn {

// A thing that is asked for by a price. It is paid like any amount, and is never granted.
class PriceItem : public SingleCurrencyInstance {
public:
    using SingleCurrencyInstance::SingleCurrencyInstance;
    // Says how the thing looks, and where the player gets it.
    virtual std::shared_ptr<const IResourceSkin> Skin() const = 0;
    void Grant(CurrencyAddContext = {}) const override {
        throw InvalidOperation("a thing of a price can't be granted");
    }
    BigNumber TryGrant(BigNumber) const override { throw InvalidOperation("a thing of a price can't be granted"); }
};

class IPriceItem {
public:
    virtual ~IPriceItem() = default;
    virtual std::shared_ptr<const PriceItem> AsPrice() const = 0;
};

}  // namespace dawn

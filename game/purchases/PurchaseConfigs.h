#pragma once

#include <optional>

#include "framework/assets/SpriteLoader.h"
#include "framework/purchases/InAppPurchaseConfig.h"

// Goods that belong to no feature of their own. Those of a feature stand with it.
namespace dawn {

class Types;

// For a while, gem packs hold more. A service while that is so, or may be.
class IGemsBonusOffer {
public:
    virtual ~IGemsBonusOffer() = default;
    // What the amounts are multiplied by; nothing while no offer runs.
    virtual std::optional<float> Multiplier() const = 0;
};

class GemsPurchaseConfig : public InAppPurchaseConfig {
public:
    SpriteSource picture;
    int gems = 0;
    int bonus = 0;  // more gems, with the first purchase of this pack

    // What a purchase gives now, and shows before it.
    struct Content {
        int amount = 0;
        int firstBonus = 0;  // the part of the amount that only the first purchase gives
    };
    Content ContentNow() const;
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
    void OnAfterPurchased() override;
};

// Tells of bought gems, and of packs that are recorded together with them.
struct GemsPurchasedMessage {
    std::string id;
};

// A product that gives whatever its owner gives: it stands for several things, one after the other. The owner sets
// himself before the purchase starts, and again after a restart.
class ITryBuy {
public:
    virtual ~ITryBuy() = default;
    // Gives what was bought. False when it can't be given now.
    virtual bool TryBuy() = 0;
};
class ChainOfOffersPurchaseConfig : public InAppPurchaseConfig {
public:
    std::weak_ptr<ITryBuy> offerInstance;
    Gain Brings() const override { return offerInstance.expired() ? Gain::Nothing("{gain.over}") : Gain(); }

protected:
    bool InnerTryApplyPurchase() override;
};

void RegisterPurchaseConfigs(Types& types);

}  // namespace dawn

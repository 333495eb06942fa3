/*
 * Decides what a paid product gives and hands it over. Gem packs work out their amount in
 * ContentNow, which serves both the display and the purchase, so the two follow the same rule. A
 * chain product holds no goods and passes the purchase on to its current owner.
 */
#include "game/purchases/PurchaseConfigs.h"

#include "engine/base/Types.h"
#include "framework/core/MessageService.h"
#include "game/purchases/PurchaseStatistics.h"
#include "game/rewards/Reward.h"

namespace dawn {

GemsPurchaseConfig::Content GemsPurchaseConfig::ContentNow() const {
    const auto* offer = ServicesRegistry::Get<IGemsBonusOffer>();
    const std::optional<float> multiplier = offer ? offer->Multiplier() : std::nullopt;
    // A running offer replaces the first bonus instead of adding to it. Fractions are cut off: 25
    // gems times 1.5 give 37.
    if (multiplier) return {.amount = static_cast<int>(static_cast<float>(gems) * *multiplier)};
    const auto* purchases = ServicesRegistry::Get<GemsFirstPurchaseController>();
    const bool isFirst = purchases && !purchases->GemsOfferIsPurchased(Id());
    return {.amount = gems + (isFirst ? bonus : 0), .firstBonus = isFirst ? bonus : 0};
}

bool GemsPurchaseConfig::InnerTryApplyPurchase() {
    if (!Data(Currency::Gems)) return false;
    const Content content = ContentNow();
    auto context = CurrencyAddContext::OfferPurchase(ProductId(), "store");
    if (content.firstBonus > 0) context.AddParam("bonus", std::to_string(content.firstBonus));
    ResourceReward reward({Currency::Gems, content.amount});
    reward.Claim(context);
    reward.OnAfterClaimed();
    return true;
}

void GemsPurchaseConfig::OnAfterPurchased() { Message::Publish(GemsPurchasedMessage{ProductId()}); }

void GemsPurchaseConfig::Describe(Fields& fields) {
    InAppPurchaseConfig::Describe(fields);
    FIELDS(picture);
    FIELD(gems, AtLeast(1));
    FIELD(bonus, AtLeast(0));
}

bool ChainOfOffersPurchaseConfig::InnerTryApplyPurchase() {
    // The lock keeps the owner alive during TryBuy; if he is already gone, the purchase is not
    // applied.
    const std::shared_ptr<ITryBuy> owner = offerInstance.lock();
    return owner && owner->TryBuy();
}

void RegisterPurchaseConfigs(Types& types) {
    types.Add<GemsPurchaseConfig>();
    types.Add<ChainOfOffersPurchaseConfig>();
}

}  // namespace dawn

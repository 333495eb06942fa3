/*
 * Each step of the automated player claims the daily reward if it can, and otherwise turns to the
 * current block of the main chain.
 */
#include "framework/autopilot/AutopilotPlayer.h"
#include "game/offers/ChainOfOffers.h"
#include "game/subscriptions/OneTimeSubscriptions.h"

// The automated player pays nothing. It takes what is free.
namespace dawn {

struct TakeFreeGiftsState : IAutopilotState {
    AutopilotActionResult Perform() override {
        auto* daily = OneTimeSubscriptionService::Get();
        if (daily && daily->TryClaimDailyReward()) return AutopilotActionResult::Success();
        const auto* chains = ChainOfOffersController::Current();
        const auto chain = chains && chains->MainOfferScope() ? chains->MainOfferScope()->activeOffer.Get() : nullptr;
        if (!chain) return AutopilotActionResult::Fail();
        const auto& block = chain->Config().rewards[static_cast<size_t>(chain->CurrentBlockIndex())];
        // The price is checked before TryBuy is called, so a block whose price is not a FreePrice
        // is never bought and the step reports failure.
        return {dynamic_cast<FreePrice*>(block.price.get()) && chain->TryBuy()};
    }
};
struct TakeFreeGifts : SimpleActionConfig<TakeFreeGiftsState> {};

void RegisterOffersAutopilot(Types& types) { types.Add<TakeFreeGifts>(); }

}  // namespace dawn

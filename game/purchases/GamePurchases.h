#pragma once

#include "framework/core/SequenceSSM.h"
#include "framework/purchases/InAppStore.h"
#include "game/rewards/RewardInfo.h"

// What this game does when something is bought for real money. How to sell something: docs/features.md.
namespace dawn {

// The player got what he paid for, now or some time ago.
struct AnyInAppPurchaseCompleted {};
struct AnyInAppPurchaseFailed {
    PurchaseFailure reason;
};
struct InAppPurchasesRestoredMessage {};
// A purchase did not even begin.
struct InAppPurchaseErrorMessage {
    InitiatePurchaseFailureReason reason;
};

// A payment was checked, and its goods are given.
struct InAppValidatedMessage {
    std::string productId, offerContext;
    float price = 0;
    std::string currency;
};

// A step of start-up: asks the store, which answers later.
StackState InitInApps();

// Stands in for the platform's store, and asks the player whether he really wants to pay. For a stand-in's askPlayer.
void AskToBuy(const StoreProductPtr& product, Callback<void(bool isBought)> answer);

// Gives all of these rewards, and shows them. One that can't be given does not keep back the others.
void GrantPurchased(const std::vector<RewardInfo>& rewards, const CurrencyAddContext& context = {});

}  // namespace dawn

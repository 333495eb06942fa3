/*
 * Decides when a box can be opened and hands out its contents. Claim marks a box through Take and
 * grants each reward itself. TakeOpenBoxes marks the boxes that are ready and leaves granting to
 * its caller.
 */
#include "game/dailyquests/QuestRewards.h"

#include "game/resources/CurrencyProviders.h"

namespace dawn {

void PeriodicQuestsReward::Describe(Fields& fields) { FIELDS(requiredCoins, rewards); }

void PeriodicQuestsRewardsConfig::Describe(Fields& fields) { FIELDS(rewards, currency); }

bool PeriodicQuestsRewardsModel::CanClaim() const {
    const ICurrencyData* coins = Data(currency);
    return !claimed && coins && coins->Amount() >= BigNumber(RequiredCoins());
}

// What cities make themselves is never reported.
void PeriodicQuestsRewardsModel::Claim(SceneObject* sender, bool silent) {
    const auto keep = shared_from_this();
    for (const RewardInfo& info : Take()) {
        const auto reward = info.CreateReward(silent);
        reward->Claim(info.IsCurrency() && IsCenterResource(info.type) ? CurrencyAddContext::Ignore()
                                                                       : GetCurrencyAddContext());
        reward->OnAfterClaimed(sender);
    }
}

const std::vector<RewardInfo>& PeriodicQuestsRewardsModel::Take() {
    const auto keep = shared_from_this();
    // Set before the signal, so a listener that asks CanClaim, as the recount of open boxes does,
    // already gets false.
    claimed = true;
    status.SetReward(index, true);
    onClaim.Emit();
    SendAnalytics();
    return config.rewards;
}

// The copied pointers keep the boxes alive if a listener changes the owner's list during the loop.
std::vector<RewardInfo> TakeOpenBoxes(PeriodicQuestsRewards boxes) {
    std::vector<RewardInfo> all;
    for (const auto& box : boxes) {
        if (!box->CanClaim()) continue;
        const auto& inside = box->Take();
        all.insert(all.end(), inside.begin(), inside.end());
    }
    return all;
}

}  // namespace dawn

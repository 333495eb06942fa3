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
    claimed = true;
    status.SetReward(index, true);
    for (const RewardInfo& info : config.rewards) {
        const auto reward = info.CreateReward(silent);
        reward->Claim(info.IsCurrency() && IsCenterResource(info.type) ? CurrencyAddContext::Ignore()
                                                                       : GetCurrencyAddContext());
        reward->OnAfterClaimed(sender);
    }
    onClaim.Emit();
    SendAnalytics();
}

}  // namespace dawn

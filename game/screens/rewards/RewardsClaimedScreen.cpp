/*
 * Lists claimed rewards, with opened chests broken down into their currencies and cards, and
 * finishes the claim when the list closes.
 */
#include "game/screens/rewards/RewardsClaimedScreen.h"

#include "engine/base/Types.h"
#include "game/rewards/RewardSummary.h"

namespace dawn {

RewardInfos CombineRewards(const Rewards& rewards) {
    RewardSummary opened;
    Rewards others;
    for (const auto& reward : rewards) {
        const auto* chests = dynamic_cast<const ChestReward*>(reward.get());
        if (!chests) {
            others.push_back(reward);
            continue;
        }
        // Results of all chests go into one summary: 100 and 50 of a currency become 150.
        for (const auto& result : chests->Results()) {
            for (const auto& one : result->currencies.Currencies()) opened.Add(one->type, one->amount);
            for (const CardID card : result->cards) opened.Add(card, 1);
        }
    }
    return ListTogether(others, std::move(opened));
}

void RewardsClaimedScreen::OnShow(const Rewards& rewards) {
    OnHide();  // more may come while it is open
    shown = rewards;
    grid->ShowAll(CombineRewards(rewards));
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}

void RewardsClaimedScreen::OnHide() {
    // The list is emptied before the loop, so a second OnHide can't call OnAfterClaimed again for
    // the same rewards.
    for (const auto& reward : std::exchange(shown, {})) reward->OnAfterClaimed();
}

void RegisterRewardScreens(Types& types) { types.Add<RewardsClaimedScreen>(); }

}  // namespace dawn

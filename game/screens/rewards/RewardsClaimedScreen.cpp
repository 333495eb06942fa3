#include "game/screens/rewards/RewardsClaimedScreen.h"

#include "engine/base/Types.h"
#include "game/rewards/RewardSummary.h"

namespace dawn {

RewardInfos CombineRewards(const Rewards& rewards) {
    RewardSummary summary;
    for (const auto& reward : rewards) {
        reward->AddToSummary(summary);
        const auto* chests = dynamic_cast<const ChestReward*>(reward.get());
        if (!chests) continue;
        for (const auto& result : chests->Results()) {
            for (const auto& one : result->currencies.Currencies()) summary.Add(one->type, one->amount);
            for (const CardID card : result->cards) summary.Add(card, 1);
        }
    }
    return summary.GetAll(nullptr);
}

void RewardsClaimedScreen::OnShow(const Rewards& rewards) {
    shown = rewards;
    grid->ShowAll(CombineRewards(rewards));
}

void RewardsClaimedScreen::OnHide() {
    for (const auto& reward : std::exchange(shown, {})) reward->OnAfterClaimed();
}

void RegisterRewardScreens(Types& types) { types.Add<RewardsClaimedScreen>(); }

}  // namespace dawn

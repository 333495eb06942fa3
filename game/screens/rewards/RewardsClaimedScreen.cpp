#include "game/screens/rewards/RewardsClaimedScreen.h"

#include "engine/base/Types.h"
#include "framework/ui/values/UIHelper.h"
#include "game/rewards/RewardSummary.h"
#include "game/totems/TotemRewards.h"

namespace dawn {

RewardInfos CombineRewards(const Rewards& rewards) {
    RewardSummary summary;
    OrderedMap<const TotemConfig*, int> totems;
    OrderedMap<const TotemList*, int> randomTotems;
    for (const auto& reward : rewards) {
        reward->AddToSummary(summary);
        const int amount = static_cast<int>(reward->RewardAmount().AsFloat());
        if (const auto* totem = dynamic_cast<const SpecificTotemReward*>(reward.get())) totems[&totem->totem] += amount;
        if (const auto* drawn = dynamic_cast<const RandomTotemReward*>(reward.get()))
            randomTotems[&drawn->totemList] += amount;
        const auto* chests = dynamic_cast<const ChestReward*>(reward.get());
        if (!chests) continue;
        for (const auto& result : chests->Results()) {
            for (const auto& one : result->currencies.Currencies()) summary.Add(one->type, one->amount);
            for (const CardID card : result->cards) summary.Add(card, 1);
        }
    }
    RewardInfos all = summary.GetAll(nullptr);
    for (const auto& [totem, amount] : totems)
        all.push_back(std::make_shared<SpecificTotemRewardInfo>(*totem, UIHelper::FormatNumber(amount)));
    for (const auto& [list, amount] : randomTotems)
        all.push_back(std::make_shared<RandomTotemRewardInfo>(*list, UIHelper::FormatNumber(amount)));
    return all;
}

void RewardsClaimedScreen::OnShow(const Rewards& rewards) {
    OnHide();  // more may come while it is open
    shown = rewards;
    grid->ShowAll(CombineRewards(rewards));
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}

void RewardsClaimedScreen::OnHide() {
    for (const auto& reward : std::exchange(shown, {})) reward->OnAfterClaimed();
}

void RegisterRewardScreens(Types& types) { types.Add<RewardsClaimedScreen>(); }

}  // namespace dawn

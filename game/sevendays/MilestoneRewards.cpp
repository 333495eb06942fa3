/*
 * Turns the configured rewards into models that can be claimed and keeps count of those waiting.
 * Load builds them and subscribes to claims and to the coins, and either one leads to a new count.
 * The coins are also offered as a currency, so likes paid elsewhere arrive here.
 */
#include "game/sevendays/MilestoneRewards.h"

#include "framework/core/MessageService.h"
#include "game/analytics/AnalyticsMessages.h"

namespace dawn {

namespace {

struct Event7dQuestsRewardsModel : PeriodicQuestsRewardsModel {
    using PeriodicQuestsRewardsModel::PeriodicQuestsRewardsModel;
    CurrencyAddContext GetCurrencyAddContext() const override { return CurrencyAddContext("weekly_quest_rewards"); }
    void SendAnalytics() const override {
        Message::Publish(AnalyticsEvent("event7d_quest_rewards", {{"box_id", index}}));
    }
};

}  // namespace

void MilestoneRewardsStatus::Reset() {
    // Spending the whole amount brings it to zero through the same path as other changes.
    coins.Spend(coins.Amount(), CurrencySpendContext::Ignore());
    rewards.Clear();
}

void MilestoneRewardsStatus::Save(SaveStream& s) {
    coins.Save(s);
    s.Map<uint8_t>(rewards);
}

void MilestoneRewardsController::Load() {
    // Ends the subscriptions of an earlier Load, so a repeated one doesn't count twice for each
    // change.
    loaded.Renew();
    rewards.clear();
    for (const PeriodicQuestsReward& reward : config.rewards) {
        rewards.push_back(std::make_shared<Event7dQuestsRewardsModel>(reward, status, QuestCurrency(),
                                                                      static_cast<int>(rewards.size())));
        rewards.back()->OnClaim().Subscribe(loaded, [this] { UpdateUnclaimedRewards(); });
    }
    status.coins.Amount().Subscribe(loaded, [this] { UpdateUnclaimedRewards(); });
}

void MilestoneRewardsController::UpdateUnclaimedRewards() {
    // Counting afresh needs no record of what changed.
    unclaimedRewards =
        static_cast<int>(std::ranges::count_if(rewards, [](const auto& reward) { return reward->CanClaim(); }));
}

bool MilestoneRewardsController::Get(Currency id, ICurrencyData*& data) {
    // For other currencies data stays untouched.
    if (id != QuestCurrency()) return false;
    data = &status.coins;
    return true;
}

}  // namespace dawn

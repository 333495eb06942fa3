#pragma once

#include "game/dailyquests/QuestRewards.h"
#include "game/resources/CurrencyProviders.h"

namespace dawn {

// So many coins of the event open a box. They stay.
class MilestoneRewardsStatus : public IPeriodicQuestsStatus {
public:
    CurrencyData coins;

    bool GetReward(int index) const override { return rewards.GetOr(index, false); }
    void SetReward(int index, bool isClaimed) override { rewards.Set(index, isClaimed); }
    void Reset();
    void Save(SaveStream& s);

private:
    OrderedMap<int, bool> rewards;  // whether that box was opened
};

class MilestoneRewardsController : public Object, public IPeriodicQuestsService, public ICurrencySubProvider {
public:
    MilestoneRewardsController(const PeriodicQuestsRewardsConfig& config, MilestoneRewardsStatus& status)
        : config(config), status(status) {}

    void Load();
    void Unload() { loaded.Renew(); }

    Currency QuestCurrency() const override { return config.currency; }
    const PeriodicQuestsRewards& Rewards() const override { return rewards; }
    // Boxes that can be opened now.
    const Property<int>& UnclaimedRewards() const { return unclaimedRewards; }
    bool Get(Currency id, ICurrencyData*& data) override;

private:
    void UpdateUnclaimedRewards();

    const PeriodicQuestsRewardsConfig& config;
    MilestoneRewardsStatus& status;
    PeriodicQuestsRewards rewards;
    Property<int> unclaimedRewards{0};
    Lifetime loaded;
};

}  // namespace dawn

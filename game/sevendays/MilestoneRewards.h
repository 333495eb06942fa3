#pragma once

#include "game/dailyquests/QuestRewards.h"
#include "game/resources/CurrencyProviders.h"

namespace dawn {

// Saves which boxes the coins of the event have opened. The coins stay.
class MilestoneRewardsStatus : public IPeriodicQuestsStatus {
public:
    CurrencyData coins;

    bool GetReward(int index) const override { return rewards.GetOr(index, false); }
    void SetReward(int index, bool isClaimed) override { rewards.Set(index, isClaimed); }
    void Reset();
    void Save(SaveStream& s);

private:
    OrderedMap<int, bool> rewards;  // by the box's number, whether it was opened
};

class MilestoneRewardsController : public Object, public IPeriodicQuestsService, public ICurrencySubProvider {
public:
    MilestoneRewardsController(const PeriodicQuestsRewardsConfig& config, MilestoneRewardsStatus& status)
        : config(config), status(status) {}

    void Load();
    void Unload() { loaded.Renew(); }

    Currency QuestCurrency() const override { return config.currency; }
    const PeriodicQuestsRewards& Rewards() const override { return rewards; }
    // How many boxes can be opened now.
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

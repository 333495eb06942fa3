#pragma once

#include "game/rewards/RewardInfo.h"

// Quests of a period pay coins. So many of them open a box, and stay. The boxes of other events work the same way.
namespace dawn {

struct PeriodicQuestsReward {
    int requiredCoins = 0;
    std::vector<RewardInfo> rewards;
    void Describe(Fields& fields);
};
class PeriodicQuestsRewardsConfig : public Asset {
public:
    std::vector<PeriodicQuestsReward> rewards;
    Currency currency = Currency::DailyQuestsCoin;  // for those that have no store of their own
    void Describe(Fields& fields) override;
};

// Remembers which boxes were opened.
class IPeriodicQuestsStatus {
public:
    virtual ~IPeriodicQuestsStatus() = default;
    virtual bool GetReward(int index) const = 0;
    virtual void SetReward(int index, bool isClaimed) = 0;
};

class PeriodicQuestsRewardsModel : public Object, public std::enable_shared_from_this<PeriodicQuestsRewardsModel> {
public:
    PeriodicQuestsRewardsModel(const PeriodicQuestsReward& config, IPeriodicQuestsStatus& status, Currency currency,
                               int index)
        : config(config), status(status), currency(currency), index(index), claimed(status.GetReward(index)) {}

    int RequiredCoins() const { return config.requiredCoins; }
    const std::vector<RewardInfo>& Rewards() const { return config.rewards; }
    bool Claimed() const { return claimed; }
    bool CanClaim() const;
    // Grants what is in the box. Ask CanClaim first. With `silent`, no screen opens.
    void Claim(SceneObject* sender = nullptr, bool silent = false);
    // Marks the box as claimed, and leaves it to the caller to grant what is in it.
    const std::vector<RewardInfo>& Take();
    Stream<Unit> OnClaim() const { return onClaim.Stream(); }

    virtual CurrencyAddContext GetCurrencyAddContext() const = 0;

protected:
    virtual void SendAnalytics() const = 0;

    const PeriodicQuestsReward& config;
    IPeriodicQuestsStatus& status;
    const Currency currency;
    const int index;

private:
    bool claimed;
    Subject<Unit> onClaim;
};
using PeriodicQuestsRewards = std::vector<std::shared_ptr<PeriodicQuestsRewardsModel>>;
// Opens all boxes that can be opened, and gives what is in them.
std::vector<RewardInfo> TakeOpenBoxes(PeriodicQuestsRewards boxes);

// A feature that has such boxes, for the screens.
class IPeriodicQuestsService {
public:
    virtual ~IPeriodicQuestsService() = default;
    virtual Currency QuestCurrency() const = 0;
    virtual const PeriodicQuestsRewards& Rewards() const = 0;
};

}  // namespace dawn

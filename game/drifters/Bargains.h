#pragma once

#include "game/drifters/DrifterExchanges.h"
#include "game/modules/Production.h"

// Trades whose price and reward follow from the state of the city: from what it makes, what it holds, and what the
// other side of the trade is worth.
namespace dawn {

inline std::span<const EnumName> EnumNamesOf(TopResource) {
    static constexpr EnumName names[] = {{"Top1", 0}, {"Top2", 1}, {"Top3", 2}};
    return names;
}

// A currency, or one of the best that the city makes.
struct BargainCurrency {
    Currency currency = Currency::Water;
    std::optional<TopResource> top;

    // Gives none for a resource that the city doesn't make yet.
    ProductionResource* GetUnlockedProductionResource() const;
    void Describe(Fields& fields);
};

// One side of a trade. The relative one is worked out from the other.
class BargainPrice : public Object, public BargainCurrency {
public:
    virtual bool IsRelative() const { return false; }
    // Gives none when there is no such price, or the player can't pay it.
    virtual std::optional<SingleCurrencyInstance> GetPriceResult(const RewardInfo* reward) const = 0;
    void Describe(Fields& fields) override { BargainCurrency::Describe(fields); }
};
class BargainReward : public Object {
public:
    virtual bool IsRelative() const { return false; }
    virtual std::optional<RewardInfo> GetRewardResult(const SingleCurrencyInstance* price) const = 0;
    // Gives none when nobody could say now what the reward will be.
    virtual std::optional<DrifterRewardTipData> TipData() const = 0;
};
class BargainResourceReward : public BargainReward, public BargainCurrency {
public:
    std::optional<DrifterRewardTipData> TipData() const override;
    void Describe(Fields& fields) override { BargainCurrency::Describe(fields); }
};

struct ShareFromExistingBargainPrice : BargainPrice {
    BigNumber min;
    float share = 0.5f;
    std::optional<SingleCurrencyInstance> GetPriceResult(const RewardInfo*) const override;
    void Describe(Fields& fields) override;
};
struct RelativeBargainReward : BargainResourceReward {
    bool IsRelative() const override { return true; }
    std::optional<RewardInfo> GetRewardResult(const SingleCurrencyInstance* price) const override;
};

// ---- a drifter with one or two trades ----

struct BargainSettings {
    int weight = 1;
    std::shared_ptr<BargainPrice> price;
    std::shared_ptr<BargainReward> reward;
    void Describe(Fields& fields);
};

class BargainDrifterSettings : public DrifterExchangeSettings {
public:
    std::vector<BargainSettings> bargains, bargains2;  // he comes with one of each
    // These are added to the weights of a drifter or a trade that has what the city lacks most.
    int mostRequiredDrifterWeight = 0, mostRequiredBargainWeight = 0;
    std::shared_ptr<DrifterExchange> CreateExchange(DrifterController& drifter) const override;
    void Describe(Fields& fields) override;
};

// ---- a wheel with six prizes ----

struct DrifterRouletteRewardInfo {
    int weight = 1;
    float priceFactor = 1;  // how many times the price it is worth
    RelativeBargainReward reward;
    void Describe(Fields& fields);
};
struct RouletteOptionInfo {
    ShareFromExistingBargainPrice price;
    int weight = 1;
    // A prize is worth at least so many minutes of what the city makes, as that grows and tanks may not.
    int minMinutes = 0;
    std::vector<DrifterRouletteRewardInfo> rewards;
    void Describe(Fields& fields);
};
class RouletteDrifterSettings : public DrifterExchangeSettings {
public:
    static constexpr int Choices = 2, Sectors = 6;
    std::vector<RouletteOptionInfo> options;
    std::shared_ptr<DrifterExchange> CreateExchange(DrifterController& drifter) const override;
    void Describe(Fields& fields) override;
};

class RouletteExchangeOption : public ExchangeOption {
public:
    explicit RouletteExchangeOption(const RouletteOptionInfo& info);
    bool Prepare();
    void Resolve();
    bool IsLocked() const { return !price; }
    const std::vector<dawn::RewardInfo>& AllRewardInfos() const { return rewards; }
    int RewardIndex() const { return rewardIndex; }
    DrifterRewardSetData Tips() const;

private:
    const RouletteOptionInfo& info;
    Sack sack;
    std::optional<SingleCurrencyInstance> price;
    std::vector<dawn::RewardInfo> rewards;  // one for each sector
    int rewardIndex = -1;
};

class RouletteDrifterExchange : public DrifterExchange {
public:
    RouletteDrifterExchange(DrifterController& drifter, const RouletteDrifterSettings& settings);
    RouletteExchangeOption& Option() const { return *option; }
    // With `isFree`, the player has paid before the wheel turned.
    bool TryExchange(bool isFree) { return Complete(option->TryExchange(drifter.Id(), isFree, false)); }

    bool Prepare() override;
    void RollRewards() override;
    std::vector<DrifterRewardSetData> RewardsData() const override;
    bool AutoExchange() override { return TryExchange(false); }

private:
    std::vector<std::shared_ptr<RouletteExchangeOption>> options;
    std::shared_ptr<RouletteExchangeOption> option;
    Sack sack;
};

}  // namespace dawn

#pragma once

#include "game/drifters/Drifters.h"
#include "game/drifters/Sack.h"
#include "game/modules/StorageModules.h"
#include "game/numbers/ProgressiveValues.h"

// What drifters offer: one exchange a visit, which is worked out before they come.
namespace dawn {

// One trade: so much of this for that.
class ExchangeOption : public Object {
public:
    const SingleCurrencyInstance& Price() const { return price; }
    // Names the reward in the present language, which may have changed since he came.
    std::shared_ptr<IRewardInfo> RewardInfo() const;
    BigNumber DoubleRewardAmount() const { return doubleRewardAmount; }
    // What the player would get now, also of the second half of a double one: the tanks go on filling.
    Gain Brings() const { return reward ? reward->Brings() : Gain(); }
    Gain DoublingBrings() const;

    // Gives what the player got; none when he can't pay or would get nothing. One that is free was paid for elsewhere.
    std::shared_ptr<IReward> TryExchange(DrifterId drifter, bool isFree, bool isDoubled);

protected:
    void Offer(SingleCurrencyInstance newPrice, const dawn::RewardInfo& newReward);
    void OfferNothing();

private:
    SingleCurrencyInstance price;
    dawn::RewardInfo offered;
    std::shared_ptr<IRewardInfo> rewardInfo;
    std::shared_ptr<IReward> reward;  // there until it was given
    BigNumber doubleRewardAmount;
};

// What may come out of a bag, and how likely it is.
struct DrifterRewardTipData {
    std::shared_ptr<const IResourceSkin> resourceSkin;
    SpriteSource sprite;
    std::string title;
    float chance = 0;

    static DrifterRewardTipData FromRewardInfo(const RewardInfo& reward, float chance = 0);
    static DrifterRewardTipData Of(const IResourceSkin* skin, std::string title, float chance = 0);
};
struct DrifterRewardSetData {
    SpriteSource priceIcon;
    std::string priceText;
    std::vector<DrifterRewardTipData> tips;
};

class DrifterExchange : public Object {
public:
    explicit DrifterExchange(DrifterController& drifter) : drifter(drifter) {}

    // Works out prices and rewards as the city is now. False: there is nothing to offer.
    virtual bool Prepare() { return true; }
    // A higher weight makes the drifter come more often.
    virtual int AdditionalWeight() const { return 0; }
    // Draws what is offered, once the drifter is there.
    virtual void RollRewards() = 0;
    virtual std::vector<DrifterRewardSetData> RewardsData() const { return {}; }
    // Makes the exchange without opening a screen.
    virtual bool AutoExchange() = 0;

protected:
    bool Complete(const std::shared_ptr<IReward>& reward);
    DrifterController& drifter;
};

// Offers one or several options, of which the player takes one.
class TradeDrifterExchange : public DrifterExchange {
public:
    using DrifterExchange::DrifterExchange;
    virtual std::vector<std::shared_ptr<ExchangeOption>> ExchangeOptions() const = 0;
    bool TryExchange(int optionIndex, bool isDoubled);
    bool AutoExchange() override;

protected:
    bool isAvailable = false;
};

// ---- a drifter whose price sinks as he gets to know the player ----

// A kind of reward, made for the city as it is.
class ExchangerReward : public Object {
public:
    int weight = 1;
    virtual RewardInfo CreateReward() const = 0;
    virtual DrifterRewardTipData GetRewardTipData(const DriftersUiConfig& config) const = 0;
    virtual Gain Brings() const { return {}; }
    void Describe(Fields& fields) override { FIELD(weight, AtLeast(0)); }
};

class SackOption : public ExchangeOption {
public:
    SackOption(const std::vector<std::shared_ptr<ExchangerReward>>& rewards, Callback<SingleCurrencyInstance()> price);
    void Resolve();
    std::vector<DrifterRewardTipData> RewardTips() const;
    // Whether everything that may come out of the bag is of use.
    bool IsWorthIt() const;

private:
    const std::vector<std::shared_ptr<ExchangerReward>>& rewards;
    const Callback<SingleCurrencyInstance()> getPrice;
    Sack sack;
};

struct MerchantOptionInfo {
    std::vector<std::shared_ptr<ExchangerReward>> rewards;
    Handle<const ProgressiveValueAsset> priceProgression;  // by how well he knows the player
    bool isByTank = false;  // he asks for so many thousandths of the water that the city can hold, where that is more
    SingleCurrencyInstance Price(Currency currency, int priceLevel) const;
    void Describe(Fields& fields);
};

// Offers one thing.
class ExchangerDrifterSettings : public DrifterExchangeSettings {
public:
    Currency priceCurrency = Currency::Water;
    MerchantOptionInfo option;
    std::shared_ptr<DrifterExchange> CreateExchange(DrifterController& drifter) const override;
    void Describe(Fields& fields) override;
};
// Offers two things, of which the player takes one.
class MerchantDrifterSettings : public DrifterExchangeSettings {
public:
    static constexpr int Choices = 2;
    Currency currency = Currency::Water;
    std::vector<MerchantOptionInfo> options;
    std::shared_ptr<DrifterExchange> CreateExchange(DrifterController& drifter) const override;
    void Describe(Fields& fields) override;
};

// ---- a drifter with a present ----

class FreeExchangerDrifterSettings : public DrifterExchangeSettings {
public:
    RewardInfo reward;
    std::shared_ptr<DrifterExchange> CreateExchange(DrifterController& drifter) const override;
    void Describe(Fields& fields) override;
};
class FreeDrifterExchange : public DrifterExchange {
public:
    FreeDrifterExchange(DrifterController& drifter, const FreeExchangerDrifterSettings& settings)
        : DrifterExchange(drifter), settings(settings) {}
    const std::shared_ptr<IRewardInfo>& RewardInfo() const { return rewardInfo; }
    bool Claim();
    void RollRewards() override;
    bool AutoExchange() override { return Claim(); }

private:
    const FreeExchangerDrifterSettings& settings;
    std::shared_ptr<IRewardInfo> rewardInfo;
    std::shared_ptr<IReward> reward;
};

}  // namespace dawn

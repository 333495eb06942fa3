#pragma once

#include "framework/entities/EntityController.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/rewards/RewardInfo.h"

// Boxes of supplies: each pays at once what the city makes in so many minutes.
namespace dawn {

class Types;

#define TIME_SKIP_TYPES(X) X(TimeSkip0, 0) X(TimeSkip1, 1) X(TimeSkip2, 2) X(TimeSkipSuperSmall, 3)
NAMED_ENUM(TimeSkipType, int32_t, TIME_SKIP_TYPES)
Currency ToCurrency(TimeSkipType type);

class TimeSkipConfig : public Asset, public IResourceSkin, public IRewardItem {
public:
    TimeSkipType type = TimeSkipType::TimeSkip0;
    SpriteSource picture, iconSource;    // the first is for the store, the other for everywhere else
    LocalizableText title, description;  // with [amount]
    int minutesToSkip = 0, minutesToSkipToDisplay = 0;
    int cost = 0;  // in gems

    SpriteSource Icon() const override { return iconSource; }
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;

    dawn::RewardType RewardType() const override { return dawn::RewardType::TimeSkip; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;

    void Describe(Fields& fields) override;
};

class TimeSkipRewardInfo : public IRewardInfo {
public:
    TimeSkipRewardInfo(const TimeSkipConfig* config, std::string amount) : config(config), amount(std::move(amount)) {}
    SpriteSource Icon() const override { return config ? config->iconSource : SpriteSource(); }
    std::string Name() const override { return config ? config->Name() : ""; }
    std::string Description(const TokenList& tokens = {}) const override {
        return config ? config->Description(tokens) : "";
    }
    std::string Amount() const override { return amount; }

private:
    const Handle<const TimeSkipConfig> config;
    const std::string amount;
};

class TimeSkipReward : public IReward {
public:
    TimeSkipReward(TimeSkipType type, int amount) : type(type), amount(amount) {}
    Currency RewardId() const override { return ToCurrency(type); }
    BigNumber RewardAmount() const override { return amount; }
    void Modify(float factor) override { amount = RoundToInt(static_cast<float>(amount) * factor); }
    void Claim(CurrencyAddContext context = {}) override;
    RewardClaimedSkins ClaimedSkin() const override;
    void AddToSummary(RewardSummary& summary) const override;

private:
    const TimeSkipType type;
    int amount;
};

struct TimeSkipAnalyticMessage : AnalyticsEvent {
    TimeSkipAnalyticMessage(const std::string& context, int offerTimeInMinutes, const std::string& placement);
    bool IsUsed() const { return context == "used" || context == "bought"; }
    const std::string context;
};

// The small store has sold a time skip, to a player who lacked something.
struct TimeSkipBoughtAtMiniStoreMessage {};

struct TimeSkipSettings : SettingsComponent {
    std::vector<Handle<TimeSkipConfig>> configs;
    void Describe(Fields& fields) override { FIELDS(configs); }
};

struct TimeSkipStatus : Component {
    struct Info {
        TimeSkipType type = TimeSkipType::TimeSkip0;
        int count = 0;
        void Save(SaveStream& s);
    };
    std::vector<Info> infos;
    void Save(SaveStream& s) override;
};

// What so many boxes would pay now.
struct ResourcesConsumeCache {
    int amount = 0;
    std::vector<SingleCurrencyInstance> currencies;  // as much as the stores can take
    int fullyAdded = 0;                              // how many of the boxes are not cut by a cap
    float FullyAddedRatio() const {
        return currencies.empty() ? 0 : static_cast<float>(fullyAdded) / static_cast<float>(currencies.size());
    }
};

struct TimeSkipUsedContext {
    int count;
    TimeSkipType type;
};

// Keeps the account's time skips. It is a service while the account is loaded.
class TimeSkipController : public EntityController, public IRewardItemSubProvider {
public:
    void SetEntity(Entity& e) override;

    int Count(TimeSkipType type) const;
    const TimeSkipConfig* GetConfig(TimeSkipType type) const;  // none for an unknown type
    bool Get(Currency id, const IRewardItem*& item) override;

    // What the city makes in the time of so many boxes, whether or not there is room for it.
    std::vector<SingleCurrencyInstance> MadeIn(TimeSkipType type, int amount) const;
    // What so many boxes would bring, but of no more than the player has.
    ResourcesConsumeCache GetPayout(TimeSkipType type, int amount) const {
        return GetPayoutOf(type, std::min(amount, Count(type)));
    }
    ResourcesConsumeCache GetPayoutOf(TimeSkipType type, int amount) const;
    Gain Brings(TimeSkipType type, int amount) const;
    // Whether the boxes hold any of it now: somebody must be at work on it.
    bool Hold(Currency currency) const;

    void AddTimeSkip(TimeSkipType type, int count, CurrencyAddContext context = {});
    // Uses the boxes, pays what was worked out before and gives what is to fly. Nothing where there are too few boxes.
    std::optional<RewardClaimedSkins> UseTimeSkip(TimeSkipType type, const ResourcesConsumeCache& payout);

    Stream<TimeSkipUsedContext> TimeSkipUsed() const { return used.Stream(); }
    Stream<TimeSkipType> TimeSkipAdded() const { return added.Stream(); }

private:
    TimeSkipStatus::Info& GetInfo(TimeSkipType type);

    const TimeSkipSettings* settings = nullptr;
    TimeSkipStatus* status = nullptr;
    Subject<TimeSkipUsedContext> used;
    Subject<TimeSkipType> added;
};

}  // namespace dawn

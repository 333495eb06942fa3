#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/localization/LocalizableText.h"
#include "framework/purchases/InAppPurchaseConfig.h"
#include "framework/time/Timers.h"
#include "game/rewards/RewardInfo.h"

// Paid for once, these run for some days: gems every day, more builders, longer absences, no ads. There is one on offer
// at a time, which changes every few days and suits what the player usually pays.
namespace dawn {

class OneTimeSubscriptionConfig : public InAppPurchaseConfig {
public:
    int priority = 0;  // it has no say in which subscription is offered
    int durationInDays = 15;
    int offlineIncomeHours = 6;
    LocalizableText incomeText{"{oneTime.offline}"};  // the text about these hours
    int addConstructionQueue = 2;
    int dailyGems = 100, dailyKeys = 0;
    std::vector<RewardInfo> rewards;  // the player gets these at once
    Vector2 averagePurchasesRange;    // for players who pay from x to y at a time...
    int chanceToShow = 60;            // ...with that chance, of 100

    TimeSpan Duration() const { return TimeSpan::FromDays(durationInDays); }
    // The gifts of so many days, added up.
    std::vector<RewardInfo> GiftsOf(int days) const;
    Gain Brings() const override;
    bool WithinPurchaseRange() const;
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
    void OnLoaded() override;
};

struct OneTimeSubscriptionSettings : SettingsComponent {
    int rerollEveryXDays = 2;
    std::vector<Handle<OneTimeSubscriptionConfig>> configs;  // they are offered in this order
    void Describe(Fields& fields) override;
};

struct OneTimeSubscriptionStatus : Component {
    struct SubscriptionInfo {
        DateTime purchaseTime;
        int purchaseCount = 0;
        void Save(SaveStream& s) { s(purchaseTime, purchaseCount); }
    };
    DateTime currentEndTime;  // when the offer ends
    int currentID = 0;        // the one that is offered; none after a purchase
    DateTime dailyClaimedTime;
    int dailyClaimedCount = 0;
    OrderedMap<int, SubscriptionInfo> subscriptions;  // all that were ever bought

    void Save(SaveStream& s) override;
};

class OneTimeSubscriptionService : public EntityController {
public:
    static OneTimeSubscriptionService* Get() { return ServicesRegistry::Get<OneTimeSubscriptionService>(); }
    // The subscription that runs, if any.
    static const OneTimeSubscriptionConfig* ActiveConfig();
    // The subscription that ran at some time of an absence that has lasted so long.
    static const OneTimeSubscriptionConfig* ActiveDuring(TimeSpan absence);

    // The subscription that is on offer, or runs.
    const Property<Handle<OneTimeSubscriptionConfig>>& AvailableConfig() const { return availableConfig; }
    const Property<bool>& IsSubscriptionActive() const { return isSubscriptionActive; }
    const Property<bool>& IsDailyRewardAvailable() const { return isDailyRewardAvailable; }
    const std::shared_ptr<SimpleTimer>& ExpirationTimer() const { return expirationTimer; }
    // Whether the player has got far enough for subscriptions.
    bool IsMechanicAvailable() const;
    // Whether there is an offer that he has not seen yet.
    bool isNewSubscriptionAvailable = false;

    void ActivateSubscription(OneTimeSubscriptionConfig& config);
    bool CanClaimDailyReward() const { return isSubscriptionActive && DaysOwed() > 0; }
    // Gives today's gift and those of days on which he didn't come: whoever pays gets all of them.
    bool TryClaimDailyReward();
    int DaysOwed() const;
    // Gives the daily reward where there is one, or else shows what there is to buy.
    void ClaimOrShowScreen();

    void SetEntity(Entity& e) override;

private:
    // The subscription that was bought last; without a config if there never was one.
    struct Bought {
        OneTimeSubscriptionConfig* config = nullptr;
        DateTime start;
        DateTime End() const { return start + config->Duration(); }
    };
    Bought LastBought() const;
    void Activate();
    void SetRandomSubscription();
    void SetNewSubscription(OneTimeSubscriptionConfig& config);
    void SetConfigAsAvailable(OneTimeSubscriptionConfig* config, DateTime endTime, bool activate);
    OneTimeSubscriptionConfig* FindConfig(int id) const;

    const OneTimeSubscriptionSettings* settings = nullptr;
    OneTimeSubscriptionStatus* status = nullptr;
    Property<Handle<OneTimeSubscriptionConfig>> availableConfig;
    Property<bool> isSubscriptionActive, isDailyRewardAvailable;
    std::shared_ptr<SimpleTimer> expirationTimer;
    Lifetime expiring;
};

}  // namespace dawn

#pragma once

#include "framework/entities/EntityController.h"
#include "framework/localization/LocalizableText.h"
#include "framework/purchases/InAppSubscriptions.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/city/CenterOfflineController.h"
#include "game/modules/ConstructionController.h"
#include "game/survivors/Arrivals.h"

// What the player pays for by the month. The store says whether he does; OneTimeSubscriptions.h has those that are paid
// for once, and run for some days.
namespace dawn {

class PremiumSubscriptionConfig : public InAppSubscriptionConfig {
public:
    static constexpr int OFFLINE_HOURS = 6, BUILDERS = 2;
    float spawnTimeAfterFleeMin = 2, spawnTimeAfterFleeMax = 4;  // until somebody comes for one who has fled
    LocalizableText activeWorkersText;

    Gain Brings() const override;
    void ApplyCurrentStatus() override;
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
};

class GemsSubscriptionConfig : public InAppSubscriptionConfig {
public:
    static constexpr int CASHBACK_AMOUNT = 3100;  // the player gets it once
    int instantGems = 800;

    Gain Brings() const override;
    void ApplyCurrentStatus() override;
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
};
struct GemsSubscriptionStatusComponent : Component {
    bool cashbackApplied = false;
    void Save(SaveStream& s) override;
};

class NoAdsSubscriptionConfig : public InAppSubscriptionConfig {
public:
    bool isWeekly = false;

    int Days() const override { return isWeekly ? 7 : 30; }
    Gain Brings() const override;
    void ApplyCurrentStatus() override;
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
};

struct SubscriptionAnalyticMessage : AnalyticsEvent {
    SubscriptionAnalyticMessage(const char* context, const char* name)
        : AnalyticsEvent("subscription_event", {{"context", context}, {"name", name}}) {}
};

struct PremiumSubscriptionComponent : Component {
    Property<bool> isActive{false};  // as the store said last
    void Save(SaveStream& s) override { s(isActive); }
};

// What subscriptions change in the game. Where two of them give the same, the greater one counts.
class PremiumSubscriptionService : public EntityController,
                                   public IPremiumTerms,
                                   public IOfflineTerm,
                                   public IAdditionalBuilders {
public:
    static const PremiumSubscriptionConfig& Config();
    bool IsActive() const override;
    float OfflineTerm(TimeSpan absence = {}) const override;
    int AdditionalBuilders() const override;
    float MinRespawnTime() const override;
    float MaxRespawnTime() const override;

    // What another subscription with these terms would add to what the player has; `ifNothing` says that he has as
    // much.
    Gain WhatIsMore(int offlineHours, int builders, const char* ifNothing) const;

    void SetSubscriptionStatus(SubscriptionStatus status);
    void SetEntity(Entity& e) override;

private:
    PremiumSubscriptionComponent* premium = nullptr;
};

}  // namespace dawn

#pragma once

#include "framework/purchases/InAppPurchaseConfig.h"

// What the player pays for again and again, until he stops: the platform's store knows whether he still does. It is
// asked whenever the store or the game has become ready, or the player comes back.
namespace dawn {

#define SUBSCRIPTION_STATUSES(X) X(NotReady, 0) X(NotSubscribed, 1) X(Subscribed, 2)
NAMED_ENUM(SubscriptionStatus, int32_t, SUBSCRIPTION_STATUSES)

class InAppSubscriptionConfig : public InAppPurchaseConfig {
public:
    ProductKind ProductType() const override { return ProductKind::Subscription; }
    SubscriptionStatus Status() const { return status; }
    bool IsSubscribed() const { return status == SubscriptionStatus::Subscribed; }
    void ResolveStatus();
    // Of what was paid for.
    TimeSpan TimeLeft() const;
    // Gives the player what he pays for, or takes it away.
    virtual void ApplyCurrentStatus() = 0;
    // How many days one payment is for.
    virtual int Days() const { return 30; }

protected:
    void OnAfterPurchased() override {
        status = SubscriptionStatus::Subscribed;
        ApplyCurrentStatus();
    }

private:
    SubscriptionStatus status = SubscriptionStatus::NotReady;  // the store does not know it yet
};

// One subscription with several terms, such as a week and a month.
class InAppSubscriptionGroup : public Asset {
public:
    std::vector<Handle<InAppSubscriptionConfig>> subscriptions;

    SubscriptionStatus Status() const;
    // The one that speaks for all: the one subscribed to, or else the last.
    InAppSubscriptionConfig* Speaker() const;
    void Describe(Fields& fields) override;
};

// Asks the store about all of them, and applies the answers.
void ResolveAllSubscriptions();

}  // namespace dawn

#pragma once

#include "game/offers/Offers.h"
#include "game/resources/EventID.h"
#include "game/resources/ResourceSkin.h"

// What can be bought for real money as long as an event lasts. Its store settings name these offers.
namespace dawn {

class BaseEventController;

// For as long as a timed event lasts, all that it pays counts double.
class EventX2OfferConfig : public OfferConfig {
public:
    static constexpr int EVENT_EFFECT_MULTIPLIER = 2;
    EventID id = EventID::Ranch;
    std::vector<Handle<ResourceSkin>> effectSkins;  // what it doubles, as it is shown

    EventX2OfferConfig() { placementMode = PlacementMode::Carousel; }
    RewardInfos GetRewardInfos() const override;
    Gain Brings() const override;
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
    void OnAfterPurchased() override;
};
// What is in any other pack is of use in that event's city alone. Paid for too late, it waits for the next visit there.
class SimpleOfferConfig : public OfferConfig {
public:
    EventID id = EventID::Ranch;
    Gain Brings() const override;
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
};

// An offer was bought for that event.
struct EventOfferPurchasedMessage {
    EventID ID;
};

// Runs until its event ends, and begins anew with the next one.
class EventOfferInstance : public LimitedOfferInstance {
public:
    EventOfferInstance(InAppsController& controller, OfferConfig& config, LimitedOfferStatus& status,
                       const BaseEventController& event)
        : LimitedOfferInstance(controller, config, status), event(event) {}
    // It stands on its shelf before anything triggers it.
    TimeSpan TimeLeft() const override { return Duration(); }

protected:
    TimeSpan Duration() const override;

private:
    const BaseEventController& event;
};

void RegisterEventOffers(Types& types);

}  // namespace dawn

#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/TimeSystem.h"
#include "game/modes/EventsMode.h"
#include "game/rewards/RewardInfo.h"

// The small store that an event brings: chips for its game of chance, stars, books. Whoever sells takes the price
// first:
//
//     if (store.IsAvailable(type) && price.TrySpend(...)) store.OnPurchased(type);  // EventOfferType::Chips1
namespace dawn {

// Saves hold the numbers. AdsChips is what a video gives in the place of FreeChips.
#define EVENT_OFFER_TYPES(X) \
    X(FreeChips, 0) X(Chips1, 1) X(Chips2, 2) X(LevelResource, 3) X(SkillResource, 4) X(AdsChips, 5)
NAMED_ENUM(EventOfferType, int32_t, EVENT_OFFER_TYPES)

struct StoreCurrencyConfig {
    EventOfferType type = EventOfferType::FreeChips;
    SpriteSource picture, icon;
    LocalizableText title;
    RewardInfo reward;
    int cost = 0;  // in gems; nothing for what is free
    bool isLimited = false;
    int limit = 0;   // purchases in one event; of chips that cost nothing, in a day
    std::string id;  // for analytics

    void Describe(Fields& fields);
};

class EventX2OfferConfig;
class OfferConfig;
struct LimitedOffersStatus;

struct EventStoreSettings : SettingsComponent {
    int freeChipsCooldown = 600;  // seconds
    std::vector<StoreCurrencyConfig> configs;
    // This offer is sold for real money, and works as long as the event lasts.
    Handle<EventX2OfferConfig> x2Offer;
    std::vector<Handle<OfferConfig>> offers;
    void Describe(Fields& fields) override;
};

struct StoreCurrencyInfo {
    EventOfferType type = EventOfferType::FreeChips;
    Property<int> limit;  // purchases left
    void Save(SaveStream& s) { s(type, limit); }
};
struct EventStoreStatus : Component {
    std::vector<std::shared_ptr<StoreCurrencyInfo>> infos;
    Property<std::shared_ptr<SimpleTimer>> freeChipsTimer;  // there while the free chips are not ready again
    std::shared_ptr<SimpleTimer> resetTimer;
    Property<bool> hasEventOffer;  // everything counts double until the event is over
    void Save(SaveStream& s) override;
};

// Registered while the event's city is loaded.
class IEventStoreController {
public:
    virtual ~IEventStoreController() = default;
    virtual float PriceMultiplier() const = 0;          // for what the storehouse sells
    virtual float LevelResourceMultiplier() const = 0;  // for the stars that the city makes
};

class EventStoreController : public EntityController, public IEventPart, public IEventStoreController {
public:
    void SetEntity(Entity& e) override;

    // Gives none for what the event doesn't sell.
    const StoreCurrencyConfig* GetConfig(EventOfferType type) const;
    StoreCurrencyInfo& GetInfo(EventOfferType type) const;
    // What the store sells, in the order in which it is shown.
    std::vector<EventOfferType> Sold() const;
    const Property<std::shared_ptr<SimpleTimer>>& FreeChipsTimer() const { return status->freeChipsTimer; }

    // Each time the chips were free, one video may be watched for more before they are ready again.
    bool IsAvailable(EventOfferType type) const;
    bool IsAdsRequired(EventOfferType type) const;
    // What would be had now in that place of the store: a video may give more or less than comes for nothing.
    EventOfferType OfferedAs(EventOfferType type) const {
        return IsAdsRequired(type) ? EventOfferType::AdsChips : type;
    }
    // Has to be asked before the price is paid. Once the event is over, nothing in its store is of use.
    Gain Brings(EventOfferType type) const;
    void OnPurchased(EventOfferType type, SceneObject* sender = nullptr);
    // Takes one off what is left to buy, for those who give the thing themselves.
    void CountDown(EventOfferType type);
    void StartFreeChipCooldown(EventOfferType type);

    const Property<bool>& HasEventOffer() const { return status->hasEventOffer; }
    // Gives none where the event has no such offer.
    EventX2OfferConfig* X2Offer() const { return settings->x2Offer.Get(); }
    void ApplyX2Offer() { status->hasEventOffer = true; }
    float PriceMultiplier() const override { return HasEventOffer() ? 2 : 1; }
    float LevelResourceMultiplier() const override { return PriceMultiplier(); }

    void BeforeLoad(Lifetime& whileLoaded) override;
    void Load() override;
    void OnEventStarted() override;
    void OnStatusApplied() override;
    void OnEventFinished() override;

private:
    void ResetLimits();
    // Limits begin anew whole days before the event's end.
    void StartResetLimitsTimer(bool wasJustReset);

    const EventStoreSettings* settings = nullptr;
    EventStoreStatus* status = nullptr;
    LimitedOffersStatus* offersStatus = nullptr;
    Lifetime coolingDown, resetting;
};

}  // namespace dawn

#pragma once

#include "engine/reactive/Property.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/localization/LocalizableText.h"
#include "game/ads/RewardedAds.h"
#include "game/city/CenterController.h"
#include "game/offers/Offers.h"
#include "game/resources/CurrencyInstance.h"
#include "game/survivors/Needs.h"

// When a city runs short of water, somebody has some for a player who watches a video.
namespace dawn {

#define ADS_OFFER_TYPES(X) X(Resource, 0) X(Complaint, 1) X(GemsOrNitro, 2)
NAMED_ENUM(AdsOfferType, int32_t, ADS_OFFER_TYPES)

class AdsOffer : public Object {
public:
    virtual dawn::AdSource AdSource() const = 0;
    virtual bool ForceNoAds() const { return false; }  // it is given without a video
    virtual AdsOfferType Type() const = 0;
    virtual SpriteSource Icon() const = 0;
    virtual BigNumber Amount() const = 0;
    virtual std::string NameForAnalytics() const = 0;
    virtual Gain Brings() const = 0;
    const Property<bool>& Used() const { return used; }  // given, or gone

    // Gives what it offers, once. That holds also when the offer is gone: a video was watched for it.
    void ApplyEffect();
    void Dispose();

protected:
    virtual void Effect() = 0;

private:
    void End(bool isAccepted);
    Property<bool> used{false};
    bool isApplied = false, isTold = false;
};

class ResourceAdsOffer : public AdsOffer {
public:
    explicit ResourceAdsOffer(SingleCurrencyInstance currency, bool forceNoAds = false)
        : currency(std::move(currency)), forceNoAds(forceNoAds) {}
    bool ForceNoAds() const override { return forceNoAds; }
    dawn::AdSource AdSource() const override { return AdSource::ResourceAdsOffer; }
    AdsOfferType Type() const override { return AdsOfferType::Resource; }
    SpriteSource Icon() const override;
    BigNumber Amount() const override { return currency.amount; }
    std::string NameForAnalytics() const override { return NameOf(currency.type); }
    Gain Brings() const override { return currency.Brings(); }

protected:
    void Effect() override;
    const SingleCurrencyInstance currency;
    const bool forceNoAds;
};
class GemsOrNitroAdsOffer : public ResourceAdsOffer {
public:
    explicit GemsOrNitroAdsOffer(SingleCurrencyInstance currency) : ResourceAdsOffer(std::move(currency)) {}
    dawn::AdSource AdSource() const override { return AdSource::GemsAdsOffer; }
    AdsOfferType Type() const override { return AdsOfferType::GemsOrNitro; }
};
// An offer that meets a need of everybody in the city who complains.
class ComplaintRestoringAdsOffer : public AdsOffer {
public:
    ComplaintRestoringAdsOffer(dawn::StatType statType, int numberUnitsNeed)
        : statType(statType), numberUnitsNeed(numberUnitsNeed) {}
    dawn::AdSource AdSource() const override { return AdSource::ComplaintRestoringAdsOffer; }
    AdsOfferType Type() const override { return AdsOfferType::Complaint; }
    SpriteSource Icon() const override;
    BigNumber Amount() const override { return numberUnitsNeed; }
    std::string NameForAnalytics() const override { return NameOf(statType); }
    Gain Brings() const override;

protected:
    void Effect() override;

private:
    const dawn::StatType statType;
    const int numberUnitsNeed;
};

struct AdsOffersSettings : SettingsComponent {
    float secondsCooldown = 300, secondAdDisplay = 20;
    Vector2 rewardRatio{0.3f, 0.5f};      // of what the city can store
    float waterBalanceThreshold = 0;      // only when it gets no more than that...
    float waterSuppliesThreshold = 0.5f;  // ...and has less than that share
    LocalizableText gemsTitle, resourceTitle, complaintTitle;
    IntradayTime endOfDayTime;  // of the player's first day, which ends with an offer

    std::string GetTitle(AdsOfferType type) const;
    void Describe(Fields& fields) override;
};

class AdsOfferController : public EntityController, public ICenterPart {
public:
    static AdsOfferController* Current() { return ServicesRegistry::Get<AdsOfferController>(); }

    const Property<std::shared_ptr<AdsOffer>>& Offer() const { return offer; }
    // Scenarios switch it off. A running offer stays.
    Property<bool> adsFeaturesActive{true};
    std::string GetTitle(AdsOfferType type) const { return settings->GetTitle(type); }
    const std::shared_ptr<SimpleTimer>& Timer() const { return timer; }

    // Makes an offer of water at once, however much the city makes, as long as there is room for it.
    void GenerateWaterOffer();
    // Called when the player looks at the offer: it stays until he is done.
    void StopTimer();
    void OnOfferUsed(const std::shared_ptr<AdsOffer>& seen);
    void RestartTimer();

    void SetEntity(Entity& e) override;
    void PrepareLoad(Lifetime& whileLoaded) override;
    void Activate() override;
    void Deactivate() override;

private:
    void ResetOffer();
    void StartTimer(float seconds, Callback<void()> callback);
    void Offer(std::shared_ptr<AdsOffer> next);
    static bool IsWaterLow(const AdsOffersSettings& settings);
    std::shared_ptr<AdsOffer> CreateWaterAdsOffer() const;

    const AdsOffersSettings* settings = nullptr;
    Property<std::shared_ptr<AdsOffer>> offer;
    std::shared_ptr<SimpleTimer> timer;
    Lifetime active, waiting;
};

void RegisterAdsOffers(Types& types);

}  // namespace dawn

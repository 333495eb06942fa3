#pragma once

#include "engine/reactive/Collections.h"
#include "framework/entities/EntityController.h"
#include "framework/purchases/InAppPurchaseConfig.h"
#include "framework/time/Timers.h"
#include "game/modes/GameMode.h"
#include "game/offers/OfferCompletion.h"
#include "game/offers/OfferTriggers.h"
#include "game/rewards/RewardInfo.h"
#include "game/ui/CompositeIcon.h"

// Packs that are on offer for a while, when something happens that makes them useful.
namespace dawn {

class InAppsController;

#define LIMIT_MODES(X) X(OneTime, 0) X(Repeated, 1)
NAMED_ENUM(LimitMode, int32_t, LIMIT_MODES)
#define PLACEMENT_MODES(X) X(Store, 1) X(Carousel, 2) X(Both, 3)
NAMED_ENUM(PlacementMode, int32_t, PLACEMENT_MODES)
// The looks of a panel.
#define OFFER_SKINS(X)                                                                                               \
    X(Default, 0) X(EventRanchWooden, 1) X(EventBulletBlue, 2) X(EventMushroom, 3) X(WeeklyOfferPurple, 4)            \
    X(StPatrickGreen, 5) X(Easter, 6) X(Eco, 7) X(IndependenceDay, 8)
NAMED_ENUM(OfferSkin, int32_t, OFFER_SKINS)
// The looks of a panel whose offer has heroes in it.
#define OFFER_HERO_SKINS(X) X(Blue, 0) X(Beige, 1) X(Yellow, 2)
NAMED_ENUM(OfferHeroSkin, int32_t, OFFER_HERO_SKINS)

// ---- what is offered ----

// What screens show of an offer, and what a purchase gives. Its name is its id.
class OfferConfig : public InAppPurchaseConfig {
public:
    int priority = 0;
    LocalizableText title, description, label;  // a label is a word on a ribbon: "Best value"
    int fakeProfit = 0;                         // percent that a player saves, compared with the single things
    OfferSkin skin = OfferSkin::Default;
    OfferHeroSkin heroSkin = OfferHeroSkin::Blue;
    SpriteSource picture, poster;  // the poster is behind everything
    Handle<CompositeIconConfig> carouselIcon;
    IconLabelType labelType = IconLabelType::None;
    std::vector<RewardInfo> rewards;
    PlacementMode placementMode = PlacementMode::Store;
    bool showEveryTime = false;  // its triggers show it again while it runs...
    int cooldownForShow = 10;    // ...after so many minutes
    ComplexTrigger triggers;

    bool HasPlacement(PlacementMode mode) const;
    bool HasCard(CardID card) const;
    virtual RewardInfos GetRewardInfos() const { return AsRewardInfos(rewards); }
    virtual LimitMode OfferLimitMode() const { return LimitMode::OneTime; }
    void Describe(Fields& fields) override;

protected:
    bool InnerTryApplyPurchase() override;
    void OnAfterPurchased() override;
};

class LimitedOfferConfig : public OfferConfig {
public:
    LimitMode limitMode = LimitMode::OneTime;
    int limit = 1;                     // purchases in each period of a repeated one
    bool hideAfterExpiration = false;  // it then waits for its trigger again
    std::shared_ptr<OfferCompletion> completion;

    int DurationInHours() const { return completion->GetDurationInHours(); }
    LimitMode OfferLimitMode() const override { return limitMode; }
    // A repeated offer is used up by each purchase, another one is bought once and for all.
    ProductKind ProductType() const override {
        return limitMode == LimitMode::Repeated ? ProductKind::Consumable : ProductKind::NonConsumable;
    }
    void Describe(Fields& fields) override;
};

// The goods of an offer were given.
struct LimitedOfferPurchasedMessage {
    std::string ID;
};

// ---- what is saved ----

struct LimitedOfferStatus {
    std::shared_ptr<SimpleTimer> timer;
    int ID = 0;
    bool started = false;
    Property<bool> finished{false};
    bool showed = false;
    DateTime finishTime;  // when it would have ended, also if it was bought before
    bool purchased = false;

    int TimeLeft() const { return timer ? static_cast<int>(timer->TimeLeft().TotalSeconds()) : 0; }
    void Save(SaveStream& s);
};
struct LimitedOffersStatus : Component {
    std::vector<std::shared_ptr<LimitedOfferStatus>> limitedOfferStatuses;
    // Makes the status where there is none.
    LimitedOfferStatus& GetLimitedOfferStatus(const std::string& id);
    void Save(SaveStream& s) override;
};

// An offer that is over.
struct CompletedOffer {
    DateTime finishTime;
    bool isPurchased = false;
    void Save(SaveStream& s) { s(finishTime, isPurchased); }
};

struct RepeatedOfferStatus {
    int ID = 0;
    bool triggered = false;  // a period runs
    bool showed = false;
    DateTime periodFinish;
    int limitLeft = 0;
    int purchased = 0, expired = 0;

    void Save(SaveStream& s) { s(ID, triggered, showed, periodFinish, limitLeft, purchased, expired); }
};
struct RepeatedOffersStatus : Component {
    std::vector<std::shared_ptr<RepeatedOfferStatus>> repeatedOfferStatuses;
    RepeatedOfferStatus& GetRepeatedOfferStatus(const std::string& id);
    void Save(SaveStream& s) override;
};

// ---- one offer ----

class IOfferInstance : public Object, public std::enable_shared_from_this<IOfferInstance> {
public:
    IOfferInstance(InAppsController& controller, OfferConfig& config) : controller(controller), config(config) {}

    const std::string& ID() const { return config.Name(); }
    OfferConfig& Config() const { return config; }
    int Priority() const { return config.priority; }
    // How many purchases are left.
    virtual int LimitLeft() const = 0;
    virtual std::shared_ptr<SimpleTimer> Timer() const = 0;
    // For how much longer it is sold; 0 where nobody knows.
    virtual TimeSpan TimeLeft() const { return Timer() ? Timer()->TimeLeft() : TimeSpan(); }
    virtual DateTime FinishTime() const = 0;
    virtual Stream<Unit> OnFinished() const = 0;
    // Whether the offer is shown when it begins. Else its first showing is skipped.
    virtual bool ShowWhenTriggered() const { return true; }
    virtual bool EverShowed() const = 0;
    virtual bool EverFinished() const = 0;
    virtual bool EverPurchased() const = 0;
    virtual bool IsActive() const = 0;
    virtual void OnShownFirstTime() = 0;

    void Load(DateTime now);
    virtual void Unload() {
        loaded.End();
        running.End();
    }
    // Called when its trigger fires: the offer begins, or is shown once more.
    bool TryStart(DateTime now);
    // A popup that still waits for a quiet moment is of no use after this.
    Lifetime running;

protected:
    // Goes on where the offer was. False when there is nothing more to come of it.
    virtual bool Resume(DateTime now) = 0;
    virtual bool IsRunning() const { return IsActive(); }
    virtual bool CanStart() const = 0;
    virtual void Start(DateTime now) = 0;
    virtual void OnPurchased() = 0;

    InAppsController& controller;
    OfferConfig& config;
    Lifetime loaded;

private:
    DateTime lastShowTime;
};

// An offer that comes once, and ends with its purchase.
class LimitedOfferInstance : public IOfferInstance {
public:
    LimitedOfferInstance(InAppsController& controller, OfferConfig& config, LimitedOfferStatus& status)
        : IOfferInstance(controller, config), status(status) {}

    int LimitLeft() const override { return 1; }
    std::shared_ptr<SimpleTimer> Timer() const override { return status.timer; }
    DateTime FinishTime() const override { return status.finishTime; }
    Stream<Unit> OnFinished() const override;
    bool EverShowed() const override { return status.showed; }
    bool EverFinished() const override { return status.finished; }
    bool EverPurchased() const override { return status.purchased; }
    bool IsActive() const override { return status.started && !status.finished; }
    void OnShownFirstTime() override { status.showed = true; }

protected:
    virtual TimeSpan Duration() const = 0;
    bool Resume(DateTime now) override;
    bool CanStart() const override { return !status.started && !status.finished; }
    void Start(DateTime now) override;
    void OnPurchased() override;

private:
    void Finish(bool expired);
    LimitedOfferStatus& status;
};

// ---- all offers of a mode ----

struct LimitedOffersSettings : SettingsComponent {
    int commonCooldown = 120;  // seconds between two showings, whichever offers they are
    std::vector<Handle<LimitedOfferConfig>> limitedOffers;
    void Describe(Fields& fields) override;
};
// Offers open a popup when they begin, except those that only wait in their places.
struct InAppOffersInvoker : Asset {
    std::vector<Handle<OfferConfig>> offersToIgnore;

    static bool CanShowPopup(const IOfferInstance& offer);
    void Describe(Fields& fields) override { FIELDS(offersToIgnore); }
};
struct CarouselOffersSettings : SettingsComponent {
    int carouselOffersCooldown = 120;  // seconds for which each of them is seen on the button
    void Describe(Fields& fields) override { FIELD(carouselOffersCooldown, AtLeast(1)); }
};

// Runs the offers of the cities, or of events. The one that belongs to where the player is is found as a service.
class InAppsController : public EntityController, public IModePart {
public:
    using Offer = std::shared_ptr<IOfferInstance>;
    static InAppsController* Current() { return ServicesRegistry::Get<InAppsController>(); }

    // The offers that run: the first list has them as they began, the other one has what ends first at its front.
    const ObservableList<Offer>& StoreOffers() const { return storeOffers; }
    const ObservableList<Offer>& CarouselOffers() const { return carouselOffers; }
    int CarouselOffersCooldown() const { return carousel ? carousel->carouselOffersCooldown : 120; }
    // Adds an offer that was made elsewhere, such as an event's.
    void AddOffer(Offer offer);
    Offer GetOffer(const std::string& id) const;  // none for an unknown id
    Offer GetActiveOfferWithCard(CardID card) const;
    Offer GetBestOffer() const;
    void ShowBestOffer() const;

    void SetEntity(Entity& e) override;
    void BeforeLoad(Lifetime& whileLoaded) override { ServicesRegistry::Register(whileLoaded, *this); }
    void Load() override;
    void Unload() override;
    void Disable() override { Unload(); }

    // ---- for the offers ----

    void OnOfferStarted(const Offer& offer);
    void OnOfferFinished(const Offer& offer);
    void ShowOffer(const Offer& offer);
    bool CanShowAgain(DateTime now) const;

private:
    Offer CreateOfferInstance(LimitedOfferConfig& config);
    // Opens the offer's popup as soon as the player is free for it.
    void ShowPopup(const Offer& offer) const;

    const LimitedOffersSettings* settings = nullptr;
    const CarouselOffersSettings* carousel = nullptr;
    LimitedOffersStatus* oneTimeStatus = nullptr;
    RepeatedOffersStatus* repeatedStatus = nullptr;
    std::vector<Offer> allOffers;
    ObservableList<Offer> storeOffers, carouselOffers;
    DateTime lastOfferShowTime;
    bool isLoaded = false;
    Lifetime loaded;
};

}  // namespace dawn

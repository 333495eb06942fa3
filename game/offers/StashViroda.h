#pragma once

#include "framework/entities/EntityController.h"
#include "framework/purchases/InAppPurchaseConfig.h"
#include "framework/time/Timers.h"
#include "game/modes/EventsMode.h"
#include "game/offers/Offers.h"

// A piggy bank: it fills while the player plays, and is then sold as a whole. A full one does not wait for ever.
namespace dawn {

#define ACTIONS_FOR_PIGGY_BANK(X) X(QuestCompleting, 0) X(CurrencySpend, 1)
NAMED_ENUM(ActionsForPiggyBank, int32_t, ACTIONS_FOR_PIGGY_BANK)

// Gives what is in the stash, if that is the one that this product sells, and holds enough.
class StashVirodaPurchaseConfig : public InAppPurchaseConfig {
public:
    Gain Brings() const override;

protected:
    bool InnerTryApplyPurchase() override;
};

class StashVirodaConfig : public Asset {
public:
    Handle<StashVirodaPurchaseConfig> purchaseConfig;
    ActionsForPiggyBank actionToGenerateResource = ActionsForPiggyBank::QuestCompleting;
    Currency currency = Currency::CenterResource1;  // the currency that has to be spent
    Currency resourcesType = Currency::CardStarLevelResource;
    BigNumber amountOfResourcesForAction;
    bool asMuchAsWeSpent = false;  // the stash gets as much as was spent, instead of that amount
    BigNumber minThresholdForPurchase = 200, maxThresholdForPurchase = 300;
    LimitMode limitMode = LimitMode::OneTime;
    bool finishWithEvent = false;  // a full stash of an event lasts as long as the event
    int durationTimeInHours = 48;  // how long a full stash lasts
    int cooldownTimeInHours = 24;  // how long the next one waits after another has ended
    ComplexTrigger triggers;
    BigNumber minThresholdForShowButton;
    LocalizableText contributeDescription, letsOpenDescription, letsSaveDescription, infoDescription1;

    void Describe(Fields& fields) override;
};

struct StashVirodaSettings : SettingsComponent {
    std::vector<Handle<StashVirodaConfig>> configs;
    void Describe(Fields& fields) override { FIELDS(configs); }
};

struct StashVirodaStatus : Component {
    int currentOfferId = 0;
    BigNumber amountOfResources;
    std::shared_ptr<SimpleTimer> deathTimer;
    OrderedMap<int, CompletedOffer> completedOffers;

    void Save(SaveStream& s) override;
};

// The cities have one stash, and an event may have its own. Only the one of the place where the player is fills, and is
// found as a service.
class StashVirodaController : public EntityController, public IEventPart {
public:
    static StashVirodaController* Current() { return ServicesRegistry::Get<StashVirodaController>(); }

    const StashVirodaConfig* CurrentOffer() const { return currentOffer.Get(); }
    BigNumber AmountOfResources() const { return status->amountOfResources; }
    const std::shared_ptr<SimpleTimer>& DeathTimer() const { return status->deathTimer; }  // none before it is full
    bool IsFull() const { return currentOffer && AmountOfResources() >= currentOffer->maxThresholdForPurchase; }
    bool CanBuyCurrentOffer() const {
        return currentOffer && AmountOfResources() >= currentOffer->minThresholdForPurchase;
    }
    // Whether there is enough in it to be worth a look.
    bool NeedShowButton() const {
        return currentOffer && AmountOfResources() >= currentOffer->minThresholdForShowButton;
    }

    // Tells that one of these values has changed.
    Stream<Unit> OnChanged() const { return changed.Stream(); }
    // Tells that the stash was bought. Then it can still be looked at.
    Stream<Unit> OnFinishBuy() const { return finishBuy.Stream(); }

    bool TryStartOffer(StashVirodaConfig& offer, bool force = false);
    // Ends the stash, whose goods were given.
    void BuyCurrentOffer();
    bool OfferIsComplete(const StashVirodaConfig& offer, bool isPurchase) const;
    DateTime GetCompletedOfferFinishTime(const StashVirodaConfig& offer) const;
    // Forgets everything, as the event begins anew.
    void Purge();

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;
    void BeforeLoad(Lifetime& whileLoaded) override;
    void Load() override;
    void Unload() override { loaded.Renew(); }
    void OnEventFinished() override { Purge(); }

private:
    bool SufficientLimit(const StashVirodaConfig& offer) const;
    bool OfferDontHaveCooldown(const StashVirodaConfig& offer) const;
    void SetCurrentOffer(StashVirodaConfig* offer);
    void Fill();
    void Add(BigNumber amount);
    void StartDeathTimer();
    void OnDeath(DateTime finishTime);
    void Complete(DateTime finishTime, bool isPurchased);

    const StashVirodaSettings* settings = nullptr;
    StashVirodaStatus* status = nullptr;
    Handle<StashVirodaConfig> currentOffer;
    Subject<Unit> changed, finishBuy;
    Lifetime loaded, filling, dying;
};

void RegisterStash(Types& types);

}  // namespace dawn

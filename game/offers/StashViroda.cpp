/*
 * Runs a piggy bank from its start to its sale or its end. A trigger starts an offer, claimed
 * quests or spent currency add to it, and reaching the maximum starts the death timer. A purchase
 * or the end of that timer records the offer in completedOffers and empties the stash. The saved
 * part lives in the status component, while three lifetimes hold the running subscriptions: loaded
 * for triggers, filling for what fills the stash, dying for its end. SetEntity has to come before
 * Initialize, which reads the settings and the status.
 */
#include "game/offers/StashViroda.h"

#include "engine/base/Types.h"
#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/purchases/InAppStore.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"
#include "game/modes/EventsMode.h"
#include "game/modules/Center.h"
#include "game/quests/Quest.h"

namespace dawn {

static DateTime Now() { return TimeSystem::Get().DateTimeNow(); }

Gain StashVirodaPurchaseConfig::Brings() const {
    const auto* stash = StashVirodaController::Current();
    const StashVirodaConfig* offer = stash ? stash->CurrentOffer() : nullptr;
    // Another offer's product brings nothing, even while the current stash is full.
    const bool isThere = offer && offer->purchaseConfig == this && stash->CanBuyCurrentOffer();
    return isThere ? Gain() : Gain::Nothing("{gain.over}");
}

bool StashVirodaPurchaseConfig::InnerTryApplyPurchase() {
    // Once this has passed, the controller and its current offer are known to exist, so they are
    // used below without a check.
    if (Brings().IsNothing()) return false;
    auto* stash = StashVirodaController::Current();
    const StashVirodaConfig* offer = stash->CurrentOffer();
    ICurrencyData* store = Data(offer->resourcesType);
    if (!store) return false;
    CurrencyAddContext context("buying_piggy_stash", {{"inapp_name", ProductId()}, {"config_name", offer->Name()}});
    context.SetCurrency(offer->resourcesType);
    // The amount has to be read before BuyCurrentOffer, which sets it back to 0.
    store->Add(stash->AmountOfResources(), context);
    stash->BuyCurrentOffer();
    return true;
}

void StashVirodaConfig::Describe(Fields& fields) {
    FIELD(purchaseConfig, Required());
    FIELDS(actionToGenerateResource, currency, resourcesType, amountOfResourcesForAction, asMuchAsWeSpent,
           minThresholdForPurchase, maxThresholdForPurchase, limitMode, finishWithEvent, durationTimeInHours,
           cooldownTimeInHours, triggers, minThresholdForShowButton, contributeDescription, letsOpenDescription,
           letsSaveDescription, infoDescription1);
}

void StashVirodaStatus::Save(SaveStream& s) {
    s(currentOfferId);
    s.Object(amountOfResources);
    s.ObjectIfExists(deathTimer);
    s(completedOffers);
}

// ---- coming and going ----

void StashVirodaController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<StashVirodaSettings>();
    status = &e.GetOrAddComponent<StashVirodaStatus>();
}

Task<bool> StashVirodaController::Initialize(CancellationToken) {
    for (const auto& config : settings ? settings->configs : std::vector<Handle<StashVirodaConfig>>()) {
        if (config && config->Id() == status->currentOfferId) currentOffer = config;
    }
    if (currentOffer) Fill();
    if (const auto timer = status->deathTimer) {
        // A timer that has already run out passes on its own finish time, so the cooldown counts
        // from then and not from this start of the game. One that still runs needs its callback
        // again.
        if (timer->IsExpired()) OnDeath(timer->FinishTime());
        else timer->Restart(dying, [this](ITimer& ended) { OnDeath(ended.FinishTime()); });
    }
    for (auto& [id, completed] : status->completedOffers) LimitPast(completed.finishTime);
    return Task<bool>::From(true);
}

void StashVirodaController::BeforeLoad(Lifetime& whileLoaded) { ServicesRegistry::Register(whileLoaded, *this); }

void StashVirodaController::Load() {
    loaded.Renew();
    // Add ignores a full stash and so would never start the timer. An example is 250 saved under a
    // maximum of 300 that has since become 200.
    if (currentOffer && IsFull() && !status->deathTimer) StartDeathTimer();  // it held more once
    for (const auto& config : settings ? settings->configs : std::vector<Handle<StashVirodaConfig>>()) {
        // This only spares useless subscriptions. TryStartOffer checks the limit again, as an
        // offer may be bought after loading.
        if (!config || !SufficientLimit(*config)) continue;
        config->triggers.Trigger().Subscribe(loaded, [this, config] { TryStartOffer(*config); });
    }
}

// ---- which offer ----

bool StashVirodaController::OfferIsComplete(const StashVirodaConfig& offer, bool isPurchase) const {
    const auto* completed = status->completedOffers.Find(offer.Id());
    return completed && completed->isPurchased == isPurchase;
}
DateTime StashVirodaController::GetCompletedOfferFinishTime(const StashVirodaConfig& offer) const {
    const auto* completed = status->completedOffers.Find(offer.Id());
    return completed ? completed->finishTime : DateTime();
}

// An offer that was bought never comes again.
bool StashVirodaController::SufficientLimit(const StashVirodaConfig& offer) const {
    if (!status->completedOffers.Contains(offer.Id())) return true;
    // An offer that ran out unsold may return if it is Repeated, but not if it is OneTime.
    return offer.limitMode == LimitMode::Repeated && OfferIsComplete(offer, false);
}

bool StashVirodaController::OfferDontHaveCooldown(const StashVirodaConfig& offer) const {
    DateTime latest;
    // The end of any offer counts, not just of this one. If another ended 20 hours ago and this
    // one has a cooldown of 24, it waits 4 hours more.
    for (const auto& [id, completed] : status->completedOffers) latest = std::max(latest, completed.finishTime);
    return (Now() - latest).TotalHours() > offer.cooldownTimeInHours;
}

bool StashVirodaController::TryStartOffer(StashVirodaConfig& offer, bool force) {
    // With force, a running offer is replaced and its contents are lost.
    if (!force && (currentOffer || !SufficientLimit(offer) || !OfferDontHaveCooldown(offer))) return false;
    SetCurrentOffer(&offer);
    Fill();
    changed.Emit();
    return true;
}

void StashVirodaController::SetCurrentOffer(StashVirodaConfig* offer) {
    currentOffer = offer;
    status->currentOfferId = offer ? offer->Id() : 0;
    status->amountOfResources = 0;
    filling.Renew();
    // Drops the timer's callback and also a repeated OnDeath that still waits for a purchase.
    dying.Renew();
    if (const auto timer = std::exchange(status->deathTimer, nullptr)) timer->Cancel();
}

// ---- filling it ----

void StashVirodaController::Fill() {
    filling.Renew();
    const BigNumber amount = currentOffer->amountOfResourcesForAction;
    if (currentOffer->actionToGenerateResource == ActionsForPiggyBank::QuestCompleting) {
        Message::Receive<QuestClaimedMessage>().Subscribe(filling, [this, amount] {
            // Quests of a completed city come again with each visit.
            if (!ICenter::Current() || !ICenter::Current()->IsCompleted()) Add(amount);
        });
        return;
    }
    Message::Receive<CurrencySpendMessage>().Subscribe(filling, [this, amount](const CurrencySpendMessage& spent) {
        if (spent.context.CurrencyId() != AnalyticsName(currentOffer->currency)) return;
        // A negative amount counts as 0, so the stash never shrinks here.
        Add(currentOffer->asMuchAsWeSpent ? BigNumber(std::max(spent.context.Amount(), 0)) : amount);
    });
}

void StashVirodaController::Add(BigNumber amount) {
    if (Current() != this || !currentOffer || IsFull()) return;
    // Capped at the maximum: 290 plus 25 gives 300 if that is the limit. Later calls return early,
    // so the timer is started once.
    status->amountOfResources = std::min(status->amountOfResources + amount, currentOffer->maxThresholdForPurchase);
    if (IsFull()) StartDeathTimer();
    changed.Emit();
}

void StashVirodaController::StartDeathTimer() {
    const auto* event = EventsMode::Get() ? EventsMode::Get()->CurrentEvent() : nullptr;
    const bool endsWithEvent = event && currentOffer->finishWithEvent;
    // Without a current event the duration in hours is used, even if finishWithEvent is set.
    const TimeSpan life = endsWithEvent ? event->TimeLeft() : TimeSpan::FromHours(currentOffer->durationTimeInHours);
    status->deathTimer =
        TimeSystem::Get().AddTimer(dying, life, [this](ITimer& ended) { OnDeath(ended.FinishTime()); });
}

// ---- its end ----

// Who is paying for it at that moment still gets it.
void StashVirodaController::OnDeath(DateTime finishTime) {
    if (!currentOffer) return;
    const auto* store = InAppStore::Get();
    if (!store || !store->IsPurchaseOpen(currentOffer->purchaseConfig->ProductId())) return Complete(finishTime, false);
    // Looks again a little later with the same finishTime, so the wait doesn't move the start of
    // the cooldown. If the purchase succeeds meanwhile, renewing dying ends this.
    After(1, TimeKind::Unscaled).Subscribe(dying, [this, finishTime] { OnDeath(finishTime); });
}

void StashVirodaController::BuyCurrentOffer() {
    if (!currentOffer) return;
    // Has to come before Complete, which clears the offer and its amount.
    finishBuy.Emit();
    Complete(Now(), true);
}

void StashVirodaController::Complete(DateTime finishTime, bool isPurchased) {
    // Recorded first, because the offer's id is gone once the current offer is cleared.
    status->completedOffers.Set(currentOffer->Id(), {finishTime, isPurchased});
    SetCurrentOffer(nullptr);
    changed.Emit();
}

void StashVirodaController::Purge() {
    SetCurrentOffer(nullptr);
    // This also ends the cooldown and lifts the limits, as both are worked out from these entries.
    status->completedOffers.Clear();
    changed.Emit();
}

void RegisterStash(Types& types) {
    types.Add<StashVirodaPurchaseConfig>();
    types.Add<StashVirodaConfig>();
    types.Add<StashVirodaSettings>(40002);
    types.Add<StashVirodaStatus>(40001);
    types.Add<StashVirodaController>(40000);
}

}  // namespace dawn

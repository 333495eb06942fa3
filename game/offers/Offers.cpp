/*
 * Runs offers from their trigger to their purchase or expiry, and keeps their progress in the
 * save. The controller makes an instance for each config and ties it to a saved status, then Load
 * resumes it and listens for its triggers and purchases. An instance that begins or ends reports
 * to the controller, which keeps the store and carousel lists and asks for the popup. A purchase
 * comes back as a message with the config's name. Timers must be set before an offer is reported
 * as started, for the carousel sorts by the time left.
 */
#include "game/offers/Offers.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/system/Device.h"
#include "engine/system/Hash.h"
#include "framework/core/MessageService.h"
#include "framework/purchases/InAppStore.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/Unasked.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/Screens.h"
#include "game/account/GameInstanceController.h"
#include "game/analytics/ShellEvents.h"
#include "game/city/CityScreenIds.h"
#include "game/offers/OfferScreenIds.h"
#include "game/purchases/GamePurchases.h"
#include "game/resources/ResourceScreenIds.h"

namespace dawn {

// ---- what is offered ----

bool OfferConfig::HasPlacement(PlacementMode mode) const {
    // All bits of the mode must be there: Both (3) has Store (1), but Store alone doesn't have
    // Both.
    return (static_cast<int>(placementMode) & static_cast<int>(mode)) == static_cast<int>(mode);
}
// A reward with amount 0 doesn't count as having the card.
bool OfferConfig::HasCard(CardID card) const {
    return std::ranges::any_of(rewards, [card](const RewardInfo& reward) {
        return reward.IsCard() && reward.card == card && reward.amount > 0;
    });
}

bool OfferConfig::InnerTryApplyPurchase() {
    GrantPurchased(rewards, CurrencyAddContext::OfferPurchase(ProductId(), "popup"));
    return true;
}
// The instance with this name hears it and counts the purchase; the config itself keeps no state.
void OfferConfig::OnAfterPurchased() { Message::Publish(LimitedOfferPurchasedMessage{Name()}); }

void OfferConfig::Describe(Fields& fields) {
    InAppPurchaseConfig::Describe(fields);
    FIELDS(priority, title, description, label, fakeProfit, skin, heroSkin, picture, poster, carouselIcon, labelType,
           rewards, placementMode, showEveryTime, cooldownForShow, triggers);
}

void LimitedOfferConfig::Describe(Fields& fields) {
    OfferConfig::Describe(fields);
    FIELDS(limitMode);
    // With a limit of 0 a repeated offer would begin sold out and never be seen.
    FIELD(limit, AtLeast(1));
    FIELDS(hideAfterExpiration);
    // DurationInHours uses the completion without asking whether there is one.
    FIELD(completion, Required());
    fields.Expect(segmentationPrice > 0, "a segmentationPrice, for nothing is sold without a price");
    fields.Expect(!title.IsEmpty(), "a title");
}

// ---- what is saved ----

namespace {

// What the first offers were called, by the numbers that old saves have for them.
const char* OldId(int type) {
    // The place in the table is the old number, so the order must stay: 3 is "vresk_madman_offer".
    static constexpr const char* ids[] = {
        "vresk_starter_offer",   "vresk_nitro_offer",     "vresk_fatty_offer",         "vresk_madman_offer",
        "vresk_gunner_offer",    "vresk_disco_offer",     "vresk_dungeonmaster_offer", "vresk_prosthesis_offer",
        "vresk_center2_offer",   "vresk_center3_0_offer", "vresk_center3_1_offer",     "vresk_center3_2_offer",
        "vresk_center3_3_offer", "vresk_center4_0_offer", "vresk_center4_1_offer",
    };
    return type >= 0 && type < static_cast<int>(std::size(ids)) ? ids[type] : "";
}

template <class Status>
Status& FindOrAdd(std::vector<std::shared_ptr<Status>>& all, const std::string& id) {
    // Saves hold only the hash of the name, so an offer whose name changes starts with a new
    // status.
    const int hash = NameHash(id);
    for (const auto& status : all) {
        if (status->ID == hash) return *status;
    }
    // The instances keep references to a status. They outlast the growth of the list because it
    // holds pointers, not the statuses themselves.
    all.push_back(std::make_shared<Status>());
    all.back()->ID = hash;
    return *all.back();
}

template <class Status>
void SaveList(SaveStream& s, std::vector<std::shared_ptr<Status>>& all) {
    s.List(all, [&s](std::shared_ptr<Status>& status) {
        if (!status) status = std::make_shared<Status>();
        status->Save(s);
    });
}

}  // namespace

void LimitedOfferStatus::Save(SaveStream& s) {
    s.ObjectIfExists(timer);
    // The order of the fields is the format of the save.
    s(ID, started, finished, showed);
    // Older saves end here. Their ID is a number from the table above, which is turned into the
    // hash that FindOrAdd looks for, and whatever had finished counts as purchased.
    if (s.Since(500)) return s(finishTime, purchased);
    ID = NameHash(OldId(ID));
    purchased = finished;
}

LimitedOfferStatus& LimitedOffersStatus::GetLimitedOfferStatus(const std::string& id) {
    return FindOrAdd(limitedOfferStatuses, id);
}
void LimitedOffersStatus::Save(SaveStream& s) { SaveList(s, limitedOfferStatuses); }

RepeatedOfferStatus& RepeatedOffersStatus::GetRepeatedOfferStatus(const std::string& id) {
    return FindOrAdd(repeatedOfferStatuses, id);
}
void RepeatedOffersStatus::Save(SaveStream& s) { SaveList(s, repeatedOfferStatuses); }

// ---- any offer ----

// Where the player bought it, by what is open.
static std::string GetOfferInappedSource() {
    const UiManager& ui = UiManager::Get();
    if (ui.IsShowing(Screens::Store)) return "store";
    if (ui.IsShowing(Screens::OfferCarousel)) return "carousel";
    // The debug confirmation lies over the others and isn't counted: with it, the game view and
    // the offer popup, 3 - 1 = 2 are open, which is still "entry_show".
    const size_t open = ui.ActiveElements().size() - (ui.IsShowing(Screens::DebugConfirmation) ? 1 : 0);
    const bool isFirst = open == 2 && ui.IsShowing(Screens::GameView) && ui.IsShowing(Screens::InAppOfferPopup);
    return isFirst ? "entry_show" : "banner";
}

void IOfferInstance::Load(DateTime now) {
    // Ends the subscriptions of an earlier Load, or a purchase would be counted twice.
    loaded.Renew();
    // An offer that is over for good listens to nothing any more.
    if (!Resume(now)) return;
    Message::Receive<LimitedOfferPurchasedMessage>().Subscribe(
        loaded, [this](const LimitedOfferPurchasedMessage& purchased) {
            // Every loaded offer hears of every purchase.
            if (purchased.ID != ID()) return;
            // The time left and the open screens are read before OnPurchased, which may cancel the
            // timer and take the offer off the lists.
            const int minutes = Timer() ? static_cast<int>(Timer()->TimeLeft().TotalMinutes()) : 0;
            Message::Publish(OfferInappedAnalyticsMessage(ID(), GetOfferInappedSource(), minutes));
            OnPurchased();
        });
    if (config.triggers.HasTrigger()) {
        config.triggers.Trigger().Subscribe(loaded, [this] { TryStart(TimeSystem::Get().DateTimeNow()); });
    }
}

static void TellProgress(const IOfferInstance& offer, const char* context) {
    Message::Publish(AnalyticsEvent("special_offer_progress", {{"id", offer.ID()}, {"context", context}}));
}

// Names the offer that the player has seen last. Until it begins anew, it doesn't come unasked twice in a row.
static constexpr const char* LAST_OFFER = "LastOffer";
static bool WasSeenLast(const IOfferInstance& offer) {
    return Device::Get().settings.Get(LAST_OFFER, "") == offer.ID();
}

// True only if the offer begins now; showing a running one again gives false.
bool IOfferInstance::TryStart(DateTime now) {
    const bool starts = CanStart();
    if (starts) {
        // This must come before Start, which leads to ShowPopup, and that passes over the offer
        // seen last.
        if (WasSeenLast(*this)) Device::Get().settings.Set(LAST_OFFER, "");
        Start(now);
        lastShowTime = now;
        // A running offer has two waits to pass: the common one in seconds, which counts showings
        // of all offers, and its own in minutes. With 10 minutes and a showing at 12:00, a trigger
        // at 12:08 does nothing and one at 12:11 shows it again.
        Message::Publish(OfferTriggeredAnalyticsMessage(ID()));
    } else if (IsRunning() && config.showEveryTime && controller.CanShowAgain(now) &&
               lastShowTime + TimeSpan::FromMinutes(config.cooldownForShow) < now) {
        lastShowTime = now;
        controller.ShowOffer(shared_from_this());
    }
    return starts;
}

// ---- once ----

Stream<Unit> LimitedOfferInstance::OnFinished() const {
    return status.finished.Stream().First([](bool isFinished) { return isFinished; }).AsUnit();
}

bool LimitedOfferInstance::Resume(DateTime) {
    // It may have been given while the player was in a battle, or given back to him.
    const auto& account = GameInstanceController::Get()->GetEntity().GetOrAddComponent<InAppsStatusComponent>();
    // Goes first, so that an offer already bought is closed here and its timer isn't started
    // again.
    if (!status.purchased && account.IsPurchased(ID())) Finish(false);
    LimitDue(status.finishTime, Duration());
    if (status.finished) return false;
    // Cleared, it can be started by its trigger again.
    if (!status.timer) status.started = false;  // it would never end
    if (status.started) {
        const auto timer = status.timer;
        timer->Restart(loaded, [this] { Finish(true); });
        // The time may have run out in the meantime, so that Restart already ends the offer. It
        // must not enter the lists after that.
        if (!status.finished) controller.OnOfferStarted(shared_from_this());
    }
    return true;
}

void LimitedOfferInstance::Start(DateTime) {
    // The timer comes before OnOfferStarted, which asks it for the time left.
    status.timer = TimeSystem::Get().AddTimer(loaded, Duration(), [this] { Finish(true); });
    status.started = true;
    controller.OnOfferStarted(shared_from_this());
}

void LimitedOfferInstance::OnPurchased() { Finish(false); }

void LimitedOfferInstance::Finish(bool expired) {
    if (status.timer) {
        // Taken from the timer before it is cancelled, so a purchase leaves the planned end here
        // and not the moment of buying.
        status.finishTime = status.timer->FinishTime();
        status.timer->Cancel();
    }
    if (!expired) status.purchased = true;
    else TellProgress(*this, "expired");
    // Set after purchased and finishTime, so that whoever follows OnFinished finds both in place.
    status.finished = true;
    controller.OnOfferFinished(shared_from_this());
}

namespace {

class SimpleLimitedOfferInstance : public LimitedOfferInstance {
public:
    SimpleLimitedOfferInstance(InAppsController& controller, LimitedOfferConfig& config, LimitedOfferStatus& status)
        : LimitedOfferInstance(controller, config, status), config(config) {}
    // Counted from the moment of the call: for a calendar rule it gets shorter as the date comes
    // nearer.
    TimeSpan Duration() const override { return TimeSpan::FromHours(config.DurationInHours()); }

private:
    const LimitedOfferConfig& config;
};

// ---- again and again ----

class RepeatedOfferInstance : public IOfferInstance {
public:
    RepeatedOfferInstance(InAppsController& controller, LimitedOfferConfig& config, RepeatedOfferStatus& status)
        : IOfferInstance(controller, config), config(config), status(status) {}

    int LimitLeft() const override { return status.limitLeft; }
    std::shared_ptr<SimpleTimer> Timer() const override { return timer; }
    DateTime FinishTime() const override { return status.periodFinish; }
    Stream<Unit> OnFinished() const override { return finished.Stream(); }
    bool EverShowed() const override { return status.showed; }
    bool EverFinished() const override { return status.purchased > 0 || status.expired > 0; }
    bool EverPurchased() const override { return status.purchased > 0; }
    // Stricter than IsRunning: in its last minute the offer no longer counts as active, though it
    // stays in the lists until the timer ends.
    bool IsActive() const override { return IsRunning() && timer && timer->TimeLeft().TotalMinutes() >= 1; }
    void OnShownFirstTime() override { status.showed = true; }
    void Unload() override {
        StopTimer();
        IOfferInstance::Unload();
    }

protected:
    // A sold-out offer waits for its next period, and nobody sees it.
    bool IsRunning() const override { return status.triggered && status.limitLeft > 0; }
    // A sold-out offer is still triggered, so its triggers can't begin it before the period ends.
    bool CanStart() const override { return !status.triggered; }

    bool Resume(DateTime now) override {
        LimitDue(status.periodFinish, config.completion->NextFinish(now, now) - now);
        // However many periods went by while the game was closed, this makes one step past all of
        // them, and they aren't counted as expired.
        if (status.triggered && now >= status.periodFinish) NextPeriod(now);
        // Also when sold out, for this timer is what brings the next period.
        if (status.triggered) StartTimer();
        if (IsRunning()) controller.OnOfferStarted(shared_from_this());
        // Never over for good: it must go on listening for its triggers and purchases.
        return true;
    }

    void Start(DateTime now) override {
        status.triggered = true;
        // StartTimer reads periodFinish, and OnOfferStarted needs the timer, so this order must
        // stay.
        status.periodFinish = now + Period();
        status.limitLeft = config.limit;
        StartTimer();
        controller.OnOfferStarted(shared_from_this());
    }

    void OnPurchased() override {
        ++status.purchased;
        status.limitLeft = std::max(status.limitLeft - 1, 0);
        // With a limit of 2 the first purchase leaves the offer in its places and the second takes
        // it away. The period and its timer go on, and OnExpired brings the offer back unless it
        // hides after expiration.
        if (status.limitLeft < 1) Finish();
    }

private:
    TimeSpan Period() const { return TimeSpan::FromHours(config.DurationInHours()); }
    void Finish() {
        finished.Emit();
        controller.OnOfferFinished(shared_from_this());
    }
    void NextPeriod(DateTime now) {
        // Hidden, it is as before its first start and waits for a trigger; else a new period with
        // a full limit follows directly.
        if (config.hideAfterExpiration) {
            status.triggered = false;
            status.periodFinish = {};
            status.limitLeft = 0;
        } else {
            status.limitLeft = config.limit;
            status.periodFinish = config.completion->NextFinish(status.periodFinish, now);
        }
    }
    void StartTimer() {
        timer = TimeSystem::Get().AddTimer(loaded, status.periodFinish, [this] { OnExpired(); });
    }
    void OnExpired() {
        // Kept from before NextPeriod, to compare with after. Running and then hidden: it
        // finishes. Sold out and then renewed: it starts again. Running before and after: it just
        // stays in the lists, with no new popup.
        const bool wasRunning = IsRunning();
        ++status.expired;
        TellProgress(*this, "expired");
        // Goes on from the planned end, so a late timer doesn't shift the periods. For day 1 of
        // the month, an end on March 1 at 0:00 is asked from 1:00, and 743 hours lead to April 1
        // at 0:00.
        NextPeriod(status.periodFinish);
        if (status.triggered) StartTimer();
        if (wasRunning && !IsRunning()) Finish();
        if (!wasRunning && IsRunning()) controller.OnOfferStarted(shared_from_this());
    }
    void StopTimer() {
        if (timer) timer->Cancel();
    }

    const LimitedOfferConfig& config;
    RepeatedOfferStatus& status;
    std::shared_ptr<SimpleTimer> timer;  // of the present period
    Subject<Unit> finished;
};

}  // namespace

// ---- all of them ----

void LimitedOffersSettings::Describe(Fields& fields) { FIELDS(commonCooldown, limitedOffers); }

void InAppsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<LimitedOffersSettings>();
    carousel = e.GetStaticComponent<CarouselOffersSettings>();
    // Instances refer to statuses inside these two components, so both must be there before Load.
    oneTimeStatus = &e.GetOrAddComponent<LimitedOffersStatus>();
    repeatedStatus = &e.GetOrAddComponent<RepeatedOffersStatus>();
}

// The limit mode decides both the class and the list in which the status is saved.
InAppsController::Offer InAppsController::CreateOfferInstance(LimitedOfferConfig& config) {
    if (config.limitMode == LimitMode::Repeated) {
        return std::make_shared<RepeatedOfferInstance>(*this, config,
                                                       repeatedStatus->GetRepeatedOfferStatus(config.Name()));
    }
    return std::make_shared<SimpleLimitedOfferInstance>(*this, config,
                                                        oneTimeStatus->GetLimitedOfferStatus(config.Name()));
}

void InAppsController::Load() {
    storeOffers.Clear();
    carouselOffers.Clear();
    // Offers that came through AddOffer before are already in allOffers and are loaded along with
    // these. A mode without settings has only those.
    for (const auto& config : settings ? settings->limitedOffers : std::vector<Handle<LimitedOfferConfig>>()) {
        if (config) allOffers.push_back(CreateOfferInstance(*config));
    }
    const DateTime now = TimeSystem::Get().DateTimeNow();
    for (const Offer& offer : std::vector(allOffers)) offer->Load(now);
    // Set after the offers have resumed: until then ShowPopup takes none of them for an answer to
    // a shortage, as the player has just come in and asked for nothing.
    isLoaded = true;
    loaded.Renew();
    UiManager::Get().OnAfterHide().Subscribe(loaded, [this](const Handle<UIElementBase>& hidden) {
        if (hidden && hidden->Type() == Screens::WelcomeBack) ShowBestOffer();
    });
}

void InAppsController::Unload() {
    storeOffers.Clear();
    carouselOffers.Clear();
    loaded.Renew();
    // Emptied first, then unloaded. Offers from AddOffer go too and must be added again; the next
    // Load makes the configured ones anew from their saved statuses.
    for (const Offer& offer : std::exchange(allOffers, {})) offer->Unload();
    isLoaded = false;
}

void InAppsController::AddOffer(Offer offer) {
    allOffers.push_back(offer);
    // Before Load it is only kept, and Load starts it with the rest.
    if (isLoaded) offer->Load(TimeSystem::Get().DateTimeNow());
}

InAppsController::Offer InAppsController::GetOffer(const std::string& id) const {
    const auto found = std::ranges::find(allOffers, id, &IOfferInstance::ID);
    return found == allOffers.end() ? nullptr : *found;
}

InAppsController::Offer InAppsController::GetActiveOfferWithCard(CardID card) const {
    // Only the store's list counts, so an offer placed on the carousel alone isn't found. With
    // several, the one that began first wins.
    for (const Offer& offer : storeOffers) {
        if (offer->Config().HasCard(card)) return offer;
    }
    return nullptr;
}

InAppsController::Offer InAppsController::GetBestOffer() const {
    Offer best;
    for (const auto* list : {&storeOffers, &carouselOffers}) {
        for (const Offer& offer : *list) {
            // Among equals the later one wins, and the carousel comes after the store: of
            // priorities 5, 7 and 7 it is the last 7.
            if (!best || offer->Priority() >= best->Priority()) best = offer;
        }
    }
    return best;
}

void InAppsController::ShowBestOffer() const {
    if (const Offer best = GetBestOffer()) ShowPopup(best);
}

// Only the popup is held back: an ignored offer still runs and stands in its places.
bool InAppOffersInvoker::CanShowPopup(const IOfferInstance& offer) {
    const auto* invoker = Assets::Get().FindUnique<InAppOffersInvoker>();
    const auto isIt = [&offer](const auto& config) { return config && config->Name() == offer.ID(); };
    if (invoker && std::ranges::any_of(invoker->offersToIgnore, isIt)) return false;
    return ServicesRegistry::Get<IGameInstance>()->SessionState() != SessionState::Loading;
}

void InAppsController::ShowPopup(const Offer& offer) const {
    if (!InAppOffersInvoker::CanShowPopup(*offer) || offer->Config().Brings().IsNothing()) return;
    // The first showing is only noted, so the next request opens the popup.
    if (!offer->ShowWhenTriggered() && !offer->EverShowed()) return offer->OnShownFirstTime();
    UiCommand command{
        .persistent = true,
        .priority = offer->EverShowed() ? ReminderPriorities::Offer : UiPriorities::Offer,
        .condition = [] { return InAppStore::Get() && InAppStore::Get()->IsActivated() && IsPlayerFree(); },
        .callback =
            [offer](UIElementBase* popup) {
                // Without a popup nothing is noted, and the offer still counts as not shown.
                if (!popup) return;
                // Asked before OnShownFirstTime, which makes EverShowed true.
                if (!offer->EverShowed()) TellProgress(*offer, "first_shown");
                offer->OnShownFirstTime();
                Device::Get().settings.Set(LAST_OFFER, offer->ID());
            },
        .cancel = CancellationToken(offer->running),
    };
    // An answer to a shortage opens even if this offer was the last one seen. Any other is dropped
    // in that case, or else goes through ShowUnasked.
    const bool isAnswer = isLoaded && offer->Config().triggers.IsShortage();
    if (isAnswer) return UiManager::Get().ShowUiElement(Screens::InAppOfferPopup, offer, std::move(command));
    if (WasSeenLast(*offer)) return;
    ShowUnasked(Screens::InAppOfferPopup, offer, std::move(command));
}

void InAppsController::OnOfferStarted(const Offer& offer) {
    // Before ShowOffer, whose command takes its cancellation from this lifetime.
    offer->running.Renew();
    if (offer->Config().HasPlacement(PlacementMode::Store)) storeOffers.Add(offer);
    if (offer->Config().HasPlacement(PlacementMode::Carousel)) {
        const auto& all = carouselOffers.Items();
        const TimeSpan left = offer->Timer()->TimeLeft();
        // Goes before the first one with more time left, so equals keep their order: 5 hours among
        // 2, 5 and 9 lands at index 2. If none has more, it goes to the end.
        const auto later =
            std::ranges::find_if(all, [left](const Offer& other) { return other->Timer()->TimeLeft() > left; });
        carouselOffers.Insert(static_cast<int>(later - all.begin()), offer);
    }
    ShowOffer(offer);
}

void InAppsController::OnOfferFinished(const Offer& offer) {
    // Cancels a popup that is still waiting, which would otherwise offer something that is over.
    offer->running.End();
    storeOffers.Remove(offer);
    carouselOffers.Remove(offer);
}

void InAppsController::ShowOffer(const Offer& offer) {
    ShowPopup(offer);
    // Counts from the request, even if the popup waits or doesn't come.
    lastOfferShowTime = TimeSystem::Get().DateTimeNow();
}

bool InAppsController::CanShowAgain(DateTime now) const {
    return lastOfferShowTime + TimeSpan::FromSeconds(settings ? settings->commonCooldown : 120) < now;
}

}  // namespace dawn

/*
 * Keeps the store of an event: what is sold, how much of it is left, and when free chips can be
 * had again. Prices and limits come from the settings, while the counts and both timers live in
 * the saved status. A purchase claims the reward and then lowers the count, which IsAvailable and
 * IsAdsRequired read. OnEventStarted fills the limits, a daily timer refills those for chips, and
 * OnEventFinished clears the counts. After loading, OnStatusApplied has to tie the saved timers to
 * their callbacks again.
 */
#include "game/events/EventStore.h"

#include "game/events/BaseEventController.h"
#include "game/events/EventMessages.h"
#include "game/events/EventOffers.h"

namespace dawn {

void StoreCurrencyConfig::Describe(Fields& fields) {
    FIELDS(type, picture, icon, title, reward);
    FIELD(cost, AtLeast(0));
    FIELDS(isLimited);
    FIELD(limit, AtLeast(0));
    FIELD(id, Required());
}

void EventStoreSettings::Describe(Fields& fields) {
    FIELD(freeChipsCooldown, AtLeast(1));
    FIELDS(configs, x2Offer, offers);
}

void EventStoreStatus::Save(SaveStream& s) {
    s.List(infos, [&s](std::shared_ptr<StoreCurrencyInfo>& info) {
        if (!info) info = std::make_shared<StoreCurrencyInfo>();
        s(*info);
    });
    // The timer goes through a local pointer and is written back, so that one read from the stream
    // ends up in the status.
    std::shared_ptr<SimpleTimer> chips = freeChipsTimer;
    s.ObjectIfExists(chips, resetTimer);
    freeChipsTimer = chips;
    s(hasEventOffer);
}

void EventStoreController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<EventStoreSettings>();
    status = &e.GetOrAddComponent<EventStoreStatus>();
    offersStatus = &e.GetOrAddComponent<LimitedOffersStatus>();
}

// ---- what can be had ----

const StoreCurrencyConfig* EventStoreController::GetConfig(EventOfferType type) const {
    const auto found = std::ranges::find(settings->configs, type, &StoreCurrencyConfig::type);
    return found == settings->configs.end() ? nullptr : &*found;
}

std::vector<EventOfferType> EventStoreController::Sold() const {
    std::vector<EventOfferType> sold;
    for (EventOfferType type : ValuesOf<EventOfferType>()) {
        // AdsChips is no offer of its own: its limit is weighed under FreeChips in IsAvailable and
        // IsAdsRequired.
        if (type != EventOfferType::AdsChips && GetConfig(type)) sold.push_back(type);
    }
    return sold;
}

// Adds a missing entry to the status, though it is const. The reference stays good while the list
// grows, since the entries are held by pointer, but not after OnEventFinished clears them.
StoreCurrencyInfo& EventStoreController::GetInfo(EventOfferType type) const {
    const auto found = std::ranges::find(status->infos, type, [](const auto& info) { return info->type; });
    if (found != status->infos.end()) return **found;
    status->infos.push_back(std::make_shared<StoreCurrencyInfo>());
    status->infos.back()->type = type;
    return *status->infos.back();
}

bool EventStoreController::IsAvailable(EventOfferType type) const {
    const StoreCurrencyConfig* config = GetConfig(type);
    if (!config) return false;
    if (!config->isLimited) return true;
    if (type == EventOfferType::FreeChips) {
        // More left for ads than for free means that an ad can give chips, even during the
        // cooldown. From 3 and 3, a free take leaves 2 and 3, so this holds; once an ad is counted
        // too, 2 and 2 must wait for the timer.
        if (GetInfo(type).limit < GetInfo(EventOfferType::AdsChips).limit) return true;
        if (FreeChipsTimer().Get()) return false;
    }
    return GetInfo(type).limit > 0;
}

// With 2 free and 3 by ads, an ad is needed only while the cooldown runs; with 0 free and 1 by
// ads, it is needed at any time.
bool EventStoreController::IsAdsRequired(EventOfferType type) const {
    if (type != EventOfferType::FreeChips) return false;
    const int free = GetInfo(type).limit;
    return (FreeChipsTimer().Get() || free == 0) && free < GetInfo(EventOfferType::AdsChips).limit;
}

Gain EventStoreController::Brings(EventOfferType type) const {
    if (!GetEntity().MainController<BaseEventController>()->IsActive()) return Gain::Nothing("{gain.over}");
    if (!IsAvailable(type)) return Gain::Nothing("{event.soldOut}");
    return {};
}

void EventStoreController::OnPurchased(EventOfferType type, SceneObject* sender) {
    const StoreCurrencyConfig* config = GetConfig(type);
    if (!config) return;
    const auto reward = config->reward.CreateReward();
    reward->Claim();
    reward->OnAfterClaimed(sender);
    CountDown(type);
    Message::Publish(Event1StoreRewardTakenMessage(config->id));
}

void EventStoreController::CountDown(EventOfferType type) {
    // Comes before the check of the limit, so that chips without a limit start the cooldown too.
    StartFreeChipCooldown(type);
    const StoreCurrencyConfig* config = GetConfig(type);
    if (!config || !config->isLimited) return;
    Property<int>& left = GetInfo(type).limit;
    left = std::max(left - 1, 0);
}

void EventStoreController::StartFreeChipCooldown(EventOfferType type) {
    // A cooldown that is running keeps its end and is not begun again.
    if (type != EventOfferType::FreeChips || FreeChipsTimer().Get()) return;
    coolingDown.Renew();
    status->freeChipsTimer = TimeSystem::Get().AddTimer(coolingDown, settings->freeChipsCooldown,
                                                        [this] { status->freeChipsTimer = nullptr; });
}

// ---- its days ----

void EventStoreController::BeforeLoad(Lifetime& whileLoaded) {
    ServicesRegistry::Register<IEventStoreController>(whileLoaded, *this);
    ServicesRegistry::Register(whileLoaded, *this);
}

// The offers of the mode are loaded after its event.
void EventStoreController::Load() {
    auto* offers = EventsMode::Get()->GetEntity().GetExistingController<InAppsController>();
    const auto* event = GetEntity().MainController<BaseEventController>();
    // Skips empty handles, and does nothing where the mode has no InAppsController. The status of
    // an offer is found by the name of its config.
    const auto add = [&](OfferConfig* config) {
        if (config && offers)
            offers->AddOffer(std::make_shared<EventOfferInstance>(
                *offers, *config, offersStatus->GetLimitedOfferStatus(config->Name()), *event));
    };
    add(settings->x2Offer.Get());
    for (const auto& offer : settings->offers) add(offer.Get());
}

void EventStoreController::OnEventStarted() {
    for (const StoreCurrencyConfig& config : settings->configs) {
        if (config.isLimited) GetInfo(config.type).limit = config.limit;
    }
    StartResetLimitsTimer(false);
}

void EventStoreController::StartResetLimitsTimer(bool wasJustReset) {
    resetting.Renew();
    // Cleared before the return below, so that an event without a timer keeps no old reset in its
    // status.
    status->resetTimer = nullptr;
    const auto* event = GetEntity().MainController<BaseEventController>();
    if (!event || !event->Timer()) return;
    const int64_t day = TimeSpan::FromDays(1).Ticks();
    // Resets fall whole days before the event's end: with 2 days and 5 hours left the first comes
    // in 5 hours, the next a day later. If one fires 0.3 seconds early, those 0.3 seconds would be
    // the next delay, hence the extra day.
    int64_t delay = event->TimeLeft().Ticks() % day;
    // It fires a moment late or early, and not twice for that.
    if (wasJustReset && delay < TimeSpan::FromSeconds(1).Ticks()) delay += day;
    status->resetTimer = TimeSystem::Get().AddTimer(resetting, TimeSystem::Get().DateTimeNow() + TimeSpan(delay),
                                                    [this] { ResetLimits(); });
}

// Refills the chips alone; other limited goods keep what is left of them until the event is over.
void EventStoreController::ResetLimits() {
    for (EventOfferType type : {EventOfferType::FreeChips, EventOfferType::AdsChips}) {
        if (const StoreCurrencyConfig* config = GetConfig(type)) GetInfo(type).limit = config->limit;
    }
    StartResetLimitsTimer(true);
}

// A cooldown that ran out in the meantime is dropped. A missed reset is made up for once, however
// many days have passed, and ResetLimits then sets the next one itself.
void EventStoreController::OnStatusApplied() {
    if (const auto timer = status->freeChipsTimer.Get()) {
        coolingDown.Renew();
        timer->Restart(coolingDown, [this] { status->freeChipsTimer = nullptr; });
        if (timer->IsExpired()) status->freeChipsTimer = nullptr;
    }
    if (const auto timer = status->resetTimer) {
        resetting.Renew();
        if (timer->IsExpired()) ResetLimits();
        else timer->Restart(resetting, [this] { ResetLimits(); });
    } else if (GetEntity().MainController<BaseEventController>()->Status() == EventStatus::Active) {
        StartResetLimitsTimer(false);  // of an event whose time begins with the player's first visit
    }
}

void EventStoreController::OnEventFinished() {
    // Renewed first, so that the pending reset does not refill limits after the event.
    resetting.Renew();
    status->resetTimer = nullptr;
    status->hasEventOffer = false;
    status->infos.clear();
    offersStatus->limitedOfferStatuses.clear();
}

}  // namespace dawn

/*
 * Runs a timed search for a list of cards in a city and pays out a chest after the fight. Load
 * notes whether this is the first visit, and Activate, which must follow it, starts or resumes the
 * timer and subscribes to the truck, the cards and the screens. Look derives the flags for the
 * interface from the cards, while the saved status holds the timer, the discovered cards and the
 * reward still owed. Whether the timer exists decides, together with the cards, which chest Reward
 * gives.
 */
#include "game/events/FtueEvent.h"

#include <algorithm>

#include "framework/entities/EntityRx.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/UiManager.h"
#include "game/city/LeavingCity.h"
#include "game/events/EventScreenIds.h"
#include "game/truck/TravelTruck.h"

namespace dawn {

static const ICard* CardOf(CardID id) {
    const auto* cards = ServicesRegistry::Get<ICardCollectionForRewards>();
    return cards ? cards->GetCard(id) : nullptr;
}
// A card that isn't known, or a missing collection, counts as locked.
static bool IsUnlocked(CardID id) { return CardOf(id) && CardOf(id)->IsUnlocked(); }

void CenterFtueEventSettings::Describe(Fields& fields) {
    FIELD(durationInMinutes, AtLeast(1));
    FIELDS(requiredCards);
    FIELD(rewardConfig, Required());
    FIELD(timeoutRewardConfig, Required());
    FIELDS(gemsForLockedShard);
}

// The timer goes through a local pointer, since the stream fills a plain shared_ptr and the
// property takes the result. Saves before 3400 have no isRewardOwed, which then keeps its value.
void CenterFtueEventStatus::Save(SaveStream& s) {
    std::shared_ptr<SimpleTimer> running = timer;
    s.ObjectIfExists(running);
    timer = running;
    s(completed, discoveredCards);
    if (s.Since(3400)) s(isRewardOwed);
}

void CenterFtueEventController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<CenterFtueEventSettings>();
    status = &e.GetOrAddComponent<CenterFtueEventStatus>();
    isVisible.Follow(
        UntilDisabled(e), [this] { return isAllowed && !status->completed; }, isAllowed, status->completed);
}

Task<> CenterFtueEventController::Load(bool isFirst) {
    isFirstLoad = isFirst;
    return Task<>::From();
}

void CenterFtueEventController::Activate() {
    active.Renew();
    truckWatch.Renew();
    if (isFirstLoad) {
        // No timer is made on later loads: there, a missing one means that the time is over.
        status->timer = TimeSystem::Get().AddTimer(active, TimeSpan::FromMinutes(settings->durationInMinutes),
                                                   [this] { OnTimer(); });
    } else if (const auto timer = status->timer.Get()) {
        // The time may have run out while the player was away. A timer that still runs gets its
        // callback again, bound to the new lifetime.
        if (timer->IsExpired()) OnTimer();
        else timer->Restart(active, [this] { OnTimer(); });
    }
    const auto* truck = CenterTravelTruckController::Current();
    if (status->timer.Get() && truck) {
        // The time also ends when the truck is one level short of its highest: with MaxLevel 5, at
        // level 4. The separate lifetime lets OnTimer drop this watch without losing the
        // subscriptions in `active`.
        truck->Level().Subscribe(truckWatch, [this, truck](int level) {
            if (level >= truck->MaxLevel() - 1) OnTimer();
        });
    }
    for (CardID id : settings->requiredCards) {
        if (const ICard* card = CardOf(id)) card->StarLevel().Changes().Subscribe(active, [this] { Look(); });
    }
    // The flags aren't saved, so they are worked out here once and not just when a star level
    // changes.
    Look();
    UiManager::Get().OnAfterHide().Subscribe(active, [this](const Handle<UIElementBase>& element) {
        if (element && element->Type() == Screens::FTUEEventScreen) MarkCardsAsDiscovered();
    });
    // Pays for a fight that was won but whose chest was not claimed before the game ended.
    Message::Receive<CenterOpenedMessage>().Subscribe(active, [this] {
        if (status->isRewardOwed) ClaimReward();
    });
    Message::Receive<LeavingCityMessage>().Subscribe(active, [this](const LeavingCityMessage& message) {
        if (isVisible) message.ends.push_back(LocalizableText{"{search.staysBehind}"}.Localize());
    });
}

// The cancelled timer stays in the status, so that Activate can restart it; OnTimer, by contrast,
// removes it for good.
void CenterFtueEventController::Deactivate() {
    if (const auto timer = status->timer.Get(); timer && timer->IsActive()) timer->Cancel();
    truckWatch.Renew();
    active.Renew();
}

void CenterFtueEventController::OnTimer() {
    if (const auto timer = status->timer.Get()) timer->Cancel();
    status->timer = nullptr;
    truckWatch.Renew();
}

void CenterFtueEventController::Look() {
    // With no required cards this is true, and nothing is new.
    allCardsUnlocked = std::ranges::all_of(settings->requiredCards, IsUnlocked);
    isAnythingNew = std::ranges::any_of(settings->requiredCards, [this](CardID id) { return IsNewCard(id); });
}

bool CenterFtueEventController::IsNewCard(CardID id) const {
    return IsUnlocked(id) && std::ranges::find(status->discoveredCards, id) == status->discoveredCards.end();
}

void CenterFtueEventController::MarkCardsAsDiscovered() {
    // IsNewCard sees what was just added, so a card listed twice is still stored once.
    for (CardID id : settings->requiredCards) {
        if (IsNewCard(id)) status->discoveredCards.push_back(id);
    }
    isAnythingNew = false;
}

const ChestConfig& CenterFtueEventController::Reward() const {
    return allCardsUnlocked || status->timer.Get() ? *settings->rewardConfig : *settings->timeoutRewardConfig;
}

void CenterFtueEventController::OnFightWon() {
    // Set before the save is asked for, so that the save can hold the debt.
    status->isRewardOwed = true;
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
}

// The debt is cleared even if the event is already completed, and `completed` is set before the
// chest opens, so a second call gives no second chest.
void CenterFtueEventController::ClaimReward() {
    status->isRewardOwed = false;
    if (status->completed) return;
    status->completed = true;
    const ChestConfig& chest = Reward();
    auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    const auto result = chests.Open(chest, ChestSource::ftue_event, [this](ChestOpeningResult& rolled) {
        // Cards that the player hasn't unlocked are exchanged for gems, counted per entry: three
        // of them at 10 gems each add 30. This happens on the rolled result, before it is reported
        // and shown.
        const auto removed = static_cast<int>(std::erase_if(rolled.cards, [](CardID id) { return !IsUnlocked(id); }));
        if (removed > 0) rolled.currencies.Add(Currency::Gems, removed * settings->gemsForLockedShard);
    });
    Message::Publish(
        ChestObtainingAnalyticMessage(result, ChestObtainingContext::FtueEvent, chests.AnalyticsName(chest)));
    ChestResults::Get().Show(result);
}

}  // namespace dawn

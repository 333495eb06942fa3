/*
 * Takes the autopilot back and forth between the home city and the cities of events. Each Perform
 * is one tick: at home it collects rewards or, after a while, sets out, and in an event's city it
 * tries one purchase or game, until its ticks run out or the event is no longer active.
 * OutingState keeps the count and decides when to move, while VisitEventsState supplies what is
 * done on either side.
 */
#include "game/events/EventAutopilot.h"

#include "framework/ui/UiManager.h"
#include "game/events/BaseEventController.h"
#include "game/events/ChipGames.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/events/Storehouse.h"

namespace dawn {

namespace {

const TimeSpan BetweenVisits = TimeSpan::FromHours(3);

bool Pay(const SingleCurrencyInstance& price) { return price.TrySpend(CurrencySpendContext::Ignore()); }

}  // namespace

bool LearnSkill() {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    return skills && std::ranges::any_of(skills->Skills(), [](const auto& skill) { return skill->TryLearn(); });
}

AutopilotActionResult OutingState::Perform() {
    if (!ICenter::Current()) return AutopilotActionResult::Fail();
    BaseEventController* event = BaseEventController::Current();
    // Any change between home and an event restarts the count, whoever caused it, so both limits
    // measure a single stay.
    if (isThere != (event != nullptr)) isThere = event != nullptr, ticks = 0;
    ++ticks;
    // Rewards go first. With ticksAtHome at 45 the first try to leave comes on tick 46, and later
    // ticks try again until GoThere succeeds.
    if (!event) return {TakeRewards() || (ticks > ticksAtHome && GoThere())};
    if (!IsMine(*event)) return AutopilotActionResult::Fail();
    if (ticks <= ticksThere && event->Status() == EventStatus::Active) return {PlayThere(*event)};
    Game::LoadGameMode(*VirodaMode::Get());
    return AutopilotActionResult::Success();
}

// The run has a player of its own.
bool VisitEventsState::IsMine(const BaseEventController& event) const { return event.ID() != EventID::Roguelite; }

bool VisitEventsState::TakeRewards() {
    for (BaseEventController* event : BaseEventController::All()) {
        if (!IsMine(*event) || !event->IsVisible() || event->ClaimAndComplete().empty()) continue;
        UiManager::Get().HideUiElement(event->EventScreen());
        return true;
    }
    return false;
}

bool VisitEventsState::GoThere() {
    for (BaseEventController* event : BaseEventController::All()) {
        if (!IsMine(*event) || !event->IsVisible() || !event->IsActive() || event->IsLocked() ||
            TimeSystem::Get().DateTimeNow() - lastVisit < BetweenVisits)
            continue;
        // One time serves all events, so after a visit to one the others wait three hours too.
        lastVisit = TimeSystem::Get().DateTimeNow();
        EventsMode::Get()->LoadEvent(event->Index());
        return true;
    }
    return false;
}

bool VisitEventsState::PlayThere(BaseEventController& event) {
    if (auto* storehouse = StorehouseModuleController::Current()) {
        for (const auto& gate : storehouse->Gates()) {
            // At tick 25 the bound is 25 / 10 = 2, so a gate at level 3 is passed over while one
            // at level 2 may be upgraded. Level 0 is exempt, so a gate can be opened from the
            // first tick.
            if (gate->Level() >= 1 && gate->Level() > TicksHere() / 10) continue;
            if (!Pay(gate->Cost())) continue;
            gate->Upgrade();
            return true;
        }
        if (storehouse->Trucks() < storehouse->MaxTrucks() && Pay(storehouse->TruckCost())) {
            storehouse->BuyTruck();
            return true;
        }
    }
    if (LearnSkill()) return true;
    if (auto* store = ServicesRegistry::Get<EventStoreController>();
        store && !store->IsAdsRequired(EventOfferType::FreeChips) && store->IsAvailable(EventOfferType::FreeChips)) {
        store->OnPurchased(EventOfferType::FreeChips);
        return true;
    }
    auto* game = ServicesRegistry::Get<ChipGameController>();
    if (!game || !SingleCurrencyInstance(game->Currency(), game->ChipCost()).TrySpend(EventGambling(event.ID())))
        return false;
    if (auto* cards = ServicesRegistry::Get<EventBlackjackController>()) cards->Play();
    else if (auto* cylinder = ServicesRegistry::Get<EventRouletteController>()) cylinder->Play();
    game->PayAll();
    return true;
}

}  // namespace dawn

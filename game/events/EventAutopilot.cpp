#include "game/events/EventAutopilot.h"

#include "framework/ui/UiManager.h"
#include "game/events/BaseEventController.h"
#include "game/events/ChipGames.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/events/Storehouse.h"

namespace dawn {

namespace {

constexpr int TicksAtHome = 60, TicksOfOneVisit = 75;  // first he looks after his own city
const TimeSpan BetweenVisits = TimeSpan::FromHours(3);

bool Pay(const SingleCurrencyInstance& price) { return price.TrySpend(CurrencySpendContext::Ignore()); }

}  // namespace

AutopilotActionResult VisitEventsState::Perform() {
    if (!ICenter::Current()) return AutopilotActionResult::Fail();
    if (BaseEventController::Current()) return {PlayThere()};
    return {++ticksAtHome > TicksAtHome && GoThere()};
}

bool VisitEventsState::GoThere() {
    for (BaseEventController* event : BaseEventController::All()) {
        if (event->ID() == EventID::Roguelite || !event->IsVisible()) continue;  // the run has a player of its own
        if (!event->ClaimAndComplete().empty()) {
            UiManager::Get().HideUiElement(event->EventScreen());
            return true;
        }
        if (!event->IsActive() || event->IsLocked() || TimeSystem::Get().DateTimeNow() - lastVisit < BetweenVisits) continue;
        lastVisit = TimeSystem::Get().DateTimeNow();
        ticksThere = 0;
        EventsMode::Get()->LoadEvent(event->Index());
        return true;
    }
    return false;
}

bool VisitEventsState::PlayThere() {
    if (BaseEventController::Current()->ID() == EventID::Roguelite) return false;
    if (++ticksThere > TicksOfOneVisit || BaseEventController::Current()->Status() != EventStatus::Active) {
        Game::LoadGameMode(*VirodaMode::Get());
        return true;
    }
    if (auto* storehouse = StorehouseModuleController::Current()) {
        for (const auto& gate : storehouse->Gates()) {
            if (gate->Level() >= 1 && gate->Level() > ticksThere / 10) continue;
            if (!Pay(gate->Cost())) continue;
            gate->Upgrade();
            return true;
        }
        if (storehouse->Trucks() < storehouse->MaxTrucks() && Pay(storehouse->TruckCost())) {
            storehouse->BuyTruck();
            return true;
        }
    }
    if (const auto* skills = ServicesRegistry::Get<IEventSkillController>()) {
        for (const auto& skill : skills->Skills()) {
            if (skill->IsMaxLevel() || !Pay(skill->LevelUpCost())) continue;
            skill->LevelUpAndTell(1);
            return true;
        }
    }
    if (auto* store = ServicesRegistry::Get<EventStoreController>(); store && !store->IsAdsRequired(EventOfferType::FreeChips) && store->IsAvailable(EventOfferType::FreeChips)) {
        store->OnPurchased(EventOfferType::FreeChips);
        return true;
    }
    const auto* game = ServicesRegistry::Get<IChipMechanic>();
    if (!game || !SingleCurrencyInstance(game->Currency(), game->ChipCost()).TrySpend(CurrencySpendContext::EventGambling(BaseEventController::Current()->ID()))) return false;
    if (auto* cards = ServicesRegistry::Get<EventBlackjackController>()) cards->Play();
    else if (auto* cylinder = ServicesRegistry::Get<EventRouletteController>()) cylinder->Play();
    return true;
}

}  // namespace dawn

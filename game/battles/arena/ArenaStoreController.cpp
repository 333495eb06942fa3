/*
 * Runs a store with limited exchanges per period. Initialize starts the period timer and follows
 * the tickets; both lead to Refresh, which works out the badge and tells listeners. TryExchange
 * pays, counts and rewards, then refreshes too.
 */
#include "game/battles/arena/ArenaStoreController.h"

#include <algorithm>

#include "framework/core/MessageService.h"
#include "game/modes/AdventureMode.h"

namespace dawn {

void ExchangeEntry::Describe(Fields& fields) {
    FIELDS(currency);
    FIELD(amountRequired, AtLeast(0));
    FIELD(limit, AtLeast(0));
    FIELDS(rarity, reward, analyticsName);
}

void ArenaStoreSettings::Describe(Fields& fields) { FIELDS(startDate, repeatInterval, exchangeEntries); }

ArenaStoreController* ArenaStoreController::Get() {
    const AdventureMode* arena = AdventureMode::Get();
    return arena ? arena->GetEntity().GetExistingController<ArenaStoreController>() : nullptr;
}

void ArenaStoreController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // Stands in when the entity has no settings, so `settings` is never null after SetEntity and
    // the store is simply empty.
    static const ArenaStoreSettings nothing;
    const auto* found = e.GetStaticComponent<ArenaStoreSettings>();
    settings = found ? found : &nothing;
    status = &e.GetOrAddComponent<ArenaStoreStatus>();
}

Task<bool> ArenaStoreController::Initialize(CancellationToken) {
    period.emplace(settings->repeatInterval, status->updateTimer, settings->startDate.ToDateTime());
    // Subscribed before Load, so that a period end reported while loading is not missed.
    period->OnTimerFinished().Subscribe(active, [this] {
        std::ranges::fill(status->exchangeData, 0);
        Refresh();
    });
    period->Load(active);
    if (const ICurrencyData* tickets = Data(Currency::ArenaTickets)) {
        tickets->Amount().Changes().Subscribe(active, [this] { Refresh(); });
    }
    Refresh();
    return Task<bool>::From(true);
}

// Grows the saved counts on demand: with two saved, asking for index 4 makes five, the new ones
// zero. Counts belong to positions, so reordering the entries would mix them up. The reference
// holds until the next growth.
int& ArenaStoreController::Exchanged(int index) const {
    auto& all = status->exchangeData;
    if (static_cast<size_t>(index) >= all.size()) all.resize(static_cast<size_t>(index) + 1);
    return all[static_cast<size_t>(index)];
}

int ArenaStoreController::ExchangesLeft(int index) const {
    // If a limit drops from 5 to 3 after four exchanges, this gives 0 and not -1.
    return std::max(0, ExchangeEntries().at(static_cast<size_t>(index)).limit - Exchanged(index));
}

// The badge goes by tickets, whatever an entry costs.
void ArenaStoreController::Refresh() {
    const ICurrencyData* tickets = Data(Currency::ArenaTickets);
    bool canExchange = false;
    for (int i = 0; i < static_cast<int>(ExchangeEntries().size()); ++i) {
        canExchange |= ExchangesLeft(i) > 0 && tickets &&
                       tickets->CanSpend(ExchangeEntries()[static_cast<size_t>(i)].amountRequired);
    }
    canExchangeSomething = canExchange;
    changes.Emit();
}

bool ArenaStoreController::TryExchange(int index) {
    const ExchangeEntry& entry = ExchangeEntries().at(static_cast<size_t>(index));
    const ICurrencyData* store = Data(entry.currency);
    if (ExchangesLeft(index) == 0 || !store) return false;
    // Read before paying, since the message reports what the player had before the exchange.
    const int balance = store->Amount()->AsInt();
    if (!SingleCurrencyInstance(entry.currency, entry.amountRequired)
             .TrySpend(CurrencySpendContext("arena_shop", entry.currency))) {
        return false;
    }
    ++Exchanged(index);
    const auto reward = entry.reward.CreateReward();
    reward->Claim(CurrencyAddContext("arena_shop"));
    reward->OnAfterClaimed();
    Message::Publish(ArenaStoreExchangeMessage(entry.analyticsName, balance, entry.amountRequired));
    // Paying with tickets may already have refreshed, but before the exchange was counted, so it
    // is needed again here.
    Refresh();
    return true;
}

}  // namespace dawn

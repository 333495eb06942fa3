#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/RepeatableTimer.h"
#include "game/rewards/RewardInfo.h"

namespace dawn {

#define EXCHANGE_RARITIES(X) X(Cheap, 0) X(Common, 1) X(Rare, 2) X(Epic, 3)
NAMED_ENUM(ExchangeRarity, int32_t, EXCHANGE_RARITIES)

struct ExchangeEntry {
    Currency currency = Currency::ArenaTickets;
    int amountRequired = 1, limit = 1;  // `limit`: so often in each period
    ExchangeRarity rarity = ExchangeRarity::Cheap;
    RewardInfo reward;
    std::string analyticsName;
    void Describe(Fields& fields);
};
struct ArenaStoreSettings : SettingsComponent {
    Date startDate;  // periods are counted from here
    RepeatableTimer::Settings repeatInterval;
    std::vector<ExchangeEntry> exchangeEntries;
    void Describe(Fields& fields) override;
};
struct ArenaStoreStatus : Component {
    RepeatableTimer::Status updateTimer;
    std::vector<int> exchangeData;  // exchanges in this period, by entry
    void Save(SaveStream& s) override { s(updateTimer, exchangeData); }
};

// Takes what the arena brings for what only it has. All limits begin anew together.
class ArenaStoreController : public EntityController {
public:
    static ArenaStoreController* Get();

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override { active.End(); }

    const std::vector<ExchangeEntry>& ExchangeEntries() const { return settings->exchangeEntries; }
    // Runs until the present period of the store ends.
    const std::shared_ptr<SimpleTimer>& Timer() const { return status->updateTimer.timer; }
    int ExchangesLeft(int index) const;
    // Whether the player's tickets would do for something that is left.
    const Property<bool>& CanExchangeSomething() const { return canExchangeSomething; }
    // Tells of each exchange, and when a period begins.
    Stream<Unit> Changes() const { return changes.Stream(); }
    // False, taking nothing, for what is gone or cannot be paid.
    bool TryExchange(int index);

private:
    int& Exchanged(int index) const;
    void Refresh();

    const ArenaStoreSettings* settings = nullptr;
    ArenaStoreStatus* status = nullptr;
    std::optional<RepeatableTimer> period;
    Property<bool> canExchangeSomething{false};
    Subject<Unit> changes;
    Lifetime active;
};

struct ArenaStoreExchangeMessage : AnalyticsEvent {
    ArenaStoreExchangeMessage(const std::string& name, int resourceAmount, int price)
        : AnalyticsEvent("arena_store", {{"name", name}, {"arena_resource_current", resourceAmount}}), price(price) {}
    const int price;
};

}  // namespace dawn

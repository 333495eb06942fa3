#pragma once

#include "framework/entities/EntityController.h"
#include "game/modules/Center.h"
#include "game/resources/CurrencyProviders.h"

namespace dawn {

struct OfflineStatus : Component {
    bool everLoaded = false;
    float owed = 0;                          // seconds that count, and that nobody was paid for yet
    float untold = 0;                        // how long those absences were in all, in seconds
    OrderedMap<Currency, BigNumber> earned;  // what they bring, which later moods of the city don't change
    void Save(SaveStream& s) override;
};

// Measures how long a place was left alone. Cities, battles and quests each have one.
class BaseOfflineController : public EntityController {
public:
    void SetEntity(Entity& e) override;

    // Seconds: since the player was last seen here, and what counts of them. What is still owed for earlier absences
    // belongs to both.
    float AwayTime() const { return static_cast<float>(awayInterval.TotalSeconds()); }
    float OfflineTime() const;
    virtual float OfflineLimit() const = 0;
    // What counts of the last absence alone, for what is paid at once and never owed.
    float LastOfflineTime() const { return OfflineTime() - owedBefore; }
    // How long the player has been away at this moment, for a place that is not loaded.
    float AwayTimeNow() const { return static_cast<float>(CalculateAwayInterval().TotalSeconds()); }

    // The time since the last visit; zero for whoever never was here.
    TimeSpan SinceLastSeen() const;
    void UpdateLastSeen();

protected:
    TimeSpan CalculateAwayInterval() const;
    // Once the interval is known: saves remember what counts, until it is paid.
    void Owe();
    void Pay();
    // The absence before this visit, until it is paid. Nothing after that.
    TimeSpan OpenAbsence() const { return status->untold > 0 ? awayInterval : TimeSpan(); }

    DateTimeComponent* lastSeen = nullptr;
    OfflineStatus* status = nullptr;
    TimeSpan awayInterval;

private:
    float owedBefore = 0, untoldBefore = 0;
    float limitBefore = 0;  // by which earlier absences were counted
};

struct CenterOfflineSettings : SettingsComponent {
    bool adjustCenterTime = true;
    float minAwayInterval = 2;                           // minutes; after more, the player is told
    float incomeFactor = 0.1f, realIncomeFactor = 0.4f;  // the first counts when the player is told of his absence
    float offlineLimit = 2;                              // hours
    float fakeAgentEscapeFactor = 0, fakeAgentDeathFactor = 0;
    float agentStatPercentRange = 0.2f;
    float waterOfflineFactor = 1;
    void Describe(Fields& fields) override;
};

// Sells what the city makes, also while nobody is there: a service where there is one.
class ICityMarket {
public:
    virtual ~ICityMarket() = default;
    // Takes what it sells out of the rates, and adds what comes in.
    virtual void Sell(OrderedMap<Currency, BigNumber>& perSecond, float factor) const = 0;
};

// What a city earned while the player was away.
class CenterOfflineController : public BaseOfflineController, public ICenterPart {
public:
    void SetEntity(Entity& e) override;

    float OfflineLimit() const override { return OfflineLimitHours() * 3600; }
    float OfflineLimitHours() const;
    bool IsAwayForTooLong() const { return awayInterval.TotalMinutes() > settings->minAwayInterval; }

    // The next opening tells the player, if he was away for long enough.
    void SetShowInfo() { showInfo = true; }
    bool TakeShowInfo() { return IsAwayForTooLong() && std::exchange(showInfo, false); }
    // Whether there is something to collect, or was.
    bool Calculated() const { return calculated; }
    void Recalculate();
    const OrderedMap<Currency, BigNumber>& OfflineIncome() const { return offlineIncome; }
    void Collect();
    // What absences have earned until the player takes it, also while the city is not loaded.
    BigNumber Untaken(Currency currency) const { return status->earned.GetOr(currency, BigNumber::Zero); }

    // These two numbers are only told to the player; nobody has really gone.
    int FakeEscapedAgents() const { return fakeEscapedAgents; }
    int FakeDiedAgents() const { return fakeDiedAgents; }

    Task<> Load(bool isFirstLoad) override;
    void Unload(bool isCompleted) override;
    void OnUnloaded();

private:
    void CacheIncome(float factor);

    const CenterOfflineSettings* settings = nullptr;
    OrderedMap<Currency, BigNumber> incomePerSecond, earnedBefore, offlineIncome;
    int fakeEscapedAgents = 0, fakeDiedAgents = 0;
    bool calculated = false, showInfo = false;
    Lifetime loaded;
};

// Longer offline times that the player has bought.
class IOfflineTerm {
public:
    virtual ~IOfflineTerm() = default;
    // Hours, for an absence that has lasted so long: what ran when he left counts for all of it.
    virtual float OfflineTerm(TimeSpan absence) const = 0;
};

}  // namespace dawn

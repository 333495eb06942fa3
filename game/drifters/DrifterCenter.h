#pragma once

#include "engine/reactive/Collections.h"
#include "framework/time/IntradayTime.h"
#include "game/drifters/Drifters.h"
#include "game/drifters/Sack.h"
#include "game/modules/Center.h"

namespace dawn {

struct DrifterCenterEntry {
    DrifterId id = DrifterId::None;
    int weight = 1;  // how often he comes, compared with the others
    void Describe(Fields& fields);
};

// What drifters give for a currency, and what they ask for it.
struct ExchangeRatesEntry {
    BigNumber buy = 1, sell = 5;
    void Describe(Fields& fields);
};

// Who comes to a city, and when.
struct DrifterCenterSettings : SettingsComponent {
    std::vector<DrifterCenterEntry> entries;
    int spawnInterval = 15, stayTime = 60;  // seconds
    // At night others may come, or the same ones at another pace.
    TimeRangeInfo nightRange{{23, 0}, {5, 0}};
    std::optional<int> nightSpawnInterval, nightStayTime;
    std::vector<DrifterCenterEntry> nightEntries;
    OrderedMap<Currency, ExchangeRatesEntry> exchangeRates;
    std::vector<float> moduleLevelFactors;  // what a resource is worth where its hall has that level
    // No drifter comes before the player has been through this.
    std::optional<AuxiliaryTutorialType> activationTutorial;
    void Describe(Fields& fields) override;
};

// Lets drifters come, in its own way: see DrifterCenterMechanic::SetMode.
class IDrifterCenterMechanicMode {
public:
    virtual ~IDrifterCenterMechanicMode() = default;
    virtual void Activate(bool isFirstLoad) = 0;
    virtual void Deactivate() = 0;
    // All drifters who may come.
    virtual std::vector<Handle<DrifterController>> Drifters() const = 0;
};

// Lets drifters come by lot, one every few seconds; at night, others or at another pace.
class RegularDrifterCenterMechanicMode : public IDrifterCenterMechanicMode {
public:
    RegularDrifterCenterMechanicMode(const Entity& center, const DrifterCenterSettings& settings)
        : center(center), settings(settings) {}
    void Activate(bool isFirstLoad) override;
    void Deactivate() override;
    std::vector<Handle<DrifterController>> Drifters() const override;

private:
    struct Shift {
        int interval = 0, stayTime = 0;
        std::vector<Handle<DrifterController>> drifters;
        std::shared_ptr<Sack> sack;
    };
    static Shift MakeShift(const std::vector<DrifterCenterEntry>& entries, int interval, int stayTime);
    const Shift& CurrentShift() const;
    void ScheduleNextDrifterAppearance();
    void SendNextDrifter();

    const Entity& center;
    const DrifterCenterSettings& settings;
    Shift dayShift, nightShift;
    Lifetime active, waiting;
};

// Lets drifters come to the city, a few at a time, and knows what things are worth to them.
class DrifterCenterMechanic : public EntityController, public ICenterPart {
public:
    static constexpr int MaxDrifters = 3;
    // Gives the one of the loaded city, if drifters come there.
    static DrifterCenterMechanic* Current() { return ServicesRegistry::Get<DrifterCenterMechanic>(); }

    const ObservableList<Handle<DrifterController>>& PresentDrifters() const { return presentDrifters; }
    // What the player wanted last and could not pay.
    std::optional<Currency> MostRequiredResource() const { return mostRequiredResource; }
    void ResetMostRequiredResource() { mostRequiredResource.reset(); }
    bool CanSpawnDrifter() const { return presentDrifters.Count() < MaxDrifters; }
    // Lets scenarios call a drifter. One who is there already stays.
    bool TrySpawnDrifter(DrifterId id);
    void OnDrifterStatus(DrifterController& drifter, DrifterCenterStatus status);
    // From now on they come in that way, until the city is left. Those who are here stay as long as they wanted to.
    void SetMode(std::shared_ptr<IDrifterCenterMechanicMode> next);

    // What drifters would ask for that reward, if the player can pay it; and what they would give for that price.
    std::optional<SingleCurrencyInstance> GetRelativePrice(Currency desiredPrice, const IReward& reward) const;
    std::optional<RewardInfo> GetRelativeReward(Currency desiredReward, const SingleCurrencyInstance& price) const;

    void SetEntity(Entity& e) override;
    Task<> Load(bool isFirst) override;
    void Activate() override;
    void Deactivate() override;

private:
    void OnMostRequired(const ICurrencyInstance& price);
    float ModuleRate(Currency currency) const;

    const DrifterCenterSettings* settings = nullptr;
    ObservableList<Handle<DrifterController>> presentDrifters;
    std::optional<Currency> mostRequiredResource;
    std::shared_ptr<IDrifterCenterMechanicMode> mode;
    bool isFirstLoad = false;
    Lifetime active;
};

}  // namespace dawn

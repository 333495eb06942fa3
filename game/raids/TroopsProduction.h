#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/TimeSystem.h"
#include "game/raids/Troops.h"

namespace dawn {

#define TROOPS_PRODUCTION_STATES(X) X(Available, 0) X(InProgress, 1) X(TroopsReady, 2)
NAMED_ENUM(TroopsProductionState, int32_t, TROOPS_PRODUCTION_STATES)

struct TroopsProductionSettings : SettingsComponent {
    TroopsType troops = TroopsType::Moto;
    void Describe(Fields& fields) override { FIELDS(troops); }
};

struct TroopsProductionStatus : Component {
    Property<int> level{1};
    int troopsInProduction = 0, troopsReady = 0;
    int troopsSelectedCache = 0;  // how many the player wants to train next
    DateTime productionFinish;    // only in old saves
    std::shared_ptr<SimpleTimer> timer;
    void Save(SaveStream& s) override;
};

// One city trains each kind of troops, and does so while the player is elsewhere. They are trained in batches, which
// wait until he takes them. What he pays for the level makes all of that kind stronger, wherever they are.
class TroopsProduction : public EntityController {
public:
    const Property<TroopsProductionState>& State() const { return state; }
    dawn::TroopsType TroopsType() const { return settings->troops; }
    const Property<int>& Level() const { return status->level; }
    const RaidTroopsConfig& Config() const;
    bool IsMaxLevel() const { return status->level >= Config().MaxLevel(); }
    const RaidTroopsLevelSettings& CurrentLevelStats() const { return Config().GetSettings(status->level - 1); }
    // The power of so many troops at the present level.
    int RawPower(int amount) const { return amount * CurrentLevelStats().power; }

    // ---- training ----

    int TroopsSelected() const { return status->troopsSelectedCache; }
    // Chooses how many to train next. A size that can't be trained changes nothing.
    void SetTroopsSelected(int amount);
    int TroopsInProduction() const { return status->troopsInProduction; }
    int TroopsReady() const { return status->troopsReady; }
    const std::shared_ptr<SimpleTimer>& FinishTimer() const { return status->timer; }

    SingleCurrencyInstance ProductionCost() const;
    TimeSpan TrainTime() const { return TimeSpan::FromMinutes(Config().trainTimeInMinutes * TroopsSelected()); }
    bool TryStartProduction();
    int SpeedUpCost() const;  // in gems
    bool TrySpeedUp();
    // Takes the seconds off the time of the training, when somebody has helped.
    void FastForwardSeconds(int seconds);
    // Takes the troops that are ready. They fly from the sender.
    bool TryClaim(SceneObject* sender = nullptr);

    CurrencyInstance UpgradeCost() const { return CurrentLevelStats().upgradeCost.Cost(); }
    bool TryUpgrade();

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;

private:
    void SetAvailable();
    void SetInProgress(DateTime finishTime);
    void SetReady();
    void StopTimer();

    Property<TroopsProductionState> state{TroopsProductionState::Available};
    const TroopsProductionSettings* settings = nullptr;
    TroopsProductionStatus* status = nullptr;
};

struct TroopsProductionActionMessage : IEverywhereAnalyticsMessage {
#define TROOPS_ACTIONS(X) X(Hired, 0) X(SpeedUp, 1) X(Received, 2)
    enum class ActionType : int32_t { TROOPS_ACTIONS(DAWN_ENUM_VALUE) };

    TroopsProductionActionMessage(TroopsType troops, ActionType type, int amount, int time, int price)
        : troops(troops), type(type), amount(amount), time(time), price(price) {}
    std::string Id() const override { return "raid_troops_hire"; }
    void FillInParameters(EventParameters& parameters) const override;

    const TroopsType troops;
    const ActionType type;
    const int amount, time, price;  // time in minutes
};

struct TroopsUpgradeMessage : IEverywhereAnalyticsMessage {
    TroopsUpgradeMessage(TroopsType troops, int level) : troops(troops), level(level) {}
    std::string Id() const override { return "raid_troops_upgrade"; }
    void FillInParameters(EventParameters& parameters) const override;
    const TroopsType troops;
    const int level;
};

}  // namespace dawn

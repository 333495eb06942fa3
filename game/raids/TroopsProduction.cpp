/*
 * Runs the training of one kind of troops as a cycle: a chosen size is paid for, a timer runs, the
 * batch becomes ready and is claimed, and the next can start. The numbers and the timer live in
 * the saved status, while the state is kept in memory and worked out again from them by
 * Initialize. SetEntity has to come first, because the other methods read the settings and the
 * status that it fetches. The Try methods return false when the state or the funds don't allow the
 * step.
 */
#include "game/raids/TroopsProduction.h"

#include "framework/core/MessageService.h"
#include "framework/entities/EntityRx.h"
#include "game/modules/StorageModules.h"
#include "game/raids/RaidMechanic.h"

namespace dawn {

using ActionType = TroopsProductionActionMessage::ActionType;

void TroopsProductionStatus::Save(SaveStream& s) {
    s(level);
    // Older saves have a level in this place too, so it has to be read before it is replaced, or
    // the values after it would be read from the wrong place.
    if (!s.Since(2100)) level = 1;
    s(troopsInProduction, troopsReady, troopsSelectedCache);
    if (s.Since(2100)) s.ObjectIfExists(timer);
    else s(productionFinish);
}

void TroopsProduction::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<TroopsProductionSettings>();
    status = &e.GetOrAddComponent<TroopsProductionStatus>();
}

const RaidTroopsConfig& TroopsProduction::Config() const {
    const RaidTroopsConfig* config = RaidMechanic::Get()->Settings().GetConfig(TroopsType());
    if (!config) throw InvalidOperation("raids know no " + NameOf(TroopsType()));
    return *config;
}

// ---- training ----

void TroopsProduction::StopTimer() {
    if (status->timer) status->timer->Cancel();
    status->timer = nullptr;
}
void TroopsProduction::SetInProgress(DateTime finishTime) {
    status->timer = TimeSystem::Get().AddTimer(UntilDisabled(GetEntity()), finishTime, [this] { SetReady(); });
    state = TroopsProductionState::InProgress;
}
void TroopsProduction::SetReady() {
    StopTimer();
    // The batch moves over in one go and leaves 0 behind, so a second call adds nothing.
    // Initialize counts on this for a batch that was ready before.
    status->troopsReady += std::exchange(status->troopsInProduction, 0);
    state = TroopsProductionState::TroopsReady;
}
void TroopsProduction::SetAvailable() {
    StopTimer();
    status->troopsInProduction = status->troopsReady = 0;
    state = TroopsProductionState::Available;
}

Task<bool> TroopsProduction::Initialize(CancellationToken cancel) {
    const auto timer = status->timer;
    // Troops that are ready come first, then the finish time of an old save, which is turned into
    // a timer and cleared. Without any timer nothing is in training.
    if (status->troopsReady >= 1) {
        SetReady();
    } else if (status->productionFinish != DateTime()) {
        SetInProgress(std::exchange(status->productionFinish, DateTime()));
    } else if (!timer) {
        SetAvailable();
    } else if (timer->IsExpired()) {
        SetReady();
    } else {
        state = TroopsProductionState::InProgress;
        // Gives the timer that was loaded its callback again, tied to this entity.
        timer->Restart(UntilDisabled(GetEntity()), [this] { SetReady(); });
    }
    return EntityController::Initialize(cancel);
}

void TroopsProduction::SetTroopsSelected(int amount) {
    if (amount >= 0 && amount <= CurrentLevelStats().trainCapacity) status->troopsSelectedCache = amount;
}

SingleCurrencyInstance TroopsProduction::ProductionCost() const {
    return {Currency::Oil, CurrentLevelStats().trainCost * TroopsSelected(), DataAtHome};
}

bool TroopsProduction::TryStartProduction() {
    if (state != TroopsProductionState::Available || TroopsSelected() < 1) return false;
    if (!ProductionCost().TrySpend(CurrencySpendContext::Ignore())) return false;
    status->troopsInProduction = TroopsSelected();
    SetInProgress(TimeSystem::Get().DateTimeNow() + TrainTime());
    Message::Publish(TroopsProductionActionMessage(TroopsType(), ActionType::Hired, TroopsSelected(),
                                                   Config().trainTimeInMinutes * TroopsSelected(),
                                                   CurrentLevelStats().trainCost * TroopsSelected()));
    return true;
}

void TroopsProduction::FastForwardSeconds(int seconds) {
    if (state != TroopsProductionState::InProgress) return;
    // This copy keeps the timer alive if it expires now, for SetReady clears the one in the
    // status.
    const auto timer = status->timer;
    timer->SkipTime(TimeSpan::FromSeconds(seconds));
    Message::Publish(
        TroopsProductionActionMessage(TroopsType(), ActionType::SpeedUp, TroopsInProduction(), seconds / 60, 0));
    // The state tells whether the callback has been here already; without that check SetReady
    // would run twice.
    if (timer->IsExpired() && state == TroopsProductionState::InProgress) SetReady();
}

int MinutesLeft(const std::shared_ptr<SimpleTimer>& timer) {
    return timer ? CeilToInt(timer->TimeLeft().TotalMinutes()) : 0;
}

int TroopsProduction::SpeedUpCost() const {
    // Started minutes count in full, so 61 seconds cost as much as 2 minutes.
    const int minutes = state == TroopsProductionState::InProgress ? MinutesLeft(status->timer) : 0;
    return minutes <= 0 ? 0 : RaidMechanic::Get()->Settings().speedUpCostProgression->Get(minutes).AsInt();
}

bool TroopsProduction::TrySpeedUp() {
    const int price = SpeedUpCost();
    if (state != TroopsProductionState::InProgress || price <= 0) return false;
    if (!SingleCurrencyInstance(Currency::Gems, price)
             .TrySpend(CurrencySpendContext("troops_speed_up", {{"troops", NameOf(TroopsType())}})))
        return false;
    // Has to go out before SetReady, which clears both the number in training and the timer that
    // it reports.
    Message::Publish(TroopsProductionActionMessage(TroopsType(), ActionType::SpeedUp, TroopsInProduction(),
                                                   MinutesLeft(status->timer), price));
    SetReady();
    return true;
}

bool TroopsProduction::TryClaim(SceneObject* sender) {
    if (state != TroopsProductionState::TroopsReady) return false;
    const int amount = TroopsReady();
    RaidMechanic::Get()->AddTroops(TroopsType(), amount, sender);
    Message::Publish(TroopsProductionActionMessage(TroopsType(), ActionType::Received, amount,
                                                   Config().trainTimeInMinutes * amount,
                                                   CurrentLevelStats().trainCost * amount));
    SetAvailable();
    return true;
}

bool TroopsProduction::TryUpgrade() {
    // The level is checked first, so nothing is spent at the highest one.
    if (IsMaxLevel() || !UpgradeCost().TrySpend(CurrencySpendContext::Ignore())) return false;
    status->level = status->level + 1;
    Message::Publish(TroopsUpgradeMessage(TroopsType(), status->level));
    return true;
}

// ---- analytics ----

void TroopsProductionActionMessage::FillInParameters(EventParameters& parameters) const {
    // Indexed by the value of ActionType, so both must keep the same order.
    static constexpr const char* actions[] = {"Hired", "SpeedUp", "Received"};
    parameters.Add("troops_type", NameOf(troops));
    parameters.Add("context", actions[static_cast<int>(type)]);
    parameters.Add("amount", amount);
    parameters.Add("time", time);
    parameters.Add("price", price);
}
void TroopsUpgradeMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("troops_type", NameOf(troops));
    parameters.Add("new_level", level);
}

}  // namespace dawn

/*
 * Gathers income for won battles while time passes and pays it out on demand. Load starts the
 * count and a timer that recalculates the income every FREQUENCY seconds; Collect claims the
 * reward and begins the count again. Nothing runs without settings, since Load then returns before
 * it registers or activates anything.
 */
#include "game/battles/campaign/BattlerOfflineController.h"

#include <cmath>

#include "framework/time/SavedMoments.h"

namespace dawn {

void BattlerOfflineSettings::Describe(Fields& fields) {
    FIELD(offlineLimit, AtLeast(0.01));
    FIELDS(incomeCurrencyType);
    FIELD(incomePerMinute, Required());
    FIELDS(adsIncomeMultiplier);
}

void BattlerOfflineController::SetEntity(Entity& e) {
    BaseOfflineController::SetEntity(e);
    settings = e.GetStaticComponent<BattlerOfflineSettings>();
}

void BattlerOfflineController::Load() {
    if (!settings) return;
    // On the very first load the count begins now. This has to precede the reading of lastSeen
    // below.
    if (!std::exchange(status->everLoaded, true)) UpdateLastSeen();
    LimitPast(lastSeen->dateTime);
    RecalculateIncome();
    RestartUpdateTimer();
    CurrencyIncomeProvider::Get().Register(loaded, *this);
    active = true;
}

void BattlerOfflineController::Disable() {
    loaded.Renew();
    counting.Renew();
    active = false;
}

float BattlerOfflineController::OfflineLimitHours() const {
    const auto* term = ServicesRegistry::Get<IOfflineTerm>();
    return settings->offlineLimit + (term ? term->OfflineTerm(awayInterval) : 0);
}

BigNumber BattlerOfflineController::IncomePerMinute(int battlesWon) const {
    return battlesWon < 1 || !settings ? 0 : settings->incomePerMinute->Get(battlesWon);
}

void BattlerOfflineController::RecalculateIncome() {
    awayInterval = CalculateAwayInterval();
    // Counts whole steps only: 13 seconds with a step of 5 count as 10, which pays 10 / 60 of a
    // minute's income.
    const float counted = std::floor(OfflineTime() / FREQUENCY) * FREQUENCY;
    income = IncomePerMinute(BattlerMode::Get()->Index()) * (counted / 60);
}

void BattlerOfflineController::RestartUpdateTimer() {
    counting.Renew();
    // The first tick waits for the rest of the current step, 2 seconds after 13, so that it falls
    // where the rounded income grows.
    Frame::Get().AfterAndEvery(
        counting, FREQUENCY - std::fmod(OfflineTime(), FREQUENCY), FREQUENCY, [this] { RecalculateIncome(); },
        TimeKind::Unscaled);
}

void BattlerOfflineController::Collect(bool hasIncomeMultiplier) {
    const BigNumber amount = income.Get() * (hasIncomeMultiplier ? settings->adsIncomeMultiplier : 1);
    const auto reward = RewardInfo::AbsoluteResource(settings->incomeCurrencyType, amount, false).CreateReward();
    reward->Claim();
    reward->OnAfterClaimed();
    // Resets the count after the claim; the recalculation then clears what was paid, and the timer
    // is aligned to the new start.
    UpdateLastSeen();
    RecalculateIncome();
    RestartUpdateTimer();
}

bool BattlerOfflineController::Get(Currency id, CurrencyIncomeInfo& value) {
    if (id != settings->incomeCurrencyType) return false;
    value = {};
    // Converts the rate per minute to one per second.
    value.income = value.maxIncome = IncomePerMinute(BattlerMode::Get()->Index()) / 60;
    return true;
}

}  // namespace dawn

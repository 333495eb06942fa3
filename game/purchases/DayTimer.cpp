/*
 * Runs a repeating clock whose strokes lie on a fixed grid, counted from a configured start in
 * steps of one gap. SetEntity must come before Initialize, which resumes the saved timer or
 * strikes at once; after that OnTimer sets the next timer each time.
 */
#include "game/purchases/DayTimer.h"

#include "engine/base/Types.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

void TimerUpdatingOffersSetting::Describe(Fields& fields) {
    const TimerUpdatingOffersSetting before = *this;
    FIELDS(year, month, startDateTime, gapDateTime);
    // A start outside its month would make no sensible date, so the whole setting goes back to its
    // values from before reading.
    if (!fields.Expect(startDateTime.IsInMonth(year, month), Date::Expected)) *this = before;
}

void TimerUpdatingOffersStatus::Save(SaveStream& s) {
    s.ObjectIfExists(updateTimer);
    s(timeShift);
}

void TimerUpdatingOffersController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<TimerUpdatingOffersSetting>();
    status = &e.GetOrAddComponent<TimerUpdatingOffersStatus>();
}

Task<bool> TimerUpdatingOffersController::Initialize(CancellationToken) {
    // A gap of zero must not get past this point, because CalculateTotalSeconds divides by it.
    if (!settings || settings->gapDateTime.TotalSeconds() <= 0) return Task<bool>::From(true);
    if (const auto timer = status->updateTimer; timer && !timer->IsExpired()) {
        timer->Restart(UntilDisabled(GetEntity()), [this] { OnTimer(); });
    } else {
        OnTimer();
    }
    return Task<bool>::From(true);
}

int TimerUpdatingOffersController::DayTimeLeft() const {
    return status->updateTimer ? static_cast<int>(status->updateTimer->TimeLeft().TotalSeconds()) : 0;
}

void TimerUpdatingOffersController::OnTimer() {
    Message::Publish(DayTimerUpdatingOffersEnded{});
    status->updateTimer = TimeSystem::Get().AddTimer(
        UntilDisabled(GetEntity()), TimeSpan::FromSeconds(CalculateTotalSeconds()), [this] { OnTimer(); });
}

// How long it is to the next stroke. A whole gap when the clock strikes just now.
int TimerUpdatingOffersController::CalculateTotalSeconds() const {
    const DateTime now = TimeSystem::Get().DateTimeNow() + TimeSpan::FromHours(status->timeShift);
    const int64_t since = now.UnixSeconds() - settings->StartDateTime().UnixSeconds();
    const int gap = settings->gapDateTime.TotalSeconds();
    // With a gap of 86400 seconds and 90000 since the start, 3600 of the current gap are over and
    // 82800 remain. At exactly 86400 the remainder is 0, which gives a full gap instead of a timer
    // of no length.
    return static_cast<int>(gap - since % gap);
}

void RegisterDayTimer(Types& types) {
    types.Add<TimerUpdatingOffersSetting>(25004);
    types.Add<TimerUpdatingOffersStatus>(25006);
    types.Add<TimerUpdatingOffersController>(25005);
}

}  // namespace dawn

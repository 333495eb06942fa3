#include "framework/time/RepeatableTimer.h"

namespace dawn {

// One that has not begun yet was begun by a clock that was ahead. The present one takes its place, and nothing ends: it
// has ended for the player when that clock said so.
void RepeatableTimer::Load(Lifetime& life) {
    const auto& timer = status.timer;
    if (!timer || timer->IsExpired()) EndPeriod(life);
    else if (timer->StartTime() > TimeSystem::Get().DateTimeNow()) BeginPeriod(life);
    else timer->Restart(life, [this, &life] { EndPeriod(life); });
}

void RepeatableTimer::EndPeriod(Lifetime& life) {
    onTimerFinished.Emit();
    BeginPeriod(life);
}

void RepeatableTimer::BeginPeriod(Lifetime& life) {
    if (status.timer) status.timer->Cancel();
    auto& time = TimeSystem::Get();
    const TimeSpan period = std::max(settings.period.ToTimeSpan(), TimeSpan::FromSeconds(1));
    const int64_t periods = (time.DateTimeNow() - since).Ticks() / period.Ticks();
    const DateTime start = since + TimeSpan(periods * period.Ticks());
    status.timer = time.AddTimer(life, start, start + period, [this, &life] { EndPeriod(life); });
}

}  // namespace dawn

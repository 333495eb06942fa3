#include "framework/time/RepeatableTimer.h"

namespace dawn {

// A period that has not begun yet was begun by a clock that was ahead.
void RepeatableTimer::Load(Lifetime& life) {
    const auto& timer = status.timer;
    if (!timer || timer->IsExpired() || timer->StartTime() > TimeSystem::Get().DateTimeNow()) EndPeriod(life);
    else timer->Restart(life, [this, &life] { EndPeriod(life); });
}

void RepeatableTimer::EndPeriod(Lifetime& life) {
    onTimerFinished.Emit();
    if (status.timer) status.timer->Cancel();
    auto& time = TimeSystem::Get();
    const TimeSpan period = std::max(settings.period.ToTimeSpan(), TimeSpan::FromSeconds(1));
    const int64_t periods = (time.DateTimeNow() - since).Ticks() / period.Ticks();
    const DateTime start = since + TimeSpan(periods * period.Ticks());
    status.timer = time.AddTimer(life, start, start + period, [this, &life] { EndPeriod(life); });
}

}  // namespace dawn

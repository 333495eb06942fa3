#include "framework/time/RepeatableTimer.h"

namespace dawn {

void RepeatableTimer::Load(Lifetime& life) {
    if (!status.timer || status.timer->IsExpired()) EndPeriod(life);
    else status.timer->Restart(life, [this, &life] { EndPeriod(life); });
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

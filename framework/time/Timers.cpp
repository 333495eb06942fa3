/*
 * Carries a timer from its start to its callback. Wait enters it in the TimeSystem's list and
 * keeps a subscription whose end takes it out again, be it through Complete, Cancel or the end of
 * the caller's lifetime. The everyday timer reckons from two dates, while the managed one adds up
 * game time at its own speed and derives its finish date from that.
 */
#include "framework/time/Timers.h"

#include <algorithm>

#include "engine/base/Math.h"
#include "engine/frame/Frame.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

// ---- what all timers do ----

void Timer::Wait(Lifetime& life, TimerCallback called) {
    // The old wait has to end first: its end clears the callback, and would wipe out the new one.
    waiting.End();
    callback = std::move(called);
    TimeSystem::Get().Insert(shared_from_this());
    // The timer owns this subscription, so a strong pointer here would keep it alive for as long
    // as it waits.
    waiting = Subscription([weak = weak_from_this()] {
        auto timer = weak.lock();
        if (!timer) return;
        if (auto* system = ServicesRegistry::Get<TimeSystem>()) system->Remove(*timer);
        timer->callback = {};
        timer->OnWait(false);
    });
    OnWait(true);
    life.Add(waiting);
}

void Timer::WaitAgain(Lifetime& life, TimerCallback called) {
    if (IsExpired()) return;
    state = SimpleTimerState::Active;
    Wait(life, std::move(called));
    // A cancelled timer has become active again by now. If its date has passed, the callback runs
    // before this returns.
    if (IsWaiting() && finishTime <= TimeSystem::Get().DateTimeNow()) Complete(SimpleTimerState::ExpiredOnRestart);
}

void Timer::MoveFinish(DateTime finish) {
    if (!IsWaiting()) {
        finishTime = finish;
        return;
    }
    auto& system = TimeSystem::Get();
    // The list is sorted by finish time, so a new date needs a new place. The callback and the
    // subscription stay.
    system.Remove(*this);
    finishTime = finish;
    system.Insert(shared_from_this());
}

void Timer::Cancel() {
    state = SimpleTimerState::Canceled;
    waiting.End();
}

void Timer::FastForward() {
    if (IsActive()) Complete(SimpleTimerState::Expired);
}

void Timer::Complete(SimpleTimerState how) {
    // Ending the wait drops the list's pointer and clears the callback, so both are copied first.
    // The state is set before that, because a managed timer counts itself as full once it has
    // expired.
    const auto keep = shared_from_this();
    const TimerCallback called = callback;
    state = how;
    waiting.End();
    if (called) called(*this);
}

// ---- the everyday timer ----

TimeSpan SimpleTimer::TimeLeft() const {
    return IsActive() ? std::max(finishTime - TimeSystem::Get().DateTimeNow(), TimeSpan()) : TimeSpan();
}

TimeSpan SimpleTimer::TimeElapsed() const {
    return IsActive() ? TimeSystem::Get().DateTimeNow() - startTime : TimeSpan();
}

float SimpleTimer::Progress() const {
    if (!IsActive()) return 1;
    const TimeSpan elapsed = TimeElapsed(), total = finishTime - startTime;
    // Without a length there is nothing to divide by: such a timer is over, unless its start is
    // still ahead.
    if (total <= TimeSpan()) return elapsed < TimeSpan() ? 0 : 1;
    return Clamp01(static_cast<float>(elapsed.TotalMilliseconds()) / static_cast<float>(total.TotalMilliseconds()));
}

void SimpleTimer::SkipTime(TimeSpan span) {
    // Both dates move, so the length stays: 4 minutes into 10, skipping 3 gives 7 of 10.
    startTime -= span;
    ForceAdjust(-span);
}

// One that has not begun yet was started by a clock that was ahead: it has its whole time before it, and no more.
void SimpleTimer::Restart(Lifetime& life, TimerCallback called) {
    const TimeSpan ahead = startTime - TimeSystem::Get().DateTimeNow();
    // Started at 10:30 for an hour, but now it is 10:00: it moves to 10:00 and ends at 11:00.
    if (IsActive() && ahead > TimeSpan()) SkipTime(ahead);
    WaitAgain(life, std::move(called));
}

// ---- the timer with a speed of its own ----

void ManagedTimer::Start(Lifetime& life, TimerCallback called) {
    // Restart only keeps or lowers the finish it finds, so a new timer needs one before.
    finishTime = TimeSystem::Get().DateTimeNow() + TimeLeft();
    Restart(life, {}, std::move(called));
}

void ManagedTimer::Restart(Lifetime& life, TimeSpan awayInterval, TimerCallback called) {
    if (IsExpired()) return;
    // A minute away at speed 2 counts as 120 seconds. The finish is a date and has come nearer by
    // itself.
    elapsedTime += timeScale * static_cast<float>(awayInterval.TotalSeconds());
    // The clock by which the finish was estimated may have been ahead.
    if (timeScale > 0)
        finishTime =
            std::min(finishTime, TimeSystem::Get().DateTimeNow() + TimeSpan::FromSeconds(totalTime / timeScale));
    WaitAgain(life, std::move(called));
}

void ManagedTimer::OnWait(bool begins) {
    // What ran until now must be added before the starting point is lost.
    Count();
    if (begins) runningSince = Frame::Get().GameTime();
    else runningSince.reset();
}

float ManagedTimer::ElapsedTime() const {
    if (IsExpired()) return totalTime;
    if (!runningSince) return elapsedTime;
    return elapsedTime + static_cast<float>(Frame::Get().GameTime() - *runningSince) * timeScale;
}

void ManagedTimer::Count() {
    // Moving the starting point along with the sum keeps any stretch from counting twice.
    elapsedTime = ElapsedTime();
    if (runningSince) runningSince = Frame::Get().GameTime();
}

TimeSpan ManagedTimer::TimeLeft() const {
    const float left = totalTime - ElapsedTime();
    if (!(left > 0)) return TimeSpan();
    return timeScale > 0 ? TimeSpan::FromSeconds(left / timeScale) : TimeSpan::FromDays(5555);
}

TimeSpan ManagedTimer::EstimatedTimeLeft() const {
    return timeScale > 0 ? TimeLeft() : TimeSpan::FromSeconds(std::max(totalTime - ElapsedTime(), 0.0f));
}

float ManagedTimer::Progress() const { return totalTime > 0 ? ElapsedTime() / totalTime : 1; }

void ManagedTimer::SetTimeScale(float scale) {
    if (scale == timeScale) return;
    // The time so far counts at the old speed. With 60 of 100 seconds left, speed 2 then puts the
    // finish 30 seconds from now.
    Count();
    timeScale = scale;
    if (IsActive()) MoveFinish(TimeSystem::Get().DateTimeNow() + TimeLeft());
}

void ManagedTimer::ForceAdjust(TimeSpan span) {
    elapsedTime -= static_cast<float>(span.TotalSeconds());
    Timer::ForceAdjust(span);
}

void ManagedTimer::Save(SaveStream& s) {
    // The starting point in game time is not saved, so the sum must hold everything.
    if (!s.IsLoading()) Count();
    s(timeScale, elapsedTime, totalTime, state, finishTime);
}

}  // namespace dawn

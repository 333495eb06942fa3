#pragma once

#include <concepts>

#include "engine/system/DateTime.h"
#include "framework/core/SaveStream.h"

// Timers on server time, which goes on while the game is closed. TimeSystem.h starts them and lets them fire.
namespace dawn {

// Saves hold these numbers.
enum class SimpleTimerState : uint8_t {
    None,
    Active,
    Canceled,
    Expired,           // while the game ran
    ExpiredOnRestart,  // while it was closed
};

class Timer;
using ITimer = Timer;

// What happens when a timer is over. It may take the timer, or nothing.
class TimerCallback : public Callback<void(ITimer&)> {
public:
    using Callback<void(ITimer&)>::Callback;
    template <std::invocable Function>
    TimerCallback(Function function)
        : Callback<void(ITimer&)>([function = std::move(function)](ITimer&) mutable { function(); }) {}
};

class Timer : public Object, public IBinarySerializable, public std::enable_shared_from_this<Timer> {
public:
    SimpleTimerState State() const { return state; }
    bool IsActive() const { return state == SimpleTimerState::Active; }
    bool IsExpired() const { return state == SimpleTimerState::Expired || state == SimpleTimerState::ExpiredOnRestart; }
    DateTime FinishTime() const { return finishTime; }
    virtual TimeSpan TimeLeft() const = 0;
    // How much of it is over, from 0 to 1.
    virtual float Progress() const = 0;

    // Lets it end later, or sooner. One moved into the past fires in the next frame.
    virtual void ForceAdjust(TimeSpan span) { MoveFinish(finishTime + span); }
    void Cancel();
    // Ends the timer now, if it runs.
    void FastForward();
    void Complete(SimpleTimerState how);

protected:
    friend class TimeSystem;
    // When the lifetime ends, nobody waits any more: the timer keeps its state, and can be restarted.
    void Wait(Lifetime& life, TimerCallback called);
    bool IsWaiting() const { return !waiting.HasEnded(); }
    virtual void OnWait(bool begins) {}
    // Waits anew. A timer that is over stays so, and one that is due ends inside the call.
    void WaitAgain(Lifetime& life, TimerCallback called);
    void MoveFinish(DateTime finish);

    SimpleTimerState state = SimpleTimerState::None;
    DateTime finishTime;

private:
    TimerCallback callback;
    Subscription waiting;
};

// The everyday timer. Who wants it to outlast the session keeps it in a status component, and restarts it after
// loading.
class SimpleTimer : public Timer {
public:
    SimpleTimer() = default;
    // Runs once it is restarted. TimeSystem::AddTimer does both.
    SimpleTimer(DateTime start, DateTime finish) : startTime(start) {
        state = SimpleTimerState::Active;
        finishTime = finish;
    }

    DateTime StartTime() const { return startTime; }
    // Both are nothing for a timer that does not run.
    TimeSpan TimeLeft() const override;
    TimeSpan TimeElapsed() const;
    float Progress() const override;

    // Goes on as if it had been started that much earlier.
    void SkipTime(TimeSpan span);

    // What fell due meanwhile ends inside this call, so store the timer first. One that is over stays as it is, and
    // does not call back.
    void Restart(Lifetime& life, TimerCallback called);

    void Save(SaveStream& s) override { s(startTime, finishTime, state); }

private:
    DateTime startTime;
};

// A timer with a speed of its own, which counts the time of the game's frames.
class ManagedTimer : public Timer {
public:
    ManagedTimer() = default;
    explicit ManagedTimer(float seconds, float timeScale = 1) : timeScale(timeScale), totalTime(seconds) {
        state = SimpleTimerState::Active;
    }

    void Start(Lifetime& life, TimerCallback called);
    // Goes on after the game was away for that long.
    void Restart(Lifetime& life, TimeSpan awayInterval, TimerCallback called);

    // 5555 days for one that stands still...
    TimeSpan TimeLeft() const override;
    // ...or what it would take at normal speed.
    TimeSpan EstimatedTimeLeft() const;
    float Progress() const override;

    float TimeScale() const { return timeScale; }
    void SetTimeScale(float scale);
    void ForceAdjust(TimeSpan span) override;

    void Save(SaveStream& s) override;

private:
    float ElapsedTime() const;
    void Count();
    void OnWait(bool begins) override;

    float timeScale = 0, elapsedTime = 0, totalTime = 0;
    std::optional<double> runningSince;  // in game time; what was before is in elapsedTime
};

}  // namespace dawn

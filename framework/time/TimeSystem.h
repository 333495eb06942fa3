#pragma once

#include <memory>
#include <vector>

#include "framework/time/Timers.h"

namespace dawn {

// The timers of a running game.
//
//     auto& time = TimeSystem::Get();
//     status.timer = time.AddTimer(life, TimeSpan::FromHours(8), [this] { Finish(); });
//
// All that are due fire in one frame, the earliest first, also those that fell due while time was paused or the program
// slept. There is a new system for each game that is loaded, and it begins paused.
class TimeSystem {
public:
    TimeSystem();
    // The registered one.
    static TimeSystem& Get();

    void RunTime() { timeIsRunning = true; }
    void PauseTime() { timeIsRunning = false; }
    bool TimeIsRunning() const { return timeIsRunning; }

    // The approximate server time.
    DateTime DateTimeNow() const;

    // A delay is divided by the game's TimeScale, a date is not. Nothing fires inside the call.
    std::shared_ptr<SimpleTimer> AddTimer(Lifetime& life, double seconds, TimerCallback callback);
    std::shared_ptr<SimpleTimer> AddTimer(Lifetime& life, TimeSpan delay, TimerCallback callback);
    std::shared_ptr<SimpleTimer> AddTimer(Lifetime& life, DateTime finish, TimerCallback callback);
    std::shared_ptr<SimpleTimer> AddTimer(Lifetime& life, DateTime start, DateTime finish, TimerCallback callback);

    // No timer fires after this.
    void Disable();

private:
    friend class Timer;
    void Insert(std::shared_ptr<Timer> timer);
    void Remove(Timer& timer);
    void UpdateTimers();

    std::vector<std::shared_ptr<Timer>> timers;  // the last is due first
    bool timeIsRunning = false;
    Lifetime life;
};

// How fast the game goes, apart from the pace of its frames: it shortens the delays of new timers and speeds up the day
// of the city and the steps of walkers. Normally 1.
class TimeScale {
public:
    static float Scale();
    // Ignored below 0.01.
    static void SetTimeScale(float scale);
};

// What the time library saves.
void RegisterTime(Types& types);

}  // namespace dawn

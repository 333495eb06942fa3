#pragma once

#include <memory>
#include <vector>

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/time/IntradayTime.h"
#include "framework/time/TimeInterval.h"

namespace dawn {

class Types;

struct IntradayTimeSettings : SettingsComponent {
    static constexpr int TimeSpeedFactor = 120;  // game seconds in one of a frame: a day lasts 12 minutes

    int year = 2024, month = 1;
    TimeInterval timeInterval{.days = 1, .hours = 8};  // the day of the month, and the time

    DateTime StartTime() const { return timeInterval.InMonth(year, month); }
    void Describe(Fields& fields) override;
};

struct IntradayTimeStatus : Component {
    DateTime centerTime;
    void Save(SaveStream& s) override { s(centerTime); }
};

// The day of a city, which goes by much faster than a real one. It stands still while the city is not loaded.
//
//     clock.Schedule(life, {22, 0}, [this] { GoToSleep(); });          // every day
//     clock.ScheduleEveryHour(life, [this] { GetHungry(); });
class IntradayTimeController : public EntityController {
public:
    // The clock of the loaded city. None without a city.
    static IntradayTimeController* Current() { return ServicesRegistry::Get<IntradayTimeController>(); }

    DateTime CenterDateTime() const { return status->centerTime; }
    // Sets the clock. Nothing happens that was scheduled between the two times.
    void SetCenterDateTime(DateTime time) { status->centerTime = time; }
    TimeSpan CenterTimeOfDay() const { return status->centerTime.TimeOfDay(); }
    // Turns the clock forward to that time of day. All that was scheduled until then happens.
    void SetTime(TimeSpan timeOfDay);

    float TotalTimeScale() const;
    // The hours that pass in the city meanwhile.
    float GameHours(float realHours) const { return TotalTimeScale() * realHours; }
    TimeSpan ToRealTime(TimeSpan centerTime) const;

    // Calls back each day at that time, those of the same time in the order in which they were asked for.
    Subscription Schedule(Lifetime& life, IntradayTime time, Callback<void()> callback) {
        return Schedule(life, time.ToTimeSpan(), std::move(callback), true);
    }
    Subscription ScheduleOnce(Lifetime& life, IntradayTime time, Callback<void()> callback) {
        return Schedule(life, time.ToTimeSpan(), std::move(callback), false);
    }
    // Is exact to the minute.
    Subscription ScheduleOnceAfterTime(Lifetime& life, TimeSpan delay, Callback<void()> callback);
    void ScheduleEveryHour(Lifetime& life, Callback<void()> callback, int minutes = 0);

    void Activate();
    // Drops what was scheduled.
    void Deactivate();
    void RunTime() { isPaused = false; }
    void PauseTime() { isPaused = true; }
    bool IsPaused() const { return isPaused; }

    void SetEntity(Entity& e) override;
    void OnAfterCreated() override;
    void Disable() override { Deactivate(); }

private:
    struct Timestamp;
    Subscription Schedule(Lifetime& life, TimeSpan time, Callback<void()> callback, bool repeat);
    void OnUpdate();
    void Advance(TimeSpan from, TimeSpan to);
    // Calls all that was scheduled from the first time up to the second, which is left out.
    void Fire(TimeSpan from, TimeSpan to);

    const IntradayTimeSettings* settings = nullptr;
    IntradayTimeStatus* status = nullptr;
    std::vector<std::shared_ptr<Timestamp>> timers;  // by time
    bool isPaused = true;
    Lifetime active;
};

void RegisterClock(Types& types);

}  // namespace dawn

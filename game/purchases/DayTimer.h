#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/TimeInterval.h"
#include "framework/time/Timers.h"

// A clock that strikes at fixed times for all players at once, for what is renewed every day.
namespace dawn {

class Types;

struct TimerUpdatingOffersSetting : SettingsComponent {
    int year = 2024, month = 1;
    TimeInterval startDateTime{.days = 1};  // the day of the month, and the time
    TimeInterval gapDateTime{.hours = 24};

    DateTime StartDateTime() const { return startDateTime.InMonth(year, month); }
    int GapHours() const { return gapDateTime.hours; }  // without its days
    void Describe(Fields& fields) override;
};
struct TimerUpdatingOffersStatus : Component {
    std::shared_ptr<SimpleTimer> updateTimer;
    float timeShift = 0;  // by how many hours the clock is ahead
    void Save(SaveStream& s) override;
};

// The clock has struck. After an absence that comes once, however often it should have.
struct DayTimerUpdatingOffersEnded {};

class TimerUpdatingOffersController : public EntityController {
public:
    // How many whole seconds are left to the next stroke.
    int DayTimeLeft() const;
    int GapHours() const { return settings ? settings->GapHours() : 0; }

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

private:
    void OnTimer();
    int CalculateTotalSeconds() const;

    const TimerUpdatingOffersSetting* settings = nullptr;
    TimerUpdatingOffersStatus* status = nullptr;
};

void RegisterDayTimer(Types& types);

}  // namespace dawn

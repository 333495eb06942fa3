#pragma once

#include "engine/system/DateTime.h"
#include "framework/core/SaveStream.h"
#include "framework/legacy/Services.h"

namespace dawn::utilities {

class ITimeService {
public:
    virtual ~ITimeService() = default;
    virtual DateTime Now() const = 0;
};

// Calls back at a date. Newer code has the timers of the TimeSystem.
class DateTimer : public Object, public IBinarySerializable {
public:
    DateTime StartTime, FinishTime;

    DateTimer() = default;
    DateTimer(DateTime start, DateTime finish) : StartTime(start), FinishTime(finish) {}
    explicit DateTimer(TimeSpan duration) : DateTimer(Now(), Now() + duration) {}

    TimeSpan Duration() const { return FinishTime - StartTime; }
    TimeSpan TimeElapsed() const { return Now() - StartTime; }
    TimeSpan TimeLeft() const { return FinishTime - Now(); }
    float Progress() const;  // from 0 to 1

    // Calls back when it is due, or inside the call if it is due already.
    void Start(Callback<void()> called);
    void Cancel();
    void Complete();
    // Moves both its start and its finish.
    void Adjust(TimeSpan delta);

    void Save(SaveStream& s) override { s(StartTime, FinishTime); }

private:
    static DateTime Now() { return ServicesRegistry::Get<ITimeService>()->Now(); }
    Callback<void()> callback;
    Lifetime waiting;
};

}  // namespace dawn::utilities

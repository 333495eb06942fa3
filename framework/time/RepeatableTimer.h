#pragma once

#include <memory>

#include "framework/time/TimeInterval.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

// Repeats in periods of one length that begin at a fixed date, so that they end for all players at once. Its owner
// keeps the settings and the saved status.
class RepeatableTimer {
public:
    struct Settings {
        TimeInterval period;
        void Describe(Fields& fields) { FIELDS(period); }
    };
    struct Status {
        std::shared_ptr<SimpleTimer> timer;  // none before the first period
        void Save(SaveStream& s) { s.ObjectIfExists(timer); }
    };

    RepeatableTimer(const Settings& settings, Status& status, DateTime since)
        : settings(settings), status(status), since(since) {}

    // Goes on with the saved period. One that ended meanwhile, or never began, ends inside this call, and only once for
    // all that were missed.
    void Load(Lifetime& life);

    // The timer of the present period: each period has its own.
    const std::shared_ptr<SimpleTimer>& Timer() const { return status.timer; }
    int TimeLeft() const { return status.timer ? ToInt(status.timer->TimeLeft().TotalSeconds()) : 0; }
    Stream<Unit> OnTimerFinished() const { return onTimerFinished.Stream(); }

private:
    void EndPeriod(Lifetime& life);
    void BeginPeriod(Lifetime& life);

    const Settings& settings;
    Status& status;
    DateTime since;
    Subject<Unit> onTimerFinished;
};

}  // namespace dawn

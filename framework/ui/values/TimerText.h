#pragma once

#include "engine/canvas/Graphic.h"
#include "framework/localization/LocalizableText.h"
#include "framework/time/Timers.h"

namespace dawn {

// Counts down to the end of a timer: "3h 07m".
class TimerText : public Label {
public:
    // What it says around the [time]; nothing but that where there is none.
    LocalizableText pattern;

    // Without a timer it stays empty. One of more than three hours is looked at twice a minute, to its end.
    void SetTimer(std::shared_ptr<const ITimer> timer);
    // Asks for the timer anew all the time, for those whose next one begins when the last is over: a store's week.
    void Follow(Lifetime& life, Callback<std::shared_ptr<const ITimer>()> current);
    void RemoveTimer(bool clearText);
    // What it says now; none where it says nothing.
    std::optional<TimeSpan> TimeLeft() const { return left; }
    void SetTime(TimeSpan time, bool insertSecondSectionIfZero = true, bool shortFormat = true);

    void Describe(Fields& fields) override;

private:
    void Count(std::shared_ptr<const ITimer> timer);

    std::shared_ptr<const ITimer> counted;
    Lifetime following, counting;
    std::optional<TimeSpan> left;
};

}  // namespace dawn

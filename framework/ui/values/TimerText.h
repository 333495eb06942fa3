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

    // Asks for the timer all the time, for whoever has it may begin the next one when it is over, or none. None leaves
    // it empty. One of more than three hours is looked at twice a minute, to its end, and whenever it is moved.
    void Follow(Lifetime& life, Callback<std::shared_ptr<const ITimer>()> current);
    // What it says now; none where it says nothing.
    std::optional<TimeSpan> TimeLeft() const { return left; }
    void SetTime(TimeSpan time, bool insertSecondSectionIfZero = true, bool shortFormat = true);

    void Describe(Fields& fields) override;

private:
    void Count(std::shared_ptr<const ITimer> timer);
    void Clear();

    Lifetime following;
    std::shared_ptr<const ITimer> counted;
    DateTime finish;
    double period = 0, nextLook = 0;
    std::optional<TimeSpan> left;
};

}  // namespace dawn

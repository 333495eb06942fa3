#pragma once

#include <compare>
#include <string>

#include "engine/system/DateTime.h"

namespace dawn {

class Fields;
class SaveStream;

// A time of a city's day, from 0:00 to 24:00, which only comes out of a subtraction.
struct IntradayTime {
    int hours = 0, minutes = 0;

    static const IntradayTime Midnight, TwentyFourHours;
    // Takes up to a day, which is midnight again. Raises for more.
    static IntradayTime FromMinutes(int minutes);
    // Halfway from the first to the second, over midnight if the second is earlier.
    static IntradayTime TimeInTheMiddle(IntradayTime first, IntradayTime second);

    auto operator<=>(const IntradayTime&) const = default;
    // Both go around the clock: 23:30 + 1:00 is 0:30, and 6:00 - 22:00 is 8:00. Midnight minus something is counted
    // from 24:00, so midnight minus midnight is a whole day.
    IntradayTime operator+(IntradayTime other) const;
    IntradayTime operator-(IntradayTime other) const;

    int TotalMinutes() const { return hours * 60 + minutes; }
    int TotalSeconds() const { return TotalMinutes() * 60; }
    TimeSpan ToTimeSpan() const { return TimeSpan(0, hours, minutes, 0); }
    // The angle of the hand on a dial of 24 hours, in degrees; it turns clockwise.
    float ZClockAngle() const { return static_cast<float>(TotalMinutes()) * -0.25f; }
    // Draws a whole second from this time up to the other, which is left out; this time where the other is not later.
    TimeSpan RandomInRange(IntradayTime end) const;

    std::string ToString() const;  // 7:5 for 7:05
    void Describe(Fields& fields);
    void Save(SaveStream& s);
};

// A part of each day, up to its finish, which is left out. It may go over midnight.
struct TimeRangeInfo {
    IntradayTime startTime, finishTime;

    bool IsValidTime(IntradayTime time) const;
    // How much of it is over by then, from 0 to 1.
    float Progress(IntradayTime time) const;
    void Describe(Fields& fields);
};

// Whether a time lies from `start` up to `finish`, which is left out. The range may go over midnight; of two equal ends
// there is only that time.
template <class T>
bool IsTimeWithinRange(const T& time, const T& start, const T& finish) {
    if (start == finish) return time == start;
    return start < finish ? start <= time && time < finish : time >= start || time < finish;
}

}  // namespace dawn

#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// Dates and lengths of time, in ticks of 100 ns. Saves hold those ticks.
// What leaves the range raises ArgumentOutOfRange, and so does a length that is no number.
namespace dawn {

struct Culture;

class TimeSpan {
public:
    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks) : ticks(ticks) {}
    TimeSpan(int days, int hours, int minutes, int seconds);
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    constexpr int64_t Ticks() const { return ticks; }
    constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / 1e4; }
    constexpr double TotalSeconds() const { return static_cast<double>(ticks) / 1e7; }
    constexpr double TotalMinutes() const { return TotalSeconds() / 60; }
    constexpr double TotalHours() const { return TotalSeconds() / 3600; }
    constexpr double TotalDays() const { return TotalSeconds() / 86400; }

    // Its parts, as a clock would show them: 1 day 2:30:05 has 1, 2, 30 and 5. All are negative in a negative length.
    constexpr int Days() const { return static_cast<int>(ticks / Day); }
    constexpr int Hours() const { return static_cast<int>(ticks / Hour % 24); }
    constexpr int Minutes() const { return static_cast<int>(ticks / Minute % 60); }
    constexpr int Seconds() const { return static_cast<int>(ticks / Second % 60); }

    TimeSpan operator+(TimeSpan other) const;
    TimeSpan operator-(TimeSpan other) const;
    TimeSpan operator-() const { return TimeSpan() - *this; }
    TimeSpan operator*(double factor) const;
    TimeSpan operator/(double divisor) const;
    double operator/(TimeSpan other) const { return static_cast<double>(ticks) / static_cast<double>(other.ticks); }
    TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }
    constexpr auto operator<=>(const TimeSpan&) const = default;

private:
    static constexpr int64_t Second = 10'000'000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;

    int64_t ticks = 0;
};

// A date of the years 1 to 9999 with its time of day, in no particular time zone. The first of all, DateTime(), stands
// for "never".
//
//     Format("{0:dd.MM} - {1:dd.MM}", start, finish)    also yy, yyyy, HH, hh with tt, mm, ss; one letter: no zero
//     ToText(time, "d", culture)                        the culture's short date; "t" is its short time
class DateTime {
public:
    constexpr DateTime() = default;
    explicit DateTime(int64_t ticks);
    // Raises for a date that the calendar doesn't have.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    // Seconds count from the start of 1970.
    static DateTime FromUnixSeconds(int64_t seconds);

    constexpr int64_t Ticks() const { return sinceFirst.Ticks(); }
    int64_t UnixSeconds() const;

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return sinceFirst.Hours(); }
    int Minute() const { return sinceFirst.Minutes(); }
    int Second() const { return sinceFirst.Seconds(); }
    int DayOfWeek() const;  // Sunday is 0
    int DayOfYear() const;  // from 1
    DateTime Date() const { return *this - TimeOfDay(); }
    TimeSpan TimeOfDay() const { return sinceFirst - TimeSpan(sinceFirst.Days(), 0, 0, 0); }

    // The same day so many months later or earlier, or the last day of that month.
    DateTime PlusMonths(int months) const;
    static int DaysInMonth(int year, int month);

    DateTime operator+(TimeSpan span) const { return DateTime((sinceFirst + span).Ticks()); }
    DateTime operator-(TimeSpan span) const { return DateTime((sinceFirst - span).Ticks()); }
    TimeSpan operator-(DateTime other) const { return sinceFirst - other.sinceFirst; }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    constexpr auto operator<=>(const DateTime&) const = default;

    std::string ToString(std::string_view pattern, const Culture& culture) const;

private:
    TimeSpan sinceFirst;
};

}  // namespace dawn

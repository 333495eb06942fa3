/*
 * Calculates lengths and dates in ticks and turns dates into calendar parts and text. Sums and
 * products of lengths pass through Checked, which raises instead of letting the 64-bit count wrap.
 * A date keeps only its ticks since the first day of year 1, so Year, Month and Day are worked out
 * anew at each call, and ToString builds on them.
 */
#include "engine/system/DateTime.h"

#include <chrono>
#include <cmath>

#include "engine/base/Errors.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

constexpr std::chrono::sys_days FirstDay = std::chrono::year{1} / 1 / 1;
// 3,652,059 days of 864,000,000,000 ticks each, less one tick.
constexpr int64_t LastTick = 3155378975999999999;  // of the year 9999

TimeSpan Checked(bool overflow, int64_t ticks) {
    if (overflow) throw ArgumentOutOfRange("ticks", "too long a time");
    return TimeSpan(ticks);
}

TimeSpan FromTicks(double ticks) {
    // The limit lies a little below 2^63, about 9.223e18, so what passes can be rounded to 64
    // bits.
    bool fits = std::abs(ticks) < 9.2e18;  // no number doesn't either
    return Checked(!fits, fits ? std::llrint(ticks) : 0);
}

TimeSpan FromWholeSeconds(int64_t seconds) {
    int64_t ticks;
    bool overflow = __builtin_mul_overflow(seconds, int64_t{10'000'000}, &ticks);
    return Checked(overflow, ticks);
}

std::chrono::year_month_day CalendarOf(DateTime time) {
    return FirstDay + std::chrono::days((time - DateTime()).Days());
}

DateTime AtDay(std::chrono::sys_days day) { return DateTime() + TimeSpan((day - FirstDay).count(), 0, 0, 0); }

}  // namespace

// The factors are 64 bits wide because 30000 days are already 2,592,000,000 seconds, more than an
// int holds.
TimeSpan::TimeSpan(int days, int hours, int minutes, int seconds)
    : TimeSpan(FromWholeSeconds(days * int64_t{86400} + hours * int64_t{3600} + minutes * int64_t{60} + seconds)) {}

TimeSpan TimeSpan::FromSeconds(double seconds) { return FromTicks(seconds * Second); }
// A double is exact only up to 2^53 ticks, about 28 years; longer lengths may be off by some
// ticks.
TimeSpan TimeSpan::operator*(double factor) const { return FromTicks(static_cast<double>(ticks) * factor); }
// Dividing by zero gives infinity or no number, and both raise.
TimeSpan TimeSpan::operator/(double divisor) const { return FromTicks(static_cast<double>(ticks) / divisor); }

TimeSpan TimeSpan::operator+(TimeSpan other) const {
    int64_t sum;
    bool overflow = __builtin_add_overflow(ticks, other.ticks, &sum);
    return Checked(overflow, sum);
}

TimeSpan TimeSpan::operator-(TimeSpan other) const {
    int64_t difference;
    bool overflow = __builtin_sub_overflow(ticks, other.ticks, &difference);
    return Checked(overflow, difference);
}

DateTime::DateTime(int64_t ticks) : sinceFirst(ticks) {
    if (ticks < 0 || ticks > LastTick) throw ArgumentOutOfRange("ticks", "no date");
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    // DaysInMonth also checks year and month. This must come first, since std::chrono would
    // quietly turn 30 February into a day in March.
    if (day < 1 || day > DaysInMonth(year, month)) throw ArgumentOutOfRange("day");
    if (hour < 0 || hour > 23) throw ArgumentOutOfRange("hour");
    if (minute < 0 || minute > 59) throw ArgumentOutOfRange("minute");
    if (second < 0 || second > 59) throw ArgumentOutOfRange("second");
    std::chrono::sys_days date = std::chrono::year(year) / month / day;
    *this = AtDay(date) + TimeSpan(0, hour, minute, second);
}

DateTime DateTime::FromUnixSeconds(int64_t seconds) { return DateTime(1970, 1, 1) + FromWholeSeconds(seconds); }

int64_t DateTime::UnixSeconds() const {
    int64_t ticks = (*this - DateTime(1970, 1, 1)).Ticks();
    // Rounds down before 1970 too: one tick earlier is second -1, where plain division would give
    // 0.
    return (ticks - (ticks < 0 ? 9'999'999 : 0)) / 10'000'000;
}

int DateTime::Year() const { return static_cast<int>(CalendarOf(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(*this).day())); }
// Day 0, 1 January of year 1, is a Monday and gives 1.
int DateTime::DayOfWeek() const { return (sinceFirst.Days() + 1) % 7; }
int DateTime::DayOfYear() const { return (*this - DateTime(Year(), 1, 1)).Days() + 1; }

int DateTime::DaysInMonth(int year, int month) {
    if (year < 1 || year > 9999) throw ArgumentOutOfRange("year");
    if (month < 1 || month > 12) throw ArgumentOutOfRange("month");
    auto last = std::chrono::year(year) / month / std::chrono::last;
    return static_cast<int>(static_cast<unsigned>(last.day()));
}

DateTime DateTime::PlusMonths(int months) const {
    // Counts months from year 0, so valid values run from 12 to 119999. 31 January 2025 plus one
    // month is 24301: year 2025, month 2, day 28.
    int64_t all = int64_t{Year()} * 12 + Month() - 1 + months;
    if (all < 12 || all >= 120000) throw ArgumentOutOfRange("months");
    int year = static_cast<int>(all / 12), month = static_cast<int>(all % 12) + 1;
    return DateTime(year, month, std::min(Day(), DaysInMonth(year, month))) + TimeOfDay();
}

std::string DateTime::ToString(std::string_view pattern, const Culture& culture) const {
    if (pattern.empty()) return ToString("d", culture) + ToString(" HH:mm:ss", culture);
    // Only a lone letter means the culture's pattern; within a longer pattern, "d" is the day
    // without a zero.
    if (pattern == "d") pattern = culture.shortDate;
    if (pattern == "t") pattern = culture.shortTime;

    std::string text;
    while (!pattern.empty()) {
        char letter = pattern[0];
        // A run of one letter is taken as a whole; at the end of the pattern nothing else is found
        // and the size limits it.
        size_t length = std::min(pattern.find_first_not_of(letter), pattern.size());
        auto number = [&](int value) { text += ToText(value, length == 1 ? "D1" : length == 2 ? "D2" : "D4"); };
        switch (letter) {
            case 'y': number(length > 2 ? Year() : Year() % 100); break;
            case 'M': number(Month()); break;
            case 'd': number(Day()); break;
            case 'H': number(Hour()); break;
            // Hour 0 gives 12, 12 stays 12, and 13 gives 1.
            case 'h': number((Hour() + 11) % 12 + 1); break;
            case 'm': number(Minute()); break;
            case 's': number(Second()); break;
            case 't': text += Hour() < 12 ? "AM" : "PM"; break;
            default: text += pattern.substr(0, length);
        }
        pattern.remove_prefix(length);
    }
    return text;
}

}  // namespace dawn

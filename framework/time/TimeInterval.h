#pragma once

#include "engine/base/Fields.h"
#include "engine/system/DateTime.h"

// A length of time and a date, as designers set them.
namespace dawn {

// A date that the calendar doesn't have is told when it is read, and the one before it stays.
struct Date {
    int year = 1, month = 1, day = 1, hours = 0, minutes = 0;

    static constexpr const char* Expected = "a date that the calendar has";
    bool Exists() const {
        const bool isMonth = year >= 1 && year <= 9999 && month >= 1 && month <= 12;
        const bool isDay = isMonth && day >= 1 && day <= DateTime::DaysInMonth(year, month);
        return isDay && hours >= 0 && hours < 24 && minutes >= 0 && minutes < 60;
    }
    // Raises where it doesn't exist.
    DateTime ToDateTime() const { return DateTime(year, month, day, hours, minutes); }

    void Describe(Fields& fields) {
        const Date before = *this;
        FIELDS(year, month, day, hours, minutes);
        if (!fields.Expect(Exists(), Expected)) *this = before;
    }
};

struct TimeInterval {
    int days = 0, hours = 0, minutes = 0, seconds = 0;

    TimeSpan ToTimeSpan() const { return TimeSpan(days, hours, minutes, seconds); }
    int TotalSeconds() const { return ToInt(ToTimeSpan().TotalSeconds()); }
    // Gives a date, with its days taken as the day of a month. Raises for a date that the calendar doesn't have.
    DateTime InMonth(int year, int month) const { return DateTime(year, month, days, hours, minutes, seconds); }
    bool IsInMonth(int year, int month) const {
        return Date{year, month, days, hours, minutes}.Exists() && seconds >= 0 && seconds < 60;
    }

    void Describe(Fields& fields) { FIELDS(days, hours, minutes, seconds); }
};

}  // namespace dawn

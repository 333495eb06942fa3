#pragma once

#include "engine/base/Fields.h"
#include "engine/system/DateTime.h"

// A length of time and a date, as designers set them.
namespace dawn {

struct TimeInterval {
    int days = 0, hours = 0, minutes = 0, seconds = 0;

    TimeSpan ToTimeSpan() const { return TimeSpan(days, hours, minutes, seconds); }
    int TotalSeconds() const { return ToInt(ToTimeSpan().TotalSeconds()); }
    // Its days taken as the day of a month. Raises for a date that the calendar doesn't have.
    DateTime InMonth(int year, int month) const { return DateTime(year, month, days, hours, minutes, seconds); }

    void Describe(Fields& fields) { FIELDS(days, hours, minutes, seconds); }
};

struct Date {
    int year = 1, month = 1, day = 1, hours = 0, minutes = 0;

    DateTime ToDateTime() const { return DateTime(year, month, day, hours, minutes); }

    void Describe(Fields& fields) { FIELDS(year, month, day, hours, minutes); }
};

}  // namespace dawn

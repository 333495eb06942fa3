/*
 * Works out how many whole hours an offer runs from a given moment, by a fixed length or up to a
 * calendar day. Each rule answers HoursFrom, which the base class raises to at least one. The
 * calendar rules inherit NextFinish, while the fixed length steps on from the last end.
 */
#include "game/offers/OfferCompletion.h"

#include "engine/base/Types.h"

namespace dawn {

namespace {

int HoursBetween(DateTime now, DateTime target) { return static_cast<int>((target - now).TotalHours()); }

// The last day of a month that has no such day.
DateTime DayOf(int year, int month, int day) {
    // Day 31 becomes 30 in April, and 28 or 29 in February.
    return DateTime(year, month, std::min(day, DateTime::DaysInMonth(year, month)));
}

}  // namespace

struct HoursCompletion : OfferCompletion {
    int hours = 24;
    int HoursFrom(DateTime) const override { return hours; }
    // Adds whole periods, so the time of day stays: 24 hours from Monday 10:00, asked on Wednesday
    // 9:00, gives Wednesday 10:00.
    DateTime NextFinish(DateTime last, DateTime now) const override {
        while (last <= now) last += TimeSpan::FromHours(hours);
        return last;
    }
    void Describe(Fields& fields) override { FIELD(hours, AtLeast(1)); }
};

struct DateCompletion : OfferCompletion {
    int month = 1, day = 1;
    int HoursFrom(DateTime now) const override {
        const DateTime target = DayOf(now.Year(), month, day);
        return HoursBetween(now, target < now ? DayOf(now.Year() + 1, month, day) : target);
    }
    void Describe(Fields& fields) override {
        FIELD(month, Between(1, 12));
        FIELD(day, Between(1, 31));
    }
};

struct DayInMonthCompletion : OfferCompletion {
    int day = 1;
    int HoursFrom(DateTime now) const override {
        const DateTime target = DayOf(now.Year(), now.Month(), day);
        // Counting from the first takes December into January of the next year.
        const DateTime next = DateTime(now.Year(), now.Month(), 1).PlusMonths(1);
        return HoursBetween(now, target < now ? DayOf(next.Year(), next.Month(), day) : target);
    }
    void Describe(Fields& fields) override { FIELD(day, Between(1, 31)); }
};

// The minutes do not count.
struct DayOfWeekCompletion : OfferCompletion {
    DayOfWeek day = DayOfWeek::Sunday;
    int HoursFrom(DateTime now) const override {
        // Wednesday 15:00 to Sunday: (0 - 3 + 7) % 7 = 4 days, 4 * 24 - 15 = 81 hours. On the day
        // itself it is the next week's.
        const int days = (static_cast<int>(day) - now.DayOfWeek() + 7) % 7;
        return (days == 0 ? 7 : days) * 24 - now.Hour();
    }
    void Describe(Fields& fields) override { FIELDS(day); }
};

void RegisterOfferCompletions(Types& types) {
    types.Add<HoursCompletion>();
    types.Add<DateCompletion>();
    types.Add<DayInMonthCompletion>();
    types.Add<DayOfWeekCompletion>();
}

}  // namespace dawn

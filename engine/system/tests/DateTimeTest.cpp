#include "engine/system/DateTime.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Errors.h"
#include "engine/text/Format.h"

namespace dawn {

static std::ostream& operator<<(std::ostream& out, DateTime time) { return out << ToText(time); }

namespace {

TEST(DateTime, KnowsTheCalendar) {
    struct Case {
        DateTime date;
        int64_t ticks;
        int dayOfWeek, dayOfYear;
    };
    for (const Case& c : {Case{DateTime(), 0, 1, 1}, Case{{2024, 2, 29}, 638447616000000000, 4, 60},
                          Case{{2025, 3, 7, 14, 5, 9}, 638769531090000000, 5, 66},
                          Case{{9999, 12, 31, 23, 59, 59}, 3155378975990000000, 5, 365}}) {
        EXPECT_EQ(c.date.Ticks(), c.ticks) << c.date;
        EXPECT_EQ(c.date.DayOfWeek(), c.dayOfWeek) << c.date;
        EXPECT_EQ(c.date.DayOfYear(), c.dayOfYear) << c.date;
        EXPECT_EQ(DateTime(c.date.Year(), c.date.Month(), c.date.Day()) + c.date.TimeOfDay(), c.date);
    }
    EXPECT_EQ(DateTime(2024, 1, 31).PlusMonths(1), DateTime(2024, 2, 29));
    EXPECT_EQ(DateTime(2025, 3, 31, 7, 30).PlusMonths(-13), DateTime(2024, 2, 29, 7, 30));
    EXPECT_EQ(DateTime(2024, 12, 5).PlusMonths(1), DateTime(2025, 1, 5));
    EXPECT_EQ((DateTime(2025, 3, 1, 5) - DateTime(2024, 3, 1, 6)).Days(), 364);
}

TEST(DateTime, RaisesForWhatIsNoDate) {
    EXPECT_THROW(DateTime(2025, 2, 29), ArgumentOutOfRange);
    EXPECT_THROW(DateTime(2025, 13, 1), ArgumentOutOfRange);
    EXPECT_THROW(DateTime(2025, 4, 0), ArgumentOutOfRange);
    EXPECT_THROW(DateTime(2025, 4, 1, 24), ArgumentOutOfRange);
    EXPECT_THROW(DateTime(10000, 1, 1), ArgumentOutOfRange);
    EXPECT_THROW(DateTime(int64_t{-1}), ArgumentOutOfRange);
    EXPECT_THROW(DateTime(INT64_MAX), ArgumentOutOfRange);
    EXPECT_THROW(DateTime() - TimeSpan(1), ArgumentOutOfRange);
    EXPECT_THROW(DateTime(9999, 12, 1).PlusMonths(1), ArgumentOutOfRange);
    EXPECT_THROW(DateTime::FromUnixSeconds(INT64_MIN), ArgumentOutOfRange);
}

TEST(DateTime, CountsUnixSeconds) {
    EXPECT_EQ(DateTime::FromUnixSeconds(1741356309), DateTime(2025, 3, 7, 14, 5, 9));
    EXPECT_EQ((DateTime(2025, 3, 7, 14, 5, 9) + TimeSpan(9'999'999)).UnixSeconds(), 1741356309);
    EXPECT_EQ((DateTime(1970, 1, 1) - TimeSpan(1)).UnixSeconds(), -1);
}

TEST(DateTime, IsWrittenByPattern) {
    DateTime time(2025, 3, 7, 14, 5, 9);
    Culture american{.shortDate = "M/d/yyyy", .shortTime = "h:mm tt"};
    EXPECT_EQ(ToText(time, "yyyy-MM-dd HH-mm-ss"), "2025-03-07 14-05-09");
    EXPECT_EQ(Format("{0:dd.MM} - {1:dd.MM}", time, time + TimeSpan::FromDays(30)), "07.03 - 06.04");
    EXPECT_EQ(ToText(time), "03/07/2025 14:05:09");
    EXPECT_EQ(Format(american, "{0:d}    {0:t}", time), "3/7/2025    2:05 PM");
    EXPECT_EQ(Format(Culture::Russian(), "{0:d} {0:t}", time), "07.03.2025 14:05");
    EXPECT_EQ(ToText(DateTime(2025, 1, 1), "h"), "12");
}

TEST(TimeSpan, HasPartsAndTotals) {
    TimeSpan span(1, 2, 30, 5);
    EXPECT_EQ(Format("{0} {1} {2} {3}", span.Days(), span.Hours(), span.Minutes(), span.Seconds()), "1 2 30 5");
    EXPECT_EQ((-span).Minutes(), -30);
    EXPECT_EQ(span.TotalSeconds(), 95405);
    EXPECT_EQ(TimeSpan(5555, 0, 0, 0) / 1.0, TimeSpan(5555, 0, 0, 0));
    EXPECT_EQ(TimeSpan::FromSeconds(0.1f).Ticks(), 1000000);
    EXPECT_EQ(TimeSpan::FromHours(1) * 1.5 / TimeSpan::FromMinutes(1), 90);
}

TEST(TimeSpan, NeverHoldsWhatIsNoLength) {
    EXPECT_THROW(TimeSpan::FromSeconds(NAN), ArgumentOutOfRange);
    EXPECT_THROW(TimeSpan(1, 0, 0, 0) / 0, ArgumentOutOfRange);
    EXPECT_THROW(TimeSpan::FromDays(1e9), ArgumentOutOfRange);
    EXPECT_THROW(TimeSpan(INT32_MAX, 0, 0, 0), ArgumentOutOfRange);
    EXPECT_THROW(TimeSpan(INT64_MAX) + TimeSpan(1), ArgumentOutOfRange);
    EXPECT_THROW(-TimeSpan(INT64_MIN), ArgumentOutOfRange);
}

}  // namespace
}  // namespace dawn

/*
 * Checks arithmetic on times of day that wrap at midnight, ranges that cross it, and the choice of
 * a random moment within a range.
 */
#include "framework/time/IntradayTime.h"

#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "engine/random/Random.h"

namespace dawn {
namespace {

using T = IntradayTime;

TEST(IntradayTime, GoesAroundTheClock) {
    EXPECT_EQ((T{23, 30} + T{1, 0}), (T{0, 30}));
    EXPECT_EQ((T{6, 0} - T{22, 0}), (T{8, 0}));
    EXPECT_EQ((T{5, 0} - T{5, 0}), T::Midnight);
    EXPECT_EQ((T::Midnight - T{22, 0}), (T{2, 0}));
    // Midnight less itself is a whole day, whereas 5:00 less itself is nothing.
    EXPECT_EQ((T::Midnight - T::Midnight), T::TwentyFourHours);
    // A full day of 1440 minutes is the most that is accepted, and it wraps to midnight.
    EXPECT_EQ(T::FromMinutes(1440), T::Midnight);
    EXPECT_THROW(T::FromMinutes(1441), ArgumentError);
    EXPECT_EQ(T::TimeInTheMiddle({22, 0}, {0, 0}), (T{23, 0}));
    EXPECT_EQ(T::TimeInTheMiddle({22, 0}, {6, 0}), (T{2, 0}));
    EXPECT_EQ((T{7, 5}.ToString()), "7:5");
    EXPECT_EQ((T{6, 0}.ZClockAngle()), -90);
}

TEST(IntradayTime, RangesMayGoOverMidnight) {
    struct Case {
        T time, start, finish;
        bool isWithin;
    };
    // The start belongs to a range and the finish does not: 5:59 is within 22:00 to 6:00, but 6:00
    // is outside. Where both are equal, just that one time is within.
    const Case cases[] = {
        {{23, 0}, {22, 0}, {6, 0}, true}, {{5, 59}, {22, 0}, {6, 0}, true},  {{6, 0}, {22, 0}, {6, 0}, false},
        {{6, 0}, {6, 0}, {22, 0}, true},  {{22, 0}, {6, 0}, {22, 0}, false}, {{6, 0}, {6, 0}, {6, 0}, true},
        {{7, 0}, {6, 0}, {6, 0}, false},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(IsTimeWithinRange(c.time, c.start, c.finish), c.isWithin) << c.time.ToString();
        EXPECT_EQ(IsTimeWithinRange(c.time.ToTimeSpan(), c.start.ToTimeSpan(), c.finish.ToTimeSpan()), c.isWithin);
    }
}

TEST(IntradayTime, ChanceLeavesOutTheEnd) {
    // The scripted number is 6:00:59 in seconds, the last second before the range ends.
    Random::Engine().Script({6 * 3600 + 59});
    EXPECT_EQ((T{6, 0}.RandomInRange({6, 1})), TimeSpan(0, 6, 0, 59));
    EXPECT_EQ((T{6, 0}.RandomInRange({6, 0})), TimeSpan(0, 6, 0, 0));
}

}  // namespace
}  // namespace dawn

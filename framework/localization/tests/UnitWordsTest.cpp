#include "framework/localization/UnitWords.h"

#include <gtest/gtest.h>

#include "engine/system/DateTime.h"

namespace dawn {

TEST(TwoSectionsTime, ShowsTheLargestUnitAndTheOneBelow) {
    struct Case {
        TimeSpan time;
        const char *shown, *withoutZero, *writtenOut;
    };
    for (const Case& c : {
             Case{{1, 5, 0, 0}, "1d 05h", "1d 05h", "1 day 05 hours"},
             {{1, 0, 5, 0}, "1d 00h", "1d", "1 day 00 hours"},
             {{0, 1, 1, 0}, "1h 01m", "1h 01m", "1 hour 01 minutes"},
             {{0, 3, 7, 59}, "3h 07m", "3h 07m", "3 hours 07 minutes"},
             {{0, 0, 2, 0}, "2m 00s", "2m", "2 minutes 00 s"},
             {{0, 0, 0, 45}, "45s", "45s", "45 s"},
             {{0, 0, 0, 0}, "0s", "0s", "0 s"},
         }) {
        EXPECT_EQ(TwoSectionsTime(c.time), c.shown);
        EXPECT_EQ(TwoSectionsTime(c.time, false), c.withoutZero);
        EXPECT_EQ(TwoSectionsTime(c.time, true, false), c.writtenOut);
    }
}

}  // namespace dawn

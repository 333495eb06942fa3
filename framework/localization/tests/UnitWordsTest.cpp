/*
 * Checks countdowns in the built-in English words, then the number signs read from a sample
 * number. Both tests depend on the same current words, so the one that changes them puts the
 * defaults back.
 */
#include "framework/localization/UnitWords.h"

#include <gtest/gtest.h>

#include "engine/system/DateTime.h"
#include "engine/text/Format.h"

namespace dawn {

TEST(TwoSectionsTime, ShowsTheLargestUnitAndTheOneBelow) {
    struct Case {
        TimeSpan time;
        const char *shown, *withoutZero, *writtenOut;
    };
    for (const Case& c : {
             // The first element names its type, from which the list's type is deduced; the rest
             // can then be bare braces.
             Case{{1, 5, 0, 0}, "1d 05h", "1d 05h", "1 day 05 hours"},
             {{1, 0, 5, 0}, "1d 00h", "1d", "1 day 00 hours"},
             {{0, 1, 1, 0}, "1h 01m", "1h 01m", "1 hour 01 minutes"},
             {{0, 3, 7, 59}, "3h 07m", "3h 07m", "3 hours 07 minutes"},
             {{0, 0, 2, 0}, "2m 00s", "2 min", "2 minutes 00 s"},
             {{0, 0, 0, 45}, "45s", "45s", "45 s"},
             {{0, 0, 0, 0}, "0s", "0s", "0 s"},
         }) {
        EXPECT_EQ(TwoSectionsTime(c.time), c.shown);
        EXPECT_EQ(TwoSectionsTime(c.time, false), c.withoutZero);
        EXPECT_EQ(TwoSectionsTime(c.time, true, false), c.writtenOut);
    }
}

TEST(UnitWords, NumbersAreWrittenLikeTheOneThatIsShown) {
    const auto written = [](const char* number) {
        UnitWords words;
        words.number = number;
        UnitWords::SetCurrent(words);
        const std::string text =
            ToText(1049, "N0", UnitWords::Numbers()) + " " + ToText(3.5f, "0.#", UnitWords::Numbers());
        UnitWords::SetCurrent({});
        return text;
    };
    EXPECT_EQ(written("1,234.5"), "1,049 3.5");
    // The plain space comes back as a no-break one, so the number isn't split between lines.
    EXPECT_EQ(written("1 234,5"), "1\u00a0049 3,5");
    EXPECT_EQ(written("1234.5"), "1049 3.5");
}

}  // namespace dawn

#include <gtest/gtest.h>

#include "framework/core/ArrayExtensions.h"
#include "framework/core/MathHelper.h"
#include "framework/core/StringExtensions.h"

namespace dawn {

TEST(Extensions, StepThroughAListInACircle) {
    const std::vector<char> list{'a', 'b', 'c'};
    struct Case { char current, next, previous; };
    for (auto [current, next, previous] : {Case{'a', 'b', 'c'}, {'c', 'a', 'b'}, {'x', 'a', 'a'}}) {
        EXPECT_EQ(NextOrFirst(list, current), next) << current;
        EXPECT_EQ(PreviousOrLast(list, current), previous) << current;
    }
    EXPECT_EQ(NextOrFirst({}, 5), 0);
}

TEST(Extensions, NamesBecomeAnalyticsNames) {
    for (auto [name, converted] : {std::pair("ModuleLevel", "module_level"), {"HTTPTime", "h_t_t_p_time"},
                                   {"Already_lower", "already_lower"}, {"", ""}}) {
        EXPECT_EQ(ConvertToUnderscore(name), converted);
    }
}

TEST(Extensions, MeasureTheWidestSide) {
    for (auto [size, volume] : {std::pair(Vector3{1, 2, 3}, 6), {{3, 1, 2}, 6}, {{2, 3, 1}, 6}, {{2, 2, 5}, 4}}) {
        EXPECT_EQ(TwoDimensionFakeVolume(size), volume);
    }
    EXPECT_EQ(Remap(15, 0, 10, 100, 200), 250);
}

}  // namespace dawn

/*
 * Runs the walk at three stages of the game, each with its own city, levels and language, and
 * compares the reported mistakes with an empty set, so a failure lists them.
 */
#include "game/app/tests/WalkTest.h"

namespace dawn {
namespace {

TEST_P(WalkTest, NoSeamIsSeen) {
    Begin(GetParam());
    Walk();
    EXPECT_EQ(mistakes, std::set<std::string>());
}

INSTANTIATE_TEST_SUITE_P(All, WalkTest,
                         testing::Values(Stage{"FirstHour", 1, "", 0.2f, "en"},
                                         Stage{"FirstWeek", 2, "SecondCity", 0.4f, "ru"},
                                         Stage{"ThirdMonth", 4, "FourthCity", 0.7f, "ru"}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace dawn

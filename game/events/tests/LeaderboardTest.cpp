/*
 * Checks value functions that shift time, a table that goes in steps, and the reading of
 * leaderboard data in an older form. The functions are built on a clock, so a result shows
 * directly which time reached the last part.
 */
#include "game/events/Leaderboard.h"

#include <gtest/gtest.h>

#include "framework/core/SaveStream.h"

namespace dawn {

// A function that gives the time that it is asked for.
static FunctionConfig Clock() { return std::make_shared<LinearFunctionConfig>(1, 0); }

TEST(ValueFunctionsTest, BoostsAndPausesShiftWhatFollows) {
    // At 190 the boost is over and passes on 190 + 50 = 240. The pause from 200 to 230 is then
    // over too and takes off its 30, which leaves 210. At 179 the pause sees 229 and still stands
    // at 200.
    auto pause = std::make_shared<SequenceFunctionFreezeConfig>(Clock(), 200, 30);
    pause->next = Clock();
    auto boost = std::make_shared<SequenceFunctionBoostConfig>(Clock(), 100, 50);
    boost->next = pause;
    for (const auto& [time, value] : std::initializer_list<std::pair<int, int>>{
             {99, 99}, {100, 150}, {149, 199}, {150, 200}, {179, 200}, {180, 200}, {190, 210}}) {
        EXPECT_EQ(FunctionsProcessor().Evaluate(*boost, time).AsInt(), value) << time;
    }
    // The same call writes and reads, so `loaded` starts empty and is filled from the bytes, chain
    // included.
    FunctionConfig saved = boost, loaded;
    const std::string bytes = SaveStream::Write(3000, [&](SaveStream& s) { SaveFunction(s, saved); });
    SaveStream::Read(bytes, 3000, [&](SaveStream& s) { SaveFunction(s, loaded); });
    EXPECT_EQ(FunctionsProcessor().Evaluate(*loaded, 190).AsInt(), 210);
}

TEST(ValueFunctionsTest, ATableGoesInSteps) {
    TableFunctionConfig table;
    table.tableData = {{0, 5}, {60, 9}, {120, 20}};
    for (const auto& [time, value] :
         std::initializer_list<std::pair<int, int>>{{-1, 5}, {59, 5}, {60, 9}, {119, 9}, {120, 20}, {10000, 20}}) {
        EXPECT_EQ(FunctionsProcessor().Evaluate(table, time).AsInt(), value) << time;
    }
}

TEST(LeaderboardTest, AnOldTableIsReadAndForgotten) {
    const std::string bytes = SaveStream::Write(2000, [](SaveStream& s) {
        int place = 7, rows = 2, number = 1;
        double fraction = 0.5;
        s(place, rows, number, number, number, number, number, number, fraction, fraction, fraction, fraction);
        s(place);  // what comes next
    });
    SaveStream::Read(bytes, 2000, [](SaveStream& s) {
        LeaderboardStatus status;
        int next = 0;
        status.Save(s);
        // Gets 7 only if the status read exactly the old bytes, no more and no fewer.
        s(next);
        EXPECT_EQ(status.lastPlayerPlace, 7);
        EXPECT_TRUE(status.isInProgress);
        EXPECT_EQ(next, 7);
    });
}

}  // namespace dawn

/*
 * Checks which window of a repeating event is picked for a given moment, with its number, start
 * and finish.
 */
#include <gtest/gtest.h>

#include "game/events/EventSettings.h"

namespace dawn {

TEST(EventScheduleTest, TheNextWindowIsTheFirstThatIsNotOver) {
    EventTimeSettings weekly;
    weekly.year = 2024;
    weekly.month = 5;
    weekly.startTime = {6, 10};
    weekly.finishTime = {9, 10};
    EventTimeSettings broken = weekly;  // ends before it begins, and has no interval
    broken.finishTime = {1, 10};
    broken.eventInterval = 0;
    struct Case {
        const EventTimeSettings& settings;
        DateTime now;
        bool skipActive;
        int number;
        DateTime start, finish;
    };
    // Window 0 begins on 6 May at 10:00 and the others follow seven days apart. On 20 May, 14 days
    // on, number 2 is running, and skipping the active one gives 3. On 9 May at 10:00 window 0
    // finishes at that very moment and counts as over, so 1 is next. The broken settings are
    // expected to give the same window 1 as the weekly ones.
    for (const Case& one : std::initializer_list<Case>{
             {weekly, {2024, 5, 20, 12, 0}, false, 2, {2024, 5, 20, 10, 0}, {2024, 5, 23, 10, 0}},
             {weekly, {2024, 5, 20, 12, 0}, true, 3, {2024, 5, 27, 10, 0}, {2024, 5, 30, 10, 0}},
             {weekly, {2024, 5, 25, 0, 0}, true, 3, {2024, 5, 27, 10, 0}, {2024, 5, 30, 10, 0}},
             {weekly, {2024, 5, 9, 10, 0}, false, 1, {2024, 5, 13, 10, 0}, {2024, 5, 16, 10, 0}},
             {weekly, {2020, 1, 1, 0, 0}, false, 0, {2024, 5, 6, 10, 0}, {2024, 5, 9, 10, 0}},
             {broken, {2024, 5, 13, 12, 0}, false, 1, {2024, 5, 13, 10, 0}, {2024, 5, 16, 10, 0}},
         }) {
        const EventWindow window = one.settings.NextWindow(one.now, one.skipActive);
        EXPECT_EQ(window.number, one.number) << one.now.Ticks();
        EXPECT_EQ(window.start, one.start) << one.now.Ticks();
        EXPECT_EQ(window.finish, one.finish) << one.now.Ticks();
    }
}

}  // namespace dawn

/*
 * Keeps a fixed table of visiting patterns and finds one by its name. The table is static, so the
 * reference that is handed out stays valid while the program runs.
 */
#include "player/course/Habits.h"

#include "engine/base/Errors.h"

namespace dawn {

const Habit& Habit::Named(const std::string& name) {
    using Visits = std::vector<Visit>;
    // The first evening is long, for the game is new. At weekends he has other plans.
    static const Visits evening{{0, 75}}, weekend{{10.5, 10}, {21, 12}};
    // Hours are decimal: 7.8 is 7:48, and its 6 minutes last until 7:54.
    static const Visits weekday{{7.8, 6}, {12.5, 5}, {17.6, 8}, {20.2, 14}, {22.6, 4}};
    static const Visits roundTheClock{{1, 6}, {7, 9}, {13, 8}, {19, 14}};
    static const Visits glances{{7.8, 4.5}, {10, 2}, {12.5, 4.5}, {15, 3}, {17.6, 4.5}, {20.2, 4.5}, {22.6, 2}};
    static const Habit habits[] = {
        {"usual", evening, weekday, weekend},
        {"never-away", {{0, 75}, {7, 9}, {13, 8}, {19, 14}}, roundTheClock, roundTheClock},
        {"short-visits", {{0, 4.5}, {1, 4.5}, {2, 4.5}, {4, 4.5}, {6, 4.5}, {8, 4.5}}, glances, glances},
        {"quits-lessons", evening, weekday, weekend, true},
    };
    std::string all;
    for (const Habit& habit : habits) {
        // Names are gathered only up to a match, so `all` is complete just when nothing fitted,
        // for the error below.
        if (name.empty() || name == habit.name) return habit;
        all += " " + habit.name;
    }
    throw ArgumentError("--habit", "there are only these:" + all);
}

}  // namespace dawn

#pragma once

#include <string>
#include <vector>

namespace dawn {

// How somebody lives with the game.
struct Habit {
    // When he comes, from the day's beginning on, and for how long.
    struct Visit {
        double hour, minutes;
    };
    std::string name;
    std::vector<Visit> firstDay, weekday, weekend;
    bool quitsInLessons = false;  // and starts the game again a minute later

    // Raises ArgumentError for a name that none has. Without a name it is the usual one.
    static const Habit& Named(const std::string& name);
};

}  // namespace dawn

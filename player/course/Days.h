#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "player/course/Habits.h"

namespace dawn {

// The automated player lives with the game for so many days: some visits a day, as is his habit. How far he
// has come is printed for each week. False when the game logged an error, a lesson gave its gift twice, or when nothing
// went on for days. `after` says how many seconds of his life lie in the saves already, `events` which file gets what
// is sent to analytics.
bool PlayDays(int days, const Habit& habit, const std::string& dataFolder, std::optional<uint64_t> seed,
              double after = 0, const std::string& events = "");

}  // namespace dawn

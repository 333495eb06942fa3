#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace dawn {

// The automated player lives with the game for so many days: some visits a day, nights and weekends away. How far he
// has come is printed for each week. False when the game logged an error, or when nothing went on for days. `after`
// says how many seconds of his life lie in the saves already, `events` which file gets what is sent
// to analytics.
bool PlayDays(int days, const std::string& dataFolder, std::optional<uint64_t> seed, double after = 0,
              const std::string& events = "");

}  // namespace dawn

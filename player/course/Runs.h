#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace dawn {

// The automated player goes down to the sea floor twenty times, as a person who looks in every half hour. How far he
// gets the first, the fifth and the last time is printed, and all that he has learnt by then. False when he was stuck,
// or when the game logged an error.
bool PlayRuns(const std::string& dataFolder, std::optional<uint64_t> seed);

}  // namespace dawn

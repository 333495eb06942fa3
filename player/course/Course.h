#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace dawn {

// The automated player goes through the first city, from a new game to the arrival in the next one. It restarts the
// game twice and stays away for a night. What it has come to is printed as time goes by. False when it was stuck, or
// when the game logged an error.
bool PlayCourse(const std::string& dataFolder, std::optional<uint64_t> seed);

}  // namespace dawn

#pragma once

#include <string>

namespace dawn {

// For those who balance: all that is sold and won, and what it is worth in gems to the players of the saved games in
// that folder. Their names say when they go on: after-8d.sve.
void PrintWorth(const std::string& folder);

}  // namespace dawn

#pragma once

#include <string>

#include "game/resources/CurrencyInstance.h"

namespace dawn {

// Says why no saving would ever pay that price: the store is too small for it. Empty where it isn't.
std::string WhyNeedsLargerStore(const SingleCurrencyInstance& price);

// Writes what the player has, beside what he needs. It reads as less where it is less, also if both round to the same.
std::string ShownBeside(BigNumber owned, BigNumber needed);

}  // namespace dawn

#pragma once

#include <string>

#include "game/resources/CurrencyInstance.h"

namespace dawn {

// Why no saving would ever pay that price: the store is too small for it. Empty where it isn't.
std::string WhyNeedsLargerStore(const SingleCurrencyInstance& price);
// Says how much the player still needs.
std::string HowMuchIsMissing(const SingleCurrencyInstance& price);

// What the player has, beside what he needs. It reads as less where it is less, though both may round to the same.
std::string ShownBeside(BigNumber owned, BigNumber needed);

}  // namespace dawn

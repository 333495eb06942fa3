#pragma once

#include <string>

#include "game/resources/CurrencyInstance.h"

namespace dawn {

class ModuleController;

// What the generator loses by it when the player pays that, perhaps for a module's level: what it burns today, or its
// own next level, unless he pays for the generator itself. Or that no store of the city holds so much. For the panel
// where he pays; empty while there is enough for both, or while something else has to come before he can pay.
std::string WhatIsLeftAfter(const CurrencyInstance& price, const ModuleController* built = nullptr, bool canPay = true);
inline std::string WhatIsLeftAfter(const SingleCurrencyInstance& price, const ModuleController* built = nullptr) {
    return WhatIsLeftAfter(CurrencyInstance(price.type, price.amount), built);
}
// Says the same in a small line that stands below other words.
std::string LineOfWhatIsLeft(const SingleCurrencyInstance& price);

}  // namespace dawn

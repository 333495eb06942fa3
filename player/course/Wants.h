#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "game/resources/CurrencyInstance.h"

namespace dawn {

// All that the player of a city could spend something on now: levels, drinks, skills, troops, and what the generator
// burns. Where he can pay for two of them, and not for all, he has to choose.
class Wants {
public:
    Wants();
    // The currencies that he has to divide.
    std::vector<Currency> Contested() const;

private:
    void Add(const SingleCurrencyInstance& price);

    struct Wanted {
        int payable = 0;
        BigNumber amount;
    };
    OrderedMap<Currency, Wanted> wanted;
};

}  // namespace dawn

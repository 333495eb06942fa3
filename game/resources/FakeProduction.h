#pragma once

#include "game/resources/CurrencyProviders.h"

namespace dawn {

// What a city would make if somebody stood at every place.
struct CurrencyFakeProductionInfo {
    float fakeIncome = 0;  // per second
    int fakeAmount = 0;    // only for food: what is there when everybody has brought some
};

using CurrencyFakeProductionProvider = Provider<CurrencyFakeProductionInfo>;
using ICurrencyFakeProductionInfo = ISubProvider<CurrencyFakeProductionInfo>;

inline CurrencyFakeProductionInfo Fake(Currency currency) {
    return CurrencyFakeProductionProvider::Get().Get(currency);
}

}  // namespace dawn

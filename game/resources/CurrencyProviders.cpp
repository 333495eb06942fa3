/*
 * Finds a currency's store or income by asking the registered providers at each call.
 */
#include "game/resources/CurrencyProviders.h"

namespace dawn {

Found<ICurrencyData> Data(Currency currency) { return CurrencyProvider::Get().Get(currency); }
CurrencyIncomeInfo Income(Currency currency) { return CurrencyIncomeProvider::Get().Get(currency); }

}  // namespace dawn

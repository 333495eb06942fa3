/*
 * Gives currencies their names for analytics and moves numbers saved under an older numbering to
 * the present one. Names with no special case are derived from the enum's own.
 */
#include "game/resources/Currency.h"

#include <utility>

#include "framework/core/StringExtensions.h"

namespace dawn {

std::string AnalyticsName(Currency currency) {
    if (static_cast<int32_t>(currency) < 0) return "";  // of a reward that is none, such as the skin of a module
    switch (currency) {
        case Currency::CardLevelResource: return "nitra";
        case Currency::CardStarLevelResource: return "ruli";
        case Currency::RaidBeer: return "beer";
        case Currency::WaterSkipSmall: return "water_box_small";
        case Currency::WaterSkipMedium: return "water_box_medium";
        case Currency::WaterSkipBig: return "water_box_big";
        case Currency::OilSkipSmall: return "oil_box_small";
        case Currency::OilSkipMedium: return "oil_box_medium";
        case Currency::OilSkipBig: return "oil_box_big";
        case Currency::NitraSkipSmall: return "nitra_box_small";
        case Currency::NitraSkipMedium: return "nitra_box_medium";
        case Currency::NitraSkipBig: return "nitra_box_big";
        case Currency::EventGamblingResource: return "event_mushroom";
        case Currency::TimeSkip0: return "supply_box_small";
        case Currency::TimeSkip1: return "supply_box_medium";
        case Currency::TimeSkip2: return "supply_box_big";
        case Currency::TimeSkipSuperSmall: return "supply_box_super_small";
        default: return ConvertToUnderscore(NameOf(currency));
    }
}

// Water and oil leave gaps at 0 and 3, and the others move down to close them: 1 becomes 0, 4
// becomes 2, 11 becomes 9. Apply this just once to an old value: a former 1 becomes 0, and a
// second pass would turn that into Water.
Currency FixedAfterWaterOilShift(Currency currency) {
    int value = static_cast<int>(currency);
    if (value == 0) return Currency::Water;
    if (value == 3) return Currency::Oil;
    if (IsBetween(currency, 1, 2)) return static_cast<Currency>(value - 1);
    if (IsBetween(currency, 4, 11)) return static_cast<Currency>(value - 2);
    return currency;
}

bool FixAfterWaterOilShift(Currency& currency) {
    // The new value is computed from the old one before exchange overwrites it. Each value from 0
    // to 11 changes, so false means that it was outside the old range.
    const Currency before = std::exchange(currency, FixedAfterWaterOilShift(currency));
    return currency != before;
}

}  // namespace dawn

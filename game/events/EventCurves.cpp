/*
 * Computes prices that depend on a level and lets a balance modifier, if there is one, adjust
 * equipment costs.
 */
#include "game/events/EventCurves.h"

#include "game/resources/BalanceModifier.h"

namespace dawn {

BigNumber BadassProgressiveValue::Get(int level) const {
    const auto x = static_cast<float>(xSettings.Get(level)), y = useY ? static_cast<float>(ySettings.Get(level)) : 1;
    const int z = zSettings.Get(level);
    // Odd z lowers the value and even z raises it, less each time if fade is below 1: amp 0.2 and
    // fade 0.5 give the factors 0.8, 1.1 and 0.95 for z = 1, 2 and 3.
    const float wave = (z % 2 == 0 ? 1.0f : -1.0f) * amp * Pow(fade, static_cast<float>(z - 1));
    const float growth = BigNumber(modMin + modAdd * Pow(1 - x / limX, pow)).AsFloat();
    // At x = 1 the exponent is zero, so growth has no effect yet.
    const BigNumber value = BigNumber(y) * BigNumber(1 + wave) * BigNumber(base) * BigNumber(Pow(growth, x - 1));
    return round ? SteppedProgressiveValue::Round(value) : value;
}

void BadassProgressiveValue::Describe(Fields& fields) {
    FIELDS(base, modMin, modAdd, limX, pow, amp, fade, xSettings, useY, ySettings, zSettings, round);
}

void SelectableProgressiveValue::Describe(Fields& fields) { FIELDS(isEventFormula, value, eventValue); }

SingleCurrencyInstance EventCostInfo::Get(int level) const {
    SingleCurrencyInstance cost(resource, progression->Get(level));
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->ModifyPropertyCost(cost) : cost;
}

void EventCostInfo::Describe(Fields& fields) {
    FIELDS(resource);
    // Get follows this handle without a check.
    FIELD(progression, Required());
}

}  // namespace dawn

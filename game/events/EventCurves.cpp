#include "game/events/EventCurves.h"

#include "game/resources/BalanceModifier.h"

namespace dawn {

BigNumber BadassProgressiveValue::Get(int level) const {
    const auto x = static_cast<float>(xSettings.Get(level)), y = useY ? static_cast<float>(ySettings.Get(level)) : 1;
    const int z = zSettings.Get(level);
    const float wave = (z % 2 == 0 ? 1.0f : -1.0f) * amp * Pow(fade, static_cast<float>(z - 1));
    const float growth = BigNumber(modMin + modAdd * Pow(1 - x / limX, pow)).AsFloat();
    const BigNumber value = BigNumber(y) * BigNumber(1 + wave) * BigNumber(base) * BigNumber(Pow(growth, x - 1));
    return round ? SteppedProgressiveValue::Round(value) : value;
}

void BadassProgressiveValue::Describe(Fields& fields) {
    fields.Add("base", base);
    fields.Add("modMin", modMin);
    fields.Add("modAdd", modAdd);
    fields.Add("limX", limX);
    fields.Add("pow", pow);
    fields.Add("amp", amp);
    fields.Add("fade", fade);
    fields.Add("xSettings", xSettings);
    fields.Add("useY", useY);
    fields.Add("ySettings", ySettings);
    fields.Add("zSettings", zSettings);
    fields.Add("round", round);
}

void SelectableProgressiveValue::Describe(Fields& fields) {
    fields.Add("isEventFormula", isEventFormula);
    fields.Add("value", value);
    fields.Add("eventValue", eventValue);
}

SingleCurrencyInstance EventCostInfo::Get(int level) const {
    SingleCurrencyInstance cost(resource, progression->Get(level));
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->ModifyPropertyCost(cost) : cost;
}

void EventCostInfo::Describe(Fields& fields) {
    fields.Add("resource", resource);
    fields.Add("progression", progression, Required());
}

}  // namespace dawn

/*
 * Scales costs by the factors of a location. A composite cost is split into its parts, and each
 * plain one goes through the virtual overload, so a derived service changes it without handling
 * composites itself.
 */
#include "game/resources/BalanceModifier.h"

namespace dawn {

CurrencyInstance IBalanceModifierService::ModifyModuleCost(const CurrencyInstance& cost) const {
    CurrencyInstance modified;
    for (const auto& one : cost.Currencies()) {
        // Compares the exact type: a part of a derived class is appended unchanged.
        if (typeid(*one) == typeid(SingleCurrencyInstance)) modified.Add(ModifyModuleCost(*one));
        else modified.Append(one);
    }
    return modified;
}

void FactorsModifierSettings::Describe(Fields& fields) {
    FIELDS(locationFactor, resourceFactors, oilFactor, constructionTimeFactor);
}

float FactorsBalanceModifierService::FactorOf(Currency currency) const {
    const float* own = settings.resourceFactors.Find(currency);
    // With a location factor of 3 and an own factor of 2, a price is multiplied by 1.5.
    return own ? settings.locationFactor / *own : 1;
}

SingleCurrencyInstance FactorsBalanceModifierService::ModifyModuleCost(SingleCurrencyInstance cost) const {
    // Unlisted currencies skip the conversion to a whole number, which a factor of 1 would not
    // spare them.
    if (settings.resourceFactors.Contains(cost.type)) {
        cost.amount = static_cast<float>((cost.amount * FactorOf(cost.type)).AsLong());
    }
    return cost;
}

float FactorsBalanceModifierService::GetModifiedValueForCostInfo(float baseValue, Currency currency) const {
    return baseValue * FactorOf(currency);
}

BigNumber FactorsBalanceModifierService::GetModifiedValueForUniversalCostInfo(BigNumber cost, Currency currency) const {
    return cost * FactorOf(currency);
}

}  // namespace dawn

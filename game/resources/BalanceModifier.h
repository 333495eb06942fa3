#pragma once

#include <optional>

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/Component.h"
#include "game/numbers/BigNumber.h"
#include "game/resources/CurrencyInstance.h"

namespace dawn {

enum class RefContext : int32_t;
enum class SkillType : int32_t;

// All cities share the same tables of prices and times. What the loaded one makes of them goes through this service:
//
//     if (auto* modifier = ServicesRegistry::Get<IBalanceModifierService>()) time =
//     modifier->GetConstructionTime(time);
//
// A modifier that has nothing to say to a figure leaves it as it is.
class IBalanceModifierService {
public:
    virtual ~IBalanceModifierService() = default;

    virtual SingleCurrencyInstance ModifyHeroUpgradeCost(SingleCurrencyInstance cost) const { return cost; }
    virtual SingleCurrencyInstance ModifyModuleCost(SingleCurrencyInstance cost) const { return cost; }
    CurrencyInstance ModifyModuleCost(const CurrencyInstance& cost) const;
    virtual float GetConstructionTime(float time) const { return time; }
    virtual float GetOilRequired(float oilRequired) const { return oilRequired; }
    // Changes the base value of a row in a property's table.
    virtual float GetModifiedValueForCostInfo(float baseValue, Currency currency) const { return baseValue; }
    virtual BigNumber GetModifiedValueForUniversalCostInfo(BigNumber cost, Currency currency) const { return cost; }
    virtual SingleCurrencyInstance ModifyPropertyCost(SingleCurrencyInstance cost) const { return cost; }
    virtual int GetSkillCost(SkillType type, int cost) const { return cost; }
    virtual int GetHeroLevelForSlot(int requiredLevel) const { return requiredLevel; }
    virtual float GetProductionTime(float baseValue, Currency currency, RefContext module) const { return baseValue; }
    virtual BigNumber GetProductionAmount(BigNumber baseValue, Currency currency, RefContext module) const {
        return baseValue;
    }
};

// The factors of a regular city. Without these settings, nothing is changed.
struct FactorsModifierSettings {
    float locationFactor = 1;
    // Prices in these currencies are multiplied by the location's factor and divided by their own. Others stay.
    OrderedMap<Currency, float> resourceFactors;
    float oilFactor = 1, constructionTimeFactor = 1;

    void Describe(Fields& fields);
};

class FactorsBalanceModifierService : public IBalanceModifierService {
public:
    explicit FactorsBalanceModifierService(const FactorsModifierSettings& settings) : settings(settings) {}

    using IBalanceModifierService::ModifyModuleCost;
    SingleCurrencyInstance ModifyModuleCost(SingleCurrencyInstance cost) const override;
    float GetConstructionTime(float time) const override { return time * settings.constructionTimeFactor; }
    float GetOilRequired(float oilRequired) const override { return oilRequired * settings.oilFactor; }
    float GetModifiedValueForCostInfo(float baseValue, Currency currency) const override;
    BigNumber GetModifiedValueForUniversalCostInfo(BigNumber cost, Currency currency) const override;

private:
    // The factor for that currency; 1 where there is none.
    float FactorOf(Currency currency) const;

    const FactorsModifierSettings settings;
};

struct BalanceModifierSettings : SettingsComponent {
    std::optional<FactorsModifierSettings> factors;
    void Describe(Fields& fields) override { FIELDS(factors); }
};

}  // namespace dawn

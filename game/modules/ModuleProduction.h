#pragma once

#include <vector>

#include "engine/reactive/Stream.h"
#include "game/resources/CurrencyInstance.h"

// What modules make and use: in one cycle, and per minute.
namespace dawn {

class MainModuleController;
class ModuleController;
class WorkModuleController;

using CurrencyAmounts = std::vector<SingleCurrencyInstance>;
// The first amount that is of this currency, or zero.
BigNumber AmountOf(Currency currency, const CurrencyAmounts& amounts);

class IProductionProvider {
public:
    virtual ~IProductionProvider() = default;
    virtual ModuleController* Module() const = 0;
    virtual std::vector<Currency> ResourcesProduced() const = 0;
    // What so many workers make in one cycle.
    virtual CurrencyAmounts ProductionResources(int workers, bool withRespectToCap) const = 0;
    virtual CurrencyAmounts ProductionPerMinute() const = 0;
    virtual Stream<Unit> OnProductionChanged() const = 0;
};

class IConsumptionProvider {
public:
    virtual ~IConsumptionProvider() = default;
    virtual std::vector<Currency> ResourcesConsumed() const = 0;
    virtual CurrencyAmounts ConsumptionResources(int workers) const = 0;
    virtual CurrencyAmounts ConsumptionPerMinute() const = 0;
    virtual Stream<Unit> OnConsumptionChanged() const = 0;
};

// A module that makes or uses something.
class IProductionModule {
public:
    virtual ~IProductionModule() = default;
    virtual const IProductionProvider* Production() const { return nullptr; }
    virtual const IConsumptionProvider* Consumption() const { return nullptr; }
};

// The mood of the city multiplies what it makes. Whoever knows it registers as this service.
class IProductionModifier {
public:
    virtual ~IProductionModifier() = default;
    virtual BigNumber GetProductionAmount(BigNumber amount) const = 0;
};

class ModuleProductionProvider : public IProductionProvider {
public:
    explicit ModuleProductionProvider(const WorkModuleController& module) : module(module) {}
    ModuleController* Module() const override;
    std::vector<Currency> ResourcesProduced() const override;
    CurrencyAmounts ProductionResources(int workers, bool withRespectToCap) const override;
    // Counts the boosts that run now as well. This is what a finished cycle pays.
    CurrencyAmounts TemporaryProductionResources(int workers, bool withRespectToCap) const;
    CurrencyAmounts CurrentProduction(bool withRespectToCap) const;
    // What totems, the city and its mood make of an amount...
    BigNumber WithFactors(BigNumber amount, Currency type) const;
    // ...and by how much boosts multiply it now.
    float Boost() const;
    CurrencyAmounts ProductionPerMinute() const override;
    Stream<Unit> OnProductionChanged() const override;

private:
    const WorkModuleController& module;
};

class ModuleConsumptionProvider : public IConsumptionProvider {
public:
    explicit ModuleConsumptionProvider(const WorkModuleController& module) : module(module) {}
    std::vector<Currency> ResourcesConsumed() const override;
    CurrencyAmounts ConsumptionResources(int workers) const override;
    CurrencyAmounts CurrentConsumption() const;
    CurrencyAmounts ConsumptionPerMinute() const override;
    Stream<Unit> OnConsumptionChanged() const override;

private:
    const WorkModuleController& module;
};

}  // namespace dawn

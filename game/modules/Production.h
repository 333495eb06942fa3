#pragma once

#include <memory>
#include <vector>

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleProduction.h"
#include "game/resources/ResourceSkin.h"

namespace dawn {

class ModuleController;

// What a city makes or uses of one currency, per minute. Amounts are in the stores.
class ProductionResource : public IResourceSkin {
public:
    explicit ProductionResource(dawn::Currency currency);

    dawn::Currency Currency() const { return currency; }
    bool IsInfinite() const { return dawn::IsInfinite(currency); }
    // Whether a module that makes it is built.
    bool IsUnlocked() const;
    // The first module that makes it, if any.
    ModuleController* Module() const;
    std::string SourceName() const;

    BigNumber Current() const { return data ? data->Amount() : BigNumber::Zero; }
    std::string DisplayedCurrentValue() const { return data ? data->DisplayedValue() : ""; }
    BigNumber Production() const;
    BigNumber Consumption() const;
    BigNumber Balance() const { return Production() - Consumption(); }
    // Tells that the figures have changed, and are to be read again.
    Stream<Unit> OnChanged() const { return onChanged.Stream(); }

    SpriteSource Icon() const override { return dawn::Icon(currency); }
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;
    // Leads to the module.
    Callback<void()> RedirectAction() const override;

    void AddProductionProvider(const IProductionProvider& provider);
    void AddConsumptionProvider(const IConsumptionProvider& provider);

private:
    const dawn::Currency currency;
    ICurrencyData* const data;
    std::vector<const IProductionProvider*> productionProviders;
    std::vector<const IConsumptionProvider*> consumptionProviders;
    Subject<Unit> onChanged;
    Lifetime life;
};

// What a module yields that no list of resources has.
class SimpleResource : public IResourceSkin {
public:
    SimpleResource(dawn::Currency currency, const ModuleController* module) : currency(currency), module(module) {}
    dawn::Currency Currency() const { return currency; }
    SpriteSource Icon() const override { return dawn::Icon(currency); }
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;
    Callback<void()> RedirectAction() const override;

private:
    dawn::Currency currency;
    const ModuleController* module;
};

enum class TopResource { Top1, Top2, Top3 };

// All resources of the loaded city:
//
//     if (ProductionResource* food = ProductionController::Get().TryGetResource(Currency::CenterFood)) ...
class ProductionController : public EntityController, public ICenterPart, public IProductionResources {
public:
    static Found<ProductionController> Current() { return ServicesRegistry::Get<ProductionController>(); }

    // Gathers what all modules make and use, built or not.
    Task<> Load(bool isFirstLoad) override;
    void Unload(bool isCompleted) override;

    // Raises an error when the city has none.
    ProductionResource& GetResource(Currency currency) const;
    ProductionResource* TryGetResource(Currency currency) const;
    // Finds one of the three most advanced resources that are unlocked.
    ProductionResource* TryGetResource(TopResource top) const;
    std::vector<ProductionResource*> GetAvailableResources() const;
    std::vector<ProductionResource*> GetAvailableResourcesExcept(const std::vector<Currency>& currencies) const;

    const IResourceSkin* FindResource(Currency currency) const override { return TryGetResource(currency); }
    std::vector<Currency> MadeNow() const override;

private:
    ProductionResource& GetOrCreate(Currency currency);

    std::vector<std::unique_ptr<ProductionResource>> resources;
    Lifetime loaded;
};

}  // namespace dawn

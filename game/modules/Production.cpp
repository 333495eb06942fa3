/*
 * Keeps one record per currency for the loaded city and sums what its modules make and use per
 * minute. Load first creates records for the known production currencies, then asks the modules
 * for their providers and hooks these to the records. The sums are not stored: each read asks the
 * providers again, and a change in one is passed on through onChanged. Pointers to records last
 * only until Unload, which Load also calls at its start.
 */
#include "game/modules/Production.h"

#include <algorithm>
#include <ranges>

#include "framework/localization/Tokens.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModulePlaces.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"

namespace dawn {

namespace {

std::string DescriptionWithModule(Currency currency, const TokenList& tokens, std::string module) {
    const auto* skin = Skin(currency);
    return skin ? skin->Description(Tokens::Append(tokens, Tokens::Module(std::move(module)))) : "";
}

// Opens what a tap on the module in the city does. None for a module that the player does not see yet.
Callback<void()> OpenAction(const ModuleController* module) {
    if (!module || !(module->IsBuilt() || module->VisibleForConstruction())) return {};
    // The action keeps a handle and resolves it only when it runs, which may be long after this
    // call. The cast is there because the handle is to a module that isn't const.
    const Handle<ModuleController> target(const_cast<ModuleController*>(module));
    return [target] { GoToModule(target.Get()); };
}

}  // namespace

ProductionResource::ProductionResource(dawn::Currency currency) : currency(currency), data(Data(currency)) {
    // A currency without data still gets a record; its current amount then reads as zero and its
    // displayed value as empty.
    if (data) data->Amount().Changes().Subscribe(life, [this] { onChanged.Emit(); });
}

ModuleController* ProductionResource::Module() const {
    for (const auto* provider : productionProviders) {
        if (ModuleController* module = provider->Module()) return module;
    }
    return nullptr;
}

bool ProductionResource::IsUnlocked() const {
    const ModuleController* module = Module();
    return IsInfinite() || (module && module->IsBuilt());
}

std::string ProductionResource::SourceName() const {
    if (const ModuleController* module = Module()) return module->Name();
    // An infinite currency that no module makes has the infinity sign as its source.
    return IsInfinite() ? "∞" : "";
}

BigNumber ProductionResource::Production() const {
    BigNumber sum = 0;
    for (const auto* provider : productionProviders) sum += AmountOf(currency, provider->ProductionPerMinute());
    return sum;
}

BigNumber ProductionResource::Consumption() const {
    BigNumber sum = 0;
    for (const auto* provider : consumptionProviders) sum += AmountOf(currency, provider->ConsumptionPerMinute());
    return sum;
}

std::string ProductionResource::Name() const {
    const auto* skin = Skin(currency);
    return skin ? skin->Name() : NameOf(currency);
}

std::string ProductionResource::Description(const TokenList& tokens) const {
    if (IsInfinite()) return LocalizableText{"{project.infiniteresourcedescription}"}.Localize();
    return DescriptionWithModule(currency, tokens, SourceName());
}

Callback<void()> ProductionResource::RedirectAction() const { return OpenAction(Module()); }

void ProductionResource::AddProductionProvider(const IProductionProvider& provider) {
    // A provider added twice would be summed twice and pass on each change twice.
    if (std::ranges::find(productionProviders, &provider) != productionProviders.end()) return;
    productionProviders.push_back(&provider);
    provider.OnProductionChanged().Subscribe(life, [this] { onChanged.Emit(); });
}

void ProductionResource::AddConsumptionProvider(const IConsumptionProvider& provider) {
    if (std::ranges::find(consumptionProviders, &provider) != consumptionProviders.end()) return;
    consumptionProviders.push_back(&provider);
    provider.OnConsumptionChanged().Subscribe(life, [this] { onChanged.Emit(); });
}

std::string SimpleResource::Name() const {
    const auto* skin = Skin(currency);
    return skin ? skin->Name() : NameOf(currency);
}
std::string SimpleResource::Description(const TokenList& tokens) const {
    return DescriptionWithModule(currency, tokens, module ? module->Name() : "");
}
Callback<void()> SimpleResource::RedirectAction() const { return OpenAction(module); }

// ---- all of them ----

Task<> ProductionController::Load(bool) {
    // Records of an earlier load point to that load's providers, so they go before new ones are
    // gathered.
    Unload(false);
    ServicesRegistry::Register<ProductionController>(loaded, *this);
    ServicesRegistry::Register<IProductionResources>(loaded, *this);
    for (Currency currency : ResourceSkinProvider::Get().Currencies()) {
        if (IsProductionResource(currency)) GetOrCreate(currency);
    }
    // Lowest currency first; TryGetResource(TopResource) walks the list backwards to meet the most
    // advanced ones first.
    std::ranges::stable_sort(resources, {}, [](const auto& resource) { return resource->Currency(); });

    for (ModuleController* module : ICenter::Current()->Modules()) {
        // The canteen is passed over before its providers are asked for, so this loop adds nothing
        // of it to the sums.
        if (module->RefContext() == Places::Module_Canteen) continue;
        const auto* producing = As<IProductionModule>(module);
        if (!producing) continue;
        if (const auto* provider = producing->Consumption()) {
            for (Currency currency : provider->ResourcesConsumed())
                GetOrCreate(currency).AddConsumptionProvider(*provider);
        }
        if (const auto* provider = producing->Production()) {
            for (Currency currency : provider->ResourcesProduced())
                GetOrCreate(currency).AddProductionProvider(*provider);
        }
    }
    return Task<>::From();
}

void ProductionController::Unload(bool) {
    loaded.Renew();
    resources.clear();
}

ProductionResource& ProductionController::GetOrCreate(Currency currency) {
    if (ProductionResource* known = TryGetResource(currency)) return *known;
    // Each record has its own allocation, so references to it stay good while the list grows or is
    // sorted.
    return *resources.emplace_back(std::make_unique<ProductionResource>(currency));
}

ProductionResource* ProductionController::TryGetResource(Currency currency) const {
    for (const auto& resource : resources) {
        if (resource->Currency() == currency) return resource.get();
    }
    return nullptr;
}

ProductionResource& ProductionController::GetResource(Currency currency) const {
    if (ProductionResource* found = TryGetResource(currency)) return *found;
    throw ArgumentError("currency", Format("No {0} resource found.", currency));
}

ProductionResource* ProductionController::TryGetResource(TopResource top) const {
    // Counts the better ones still to pass over. If the currencies that pass the filter have the
    // values 3, 5 and 7, Top1 gives 7 and Top3 gives 3; if only two pass, Top3 finds nothing.
    int better = static_cast<int>(top);
    for (const auto& resource : resources | std::views::reverse) {
        const Currency currency = resource->Currency();
        // What is skipped here takes no rank: the counter goes down only for unlocked currencies
        // up to Oil that are neither water nor oil.
        if (currency > Currency::Oil || IsWaterOrOil(currency) || !resource->IsUnlocked()) continue;
        if (better-- == 0) return resource.get();
    }
    return nullptr;
}

std::vector<ProductionResource*> ProductionController::GetAvailableResources() const {
    return GetAvailableResourcesExcept({});
}

std::vector<ProductionResource*> ProductionController::GetAvailableResourcesExcept(
    const std::vector<Currency>& currencies) const {
    std::vector<ProductionResource*> all;
    for (const auto& resource : resources) {
        const bool isExcepted = std::ranges::find(currencies, resource->Currency()) != currencies.end();
        // An infinite currency is listed even where no module makes it, since IsUnlocked holds for
        // it.
        if (!isExcepted && resource->IsUnlocked()) all.push_back(resource.get());
    }
    return all;
}

std::vector<Currency> ProductionController::MadeNow() const {
    std::vector<Currency> all;
    for (ModuleController* module : ICenter::Current()->Modules()) {
        // Asks the halls themselves, not the records: a hall counts only when it is built and has
        // a worker. Two such halls with the same currency put it in the list twice.
        const auto* hall = IsResourceModule(module->RefContext()) ? As<WorkModuleController>(module) : nullptr;
        if (hall && hall->IsBuilt() && !hall->Workers().IsEmpty()) all.push_back(hall->ProductionCurrency());
    }
    return all;
}

}  // namespace dawn

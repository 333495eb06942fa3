/*
 * Computes what a work module makes and uses, per cycle and per minute. Amounts are worked out
 * anew from the module's state at every call. For a cycle's production, the module's amount passes
 * through WithFactors and an optional cap, then is multiplied by workers and the output's own
 * multiplier, and last by Boost. Consumption takes a simpler path with its own totem factor. The
 * change streams tell listeners when to ask again.
 */
#include "game/modules/ModuleProduction.h"

#include <limits>

#include "game/modules/TemporaryEffects.h"
#include "game/modules/WorkModule.h"
#include "game/resources/BalanceModifier.h"

namespace dawn {

namespace {

float CyclesPerMinute(const WorkModuleController& module) {
    const float time = module.ProductionTime();
    // The time is in seconds: 20 gives 3 cycles. Zero or less would make the division meaningless,
    // so it counts as 6 cycles per minute.
    return time < std::numeric_limits<float>::denorm_min() ? 6 : 60 / time;
}

float FactorOf(const WorkModuleController& module, TotemEffectType effect) {
    return module.Totems().GetEffectValue(effect);
}

BigNumber WithMood(BigNumber amount) {
    const auto* mood = ServicesRegistry::Get<IProductionModifier>();
    // Without a registered mood service the amount stays as it is.
    return mood ? mood->GetProductionAmount(amount) : amount;
}

}  // namespace

BigNumber AmountOf(Currency currency, const CurrencyAmounts& amounts) {
    for (const auto& one : amounts) {
        if (one.type == currency) return one.amount;
    }
    return 0;
}

// The interface gives out a mutable module while the provider holds a const reference, hence the
// cast.
ModuleController* ModuleProductionProvider::Module() const { return const_cast<WorkModuleController*>(&module); }

std::vector<Currency> ModuleProductionProvider::ResourcesProduced() const {
    std::vector<Currency> all;
    for (const auto& output : module.ProductionSettings().info.output) all.push_back(output.type);
    return all;
}

CurrencyAmounts ModuleProductionProvider::ProductionResources(int workers, bool withRespectToCap) const {
    CurrencyAmounts all;
    for (const auto& [type, multiplier] : module.ProductionSettings().info.output) {
        BigNumber amount = WithFactors(module.GetProductionAmount(type), type);
        if (withRespectToCap) {
            // The cap limits the amount before workers and multiplier. With a cap of 10, an amount
            // of 12, 3 workers and multiplier 2, the result is 60. Without a maximum nothing is
            // cut.
            if (const auto most = module.GetProductionMax(type); most && amount > *most) amount = *most;
        }
        all.emplace_back(type, amount * workers * multiplier);
    }
    return all;
}

// The order matters: the balance service receives the amount with totems already in it, and mood
// is applied to whatever that service returns.
BigNumber ModuleProductionProvider::WithFactors(BigNumber amount, Currency type) const {
    amount = amount * FactorOf(module, TotemEffectType::ProductionResourceFactor);
    if (const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>())
        amount = modifier->GetProductionAmount(amount, type, module.RefContext());
    return WithMood(amount);
}

float ModuleProductionProvider::Boost() const {
    // The effect is a share added to one, so 0.5 makes half as much again and 0 changes nothing.
    return 1 + GetTemporaryEffect(module.RefContext(), BoostedProperty::ProductionAmount);
}

// The boost comes after the cap and may exceed it: one worker capped at 10, with multiplier 1 and
// a boost of 1.5, makes 15.
CurrencyAmounts ModuleProductionProvider::TemporaryProductionResources(int workers, bool withRespectToCap) const {
    const float bonus = Boost();
    CurrencyAmounts all = ProductionResources(workers, withRespectToCap);
    for (auto& one : all) one.amount *= bonus;
    return all;
}

CurrencyAmounts ModuleProductionProvider::CurrentProduction(bool withRespectToCap) const {
    return TemporaryProductionResources(module.Workers().Count(), withRespectToCap);
}

// Starts from the module's own amount and not from ProductionResources, so neither the cap nor
// running boosts enter. An amount of 2 with 3 workers and 20-second cycles gives 18, if the other
// factors are 1.
CurrencyAmounts ModuleProductionProvider::ProductionPerMinute() const {
    CurrencyAmounts all;
    for (const auto& [type, multiplier] : module.ProductionSettings().info.output) {
        const BigNumber amount = WithMood(module.GetProductionAmount(type) * module.Workers().Count());
        const float totems = FactorOf(module, TotemEffectType::ProductionResourceFactor);
        all.emplace_back(type, amount * totems * multiplier * CyclesPerMinute(module));
    }
    return all;
}

Stream<Unit> ModuleProductionProvider::OnProductionChanged() const {
    // The hero is looked up once, at this call. A stream obtained earlier keeps following the
    // level of the hero from that time. Without one, an empty stream takes its place in the merge.
    const ICharacterCard* manager = module.ManagerInfo().Manager();
    return Merge(module.PropertyEffects(), module.Workers().CountChanges().AsUnit(),
                 OnTemporaryEffectUpdated(module.RefContext(), BoostedProperty::ProductionAmount),
                 module.Totems().OnChanged(), OnHeroEfficiencyUpdated(),
                 manager ? manager->Level().Stream().AsUnit() : Stream<Unit>());
}

std::vector<Currency> ModuleConsumptionProvider::ResourcesConsumed() const {
    std::vector<Currency> all;
    for (const auto& input : module.ProductionSettings().info.input) all.push_back(input.type);
    return all;
}

CurrencyAmounts ModuleConsumptionProvider::ConsumptionResources(int workers) const {
    const float totems = FactorOf(module, TotemEffectType::ConsumptionResourceFactor);
    CurrencyAmounts all;
    for (const auto& [type, multiplier] : module.ProductionSettings().info.input) {
        // Inputs scale with workers as outputs do, but mood, balance service and cap play no part.
        // An amount of 4, a totem factor of 0.5, multiplier 1 and 3 workers use 6.
        all.emplace_back(type, module.GetProductionAmount(type) * totems * multiplier * workers);
    }
    return all;
}

CurrencyAmounts ModuleConsumptionProvider::CurrentConsumption() const {
    return ConsumptionResources(module.Workers().Count());
}

CurrencyAmounts ModuleConsumptionProvider::ConsumptionPerMinute() const {
    CurrencyAmounts all = CurrentConsumption();
    for (auto& one : all) one.amount *= CyclesPerMinute(module);
    return all;
}

Stream<Unit> ModuleConsumptionProvider::OnConsumptionChanged() const {
    // Temporary boosts do not enter consumption, so their updates are not merged here.
    return Merge(module.PropertyEffects(), module.Workers().CountChanges().AsUnit(), module.Totems().OnChanged());
}

}  // namespace dawn

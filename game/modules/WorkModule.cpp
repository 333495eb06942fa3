/*
 * Keeps the places where survivors work in a module and settles what one cycle costs and brings.
 * Workstations register one by one, and their running index decides both who has a place and which
 * hero level opens it. A slot is requested, the cycle is paid through ConsumeResources and
 * rewarded through ProduceResources, with amounts from the module's two providers. SetEntity has
 * to come before any use of the production settings.
 */
#include "game/modules/WorkModule.h"

#include <algorithm>

#include "framework/core/TypeAlias.h"
#include "game/modules/Production.h"
#include "game/modules/TemporaryEffects.h"
#include "game/resources/BalanceModifier.h"

namespace dawn {

// ---- workstations ----

WorkstationSlot::WorkstationSlot(const WorkModuleController& module, Behaviour& workstation, int index)
    : workstation(&workstation),
      index(index),
      module(module),
      baseRequiredLevel(module.ManagerInfo().RequiredLevelForSlot(index)) {}

int WorkstationSlot::RequiredLevel() const {
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->GetHeroLevelForSlot(baseRequiredLevel) : baseRequiredLevel;
}

bool WorkstationSlot::IsAvailable() const {
    // A module without a manager has all its places open.
    return !module.ManagerInfo().IsManagerExists() || module.ManagerInfo().Level() >= RequiredLevel();
}

// Places count as filled from the lowest index: three workers cover 0, 1 and 2, whichever slots
// are occupied.
bool WorkstationSlot::IsAgentAssigned() const { return index < module.Workers().Count(); }

Stream<Unit> WorkstationSlot::OnChanged() const {
    return Merge(module.Workers().CountStream().AsUnit(), module.ManagerInfo().ManagerChanged());
}

int WorkModuleSlots::AvailableCount() const {
    const auto& all = slots.Items();
    return static_cast<int>(
        std::count_if(all.begin(), all.end(), [](const auto& slot) { return slot->IsAvailable(); }));
}

std::shared_ptr<WorkstationSlot> WorkModuleSlots::Request() {
    for (const auto& slot : slots) {
        // Marks the slot in the same step that reads it: a taken one stays taken, the first free
        // one becomes the caller's.
        if (std::exchange(slot->occupied, true)) continue;
        return slot;
    }
    return nullptr;
}

// ---- the module ----

void WorkModuleController::SetEntity(Entity& e) {
    ModuleController::SetEntity(e);
    productionSettings = &e.Settings<ModuleProductionSettings>();
}

void WorkModuleController::PrimeInitialization() {
    ModuleController::PrimeInitialization();
    // Otherwise totems stays on the NoTotems instance, so that Totems() and CycleTime() still have
    // something to ask.
    if (HasTotemSlots() && TypeOf(TypeNamed("TotemsModuleController"))) {
        totems = As<ITotemsModuleController>(&GetEntity().GetOrCreateController(TypeNamed("TotemsModuleController")));
    }
}

const IResourceSkin& WorkModuleController::ResourceSkin() const {
    if (const IResourceSkin* skin = ProductionOrResourceSkin(ProductionCurrency())) return *skin;
    throw ArgumentError("currency", Format("No {0} resource found.", ProductionCurrency()));
}

std::shared_ptr<WorkstationSlot> WorkModuleController::Register(Behaviour& workstation) {
    auto slot = std::make_shared<WorkstationSlot>(*this, workstation, workSlots.Count());
    workSlots.Add(slot);
    return slot;
}

bool WorkModuleController::ConsumeResources() {
    const CurrencyInstance price(consumptionProvider.ConsumptionResources(1));
    // Checks the whole price before any of it is spent, so a cycle with one input short takes
    // nothing.
    if (!price.CanSpend()) return false;
    price.Spend(CurrencySpendContext::Ignore());
    return true;
}

void WorkModuleController::ProduceResources() {
    // Nobody keeps meals: they are only counted.
    for (const auto& made : productionProvider.TemporaryProductionResources(1, true)) {
        if (made.amount > 0) made.Grant(CurrencyAddContext::Production());
    }
}

}  // namespace dawn

#pragma once

#include "engine/reactive/Collections.h"
#include "game/cards/interface/SkillTargets.h"
#include "game/modules/IVirodaAgent.h"
#include "game/modules/ModuleProduction.h"
#include "game/modules/ModuleProperty.h"

namespace dawn {

// A workstation, as its module counts it.
class WorkstationSlot : public Object {
public:
    WorkstationSlot(const WorkModuleController& module, Behaviour& workstation, int index);

    const Handle<Behaviour> workstation;
    const int index;
    bool occupied = false;  // by somebody's task
    bool isPaid = false;    // what goes into its cycle is paid for; the cycle may wait for the next worker
    bool IsAtWork() const { return occupied && isPaid; }

    // The level of the module's hero that opens it.
    int RequiredLevel() const;
    bool IsAvailable() const;
    // Whether so many survivors work here that one has this place.
    bool IsAgentAssigned() const;
    // Tells at once, and when one of these may have changed.
    Stream<Unit> OnChanged() const;

private:
    const WorkModuleController& module;
    int baseRequiredLevel;
};

class WorkModuleSlots {
public:
    const ObservableList<std::shared_ptr<WorkstationSlot>>& Slots() const { return slots; }
    int Count() const { return slots.Count(); }
    int AvailableCount() const;
    void Add(std::shared_ptr<WorkstationSlot> slot) { slots.Add(std::move(slot)); }
    // Takes the first place that is free. None when there is none.
    std::shared_ptr<WorkstationSlot> Request();

private:
    ObservableList<std::shared_ptr<WorkstationSlot>> slots;
};

// A module where survivors work. A worker takes a workstation, pays what goes into one cycle, works, and gets what
// comes out.
class WorkModuleController : public ModuleController, public IWorkModule, public IProductionModule {
public:
    void SetEntity(Entity& e) override;

    std::string WorkerName() const { return productionSettings->workerName.Localize(); }
    const ModuleProductionSettings& ProductionSettings() const { return *productionSettings; }
    Currency ProductionCurrency() const override { return productionSettings->ProductionCurrency(); }
    const IResourceSkin& ResourceSkin() const override;

    // Seconds of one cycle, by its properties alone...
    virtual float ProductionTime() const = 0;
    // ...and at present.
    virtual float TemporaryProductionTime() const { return ProductionTime(); }

    const ModuleProductionProvider& ProductionProvider() const { return productionProvider; }
    const ModuleConsumptionProvider& ConsumptionProvider() const { return consumptionProvider; }
    const IProductionProvider* Production() const override { return &productionProvider; }
    const IConsumptionProvider* Consumption() const override { return &consumptionProvider; }
    // What one cycle of one worker comes to, before all that the providers make of it.
    virtual BigNumber GetProductionAmount(Currency currency) const = 0;
    // The most that one cycle may bring, if there is a limit.
    virtual std::optional<BigNumber> GetProductionMax(Currency currency) const { return {}; }

    const WorkModuleSlots& WorkSlots() const { return workSlots; }
    WorkModuleSlots& WorkSlots() { return workSlots; }
    const ITotemsModuleController& Totems() const override { return *totems; }

    int AvailableWorkSlots() const { return workSlots.AvailableCount(); }
    ObservableList<Handle<IVirodaAgent>>& Workers() { return workers; }
    const ObservableList<Handle<IVirodaAgent>>& Workers() const { return workers; }
    bool IsAssignAvailable() const { return workers.Count() < AvailableWorkSlots(); }
    std::shared_ptr<WorkstationSlot> Register(Behaviour& workstation);

    // Whether survivors may work here through the night.
    virtual bool ExtraWorkModeAvailable() const { return false; }
    virtual Property<bool>& ExtraWorkMode() { return extraWorkMode; }

    // Pays for one cycle. False, changing nothing, when something is missing or nothing more is needed.
    virtual bool ConsumeResources();
    // Grants what a cycle has made.
    virtual void ProduceResources();

protected:
    void PrimeInitialization() override;
    virtual bool HasTotemSlots() const { return true; }
    // The time of a cycle by the settings and totems, whatever its properties say.
    float CycleTime() const {
        return productionSettings->info.time * totems->GetEffectValue(TotemEffectType::ProductionTimeFactor);
    }

    const ModuleProductionSettings* productionSettings = nullptr;

private:
    const ITotemsModuleController* totems = &NoTotemsModuleController::Instance();
    ModuleProductionProvider productionProvider{*this};
    ModuleConsumptionProvider consumptionProvider{*this};
    WorkModuleSlots workSlots;
    ObservableList<Handle<IVirodaAgent>> workers;
    Property<bool> extraWorkMode{false};
};

// The effect of a property that adds to a resource.
class ResourceEffectInfo : public PropertyEffectInfo {
public:
    ResourceEffectInfo(const WorkModuleController& module, const ModuleProductionSettings::CurrencyInfo& resource,
                       bool affectedByManager)
        : module(module),
          resource(resource.type),
          baseMultiplier(resource.multiplier),
          affectedByManager(affectedByManager) {}
    const IResourceSkin& Skin() const override;
    BigNumber GetValue(BigNumber baseValue) const override;
    BigNumber Adds(BigNumber difference) const override;
    Stream<Unit> UpdateObservable() const override;

protected:
    // What is made in one cycle with somebody at every place.
    BigNumber Total(BigNumber ofOne) const;

private:
    const WorkModuleController& module;
    const Currency resource;
    const float baseMultiplier;
    const bool affectedByManager;
};

}  // namespace dawn

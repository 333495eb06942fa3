#pragma once

#include "game/modules/Production.h"
#include "game/modules/WorkModule.h"

namespace dawn {

// A production hall. Its first property says how much a cycle makes, the second how long it takes. One for stars makes
// the same each time, so its first one is the time.
class ProductionModuleController : public WorkModuleController {
public:
    void SetEntity(Entity& e) override;

    SpriteSource PreviewIcon() const override { return Icon(ProductionCurrency()); }
    float ProductionTime() const override;
    float TemporaryProductionTime() const override;
    BigNumber GetProductionAmount(Currency currency) const override;

    bool ExtraWorkModeAvailable() const override { return productionSettings->extraWorkModeAvailable; }
    Property<bool>& ExtraWorkMode() override { return productionStatus->extraWork; }

protected:
    void PrimeInitialization() override;
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    size_t TimeProperty() const { return ProductionCurrency() == Currency::EventLevelResource ? 0 : 1; }

    ModuleProductionStatus* productionStatus = nullptr;
};

// Nothing is left in this status, but saved games have it.
struct GatheringStatus : Component {
    void Save(SaveStream& s) override;
};

// The food module. Its workers carry what they gathered to the canteen's store, once each in every phase of the day.
class FoodProductionModuleController : public WorkModuleController {
public:
    void SetEntity(Entity& e) override;

    const IResourceSkin& ResourceSkin() const override { return resource; }
    float ProductionTime() const override { return CycleTime(); }
    BigNumber GetProductionAmount(Currency currency) const override;
    bool ConsumeResources() override;
    bool ShouldContinueWorking() const { return begunCycles < Workers().Count(); }
    void OnPhaseStarted() { begunCycles = 0; }

    // How much more food is made than used, per minute.
    BigNumber FoodBalance() const;
    // Says from now on when there is enough food again, or no more.
    void Activate() override;

protected:
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    SimpleResource resource{Currency::CenterFood, this};
    int begunCycles = 0;  // in this phase of the day
    BigNumber lastBalance;
};

// These tell the survivors about food.
struct FoodProductionEnoughMessage {
    ModuleController* Module;
};
struct FoodProductionNotEnoughMessage {
    ModuleController* Module;
};

}  // namespace dawn

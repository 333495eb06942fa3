#pragma once

#include "game/modules/LivingModule.h"
#include "game/modules/Production.h"
#include "game/modules/WorkModule.h"

namespace dawn {

struct CanteenStatus : Component {
    Property<int> dinnersReady{0};
    void Save(SaveStream& s) override;
};

struct CanteenDinnerSettings : SettingsComponent {
    struct Info {
        int managerLevel = 1;  // from this level of the cook on...
        float value = 0;       // ...a dinner feeds that much
        void Describe(Fields& fields);
    };
    float dispenserInteractionTime = 1, tableInteractionTime = 15;
    std::vector<Info> table;  // one row for each kind of meal, three at most

    float Get(int managerLevel) const { return table[RowOf(managerLevel)].value; }
    Currency CurrentMeal(int managerLevel) const {
        return static_cast<Currency>(static_cast<int>(Currency::MealTier1) + RowOf(managerLevel));
    }
    // Whether a cook of that level has no better meal to learn.
    bool IsBest(int managerLevel) const { return managerLevel >= table.back().managerLevel; }
    void Describe(Fields& fields) override;

private:
    int RowOf(int managerLevel) const;
};

// Cooks make dinners here, one in each cycle, and never more than there are survivors. At dinner time everybody comes,
// queues, takes a dinner and eats it at a table.
class CanteenModuleController : public WorkModuleController, public IAgentNeedsProvider {
public:
    void SetEntity(Entity& e) override;

    const IResourceSkin& ResourceSkin() const override { return meal; }
    const Property<Currency>& CurrentMeal() const { return currentMeal; }
    Currency ProductionCurrency() const override;
    float ProductionTime() const override;
    BigNumber GetProductionAmount(Currency currency) const override;
    bool ConsumeResources() override;
    void ProduceResources() override;

    const CanteenDinnerSettings& DinnerSettings() const { return *dinnerSettings; }
    const Property<int>& DinnersReady() const { return status->dinnersReady; }
    // Takes a dinner. False when none is ready.
    bool TakeDinner();
    // What a dinner gives.
    std::vector<StatAmount> Needs() const override;
    Stream<Unit> OnNeedsChanged() const override;

    // The queue. The first in it is served next.
    const std::vector<Handle<IVirodaAgent>>& WaitingForFood() const { return waitingForFood; }
    void RegisterForFood(IVirodaAgent& agent) { waitingForFood.push_back(&agent); }
    void UnregisterForFood(IVirodaAgent& agent);

    ObservableList<Handle<Behaviour>>& Tables() { return tables; }

protected:
    void PrimeInitialization() override;
    bool HasTotemSlots() const override { return false; }
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    bool ShouldProduceDinner() const;
    float Boosted(BoostedProperty property) const;

    const CanteenDinnerSettings* dinnerSettings = nullptr;
    CanteenStatus* status = nullptr;
    Property<Currency> currentMeal{Currency::MealTier1};
    SimpleResource meal{Currency::MealTier1, this};
    CanvasEffectInstance alchemyInfo, stock;
    std::vector<Handle<IVirodaAgent>> waitingForFood;
    ObservableList<Handle<Behaviour>> tables;
};

// These tell the survivors how dinner goes.
struct CanteenTableAddMessage {
    ModuleController* Module;
};
struct CanteenProductionEnoughMessage {
    ModuleController* Module;
};
struct CanteenProductionNotEnoughMessage {
    ModuleController* Module;
};
struct DinnerFinishedMessage {
    IVirodaAgent* agent;
};

}  // namespace dawn

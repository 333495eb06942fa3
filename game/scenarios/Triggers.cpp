#include "framework/core/MessageService.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/UiManager.h"
#include "game/modules/MainModule.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyProviders.h"
#include "game/scenarios/GameScenarios.h"
#include "game/truck/TravelTruck.h"

// What scenarios of the game wait for. Only content names them. What a city doesn't have counts as done.
namespace dawn {

// The module has got that far.
struct ModuleLevelTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override {
        fields.Add("module", module);
        fields.Add("level", level);
    }
    void OnEnable(Entity*) override {
        const ModuleController* found = ICenter::Current()->FindModule(module);
        if (!found) return InvokeOnTrigger();
        found->Level().Stream().First([this](int now) { return now >= level; }).Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    RefContext module = RefContext::Module_Main;
    int level = 1;
};

// The generator runs.
struct GeneratorActiveTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        const auto* generator = MainModuleController::Current();
        if (!generator) return InvokeOnTrigger();
        generator->Active().Stream().First([](bool isActive) { return isActive; }).Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};

// The quest is that far, or further. One that hasn't come yet never is.
struct QuestStateTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override {
        fields.Add("quest", quest);
        fields.Add("state", state);
    }
    void OnEnable(Entity*) override {
        const QuestSystem& quests = QuestsController::Current()->Quests();
        if (!quest || quests.IsCompleted(*quest)) return InvokeOnTrigger();
        const auto found = quests.GetQuest([this](const Quest& one) { return &one.Info() == quest.Get(); });
        if (!found) return;
        found->State().Stream().First([this](QuestState now) { return now >= state; }).Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    Handle<const QuestInfo> quest;
    QuestState state = QuestState::AwaitingForClaim;
};

struct WaitForShowScreenTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { fields.Add("type", type); }
    void OnEnable(Entity*) override {
        if (UiManager::Get().IsShowing(type)) return InvokeOnTrigger();
        UiManager::Get().OnAfterShow().Subscribe(enabled, [this](const Handle<UIElementBase>& element) {
            if (element && element->Type() == type) InvokeOnTrigger();
        });
    }
    UiElementType type = UiElementType::Unknown;
};

// ---- the truck ----

struct TravelTruckLevelTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { fields.Add("targetLevel", targetLevel); }
    void OnEnable(Entity*) override {
        const auto* truck = CenterTravelTruckController::Current();
        if (!truck) return;
        truck->Level().Stream().First([this](int level) { return level >= targetLevel; }).Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    int targetLevel = 1;
};

struct TravelTruckFullyUpgradedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        const auto* truck = CenterTravelTruckController::Current();
        if (!truck) return;
        truck->Level().Stream().First([truck](int) { return truck->IsFinalLevel(); }).Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};

// There are Gears for all levels up to that one.
struct TravelTruckUpgradeAvailableTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { fields.Add("targetLevel", targetLevel); }
    void OnEnable(Entity*) override {
        const auto* truck = CenterTravelTruckController::Current();
        if (!truck) return;
        Data(Currency::Gears)->Amount().Subscribe(enabled, [this, truck] {
            if (truck->CanUpgradeToLevel(targetLevel)) InvokeOnTrigger();
        });
    }
    int targetLevel = 1;
};

void RegisterGameTriggers(Types& types) {
    types.Add<ModuleLevelTrigger>();
    types.Add<GeneratorActiveTrigger>();
    types.Add<QuestStateTrigger>();
    types.Add<WaitForShowScreenTrigger>();
    types.Add<TravelTruckLevelTrigger>();
    types.Add<TravelTruckFullyUpgradedTrigger>();
    types.Add<TravelTruckUpgradeAvailableTrigger>();
}

}  // namespace dawn

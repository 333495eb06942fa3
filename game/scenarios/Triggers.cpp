#include <algorithm>

#include "engine/base/Log.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/CenterOfflineController.h"
#include "game/events/FtueEvent.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyProviders.h"
#include "game/scenarios/GameScenarios.h"
#include "game/survivors/AgentsController.h"
#include "game/truck/TravelTruck.h"

// Triggers that scenarios of the game wait for. Only content names them. What a city doesn't have counts as done.
namespace dawn {

#define PLACES(X) X(Viroda, 0) X(Battler, 1) X(Adventure, 2) X(Events, 3)
NAMED_ENUM(Place, int32_t, PLACES)

namespace {

// The module that a screen shows, if it is that of a built one.
const ModuleController* BuiltModuleOn(const Handle<UIElementBase>& element) {
    const bool isModule =
        element && element->Type() == Screens::ModuleScreen_Built && element->Context().Is<ModuleController>();
    return isModule ? element->Context().Get<ModuleController>() : nullptr;
}

// Fires when the module has that level.
struct ModuleLevelTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(module, level); }
    void OnEnable(Entity*) override {
        const ModuleController* found = ICenter::Current()->FindModule(module);
        if (!found) return InvokeOnTrigger();
        found->Level().Stream().First([this](int now) { return now >= level; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
    RefContext module = Places::Module_Main;
    int level = 1;
};

// Fires when a piece of the module's equipment has that level.
struct ModulePropertyLevelTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(module, propertyIndex, level); }
    void OnEnable(Entity*) override {
        const ModuleController* found = ICenter::Current()->FindModule(module);
        if (!found || propertyIndex >= static_cast<int>(found->Properties().size())) return InvokeOnTrigger();
        found->Properties()[static_cast<size_t>(propertyIndex)]
            ->Level()
            .Stream()
            .First([this](int now) { return now >= level; })
            .Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    RefContext module = Places::Module_Main;
    int propertyIndex = 0, level = 1;
};

// Fires when so many survivors work in the module.
struct ModuleWorkersTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(module, amount); }
    void OnEnable(Entity*) override {
        const auto* found = dynamic_cast<WorkModuleController*>(ICenter::Current()->FindModule(module));
        if (!found) return InvokeOnTrigger();
        found->Workers().CountStream().First([this](int now) { return now >= amount; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
    RefContext module = Places::Module_Resource_1;
    int amount = 1;
};

// Fires when the construction of that level begins, or is over.
struct ModuleStartConstructionTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(refContext, levelAfterUpgrade); }
    void OnEnable(Entity*) override {
        const ModuleController* found = ICenter::Current()->FindModule(refContext);
        // The player may have begun before anybody asked for it.
        const int begun = found ? found->Level() + (found->IsConstructing() ? 1 : 0) : 0;
        if (!found || begun >= levelAfterUpgrade) return InvokeOnTrigger();
        Message::Receive<ModuleStartConstructionMessage>().Subscribe(
            enabled, [this, found](const ModuleStartConstructionMessage& message) {
                if (message.Module->RefContext() == refContext && found->Level() + 1 == levelAfterUpgrade)
                    InvokeOnTrigger();
            });
    }
    RefContext refContext = Places::Module_Main;
    int levelAfterUpgrade = 1;
};

// Fires when a construction begins that takes longer, and the player has a ticket for it. The scenario gets the module
// as its `Object` and the building as its `GameObject`.
struct ModuleForTimeSkipTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(skipTime); }
    void OnEnable(Entity* scenario) override {
        Message::Receive<ModuleStartConstructionMessage>().Subscribe(
            enabled, [this, scenario = Handle(scenario)](const ModuleStartConstructionMessage& message) {
                ModuleController& module = *message.Module;
                if (!Data(Currency::ConstructionTicketsSmall)->CanSpend(1) || module.ConstructionTime() <= skipTime ||
                    !scenario)
                    return;
                if (module.InScene()) ReplaceObjectRef(*scenario, &module.InScene()->Owner(), RefContext::GameObject);
                ReplaceObjectRef(*scenario, &module, RefContext::Object);
                InvokeOnTrigger();
            });
    }
    float skipTime = 60;  // so many seconds
};

// Fires on the screen of a module where something can be improved for that resource.
struct ModuleScreenWithResourceTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(resource); }
    void OnEnable(Entity*) override {
        UiManager::Get().OnAfterShow().Subscribe(enabled, [this](const Handle<UIElementBase>& element) {
            const ModuleController* module = BuiltModuleOn(element);
            if (module && std::ranges::any_of(module->Properties(), [this](const auto& property) {
                    return !property->IsMaxLevel() && property->UpgradeCost().type == resource;
                }))
                InvokeOnTrigger();
        });
    }
    Currency resource = Currency::CenterResource1;
};

// Fires when the player has looked at a room.
struct DormScreenClosedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        UiManager::Get().OnAfterHide().Subscribe(enabled, [this](const Handle<UIElementBase>& element) {
            const ModuleController* module = BuiltModuleOn(element);
            if (module && module->RefContext() >= Places::Module_Room_1 &&
                module->RefContext() <= Places::Module_Room_Last)
                InvokeOnTrigger();
        });
    }
};

// ---- survivors and what they gather ----

struct AgentsAmountTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(amount); }
    void OnEnable(Entity*) override {
        const auto& agents = AgentsController::Current()->Agents();
        const auto test = [this, &agents] {
            if (static_cast<int>(agents.Count()) >= amount) InvokeOnTrigger();
        };
        agents.CountChanges().Subscribe(enabled, test);
        test();
    }
    int amount = 1;
};

// Fires when there are beds for so many.
struct MaxAgentsValueTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(target); }
    void OnEnable(Entity*) override {
        AgentsController::Current()
            ->MaxAgents()
            .Stream()
            .First([this](int beds) { return beds >= target; })
            .Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    int target = 1;
};

struct ResourceCollectedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(card); }
    void OnEnable(Entity*) override {
        const ICurrencyData* store = Data(card);
        if (!store) return LogError(NameOf(card) + " is not counted here, so nobody collects it");
        if (store->Amount() > BigNumber()) return InvokeOnTrigger();
        store->Amount().Changes().Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
    Currency card = Currency::CenterResource1;
};

// ---- time ----

// Fires the next time that it is so late in the city.
struct GameTimeTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(time); }
    void OnEnable(Entity*) override {
        IntradayTimeController::Current()->ScheduleOnce(enabled, time, [this] { InvokeOnTrigger(); });
    }
    IntradayTime time;
};

// Fires between the two times, or the next time that the first one comes.
struct GameTimeRangeTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(startTime, finishTime); }
    void OnEnable(Entity*) override {
        auto& clock = *IntradayTimeController::Current();
        const TimeSpan now = clock.CenterTimeOfDay();
        if (IsTimeWithinRange(IntradayTime{now.Hours(), now.Minutes()}, startTime, finishTime))
            return InvokeOnTrigger();
        clock.ScheduleOnce(enabled, startTime, [this] { InvokeOnTrigger(); });
    }
    IntradayTime startTime, finishTime;
};

// Fires on the next morning: the player comes back after a longer absence, or a day has passed without one. What has
// happened since waits for the next one. If he goes to a battle first, it is still that morning.
struct WaitOfflineTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(offlineSeconds); }
    void OnEnable(Entity* scenario) override {
        const TimeSpan morning = TimeSpan::FromHours(1), day = TimeSpan::FromHours(24);
        const auto* absence = ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>();
        const DateTime now = ServerTimeController::Now();
        const bool hasWaited = scenario->GetComponent<DateTimeComponent>() != nullptr;
        DateTime& dawn = scenario->GetOrAddComponent<DateTimeComponent>().dateTime;
        if (!hasWaited || dawn > now) dawn = now - morning;  // a morning is just over
        if (now >= dawn + day || (absence && absence->SinceLastSeen().TotalSeconds() > offlineSeconds)) dawn = now;
        if (now < dawn + morning) return InvokeOnTrigger();
        TimeSystem::Get().AddTimer(enabled, dawn + day, [this] { InvokeOnTrigger(); });
    }
    float offlineSeconds = 0;
};

// ---- the city's first event ----

// Fires from the second city on, when its first event is over or there is none.
struct FtueEventFinishedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        if (Game::IsIn<VirodaMode>()) return Look();
        Message::Receive<ChangeGameModeMessage>().Subscribe(waiting, [this](const ChangeGameModeMessage& message) {
            if (dynamic_cast<VirodaMode*>(message.newMode)) Look();
        });
        enabled.Add(Subscription([this] { waiting.Renew(); }));
    }
    void Look() {
        if (!ICenter::Current() || ICenter::Current()->Number() < 2) return;
        const auto* event = CenterFtueEventController::Current();
        if (!event) return InvokeOnTrigger();
        waiting.Renew();
        event->Completed().Stream().First([](bool isOver) { return isOver; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
    Lifetime waiting;
};

// Fires when the time of that event is over, or the player goes to its fight.
struct FtueEventTimerFinishedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        const auto* event = CenterFtueEventController::Current();
        if (!event) return InvokeOnTrigger();
        Message::Receive<CenterFtueEventStartMessage>().Subscribe(enabled, [this] { InvokeOnTrigger(); });
        event->Timer().Stream().First([](const auto& timer) { return !timer; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
};

// Fires when the generator runs.
struct GeneratorActiveTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        const auto* generator = MainModuleController::Current();
        if (!generator) return InvokeOnTrigger();
        generator->Active().Stream().First([](bool isActive) { return isActive; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
};

// Fires when the quest is that far, or further. One that hasn't come yet never is.
struct QuestStateTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(quest, state); }
    void OnEnable(Entity*) override {
        const QuestSystem& quests = QuestsController::Current()->Quests();
        if (!quest || quests.IsCompleted(*quest)) return InvokeOnTrigger();
        const auto found = quests.GetQuest([this](const Quest& one) { return &one.Info() == quest.Get(); });
        if (!found) return;
        found->State().Stream().First([this](QuestState now) { return now >= state; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
    Handle<const QuestInfo> quest;
    QuestState state = QuestState::AwaitingForClaim;
};

struct QuestCompletedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELD(quest, Required()); }
    void OnEnable(Entity*) override {
        if (!quest || QuestsController::Current()->Quests().IsCompleted(*quest)) return InvokeOnTrigger();
        Message::Receive<QuestClaimedMessage>().Subscribe(enabled, [this](const QuestClaimedMessage& message) {
            if (&message.quest->Info() == quest.Get()) InvokeOnTrigger();
        });
    }
    Handle<const QuestInfo> quest;
};

// Fires when the last quest of a list was claimed.
struct QuestsCompletedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        QuestsController::Current()->Quests().OnAllQuestsCompleted().Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};

// Fires after so many bonuses for ten quests.
struct GigaQuestCompletedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(number); }
    void OnEnable(Entity*) override {
        Message::Receive<QuestClaimedMessage>().Subscribe(enabled, [this] { Test(); });
        Test();
    }
    void Test() {
        if (QuestsController::Current()->Quests().Completed() >= number * GigaQuest::QuestsInGigaQuest)
            InvokeOnTrigger();
    }
    int number = 1;
};

// ---- heroes ----

struct HeroShardsCountTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(hero, shardsCount); }
    void OnEnable(Entity*) override {
        const CharacterCard* card = ServicesRegistry::Get<ICardCollection>()->GetCard(hero);
        if (card)
            card->Shards().Stream().First([this](int now) { return now >= shardsCount; }).Subscribe(enabled, [this] {
                InvokeOnTrigger();
            });
    }
    CardID hero = CardID::None;
    int shardsCount = 0;
};

struct HeroUnlockedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(card, stars); }
    void OnEnable(Entity*) override {
        const CharacterCard* found = ServicesRegistry::Get<ICardCollection>()->GetCard(card);
        if (found)
            found->StarLevel().Stream().First([this](int now) { return now >= stars; }).Subscribe(enabled, [this] {
                InvokeOnTrigger();
            });
    }
    CardID card = CardID::None;
    int stars = 1;  // with which heroes come
};

struct VirodaSkillUsedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        Message::Receive<VirodaSkillUsedAnalyticMessage>().Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};

// ---- where the player is ----

struct GameModeTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(mode); }
    void OnEnable(Entity*) override {
        if (Fits(Game::Mode())) return InvokeOnTrigger();
        Message::Receive<LoadGameModeMessage>().Subscribe(enabled, [this](const LoadGameModeMessage& message) {
            if (Fits(message.mode)) InvokeOnTrigger();
        });
    }
    bool Fits(IGameMode* present) const {
        switch (mode) {
            case Place::Viroda: return dynamic_cast<VirodaMode*>(present);
            case Place::Battler: return dynamic_cast<BattlerMode*>(present);
            case Place::Adventure: return dynamic_cast<AdventureMode*>(present);
            case Place::Events: return dynamic_cast<EventsMode*>(present);
        }
        return false;
    }
    Place mode = Place::Viroda;
};

struct WaitForShowScreenTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(type, module); }
    void OnEnable(Entity*) override {
        if (Fits(UiManager::Get().GetActiveUiElement(type))) return InvokeOnTrigger();
        UiManager::Get().OnAfterShow().Subscribe(enabled, [this](const Handle<UIElementBase>& element) {
            if (Fits(element.Get())) InvokeOnTrigger();
        });
    }
    bool Fits(const UIElementBase* element) const {
        if (!element || element->Type() != type) return false;
        if (module == RefContext::None) return true;
        return element->Context().Is<ModuleController>() &&
               element->Context().Get<ModuleController>()->RefContext() == module;
    }
    UiElementType type = UiElementType::Unknown;
    RefContext module = RefContext::None;  // counts only for that module, of all that have this screen
};

// ---- the truck ----

struct TravelTruckLevelTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(targetLevel); }
    void OnEnable(Entity*) override {
        const auto* truck = CenterTravelTruckController::Current();
        if (!truck) return;
        truck->Level().Stream().First([this](int level) { return level >= targetLevel; }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
    int targetLevel = 1;
};

// Fires when the truck has all its levels, but not in a completed city, where the player is only a visitor.
struct TravelTruckFullyUpgradedTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        const auto* truck = CenterTravelTruckController::Current();
        if (!truck || ICenter::Current()->IsCompleted()) return;
        truck->Level().Stream().First([truck](int) { return truck->IsFinalLevel(); }).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
};

// Fires when there are Gears for all levels up to that one.
struct TravelTruckUpgradeAvailableTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(targetLevel); }
    void OnEnable(Entity*) override {
        const auto* truck = CenterTravelTruckController::Current();
        if (!truck) return;
        Data(Currency::Gears)->Amount().Subscribe(enabled, [this, truck] {
            if (truck->CanUpgradeToLevel(targetLevel)) InvokeOnTrigger();
        });
    }
    int targetLevel = 1;
};

}  // namespace

void RegisterGameTriggers(Types& types) {
    types.Add<ModuleLevelTrigger>();
    types.Add<ModulePropertyLevelTrigger>();
    types.Add<ModuleWorkersTrigger>();
    types.Add<ModuleStartConstructionTrigger>();
    types.Add<ModuleForTimeSkipTrigger>();
    types.Add<ModuleScreenWithResourceTrigger>();
    types.Add<DormScreenClosedTrigger>();
    types.Add<AgentsAmountTrigger>();
    types.Add<MaxAgentsValueTrigger>();
    types.Add<ResourceCollectedTrigger>();
    types.Add<GameTimeTrigger>();
    types.Add<GameTimeRangeTrigger>();
    types.Add<WaitOfflineTrigger>();
    types.Add<FtueEventFinishedTrigger>();
    types.Add<FtueEventTimerFinishedTrigger>();
    types.Add<GeneratorActiveTrigger>();
    types.Add<QuestStateTrigger>();
    types.Add<QuestCompletedTrigger>();
    types.Add<QuestsCompletedTrigger>();
    types.Add<GigaQuestCompletedTrigger>();
    types.Add<HeroShardsCountTrigger>();
    types.Add<HeroUnlockedTrigger>();
    types.Add<VirodaSkillUsedTrigger>();
    types.Add<GameModeTrigger>();
    types.Add<WaitForShowScreenTrigger>();
    types.Add<TravelTruckLevelTrigger>();
    types.Add<TravelTruckFullyUpgradedTrigger>();
    types.Add<TravelTruckUpgradeAvailableTrigger>();
}

}  // namespace dawn

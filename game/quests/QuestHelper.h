#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Enums.h"
#include "framework/entities/EntityReferences.h"

// The way from a quest to where it is done: a screen opens, and points at the control.
namespace dawn {

#define QUEST_CONTEXTS(X)                                                                                            \
    X(UpgradeModule, 0) X(Property1, 1) X(Property2, 2) X(AssignWorker, 3) X(UpgradeCard, 4) X(VirodaSkill, 5)       \
    X(WaterSupply, 6) X(OilSupply, 7) X(RaidQuest, 8) X(HydrateAgents, 9) X(EventStars, 10) X(StorehouseTruck, 11)   \
    X(StorehouseGate0, 12) X(StorehouseGate1, 13) X(StorehouseGate2, 14) X(StorehouseGate3, 15)                      \
    X(StorehouseGate4, 16) X(StorehouseGate5, 17) X(StorehouseGate6, 18) X(Alchemy, 19) X(StoreChest, 20)            \
    X(TotemsEvolve, 21) X(ArenaShop, 22) X(ConsumableItem, 23) X(MergeTwoOrders, 24) X(DailyQuestReward, 25)         \
    X(WeekendEvent, 26) X(RogueliteEvent, 27) X(MergeTwoRequirement, 28)
NAMED_ENUM(QuestContext, int32_t, QUEST_CONTEXTS)

// A screen that can point at what quests need. It registers as this service while it is shown, so that the one shown
// last counts:
//
//     ServicesRegistry::Register<IQuestHelper>(showing, *this);
class IQuestHelper {
public:
    virtual ~IQuestHelper() = default;
    virtual void ShowHelper(QuestContext context) = 0;
};

// Lets the next screen that opens point at this control.
void PointAt(QuestContext context);
// An action that opens the module's screen. None when the city has no such module.
Callback<void()> WayToModule(RefContext module, std::optional<QuestContext> pointAt = {});
// Gives this way, or in a city that the player only visits, where it wouldn't count, the reason why there is none.
Callback<void()> WayInOwnCity(Callback<void()> way);
// An action that plays these steps. None where there are none.
Callback<void()> WayByScenario(const std::vector<std::shared_ptr<class ScenarioStep>>& steps);

}  // namespace dawn

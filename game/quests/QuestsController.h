#pragma once

#include "framework/entities/EntityController.h"
#include "game/modules/Center.h"
#include "game/quests/QuestLists.h"

namespace dawn {

#define QUESTS_MODES(X) X(Legacy, 0) /* one list */ X(Lists, 1) /* several */
NAMED_ENUM(QuestsMode, int32_t, QUESTS_MODES)

// The quests of a city, in its blueprint.
struct QuestsSettings : SettingsComponent {
    QuestsMode mode = QuestsMode::Legacy;
    QuestInfos quests, repeatableQuests;  // these two are for the mode Legacy
    // For the mode Lists. Each place of the screen shows some lists, named by their numbers, the best first.
    std::vector<Handle<const QuestList>> lists;
    std::vector<std::vector<int>> slotPriorities{{0}, {0}, {0}};
    std::vector<RewardInfo> gigaQuestRewards;  // one for every ten quests

    std::unique_ptr<QuestSystem> CreateQuestSystem(Entity& e, QuestsStatus& status) const;
    void Describe(Fields& fields) override;
};

// The quests of the loaded city:
//
//     if (auto city = QuestsController::Current()) city->Quests().GetMostPriorityQuest(0);
class QuestsController : public EntityController, public ICenterPart {
public:
    static Found<QuestsController> Current() { return ServicesRegistry::Get<QuestsController>(); }

    QuestSystem& Quests() const { return *questSystem; }
    // Tells everybody that all quests are done. It does so, and gives true, only the first time.
    bool TryGrantReward();
    // Completes all quests at once, for developers.
    void CompleteAll();

    void SetEntity(Entity& e) override;
    Task<> Load(bool isFirstLoad) override;
    void Unload(bool isCompleted) override;
    void Disable() override { Unload(false); }

private:
    QuestsStatus* status = nullptr;
    std::unique_ptr<QuestSystem> questSystem;
    Lifetime whileLoaded;
};

}  // namespace dawn

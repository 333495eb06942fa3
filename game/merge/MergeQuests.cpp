/*
 * Defines three quests that listen to messages of the board: merges, paid clients and purchases in
 * the store. Follow hands the stream of such messages to the quest for counting, and HelperAction
 * helps the player on: two quests open the board, the third follows a scenario from content.
 * Nothing here touches the board's models, so progress depends on those messages being published.
 */
#include "framework/core/MessageService.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/UiManager.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeTwoService.h"
#include "game/quests/Quest.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestHelper.h"

// Quests about the merge board. Only content names them.
namespace dawn {

static void OpenBoard() {
    // The service is not registered where no board was configured, and then the help opens
    // nothing.
    if (auto* service = MergeTwoService::Get()) service->OpenMergeScreen();
}

// Asks the player to merge so often.
struct MergeQuestInfo : QuestInfo {
    void Follow(Quest& quest) const override { quest.Count(Message::Receive<MergeTwoElementMergedMessage>()); }
    Callback<void()> HelperAction() const override {
        return [] { OpenBoard(); };
    }
    bool IsAlwaysActive() const override { return false; }
    // Of the three quests here, this one alone overrides how its goal is scaled.
    void ModifyRequiredValues(float modifier, int instanceNumber) override {
        RaiseRequiredValue(modifier, instanceNumber);
    }
};

// Asks the player to give clients what they want.
struct MergeTwoOrdersQuestInfo : QuestInfo {
    void Follow(Quest& quest) const override { quest.Count(Message::Receive<MergeTwoGrantClientRewardMessage>()); }
    Callback<void()> HelperAction() const override {
        return [] {
            PointAt(QuestContext::MergeTwoOrders);
            OpenBoard();
        };
    }
    bool IsAlwaysActive() const override { return false; }
};

// Asks the player to buy in the board's store.
struct MergeItemPurchaseQuestInfo : QuestInfo {
    std::vector<std::shared_ptr<ScenarioStep>> helpScenario;

    void Follow(Quest& quest) const override { quest.Count(Message::Receive<MergeTwoShopPurchaseMessage>()); }
    Callback<void()> HelperAction() const override { return WayByScenario(helpScenario); }
    void Describe(Fields& fields) override {
        QuestInfo::Describe(fields);
        FIELDS(helpScenario);
    }
};

void RegisterMergeQuests(Types& types) {
    types.Add<MergeQuestInfo>();
    types.Add<MergeTwoOrdersQuestInfo>();
    types.Add<MergeItemPurchaseQuestInfo>();
    // Names the same three types again, so a new quest has to be considered in both lists.
    FulfilByPlaying<MergeQuestInfo, MergeTwoOrdersQuestInfo, MergeItemPurchaseQuestInfo>();
}

}  // namespace dawn

/*
 * Follows two kinds of campaign quests: one measures how far the battle index has come, the other
 * counts battles that ended in success.
 */
#include "game/battles/campaign/BattleQuests.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modes/BattlerMode.h"
#include "game/quests/QuestHelper.h"

namespace dawn {

void BattlerLevelQuestInfo::Follow(Quest& quest) const { quest.Measure(BattlerMode::Get()->BattleIndex().Stream()); }

Callback<void()> BattlerLevelQuestInfo::HelperAction() const {
    // A scenario that can show the way goes first; the battle map is opened when there is none.
    if (auto way = WayByScenario(helpScenario)) return way;
    return [] { UiManager::Get().ShowUiElement(Screens::BattleMapScreen, {}, {.force = true}); };
}

void BattlerLevelQuestInfo::Describe(Fields& fields) {
    LaterQuestInfo::Describe(fields);
    FIELDS(helpScenario);
}

void WinBattleQuestInfo::Follow(Quest& quest) const {
    // Lost battles send the same message, so they are filtered out by its result.
    quest.Count(Message::Receive<BattlerFinishedAnalyticMessage>().Where(
        [](const BattlerFinishedAnalyticMessage& message) { return message.success; }));
}

}  // namespace dawn

/*
 * Advances the arena's quests by listening to messages that AdventureController and
 * ArenaStoreController publish, so neither of them knows about quests. The helper actions lead to
 * the battle map.
 */
#include "game/battles/arena/ArenaQuests.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/analytics/ShellEvents.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/modes/BattleScreenIds.h"
#include "game/quests/QuestHelper.h"

namespace dawn {

void PlayArenaQuestInfo::Follow(Quest& quest) const {
    using Finished = ArenaStageFinishedAnalyticsMessage;
    // Leaving the arena also publishes a finished stage, with Quit as its result, and must not
    // count.
    quest.Count(Message::Receive<Finished>().Where(
        [](const Finished& message) { return message.result != ArenaStageFinishedContext::Quit; }));
}
Callback<void()> PlayArenaQuestInfo::HelperAction() const {
    return [] { UiManager::Get().ShowUiElement(Screens::BattleMapScreen); };
}

void BuyArenaShopQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<ArenaStoreExchangeMessage>()); }
Callback<void()> BuyArenaShopQuestInfo::HelperAction() const {
    return [] {
        PointAt(QuestContext::ArenaShop);
        UiManager::Get().ShowUiElement(Screens::BattleMapScreen);
    };
}

void SpendArenaChipsQuestInfo::Follow(Quest& quest) const {
    // Passes on the price in place of the message, so that an exchange for 30 counts as 30 and not
    // as one.
    quest.Count(Message::Receive<ArenaStoreExchangeMessage>().Select(
        [](const ArenaStoreExchangeMessage& message) { return BigNumber(message.price); }));
}

}  // namespace dawn

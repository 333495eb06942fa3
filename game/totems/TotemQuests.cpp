/*
 * Connects quests about melting to TotemUpgradedMessage, which the mechanic publishes once for
 * each melting. The basic quest counts every such message, and the one with a target rarity only
 * those with that result. Helper actions open the inventory.
 */
#include "game/totems/TotemQuests.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/quests/QuestHelper.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

void TotemUpgradeQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<TotemUpgradedMessage>()); }
bool TotemUpgradeQuestInfo::IsPossibleWithin(TimeSpan) const {
    const TotemsMechanic* totems = TotemsMechanic::Get();
    // Without a mechanic, or without enough totems of one kind and rarity, the quest is not
    // possible.
    return CreationConditionMet() && totems && totems->HasTotemsToEvolve();
}
Callback<void()> TotemUpgradeQuestInfo::HelperAction() const {
    return [] { UiManager::Get().ShowUiElement(Screens::InventoryScreen, {}, {.force = true}); };
}

Callback<void()> EvolveSomeTotemsQuestInfo::HelperAction() const {
    return [show = TotemUpgradeQuestInfo::HelperAction()] {
        // The pointer is set before the screen opens.
        PointAt(QuestContext::TotemsEvolve);
        show();
    };
}

void TotemEvolveQuestInfo::Follow(Quest& quest) const {
    // The rarity is copied into the filter, so the filter does not depend on this object.
    quest.Count(Message::Receive<TotemUpgradedMessage>().Where(
        [rarity = TargetRarity](const TotemUpgradedMessage& evolved) { return evolved.ResultRarity == rarity; }));
}
TokenList TotemEvolveQuestInfo::DescriptionTokens(const Quest&) const {
    return {Token("[totem_rarity]", TotemUiConfig::Get().GetRarityName(TargetRarity))};
}
void TotemEvolveQuestInfo::Describe(Fields& fields) {
    EvolveSomeTotemsQuestInfo::Describe(fields);
    FIELDS(TargetRarity);
}

}  // namespace dawn

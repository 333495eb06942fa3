/*
 * Lets the automated player open consumables, either as a move of his own or to fulfil a quest.
 * Both ways share one search through the inventory's consumables, which stops at the first item it
 * tries to use and reports whether that worked.
 */
#include "game/inventory/InventoryAutopilot.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/inventory/InventoryService.h"
#include "game/quests/QuestAutopilot.h"

namespace dawn {

namespace {

// Jokers go to the strongest hero who is as rare, all else is opened when there is room for most of it. For a quest any
// room will do.
bool UseConsumable(bool isForQuest) {
    const auto* inventory = InventoryService::Get();
    if (!inventory) return false;
    for (const auto& item : inventory->GetDisplayableItems(ItemType::Consumable)) {
        // The cast is not checked, so whatever lists itself as Consumable must derive from
        // IConsumableItem.
        auto& box = *As<IConsumableItem>(item.get());
        const auto cache = box.GetCache(1);
        if (auto* joker = As<JokerConsumableItem>(&box)) {
            for (const CharacterCard* hero : ICardCollection::OfAccount()->GetSortedUnlockedCards()) {
                if (hero->Rarity() != joker->Rarity() || hero->IsMaxLevel()) continue;
                // The hero must be set before Consume, which asks the joker what it would bring to
                // him. All jokers of this kind are spent at once, while other boxes go one at a
                // time.
                joker->SetCard(hero->ID());
                return box.Consume(joker->GetCache(joker->IntAmount())).has_value();
            }
        } else if (isForQuest ? std::ranges::any_of(cache.currencies, [](const auto& part) { return part.amount > 0; })
                              : cache.FullyAddedRatio() >= 0.7f) {
            return box.Consume(cache).has_value();
        }
    }
    return false;
}

// State and action are one object, as the action needs no data but the flag.
template <bool IsForQuest>
struct UseConsumablesState : IAutopilotState, IAutopilotAction {
    AutopilotActionResult Perform() override { return {UseConsumable(IsForQuest)}; }
};
struct UseConsumables : SimpleActionConfig<UseConsumablesState<false>> {};

}  // namespace

void RegisterInventoryAutopilot(Types& types) {
    types.Add<UseConsumables>();
    FulfilQuests<UseConsumableQuestInfo>(
        [](const Quest&, const UseConsumableQuestInfo&) -> std::unique_ptr<IAutopilotAction> {
            return std::make_unique<UseConsumablesState<true>>();
        });
}

}  // namespace dawn

/*
 * Offers units after a won stage: InitiateSelection draws cards, turns them into units and opens
 * the screen with this selector, and SelectOption announces the choice to whoever subscribed, then
 * closes the screen.
 */
#include "game/battles/arena/UnitRewardSelector.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/BattleScreenIds.h"

namespace dawn {

// Somebody epic first, where there is one. Those who are there already only come again when there are not enough
// others.
static std::vector<CharacterCard*> DrawCards(const std::vector<UnitGroup::Unit>& units, int amount) {
    std::vector<CharacterCard*> candidates, others;
    for (const auto& card : ServicesRegistry::Get<ICardCollection>()->All()) {
        const auto isSame = [&](const auto& unit) { return unit->CardConfig.cardID == card->ID(); };
        candidates.push_back(card.get());
        if (std::ranges::none_of(units, isSame)) others.push_back(card.get());
    }
    // With five cards in all and three of them in the team, two others are too few for three
    // options, so all five are drawn from.
    if (static_cast<int>(others.size()) >= amount) candidates = others;
    Shuffle(candidates);
    // Searching after the shuffle makes it a random epic one. The rotation moves it to the front,
    // where the cut below cannot drop it.
    const auto epic = std::ranges::find(candidates, CardRarity::Epic, &CharacterCard::Rarity);
    if (epic != candidates.end()) std::rotate(candidates.begin(), epic, epic + 1);
    candidates.resize(std::min(candidates.size(), static_cast<size_t>(amount)));
    return candidates;
}

void UnitRewardSelector::InitiateSelection(std::vector<UnitGroup::Unit> aliveUnits, int difficultyLevel,
                                           CancellationToken cancel) {
    units = std::move(aliveUnits);
    options.clear();
    for (const CharacterCard* card : DrawCards(units, REWARD_OPTIONS)) {
        // The star level is the player's own for that card, but the level is the run's difficulty,
        // so a card he has hardly trained is still of use.
        options.push_back(std::make_shared<BattlerUnitInfo>(card->Config(), card->CurrentStarLevel(), difficultyLevel,
                                                            BattleSide::Player));
    }
    UiManager::Get().ShowUiElement(Screens::UnitRewardSelector, this,
                                   {.force = true, .persistent = true, .cancel = cancel});
}

void UnitRewardSelector::SelectOption(int index) {
    // An index outside the options throws and the screen stays open.
    onOptionSelected.Emit(options.at(static_cast<size_t>(index)));
    UiManager::Get().HideUiElement(Screens::UnitRewardSelector);
}

}  // namespace dawn

/*
 * Decides which cards stand in which slots, and turns them into units for a battle. Changes are
 * made to a copy of the cards, which goes to SetCards only once it is valid, so a refused change
 * leaves the choice as it was. FreeSlot holds the rules for a new card, for a single choice and
 * for filling up alike.
 */
#include "game/battles/CharacterSelector.h"

#include <algorithm>

#include "framework/core/MessageService.h"
#include "game/cards/CharacterCardCollection.h"

namespace dawn {

bool ICharacterSelector::IsChosen(CardID card) const {
    // Empty slots hold None, so without the first check None would count as chosen.
    return card != CardID::None && std::ranges::count(CharacterCards().Get(), card) > 0;
}

int ICharacterSelector::FreeSlot(const Cards& cards, CardID card) const {
    const int count = static_cast<int>(cards.size());
    // All slots less the empty ones are the heroes chosen: six slots with two empty make four, and
    // with a limit of four there is no room, although slots are free.
    if (count - std::ranges::count(cards, CardID::None) >= MostHeroes()) return -1;
    for (int slot = 0; slot < count; ++slot) {
        if (cards[static_cast<size_t>(slot)] == CardID::None && CanStandIn(card, slot)) return slot;
    }
    return -1;
}

// Works as a switch: a chosen card is taken out, another is put in if there is room. The message
// is sent only for a removal.
void ICharacterSelector::SelectCard(CardID card) {
    const auto found = std::ranges::find(CharacterCards().Get(), card);
    if (card == CardID::None || found == CharacterCards()->end()) return void(TryAddCard(card));
    RemoveCard(static_cast<int>(found - CharacterCards()->begin()));
    Message::Publish(CharacterRemovedMessage());
}

bool ICharacterSelector::TryAddCard(CardID card) {
    Cards cards = CharacterCards();
    // A card that is already chosen and one without a free slot are refused alike, by -1.
    const int slot = IsChosen(card) ? -1 : FreeSlot(cards, card);
    if (slot < 0) return false;
    cards[static_cast<size_t>(slot)] = card;
    SetCards(std::move(cards));
    return true;
}

void ICharacterSelector::RemoveCard(int slot) {
    Cards cards = CharacterCards();
    // The slot is emptied, not erased, so the others keep their places. An index out of range
    // throws.
    cards.at(static_cast<size_t>(slot)) = CardID::None;
    SetCards(std::move(cards));
}

bool ICharacterSelector::SwapCards(int from, int to) {
    Cards cards = CharacterCards();
    CardID &one = cards.at(static_cast<size_t>(from)), &other = cards.at(static_cast<size_t>(to));
    // Both cards must fit their new slots, but an empty slot may go anywhere. So a card can also
    // be moved to a free place.
    if ((one != CardID::None && !CanStandIn(one, to)) || (other != CardID::None && !CanStandIn(other, from)))
        return false;
    std::swap(one, other);
    SetCards(std::move(cards));
    return true;
}

ICharacterSelector::Cards ICharacterSelector::Strongest(const std::vector<CharacterCard*>& strongestFirst) const {
    Cards cards(CharacterCards()->size());
    // Earlier cards take the first slot that suits them, and later ones get what is left, so the
    // order of the list decides. A card that fits nowhere is passed over.
    for (const CharacterCard* card : strongestFirst) {
        if (const int slot = FreeSlot(cards, card->ID()); slot >= 0) cards[static_cast<size_t>(slot)] = card->ID();
    }
    return cards;
}

void ICharacterSelector::AutoFill(const std::vector<CharacterCard*>& strongestFirst) {
    Cards cards = Strongest(strongestFirst);
    // Sorts a copy, so only the choice of heroes is compared, not their slots: 3, 1, 2 equals 1,
    // 2, 3.
    const auto sorted = [](Cards all) {
        std::ranges::sort(all);
        return all;
    };
    // The same heroes stay where the player has put them.
    if (sorted(cards) != sorted(CharacterCards())) SetCards(std::move(cards));
}

std::vector<UnitGroup::Unit> ICharacterSelector::UnitsOf(const Cards& cards, const UnitGroup& before) {
    std::vector<UnitGroup::Unit> units;
    for (CardID id : cards) {
        const auto found = std::ranges::find_if(
            before.Units(), [id](const auto& unit) { return unit && unit->CardConfig.cardID == id; });
        const auto* collection = ServicesRegistry::Get<ICardCollection>();
        const CharacterCard* card = collection ? collection->GetCard(id) : nullptr;
        // A unit from before is used again with its wounds, and with the level it had then, even
        // if the card has risen since. A card that is found in neither place leaves an empty slot,
        // so the result has as many slots as `cards`.
        if (found != before.Units().end()) units.push_back(*found);
        else if (!card) units.push_back(nullptr);
        else
            units.push_back(std::make_shared<BattlerUnitInfo>(card->Config(), card->CurrentStarLevel(),
                                                              card->CurrentLevel(), BattleSide::Player));
    }
    return units;
}

}  // namespace dawn

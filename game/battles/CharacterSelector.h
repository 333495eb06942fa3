#pragma once

#include "framework/core/Context.h"
#include "game/battles/BattlerUnit.h"

namespace dawn {

class CharacterCard;

// A hero left his place because the player wanted it so.
struct CharacterRemovedMessage : BaseContextMessage {};

// Where the player picks the heroes for a fight. Each gesture changes the slots once.
class ICharacterSelector {
public:
    using Cards = std::vector<CardID>;  // by slot; `None` where it is empty
    virtual ~ICharacterSelector() = default;

    virtual const Property<Cards>& CharacterCards() const = 0;
    // Begins the fight; false where it can't.
    virtual bool ConfirmSelection() = 0;
    virtual int MostHeroes() const { return static_cast<int>(CharacterCards()->size()); }
    virtual bool CanStandIn(CardID card, int slot) const { return true; }

    bool IsChosen(CardID card) const;
    // Puts the hero into the first slot that is free and right for him, or takes him out.
    void SelectCard(CardID card);
    bool TryAddCard(CardID card);
    void RemoveCard(int slot);
    // False where one of them may not stand in the other's place.
    bool SwapCards(int from, int to);
    // The strongest heroes who have room beside each other, each in his slot.
    Cards Strongest(const std::vector<CharacterCard*>& strongestFirst) const;
    // Lets those fight.
    void AutoFill(const std::vector<CharacterCard*>& strongestFirst);

protected:
    virtual void SetCards(Cards cards) = 0;
    // Makes the units that these heroes are in a fight. Who was in `before` stays the same unit.
    static std::vector<UnitGroup::Unit> UnitsOf(const Cards& cards, const UnitGroup& before);

private:
    // The first free slot where that hero may stand; -1 where there is none.
    int FreeSlot(const Cards& cards, CardID card) const;
};

}  // namespace dawn

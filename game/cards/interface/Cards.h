#pragma once

#include <string>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/reactive/Property.h"
#include "game/cards/interface/ModuleTotems.h"
#include "game/numbers/BigNumber.h"

// What features below the hero cards know of them: prices that name a hero, rewards that hold one.
namespace dawn {

class CurrencyAddContext;
struct SpriteSource;
enum class RefContext : int32_t;

// The heroes. Content names them beside their cards. Saves hold the numbers, analytics the names.
#define NO_CARD(X) X(None, 0)
OPEN_ENUM(CardID, int32_t, NO_CARD)

#define CARD_RARITIES(X) X(Rare, 0) X(Epic, 1)
NAMED_ENUM(CardRarity, int32_t, CARD_RARITIES)

class ICard {
public:
    virtual ~ICard() = default;
    virtual CardID ID() const = 0;
    virtual CardRarity Rarity() const = 0;
    virtual const SpriteSource& Portrait() const = 0;
    // The shards that the player has toward the next star level.
    virtual const Property<int>& Shards() const = 0;
    // 0 while it is locked.
    virtual const Property<int>& StarLevel() const = 0;
    virtual bool IsUnlocked() const = 0;
    virtual bool CanStarLevelUp() const = 0;

    virtual void AddShards(int amount, const CurrencyAddContext& context) = 0;
    // Takes the shards, as far as there are any. Unlocks a locked card.
    virtual void StarLevelUp() = 0;
};

// The account's cards, to which all rewards go: ServicesRegistry::Get<ICardCollectionForRewards>().
class ICardCollectionForRewards {
public:
    virtual ~ICardCollectionForRewards() = default;
    // Gives none for a card that is not in the game.
    virtual ICard* GetCard(CardID id) const = 0;
    // The cards that random rewards may draw.
    virtual const std::vector<CardID>& AvailableToRoll() const = 0;
    // What a whole card is worth to somebody who has it already.
    virtual int FullCharacterToShards() const = 0;
};

// A module as the hero knows it who manages it. Each ModuleController is one.
class IManagedModule {
public:
    virtual ~IManagedModule() = default;
    virtual std::string Name() const = 0;
    virtual bool IsBuilt() const = 0;
    // The module's id, by which timed effects find it.
    virtual dawn::RefContext RefContext() const = 0;
    virtual const ITotemsModuleController& Totems() const { return NoTotemsModuleController::Instance(); }
};

// A hero as the module knows him that he manages.
class ICharacterCard : public ICard {
public:
    // 0 while it is locked.
    virtual const Property<int>& Level() const = 0;
    // By how much he multiplies what the module makes.
    virtual BigNumber VirodaMultiplier() const = 0;
    // Tells him which module he manages; none when he manages none any more.
    virtual void SetModule(IManagedModule* module) = 0;
};

// Where heroes wait for the player: ServicesRegistry::Get<IHeroPlaces>().
class IHeroPlaces {
public:
    virtual ~IHeroPlaces() = default;
    // The number, from 1, of the first city with a module that he manages; 0 for none.
    virtual int CenterOf(CardID id) const = 0;
    // The number of the loaded city; 0 when there is none.
    virtual int CurrentCenterNumber() const = 0;
    // The number of the last city that the player has reached.
    virtual int LastUnlockedCenterNumber() const { return CurrentCenterNumber(); }
    // One of the modules of the city where the player lives is his to manage.
    virtual bool IsNeededAtHome(CardID id) const { return false; }
};

// The heroes of the running city, battle or event: ServicesRegistry::Get<IManagerCards>().
class IManagerCards {
public:
    virtual ~IManagerCards() = default;
    // Gives none for a card that is not in the game.
    virtual ICharacterCard* GetManager(CardID id) const = 0;
    // Who manages that module: whom its settings name, unless others are there for it.
    virtual CardID ManagerOf(RefContext module, CardID named) const { return named; }
    // Random rewards may draw it from now on.
    virtual void SetAsAvailable(CardID id) = 0;
    // Makes the skills of all heroes ready at once.
    virtual void ResetSkills() = 0;
};

}  // namespace dawn

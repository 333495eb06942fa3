#pragma once

#include "framework/entities/EntityController.h"
#include "game/cards/CharacterCard.h"

namespace dawn {

struct CharacterCardCollectionSettings : SettingsComponent {
    void Describe(Fields& fields) override;
    std::vector<Handle<CharacterCardConfig>> cards;  // in the order in which they are shown
    std::vector<Handle<BaseCardConfig>> configs;     // every unit that battles may name
    int fullCharacterToShards = 15;
};

struct CharacterCardCollectionStatus : Component {
    // Makes the hero's data where there are none. Those of heroes whom the game no longer knows are kept.
    std::shared_ptr<CharacterCardData> GetData(CardID id);
    void Save(SaveStream& s) override;

    std::vector<std::shared_ptr<CharacterCardData>> data;
    std::vector<CardID> availableToRoll;  // in the order in which they came
};

// What a missing shard costs in gems. On the account.
struct ResourceCoefSettings : SettingsComponent {
    OrderedMap<CardRarity, float> rarities;
    void Describe(Fields& fields) override { FIELDS(rarities); }
    // 1 where nothing is set.
    static float RarityCoef(CardRarity rarity);
};

// The heroes whom a new collection begins with. It is empty after that.
struct InitialCardsStatus : Component {
    void Describe(Fields& fields) override { FIELDS(cards); }
    void Save(SaveStream& s) override { s(cards); }
    std::vector<CardID> cards;
};

// The heroes of the player. The account has its collection, and an event's city may have one of its own. Whichever
// belongs to what is loaded is found as a service:
//
//     if (auto* cards = ServicesRegistry::Get<ICardCollection>()) ...
//
// Rewards always go to the account's: see ICardCollectionForRewards.
class CharacterCardCollectionController : public EntityController,
                                          public IManagerCards,
                                          public ICardCollectionForRewards {
public:
    // The account's collection, also while an event's city has its own.
    static CharacterCardCollectionController* OfAccount();

    void SetEntity(Entity& e) override;
    // Makes the cards anew. The first time, the initial ones are unlocked.
    void Load();
    // Lets features find this collection until that lifetime ends. Then they find the one before again.
    void RegisterAsCurrent(Lifetime& life);

    const std::vector<std::shared_ptr<CharacterCard>>& All() const { return all; }
    // Gives none for a hero who isn't in the game.
    CharacterCard* GetCard(CardID id) const override;
    ICharacterCard* GetManager(CardID id) const override { return GetCard(id); }
    // Finds the settings of any unit, also of those that nobody collects.
    const BaseCardConfig* FindConfig(CardID id) const;

    const std::vector<CardID>& AvailableToRoll() const override { return status->availableToRoll; }
    void SetAsAvailable(CardID id) override;
    void ResetSkills() override;
    int FullCharacterToShards() const override { return settings->fullCharacterToShards; }

    // ---- as screens list them ----

    using Cards = std::vector<CharacterCard*>;
    // All cards: the three lists below, one after the other.
    Cards GetSortedAllCards() const;
    // The unlocked heroes, the strongest first.
    virtual Cards GetSortedUnlockedCards() const;
    // The locked heroes whom the cities reached so far have to offer, the epic ones first.
    Cards GetSortedInProgressCards() const;
    // The other locked heroes, in the order in which they will be met.
    Cards GetSortedLockedCards() const;

    // ---- for analytics, of the unlocked ones; whole numbers ----

    int UnlockedCards() const;
    int AverageLevel() const { return Average(&CharacterCard::Level); }
    int AverageStarLevel() const { return Average(&CharacterCard::StarLevel); }

protected:
    virtual const std::vector<Handle<CharacterCardConfig>>& CardConfigs() const { return settings->cards; }
    virtual std::shared_ptr<CharacterCard> CreateCard(const CharacterCardConfig& config,
                                                      std::shared_ptr<CharacterCardData> data) const {
        return std::make_shared<CharacterCard>(config, std::move(data));
    }

private:
    static bool IsInProgress(const CharacterCard& card);
    int Average(const Property<int>& (CharacterCard::*value)() const) const;

    const CharacterCardCollectionSettings* settings = nullptr;
    CharacterCardCollectionStatus* status = nullptr;
    std::vector<std::shared_ptr<CharacterCard>> all;
};
using ICardCollection = CharacterCardCollectionController;

// Finds the player's own hero, wherever the player is. Raises for one that is not in the game.
CharacterCard& FindHero(CardID id);

void RegisterCards(Types& types);

}  // namespace dawn

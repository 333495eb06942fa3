#pragma once

#include "game/cards/CharacterCardCollection.h"
#include "game/modules/Center.h"

// A run is played with heroes of its own: as strong as the player's at its beginning, and gone at its end.
namespace dawn {

// Says who manages a module: the first of these heroes whom the player has, or else the last.
struct RogueliteCardInfo {
    RefContext moduleRefContext = RefContext::None;
    std::vector<CardID> cards;

    CardID GetCardID() const;
    void Describe(Fields& fields);
};

// The heroes of a difficulty, and what their levels cost and do.
class RogueliteCardSetConfig : public Asset {
public:
    LevelUpgradeCost levelUpgradeCost;
    int maxLevelMultiplier = 10;                     // card levels for each star level
    Handle<ProgressiveValueAsset> virodaMultiplier;  // of the managed module, by card level
    std::vector<RogueliteCardInfo> set;

    std::vector<CardID> Cards() const;
    void Describe(Fields& fields) override;
};

// The heroes of the present run, by their module.
struct RogueliteCardsStatus : Component {
    OrderedMap<RefContext, CardID> cachedSet;

    void Cache(const RogueliteCardSetConfig& config);
    bool Has(CardID card) const;
    CardID Get(RefContext module) const { return cachedSet.GetOr(module, CardID::None); }
    void Save(SaveStream& s) override { s.Dictionary(cachedSet); }
};

class RogueliteCharacterCard : public CharacterCard {
public:
    RogueliteCharacterCard(const CharacterCardConfig& config, std::shared_ptr<CharacterCardData> data,
                           const RogueliteCardSetConfig& run)
        : CharacterCard(config, std::move(data)), run(run) {}

    int MaxLevelMultiplier() const override { return run.maxLevelMultiplier; }
    SingleCurrencyInstance ResourcesToLevel() const override { return run.levelUpgradeCost.Resources(Level()); }
    SingleCurrencyInstance AdditionalResourcesToLevel() const override {
        return {CharacterCard::AdditionalResourcesToLevel().type, 0};
    }
    bool HasVirodaSkill() const override { return false; }

protected:
    BigNumber BaseVirodaMultiplier() const override {
        return run.virodaMultiplier ? run.virodaMultiplier->Get(Level()) : 1;
    }

private:
    const RogueliteCardSetConfig& run;
};

// The heroes of a run, a part of its city.
class RogueliteCardCollectionController : public CharacterCardCollectionController, public ICenterPart {
public:
    // Gives none outside the run's city.
    static RogueliteCardCollectionController* Current();

    void PrepareLoad(Lifetime& whileLoaded) override;
    CardID ManagerOf(RefContext module, CardID named) const override;
    // Lists only the heroes who work, the strongest first.
    Cards GetSortedUnlockedCards() const override;

    // Heroes who are new to the run begin as they are on the account, with all their stars.
    void TakeLevelsOfAccount();
    void ResetLevels();

protected:
    const std::vector<Handle<CharacterCardConfig>>& CardConfigs() const override { return configs; }
    std::shared_ptr<CharacterCard> CreateCard(const CharacterCardConfig& config,
                                              std::shared_ptr<CharacterCardData> data) const override;

private:
    CharacterCardData& DataOf(const CharacterCard& card) const;
    std::vector<Handle<CharacterCardConfig>> configs;
};

}  // namespace dawn

#pragma once

#include <array>

#include "framework/entities/EntityReferences.h"
#include "game/events/ChipGames.h"
#include "game/rewards/RewardInfo.h"
#include "game/roguelite/RogueliteScreenIds.h"

// Cards out of a chest, one of which the player may take. What they offer follows from what he has built.
namespace dawn {

#define GAMBLING_REWARD_GROUPS(X) X(Resources, 0) X(Skills, 1)
NAMED_ENUM(EGamblingRewardGroup, int32_t, GAMBLING_REWARD_GROUPS)
#define GAMBLING_REWARD_RARITIES(X) X(Common, 0) X(Uncommon, 1) X(Rare, 2) X(Epic, 3) X(Legendary, 4)
NAMED_ENUM(EGamblingRewardRarity, int32_t, GAMBLING_REWARD_RARITIES)

struct RogueliteGamblingRewardRarityInfo {
    EGamblingRewardRarity rarity = EGamblingRewardRarity::Common;
    float baseWeight = 0;
    std::string analyticsId;
    RewardInfo reward;

    // Technologies make common rewards rarer, and all others more frequent.
    float GetWeight(int technologyLevel) const {
        return std::max(baseWeight + static_cast<float>(rarity == EGamblingRewardRarity::Common ? -technologyLevel
                                                                                                : technologyLevel),
                        0.0f);
    }
    void Describe(Fields& fields);
};
// One thing that a card can offer, in all its rarities. It comes the more often the higher its module is, or all of
// them together for what belongs to none.
struct RogueliteGamblingRewardEffectInfo {
    float baseWeight = 1, addWeight = 0, modWeight = 1;
    RefContext module = RefContext::None;
    std::vector<RogueliteGamblingRewardRarityInfo> rarityRewards;

    float GetWeight(int moduleLevel) const {
        return baseWeight + addWeight * Pow(modWeight, static_cast<float>(moduleLevel));
    }
    void Describe(Fields& fields);
};
struct RogueliteGamblingRewardGroupInfo {
    EGamblingRewardGroup type = EGamblingRewardGroup::Resources;
    std::vector<float> weights;  // by the number of the card: for the first one, the second...
    std::vector<RogueliteGamblingRewardEffectInfo> rewards;
    void Describe(Fields& fields);
};
struct RogueliteGamblingSettings : SettingsComponent {
    int baseCost = 1, cardRollCount = 3;
    int tutorialCardIndex = 1;  // the one that a tutorial points at
    std::vector<RogueliteGamblingRewardRarityInfo> tutorialRewards;
    std::vector<RogueliteGamblingRewardGroupInfo> rewardPool;
    void Describe(Fields& fields) override;
};

using RogueliteGamblingResult = std::vector<RogueliteGamblingRewardRarityInfo>;  // one for each card

// Cards that were paid for, by their place in the settings.
struct RogueliteTableStatus : Component {
    std::vector<int32_t> cards;
    void Save(SaveStream& s) override { s(cards); }
};

class RogueliteGamblingController : public EntityController, public IEventPart, public IChipMechanic {
public:
    void SetEntity(Entity& e) override;
    void BeforeLoad(Lifetime& whileLoaded) override { ServicesRegistry::Register<IChipMechanic>(whileLoaded, *this); }

    // The bet can't be raised in this game.
    Property<bool>& Modified() override { throw NotImplemented("the draw has one price"); }
    int ModifierCost() const override { throw NotImplemented("the draw has one price"); }
    int ChipCost() const override { return settings->baseCost; }
    UiElementType Screen() const override { return Screens::EventGamblingScreen; }
    int TutorialCardIndex() const { return settings->tutorialCardIndex; }

    // Draws cards, for those who have paid. They stay on the table until one is taken, also when the game is closed.
    RogueliteGamblingResult Play();
    // The cards that lie on the table now, if any.
    RogueliteGamblingResult OnTable() const;
    // Draws a reward for each card.
    RogueliteGamblingResult GetRewardsPool() const;
    // For developers: how often each card came in so many draws, a line for each. Nobody gets anything.
    std::string CheatRolls(int draws) const;
    void Grant(const RogueliteGamblingRewardRarityInfo& card, SceneObject* sender);
    // Called when the run is over. Of what still lies there, the best card that is of use at home goes with the player.
    void ClearTable();
    void OnEventFinished() override { table->cards.clear(); }

    void SetGambleTechnologyRollModifier(EGamblingRewardGroup group, int modifier) {
        rollModifiers[static_cast<size_t>(group)] = modifier;
    }
    // How often each rarity comes, from the common one up.
    std::vector<float> GetRarityWeights(EGamblingRewardGroup group) const {
        return GetRarityWeights(group, ModifierOf(group));
    }
    std::vector<float> GetRarityWeights(EGamblingRewardGroup group, int modifier) const;

private:
    int ModifierOf(EGamblingRewardGroup group) const { return rollModifiers[static_cast<size_t>(group)]; }
    std::vector<const RogueliteGamblingRewardRarityInfo*> AllCards() const;
    const RogueliteGamblingSettings* settings = nullptr;
    RogueliteTableStatus* table = nullptr;
    std::array<int, 2> rollModifiers{};
};

void RegisterRogueliteGambling(Types& types);

}  // namespace dawn

#pragma once

#include "game/cards/interface/SkillTargets.h"
#include "game/numbers/ProgressiveValues.h"
#include "game/rewards/RewardInfo.h"

namespace dawn {

class CharacterCard;

// What a hero's skill does for the city. Its strength grows with the level of the skill.
class SkillEffect : public Object {
public:
    CommonProgressiveValue value;  // level 0 of a skill has the value of level 1 here

    BigNumber GetValue(int level) const { return value.Get(level + 1); }
    virtual TokenList DescriptionToken(int level) const;
    virtual Gain Brings(const CharacterCard& card, int level) const = 0;
    // Does nothing where the city has nothing to use the skill on.
    virtual void Use(CharacterCard& card, int level) const = 0;
    void Describe(Fields& fields) override;
};

// Cures so many survivors of heatstroke.
class CureSkillEffect : public SkillEffect {
public:
    Gain Brings(const CharacterCard& card, int level) const override;
    void Use(CharacterCard& card, int level) const override;
};

// Calms the survivors: their needs are met by so much.
class DecreaseAngerSkillEffect : public SkillEffect {
public:
    TokenList DescriptionToken(int level) const override;
    Gain Brings(const CharacterCard& card, int level) const override;
    void Use(CharacterCard& card, int level) const override;
};

// What his module makes in so many minutes, at once.
class ProduceModuleResourceSkillEffect : public SkillEffect {
public:
    int minValuePerLevel = 0;
    int AbsoluteMinAmount(int level) const { return (level + 1) * minValuePerLevel; }
    SingleCurrencyInstance Made(const IWorkModule& module, int level) const;
    Gain Brings(const CharacterCard& card, int level) const override;
    void Use(CharacterCard& card, int level) const override;
    void Describe(Fields& fields) override;
};

// Makes his module better for a while.
class PropertyModifierSkillEffect : public SkillEffect {
public:
    BoostedProperty target = BoostedProperty::AgentSpeed;
    float duration = 0;  // in seconds
    TokenList DescriptionToken(int level) const override;
    Gain Brings(const CharacterCard& card, int level) const override;
    void Use(CharacterCard& card, int level) const override;
    void Describe(Fields& fields) override;
};

// Gives another currency for what the skill costs.
class ResourceExchangeSkillEffect : public SkillEffect {
public:
    Currency to = Currency::Gems;
    Gain Brings(const CharacterCard& card, int level) const override;
    void Use(CharacterCard& card, int level) const override;
    void Describe(Fields& fields) override;
};

class CharacterCardSkill : public Asset {
public:
    struct SkillLevelUpData {
        int exchangesForUp = 1;  // how many uses lead to the next level
        RewardInfo rewardForUp;
        void Describe(Fields& fields);
    };

    LocalizableText name, description;
    SpriteSource icon;
    int cooldownInSeconds = 0;
    Currency priceCurrency = Currency::Gems;
    CommonProgressiveValue priceProgression;
    std::vector<SkillLevelUpData> levels;  // from level 0; the last entry holds for all further ones
    std::shared_ptr<SkillEffect> effect;

    SingleCurrencyInstance UsePrice(int currentLevel) const {
        return {priceCurrency, priceProgression.Get(currentLevel + 1)};
    }
    const SkillLevelUpData& LevelUpData(int currentLevel) const;
    void Describe(Fields& fields) override;
};

void RegisterCardSkills(Types& types);

}  // namespace dawn

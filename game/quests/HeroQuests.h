#pragma once

#include "framework/scenarios/ScenarioStep.h"
#include "game/cards/interface/Cards.h"
#include "game/quests/LaterQuest.h"

// Quests about heroes and chests.
namespace dawn {

class CharacterCard;
class Types;

// A level for one hero: a given one, or one of the weakest who work, drawn when the quest begins.
class CardLevelQuestInfo : public LaterQuestInfo {
public:
    CardID card = CardID::None;

    void Follow(Quest& quest) const override;
    void Recall(Quest& quest) const override;
    bool OutlivesCity() const override { return true; }
    TokenList DescriptionTokens(const Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    bool InnerActivationConditionMet(const IQuestParent& parent) const override;
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
    void Describe(Fields& fields) override;
    CharacterCard* Card() const;  // none before it is known whom the player has

private:
    CardID Resolve() const;
    mutable CardID resolvedCard = CardID::None;
};

// So many heroes of at least that level, or with so many stars.
class MainCardsCountQuestInfo : public LaterQuestInfo {
public:
    std::vector<std::shared_ptr<ScenarioStep>> helpScenario;

    TokenList DescriptionTokens(const Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool OutlivesCity() const override { return true; }
    void Describe(Fields& fields) override;

protected:
    int required = 1;
    void FollowCount(Quest& quest, const Stream<Unit>& changes,
                     const Property<int>& (CharacterCard::*value)() const) const;
};
class MainCardsCountLevelRequire : public MainCardsCountQuestInfo {
public:
    void Follow(Quest& quest) const override;
    void Describe(Fields& fields) override;
};
class MainCardsCountStarRequire : public MainCardsCountQuestInfo {
public:
    void Follow(Quest& quest) const override;
    void Describe(Fields& fields) override;
};

// Chests from the store or an offer.
class OpenChestQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
};

// Uses of one hero's skill in the city.
class UseCardSkillQuestInfo : public QuestInfo {
public:
    CardID card = CardID::None;

    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    bool CreationConditionMet() const override;
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
    void Describe(Fields& fields) override;
};
class UseAnyCardSkillQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

void RegisterHeroQuests(Types& types);

}  // namespace dawn

#pragma once

#include "game/quests/Quest.h"

namespace dawn {

// How many runs must end, at that difficulty or a higher one...
class CompleteRogueliteEventQuestInfo : public QuestInfo {
public:
    int difficulty = 1;  // from 0
    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool CreationConditionMet() const override;
    bool IsPossibleWithin(TimeSpan time) const override;
    void Describe(Fields& fields) override;
};
// ...or at any.
class FinishRogueliteQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    bool CreationConditionMet() const override;
    bool IsPossibleWithin(TimeSpan time) const override;
};

}  // namespace dawn

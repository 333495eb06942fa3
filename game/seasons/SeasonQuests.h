#pragma once

#include "game/quests/Quest.h"

// Quests about the season. The comments say what `requiredValue` is.
namespace dawn {

class SeasonQuestInfo : public QuestInfo {
public:
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};
// Levels of the pass.
class BattlePassLevelUpQuestInfo : public SeasonQuestInfo {
    void Follow(Quest& quest) const override;
};
// Main rewards of the board.
class DailyGamblingClaimMainRewardQuestInfo : public SeasonQuestInfo {
    void Follow(Quest& quest) const override;
};
// Tokens to get.
class DailyGamblingClaimTokenQuestInfo : public SeasonQuestInfo {
    void Follow(Quest& quest) const override;
};
// Whole boards.
class DailyGamblingCollectAllResourcesQuestInfo : public SeasonQuestInfo {
    void Follow(Quest& quest) const override;
};
// Plays.
class DailyGamblingPlayGameQuestInfo : public SeasonQuestInfo {
    void Follow(Quest& quest) const override;
};

}  // namespace dawn

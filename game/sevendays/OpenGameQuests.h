#pragma once

#include "game/quests/Quest.h"

// Quests that are fulfilled by coming back to the game.
namespace dawn {

class Types;

// The player is here for the first time on a day, by the server's time: he has come, or stayed past midnight.
struct DailyLoginEvent {};

// Asks the player to open the game so many times, or on so many days.
class OpenGameQuestInfo : public QuestInfo {
public:
    bool triggeredOncePer24Hours = false;
    void Follow(Quest& quest) const override;
    void Describe(Fields& fields) override;
};
// Asks the player to open the game on so many days of a week.
class OpenGameSomeDaysQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    bool IsPossibleWithin(TimeSpan time) const override;
};

void RegisterOpenGameQuests(Types& types);
void RegisterSevenDaysAutopilot(Types& types);

}  // namespace dawn

#pragma once

#include "game/quests/Quest.h"

// Quests for those who come back.
namespace dawn {

class Types;

// The first load of a day, by the server's time.
struct DailyLoginEvent {};

// So many times, or on so many days.
class OpenGameQuestInfo : public QuestInfo {
public:
    bool triggeredOncePer24Hours = false;
    void Follow(Quest& quest) const override;
    void Describe(Fields& fields) override;
};
// On another day than the last time.
class OpenGameSomeDaysQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
};

void RegisterOpenGameQuests(Types& types);
void RegisterSevenDaysAutopilot(Types& types);

}  // namespace dawn

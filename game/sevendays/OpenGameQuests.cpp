/*
 * Counts how often, or on how many days, the game was opened. Progress lives in the quest's saved
 * value, and whether there is one tells a quest that has just begun from one that is resumed.
 */
#include "game/sevendays/OpenGameQuests.h"

#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/quests/QuestAutopilot.h"

namespace dawn {

void OpenGameQuestInfo::Follow(Quest& quest) const {
    const BigNumber before = quest.SavedValue().value_or(0);
    // Each Follow counts as one opening: no value becomes 1, a saved 2 becomes 3.
    if (!triggeredOncePer24Hours) return quest.SetSavedValue(before + BigNumber::One);
    if (!quest.SavedValue()) quest.SetSavedValue(BigNumber::One);  // the day on which it began
    quest.Count(Message::Receive<DailyLoginEvent>());
}
void OpenGameQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(triggeredOncePer24Hours);
}

// Counts today, and each day that begins while the player stays. By the next frame a week that has ended is gone.
static void CountDays(Quest& quest, bool isNewDay) {
    Frame::Get().Next(quest.WhileActive(), [&quest, isNewDay] {
        const DateTime today = TimeSystem::Get().DateTimeNow().Date();
        // The timer calls CountDays again at midnight, which sets the next one. Both waits are
        // bound to WhileActive because they hold the quest by reference.
        TimeSystem::Get().AddTimer(quest.WhileActive(), today + TimeSpan::FromDays(1),
                                   [&quest] { CountDays(quest, true); });
        const auto* weekly = ServicesRegistry::Get<WeeklyQuestsService>();
        // A resumed quest gains a day only if the player was last seen on an earlier date: a saved
        // 2 becomes 3 after a night away, but stays 2 after a restart on the same day.
        if (isNewDay || (weekly && weekly->OfflineController().LastSeen().Date() < today))
            quest.SetSavedValue(quest.CurrentValue().Get() + BigNumber::One);
    });
}

void OpenGameSomeDaysQuestInfo::Follow(Quest& quest) const {
    const auto saved = quest.SavedValue();
    // Saves 0 at first, so that a later Follow knows the quest has begun; CountDays then adds the
    // first day.
    quest.SetSavedValue(saved.value_or(0));
    CountDays(quest, !saved);
}

bool OpenGameSomeDaysQuestInfo::IsPossibleWithin(TimeSpan time) const { return requiredValue <= DaysWithin(time); }

void RegisterOpenGameQuests(Types& types) {
    types.Add<OpenGameQuestInfo>();
    types.Add<OpenGameSomeDaysQuestInfo>();
    FulfilByPlaying<OpenGameQuestInfo, OpenGameSomeDaysQuestInfo>();
}

}  // namespace dawn

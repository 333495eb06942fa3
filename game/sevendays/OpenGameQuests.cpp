#include "game/sevendays/OpenGameQuests.h"

#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/quests/QuestAutopilot.h"

namespace dawn {

void OpenGameQuestInfo::Follow(Quest& quest) const {
    const BigNumber before = quest.SavedValue().value_or(0);
    if (!triggeredOncePer24Hours) return quest.SetSavedValue(before + BigNumber::One);
    if (!quest.SavedValue()) quest.SetSavedValue(BigNumber::One);  // the day on which it began
    quest.Count(Message::Receive<DailyLoginEvent>());
}
void OpenGameQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(triggeredOncePer24Hours);
}

void OpenGameSomeDaysQuestInfo::Follow(Quest& quest) const {
    quest.SetSavedValue(quest.SavedValue().value_or(0));
    Frame::Get().Next(quest.WhileActive(), [&quest] {
        const auto* weekly = ServicesRegistry::Get<WeeklyQuestsService>();
        if (weekly && weekly->OfflineController().LastSeen().Date() != TimeSystem::Get().DateTimeNow().Date()) {
            quest.SetSavedValue(quest.CurrentValue().Get() + BigNumber::One);
        }
    });
}

void RegisterOpenGameQuests(Types& types) {
    types.Add<OpenGameQuestInfo>();
    types.Add<OpenGameSomeDaysQuestInfo>();
    FulfilByPlaying<OpenGameQuestInfo, OpenGameSomeDaysQuestInfo>();
}

}  // namespace dawn

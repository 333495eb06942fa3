#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestHelper.h"
#include "game/quests/QuestScreenIds.h"

// Quests about the quests of the day, and the player who is a program. Only content names them.
namespace dawn {

// Asks for so many claimed quests of the day.
struct DailyQuestsCompleteQuestInfo : QuestInfo {
    void Follow(Quest& quest) const override {
        quest.Count(Message::Receive<QuestCompletedAnalyticMessage>().Where([this](const auto& message) {
            return message.IsDailyQuest() && message.State == QuestState::RewardTaken && IsCounted();
        }));
    }
    bool IsPossibleWithin(TimeSpan time) const override {
        const auto* today = ServicesRegistry::Get<DailyQuestsService>();
        return today && requiredValue <= DaysWithin(time) * static_cast<int>(today->All().size());
    }
    // The screen that it leads to may be the one that it leads away from, which closes first.
    Callback<void()> HelperAction() const override {
        return [this] {
            Frame::Get().Next(Lifetime::Forever(), [pointsAt = PointsAt()] {
                if (pointsAt) PointAt(*pointsAt);
                UiManager::Get().ShowUiElement(Screens::DailyQuestsScreen, 0);
            });
        };
    }

protected:
    virtual bool IsCounted() const { return true; }
    virtual std::optional<QuestContext> PointsAt() const { return {}; }
};

// Asks for so many days on which no quest was left.
struct DailyQuestsCompleteAllQuestInfo : DailyQuestsCompleteQuestInfo {
    bool IsPossibleWithin(TimeSpan time) const override { return requiredValue <= DaysWithin(time); }

protected:
    bool IsCounted() const override {
        const auto* today = ServicesRegistry::Get<DailyQuestsService>();
        return today && today->AllCompleted();
    }
    std::optional<QuestContext> PointsAt() const override { return QuestContext::DailyQuestReward; }
};

// Opens the boxes that he has earned, and does what is still to do today and this week.
struct DoDailyQuestsState : IAutopilotState {
    AutopilotActionResult Perform() override {
        for (PeriodicQuestsService* service : AllPeriodicQuests()) {
            for (const auto& box : service->Rewards()) {
                if (!box->CanClaim()) continue;
                box->Claim(nullptr, true);
                return {true};
            }
            if (std::ranges::any_of(service->All(), [](const auto& quest) { return GoOnWith(*quest); })) return {true};
        }
        return {};
    }
};
struct DoDailyQuests : SimpleActionConfig<DoDailyQuestsState> {};

void RegisterQuestsAboutQuests(Types& types) {
    types.Add<DailyQuestsCompleteQuestInfo>();
    types.Add<DailyQuestsCompleteAllQuestInfo>();
    types.Add<DoDailyQuests>();
    FulfilByPlaying<DailyQuestsCompleteQuestInfo, DailyQuestsCompleteAllQuestInfo>();
}

}  // namespace dawn

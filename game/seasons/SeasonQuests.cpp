#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "game/quests/Quest.h"
#include "game/quests/QuestAutopilot.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/Gambling.h"
#include "game/seasons/SkinableEvent.h"

// Quests about the season. Each comment says what `requiredValue` counts. Only content names them.
namespace dawn {

struct SeasonQuestInfo : QuestInfo {
    // A game that goes on past the end of a season keeps its list.
    bool IsPossibleWithin(TimeSpan) const override {
        const auto* season = SkinableEventService::Get();
        return season && season->TimeLeft() > TimeSpan();
    }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};
// Levels of the pass that the player must reach. Who has reached the last one has done all that can be asked.
struct BattlePassLevelUpQuestInfo : SeasonQuestInfo {
    void Follow(Quest& quest) const override {
        quest.Count(Message::Receive<BattlePassLevelUpMessage>());
        // The pass may wake in the same frame.
        Frame::Get().Next(quest.WhileActive(), [&quest] {
            const auto* pass = BattlePassService::Get();
            if (!pass || !pass->IsAvailable()) return;
            const Property<float>& toTheLast = pass->Model().Get()->Levels().back()->Progress();
            toTheLast.Subscribe(quest.WhileActive(), [&quest](float progress) {
                if (progress >= 1) quest.SetSavedValue(quest.RequiredValue());
            });
        });
    }
};
// Main rewards of the board that the player must win.
struct DailyGamblingClaimMainRewardQuestInfo : SeasonQuestInfo {
    void Follow(Quest& quest) const override { quest.Count(Message::Receive<GamblingMainRewardClaimedMessage>()); }
};
// Tokens that the player must get.
struct DailyGamblingClaimTokenQuestInfo : SeasonQuestInfo {
    SpriteSource Icon() const override { return dawn::Icon(Currency::EventGamblingToken); }  // each season has its own
    void Follow(Quest& quest) const override {
        if (const ICurrencyData* tokens = Data(Currency::EventGamblingToken)) {
            quest.Count(tokens->OnValueChangedByDelta().Where([](BigNumber delta) { return delta >= BigNumber(0); }));
        }
    }
};
// Whole boards that the player must empty.
struct DailyGamblingCollectAllResourcesQuestInfo : SeasonQuestInfo {
    void Follow(Quest& quest) const override { quest.Count(Message::Receive<GamblingAllResourcesClaimedMessage>()); }
};
// Plays on the board.
struct DailyGamblingPlayGameQuestInfo : SeasonQuestInfo {
    void Follow(Quest& quest) const override { quest.Count(Message::Receive<GamblingPlayMessage>()); }
};

void RegisterSeasonQuests(Types& types) {
    types.Add<BattlePassLevelUpQuestInfo>();
    types.Add<DailyGamblingClaimMainRewardQuestInfo>();
    types.Add<DailyGamblingClaimTokenQuestInfo>();
    types.Add<DailyGamblingCollectAllResourcesQuestInfo>();
    types.Add<DailyGamblingPlayGameQuestInfo>();
    FulfilByPlaying<BattlePassLevelUpQuestInfo, DailyGamblingClaimMainRewardQuestInfo, DailyGamblingClaimTokenQuestInfo,
                    DailyGamblingCollectAllResourcesQuestInfo, DailyGamblingPlayGameQuestInfo>();
}

}  // namespace dawn

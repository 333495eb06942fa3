#include "game/seasons/SeasonQuests.h"

#include "framework/core/MessageService.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/Gambling.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

void BattlePassLevelUpQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<BattlePassLevelUpMessage>()); }
void DailyGamblingClaimMainRewardQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<GamblingMainRewardClaimedMessage>()); }
void DailyGamblingCollectAllResourcesQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<GamblingAllResourcesClaimedMessage>()); }
void DailyGamblingPlayGameQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<GamblingPlayMessage>()); }
void DailyGamblingClaimTokenQuestInfo::Follow(Quest& quest) const {
    if (const ICurrencyData* tokens = Data(Currency::EventGamblingToken)) {
        quest.Count(tokens->OnValueChangedByDelta().Where([](BigNumber delta) { return delta >= BigNumber(0); }));
    }
}

void RegisterSeasonQuests(Types& types) {
    types.Add<BattlePassLevelUpQuestInfo>();
    types.Add<DailyGamblingClaimMainRewardQuestInfo>();
    types.Add<DailyGamblingClaimTokenQuestInfo>();
    types.Add<DailyGamblingCollectAllResourcesQuestInfo>();
    types.Add<DailyGamblingPlayGameQuestInfo>();
}

}  // namespace dawn

/*
 * Makes the types of the roguelite event known to the type registry: configs, statuses,
 * controllers, quests and the autopilot. Larger groups come from functions of their own, which
 * RegisterRoguelite calls.
 */
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
#include "game/quests/QuestAutopilot.h"
#include "game/roguelite/ResourceTierReward.h"
#include "game/roguelite/RogueliteAutopilot.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteQuests.h"

namespace dawn {

// Declared here and not through a header, so its definition must keep this exact signature and
// namespace.
void RegisterRoguelitePatches(Types& types);

void RegisterRoguelite(Types& types) {
    RegisterMutators(types);
    RegisterTechnologies(types);
    RegisterRogueliteGambling(types);
    RegisterRogueliteStores(types);
    types.Add<RogueliteCardSetConfig>();
    // Some types are added with a number. No number occurs twice in this list, and a new entry
    // should keep it so.
    types.Add<RogueliteCardsStatus>(25027);
    types.Add<RogueliteCardCollectionController>(21107);
    types.Add<RogueliteFinalRewardStatus>(45001);
    types.Add<RogueliteFinalRewardController>(45000);
    types.Add<RogueliteEventSettings>(21099);
    types.Add<RogueliteEventStatus>(21100);
    types.Add<RogueliteDifficultySettings>(21104);
    types.Add<RogueliteDifficultyStatus>(21105);
    types.Add<RogueliteEventController>(21098);
    types.Add<ResourceTierInfo>();
    types.Add<CompleteRogueliteEventQuestInfo>();
    types.Add<FinishRogueliteQuestInfo>();
    FulfilByPlaying<CompleteRogueliteEventQuestInfo, FinishRogueliteQuestInfo>();
    types.Add<PlayRuns>();
    RegisterRoguelitePatches(types);
}

}  // namespace dawn

#include "engine/base/Types.h"
#include "framework/core/TypeAliases.h"
#include "game/roguelite/ResourceTierReward.h"
#include "game/roguelite/RogueliteAutopilot.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteQuests.h"

namespace dawn {

void RegisterRoguelitePatches(Types& types);

void RegisterRoguelite(Types& types) {
    RegisterMutators(types);
    RegisterTechnologies(types);
    RegisterRogueliteGambling(types);
    RegisterRogueliteStores(types);
    types.Add<RogueliteCardSetConfig>();
    types.Add<RogueliteCardsStatus>(TypeAlias::RogueliteCardsStatus);
    types.Add<RogueliteCardCollectionController>(TypeAlias::RogueliteCardCollectionController);
    types.Add<RogueliteFinalRewardStatus>(TypeAlias::RogueliteFinalRewardStatus);
    types.Add<RogueliteFinalRewardController>(TypeAlias::RogueliteFinalRewardController);
    types.Add<RogueliteEventSettings>(TypeAlias::RogueliteEventSettings);
    types.Add<RogueliteEventStatus>(TypeAlias::RogueliteEventStatus);
    types.Add<RogueliteDifficultySettings>(TypeAlias::RogueliteDifficultySettings);
    types.Add<RogueliteDifficultyStatus>(TypeAlias::RogueliteDifficultyStatus);
    types.Add<RogueliteEventController>(TypeAlias::RogueliteEventController);
    types.Add<ResourceTierInfo>();
    types.Add<CompleteRogueliteEventQuestInfo>();
    types.Add<FinishRogueliteQuestInfo>();
    types.Add<PlayRuns>();
    RegisterRoguelitePatches(types);
}

}  // namespace dawn

#include "engine/base/Types.h"
#include "framework/core/TypeAliases.h"
#include "game/battles/arena/AdventureBehaviour.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaQuests.h"
#include "game/battles/arena/ArenaStoreController.h"

namespace dawn {

void RegisterBattleAutopilot(Types& types);

void RegisterArena(Types& types) {
    types.Add<AdventureControllerStatus>(TypeAlias::AdventureControllerStatus);
    types.Add<AdventureController>(TypeAlias::AdventureController);
    types.Add<ArenaStoreSettings>(TypeAlias::ArenaStoreSettings);
    types.Add<ArenaStoreStatus>(TypeAlias::ArenaStoreStatus);
    types.Add<ArenaStoreController>(TypeAlias::ArenaStoreController);
    types.Add<AdventureBehaviour>();
    types.Add<EmptyBattleAgentBehaviour>();
    types.Add<PlayArenaQuestInfo>();
    types.Add<BuyArenaShopQuestInfo>();
    types.Add<SpendArenaChipsQuestInfo>();
    RegisterBattleAutopilot(types);
}

}  // namespace dawn

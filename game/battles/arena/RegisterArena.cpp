/*
 * Makes the arena's components, controllers, behaviours and quests known to the type registry,
 * together with the actions of the automated player.
 */
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
#include "game/battles/arena/AdventureBehaviour.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaQuests.h"
#include "game/battles/arena/ArenaStoreController.h"

namespace dawn {

// Declared by hand and defined in BattleAutopilot.cpp, so both signatures must change together; a
// mismatch shows up at linking.
void RegisterBattleAutopilot(Types& types);

void RegisterArena(Types& types) {
    types.Add<AdventureControllerStatus>(21117);
    types.Add<AdventureController>(21009);
    types.Add<ArenaStoreSettings>(21112);
    types.Add<ArenaStoreStatus>(21113);
    types.Add<ArenaStoreController>(21111);
    types.Add<AdventureBehaviour>();
    types.Add<EmptyBattleAgentBehaviour>();
    types.Add<PlayArenaQuestInfo>();
    types.Add<BuyArenaShopQuestInfo>();
    types.Add<SpendArenaChipsQuestInfo>();
    RegisterBattleAutopilot(types);
}

}  // namespace dawn

/*
 * Makes the campaign's components, quests, hub behaviours and scenario triggers known to the type
 * registry. RegisterBattleCampaign is the single entry and passes the same registry on to
 * RegisterBattleTriggers.
 */
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
#include "game/battles/campaign/BattleQuests.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/battles/campaign/HubScene.h"

namespace dawn {

// Defined in BattleTriggers.cpp, which keeps its types in an unnamed namespace and so has to
// register them itself.
void RegisterBattleTriggers(Types& types);

void RegisterBattleCampaign(Types& types) {
    types.Add<BattlerControllerStatus>(21069);
    types.Add<BattlerController>(21003);
    types.Add<BattlerOfflineSettings>(21061);
    types.Add<BattlerOfflineController>(21060);
    types.Add<BattlerLevelQuestInfo>();
    types.Add<WinBattleQuestInfo>();
    types.Add<BattlerHubBehaviour>();
    types.Add<BattlerHubCollectible>();
    types.Add<BattlerHubEnvironmentMover>();
    types.Add<BattlerHubPropsSwitcher>();
    RegisterBattleTriggers(types);
}

}  // namespace dawn

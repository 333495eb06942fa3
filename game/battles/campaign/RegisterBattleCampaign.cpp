#include "engine/base/Types.h"
#include "framework/core/TypeAliases.h"
#include "game/battles/campaign/BattleQuests.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/battles/campaign/HubScene.h"

namespace dawn {

void RegisterBattleTriggers(Types& types);

void RegisterBattleCampaign(Types& types) {
    types.Add<BattlerControllerStatus>(TypeAlias::BattlerControllerStatus);
    types.Add<BattlerController>(TypeAlias::BattlerController);
    types.Add<BattlerOfflineSettings>(TypeAlias::BattlerOfflineSettings);
    types.Add<BattlerOfflineController>(TypeAlias::BattlerOfflineController);
    types.Add<BattlerLevelQuestInfo>();
    types.Add<WinBattleQuestInfo>();
    types.Add<BattlerHubBehaviour>();
    types.Add<BattlerHubCollectible>();
    types.Add<BattlerHubEnvironmentMover>();
    types.Add<BattlerHubPropsSwitcher>();
    RegisterBattleTriggers(types);
}

}  // namespace dawn

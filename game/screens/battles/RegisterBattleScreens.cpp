#include "framework/ui/UiManager.h"
#include "game/screens/battles/ArenaScreens.h"
#include "game/screens/battles/BattlerHubScreen.h"
#include "game/screens/battles/BattlerViewScreen.h"

namespace dawn {

void RegisterBattleSteps(Types& types);

void RegisterBattleScreens(Types& types) {
    RegisterBattleSteps(types);
    AddScreen<BattlerHubScreen>(types, UiElementType::BattleMapScreen);
    AddScreen<BattlerOfflineScreen>(types, UiElementType::BattlerOfflineScreen);
    AddScreen<BattlerViewScreen>(types, UiElementType::BattlerView, {.allowOther = true});
    AddScreen<BattlerVictoryScreen>(types, UiElementType::BattlerVictory);
    AddScreen<BattlerDefeatScreen>(types, UiElementType::BattlerDefeat);
    AddScreen<AdventureViewScreen>(types, UiElementType::AdventureView, {.allowOther = true});
    AddScreen<UnitRewardSelectorScreen>(types, UiElementType::UnitRewardSelector);
    AddScreen<AdventureRewardsPopup>(types, UiElementType::AdventureRewardsPopup);
    AddScreen<ArenaStoreScreen>(types, UiElementType::ArenaStoreScreen);
    types.Add<BattlerConditionalPanel>();
}

}  // namespace dawn

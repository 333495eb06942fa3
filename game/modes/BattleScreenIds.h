/*
 * Gives the battle screens their names and fixed numbers, so that a mode can pass
 * Screens::BattlerView as its screen.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define BATTLE_SCREENS(X) \
    X(BattlerView, 13) X(BattlerVictory, 14) X(BattlerDefeat, 15) X(AdventureView, 16) \
    X(UnitRewardSelector, 17) X(BattlerOfflineScreen, 26) X(ArenaStoreScreen, 43) \
    X(AdventureRewardsPopup, 44) X(BattleMapScreen, 47)
MORE_NAMES(UiElementType, Screens, BATTLE_SCREENS)

}  // namespace dawn

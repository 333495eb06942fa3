#pragma once

#include "engine/base/Callback.h"
#include "game/rewards/RewardDisplay.h"

namespace dawn {

// What the screen of the wall's defence is shown with. One of the two is called when the player is back in the city;
// who leaves before the end has lost.
struct WallDefenceScreenContext {
    Callback<void()> onGameWon, onGameLost;
    bool isImmortal = false, canExitManually = true;
    RewardInfos rewards;                 // what onGameWon gives
    Callback<void()> onLastEnemyBeaten;  // at once: the game may end before he is back
};

}  // namespace dawn

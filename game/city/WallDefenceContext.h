#pragma once

#include "engine/base/Callback.h"
#include "game/rewards/RewardDisplay.h"

namespace dawn {

// What the screen of the wall's defence is shown with. One of the two is called when the player is back in the city;
// who leaves before the end has lost.
struct WallDefenceScreenContext {
    Callback<void()> onGameWon, onGameLost;
    bool isImmortal = false, canExitManually = true;
    RewardInfos rewards;                 // what the player gets by onGameWon
    Callback<void()> onLastEnemyBeaten;  // called at once, for the game may end before he is back
};

}  // namespace dawn

#pragma once

#include "engine/base/Callback.h"

namespace dawn {

// What the screen of the wall's defence is shown with by those who want a battle for a reason of their own.
struct WallDefenceScreenContext {
    Callback<void()> onWin;
    bool isImmortal = false, canExitManually = true;
};

}  // namespace dawn

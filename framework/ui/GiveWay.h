#pragma once

#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// Before what was tapped in the world opens: a wide window shows the world beside a screen, which then closes.
inline void GiveWay() {
    UiManager& ui = UiManager::Get();
    if (ui.IsLocked()) ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
}

}  // namespace dawn

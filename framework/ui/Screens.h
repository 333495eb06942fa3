#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define COMMON_SCREENS(X) \
    X(GameView, 1) X(TechMessageScreen, 3) X(DebugConfirmation, 4) X(Tutorial, 5) X(QuitGame, 8) \
    X(MessageBox, 10) X(ConfirmationScreen, 46) X(GameTabs, 48) X(NoInternetPopup, 67) \
    X(StylizableConfirmationScreen, 17004) X(HowToPopup, 18000)
MORE_NAMES(UiElementType, Screens, COMMON_SCREENS)

}  // namespace dawn

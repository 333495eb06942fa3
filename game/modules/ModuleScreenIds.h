/*
 * Gives the screens of modules their names and numbers as UiElementType values. Other code, such
 * as ScreenOf, picks among them through Screens.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define MODULE_SCREENS(X) \
    X(ModuleScreen_NotBuilt, 18) X(ModuleScreen_Built, 19) X(ConstructionList, 20) \
    X(MainModule_Built, 22) X(CenterManagement, 25) X(StatInfo, 29) X(StatInfoPopup, 30) \
    X(EventStatInfo, 38) X(ProductionChain, 55) X(SpeedUpConstructionPopup, 64) \
    X(MainModule_Upgrade, 1002) X(ModuleSkinScreen, 1004) X(NarrativeModule_Upgrade, 17010)
MORE_NAMES(UiElementType, Screens, MODULE_SCREENS)

}  // namespace dawn

/*
 * Names the two popups of the small store among the UI screens.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define MINI_STORE_SCREENS(X) X(MiniInventoryPopup, 11001) X(MiniInventoryCardLevelPopup, 11004)
MORE_NAMES(UiElementType, Screens, MINI_STORE_SCREENS)

}  // namespace dawn

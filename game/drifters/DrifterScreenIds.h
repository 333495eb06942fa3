/*
 * Adds two screen names with fixed numbers to UiElementType.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define DRIFTER_SCREENS(X) X(DrifterPopup, 1008) X(DrifterScreen, 1009)
MORE_NAMES(UiElementType, Screens, DRIFTER_SCREENS)

}  // namespace dawn

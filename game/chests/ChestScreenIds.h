/*
 * Names the two chest screens as UiElementType values within Screens.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define CHEST_SCREENS(X) X(ChestOpenScreen, 10000) X(ChestDropRateScreen, 15005)
MORE_NAMES(UiElementType, Screens, CHEST_SCREENS)

}  // namespace dawn

/*
 * Names two screens, 6 and 1010, as further UiElementType values.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define RESOURCE_SCREENS(X) X(Store, 6) X(InventoryScreen, 1010)
MORE_NAMES(UiElementType, Screens, RESOURCE_SCREENS)

}  // namespace dawn

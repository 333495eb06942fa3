/*
 * Adds TravelTruckScreen, with the number 39, to the UiElementType names in Screens.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define TRUCK_SCREENS(X) X(TravelTruckScreen, 39)
MORE_NAMES(UiElementType, Screens, TRUCK_SCREENS)

}  // namespace dawn

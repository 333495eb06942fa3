/*
 * Names the screens that belong to the city and gives each its fixed number.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define CITY_SCREENS(X) \
    X(WelcomeBack, 2) X(CenterCompleted, 23) X(MapScreen, 24) X(RoadChaseScreen, 56) X(Production, 1000) \
    X(Schedule, 1001) X(Wallet, 1011)
MORE_NAMES(UiElementType, Screens, CITY_SCREENS)

}  // namespace dawn

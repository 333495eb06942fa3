/*
 * Adds the race screens to the UI element types, numbered 58 to 60.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define RACING_SCREENS(X) X(RacingEventStartScreen, 58) X(RacingEventScreen, 59) X(RacingEventFinishScreen, 60)
MORE_NAMES(UiElementType, Screens, RACING_SCREENS)

}  // namespace dawn

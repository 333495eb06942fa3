/*
 * Adds Event7dScreen to Screens, with the number 18001.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define SEVEN_DAYS_SCREENS(X) X(Event7dScreen, 18001)
MORE_NAMES(UiElementType, Screens, SEVEN_DAYS_SCREENS)

}  // namespace dawn

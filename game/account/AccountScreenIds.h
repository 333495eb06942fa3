/*
 * Adds two account screens, with fixed numbers, to UiElementType.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define ACCOUNT_SCREENS(X) X(Settings, 9) X(PersonalAccountPopup, 10005)
MORE_NAMES(UiElementType, Screens, ACCOUNT_SCREENS)

}  // namespace dawn

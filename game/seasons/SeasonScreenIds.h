/*
 * Lists two season screens with their numbers for UiElementType.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define SEASON_SCREENS(X) X(SkinableEventScreen, 15006) X(SeasonChainPopup, 15008)
MORE_NAMES(UiElementType, Screens, SEASON_SCREENS)

}  // namespace dawn

/*
 * Names the two rating screens and fixes their ids.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define RATING_SCREENS(X) X(Rate, 7) X(RateFeedback, 17011)
MORE_NAMES(UiElementType, Screens, RATING_SCREENS)

}  // namespace dawn

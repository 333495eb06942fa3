/*
 * Adds the one-time subscription screen to the Screens names of UiElementType.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define SUBSCRIPTION_SCREENS(X) X(OneTimeSubscriptionScreen, 15007)
MORE_NAMES(UiElementType, Screens, SUBSCRIPTION_SCREENS)

}  // namespace dawn

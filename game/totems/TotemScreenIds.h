/*
 * Adds the totem popup and the melting screen to Screens.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define TOTEM_SCREENS(X) X(TotemModulePopup, 11005) X(TotemsEvolveScreen, 15004)
MORE_NAMES(UiElementType, Screens, TOTEM_SCREENS)

}  // namespace dawn

/*
 * Adds the mini-games' screens, with their fixed numbers, to the UiElementType names.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define MINI_GAME_SCREENS(X) X(WallDefenceScreen, 41) X(WallDefenceStarterScreen, 57) X(AlchemyScreen, 15000)
MORE_NAMES(UiElementType, Screens, MINI_GAME_SCREENS)

}  // namespace dawn

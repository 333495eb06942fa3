/*
 * Names the three raid screens, each with its own number.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define RAID_SCREENS(X) X(BarScreen, 61) X(RaidTroopsScreen, 62) X(RaidsScreen, 63)
MORE_NAMES(UiElementType, Screens, RAID_SCREENS)

}  // namespace dawn

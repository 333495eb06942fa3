/*
 * Adds the board's screens to Screens, each name with its fixed number.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define MERGE_SCREENS(X) X(MergeLeaderboardScreen, 66) X(MergeLeaderboardRewardPopup, 68) X(MergeTwoScreen, 15001)
MORE_NAMES(UiElementType, Screens, MERGE_SCREENS)

}  // namespace dawn

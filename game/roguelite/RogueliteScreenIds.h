/*
 * Adds the screens of runs to the Screens names of UiElementType, each a name with its number,
 * through one X macro list.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define ROGUELITE_SCREENS(X) \
    X(RogueliteTechnologies, 40) X(RogueliteResourceInfo, 42) X(RogueliteMapScreen, 51) \
    X(RogueliteDifficultyPopup, 52) X(RogueliteMutatorsInfo, 53) X(RogueliteFinalRewardPopup, 65) \
    X(EventGamblingScreen, 10006) X(RogueliteMilestonesScreen, 15003) \
    X(RogueliteEventSkillsScreen, 17000)
MORE_NAMES(UiElementType, Screens, ROGUELITE_SCREENS)

}  // namespace dawn

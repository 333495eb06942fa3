/*
 * Gives the screens of events their names and fixed numbers as UiElementType values in Screens,
 * all from one list that a macro expands.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define EVENT_SCREENS(X) \
    X(Storehouse, 31) X(EventSkills, 32) X(EventInfo, 33) X(EventProgressPopup, 34) \
    X(StoreCurrencyPopup, 35) X(EventRouletteScreen, 36) X(Riot, 37) X(EventX2OfferPopup, 49) \
    X(FTUEEventScreen, 54) X(EventBlackjackScreen, 10004) X(EventHubScreen, 16000) \
    X(EventLeaderboardPopup, 16001) X(EventMilestonesPopup, 16002)
MORE_NAMES(UiElementType, Screens, EVENT_SCREENS)

}  // namespace dawn

/*
 * Adds the hero screens and their fixed numbers to the UiElementType names.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define HERO_SCREENS(X) X(CardCollection, 11) X(CardInfo, 12) X(JokerExchangePopup, 45) X(NewHeroStatePanel, 17001)
MORE_NAMES(UiElementType, Screens, HERO_SCREENS)

}  // namespace dawn

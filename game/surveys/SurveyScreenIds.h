/*
 * Adds the popup and survey screens to UiElementType's Screens names.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define SURVEY_SCREENS(X) X(GenericPopup, 1005) X(SurveyScreen, 1006)
MORE_NAMES(UiElementType, Screens, SURVEY_SCREENS)

}  // namespace dawn

/*
 * Gives UiElementType four story screens under Screens, each with its number.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define STORY_SCREENS(X) X(Dialogue, 27) X(TutorialMessageScreen, 28) X(IntroScreen, 50) X(DialogueLetterIvy, 69)
MORE_NAMES(UiElementType, Screens, STORY_SCREENS)

}  // namespace dawn

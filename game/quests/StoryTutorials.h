/*
 * Gives three tutorials their names and numbers through one X-macro list.
 */
#pragma once

#include "framework/scenarios/ScenarioData.h"

namespace dawn {

#define STORY_TUTORIALS(X) X(C1_Main, 1) X(C1_End, 8) X(C2_FtueEvent, 75)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, STORY_TUTORIALS)

}  // namespace dawn

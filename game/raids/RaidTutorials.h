/*
 * Adds two raid tutorials, numbered 154 and 155, to the AuxiliaryTutorialType names.
 */
#pragma once

#include "framework/scenarios/ScenarioData.h"

namespace dawn {

#define RAID_TUTORIALS(X) X(C3_RaidWelcome, 154) X(C3_RaidTroops, 155)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, RAID_TUTORIALS)

}  // namespace dawn

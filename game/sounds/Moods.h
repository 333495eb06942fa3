#pragma once

#include "framework/core/SequenceSSM.h"

namespace dawn {

// From here on music and places change with what goes on: their parts wait for the moods Day, Night, Work, Meal, Sleep,
// Power (the generator runs), Storm and Danger. See AudioMixer::SetMood.
StackState InitMoods();

}  // namespace dawn

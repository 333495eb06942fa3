#pragma once

#include "framework/core/SequenceSSM.h"

namespace dawn {

// Buttons, switches and screens are heard from here on. The sounds stand in content/audio.
StackState InitUiSounds();

}  // namespace dawn

#pragma once

#include "engine/reactive/Lifetime.h"

namespace dawn {

// For games in which something thin is fast. While the lifetime lasts, a frame that is longer than a fixed step runs as
// several short ones, and only the picture waits for the last.
void KeepStepsShort(Lifetime& life);

}  // namespace dawn

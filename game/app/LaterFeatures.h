#pragma once

#include "framework/core/SequenceSSM.h"

namespace dawn {

// Keeps the place of a step whose feature the game has not got yet: the order of the steps matters.
inline StackState NotYet(const char* /*step*/) {
    return [] {};
}

}  // namespace dawn

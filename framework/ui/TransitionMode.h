#pragma once

#include <cstdint>

#include "engine/base/Enums.h"

namespace dawn {

// Why something is shown or hidden, so that each part of its look can decide whether it moves. Flags.
#define TRANSITION_MODES(X)                                                                                         \
    X(OpenOrClose, 2) X(Next, 4) X(Previous, 8) X(Inner3, 16) X(Inner4, 32) X(Store, 64)                            \
    X(Force, 128) /* at once */                                                                                     \
    X(Any, 254)
NAMED_ENUM(TransitionMode, int32_t, TRANSITION_MODES)

constexpr TransitionMode operator|(TransitionMode a, TransitionMode b) {
    return static_cast<TransitionMode>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool Includes(TransitionMode mode, TransitionMode another) {
    return (static_cast<int32_t>(mode) & static_cast<int32_t>(another)) != 0;
}

}  // namespace dawn

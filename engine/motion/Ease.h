#pragma once

#include <cstdint>

#include "engine/base/Enums.h"

namespace dawn {

// How a movement gains and loses speed. Content names them.
#define EASES(X)                                                                                  \
    X(Linear, 0) X(InSine, 1) X(OutSine, 2) X(InOutSine, 3) X(InQuad, 4) X(OutQuad, 5)            \
    X(InOutQuad, 6) X(OutCubic, 7) X(OutQuart, 8) X(OutQuint, 9) X(OutCirc, 10) X(InBack, 11)     \
    X(OutBack, 12) X(InOutBack, 13) X(OutBounce, 14) X(Flash, 15)
NAMED_ENUM(Ease, int32_t, EASES)

constexpr float DefaultOvershoot = 1.70158f;

// The share of the way that is done after a share of the time; both 0 at the start and 1 at the end. The Back kinds
// swing beyond the ends by the overshoot; Flash goes there, back and there again.
float Eased(Ease ease, float time, float overshoot = DefaultOvershoot);

}  // namespace dawn

#pragma once

#include "engine/base/Enums.h"

namespace dawn {

// The timed events. The number of one is also its place in the list of events, and that of its city's dimension.
#define EVENT_IDS(X) X(Ranch, 0) X(Bullet, 1) X(Roguelite, 2) X(First, 3)
OPEN_ENUM(EventID, int32_t, EVENT_IDS)

}  // namespace dawn

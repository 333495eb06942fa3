#pragma once

#include <algorithm>

#include "framework/time/ServerTimeController.h"

// A moment in a save may have been told by a clock that was ahead. Whoever keeps one says so after loading, or it holds
// the player up for as long as that clock was wrong. Timers see to it by themselves.
namespace dawn {

// What is due is not later than one period from now.
inline void LimitDue(DateTime& moment, TimeSpan period) {
    moment = std::min(moment, ServerTimeController::Now() + period);
}

// What has happened is not later than now.
inline void LimitPast(DateTime& moment) { LimitDue(moment, TimeSpan()); }

}  // namespace dawn

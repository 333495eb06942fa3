#pragma once

#include "framework/core/SequenceSSM.h"

namespace dawn {

// Steps of start-up: from the first on, events are heard, and from the second on they are sent, with what is known of
// the player.
StackState InitAnalyticsService();
StackState InitAnalyticsSystems();

}  // namespace dawn

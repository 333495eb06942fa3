#pragma once

#include "framework/autopilot/AutopilotPlayer.h"

namespace dawn {

// Does on the merge board what a person would do next.
struct PlayMergeBoardAction : IAutopilotAction {
    AutopilotActionResult Perform() override;
};

// For a while, as long as there is something to do.
struct PlayMergeBoardState : IAutopilotState {
    AutopilotActionResult Perform() override;
};
struct PlayMergeBoard : SimpleActionConfig<PlayMergeBoardState> {};

}  // namespace dawn

#pragma once

#include "framework/autopilot/AutopilotPlayer.h"

namespace dawn {

// Does on the merge board what a person would do next, for a while. He merges between other things, whatever quests ask
// for.
struct PlayMergeBoardState : IAutopilotState {
    AutopilotActionResult Perform() override;
};
struct PlayMergeBoard : SimpleActionConfig<PlayMergeBoardState> {};

}  // namespace dawn

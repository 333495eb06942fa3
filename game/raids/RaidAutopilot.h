#pragma once

#include "framework/autopilot/AutopilotPlayer.h"

namespace dawn {

// Takes what raids and the training of troops have brought, sends who is there, and trains more.
struct GoRaidingState : IAutopilotState {
    AutopilotActionResult Perform() override;
};
struct GoRaiding : SimpleActionConfig<GoRaidingState> {};

void RegisterRaidAutopilot(Types& types);

}  // namespace dawn

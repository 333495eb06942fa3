#pragma once

#include "engine/reactive/Lifetime.h"
#include "framework/autopilot/AutopilotPlayer.h"

namespace dawn {

// Finds a clan, and does what a good member does: takes the rewards of the clash, helps, and asks for help.
class LiveInClanState : public IAutopilotState {
public:
    AutopilotActionResult Perform() override;

private:
    static bool ClaimReward();
    static bool AskForHelp();
    Lifetime asking;
};
struct LiveInClan : SimpleActionConfig<LiveInClanState> {};

}  // namespace dawn

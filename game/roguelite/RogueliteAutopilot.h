#pragma once

#include "framework/autopilot/AutopilotPlayer.h"
#include "engine/system/DateTime.h"

namespace dawn {

class RogueliteEventController;

// Plays runs as a person does who has a few minutes: builds, looks in again later, and takes home what it has earned.
class PlayRunsState : public IAutopilotState {
public:
    AutopilotActionResult Perform() override;

private:
    bool GoThere(RogueliteEventController& run);
    bool PlayThere(RogueliteEventController& run);
    int ticksThere = 0;
    DateTime lastVisit;
};
struct PlayRuns : SimpleActionConfig<PlayRunsState> {};

}  // namespace dawn

#pragma once

#include "framework/autopilot/AutopilotPlayer.h"
#include "engine/system/DateTime.h"

namespace dawn {

// Goes to events now and then, for a while: opens gates, buys trucks, reads books and plays with what chips there are.
class VisitEventsState : public IAutopilotState {
public:
    AutopilotActionResult Perform() override;

private:
    bool GoThere();
    bool PlayThere();
    int ticksAtHome = 0, ticksThere = 0;
    DateTime lastVisit;
};
struct VisitEvents : SimpleActionConfig<VisitEventsState> {};

}  // namespace dawn

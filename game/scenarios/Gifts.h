#pragma once

#include "framework/core/SequenceSSM.h"

namespace dawn {

// A scenario that was cut short begins anew, but gives nothing again. A step with a gift asks this once each time that
// it runs, and gives at once when the answer is yes.
bool TakeGift(IStackStateMachine& machine, bool isNeeded = true);

struct ScenarioGiftMessage {
    int blueprint;  // of the scenario
    int gift;       // which of its gifts, from 0
};

}  // namespace dawn

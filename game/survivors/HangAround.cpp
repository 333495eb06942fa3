/*
 * Counts down one cycle and starts it at the place, or just waits when there is none.
 */
#include "game/survivors/HangAround.h"

#include "framework/time/WaitStates.h"

namespace dawn {

void HangAroundDecision::Continue(IStackStateMachine& machine) {
    if (cyclesLeft > 0) --cyclesLeft;
    if (place) return machine.PushState(place->FindSomethingToDo(*Task()->Agent(), moveMode));
    machine.PushState(std::make_shared<WaitState>(5.0f));
}

}  // namespace dawn

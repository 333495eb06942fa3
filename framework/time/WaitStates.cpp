/*
 * Lets a sequence pause for game time, frames, a stretch of server time or a date. Each step
 * leaves a callback with the Frame or the TimeSystem, bound to `running`, and that callback tells
 * the machine that the step is complete.
 */
#include "framework/time/WaitStates.h"

#include "engine/frame/Frame.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

void WaitState::PerformState(IStackStateMachine& machine) {
    Frame::Get().After(running, seconds, [this, &machine] { machine.StateCompleted(*this); });
}

void WaitForFramesState::PerformState(IStackStateMachine& machine) {
    Frame::Get().AfterFrames(running, frames, [this, &machine] { machine.StateCompleted(*this); });
}

void WaitTimerState::PerformState(IStackStateMachine& machine) {
    auto timer = TimeSystem::Get().AddTimer(running, seconds, [this, &machine] { machine.StateCompleted(*this); });
    // The end of a lifetime alone would leave the timer active; whoever got it from `onTimerSet`
    // should see it cancelled. An expired one keeps its state.
    running.Add(Subscription([timer] {
        if (timer->IsActive()) timer->Cancel();
    }));
    if (onTimerSet) onTimerSet(*timer);
}

void WaitDateTimeState::PerformState(IStackStateMachine& machine) {
    TimeSystem::Get().AddTimer(running, dateTime, [this, &machine] { machine.StateCompleted(*this); });
}

}  // namespace dawn

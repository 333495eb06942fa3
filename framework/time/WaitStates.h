#pragma once

#include "framework/core/SequenceSSM.h"
#include "framework/time/Timers.h"

// Waits as steps of a sequence. All can be interrupted.
namespace dawn {

// Waits for game time, which stands still while the game does.
class WaitState : public InterruptibleState {
public:
    explicit WaitState(float seconds) : seconds(seconds) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    float seconds;
};

class WaitForFramesState : public InterruptibleState {
public:
    explicit WaitForFramesState(int frames) : frames(frames) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    int frames;
};

// Waits for server time, which goes on while the program sleeps.
class WaitTimerState : public InterruptibleState {
public:
    // `onTimerSet` may want to show how far the timer is.
    explicit WaitTimerState(float seconds, Callback<void(SimpleTimer&)> onTimerSet = {})
        : seconds(seconds), onTimerSet(std::move(onTimerSet)) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    float seconds;
    Callback<void(SimpleTimer&)> onTimerSet;
};

class WaitDateTimeState : public InterruptibleState {
public:
    explicit WaitDateTimeState(DateTime dateTime) : dateTime(dateTime) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    DateTime dateTime;
};

// Waits until somebody interrupts it.
class WaitForCancellationState : public InterruptibleState {
    void PerformState(IStackStateMachine&) override {}
};

}  // namespace dawn

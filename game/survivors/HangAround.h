/*
 * Keeps a survivor busy at a place by starting one activity after another, either as a state
 * within some other task or as a task of its own, whose only state is that decision.
 */
#pragma once

#include "framework/movement/Brain.h"
#include "game/survivors/SurvivorPlaces.h"

namespace dawn {

// Does one thing after another, so many times or for ever.
class HangAroundDecision : public CheckCompletionState {
public:
    // A limit of 2 counts down 2, 1, 0 and then completes. A limit of 0 or less becomes -1, which
    // is not counted down and so never completes this way.
    HangAroundDecision(AgentTask& task, HangAroundBehaviour* place, int maxCycles = 0, MoveMode mode = MoveMode::Walk)
        : CheckCompletionState(task), place(place), cyclesLeft(maxCycles > 0 ? maxCycles : -1), moveMode(mode) {}
    HangAroundDecision(AgentTask& task, const ModuleController* module)
        : HangAroundDecision(task, module ? PlacesOf<HangAroundBehaviour>(*module) : nullptr) {}

private:
    bool AdditionalCompletionConditions() override { return cyclesLeft == 0; }
    void Continue(IStackStateMachine& machine) override;

    Handle<HangAroundBehaviour> place;
    int cyclesLeft;  // below 0: without an end
    const MoveMode moveMode;
};

class HangAroundTask : public StackTask {
public:
    HangAroundTask(HangAroundBehaviour& place, int maxCycles) : place(&place), maxCycles(maxCycles) {}
    int Priority() const override { return 10; }

private:
    StackStates States() override { return {std::make_shared<HangAroundDecision>(*this, place.Get(), maxCycles)}; }
    Handle<HangAroundBehaviour> place;
    const int maxCycles;
};

}  // namespace dawn

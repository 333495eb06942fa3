#pragma once

#include "engine/scene/Behaviour.h"
#include "framework/core/SequenceSSM.h"

// Waits for any click, tap, key or press of the back button, wherever it lands.
namespace dawn {

class WaitForAnyClickState : public InterruptibleState {
    void PerformState(IStackStateMachine& machine) override;
};

class WaitForClickBehaviour : public Behaviour, public IUpdated {
public:
    Stream<Unit> OnClick() const { return clicks.Stream(); }
    void Update() override;

private:
    Subject<Unit> clicks;
};

}  // namespace dawn

/*
 * Reports input that goes down, either by completing a state or through a stream; the state's
 * subscriptions both live in `running`.
 */
#include "framework/scenarios/WaitForClicks.h"

#include "framework/core/ServicesRegistry.h"
#include "framework/input/InputController.h"

namespace dawn {

void WaitForAnyClickState::PerformState(IStackStateMachine& machine) {
    Frame::Get().On(FrameStep::Update).Subscribe(running, [this, &machine] {
        if (Input::Get().DidAnythingGoDown()) machine.StateCompleted(*this);
    });
    // Where no controller is registered, the input checked above is all that ends the wait.
    if (auto* input = ServicesRegistry::Get<InputController>()) {
        input->OnBackButton().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
}

void WaitForClickBehaviour::Update() {
    if (Input::Get().DidAnythingGoDown()) clicks.Emit();
}

}  // namespace dawn

/*
 * Arms triggers, fires them once and chains them in a queue. Firing disarms a trigger first, then
 * completes it on the machine if it is a step, then tells its subscribers.
 */
#include "framework/scenarios/ScenarioStep.h"

#include "engine/frame/Frame.h"
#include "framework/scenarios/Scenario.h"

namespace dawn {

void ScenarioStep::WhenCutShort(IStackStateMachine& machine, Callback<void()> undo) {
    Entity* entity = machine.GetContext<Entity>();
    if (auto* scenario = entity ? entity->MainController<Scenario>() : nullptr) scenario->WhenCutShort(std::move(undo));
}

void ScenarioTrigger::Enable(Entity* activator) {
    // Drops what an earlier call still listens to, so that enabling twice doesn't react twice.
    Cancel();
    isEnabled = true;
    OnEnable(activator);
}

void ScenarioTrigger::Cancel() {
    isEnabled = false;
    enabled.Renew();
}

void ScenarioTrigger::InvokeOnTrigger() {
    if (!isEnabled) return;
    Frame::Get().Bury(shared_from_this());  // whoever is told may let go of it
    Cancel();
    if (auto machine = stackStateMachine.lock()) machine->StateCompleted(*this);
    onTrigger.Emit();
}

void ScenarioTrigger::PerformState(IStackStateMachine& machine) {
    stackStateMachine = machine.weak_from_this();
    Enable(machine.GetContext<Entity>());
}

void ScenarioTrigger::Cancel(IStackStateMachine& machine) {
    Cancel();
    stackStateMachine.reset();
    machine.StateFailed(*this);
}

void TriggersQueue::EnableAt(size_t index, Entity* activator) {
    // The end of the chain: an empty queue fires at once, one of two triggers at index 2.
    if (index >= triggers.size()) return InvokeOnTrigger();
    const auto trigger = CopyOf<ScenarioTrigger>(*triggers[index]);
    trigger->OnTrigger().Subscribe(
        enabled, [this, index, activator = Handle<Entity>(activator)] { EnableAt(index + 1, activator.Get()); });
    // Holds the copy for as long as the queue is enabled, and cancels it along with the queue.
    enabled.Add(Subscription([trigger] { trigger->Cancel(); }));
    trigger->Enable(activator);
}

}  // namespace dawn

#pragma once

#include <memory>
#include <vector>

#include "engine/base/CopyFields.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

class Entity;

// A step of a scenario, which designers put together: a phrase, a pointer, a wait.
//
//     class ShowHint : public ScenarioStep {
//         void Describe(Fields& fields) override { FIELDS(text); }
//         void PerformState(IStackStateMachine& machine) override;   // ends with StateCompleted, now or later
//         LocalizableText text;
//     };
//
// Each run has a copy of its own, so a step may keep what it needs in its fields. What it waits for it ties to
// `running`: then it can be cancelled at any moment. A step that fails cancels its scenario, which the machine's
// context tells: machine.GetContext<Entity>().
class ScenarioStep : public Object, public InterruptibleState {
protected:
    // A step that comes after an interrupted one does its work all the same.
    void CompleteOnStart(IStackStateMachine& machine) override { PerformState(machine); }
    // For what stays as it is after the step: puts it right should the scenario never come to its end.
    static void WhenCutShort(IStackStateMachine& machine, Callback<void()> undo);
};

// A step whose work is done at once.
class InstantStep : public ScenarioStep {
    void PerformState(IStackStateMachine& machine) final {
        Do(machine);
        machine.StateCompleted(*this);
    }

protected:
    virtual void Do(IStackStateMachine& machine) = 0;
};

template <class T>
StackStates CopiesOf(const std::vector<std::shared_ptr<T>>& steps) {
    StackStates copies;
    for (const auto& step : steps) {
        if (step) copies.emplace_back(CopyOf<T>(*step));
    }
    return copies;
}

// Decides when a scenario starts. Among the steps of one, it holds the others up until it fires.
//
//     class CityBuiltTrigger : public ScenarioTrigger {
//         void OnEnable(Entity* activator) override {
//             if (city.IsBuilt()) return InvokeOnTrigger();
//             Message::Receive<CityBuilt>().Subscribe(enabled, [this] { InvokeOnTrigger(); });
//         }
//     };
class ScenarioTrigger : public ScenarioStep {
public:
    // Watches until it fires once, perhaps inside the call. The activator is the scenario.
    void Enable(Entity* activator);
    void Cancel();
    Stream<Unit> OnTrigger() const { return onTrigger.Stream(); }

protected:
    virtual void OnEnable(Entity* activator) = 0;
    // Calling it more than once does no harm: only the first counts.
    void InvokeOnTrigger();

    // Lasts until it has fired or is cancelled.
    Lifetime enabled;

    void PerformState(IStackStateMachine& machine) final;
    void InterruptAndComplete(IStackStateMachine& machine) final { Cancel(machine); }
    void Cancel(IStackStateMachine& machine) final;

private:
    bool isEnabled = false;
    std::weak_ptr<IStackStateMachine> stackStateMachine;  // where it is a step
    Subject<Unit> onTrigger;
};

// Fires when its triggers have, one after the other.
class TriggersQueue : public ScenarioTrigger {
public:
    explicit TriggersQueue(std::vector<std::shared_ptr<ScenarioTrigger>> triggers) : triggers(std::move(triggers)) {}

private:
    void OnEnable(Entity* activator) override { EnableAt(0, activator); }
    void EnableAt(size_t index, Entity* activator);

    const std::vector<std::shared_ptr<ScenarioTrigger>> triggers;
};

}  // namespace dawn

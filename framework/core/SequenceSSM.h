#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Value.h"
#include "engine/reactive/Lifetime.h"
#include "engine/tasks/Task.h"
#include "framework/core/ProjectError.h"

// Whatever must run in order is a sequence of states on a stack: start-up, loading, scenarios, dialogues, a survivor's
// next steps. The state on top runs. It ends itself by telling the machine; until then it may push others on top of
// itself, and is entered again when those are done.
//
//     SequenceSSM::CreateAndRun({
//         std::make_shared<LoadSceneState>("City"),
//         [this] { music.Play(); },              // one step
//         [this] { return LoadModules(); },      // a Task<>: the next state runs when it is done
//     }, [](IStackStateMachine& machine) { if (machine.IsFailed()) Recover(machine.Error()); });
//
//     class ShowIntro : public InstantState {
//         void Enter(IStackStateMachine& machine) override {
//             intro.Play(running, [&] { machine.StateCompleted(*this); });
//         }
//     };
//
// A machine lives until it has finished, whether or not somebody holds it; a state until it is off the stack.
// What a state raises, at once or after a wait, fails the sequence: it never hangs.
namespace dawn {

enum class InterruptionMode : int32_t { NotInterrupted = 0, Cancel = 5, Complete = 10 };

class SequenceSSM;
// The machine as its states know it.
using IStackStateMachine = SequenceSSM;

class IStackState : public std::enable_shared_from_this<IStackState> {
public:
    virtual ~IStackState() = default;
    // Starts the work, or goes on with it when the states pushed on top are done.
    virtual void Enter(IStackStateMachine& machine) = 0;
    // What it means to whoever started the sequence when this state raises something.
    virtual ProjectErrors CodeOfRaised() const { return ProjectErrors::Unknown; }

protected:
    friend class SequenceSSM;
    // For what it waits for: ends when the state leaves the stack.
    Lifetime running;
};

// A state to run. A list of states is one too, and so is a lambda: of no result, of a Task, or one that chooses the
// state to run in its place.
class StackState {
public:
    template <std::derived_from<IStackState> T>
    StackState(std::shared_ptr<T> state) : state(std::move(state)) {}
    template <class Step>
        requires std::invocable<Step&>
    StackState(Step step);
    StackState(std::vector<StackState> states);

    IStackState* Get() const { return state.get(); }
    IStackState* operator->() const { return state.get(); }

private:
    static std::shared_ptr<IStackState> Action(std::function<void()> action);
    static std::shared_ptr<IStackState> AsyncAction(std::function<Task<>()> action);
    static std::shared_ptr<IStackState> Func(std::function<StackState()> getter);

    std::shared_ptr<IStackState> state;
};
using StackStates = std::vector<StackState>;

class SequenceSSM : public std::enable_shared_from_this<SequenceSSM> {
public:
    using Callback = std::function<void(IStackStateMachine&)>;

    // Runs the states, first to last, and calls back once, when all are completed or one has failed. The result may
    // have finished already.
    static std::shared_ptr<SequenceSSM> CreateAndRun(StackStates states, Callback callback = {}, Value context = {});

    // For a machine that starts later; make it with std::make_shared.
    explicit SequenceSSM(Value context = {}) : context(std::move(context)) {}
    void SetCallback(Callback called) { callback = std::move(called); }
    void Start();

    // ---- for states ----

    // These are ignored unless the state is the current one.
    void StateCompleted(IStackState& state);
    void StateFailed(IStackState& state, std::optional<ProjectError> error = {});
    // Puts states on top of the current one, the first of them to run first.
    void PushState(StackState state) { PushStates({std::move(state)}); }
    void PushStates(StackStates states);
    // Puts states in place of the current one, whoever calls.
    void ReplaceState(StackState state) { ReplaceStates({std::move(state)}); }
    void ReplaceStates(StackStates states);
    // Puts a state right after the current one.
    void SetNextState(StackState state);
    // The object or value that the machine was made with: see Value::Get.
    template <class T>
    auto GetContext() const {
        return context.Get<T>();
    }
    const Value& Context() const { return context; }

    // ---- for whoever started it ----

    // The current state ends itself, completed or failed. Later ones that can be interrupted do the same when they are
    // entered. One that is no IInterruptibleState can only be cancelled: it is dropped, and the sequence fails.
    void Interrupt(dawn::InterruptionMode mode);
    void Cancel() { Interrupt(dawn::InterruptionMode::Cancel); }

    IStackState* CurrentState() const { return started && !stack.empty() ? stack.back().Get() : nullptr; }
    dawn::InterruptionMode InterruptionMode() const { return interruptionMode; }
    bool IsFinished() const { return finished; }
    bool IsCompleted() const { return finished && completed; }
    bool IsFailed() const { return finished && !completed; }
    // A cancelled sequence fails without an error.
    const std::optional<ProjectError>& Error() const { return error; }
    bool HasError() const { return error.has_value(); }

private:
    void EnterTop();
    void Pop();
    void Finish(bool successfully);

    StackStates stack;  // the last one runs
    Callback callback;
    Value context;
    std::optional<ProjectError> error;
    dawn::InterruptionMode interruptionMode = dawn::InterruptionMode::NotInterrupted;
    bool started = false, finished = false, completed = false;
    Lifetime untilFinished;
};

// The base of most states.
class InstantState : public IStackState {};

// A state whose work waits. It is completed when the work is done.
class AsyncState : public InstantState {
public:
    void Enter(IStackStateMachine& machine) final;

protected:
    virtual Task<> Run(IStackStateMachine& machine) = 0;

private:
    Task<> RunToEnd(IStackStateMachine& machine);
};

class IInterruptibleState : public IStackState {
public:
    // The state must end itself: completed for `Complete`, failed for `Cancel`.
    virtual void Interrupt(IStackStateMachine& machine, dawn::InterruptionMode mode) = 0;
};

// A state that can be stopped: waits, walks, dialogues. Stopping ends what it tied to `running`, so most only have to
// start their work.
//
//     void PerformState(IStackStateMachine& machine) override {
//         Frame::Get().After(running, seconds, [&] { machine.StateCompleted(*this); });
//     }
class InterruptibleState : public IInterruptibleState {
public:
    void Enter(IStackStateMachine& machine) final;
    void Interrupt(IStackStateMachine& machine, dawn::InterruptionMode mode) final;

protected:
    virtual void PerformState(IStackStateMachine& machine) = 0;
    // Stops the work as if it were done.
    virtual void InterruptAndComplete(IStackStateMachine& machine) { machine.StateCompleted(*this); }
    virtual void Cancel(IStackStateMachine& machine) { machine.StateFailed(*this); }
    // Is called when the state is entered in a sequence that was interrupted before.
    virtual void CompleteOnStart(IStackStateMachine& machine) { machine.StateCompleted(*this); }
};

// Runs states at the same time, and is completed when each has finished, well or not.
class WhenAllState : public IInterruptibleState {
public:
    explicit WhenAllState(StackStates states) : states(std::move(states)) {}
    void Enter(IStackStateMachine& machine) override;
    void Interrupt(IStackStateMachine& machine, dawn::InterruptionMode mode) override;

private:
    StackStates states;
    std::vector<std::shared_ptr<SequenceSSM>> inner;
    size_t open = 0;
    bool interrupted = false;
};

template <class Step>
    requires std::invocable<Step&>
StackState::StackState(Step step) {
    using Result = std::invoke_result_t<Step&>;
    if constexpr (std::is_void_v<Result>) {
        state = Action(std::move(step));
    } else if constexpr (std::is_convertible_v<Result, StackState>) {
        state = Func(std::move(step));
    } else {
        static_assert(std::is_same_v<Result, Task<>>, "a step gives nothing, a Task<> or a state");
        state = AsyncAction(std::move(step));
    }
}

}  // namespace dawn

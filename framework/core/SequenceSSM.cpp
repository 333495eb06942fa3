/*
 * Runs a stack of states whose last element is the current one. Entering the top makes it work;
 * when it reports completion it is popped and the next one is entered inside that same call, until
 * the stack is empty or a state fails. Reports from a state that is not current are dropped, which
 * makes late callbacks harmless to the order. Lambdas and lists are wrapped in small states, and
 * waiting, interruptible and parallel states build on the same reports.
 */
#include "framework/core/SequenceSSM.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"

namespace dawn {

// ---- states made of lambdas and lists ----

namespace {

struct ActionState : InstantState {
    explicit ActionState(std::function<void()> action) : action(std::move(action)) {}
    void Enter(IStackStateMachine& machine) override {
        action();
        machine.StateCompleted(*this);
    }
    std::function<void()> action;
};

struct AsyncActionState : AsyncState {
    explicit AsyncActionState(std::function<Task<>()> action) : action(std::move(action)) {}
    Task<> Run(IStackStateMachine&) override { return action(); }
    std::function<Task<>()> action;
};

struct FuncState : InstantState {
    explicit FuncState(std::function<StackState()> getter) : getter(std::move(getter)) {}
    void Enter(IStackStateMachine& machine) override { machine.ReplaceState(getter()); }
    std::function<StackState()> getter;
};

struct CompositeState : InstantState {
    explicit CompositeState(StackStates states) : states(std::move(states)) {}
    // Passes a copy, so the list stays whole. An empty list just removes this state, and the one
    // beneath is entered.
    void Enter(IStackStateMachine& machine) override { machine.ReplaceStates(states); }
    StackStates states;
};

}  // namespace

StackState::StackState(StackStates states) : state(std::make_shared<CompositeState>(std::move(states))) {}

std::shared_ptr<IStackState> StackState::Action(std::function<void()> action) {
    return std::make_shared<ActionState>(std::move(action));
}
std::shared_ptr<IStackState> StackState::AsyncAction(std::function<Task<>()> action) {
    return std::make_shared<AsyncActionState>(std::move(action));
}
std::shared_ptr<IStackState> StackState::Func(std::function<StackState()> getter) {
    return std::make_shared<FuncState>(std::move(getter));
}

// ---- the machine ----

std::shared_ptr<SequenceSSM> SequenceSSM::CreateAndRun(StackStates states, Callback callback, Value context) {
    auto machine = std::make_shared<SequenceSSM>(std::move(context));
    machine->SetCallback(std::move(callback));
    machine->PushStates(std::move(states));
    machine->Start();
    return machine;
}

void SequenceSSM::Start() {
    if (started) return;
    if (stack.empty()) return Finish(true);
    started = true;
    // Frame holds the machine from here until Finish renews the lifetime, so a caller may drop its
    // pointer at once.
    Frame::Get().Keep(untilFinished, shared_from_this());
    EnterTop();
}

void SequenceSSM::EnterTop() {
    if (stack.empty()) return Finish(true);
    // This copy keeps the state alive while its own Enter may pop it from the stack.
    StackState state = stack.back();
    try {
        state->Enter(*this);
    } catch (...) {
        // One error can pass through several nested EnterTop calls, as completing a state enters
        // the next inside it. The innermost call fails the machine; for the outer ones no state is
        // current any more, so their reports are ignored and the first error stays.
        StateFailed(*state.Get(), ProjectError::From(std::current_exception(), state->CodeOfRaised()));
        throw;
    }
}

void SequenceSSM::Pop() {
    if (stack.empty()) return;
    StackState state = std::move(stack.back());
    // The state leaves the stack before its lifetime ends, so whatever that sets off no longer
    // finds it current. It goes to Frame instead of being released here, since one of its methods
    // may still be running.
    stack.pop_back();
    state->running.Renew();
    Frame::Get().Bury(std::make_shared<StackState>(std::move(state)));
}

void SequenceSSM::Finish(bool successfully) {
    // The flags are set before the callback, which reads them. Taking the callback out first means
    // that it runs once, even if it leads back here.
    finished = true;
    completed = successfully;
    Frame::Get().Bury(shared_from_this());
    untilFinished.Renew();
    while (!stack.empty()) Pop();
    if (Callback called = std::exchange(callback, nullptr)) called(*this);
}

void SequenceSSM::StateCompleted(IStackState& state) {
    if (CurrentState() != &state) return;
    Pop();
    EnterTop();
}

void SequenceSSM::StateFailed(IStackState& state, std::optional<ProjectError> reason) {
    if (CurrentState() != &state) return;
    // Is stored before Finish, because the callback may ask for it.
    error = std::move(reason);
    Finish(false);
}

void SequenceSSM::PushStates(StackStates states) {
    // The list goes in backwards: pushing A, B, C onto a stack of X stores X, C, B, A, so A runs
    // first and X is entered again last.
    std::move(states.rbegin(), states.rend(), std::back_inserter(stack));
    if (started) EnterTop();
}

void SequenceSSM::ReplaceStates(StackStates states) {
    Pop();
    PushStates(std::move(states));
}

void SequenceSSM::SetNextState(StackState state) {
    // With X, A on the stack and A current, N goes in before A and gives X, N, A. It is not
    // entered now, but when A is popped.
    stack.insert(stack.empty() ? stack.end() : stack.end() - 1, std::move(state));
}

void SequenceSSM::Interrupt(dawn::InterruptionMode mode) {
    if (finished) return;
    if (!CurrentState()) return Finish(true);
    // Must be set before the state is asked to stop: that call may already enter the next states,
    // and they read the mode.
    interruptionMode = mode;
    StackState state = stack.back();
    if (auto* interruptible = As<IInterruptibleState>(state.Get())) return interruptible->Interrupt(*this, mode);
    if (mode != InterruptionMode::Cancel) throw InvalidCast("the current state cannot be interrupted");
    StateFailed(*state.Get());  // its work ends by itself, and nobody hears of it
}

// ---- states that wait ----

void AsyncState::Enter(IStackStateMachine& machine) { (void)RunToEnd(machine); }

Task<> AsyncState::RunToEnd(IStackStateMachine& machine) {
    std::exception_ptr raised;
    try {
        co_await Run(machine);
    } catch (...) {
        raised = std::current_exception();
    }
    // Nobody awaits this; what the next states raise has failed the machine.
    Guarded("state", [&] {
        if (raised) machine.StateFailed(*this, ProjectError::From(raised, CodeOfRaised()));
        else machine.StateCompleted(*this);
    });
}

// The mode stays set on the machine, so in an interrupted sequence the later states of this kind
// skip their work and end as soon as they are entered.
void InterruptibleState::Enter(IStackStateMachine& machine) {
    switch (machine.InterruptionMode()) {
        case InterruptionMode::NotInterrupted: return PerformState(machine);
        case InterruptionMode::Cancel: return Cancel(machine);
        case InterruptionMode::Complete: return CompleteOnStart(machine);
    }
    throw ArgumentOutOfRange("mode");
}

void InterruptibleState::Interrupt(IStackStateMachine& machine, dawn::InterruptionMode mode) {
    if (mode != InterruptionMode::Cancel && mode != InterruptionMode::Complete) throw ArgumentOutOfRange("mode");
    // Ends the waits tied to this state first, so none of them fires after it has been reported as
    // done or cancelled.
    running.Renew();
    if (mode == InterruptionMode::Complete) InterruptAndComplete(machine);
    else Cancel(machine);
}

void WhenAllState::Enter(IStackStateMachine& machine) {
    // Counts all states before the first one starts, since one may finish inside CreateAndRun.
    // With three of which two finish at once, the count goes 3, 2, 1, and the third brings it to 0
    // and completes this state.
    open = states.size();
    if (open == 0) return machine.StateCompleted(*this);
    // Holds weak pointers, because this state owns the inner machines and they own this callback:
    // a strong one would close a circle.
    auto finished = [this, self = weak_from_this(), outer = machine.weak_from_this()](IStackStateMachine&) {
        auto keep = self.lock();
        if (!keep || interrupted || --open > 0) return;
        if (auto waiting = outer.lock()) waiting->StateCompleted(*this);
    };
    for (size_t i = 0; i < states.size() && !interrupted; ++i) {
        Guarded("state", [&] { inner.push_back(SequenceSSM::CreateAndRun({states[i]}, finished, machine.Context())); });
    }
}

void WhenAllState::Interrupt(IStackStateMachine& machine, dawn::InterruptionMode) {
    // Is set before the inner machines are cancelled. Their callbacks then return early and cannot
    // complete this state during the loop.
    if (std::exchange(interrupted, true)) return;
    for (auto& one : std::vector(inner)) {
        Guarded("state", [&] { one->Cancel(); });
    }
    machine.StateFailed(*this);
}

}  // namespace dawn

/*
 * Follows sequences of states through their whole course: running in order, pushing and replacing
 * states, failing, being interrupted and running side by side. A state can be a plain function, a
 * function that returns a wait or another state, a list, or a state object that reports to the
 * machine. States and the outcome callback write into one string, so each expected text is the
 * trace of a run. Time passes only in frame.Run.
 */
#include "framework/core/SequenceSSM.h"

#include <gtest/gtest.h>

#include "engine/frame/Frame.h"

namespace dawn {
namespace {

struct SequenceSSMTest : testing::Test {
    Frame frame;
    std::string calls;

    StackState Say(std::string text) {
        return [this, text] { calls += text; };
    }
    // Runs when the sequence is over, with no state current any more, and adds the result and, if
    // there is one, the error's code and message.
    SequenceSSM::Callback Outcome() {
        return [this](IStackStateMachine& machine) {
            EXPECT_EQ(machine.CurrentState(), nullptr);
            calls += machine.IsCompleted() ? "completed" : "failed";
            if (machine.HasError()) calls += ":" + NameOf(machine.Error()->code) + ":" + machine.Error()->message;
        };
    }
};

// Opens a bracket when entered and closes it 0.01 seconds later, so a bracket left open in the
// trace means the state was stopped. The timer hangs on running, and the machine goes on only
// after StateCompleted.
struct Wait : InterruptibleState {
    Wait(std::string& calls, std::string name) : calls(calls), name(std::move(name)) {}
    void PerformState(IStackStateMachine& machine) override {
        calls += name + "(";
        Frame::Get().After(running, 0.01, [this, &machine] {
            calls += ")";
            machine.StateCompleted(*this);
        });
    }
    std::string& calls;
    std::string name;
};

TEST_F(SequenceSSMTest, StatesRunInOrderAndTheOutcomeComesOnce) {
    auto wait = std::make_shared<Wait>(calls, "w");
    SequenceSSM::CreateAndRun({Say("a"), StackStates{Say("b"), wait}, [&]() -> StackState { return Say("c"); }},
                              Outcome());
    // CreateAndRun itself runs the states until one has to wait. The list is unfolded in place,
    // and c, returned by a function, comes after it.
    EXPECT_EQ(calls, "abw(");
    frame.Run(0.02);  // nobody holds the machine
    EXPECT_EQ(calls, "abw()ccompleted");

    calls.clear();
    auto empty = SequenceSSM::CreateAndRun({}, Outcome());
    // The empty sequence completed within CreateAndRun, so cancelling adds no second outcome.
    empty->Cancel();
    EXPECT_EQ(calls, "completed");
}

TEST_F(SequenceSSMTest, AStateIsEnteredAgainWhenWhatItPushedIsDone) {
    struct Decide : InstantState {
        explicit Decide(SequenceSSMTest& test) : test(test) {}
        void Enter(IStackStateMachine& machine) override {
            test.calls += std::to_string(++entered);
            // Pushed states run first, then this one is entered again: 1, a, b, 2. The state set
            // as next goes before the rest of the sequence, so next comes before last.
            if (entered == 1) return machine.PushStates({test.Say("a"), test.Say("b")});
            machine.SetNextState(test.Say("next"));
            machine.StateCompleted(*this);
            machine.StateCompleted(*this);  // not current any more: ignored
        }
        SequenceSSMTest& test;
        int entered = 0;
    };
    SequenceSSM::CreateAndRun({std::make_shared<Decide>(*this), Say("last")}, Outcome());
    EXPECT_EQ(calls, "1ab2nextlastcompleted");
}

TEST_F(SequenceSSMTest, FailingStopsTheSequence) {
    struct Fail : InstantState {
        explicit Fail(std::optional<ProjectError> error) : error(std::move(error)) {}
        void Enter(IStackStateMachine& machine) override { machine.StateFailed(*this, error); }
        std::optional<ProjectError> error;
    };
    SequenceSSM::CreateAndRun({std::make_shared<Fail>(std::nullopt), Say("never")}, Outcome());
    SequenceSSM::CreateAndRun({std::make_shared<Fail>(ProjectError{ProjectErrors::Relocation, "city"})}, Outcome());
    EXPECT_EQ(calls, "failedfailed:Relocation:city");
}

TEST_F(SequenceSSMTest, WhatAStateRaisesFailsTheSequence) {
    struct Load : AsyncState {
        Task<> Run(IStackStateMachine&) override {
            co_await NextFrame();
            throw FormatError("broken");
        }
        ProjectErrors CodeOfRaised() const override { return ProjectErrors::NoConnection; }
    };
    SequenceSSM::CreateAndRun({std::make_shared<Load>(), Say("never")}, Outcome());
    frame.Run(0.01);
    EXPECT_EQ(calls, "failed:NoConnection:broken");

    calls.clear();
    auto raise = [] { throw FormatError("at once"); };
    // Raised while CreateAndRun is still on the stack, the error is reported to the outcome and
    // then thrown on to the caller.
    EXPECT_THROW(SequenceSSM::CreateAndRun({Say("a"), raise}, Outcome()), FormatError);
    EXPECT_EQ(calls, "afailed:Unknown:at once");

    // After a wait nobody is there to catch it.
    calls.clear();
    SequenceSSM::CreateAndRun({[] { return NextFrame(); }, raise}, Outcome());
    frame.Run(0.01);
    EXPECT_EQ(calls, "failed:Unknown:at once");
}

TEST_F(SequenceSSMTest, InterruptingStopsWhatRunsAndWhatCouldBeInterruptedLater) {
    auto sequence = [&] {
        return SequenceSSM::CreateAndRun(
            {std::make_shared<Wait>(calls, "w"), Say("a"), std::make_shared<Wait>(calls, "v")}, Outcome());
    };
    sequence()->Interrupt(InterruptionMode::Complete);
    // Completing stops w without its bracket, still runs a, and skips v, which could be
    // interrupted too and so is never entered.
    EXPECT_EQ(calls, "w(acompleted");
    calls.clear();
    sequence()->Cancel();
    EXPECT_EQ(calls, "w(failed");
    // Long enough for the timer of w, which must not fire after the cancelling.
    frame.Run(0.05);
    EXPECT_EQ(calls, "w(failed");

    calls.clear();
    auto load = SequenceSSM::CreateAndRun({[] { return NextFrame(); }, std::make_shared<Wait>(calls, "w")}, Outcome());
    // A task is no interruptible state, so it cannot be completed early, yet the sequence can be
    // cancelled; the task ending later adds no second outcome.
    EXPECT_THROW(load->Interrupt(InterruptionMode::Complete), InvalidCast);
    load->Cancel();
    EXPECT_EQ(calls, "failed") << "work without an end of its own is left to itself";
    frame.Run(0.01);
    EXPECT_EQ(calls, "failed");
}

TEST_F(SequenceSSMTest, AStateMayBeReplacedWhileItWaits) {
    std::shared_ptr<SequenceSSM> machine =
        SequenceSSM::CreateAndRun({[] { return Seconds(0.1); }, Say("last")}, Outcome());
    // The new states take the place of the waiting one, and last stays behind them. An empty list
    // then just drops w, so last runs at once; the old wait of 0.1 seconds ending later changes
    // nothing.
    machine->ReplaceStates({Say("retry"), std::make_shared<Wait>(calls, "w")});
    machine->ReplaceStates({});
    frame.Run(0.2);
    EXPECT_EQ(calls, "retryw(lastcompleted");
}

TEST_F(SequenceSSMTest, ParallelStatesAreDoneWhenAllHaveFinished) {
    auto all = [&] {
        // One state ends after 0.01 seconds, one raises at once and one takes 0.1. The error does
        // not fail the group, which is done with the slowest: still open at 0.05, completed at
        // 0.11.
        return std::make_shared<WhenAllState>(StackStates{
            std::make_shared<Wait>(calls, "a"), [] { throw FormatError("lost"); }, [] { return Seconds(0.1); }});
    };
    auto machine = SequenceSSM::CreateAndRun({all()}, Outcome());
    frame.Run(0.05);
    EXPECT_EQ(calls, "a()");
    frame.Run(0.06);
    EXPECT_EQ(calls, "a()completed");

    calls.clear();
    SequenceSSM::CreateAndRun({all()}, Outcome())->Cancel();  // the load in it runs on
    EXPECT_EQ(calls, "a(failed");
    frame.Run(0.2);
    EXPECT_EQ(calls, "a(failed");

    // Not even one that fails at being stopped keeps the others waiting.
    struct Stubborn : Wait {
        using Wait::Wait;
        void Cancel(IStackStateMachine&) override { throw FormatError("no"); }
    };
    calls.clear();
    SequenceSSM::CreateAndRun({std::make_shared<WhenAllState>(StackStates{std::make_shared<Stubborn>(calls, "s")})},
                              Outcome())
        ->Cancel();
    EXPECT_EQ(calls, "s(failed");
}

TEST_F(SequenceSSMTest, TheContextIsTheObjectItWasMadeWith) {
    struct City : Object {
        int number = 3;
    };
    auto machine = std::make_shared<SequenceSSM>(std::make_shared<City>());
    EXPECT_EQ(machine->GetContext<City>()->number, 3);
    // A context of another type is an error, a missing one gives null.
    EXPECT_THROW(machine->GetContext<int>(), InvalidCast);
    EXPECT_EQ(std::make_shared<SequenceSSM>()->GetContext<City>(), nullptr);
}

}  // namespace
}  // namespace dawn

#include "framework/movement/Brain.h"

#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

struct Thinker : Behaviour, IAgent {
    dawn::Brain brain{*this};
    SceneObject* GameObject() const override { return &Owner(); }
    dawn::Brain& Brain() override { return brain; }
    float WalkSpeed() const override { return 2; }
    float RunSpeed() const override { return 5; }
};

struct BrainTest : testing::Test {
    // The frame and the world come before the thinker because members are built in this order and
    // the thinker is created while they are.
    Frame frame;
    World world;
    Thinker& thinker = SceneObject::Create("thinker").Add<Thinker>();
    Brain& brain = thinker.brain;
    std::string calls;
    // Hands the record over and empties it, so an expectation sees what happened since the
    // previous call.
    std::string Calls() { return std::exchange(calls, {}); }
};

// Never ends by itself: it runs until the test finishes or cancels it. Finishing leaves no trace
// in the record, cancelling leaves "-name".
struct Chore : AgentTask {
    Chore(BrainTest& test, std::string name, int priority) : test(test), name(std::move(name)), priority(priority) {}
    int Priority() const override { return priority; }
    void OnStart() override { test.calls += name + " "; }
    void OnCancel() override { test.calls += "-" + name + " "; }
    BrainTest& test;
    std::string name;
    int priority;
};

struct Phase : ITaskSource {
    Phase(BrainTest& test, std::string name, int priority) : test(test), name(std::move(name)), priority(priority) {}
    // The priority is read anew at each question, so a test can change it between two reviews.
    TaskInfo NextTaskInfo(IAgent&) override { return {priority}; }
    std::shared_ptr<AgentTask> GetNextTask(IAgent&, TaskInfo info) override {
        return std::make_shared<Chore>(test, name, info.priority);
    }
    void OnTaskCanceled(AgentTask&) override { test.calls += "(" + name + " hears) "; }
    BrainTest& test;
    std::string name;
    int priority;
};

TEST_F(BrainTest, TheMostImportantTaskIsDoneAndTheFirstOfEquals) {
    auto work = std::make_shared<Phase>(*this, "work", 10), dinner = std::make_shared<Phase>(*this, "dinner", 10);
    auto nothing = std::make_shared<Phase>(*this, "nothing", -1);
    brain.AddTaskSource(nothing);
    brain.AddTaskSource(work);
    brain.AddTaskSource(dinner);
    EXPECT_EQ(Calls(), "");  // not started
    brain.StartBrain();
    EXPECT_EQ(Calls(), "work ");
    // 10 against 10 doesn't displace the running task; 11 does.
    EXPECT_FALSE(brain.ReviewTaskSource(dinner));
    dinner->priority = 11;
    EXPECT_TRUE(brain.ReviewTaskSource(dinner));
    EXPECT_EQ(Calls(), "-work (work hears) dinner ");  // and no third one in between
    // With dinner at -1 and out of the running, finishing it makes the brain choose again, and
    // work with its 10 is next.
    dinner->priority = -1;
    brain.CurrentTask()->Finish();
    EXPECT_EQ(Calls(), "work ");
    brain.StopBrain();
    EXPECT_EQ(Calls(), "-work (work hears) ");
    EXPECT_EQ(brain.CurrentTask(), nullptr);
    // A stopped brain refuses even a priority of 99.
    EXPECT_FALSE(brain.ReviewTask(std::make_shared<Chore>(*this, "order", 99)));
}

TEST_F(BrainTest, AnOrderIsOfferedOnce) {
    brain.AddTaskSource(std::make_shared<OneTimeTaskSource>(std::make_shared<Chore>(*this, "order", 5)));
    brain.StartBrain();
    // The source is gone as soon as its task has started, so cancelling the order doesn't bring it
    // back.
    EXPECT_FALSE(brain.HasTaskSourceOfType<OneTimeTaskSource>());
    brain.CurrentTask()->Cancel();
    EXPECT_EQ(Calls(), "order -order ");
}

TEST_F(BrainTest, ATaskOfStatesGoesRoundUntilItIsMarked) {
    struct Round : CheckCompletionState {
        Round(AgentTask& task, BrainTest& test) : CheckCompletionState(task), test(test) {}
        void Continue(IStackStateMachine& machine) override {
            test.calls += std::to_string(++Task()->Context<int>()) + " ";
            struct Pause : InterruptibleState {
                void PerformState(IStackStateMachine& m) override {
                    // Completing one frame later gives control back to the round below, which then
                    // counts on. Hung on `running`, the callback is dropped when the state is
                    // cancelled.
                    Frame::Get().Next(running, [this, &m] { m.StateCompleted(*this); });
                }
            };
            machine.PushState(std::make_shared<Pause>());
        }
        BrainTest& test;
    };
    struct Rounds : StackTask {
        explicit Rounds(BrainTest& test) : test(test) {}
        int Priority() const override { return 1; }
        StackStates States() override { return {std::make_shared<Round>(*this, test)}; }
        BrainTest& test;
    };
    brain.StartBrain();
    auto task = std::make_shared<Rounds>(*this);
    EXPECT_TRUE(brain.ReviewTask(task));
    frame.Run(0.01);
    frame.Run(0.01);
    // 1 is counted inside ReviewTask, 2 and 3 after the pauses that end in the two frames.
    EXPECT_EQ(Calls(), "1 2 3 ");
    // The mark takes effect when the pause ends: the round then completes instead of counting to
    // 4.
    task->MarkForCompletion();
    frame.Run(0.01);
    EXPECT_EQ(task->Status(), TaskStatus::Finished);
    EXPECT_EQ(brain.CurrentTask(), nullptr);

    auto cancelled = std::make_shared<Rounds>(*this);
    brain.ReviewTask(cancelled);
    cancelled->Cancel();
    frame.Run(0.01);
    // A new task counts from 1 again, and its cancelled pause adds no 2.
    EXPECT_EQ(Calls(), "1 ");
    EXPECT_EQ(cancelled->Status(), TaskStatus::Canceled);
}

}  // namespace
}  // namespace dawn

#pragma once

#include <any>
#include <memory>
#include <vector>

#include "engine/base/Errors.h"
#include "framework/core/SequenceSSM.h"
#include "framework/movement/Agent.h"

// What figures do, and why. A brain asks its sources (the work phase, dinner, an illness) what they offer, and does the
// most important task until it is finished, is cancelled, or a more important one comes.
//
//     class SleepTask : public StackTask {
//         int Priority() const override { return 50; }
//         StackStates States() override { return {std::make_shared<MoveState>(Agent(), bed), ...}; }
//     };
//     brain.AddTaskSource(sleepPhase);
//     brain.ReviewTask(std::make_shared<ComeHereTask>(), nullptr);   // an order, if nothing as important is going on
namespace dawn {

#define TASK_STATUSES(X) \
    X(None, 0) X(NotStarted, 1) X(Assigned, 5) X(Performing, 10) X(MarkedForCompletion, 15) X(Finished, 20) \
    X(Canceled, 25)
NAMED_ENUM(TaskStatus, int32_t, TASK_STATUSES)

// What a source offers. The type and the index are its own notes for when it is asked for the task.
struct TaskInfo {
    int priority = -1;  // below 0: nothing
    int taskType = -1;
    int index = -1;
};

class AgentTask;

class ITaskSource {
public:
    virtual ~ITaskSource() = default;
    virtual TaskInfo NextTaskInfo(IAgent& agent) = 0;
    virtual std::shared_ptr<AgentTask> GetNextTask(IAgent& agent, TaskInfo info) = 0;
    virtual void OnAddedToAgent(IAgent& agent) {}
    virtual void OnRemovedFromAgent(IAgent& agent) {}
    virtual void OnTaskAssigned(AgentTask& task, IAgent& agent) {}
    virtual void OnTaskFinished(AgentTask& task) {}
    virtual void OnTaskCanceled(AgentTask& task) {}
};

class AgentTask : public std::enable_shared_from_this<AgentTask> {
public:
    virtual ~AgentTask() = default;
    virtual int Priority() const = 0;

    TaskStatus Status() const { return status; }
    // The figure that does it, from the moment it is assigned.
    IAgent* Agent() const { return agent.Get(); }
    // Something that the task's states share, made at the first use.
    template <class T>
    T& Context() {
        if (!context.has_value()) context.emplace<T>();
        if (T* found = std::any_cast<T>(&context)) return *found;
        throw InvalidCast("the task's context is of another type");
    }

    // A task that goes round and round then ends after its present round.
    virtual void MarkForCompletion() { status = TaskStatus::MarkedForCompletion; }
    void Cancel();
    virtual void Finish();

protected:
    virtual void OnStart() = 0;
    virtual void OnCancel() = 0;

private:
    friend class Brain;

    TaskStatus status = TaskStatus::None;
    Handle<IAgent> agent;
    std::shared_ptr<ITaskSource> source;
    std::any context;
};

// A task that is a sequence of states. When one of them fails it stays the current task, doing nothing, until it is
// cancelled or a more important one comes; OnFailed may see to that.
class StackTask : public AgentTask {
protected:
    virtual StackStates States() = 0;
    virtual void OnFailed() {}
    void OnStart() override;
    void OnCancel() override;

private:
    std::shared_ptr<SequenceSSM> ssm;
};

class Brain {
public:
    explicit Brain(IAgent& agent) : agent(agent) {}

    // Nothing begins before it is started. Stopping cancels the current task; the sources stay.
    void StartBrain();
    void StopBrain();
    bool ForbidStartingTasks() const { return forbidStartingTasks; }

    AgentTask* CurrentTask() const { return currentTask.get(); }
    int CurrentTaskPriority() const { return currentTask ? currentTask->Priority() : -1; }

    void AddTaskSource(std::shared_ptr<ITaskSource> source);
    // A task that the source has given goes on.
    void RemoveTaskSource(const ITaskSource& source);
    template <class T>
    bool HasTaskSourceOfType() const {
        for (const auto& source : sources) {
            if (As<const T>(source.get())) return true;
        }
        return false;
    }

    // For what comes up meanwhile: done at once if it is more important than the current task. A source is only to be
    // reviewed while it has something to offer.
    bool ReviewTaskSource(const std::shared_ptr<ITaskSource>& source);
    bool ReviewTask(const std::shared_ptr<AgentTask>& task, const std::shared_ptr<ITaskSource>& source = nullptr);

private:
    friend class AgentTask;
    void FindNextTask();
    void Run(std::shared_ptr<AgentTask> task, std::shared_ptr<ITaskSource> source);
    void OnTaskEnded(AgentTask& task);
    bool CanStart() const { return !forbidStartingTasks && !isReplacing; }

    IAgent& agent;
    std::vector<std::shared_ptr<ITaskSource>> sources;
    std::shared_ptr<AgentTask> currentTask;
    bool brainStarted = false, forbidStartingTasks = true, isReplacing = false;
};

// Offers one task, once.
class OneTimeTaskSource : public ITaskSource {
public:
    explicit OneTimeTaskSource(std::shared_ptr<AgentTask> task) : agentTask(std::move(task)) {}
    TaskInfo NextTaskInfo(IAgent&) override { return {agentTask->Priority()}; }
    std::shared_ptr<AgentTask> GetNextTask(IAgent&, TaskInfo) override { return agentTask; }
    void OnTaskAssigned(AgentTask& task, IAgent& agent) override;

private:
    std::shared_ptr<AgentTask> agentTask;
};

// The step in which a task that goes round and round decides whether to go on.
class CheckCompletionState : public InstantState {
public:
    explicit CheckCompletionState(AgentTask& task) : task(task.weak_from_this()) {}
    void Enter(IStackStateMachine& machine) final;

protected:
    // Gives none once the task is over.
    AgentTask* Task() const { return task.lock().get(); }
    virtual bool AdditionalCompletionConditions() { return false; }
    // Pushes what is next; the state is entered again after it.
    virtual void Continue(IStackStateMachine& machine) = 0;

private:
    std::weak_ptr<AgentTask> task;
};

}  // namespace dawn

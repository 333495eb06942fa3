/*
 * Runs a figure's tasks one at a time. FindNextTask and the two reviews pick a task, Run makes it
 * current and starts it, and Cancel or Finish tells first the source and then OnTaskEnded, which
 * clears it and looks for the next one. These calls can nest, so the order in which flags and
 * pointers are set matters.
 */
#include "framework/movement/Brain.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"

namespace dawn {

// ---- tasks ----

void AgentTask::Cancel() {
    // OnTaskEnded drops the brain's pointer, perhaps the last one, while this method still runs.
    const auto self = shared_from_this();
    // Set first, so that the sequence's callback, if cancelling sets it off, returns without
    // finishing the task.
    status = TaskStatus::Canceled;
    OnCancel();
    if (source) source->OnTaskCanceled(*this);
    if (agent) agent->Brain().OnTaskEnded(*this);
}

void AgentTask::Finish() {
    const auto self = shared_from_this();
    status = TaskStatus::Finished;
    if (source) source->OnTaskFinished(*this);
    if (agent) agent->Brain().OnTaskEnded(*this);
}

void StackTask::OnStart() {
    ssm = std::make_shared<SequenceSSM>();
    const std::weak_ptr<AgentTask> self = weak_from_this();
    // The sequence belongs to the task, so an owning pointer in its callback would keep both alive
    // for good.
    ssm->SetCallback([this, self](IStackStateMachine& machine) {
        const std::shared_ptr<AgentTask> task = self.lock();
        if (!task || task->Status() == TaskStatus::Canceled) return;
        if (machine.IsCompleted()) Finish();
        else OnFailed();
    });
    ssm->PushStates(States());
    ssm->Start();
}

void StackTask::OnCancel() {
    try {
        if (ssm) ssm->Cancel();
    } catch (const InvalidCast&) {
        // A step that cannot be interrupted runs to its end, and what waits after it ends at once.
    }
}

void CheckCompletionState::Enter(IStackStateMachine& machine) {
    const std::shared_ptr<AgentTask> current = task.lock();
    if (!current || current->Status() == TaskStatus::Canceled) return machine.StateFailed(*this);
    if (current->Status() == TaskStatus::MarkedForCompletion || AdditionalCompletionConditions()) {
        return machine.StateCompleted(*this);
    }
    Continue(machine);
}

void OneTimeTaskSource::OnTaskAssigned(AgentTask&, IAgent& agent) {
    // The task owns this source by now, and letting go of the task breaks the ring. NextTaskInfo
    // can't be asked without it, so the source leaves the brain at once.
    agentTask = nullptr;
    agent.Brain().RemoveTaskSource(*this);
}

// ---- the brain ----

void Brain::StartBrain() {
    if (std::exchange(brainStarted, true)) return;
    forbidStartingTasks = false;
    FindNextTask();
}

void Brain::StopBrain() {
    // Set before Cancel, or OnTaskEnded would start the next task.
    forbidStartingTasks = true;
    brainStarted = false;
    if (currentTask) currentTask->Cancel();
}

void Brain::AddTaskSource(std::shared_ptr<ITaskSource> source) {
    if (!source || std::ranges::find(sources, source) != sources.end()) return;
    sources.push_back(source);
    source->OnAddedToAgent(agent);
    if (!currentTask && CanStart()) FindNextTask();
}

void Brain::RemoveTaskSource(const ITaskSource& source) {
    const auto place = std::ranges::find(sources, &source, [](const auto& each) { return each.get(); });
    if (place == sources.end()) return;
    // Keeps the source alive for the call below, as the list may have held the last pointer.
    const std::shared_ptr<ITaskSource> removed = *place;
    sources.erase(place);
    removed->OnRemovedFromAgent(agent);
}

void Brain::FindNextTask() {
    std::shared_ptr<ITaskSource> best;
    TaskInfo bestInfo;
    // A copy, since a source may add or remove sources while it is asked.
    for (const auto& source : std::vector(sources)) {
        const TaskInfo info = source->NextTaskInfo(agent);
        // Starting from -1, this skips negative offers, and of equals the earliest added wins: 20,
        // 50, 50 gives the second.
        if (info.priority <= bestInfo.priority) continue;
        best = source;
        bestInfo = info;
    }
    if (best && bestInfo.priority > CurrentTaskPriority()) Run(best->GetNextTask(agent, bestInfo), best);
}

bool Brain::ReviewTaskSource(const std::shared_ptr<ITaskSource>& source) {
    if (!CanStart()) return false;
    const TaskInfo info = source->NextTaskInfo(agent);
    // At 50 against 50 the current task goes on; 51 would replace it. An idle brain takes the
    // offer whatever its priority.
    if (currentTask && currentTask->Priority() >= info.priority) return false;
    Run(source->GetNextTask(agent, info), source);
    return true;
}

bool Brain::ReviewTask(const std::shared_ptr<AgentTask>& task, const std::shared_ptr<ITaskSource>& source) {
    if (!CanStart() || (currentTask && currentTask->Priority() >= task->Priority())) return false;
    Run(task, source);
    return true;
}

void Brain::Run(std::shared_ptr<AgentTask> task, std::shared_ptr<ITaskSource> source) {
    if (!task) return;
    if (currentTask) {
        // Keeps OnTaskEnded from starting another task in the gap between the old one and the new.
        isReplacing = true;
        Guarded("Cancel", [this] { currentTask->Cancel(); });
        isReplacing = false;
        if (forbidStartingTasks) return;  // stopped by somebody who heard of it
    }
    task->agent = &agent;
    task->source = std::move(source);
    currentTask = task;
    if (task->source) task->source->OnTaskAssigned(*task, agent);
    // Must come before OnStart, which may finish the task at once; Finished would be overwritten
    // otherwise.
    task->status = TaskStatus::Performing;
    task->OnStart();
}

void Brain::OnTaskEnded(AgentTask& task) {
    if (currentTask.get() != &task) return;
    currentTask = nullptr;
    if (CanStart()) FindNextTask();
}

}  // namespace dawn

/*
 * Turns the phases of the day into tasks for a survivor's brain. A phase's source rates him as
 * Important or Idle, and that rating decides which task he gets. A task is a list of states: first
 * the walk to a module, then work, sleep, a meal or hanging around. What a task takes on the way,
 * such as a work slot, a place in the queue, a seat or the box in his hands, has to be given back
 * in OnCancel too, since a cancel can cut the list short.
 */
#include "game/survivors/PhaseTasks.h"

#include <algorithm>

#include "engine/models/figures/FigureLook.h"
#include "framework/movement/Interactions.h"
#include "framework/time/TimeSystem.h"
#include "framework/time/WaitStates.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/StorageModules.h"
#include "game/survivors/AgentEffects.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/HangAround.h"
#include "game/survivors/InteractionHosts.h"
#include "game/survivors/SurvivorPlaces.h"

namespace dawn {

namespace {

// The check runs when the state is reached, not when the list is built, so both ends are held by
// handles and tested then. Without a target, or if he is there already, there is no walk.
StackState GoToModule(VirodaAgentController& survivor, const ModuleController* target) {
    return [agent = Handle(&survivor), module = Handle(const_cast<ModuleController*>(target))]() -> StackState {
        if (!agent || !module || !module->InScene() || agent->CurrentModule() == module.Get()) return StackStates{};
        // Cleared before he sets out: if the walk is cut short he counts as being nowhere, and the
        // next task walks him again.
        agent->SetCurrentModule(nullptr);
        return StackStates{
            std::make_shared<MoveState>(agent.Get(), module->InScene()->Entrance(), MoveOptions{.mode = MoveMode::Run}),
            [agent, module] {
                if (agent) agent->SetCurrentModule(module.Get());
            }};
    };
}

// The module where he is at home. Those without a room stay at the canteen.
ModuleController* HomeOf(const VirodaAgentController& survivor) {
    // May give none when no city is loaded; GoToModule and HangAroundState both accept that.
    if (survivor.Home()) return survivor.Home();
    const AgentsController* agents = AgentsController::Current();
    return agents ? agents->Canteen() : nullptr;
}

bool WorksAtNight(const VirodaAgentController& survivor) {
    return survivor.CurrentWork() && survivor.CurrentWork()->ExtraWorkMode();
}

// ---- what the phases offer ----

class PhaseTaskSource : public ITaskSource, public std::enable_shared_from_this<PhaseTaskSource> {
public:
    // The rating comes back to GetNextTask as info.priority, so the sources choose the task by it
    // and need not ask IsImportant again.
    TaskInfo NextTaskInfo(IAgent& agent) final {
        return {IsImportant(VirodaAgentController::Of(agent)) ? SurvivorTask::Important : SurvivorTask::Idle};
    }
    // shared_from_this needs a source that is owned by a shared_ptr, as CreatePhaseTaskSource
    // makes it.
    void OnAddedToAgent(IAgent& agent) override { agent.Brain().ReviewTaskSource(shared_from_this()); }

protected:
    virtual bool IsImportant(VirodaAgentController& agent) const = 0;
};

class WorkPhaseTaskSource : public PhaseTaskSource {
    bool IsImportant(VirodaAgentController& agent) const override { return agent.CanWork() && agent.CurrentWork(); }
    std::shared_ptr<AgentTask> GetNextTask(IAgent&, TaskInfo info) override {
        if (info.priority == SurvivorTask::Important) return std::make_shared<WorkTask>();
        return std::make_shared<RestTask>();
    }
    // One who is gathering food finishes that first. A RestTask is not touched here.
    void OnRemovedFromAgent(IAgent& agent) override {
        if (auto* task = As<WorkTask>(agent.Brain().CurrentTask())) task->EndWhenPossible();
    }
};

class DinnerPhaseTaskSource : public PhaseTaskSource {
public:
    explicit DinnerPhaseTaskSource(bool endOfDay) : endOfDay(endOfDay) {}

private:
    // Once he is served the rating drops to Idle, and the next task is the one for after dinner.
    bool IsImportant(VirodaAgentController& agent) const override { return !agent.DinnerReceived(); }
    std::shared_ptr<AgentTask> GetNextTask(IAgent&, TaskInfo info) override {
        if (info.priority != SurvivorTask::Important) return std::make_shared<AfterDinnerTask>(endOfDay);
        return std::make_shared<DinnerTask>(AgentsController::Current()->Canteen());
    }
    void OnAddedToAgent(IAgent& agent) override {
        // Must come before the base call, whose review leads to IsImportant: with the flag still
        // set from the last dinner he would count as served.
        VirodaAgentController::Of(agent).SetDinnerReceived(false);
        PhaseTaskSource::OnAddedToAgent(agent);
    }
    void OnRemovedFromAgent(IAgent& agent) override {
        AgentTask* task = agent.Brain().CurrentTask();
        // One who has been served may finish his meal beyond the phase. One who still queues, or
        // just passes the time after dinner, is stopped.
        const bool isEating = As<DinnerTask>(task) && VirodaAgentController::Of(agent).DinnerReceived();
        if (!isEating && (As<DinnerTask>(task) || As<AfterDinnerTask>(task))) task->Cancel();
    }
    const bool endOfDay;
};

class SleepPhaseTaskSource : public PhaseTaskSource {
    bool IsImportant(VirodaAgentController& agent) const override { return WorksAtNight(agent); }
    std::shared_ptr<AgentTask> GetNextTask(IAgent&, TaskInfo info) override {
        if (info.priority == SurvivorTask::Important) return std::make_shared<WorkTask>();
        return std::make_shared<SleepTask>();
    }
    // Sleepers are woken; the WorkTask of a night worker goes on.
    void OnRemovedFromAgent(IAgent& agent) override {
        if (auto* task = As<SleepTask>(agent.Brain().CurrentTask())) task->Cancel();
    }
};

}  // namespace

std::shared_ptr<ITaskSource> CreatePhaseTaskSource(PhaseType type) {
    switch (type) {
        case PhaseType::Work: return std::make_shared<WorkPhaseTaskSource>();
        case PhaseType::Dinner_1st: return std::make_shared<DinnerPhaseTaskSource>(false);
        case PhaseType::Dinner_2nd: return std::make_shared<DinnerPhaseTaskSource>(true);
        case PhaseType::Sleep: return std::make_shared<SleepPhaseTaskSource>();
    }
    throw ArgumentOutOfRange("type");
}

VirodaAgentController& SurvivorTask::Survivor() const { return VirodaAgentController::Of(*Agent()); }

void SurvivorTask::OnFailed() {
    // The cancel is put off instead of being done inside the failing call. The wait hangs on a
    // member of the task, so it ends with the task.
    Frame::Get().After(waiting, 1, [this] { Cancel(); });
}

// ---- work ----

class WorkTask::WorkDecision : public CheckCompletionState {
public:
    explicit WorkDecision(WorkTask& task) : CheckCompletionState(task) {}

private:
    // Pushes a single cycle at a time, so a task marked for completion ends between two cycles and
    // not in the middle of one.
    void Continue(IStackStateMachine& machine) override {
        machine.PushState(static_cast<WorkTask*>(Task())->NextCycle());
    }
};

StackStates WorkTask::States() {
    work = Survivor().CurrentWork();
    // Asked for before the walk, so that the place is his while he is still on the way.
    if (work) workSlot = work->WorkSlots().Request();
    Survivor().Carry(FigureTool::Box);  // nobody comes with empty hands
    return {GoToModule(Survivor(), work.Get()), [this] { Survivor().Carry(FigureTool::None); },
            std::make_shared<WorkDecision>(*this), [this] { ReleaseSlot(); }};
}

// Works if his slot has a workstation that is available, else hangs around at the module and tries
// again at the next decision.
StackState WorkTask::NextCycle() {
    // Somebody who is just leaving may still have had the last place.
    if (!workSlot && work) workSlot = work->WorkSlots().Request();
    auto* workstation = workSlot ? As<IInteractable>(workSlot->workstation.Get()) : nullptr;
    const bool isFood = As<FoodProductionModuleController>(work.Get());
    if (workstation && workstation->IsInteractionAvailable(Survivor())) {
        Survivor().WorkStatus() = WorkStatus::Working;
        return isFood ? GatherFood(*workstation) : Cycle(*workstation);
    }
    // In a food module he counts as working even without a free workstation, so no message is
    // sent.
    if (isFood) {
        Survivor().WorkStatus() = WorkStatus::Working;
    } else {
        const auto* store = As<StorageModuleController>(work.Get());
        // In a canteen or a full store there is nothing left to do, which is no lack worth
        // reporting.
        const bool isDone = As<CanteenModuleController>(work.Get()) || (store && store->IsFull());
        // Compares with the status left by the cycle before, so it has to be read before Pending
        // is set below. A second idle cycle in a row finds Pending and stays silent.
        const bool isNews = Survivor().WorkStatus() != WorkStatus::Pending && !isDone;
        if (isNews) Message::Publish(CantWorkMessage{&Survivor()});
        Survivor().WorkStatus() = WorkStatus::Pending;
    }
    return HangAroundState(Survivor(), work.Get());
}

// Resources come after the whole interaction, so a cycle that is cancelled yields none. The module
// is tested again, as it may be gone by then.
StackState WorkTask::Cycle(IInteractable& workstation) {
    // With a production time of 60 and a time scale of 2, ProductionTime gets 30 and may adapt it
    // to the survivor.
    const float time = Survivor().ProductionTime(work->TemporaryProductionTime() / TimeScale::Scale());
    return StackStates{workstation.Interact(Survivor(), time), [this, time] {
                           if (work) work->ProduceResources();
                           RestAfterProduction(time);
                       }};
}

void WorkTask::RestAfterProduction(float seconds) {
    // An effect of 0.02 per second over a cycle of 30 seconds adds 0.6 to his rest. Without an
    // effect nothing is added or shown.
    const float rest = work ? work->Totems().GetEffectValue(TotemEffectType::RestPerSecond) * seconds : 0;
    if (rest <= 0) return;
    Survivor().AddToStat(StatType::Rest, rest);
    SceneObject& figure = *Survivor().GameObject();
    ShowReceivedStat(figure.UntilDestroyed(), figure.Position(), {StatType::Rest, rest}, 0.7f);
}

StackState WorkTask::GatherFood(IInteractable& workstation) {
    // From here to the last state CanBeCancelled is false, so EndWhenPossible marks the task
    // instead of cancelling it.
    isGathering = true;
    const float time = Survivor().ProductionTime(work->TemporaryProductionTime() / TimeScale::Scale());
    StackStates states{workstation.Interact(Survivor(), time), [this, time] { RestAfterProduction(time); }};
    // Without these places the harvest is not carried anywhere, and the food is produced right at
    // the workstation.
    if (const auto* places = PlacesOf<FoodModulePlaces>(*work)) {
        const MoveOptions calmly{.mode = MoveMode::Custom, .customSpeed = Survivor().WalkSpeed()};
        if (const auto* bed = dynamic_cast<WorkstationInteractionHost*>(&workstation))
            states.push_back(EquipState(Agent(), {bed->harvest}));
        states.push_back(std::make_shared<MoveState>(Agent(), places->FoodDeliveryPoint(), calmly));
        states.push_back(DisarmAllState(Agent()));
    }
    states.push_back([this] {
        // Cleared along with producing, so that a later OnCancel does not produce the same harvest
        // a second time.
        isGathering = false;
        if (work) work->ProduceResources();
    });
    return states;
}

void WorkTask::OnCancel() {
    SurvivorTask::OnCancel();
    Survivor().Carry(FigureTool::None);
    ReleaseSlot();
    // Tests and clears the flag in one step. Past this line he was gathering: the harvest leaves
    // his hands and is credited at once, as the state that would have done it is not reached.
    if (!std::exchange(isGathering, false)) return;
    if (EquipmentController* equipment = Agent()->Equipment()) equipment->DisarmAndReleaseAll();
    if (work) work->ProduceResources();
}

// May be called twice, as the slot is forgotten after the first time. That matters, since by the
// second call somebody else could hold it.
void WorkTask::ReleaseSlot() {
    if (workSlot) workSlot->occupied = false;
    workSlot = nullptr;
}

void WorkTask::EndWhenPossible() {
    if (CanBeCancelled()) Cancel();
    else MarkForCompletion();
}

bool WorkTask::IsBusy(VirodaAgentController& agent) {
    const auto* task = As<WorkTask>(agent.Brain().CurrentTask());
    return task && !task->CanBeCancelled();
}

// ---- rest and sleep ----

StackStates RestTask::States() {
    ModuleController* home = HomeOf(Survivor());
    return {GoToModule(Survivor(), home), std::make_shared<HangAroundDecision>(*this, home)};
}

namespace {
class SleepDecision : public CheckCompletionState {
public:
    using CheckCompletionState::CheckCompletionState;

private:
    // Looks for a bed at each pass and takes the first that is available. Without a room or a free
    // bed he hangs around, and a bed that has become free is found at the next pass.
    void Continue(IStackStateMachine& machine) override {
        VirodaAgentController& survivor = VirodaAgentController::Of(*Task()->Agent());
        if (const LivingModuleController* home = survivor.Home()) {
            for (const Handle<Behaviour>& each : home->Beds()) {
                auto* bed = As<IInteractable>(each.Get());
                if (!bed || !bed->IsInteractionAvailable(survivor)) continue;
                return machine.PushState(bed->Interact(survivor, LivingModuleController::BedInteractionTime));
            }
        }
        machine.PushState(HangAroundState(survivor, HomeOf(survivor)));
    }
};
}  // namespace

StackStates SleepTask::States() {
    return {GoToModule(Survivor(), HomeOf(Survivor())), std::make_shared<SleepDecision>(*this)};
}

// ---- dinner ----

class DinnerTask::WaitForFoodDecision : public InstantState {
public:
    explicit WaitForFoodDecision(DinnerTask& task) : task(task) {}

private:
    // Stays in place until it is his turn. Each pass pushes a walk and a short wait on top, then
    // looks at the queue afresh, so he moves up as those before him leave.
    void Enter(IStackStateMachine& machine) override {
        if (task.TimeToGetFood()) return machine.StateCompleted(*this);
        const auto& queue = task.canteen->WaitingForFood();
        // If he is not in the queue, find gives its end, and he gets the place behind the last
        // one.
        const auto place = std::ranges::find(queue, static_cast<IVirodaAgent*>(&task.Survivor())) - queue.begin();
        const Vector3 spot = PlacesOf<CanteenPlaces>(*task.canteen)->WaitingSpot(static_cast<int>(place));
        machine.PushStates(
            {std::make_shared<MoveState>(task.Agent(), spot), std::make_shared<WaitState>(0.5f / TimeScale::Scale())});
    }
    DinnerTask& task;
};

DinnerTask::DinnerTask(CanteenModuleController* canteen) : canteen(canteen) {}

StackStates DinnerTask::States() {
    const auto receive = [this] { Survivor().SetDinnerReceived(true); };
    // Without a usable canteen the dinner counts as received. Otherwise he would stay Important
    // and be given this task again and again.
    if (!canteen || !canteen->IsBuilt() || !canteen->InScene()) return {receive};
    return {GoToModule(Survivor(), canteen.Get()), [this] { canteen->RegisterForFood(Survivor()); },
            std::make_shared<WaitForFoodDecision>(*this),
            [this, receive] {
                // He leaves the queue before he takes the food, so the next one moves up. From
                // receive on, the end of the phase lets him finish.
                canteen->UnregisterForFood(Survivor());
                receive();
            },
            [this] { return TakeFood(); }};
}

namespace {
// Takes the first free table in the module's order but keeps nothing for him; TakeFood does that.
TableInteractionHost* FindFreeTable(const CanteenModuleController& canteen, IAgent& agent) {
    for (const Handle<Behaviour>& each : const_cast<CanteenModuleController&>(canteen).Tables()) {
        auto* table = As<TableInteractionHost>(each.Get());
        if (table && table->IsInteractionAvailable(agent)) return table;
    }
    return nullptr;
}
}  // namespace

// He must be first in the queue, with the dispenser and a table free. Whether a dinner is ready is
// not asked here but in TakeFood, so a lack of food does not hold up the queue.
bool DinnerTask::TimeToGetFood() const {
    const auto& queue = canteen->WaitingForFood();
    return !queue.empty() && queue.front() == static_cast<IVirodaAgent*>(&Survivor()) &&
           PlacesOf<CanteenPlaces>(*canteen)->FoodDispenser().IsInteractionAvailable(*Agent()) &&
           FindFreeTable(*canteen, *Agent());
}

StackState DinnerTask::TakeFood() {
    // The table is looked for again, and tested before TakeDinner, so that no dinner is used up
    // without a seat.
    TableInteractionHost* host = FindFreeTable(*canteen, *Agent());
    // Too late, or none ready: he goes without.
    if (!host || !canteen->TakeDinner()) return StackStates{};
    InteractionInfo& chosen = *host->Root().FindPoint();
    // Taken now, because he goes to the dispenser first and the seat must not be given away
    // meanwhile.
    chosen.IsOccupied = true;
    table = &host->Root();
    seat = chosen.Index();
    const CanteenDinnerSettings& settings = canteen->DinnerSettings();
    const float scale = TimeScale::Scale();
    InteractionRoot& dispenser = PlacesOf<CanteenPlaces>(*canteen)->FoodDispenser();
    return StackStates{dispenser.Interact(*Agent(), settings.dispenserInteractionTime / scale),
                       host->Interact(*Agent(), settings.tableInteractionTime / scale, seat), [this] {
                           // Forgotten after the meal, so that a later LeaveSeat does not free a
                           // seat which then belongs to another.
                           table = nullptr;
                           Message::Publish(DinnerFinishedMessage{&Survivor()});
                       }};
}

void DinnerTask::LeaveSeat() {
    if (table) table->ForceFree(seat);
    table = nullptr;
}

// Can come at any stage, from the walk to the meal, so it gives back the seat, the place in the
// queue and what he holds without asking how far he got.
void DinnerTask::OnCancel() {
    SurvivorTask::OnCancel();
    LeaveSeat();
    if (canteen) canteen->UnregisterForFood(Survivor());
    if (EquipmentController* equipment = Agent()->Equipment()) equipment->DisarmAndReleaseAll();
}

StackStates AfterDinnerTask::States() {
    // After the first dinner everybody with a job goes to his module; after the second only those
    // whose module works at night. They just hang around there, as working takes a WorkTask.
    const bool goesToWork = Survivor().CurrentWork() && (!endOfDay || WorksAtNight(Survivor()));
    ModuleController* target = goesToWork ? Survivor().CurrentWork() : HomeOf(Survivor());
    return {GoToModule(Survivor(), target),
            [this, target = Handle(target)] { return HangAroundState(Survivor(), target.Get()); }};
}

}  // namespace dawn

#pragma once

#include "framework/movement/Brain.h"
#include "game/survivors/Schedule.h"

// What survivors do all day. Each phase is a source of tasks, which every brain has while the phase lasts: work,
// dinner, sleep, or rest for those who have nothing else to do.
namespace dawn {

class CanteenModuleController;
class InteractionRoot;
class LivingModuleController;
class ModuleController;
class VirodaAgentController;
class WorkModuleController;
class WorkstationSlot;

std::shared_ptr<ITaskSource> CreatePhaseTaskSource(PhaseType type);

// The base of a survivor's tasks. One that failed is begun anew after a moment.
class SurvivorTask : public StackTask {
public:
    static constexpr int Idle = 10, Important = 1000;
    int Priority() const override { return Idle; }

protected:
    VirodaAgentController& Survivor() const;
    void OnFailed() override;

private:
    Lifetime waiting;
};

// Works one cycle after another at a workstation of his module.
class WorkTask : public SurvivorTask {
public:
    int Priority() const override { return Important; }
    // False while what he does must be finished first.
    bool CanBeCancelled() const { return !isGathering; }
    // Ends the work at once, or as soon as that can be.
    void EndWhenPossible();
    // Whether he does something that must be finished.
    static bool IsBusy(VirodaAgentController& agent);

protected:
    StackStates States() override;
    void OnCancel() override;

private:
    class WorkDecision;
    StackState NextCycle();
    StackState Cycle(class IInteractable& workstation);
    StackState GatherFood(class IInteractable& workstation);
    void RestAfterProduction(float seconds);
    void ReleaseSlot();

    Handle<WorkModuleController> work;
    std::shared_ptr<WorkstationSlot> workSlot;
    bool isGathering = false;  // he gathers food, which is not lost even if he is called away
};

// Rests at home, without an end.
class RestTask : public SurvivorTask {
    StackStates States() override;
};

class SleepTask : public SurvivorTask {
    StackStates States() override;
};

// Queues in the canteen, and eats if there is a dinner for him.
class DinnerTask : public SurvivorTask {
public:
    explicit DinnerTask(CanteenModuleController* canteen);
    int Priority() const override { return Important; }

protected:
    StackStates States() override;
    void OnCancel() override;

private:
    class WaitForFoodDecision;
    bool TimeToGetFood() const;
    StackState TakeFood();
    void LeaveSeat();

    Handle<CanteenModuleController> canteen;
    Handle<InteractionRoot> table;  // the table where a seat is kept for him
    int seat = 0;
};

// Lasts until the phase is over: at work, or at home at the end of the day.
class AfterDinnerTask : public SurvivorTask {
public:
    explicit AfterDinnerTask(bool endOfDay) : endOfDay(endOfDay) {}

private:
    StackStates States() override;
    const bool endOfDay;
};

// Is sent once for each stretch in which he lacks something to do his job.
struct CantWorkMessage {
    VirodaAgentController* Agent;
};

}  // namespace dawn

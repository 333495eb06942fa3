#pragma once

#include "framework/core/Context.h"
#include "framework/entities/EntityController.h"
#include "framework/movement/Brain.h"
#include "framework/presentation/Effects.h"

namespace dawn {

class HospitalBed;
class HospitalModuleController;
class VirodaAgentController;

struct HeatstrokeStatusComponent : Component {
    bool isHeatstroke = false;
    float curePointsLeft = 0;
    void Save(SaveStream& s) override;
};

// What becomes of a survivor who had too much heat: he collapses, lies down in the hospital or at home, and gets better
// or worse there. These tasks come before all others.
class AgentHeatstrokeController : public EntityController, public ITaskSource {
public:
    bool IsHeatstroke() const { return status->isHeatstroke; }
    float CurePointsLeft() const { return status->curePointsLeft; }
    bool IsInHospital() const;
    // Whether he is healthy, and not in the middle of something that must be finished.
    bool IsEligibleForHeatstroke() const;
    // Whether he would take a bed in the hospital.
    bool IsHospitalBedRequired() const;
    void AcceptHospitalBed(HospitalBed& bed);

    void OnHeatstroke();
    // Called when he was ill as the game was saved.
    void OnLoad();
    // Makes him better. At the cap he may be cured.
    void IncreaseCurePoints(float points);
    void DecreaseCurePoints(float points);
    void ForceCure();

    void SetEntity(Entity& e) override;
    void Disable() override { indicator = {}; }

    TaskInfo NextTaskInfo(IAgent&) override;
    std::shared_ptr<AgentTask> GetNextTask(IAgent&, TaskInfo) override;
    void OnAddedToAgent(IAgent& agent) override { agent.Brain().ReviewTaskSource(AsTaskSource()); }
    void OnRemovedFromAgent(IAgent& agent) override;
    void OnTaskFinished(AgentTask& task) override;

private:
    std::shared_ptr<ITaskSource> AsTaskSource() { return {shared_from_this(), this}; }
    VirodaAgentController& Survivor() const;
    class HeatstrokeSurvivorTask* CurrentTask() const;
    void BeIll();
    void Dress();
    void RollForCure();
    void ShowChange(float points);

    HeatstrokeStatusComponent* status = nullptr;
    bool heatstrokeVisualShowed = false;
    CanvasEffectInstance indicator;
};

// Lets the survivor collapse.
class HeatstrokeReceivedTask : public StackTask {
public:
    static constexpr int PRIORITY = 1200;
    int Priority() const override { return PRIORITY; }

private:
    StackStates States() override;
};

// Keeps the survivor in a bed until he is cured.
class HeatstrokeSurvivorTask : public AgentTask {
public:
    int Priority() const override { return HeatstrokeReceivedTask::PRIORITY; }
    HospitalBed* Bed() const { return bed.Get(); }
    bool IsHospitalBedReached() const { return isHospitalBedReached; }
    void GoToHospitalBed(HospitalBed& free);

protected:
    void OnStart() override;
    void OnCancel() override;

private:
    void LieAtHome();
    void OnHour();
    void Run(StackStates states);
    void Stop();

    Handle<HospitalBed> bed;
    bool isHospitalBedReached = false;
    std::shared_ptr<SequenceSSM> ssm;
    Lifetime lying;
};

// The sender and the subject are the survivor's figure.
struct HeatstrokeReceivedMessage : BaseContextMessage {
    explicit HeatstrokeReceivedMessage(VirodaAgentController& agent);
    VirodaAgentController* Agent;
};

}  // namespace dawn

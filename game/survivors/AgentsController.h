#pragma once

#include "engine/content/AssetReference.h"
#include "engine/reactive/Collections.h"
#include "game/cards/interface/SkillTargets.h"
#include "game/modules/Center.h"
#include "game/survivors/Arrivals.h"
#include "game/survivors/Needs.h"
#include "game/survivors/Schedule.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

class CanteenModuleController;
class HappyController;
class HydrationMechanic;
class ITaskSource;
class LivingModuleController;
class WorkModuleController;

struct AgentsSettings : SettingsComponent {
    AssetId blueprint;  // the blueprint of a new survivor
    float chanceToFleePerComplaint = 0.01f;
    float fleeCheckPeriod = 5;
    float spawnTimeAfterNewSlot = 0;  // so long it takes until somebody comes for a new bed, or up to twice as long
    float spawnTimeAfterFleeMin = 0, spawnTimeAfterFleeMax = 0;
    std::vector<StatSettings> statSettings;  // for each need

    // Survivors who are hotter than the threshold show it now and then.
    float interval = 10, mainTutorialInterval = 5;
    float statThreshold = 30;
    float sweatyFaceChance = 0.5f;

    void Describe(Fields& fields) override;
};

struct AgentsStatus : Component {
    Property<float> anger;
    Property<int> maxAgentsRegistered;  // the number of beds for which newcomers were called
    void Save(SaveStream& s) override;
};

// Who lives in a city from the beginning, by their blueprints. Empty after its first load.
struct InitialAgentsStatus : Component {
    std::vector<AssetId> agents;
    void Save(SaveStream& s) override;
    void Describe(Fields& fields) override;
};

// The survivors of a city: they arrive, find a bed and a job, and live through the day's phases.
//
//     if (auto agents = AgentsController::Current()) agents->TryToAssignTo(kitchen);
class AgentsController : public EntityController,
                         public ICenterPart,
                         public IScheduleHandler,
                         public ISurvivors,
                         public IAverageNeeds,
                         public IHeatstrokeVictims,
                         public ISurvivorMoods {
public:
    // The survivors of the loaded city.
    static Found<AgentsController> Current() { return ServicesRegistry::Get<AgentsController>(); }
    static bool IsPremium();  // whether the player pays for better terms
    ~AgentsController() override;

    // The survivors, in the order in which they came.
    const ObservableList<Handle<VirodaAgentController>>& Agents() const { return agents; }
    // How many beds all rooms have.
    const Property<int>& MaxAgents() const { return maxAgents; }
    const Property<PhaseType>& CurrentPhase() const { return currentPhase; }
    const AgentsSettings& Settings() const { return *settings; }
    const ScheduleController& Schedule() const { return *schedule; }
    HydrationMechanic* Hydration() const { return hydration.get(); }
    CanteenModuleController* Canteen() const;
    // Finds a room with a free bed. None when all beds are taken.
    LivingModuleController* GetFreeRoom() const;

    // ---- coming and going ----

    // Makes a newcomer at once. None, with a warning in the log, when there is no bed for him.
    Task<Handle<VirodaAgentController>> CreateAgent() { return CreateAgent(settings->blueprint); }
    Task<Handle<VirodaAgentController>> CreateAgent(AssetId blueprint);
    void FleeAgent(VirodaAgentController& agent);
    void KillAgent(VirodaAgentController& agent);

    // ---- jobs ----

    // Gives a job there to the first who has none and can work. False when there is nobody, or no place for him.
    bool TryToAssignTo(WorkModuleController& module);
    // Takes the job from somebody who cannot work, or else from who came last.
    bool TryToResignFrom(WorkModuleController& module);
    // Lets somebody else take over his job if the player is a subscriber.
    void OnHeatstroke(VirodaAgentController& agent);

    // ---- needs ----

    int Count() const override { return agents.Count(); }
    int ComplainingCount() const override;
    int HeatstrokesCount() const override;
    void ShakeNeeds(float range) override;
    float AveragePercent(StatType need) const override;
    std::vector<Callback<void()>> Cures() override;
    void Calm(float share) override;
    bool IsAnybodyInNeed() const override;

    const AgentStatMechanic* StatMechanic(StatType type) const;
    // Lists only the needs that run.
    std::vector<const AgentStatMechanic*> AllStatMechanics() const;
    // How much of the heat is still pleasant, as a share.
    float TemperatureThreshold() const;
    const ScheduleSettings::PhaseInfo& SleepPhaseInfo() const;

    // ---- for the city ----

    void SetEntity(Entity& e) override;
    Task<> Load(bool isFirstLoad) override;
    void Activate() override;
    void Deactivate() override;
    void Unload(bool isCompleted) override;
    void Disable() override { Unload(false); }
    void OnPhaseStarted(PhaseType type) override;
    void OnPhaseFinished(PhaseType type) override;

private:
    Entity* CreateNew(AssetId blueprint);
    Task<Handle<VirodaAgentController>> InitializeAgent(Handle<Entity> entity, CancellationToken cancel);
    void FollowRooms();
    void PlaceAgents(PhaseType phase);
    VirodaAgentController* FindIdle() const;
    void FindWorkFor(VirodaAgentController& newcomer);
    void DestroyAgent(VirodaAgentController& agent);

    const AgentsSettings* settings = nullptr;
    AgentsStatus* status = nullptr;
    InitialAgentsStatus* initialAgents = nullptr;

    ObservableList<Handle<VirodaAgentController>> agents;
    std::vector<Handle<LivingModuleController>> rooms;
    Property<int> maxAgents;
    Property<PhaseType> currentPhase;
    std::shared_ptr<ITaskSource> currentPhaseTaskSource;  // none between two phases
    std::vector<std::unique_ptr<AgentStatMechanic>> statMechanics;

    std::unique_ptr<ScheduleController> schedule;
    std::unique_ptr<AgentSpawnController> spawnController;
    std::unique_ptr<HydrationMechanic> hydration;
    HappyController* happyController = nullptr;
    Lifetime loaded, active;
};

// Comes after every survivor has heard of the phase.
struct PhaseStartedMessage {
    PhaseType Type;
};
struct PhaseFinishedMessage {
    PhaseType Type;
};
struct WorkersCountChanged {
    WorkModuleController* module;
};

}  // namespace dawn

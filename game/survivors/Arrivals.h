#pragma once

#include "framework/movement/MoveStates.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/modules/IVirodaAgent.h"

namespace dawn {

class AgentsController;
class ModuleController;
class VirodaAgentController;
struct AgentsSettings;
struct AgentsStatus;

// What the subscription of a player changes for his survivors. Whoever sells it registers as this service.
class IPremiumTerms {
public:
    virtual ~IPremiumTerms() = default;
    virtual bool IsActive() const = 0;
    // These two say how long it takes until somebody comes for one who has gone.
    virtual float MinRespawnTime() const = 0;
    virtual float MaxRespawnTime() const = 0;
};

// Where figures appear: in the city's scene newcomers, in a module those who live or work there. Without points it is
// the entrance, or the object itself.
class SpawnPoints : public Behaviour, public INavigationSource {
public:
    struct SpawnInfo {
        Handle<SceneObject> point;
        bool outdoors = false;
        void Describe(Fields& fields);
    };
    struct Place {
        Vector3 position;
        bool outdoors = true;
    };
    std::vector<SpawnInfo> spawnInfos;

    static Place RandomPlaceOf(SceneObject* object);
    static Place RandomPlaceOf(const ModuleController& module);

    std::string NavigationName() const override { return Owner().Name(); }
    std::vector<Destination> Destinations() const override;
    void Describe(Fields& fields) override;
};

// Calls a newcomer for each bed that is free, and lets those leave who have had enough.
class AgentSpawnController {
public:
    explicit AgentSpawnController(AgentsController& agents) : agents(agents) {}

    void Load();
    void Unload();
    // Lets somebody come after that time, unless all beds are spoken for.
    void Spawn(float seconds);
    // Calls a newcomer for somebody who has gone.
    void SpawnReplacement();
    int NeedToSpawn() const;

private:
    void OnBedsChanged(int beds);
    void CheckWhoFlees();
    Task<> Arrive(CancellationToken cancel);

    AgentsController& agents;
    int spawning = 0;  // how many are on their way
    Lifetime active;
};

struct AgentLeavingMessage {
    VirodaAgentController* Agent;
};
struct AgentDiedMessage {
    VirodaAgentController* Agent;
};
struct AgentCuredMessage {
    VirodaAgentController* Agent;
};

// Is only sent for those who leave because they lack something altogether.
struct AgentLeavingAnalyticMessage : IEverywhereAnalyticsMessage {
    AgentLeavingAnalyticMessage(dawn::StatType lacked, int othersCount) : StatType(lacked), othersCount(othersCount) {}
    std::string Id() const override { return "villager_gone"; }
    void FillInParameters(EventParameters& parameters) const override;
    const dawn::StatType StatType;
    const int othersCount;
};

}  // namespace dawn

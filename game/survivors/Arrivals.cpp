/*
 * Keeps a city's beds filled: it works out how many newcomers are missing, lets each come after a
 * random delay, and regularly gives discontented survivors a chance to leave. Calls for newcomers
 * go through Spawn, which refuses when no bed is left over; it raises the number on their way, and
 * Arrive lowers it again. Load and Unload both end the running timers and reset that number. The
 * rest picks the spot where a figure appears.
 */
#include "game/survivors/Arrivals.h"

#include "engine/base/Fields.h"
#include "engine/random/Picks.h"
#include "framework/scenarios/Scenario.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/PhaseTasks.h"

namespace dawn {

// ---- places ----

void SpawnPoints::SpawnInfo::Describe(Fields& fields) { FIELDS(point, outdoors); }

void SpawnPoints::Describe(Fields& fields) { FIELDS(spawnInfos); }

std::vector<INavigationSource::Destination> SpawnPoints::Destinations() const {
    std::vector<Destination> all;
    for (const SpawnInfo& info : spawnInfos) {
        if (info.point) all.push_back(Destination::Of(info.point));
    }
    return all;
}

// Without a usable point the spot is the nearest walkable one within 50, or else the object's own
// position, and it counts as outdoors.
SpawnPoints::Place SpawnPoints::RandomPlaceOf(SceneObject* object) {
    if (!object) return {};
    const SpawnPoints* points = object->Get<SpawnPoints>();
    const SpawnInfo info = points ? RandomElement(points->spawnInfos) : SpawnInfo();
    if (info.point) return {info.point->Position(), info.outdoors};
    // Something may stand right there.
    return {NavMesh::Get().Nearest(object->Position(), 50).value_or(object->Position())};
}

SpawnPoints::Place SpawnPoints::RandomPlaceOf(const ModuleController& module) {
    const ModuleBehaviour* scene = module.InScene();
    if (!scene) return {};
    if (scene->Owner().Get<SpawnPoints>()) return RandomPlaceOf(&scene->Owner());
    return {scene->Entrance()};
}

// ---- coming and going ----

int AgentSpawnController::NeedToSpawn() const { return agents.MaxAgents() - agents.Agents().Count() - spawning; }

void AgentSpawnController::Load() {
    active.Renew();
    spawning = 0;
    agents.MaxAgents().Subscribe(active, [this](int beds) { OnBedsChanged(beds); });
    // The beds that were empty when the city was left.
    for (int missing = NeedToSpawn(); missing > 0; --missing) SpawnReplacement();

    Frame::Get().Every(active, agents.Settings().fleeCheckPeriod, [this] { CheckWhoFlees(); });
}

void AgentSpawnController::Unload() {
    active.Renew();
    spawning = 0;
}

void AgentSpawnController::OnBedsChanged(int beds) {
    Property<int>& registered = agents.GetEntity().GetOrAddComponent<AgentsStatus>().maxAgentsRegistered;
    // With 4 registered and 6 beds, two are called. Fewer beds call nobody but still lower the
    // registered number, so beds added later count as new.
    const int added = beds - registered;
    const float time = agents.Settings().spawnTimeAfterNewSlot;
    for (int i = 0; i < added; ++i) Spawn(Random::Engine().Float(time, 2 * time));
    registered = beds;
}

void AgentSpawnController::SpawnReplacement() {
    const AgentsSettings& settings = agents.Settings();
    const auto* premium = ServicesRegistry::Get<IPremiumTerms>();
    if (premium && premium->IsActive()) {
        return Spawn(Random::Engine().Float(premium->MinRespawnTime(), premium->MaxRespawnTime()));
    }
    Spawn(Random::Engine().Float(settings.spawnTimeAfterFleeMin, settings.spawnTimeAfterFleeMax));
}

void AgentSpawnController::Spawn(float seconds) {
    if (NeedToSpawn() <= 0 || active.HasEnded()) return;
    ++spawning;
    Frame::Get().After(active, seconds, [this] { (void)Arrive(active); });
}

Task<> AgentSpawnController::Arrive(CancellationToken cancel) {
    try {
        co_await agents.CreateAgent();
    } catch (...) {
        LogCurrentException("arrival");
    }
    // A cancel comes with a reset of the count to 0, so lowering it then would make it wrong. A
    // failed arrival gives its place back too.
    if (!cancel.IsCancelled()) --spawning;
}

void AgentSpawnController::CheckWhoFlees() {
    if (IAutoPilot::IsFavoured()) return;
    // A copy, so that the loop holds even if FleeAgent changes the list.
    const std::vector<Handle<VirodaAgentController>> all = agents.Agents().Items();
    for (auto each = all.rbegin(); each != all.rend(); ++each) {
        VirodaAgentController* agent = each->Get();
        if (!agent || !agent->CanWork() || WorkTask::IsBusy(*agent)) continue;
        // At 0.01 per complaint, 3 complaints give a chance of 0.03 at each check.
        const float chance = agents.Settings().chanceToFleePerComplaint * static_cast<float>(agent->Complaints());
        if (Random::Engine().Float() >= chance) continue;
        agents.FleeAgent(*agent);
        // Comes after FleeAgent, because Spawn does nothing while the beds still count as full.
        SpawnReplacement();
    }
}

void AgentLeavingAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("type", StatType == StatType::Food ? "hunger" : StatType == StatType::Rest ? "tiredness" : "thirst");
    parameters.Add("count", othersCount);
}

}  // namespace dawn

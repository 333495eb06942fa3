/*
 * Runs the population of a city: who lives there, where each one sleeps and works, what the day's
 * phase asks of them, and how they come and go. SetEntity must come first, then Load builds
 * mechanics, rooms and agents, and Activate starts the clock-driven part; Deactivate and Unload
 * take this back in reverse. The schedule reports phases, and each phase makes one task source
 * that all brains share. Two lifetimes guard what is pending: loaded for the stay in the city,
 * active for the time it runs. Since making a figure takes time, code after each wait checks again
 * whether the city and the agent are still there.
 */
#include "game/survivors/AgentsController.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/random/Random.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/SavedNumbers.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Dimension.h"
#include "framework/scenarios/Tutorial.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/ModulesLoop.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/StorageModules.h"
#include "game/survivors/Activators.h"
#include "game/survivors/Happiness.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/PhaseTasks.h"

namespace dawn {

#define AGENTS_CONTROLLER_TUTORIALS(X) X(C1_NewAgents, 16)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, AGENTS_CONTROLLER_TUTORIALS)

// ---- settings ----

void AgentsSettings::Describe(Fields& fields) {
    FIELDS(blueprint, chanceToFleePerComplaint, fleeCheckPeriod, spawnTimeAfterNewSlot, spawnTimeAfterFleeMin,
           spawnTimeAfterFleeMax, statSettings, interval, mainTutorialInterval, statThreshold, sweatyFaceChance);
}

void AgentsStatus::Save(SaveStream& s) {
    // Saves numbered 117 to 499 hold an int in this place, which has to be read past so that
    // maxAgentsRegistered is found where it was written. Older ones have nothing here.
    if (s.Since(500)) s(anger);
    else if (s.Since(117)) s.Unused<int>();
    s(maxAgentsRegistered);
    if (s.IsLoading()) LimitSaved(maxAgentsRegistered, 0);
}

void InitialAgentsStatus::Save(SaveStream& s) {
    s.List(agents, [&s](AssetId& id) { s(id.value); });
}
void InitialAgentsStatus::Describe(Fields& fields) { FIELDS(agents); }

// ---- the city comes and goes ----

AgentsController::~AgentsController() = default;

void AgentsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<AgentsSettings>();
    status = &e.GetOrAddComponent<AgentsStatus>();
    initialAgents = &e.GetOrAddComponent<InitialAgentsStatus>();
    // The schedule and the spawn controller get a reference to this object and are owned by it;
    // they stay idle until Activate.
    schedule = std::make_unique<ScheduleController>(*this, e.Settings<ScheduleSettings>());
    spawnController = std::make_unique<AgentSpawnController>(*this);
    happyController = &e.GetOrCreateController<HappyController>();
}

Task<> AgentsController::Load(bool) {
    // Renewed first, so the services and subscriptions of an earlier stay have ended before new
    // ones are registered.
    loaded.Renew();
    ServicesRegistry::Register<AgentsController>(loaded, *this);
    ServicesRegistry::Register<IAverageNeeds>(loaded, *this);
    ServicesRegistry::Register<IHeatstrokeVictims>(loaded, *this);
    ServicesRegistry::Register<ISurvivorMoods>(loaded, *this);
    for (const StatSettings& stat : settings->statSettings) {
        const bool isHeat = stat.stat == StatType::Temperature;
        statMechanics.push_back(isHeat ? std::make_unique<TemperatureStatMechanic>(*this, stat)
                                       : std::make_unique<AgentStatMechanic>(*this, stat));
        statMechanics.back()->Initialize();
    }
    // Rooms must be known before anybody moves in, since GetFreeRoom searches this list.
    FollowRooms();
    // The list is emptied as it is used, so the first inhabitants are created only once. The loop
    // below finds them among the city's entities, together with those from a save.
    for (const AssetId blueprint : std::exchange(initialAgents->agents, {})) CreateNew(blueprint);

    const CancellationToken whileLoaded(loaded);
    for (Entity* each : GetEntity().GetDimension().GetEntitiesByType(TypeNamed("VirodaAgentController"))) {
        if (!each->Blueprint()) continue;
        const Handle<VirodaAgentController> agent = co_await InitializeAgent(each, whileLoaded);
        // Unload cancels this token while a figure is being made. Going on would add agents to a
        // city that has been left.
        if (whileLoaded.IsCancelled()) co_return;
        if (agent) agents.Add(agent);
    }
    happyController->Load(*this);
    for (ModuleController* module : ICenter::Current()->Modules()) ModuleManagerActivator::AddWhereMissing(*module);
}

void AgentsController::FollowRooms() {
    // Counts the beds anew and gives homeless agents a room. With rooms of 4 and 2 beds maxAgents
    // is 6; a room that is gone counts 0. GetFreeRoom is asked for each agent, because the one
    // before may have taken the last bed.
    const auto count = [this] {
        int beds = 0;
        for (const auto& room : rooms) beds += room ? room->OccupantSlots() : 0;
        maxAgents = beds;
        for (const auto& agent : agents) {
            LivingModuleController* room = agent && !agent->Home() ? GetFreeRoom() : nullptr;
            if (room) agent->SetHome(room);
        }
    };
    rooms.clear();
    for (ModuleController* module : ICenter::Current()->Modules()) {
        auto* room = As<LivingModuleController>(module);
        if (!room) continue;
        rooms.emplace_back(room);
        room->Beds().CountChanges().Subscribe(loaded, count);
    }
    // Nobody may have changed a bed yet, so the first count is made by hand.
    count();
}

void AgentsController::Activate() {
    IntradayTimeController& clock = ICenter::Current()->TimeController();
    active.Renew();
    // Puts everybody where this hour finds them before the schedule starts, so they do not all set
    // out from where they were last.
    if (const auto* phase = schedule->FindPhaseForTime(clock)) PlaceAgents(phase->phaseType);
    schedule->Activate(clock);
    // Without a water module there is no hydration, and HydrationMechanic users must reckon with
    // that.
    if (auto* water = WaterModuleController::Current()) hydration = std::make_unique<HydrationMechanic>(*this, *water);

    const ICenter& center = *ICenter::Current();
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const bool waits = tutorial && HasScenario(center.CenterEntity(), Tutorials::C1_NewAgents);
    // Newcomers wait for the tutorial only in the first city, outside events, and only if that
    // city has the scenario. Everywhere else they may come at once.
    if (center.EventId() || center.Index() != 0 || !waits) return spawnController->Load();
    tutorial->OnScenarioCompleted(Tutorials::C1_NewAgents).Subscribe(active, [this] { spawnController->Load(); });
}

void AgentsController::Deactivate() {
    // Ends the wait for the tutorial first, so that its completion cannot start the spawn
    // controller after it was unloaded.
    active.Renew();
    spawnController->Unload();
    schedule->Deactivate();
    hydration = nullptr;
}

void AgentsController::Unload(bool isCompleted) {
    Deactivate();
    happyController->Unload();
    // Newcomers who are just being made go back.
    loaded.Renew();
    rooms.clear();
    // Goes through a copy, so the loop holds even if disabling somebody changes the list.
    for (const auto& agent : std::vector(agents.Items())) {
        if (agent) agent->Disable();
    }
    agents.Clear();
    Dimension& city = GetEntity().GetDimension();
    // Only a completed city loses its people. Otherwise their entities stay in the dimension, and
    // the next Load makes agents of them again.
    if (isCompleted) {
        for (Entity* each : city.GetEntitiesByType(TypeNamed("VirodaAgentController"))) city.DestroyEntity(*each);
    }
    currentPhaseTaskSource = nullptr;
    // Load appends to this list, so what is left here would be doubled the next time.
    statMechanics.clear();
}

// ---- newcomers ----

Entity* AgentsController::CreateNew(AssetId blueprint) {
    const EntityBuilder* builder = EntityBuilder::Find(blueprint.value);
    Entity* entity = builder ? GetEntity().GetDimension().CreateEntity(builder) : nullptr;
    // The skin is drawn once and kept in a component that is saved, so that somebody looks the
    // same after each load.
    if (entity && !entity->HasInstanceComponent(TypeAliasOf<AgentSkinStatus>())) {
        entity->AddInstanceComponent<AgentSkinStatus>().id = AgentSkinSettings::Current().RandomizeSkin();
    }
    return entity;
}

Task<Handle<VirodaAgentController>> AgentsController::InitializeAgent(Handle<Entity> entity, CancellationToken cancel) {
    const int skin = entity->GetOrAddComponent<AgentSkinStatus>().id;
    const Handle<SceneObject> scene = ICenter::Current()->CenterObject();
    const Handle<SceneObject> figure = co_await AgentSkinSettings::Current().CreateFigure(skin, scene, cancel);
    // The entity may have been destroyed during the wait. Its figure then belongs to nobody and
    // must go, too.
    if (cancel.IsCancelled() || !entity) {
        Destroy(figure);
        co_return nullptr;
    }
    const Handle<VirodaAgentController> agent = entity->MainController<VirodaAgentController>();
    if (!agent) co_return nullptr;
    // The figure is handed over before Initialize, so the agent has its body while it sets itself
    // up.
    if (figure) agent->InjectGameObject(*figure);
    // Even if cancelled during this wait, the agent is returned; callers look at their token
    // themselves.
    co_await agent->Initialize(cancel);
    co_return agent;
}

Task<Handle<VirodaAgentController>> AgentsController::CreateAgent(AssetId blueprint) {
    // Spares the work when there is no bed. This is not enough on its own, as the last bed can be
    // taken while the figure is made, so Home is checked again below.
    if (!GetFreeRoom()) {
        LogWarning("nobody can come to the city: all beds are taken");
        co_return nullptr;
    }
    const CancellationToken whileLoaded(loaded);
    const Handle<Entity> entity = CreateNew(blueprint);
    if (!entity) co_return nullptr;
    const Handle<VirodaAgentController> agent = co_await InitializeAgent(entity, whileLoaded);
    // The city was left meanwhile, or somebody else has taken the last bed.
    if (agent && (whileLoaded.IsCancelled() || !agent->Home())) DestroyAgent(*agent);
    // Reached both when no agent came about and when it was just destroyed, which empties the
    // handle. An entity that is left over is removed here, or the next Load would bring it to
    // life.
    if (!agent) {
        if (entity) EntityDisableUtility::DestroyEntity(*entity);
        co_return nullptr;
    }
    agents.Add(agent);
    const SpawnPoints::Place place = SpawnPoints::RandomPlaceOf(ICenter::Current()->CenterObject());
    agent->PlaceAt(place.position, place.outdoors);
    // OnPhaseStarted gave the tasks only to those who were there then; a newcomer gets them now
    // instead of idling until the next phase.
    if (currentPhaseTaskSource) agent->Brain().AddTaskSource(currentPhaseTaskSource);
    if (IsPremium()) FindWorkFor(*agent);
    co_return agent;
}

LivingModuleController* AgentsController::GetFreeRoom() const {
    // Rooms fill up in the order of the modules: the second is used only when the first has no
    // free bed.
    for (const auto& room : rooms) {
        if (room && room->HasFreeBed()) return room.Get();
    }
    return nullptr;
}

void AgentsController::PlaceAgents(PhaseType phase) {
    CanteenModuleController* canteen = Canteen();
    for (const auto& agent : agents) {
        WorkModuleController* work = agent->CurrentWork();
        const bool isDinner = phase == PhaseType::Dinner_1st || phase == PhaseType::Dinner_2nd;
        // Work goes before all else, also at night in a module with extra work. Next comes the
        // canteen, for dinner or for those without a home, then the home, and at last any place in
        // the city. Somebody without a job is thus placed at home during working hours.
        const bool isAtWork =
            work && (phase == PhaseType::Work || (phase == PhaseType::Sleep && work->ExtraWorkMode()));
        ModuleController* target = agent->Home();
        if (isAtWork) target = work;
        else if (canteen && canteen->IsBuilt() && (isDinner || !target)) target = canteen;
        const auto place = target ? SpawnPoints::RandomPlaceOf(*target)
                                  : SpawnPoints::RandomPlaceOf(ICenter::Current()->CenterObject());
        agent->PlaceAt(place.position, place.outdoors);
    }
}

// ---- the day ----

void AgentsController::OnPhaseStarted(PhaseType type) {
    currentPhase = type;
    // Kept as a member because others need the same object later: CreateAgent hands it to
    // newcomers, and FleeAgent and KillAgent take it back.
    currentPhaseTaskSource = CreatePhaseTaskSource(type);
    auto* garden = As<FoodProductionModuleController>(ICenter::Current()->FindModule(Places::Module_Food));
    if (garden) garden->OnPhaseStarted();
    for (const auto& agent : agents) {
        if (agent) agent->Brain().AddTaskSource(currentPhaseTaskSource);
    }
    // Sent last, so listeners find the agents with their new tasks.
    Message::Publish(PhaseStartedMessage{type});
}

void AgentsController::OnPhaseFinished(PhaseType type) {
    // The member is cleared first, so nobody gets the finished tasks any more, while the local
    // pointer keeps the source alive until all brains have let go of it.
    const std::shared_ptr<ITaskSource> finished = std::exchange(currentPhaseTaskSource, nullptr);
    for (const auto& agent : agents) {
        if (agent && finished) agent->Brain().RemoveTaskSource(*finished);
    }
    Message::Publish(PhaseFinishedMessage{type});
}

CanteenModuleController* AgentsController::Canteen() const {
    const ICenter* center = ICenter::Current();
    return center ? As<CanteenModuleController>(center->FindModule(Places::Module_Canteen)) : nullptr;
}

const ScheduleSettings::PhaseInfo& AgentsController::SleepPhaseInfo() const {
    for (const auto& phase : schedule->Phases()) {
        if (phase.phaseType == PhaseType::Sleep) return phase;
    }
    // Callers get a reference, so there is nothing to return when the phase is missing.
    throw InvalidOperation("the schedule has no time to sleep");
}

// ---- jobs ----

bool AgentsController::IsPremium() {
    const auto* premium = ServicesRegistry::Get<IPremiumTerms>();
    return premium && premium->IsActive();
}

VirodaAgentController* AgentsController::FindIdle() const {
    for (const auto& agent : agents) {
        if (agent && !agent->CurrentWork() && agent->CanWork()) return agent.Get();
    }
    return nullptr;
}

bool AgentsController::TryToAssignTo(WorkModuleController& module) {
    // No one is searched for when the module has no place to give.
    VirodaAgentController* idle = module.IsAssignAvailable() ? FindIdle() : nullptr;
    if (!idle) return false;
    idle->SetWork(&module);
    Message::Publish(WorkersCountChanged{&module});
    return true;
}

bool AgentsController::TryToResignFrom(WorkModuleController& module) {
    // A copy, so that ill still points to a valid entry while SetWork changes the module's own
    // list.
    const std::vector<Handle<IVirodaAgent>> workers = module.Workers().Items();
    if (workers.empty()) return false;
    // Searches from the end for somebody who cannot work: of A, B and C with B ill, B goes. If all
    // are well, the last one goes, here C.
    const auto ill =
        std::ranges::find_if(workers.rbegin(), workers.rend(), [](const auto& each) { return !each->CanWork(); });
    (ill == workers.rend() ? workers.back() : *ill)->SetWork(nullptr);
    Message::Publish(WorkersCountChanged{&module});
    return true;
}

void AgentsController::FindWorkFor(VirodaAgentController& newcomer) {
    for (const auto& agent : agents) {
        WorkModuleController* work = agent->CanWork() ? nullptr : agent->CurrentWork();
        if (!work) continue;
        // The one who cannot work gives up his place before the newcomer takes it, so the module
        // is not over its number in between.
        agent->SetWork(nullptr);
        return newcomer.SetWork(work);
    }
    WorkModuleController* emptiest = nullptr;
    for (WorkModuleController* work : ModulesLoop::WorkModules()) {
        if (!work->IsAssignAvailable()) continue;
        // Strictly fewer, so of modules with 3, 1 and 1 workers the second is chosen: the first
        // one wins a tie.
        if (!emptiest || work->Workers().Count() < emptiest->Workers().Count()) emptiest = work;
    }
    if (emptiest) newcomer.SetWork(emptiest);
}

void AgentsController::OnHeatstroke(VirodaAgentController& agent) {
    WorkModuleController* work = agent.CurrentWork();
    VirodaAgentController* idle = work && IsPremium() ? FindIdle() : nullptr;
    // Without a substitute the ill agent keeps his job, so that he can go on with it once cured.
    if (!idle) return;
    agent.SetWork(nullptr);
    idle->SetWork(work);
}

// ---- those who leave ----

void AgentsController::FleeAgent(VirodaAgentController& agent) {
    if (currentPhaseTaskSource) agent.Brain().RemoveTaskSource(*currentPhaseTaskSource);
    // Remembered before the agent is destroyed, as nothing may be asked of him after DestroyAgent.
    // The substitute is sent only then, when the place is free.
    WorkModuleController* work = agent.CurrentWork();
    agent.OnBeforeFlee();
    DestroyAgent(agent);
    VirodaAgentController* idle = work && IsPremium() ? FindIdle() : nullptr;
    if (idle) idle->SetWork(work);
}

void AgentsController::KillAgent(VirodaAgentController& agent) {
    if (currentPhaseTaskSource) agent.Brain().RemoveTaskSource(*currentPhaseTaskSource);
    agent.OnBeforeKilled();
    DestroyAgent(agent);
    // Unlike one who flees, the dead are replaced through the spawn controller, and their job is
    // not passed on here.
    spawnController->SpawnReplacement();
}

void AgentsController::DestroyAgent(VirodaAgentController& agent) {
    // The figure is fetched first, because the agent cannot be asked for it once destroyed. He
    // leaves the list before that, so nobody who goes through it meets him half gone.
    const Handle<SceneObject> figure = agent.GameObject();
    agents.Remove(&agent);
    EntityDisableUtility::DisableAndDestroy(agent);
    Destroy(figure);
}

// ---- needs ----

int AgentsController::ComplainingCount() const {
    return static_cast<int>(
        std::ranges::count_if(agents.Items(), [](const auto& agent) { return agent->Complaints() > 0; }));
}

int AgentsController::HeatstrokesCount() const {
    // Being unable to work is what counts as a heatstroke here, as it does in Cures.
    return static_cast<int>(std::ranges::count_if(agents.Items(), [](const auto& agent) { return !agent->CanWork(); }));
}

std::vector<Callback<void()>> AgentsController::Cures() {
    std::vector<Callback<void()>> cures;
    for (const auto& agent : agents) {
        if (agent->CanWork()) continue;
        // The callbacks may be called much later, so each holds a handle and looks whether its
        // agent still exists.
        cures.push_back([agent] {
            if (agent) agent->Heatstroke().ForceCure();
        });
    }
    return cures;
}

void AgentsController::Calm(float share) {
    for (const auto& agent : agents) {
        // A share of 0.5 raises each need by half of MaxValue.
        for (const auto& [type, stat] : agent->Stats()) stat->Update(share * AgentStatus::StatInfo::MaxValue);
    }
    happyController->React(EReplicaType::Positive, {});
}

bool AgentsController::IsAnybodyInNeed() const {
    for (const auto& agent : agents) {
        for (const auto& [type, stat] : agent->Stats()) {
            // One need of one agent just below its maximum is enough.
            if (stat->Value() < AgentStatus::StatInfo::MaxValue) return true;
        }
    }
    return false;
}

void AgentsController::ShakeNeeds(float range) {
    for (const auto& agent : agents) {
        for (const auto& [type, stat] : agent->Stats()) {
            // Each need of each agent gets its own draw: a range of 0.1 moves it by up to a tenth
            // of MaxValue, up or down.
            stat->Update(Random::Engine().Float(-range, range) * AgentStatus::StatInfo::MaxValue);
        }
    }
}

float AgentsController::AveragePercent(StatType need) const {
    const AgentStatMechanic* mechanic = StatMechanic(need);
    // A need without a mechanic, as before Load or after Unload, gives 0.
    return mechanic ? mechanic->AveragePercent() : 0;
}

const AgentStatMechanic* AgentsController::StatMechanic(StatType type) const {
    for (const auto& mechanic : statMechanics) {
        if (mechanic->Stat() == type) return mechanic.get();
    }
    return nullptr;
}

std::vector<const AgentStatMechanic*> AgentsController::AllStatMechanics() const {
    std::vector<const AgentStatMechanic*> running;
    for (const auto& mechanic : statMechanics) {
        // The pointers belong to statMechanics and are valid until Unload clears it, so they
        // should not be kept.
        if (mechanic->IsRunning()) running.push_back(mechanic.get());
    }
    return running;
}

float AgentsController::TemperatureThreshold() const {
    // Read from the settings and not from the mechanics, so it is there as soon as SetEntity has
    // run. Without an entry for temperature it is 1.
    for (const StatSettings& stat : settings->statSettings) {
        if (stat.stat == StatType::Temperature) return stat.complaintThreshold;
    }
    return 1;
}

}  // namespace dawn

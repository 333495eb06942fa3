/*
 * Brings survivors and characters of a scene into play, moves them, points the camera at them and
 * changes how they feel or look. Most steps pick a person by index, either from the city's current
 * agents or from the list that SpawnCustomAgentsInContextStep stores under RefContext::Object of
 * the scenario's entity, so that step must have finished before others read the list. The same
 * slot may hold a single survivor instead, and its two readers come back empty-handed when the
 * type differs. Steps that wait tie their timers to running or check a token of it before they
 * report completion. Steps that leave something switched over register the way back with
 * WhenCutShort.
 */
#include "engine/system/Hash.h"
#include "engine/tasks/Task.h"
#include "framework/camera/BesideWindows.h"
#include "framework/camera/CameraController.h"
#include "framework/entities/Dimension.h"
#include "framework/movement/MovementBehaviour.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/scenarios/ScenarioTags.h"
#include "framework/scenarios/TutorialObjects.h"
#include "game/scenarios/GameScenarios.h"
#include "game/scenarios/HoldTheTown.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/Hydration.h"

// Survivors, and people who only come for a scene of the story: they appear, walk, look tired. Places are tutorial
// objects in the scene. Only content names these steps.
namespace dawn {

namespace {

using Survivors = std::vector<Handle<VirodaAgentController>>;
// Gives a copy of the handles, so a loop over it keeps its own list while agents come or go.
// Without a controller the list is empty, and the steps then find nobody.
Survivors CityAgents() {
    const auto agents = AgentsController::Current();
    return agents ? agents->Agents().Items() : Survivors();
}

// The element at that index; none beyond the end.
template <class List>
auto* At(const List& list, int index) {
    // The sign is tested first, so the cast to size_t is not reached with a negative index. With
    // three people, 2 gives the last one, while 3 and -1 give nullptr. The result points to the
    // person and not into the list, which is why callers may pass a temporary list.
    return index >= 0 && index < static_cast<int>(list.size()) ? list[static_cast<size_t>(index)].Get() : nullptr;
}

// Holds those whom a step has brought into the scene. The scenario keeps them as its `Object`.
struct StoryAgents : Object {
    // Later steps count their agentIndex in this order, which is the order of infos in the step
    // that spawned them.
    std::vector<Handle<CommonAgentController>> all;
};
// Copies the handles out of the slot. An empty slot, or one that holds a survivor, gives an empty
// list rather than an error.
std::vector<Handle<CommonAgentController>> ContextAgents(IStackStateMachine& machine) {
    // The context entity is dereferenced without a test: these steps need a machine that runs on
    // an entity.
    const Value kept = GetObjectRef(*machine.GetContext<Entity>(), RefContext::Object);
    return kept.Is<StoryAgents>() ? kept.Get<StoryAgents>()->all : std::vector<Handle<CommonAgentController>>();
}
// Reads the same slot as ContextAgents but accepts just a lone survivor. Once StoryAgents have
// replaced him there, this gives nullptr and the steps built on it do nothing.
VirodaAgentController* ContextSurvivor(IStackStateMachine& machine) {
    const Value kept = GetObjectRef(*machine.GetContext<Entity>(), RefContext::Object);
    return kept.Is<VirodaAgentController>() ? kept.Get<VirodaAgentController>() : nullptr;
}

// Throws instead of returning null, so callers can use the reference directly. While custom agents
// are being spawned, the throw is caught and turned into StateFailed.
SceneObject& Marker(const std::string& tag) {
    TutorialObject* found = TutorialManager::Get().Find(tag);
    if (!found) throw InvalidOperation("there is no place " + tag);
    return found->Owner();
}

// One of the people of the scene, and where he goes.
struct AgentInfo {
    TutorialObjectTag positionTag;
    // Counts from 0. Whether it means the city's list or that of the scene depends on the step:
    // MoveAgentsStep takes the scene's people, TeleportAgentsStep those of the city.
    int agentIndex = 0;
    void Describe(Fields& fields) {
        FIELD(positionTag, Required());
        FIELD(agentIndex, AtLeast(0));
    }
};

// Puts somebody exactly on a place, facing as the place does. A movement under way is interrupted
// before the warp, so that it doesn't carry him on from the new spot.
void PlaceAt(IAgent& agent, const SceneObject& place) {
    if (!agent.GameObject()) return;
    if (auto* movement = agent.Movement()) {
        movement->InterruptMovement();
        movement->WarpTo(place.Position());
    }
    // Needed even after the warp: somebody without movement gets his position here alone, and
    // WarpTo is given no rotation.
    agent.GameObject()->SetPosition(place.Position());
    agent.GameObject()->SetRotation(place.Rotation());
}
void CancelTask(IAgent& agent) {
    if (AgentTask* task = agent.Brain().CurrentTask()) task->Cancel();
}

// ---- who is there ----

struct SpawnAgentsStep : ScenarioStep {
    // Created strictly one after another, since each creation is awaited before the next begins.
    std::vector<AssetId> configs;

    void Describe(Fields& fields) override { FIELDS(configs); }
    void PerformState(IStackStateMachine& machine) override { (void)Spawn(machine); }
    Task<> Spawn(IStackStateMachine& machine) {
        // Taken before the first wait, so the coroutine can tell afterwards whether its step was
        // cancelled meanwhile. A cancel stops further creations and suppresses StateCompleted.
        const CancellationToken here(running);
        for (const AssetId& config : configs) {
            // Looked up anew in each round, because the controller may have changed or gone during
            // the wait. Without one, the configs are skipped and the step still completes.
            auto agents = AgentsController::Current();
            if (agents && !here.IsCancelled()) co_await agents->CreateAgent(config);
        }
        if (!here.IsCancelled()) machine.StateCompleted(*this);
    }
};

struct SpawnCustomAgentsInContextStep : ScenarioStep {
    struct Info {
        TutorialObjectTag positionTag;
        AssetId config;
        void Describe(Fields& fields) {
            FIELD(positionTag, Required());
            FIELD(config, Required());
        }
    };
    // The position in this list becomes the agentIndex that later steps use for the person.
    std::vector<Info> infos;

    void Describe(Fields& fields) override { FIELDS(infos); }
    void PerformState(IStackStateMachine& machine) override { (void)Spawn(machine); }
    // Makes the people one at a time in the GameTemp dimension and gathers them in a shared list.
    // The scenario sees that list only when all of them are initialized, so no later step meets a
    // half-filled one.
    Task<> Spawn(IStackStateMachine& machine) {
        const CancellationToken here(running);
        const auto agents = std::make_shared<StoryAgents>();
        // Registered before the first person exists, and it shares the list, so it covers whoever
        // has been added by the time it runs, even if the scenario's slot is still unfilled.
        WhenCutShort(machine, [agents] { Remove(*agents); });
        try {
            for (const Info& info : infos) {
                const SceneObject& place = Marker(info.positionTag);
                Entity* entity = DimensionsUtility::GetDimension(DimensionName::GameTemp).CreateEntity(info.config);
                auto* agent = entity ? entity->MainController<CommonAgentController>() : nullptr;
                // Covers two cases: no entity was created, or its main controller is not a
                // CommonAgentController.
                if (!agent) throw InvalidOperation("nobody can be made of " + TextForm<AssetId>::Write(info.config));
                // Added before Initialize is awaited. Otherwise a cut during that wait would miss
                // the person who is just being set up.
                agents->all.emplace_back(agent);
                agent->SetInitialPosition(InstantiationInfo::At(place, ICenter::Current()->CenterObject()));
                co_await agent->Initialize();
                // The step may have been cancelled during the wait. Whoever exists by then is
                // removed, and nothing is stored or reported.
                if (here.IsCancelled()) co_return Remove(*agents);
            }
        } catch (...) {
            // PerformState discards the task, so the exception is logged here and passed to the
            // machine as a failure. That is how a missing place or an unusable config shows
            // itself.
            LogCurrentException("scenario");
            if (!here.IsCancelled()) machine.StateFailed(*this);
            co_return;
        }
        // Must come before StateCompleted, as the next step may read the slot at once.
        ReplaceObjectRef(*machine.GetContext<Entity>(), agents, RefContext::Object);
        machine.StateCompleted(*this);
    }
    // Empties the list before destroying anybody, so a second call, from the cut-short handler or
    // the removing step, finds nothing left to do. Handles whose agent is already gone are
    // skipped.
    static void Remove(StoryAgents& agents) {
        for (const auto& agent : std::exchange(agents.all, {})) {
            if (agent) EntityDisableUtility::DisableAndDestroy(*agent);
        }
    }
};

// Destroys people only if the slot holds StoryAgents. A survivor kept there stays in the city and
// merely loses the reference, since the slot is cleared in both cases.
struct RemoveCustomAgentsFromContextStep : InstantStep {
    void Do(IStackStateMachine& machine) override {
        Entity& scenario = *machine.GetContext<Entity>();
        const Value kept = GetObjectRef(scenario, RefContext::Object);
        if (kept.Is<StoryAgents>()) SpawnCustomAgentsInContextStep::Remove(*kept.Get<StoryAgents>());
        RemoveObjectRef(scenario, RefContext::Object);
    }
};

// Lets somebody leave, and somebody else come.
struct ReplaceAgentStep : ScenarioStep {
    int agentIndex = 0;

    void Describe(Fields& fields) override { FIELD(agentIndex, AtLeast(0)); }
    void PerformState(IStackStateMachine& machine) override { (void)Replace(machine); }
    // The one at the index flees first, then the controller creates somebody without being given a
    // config. If the index is beyond the list, nobody leaves and nobody comes, but the step
    // completes all the same.
    Task<> Replace(IStackStateMachine& machine) {
        const CancellationToken here(running);
        if (auto* agent = At(CityAgents(), agentIndex)) {
            // The controller needs no test here: the agent has just come from its list, and
            // without it that list would be empty.
            AgentsController::Current()->FleeAgent(*agent);
            co_await AgentsController::Current()->CreateAgent();
        }
        if (!here.IsCancelled()) machine.StateCompleted(*this);
    }
};

// ---- where they are ----

// Sends people to their places, and goes on when nobody is on his way any more.
struct MoveAgentsStep : ScenarioStep {
    static constexpr double Longest = 60;  // the time that somebody has who finds no way

    std::vector<AgentInfo> infos;
    // The pause after each person sent. With 0 all of them set off in the same go.
    float delayInSeconds = 0;
    bool walk = false;

    void Describe(Fields& fields) override {
        FIELDS(infos);
        FIELD(delayInSeconds, AtLeast(0));
        FIELDS(walk);
    }
    // The list is passed by value, so the coroutine keeps its own handles through its waits.
    void PerformState(IStackStateMachine& machine) override { (void)Send(machine, ContextAgents(machine)); }
    // Goes on sending after the step is over: who is quick arrives before the last ones have left.
    Task<> Send(IStackStateMachine& machine, std::vector<Handle<CommonAgentController>> agents) {
        const CancellationToken here(running);
        // The number of people on their way. It is shared because the callbacks may run after the
        // coroutine has ended. With a pause of 3 seconds and a first walk of 1, it goes from 1 to
        // 0 and completes the step before the second person is sent.
        const auto moving = std::make_shared<int>(0);
        // Kept apart from the count, which can be back at 0 when the loop ends. Then a callback
        // has already reported completion, and the last line must not do it again.
        bool isAnybodySent = false;
        // Ends the wait but not the walk: whoever is still on his way goes on and is put on his
        // place when he arrives.
        Frame::Get().After(running, Longest, [this, &machine] { machine.StateCompleted(*this); });
        for (const AgentInfo& info : infos) {
            auto* agent = At(agents, info.agentIndex);
            if (!agent || !agent->Movement()) continue;
            const Handle<SceneObject> place = &Marker(info.positionTag);
            // Counted before MoveTo, so that a callback that comes immediately takes the number to
            // 0 and not to -1.
            ++*moving;
            isAnybodySent = true;
            // The old movement and the current task end before the new walk begins, so that ending
            // them can't stop it.
            agent->Movement()->InterruptMovement();
            CancelTask(*agent);
            agent->Movement()->MoveTo(
                place->Position(), walk ? agent->WalkSpeed() : agent->RunSpeed(),
                [this, &machine, here, moving, place, agent = Handle<CommonAgentController>(agent)] {
                    // Sets the exact spot and the facing on arrival. Both handles are tested
                    // because the person or the place may have vanished during the walk; the count
                    // goes down regardless, or the others would wait for him.
                    if (agent && place) PlaceAt(*agent, *place);
                    if (--*moving == 0 && !here.IsCancelled()) machine.StateCompleted(*this);
                });
            if (delayInSeconds > 0) co_await Seconds(delayInSeconds);
        }
        // With nobody sent, no callback will come, and the step would stand still until the timer
        // of 60 seconds.
        if (!isAnybodySent) machine.StateCompleted(*this);
    }
};

struct TeleportAgentsStep : InstantStep {
    std::vector<AgentInfo> infos;

    void Describe(Fields& fields) override { FIELDS(infos); }
    void Do(IStackStateMachine&) override {
        // Fetched once, so that all indices of this step refer to the same list.
        const Survivors agents = CityAgents();
        for (const AgentInfo& info : infos) {
            VirodaAgentController* agent = At(agents, info.agentIndex);
            if (!agent) continue;
            // The place is looked up only for somebody who exists, so a wrong tag beside an unused
            // index doesn't throw.
            PlaceAt(*agent, Marker(info.positionTag));
            agent->SetCurrentModule(nullptr);
            CancelTask(*agent);
        }
    }
};

struct TeleportContextAgentStep : InstantStep {
    TutorialObjectTag positionTag;
    // When false, he keeps his task at the new place; his current module is cleared either way.
    bool cancelCurrentTask = true;

    void Describe(Fields& fields) override {
        FIELD(positionTag, Required());
        FIELDS(cancelCurrentTask);
    }
    void Do(IStackStateMachine& machine) override {
        // Works on the lone survivor in the scenario's slot, so it does nothing while StoryAgents
        // are kept there.
        VirodaAgentController* agent = ContextSurvivor(machine);
        if (!agent) return;
        PlaceAt(*agent, Marker(positionTag));
        agent->SetCurrentModule(nullptr);
        if (cancelCurrentTask) CancelTask(*agent);
    }
};

// ---- the camera looks at them ----

void Follow(IAgent& agent, float maxDistanceDelta, float targetZoom, float transitionDuration) {
    // Starts a zoom and a focus that is asked for again every frame. The focus has no end of its
    // own, so each caller has to see to it that StopFollowing runs.
    auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera || !agent.GameObject()) return;
    camera->Zoom().SetZoomDurationBased(ZoomBesideSheet(targetZoom), transitionDuration);
    camera->Movement().FocusEveryFrame(
        [object = Handle(agent.GameObject()), last = agent.GameObject()->Position()]() mutable {
            if (object) last = object->Position();
            return last;
        },
        maxDistanceDelta);
}
// Does nothing without a camera, so it can be registered even where Follow found nothing to do.
void StopFollowing() {
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->Movement().StopFocusEveryFrame();
}

struct FocusOnAgentStep : ScenarioStep {
    int agentIndex = 0;
    // The duration counts from the start of the zoom. With these defaults, 0.5 of the 2 seconds go
    // into the transition and 1.5 remain at the target zoom.
    float duration = 2, transitionDuration = 0.5f, targetZoom = 30, maxDistanceDelta = -1;

    void Describe(Fields& fields) override {
        FIELD(agentIndex, AtLeast(0));
        FIELDS(duration, transitionDuration, targetZoom, maxDistanceDelta);
    }
    void PerformState(IStackStateMachine& machine) override {
        VirodaAgentController* agent = At(CityAgents(), agentIndex);
        if (!agent) return machine.StateCompleted(*this);
        WhenCutShort(machine, StopFollowing);
        Follow(*agent, maxDistanceDelta, targetZoom, transitionDuration);
        Frame::Get().After(running, duration, [this, &machine] {
            StopFollowing();
            machine.StateCompleted(*this);
        });
    }
};

// Lets the camera follow somebody until another step stops it.
struct StartFocusingAgentStep : InstantStep {
    int agentIndex = 0;
    float transitionDuration = 0.5f, targetZoom = 30;
    // Decides in which list agentIndex counts: the people of the scene, or the city's survivors.
    bool fromContext = false;

    void Describe(Fields& fields) override {
        FIELD(agentIndex, AtLeast(0));
        FIELDS(transitionDuration, targetZoom, fromContext);
    }
    void Do(IStackStateMachine& machine) override {
        // The two lists hold different controller types, so the result is kept as their common
        // IAgent.
        IAgent* agent = nullptr;
        if (fromContext) agent = At(ContextAgents(machine), agentIndex);
        else agent = At(CityAgents(), agentIndex);
        if (!agent) return;
        // The step itself is over at once while the camera goes on following, so this is the stop
        // for a scenario that ends before another step has done it.
        WhenCutShort(machine, StopFollowing);
        Follow(*agent, -1, targetZoom, transitionDuration);
    }
};

// ---- how they are ----

struct DehydrateAgentsStep : InstantStep {
    void Do(IStackStateMachine&) override {
        // Reaches those who are in the city at this moment; whoever arrives later is not affected.
        for (const auto& agent : CityAgents()) agent->Hydration().SetDehydrated();
    }
};

struct ReapplyHeatstrokeStep : InstantStep {
    void Do(IStackStateMachine& machine) override {
        VirodaAgentController* agent = ContextSurvivor(machine);
        auto hospital = HospitalModuleController::Current();
        if (!agent || !hospital) return;
        // The cure comes first, so that the new attempt doesn't meet a heatstroke still in force.
        // If the survivor or the hospital is missing, the step leaves before this and he isn't
        // cured either.
        agent->Heatstroke().ForceCure();
        hospital->TryHeatstroke(*agent, 1);
    }
};

struct SetAgentStatStep : InstantStep {
    int agentIndex = 0;
    StatType stat = StatType::Temperature;
    // Written to the stat as it stands; this step checks no range.
    float value = 0;
    bool shouldComplain = false;

    void Describe(Fields& fields) override {
        FIELD(agentIndex, AtLeast(0));
        FIELDS(stat, value, shouldComplain);
    }
    void Do(IStackStateMachine&) override {
        VirodaAgentController* agent = At(CityAgents(), agentIndex);
        if (!agent) return;
        agent->Stat(stat).Set(value);
        // Set in both directions: with false, a complaint that was on before is switched off.
        agent->Stat(stat).SetComplaining(shouldComplain);
    }
};

struct SetAgentsTiredStep : InstantStep {
    struct Info {
        float value = 0;  // below 0 they are fresh again
        int agentIndex = 0;
        void Describe(Fields& fields) {
            FIELDS(value);
            FIELD(agentIndex, AtLeast(0));
        }
    };
    std::vector<Info> infos;

    void Describe(Fields& fields) override { FIELDS(infos); }
    void Do(IStackStateMachine&) override {
        const Survivors agents = CityAgents();
        for (const Info& info : infos) {
            if (auto* agent = At(agents, info.agentIndex)) agent->ToggleTired(info.value);
        }
    }
};

struct AgentAnimation {
    std::string state;  // a state of his animator
    int agentIndex = 0;
    void Describe(Fields& fields) {
        FIELD(state, Required());
        FIELD(agentIndex, AtLeast(0));
    }
};

struct SetAgentsAnimationStep : ScenarioStep {
    std::vector<AgentAnimation> infos;
    bool fromContext = false;

    void Describe(Fields& fields) override { FIELDS(infos, fromContext); }
    // Builds one animation state per person and puts them in place of this step, which therefore
    // doesn't report completion itself.
    void PerformState(IStackStateMachine& machine) override {
        StackStates states;
        // Generic because the two lists have different element types. People who are missing or
        // have no animator are left out, and the others still get their state.
        const auto add = [&](const auto& agents) {
            for (const AgentAnimation& info : infos) {
                auto* agent = At(agents, info.agentIndex);
                if (agent && agent->Animator())
                    states.push_back(SetAnimationsState(agent->Animator(), NameHash(info.state), false, -1));
            }
        };
        if (fromContext) add(ContextAgents(machine));
        else add(CityAgents());
        machine.ReplaceStates(std::move(states));
    }
};

// Lets two who came for the scene greet each other, or dance.
struct StartSyncedAnimationsStep : ScenarioStep {
    // Both indices count in the scene's own list, so the people must have been spawned into the
    // context before.
    AgentAnimation first, second;

    void Describe(Fields& fields) override { FIELDS(first, second); }
    void PerformState(IStackStateMachine& machine) override {
        const auto agents = ContextAgents(machine);
        // Gives an empty handle for somebody missing; the synced state is built even then.
        const auto animator = [&](const AgentAnimation& info) -> Handle<Animator> {
            auto* agent = At(agents, info.agentIndex);
            return agent ? agent->Animator() : nullptr;
        };
        machine.ReplaceStates({StartSyncedAnimations(animator(first), NameHash(first.state), false, animator(second),
                                                     NameHash(second.state), false)});
    }
};

struct ToggleAgentsBrainStep : InstantStep {
    bool isActive = false;

    void Describe(Fields& fields) override { FIELDS(isActive); }
    // Static, so that the cut-short handler can call it without holding on to the step.
    static void Toggle(bool isActive) {
        // Gets the opposite of isActive: true when the brains are stopped, false when they start.
        // The callback handed over goes through Toggle(true), which calls HoldTheTown again with
        // false, and then makes everybody fresh.
        HoldTheTown<ToggleAgentsBrainStep>(!isActive, [] {
            Toggle(true);
            for (const auto& agent : CityAgents()) agent->ToggleTired(-1);  // they have gone: nobody is told of them
        });
        for (const auto& agent : CityAgents()) {
            // The game object is tested before the movement is asked for. Somebody without either
            // still has his brain switched.
            if (auto* movement = agent->GameObject() ? agent->Movement() : nullptr)
                movement->SetUpdatingAgent(isActive);
            if (isActive) agent->Brain().StartBrain();
            else agent->Brain().StopBrain();
        }
    }
    void Do(IStackStateMachine& machine) override {
        // Stopping is what needs undoing, so only that registers a way back; a step that starts
        // the brains leaves them running.
        if (!isActive) WhenCutShort(machine, [] { Toggle(true); });
        Toggle(isActive);
    }
};

// ---- the heat on their faces ----

struct ToggleSweatyFacesStep : InstantStep {
    bool active = false;

    void Describe(Fields& fields) override { FIELDS(active); }
    static void Toggle(bool isActive) {
        if (auto* heat = TemperatureStatMechanic::Current()) heat->ToggleFaces(isActive);
    }
    void Do(IStackStateMachine& machine) override {
        // The same pattern as for the brains: hiding the faces registers their return, showing
        // them needs none.
        if (!active) WhenCutShort(machine, [] { Toggle(true); });
        Toggle(active);
    }
};

// Shows the sweat on one face after the other, each after its delay. The scenario goes on meanwhile.
struct ShowSweatyFacesStep : InstantStep {
    // The entry at i belongs to the city's agent i, and each delay counts from the start of the
    // step. With 1, 1 and 3, the first two faces show together and the third follows 2 seconds
    // later.
    std::vector<float> delays;

    void Describe(Fields& fields) override { FIELDS(delays); }
    void Do(IStackStateMachine&) override {
        auto agents = AgentsController::Current();
        if (!agents) return;
        for (size_t i = 0; i < delays.size(); ++i) {
            // Bound to the controller's entity and not to running: the step ends at once, while
            // the timers have to outlive it.
            Frame::Get().After(UntilDisabled(agents->GetEntity()), delays[i], [i] {
                // The list is read when the timer fires, so the index means whoever stands there
                // then. If nobody does, that face is skipped.
                auto* agent = At(CityAgents(), static_cast<int>(i));
                if (agent && agent->GameObject())
                    Message::Publish(SweatyFaceMessage(agent->GameObject(), agent->GameObject()));
            });
        }
    }
};

}  // namespace

// The steps live in an unnamed namespace, so this function is their only way out. A new step has
// to be added here before content can name it.
void RegisterAgentSteps(Types& types) {
    types.Add<SpawnAgentsStep>();
    types.Add<SpawnCustomAgentsInContextStep>();
    types.Add<RemoveCustomAgentsFromContextStep>();
    types.Add<ReplaceAgentStep>();
    types.Add<MoveAgentsStep>();
    types.Add<TeleportAgentsStep>();
    types.Add<TeleportContextAgentStep>();
    types.Add<FocusOnAgentStep>();
    types.Add<StartFocusingAgentStep>();
    types.Add<DehydrateAgentsStep>();
    types.Add<ReapplyHeatstrokeStep>();
    types.Add<SetAgentStatStep>();
    types.Add<SetAgentsTiredStep>();
    types.Add<SetAgentsAnimationStep>();
    types.Add<StartSyncedAnimationsStep>();
    types.Add<ToggleAgentsBrainStep>();
    types.Add<ToggleSweatyFacesStep>();
    types.Add<ShowSweatyFacesStep>();
}

}  // namespace dawn

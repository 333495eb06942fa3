#pragma once

#include "engine/content/Asset.h"
#include "framework/movement/Equipment.h"
#include "framework/movement/MoveStates.h"

// Things that figures use: beds, tables, workstations. Content gives them an InteractionRoot with the points where a
// figure can stand, sit or lie:
//
//     { class: "InteractionRoot", infos: [
//         { approach: "Side", warpOnApproach: true, warp: "Mattress", agentState: "Sleep" } ] }
//
// Interact() gives the state in which a figure walks to a point, is placed, plays its animation for a while and gets up
// again. Handlers hear when it starts, and whether it completes or is interrupted.
namespace dawn {

class InteractionRoot;
class ParticleSystem;
struct InteractionInfo;

class IInteractionHandler {
public:
    virtual ~IInteractionHandler() = default;
    virtual void OnStarted(IAgent& agent, InteractionInfo& info) = 0;
    virtual void OnCompleted(IAgent& agent, InteractionInfo& info) = 0;
    virtual void OnInterrupted(IAgent& agent, InteractionInfo& info) = 0;
};

// One point. Where an override is active, its geometry and animation are the override's.
struct InteractionInfo {
    // The root's own object, unless it names another.
    Handle<SceneObject> ApproachPoint() const;
    // None where the figure stays where it has walked to.
    Handle<SceneObject> WarpPoint() const;
    // None where the figure gets up where it is.
    Handle<SceneObject> FinishPoint() const { return Shown().finishPoint; }
    int32_t AgentState() const;
    bool RandomizeAnimationTime() const { return Shown().randomizeAnimationTime; }

    int Index() const { return index; }
    bool IsOccupied = false;

    void Describe(Fields& fields);

private:
    friend class InteractionRoot;
    friend class InteractionState;
    const InteractionInfo& Shown() const { return nestedInfo ? nestedInfo->Shown() : *this; }

    Handle<SceneObject> approach, warp, finishPoint;
    bool warpOnApproach = false, randomizeAnimationTime = false;
    std::string agentState = "Idle";

    int index = 0;
    const InteractionInfo* nestedInfo = nullptr;
    Handle<InteractionRoot> root;
    std::vector<Handle<IInteractionHandler>> handlers;
};

class IInteractable {
public:
    virtual ~IInteractable() = default;
    // Whether a figure can use the point of that index, or any point for one below 0.
    virtual bool IsInteractionAvailable(IAgent& agent, int index = -1) = 0;
    // Uses any free point, by chance, or that of the index, free or not. For 0 seconds it lasts until it is cancelled.
    // Raises an error when there is no free one: ask first.
    virtual StackState Interact(IAgent& agent, float seconds, int index = -1) = 0;
    virtual void ForceFree(int index = -1) = 0;
};

// Which figures and points a handler is for.
class InteractionFilter : public Asset {
public:
    virtual bool Filter(IAgent& agent, const InteractionInfo& info) const = 0;
};

// The base of behaviours that react to what happens at the root, or the override, on the same object.
class InteractionHandler : public Behaviour, public IInteractionHandler {
public:
    // It is for all figures and points, unless it names a point or a filter.
    std::optional<int> specificIndex;
    Handle<InteractionFilter> filter;

    void OnStarted(IAgent& agent, InteractionInfo& info) final;
    void OnCompleted(IAgent& agent, InteractionInfo& info) final;
    void OnInterrupted(IAgent& agent, InteractionInfo& info) final;
    void Describe(Fields& fields) override;

protected:
    virtual void InnerOnStarted(IAgent& agent, InteractionInfo& info) = 0;
    virtual void InnerOnCompleted(IAgent& agent, InteractionInfo& info) = 0;
    virtual void InnerOnInterrupted(IAgent& agent, InteractionInfo& info) { InnerOnCompleted(agent, info); }

private:
    bool Applies(IAgent& agent, const InteractionInfo& info) const;
};

class InteractionRoot : public Behaviour, public IInteractable, public IInteractionHandler, public INavigationSource {
public:
    std::vector<InteractionInfo>& Infos() { return infos; }

    bool IsInteractionAvailable(IAgent& agent, int index = -1) override;
    StackState Interact(IAgent& agent, float seconds, int index = -1) override;
    void ForceFree(int index = -1) override;
    // Gives a random free point, or that of the index. None where there is none.
    InteractionInfo* FindPoint(int index = -1);

    // Adds a handler for one point, or for all with an index below 0. Nobody is told twice.
    void AddHandler(IInteractionHandler& handler, int index = -1);

    void OnStarted(IAgent& agent, InteractionInfo& info) override;
    void OnCompleted(IAgent& agent, InteractionInfo& info) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& info) override;

    std::string NavigationName() const override { return Owner().Name(); }
    std::vector<Destination> Destinations() const override;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    friend class InteractionOverride;
    template <class Call>
    void EachHandler(Call call);
    void SetOverride(class InteractionOverride* value);

    std::vector<InteractionInfo> infos = std::vector<InteractionInfo>(1);
    Handle<class InteractionOverride> interactionOverride;
};

// Below a root: another skin of the same thing. While it is enabled, its points show where and how figures use it, and
// its handlers are told too. Who occupies what stays with the root.
class InteractionOverride : public Behaviour {
public:
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class InteractionRoot;
    std::vector<InteractionInfo> infos;  // none, or as many as the root has
    Handle<InteractionRoot> root;
};

// How a figure uses a point.
struct InteractionOptions {
    float seconds = 0;  // 0: until it is cancelled
    bool move = true;   // walks there first
    MoveMode moveMode = MoveMode::Walk;
    bool occupy = true;
    bool tellHandlers = true;
    bool wait = true;
    std::optional<int32_t> animation;  // in place of the point's; 0: none
};

// One use of a point by a figure. It can be cancelled, but not completed early.
class InteractionState : public InterruptibleState {
public:
    InteractionState(InteractionInfo& info, IAgent& agent, InteractionOptions options = {});

private:
    void PerformState(IStackStateMachine& machine) override;
    void InterruptAndComplete(IStackStateMachine& machine) override;
    void Cancel(IStackStateMachine& machine) override;
    void CompleteOnStart(IStackStateMachine& machine) override;

    InteractionInfo* Info() const;
    void Tell(void (IInteractionHandler::*what)(IAgent&, InteractionInfo&));
    void End(bool completed);

    Handle<InteractionRoot> root;
    int index;
    Handle<IAgent> agent;
    InteractionOptions options;
    std::weak_ptr<SequenceSSM> steps, outer;  // the steps hold the state
    bool isOver = false;
};

// ---- handlers for content ----

class AnimationInteractionHandler : public InteractionHandler {
public:
    Handle<Animator> animator;  // the first one below, unless another is set
    std::string activeState = "Action", inactiveState = "Idle";
    void Describe(Fields& fields) override;

protected:
    void InnerOnStarted(IAgent&, InteractionInfo&) override { Play(activeState); }
    void InnerOnCompleted(IAgent&, InteractionInfo&) override { Play(inactiveState); }

private:
    void Play(const std::string& state);
};

class ParticlesInteractionHandler : public InteractionHandler {
public:
    std::vector<Handle<ParticleSystem>> particles;
    void Describe(Fields& fields) override;

protected:
    void InnerOnStarted(IAgent&, InteractionInfo&) override;
    void InnerOnCompleted(IAgent&, InteractionInfo&) override;
};

class ToggleGameObjectInteractionHandler : public InteractionHandler {
public:
    std::vector<Handle<SceneObject>> gameObjects;
    void Describe(Fields& fields) override;

protected:
    void InnerOnStarted(IAgent&, InteractionInfo&) override { Toggle(true); }
    void InnerOnCompleted(IAgent&, InteractionInfo&) override { Toggle(false); }

private:
    void Toggle(bool value);
};

class EquipItemsInteractionHandler : public InteractionHandler {
public:
    std::vector<ComponentSource<Item>> items;
    void Describe(Fields& fields) override;

protected:
    void InnerOnStarted(IAgent& agent, InteractionInfo& info) override;
    void InnerOnCompleted(IAgent& agent, InteractionInfo& info) override;
};

}  // namespace dawn

/*
 * Moves figures over the navigation mesh and notices when they have arrived. MoveTo stores the
 * callback and StartPath finds a path, which MovementSystem keeps in a list sorted by expected
 * arrival. Its update checks the end of that list each frame and calls CompleteMovement, which
 * tells listeners first and the callback second. The behaviour and the system share one
 * MovementInfo per path: the behaviour sets its status, and the system drops entries that are no
 * longer active. Pushes move the figure directly, and while there are any, MoveTo does nothing.
 */
#include "framework/movement/MovementBehaviour.h"

#include <algorithm>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/motion/Animator.h"
#include "engine/text/Format.h"
#include "framework/movement/Equipment.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

// ---- what an agent's figure has ----

namespace {
template <class T>
T* OnFigure(const IAgent& agent) {
    SceneObject* figure = agent.GameObject();
    return figure ? figure->Get<T>() : nullptr;
}
}  // namespace

MovementBehaviour* IAgent::Movement() const { return OnFigure<MovementBehaviour>(*this); }
EquipmentController* IAgent::Equipment() const { return OnFigure<EquipmentController>(*this); }
Animator* IAgent::Animator() const {
    // The movement comes first because it can have an animator set by hand and also searches below
    // the figure; the plain lookup asks only the figure itself.
    MovementBehaviour* movement = Movement();
    return movement ? movement->Animator() : OnFigure<dawn::Animator>(*this);
}
NavMeshAgent* IAgent::NavMeshAgent() const {
    MovementBehaviour* movement = Movement();
    return movement ? &movement->Agent() : OnFigure<dawn::NavMeshAgent>(*this);
}

// ---- walking ----

void MovementBehaviour::Describe(Fields& fields) { FIELDS(animator, effectsRoot); }

// Creates the NavMeshAgent on first use. Forget, InterruptMovement and EndPush test the field
// instead, so that stopping a figure does not give it an agent.
NavMeshAgent& MovementBehaviour::Agent() {
    if (!agent) agent = &Owner().GetOrAdd<NavMeshAgent>();
    return *agent;
}

Animator* MovementBehaviour::Animator() {
    if (!animator) animator = Owner().GetHereOrBelow<dawn::Animator>(true);
    return animator.Get();
}

void MovementBehaviour::SetUpdatingAgent(bool value) {
    Agent().SetUpdatesPosition(value);
    Agent().updatesRotation = value;
}

void MovementBehaviour::MoveTo(Vector3 position, float speed, Callback<void()> callback,
                               std::optional<float> distance) {
    if (IsBlocked()) return;
    arriveDistance = distance;
    // The time scale is read once here, so a later change of it does not reach a walk already
    // under way.
    Agent().speed = speed * TimeScale::Scale();
    SetUpdatingAgent(true);
    performingMovement = true;
    movementComplete = std::move(callback);
    StartPath(position);
}

void MovementBehaviour::StartPath(Vector3 position) {
    // The replaced walk's entry stays in the system's list until Update comes to it, and this
    // status keeps it from counting as an arrival.
    if (movementInfo) movementInfo->status = MovementInfo::Status::Canceled;
    movementInfo = nullptr;
    if (!Agent().IsOnNavMesh()) {
        const Vector3 at = Owner().Position();
        LogError(Format("Этот персонаж не попал в navMesh {0} ({1}, {2}, {3}) помогите ему", Owner().Name(), at.x, at.y,
                        at.z));
        return;
    }
    // Completes inside the call, before any entry is made for the system.
    if (Distance(Agent().NextPosition(), position) < StoppingDistance()) return CompleteMovement();
    NavPath path = NavMesh::Get().FindPath(Agent().NextPosition(), position, Agent().areas);
    // performingMovement stays true and the callback stays stored. MoveState recognises this case
    // by the missing path and warps.
    if (!path) return;
    movementInfo = MovementSystem::Get().AddAgentsPath(*this, path, arriveDistance.value_or(0));
    Agent().SetPath(std::move(path));
    Agent().SetStopped(false);
    onMovementStarted.Emit(&Agent());
}

void MovementBehaviour::Forget(MovementInfo::Status how) {
    if (movementInfo) movementInfo->status = how;
    movementInfo = nullptr;
    performingMovement = false;
    if (agent) agent->SetStopped(true);
}

void MovementBehaviour::CompleteMovement() {
    Forget(MovementInfo::Status::Completed);
    // Taken out before anyone is told, because a listener or the callback may start the next walk,
    // which stores a callback of its own.
    const Callback<void()> callback = std::exchange(movementComplete, {});
    onMovementFinished.Emit(&Agent());
    if (callback) callback();
}

void MovementBehaviour::InterruptMovement() {
    Forget(MovementInfo::Status::Canceled);
    // Cleared before the listeners are told, so a walk that one of them starts keeps its callback.
    movementComplete = {};
    if (agent) onMovementFinished.Emit(agent.Get());
}

void MovementBehaviour::WarpTo(Vector3 position, const Callback<void()>& callback) {
    // Replaces the callback of a walk under way, which is then never called. CompleteMovement
    // marks that walk's entry as completed.
    movementComplete = callback;
    performingMovement = true;
    if (!Agent().Warp(position)) Owner().SetPosition(position);
    CompleteMovement();
}

void MovementBehaviour::OnDisable() {
    InterruptMovement();
    // Goes over a copy because EndPush erases from the list.
    for (const auto& push : std::vector(pushes)) EndPush(push.get());
}

// ---- being pushed ----

Subscription MovementBehaviour::PushTo(Vector3 delta, float duration) {
    auto push = std::make_shared<Push>(Push{.delta = delta, .duration = duration});
    // Only the first push stops the walk, switches the agent off and subscribes; further ones join
    // the same update.
    if (pushes.empty()) {
        InterruptMovement();
        Agent().SetEnabled(false);
        pushing.Renew();
        Frame::Get().On(FrameStep::Update).Subscribe(pushing, [this] { AdvancePushes(); });
    }
    pushes.push_back(push);
    return Subscription([self = Handle(this), push] {
        if (self) self->EndPush(push.get());
    });
}

void MovementBehaviour::AdvancePushes() {
    for (const auto& push : std::vector(pushes)) {
        push->elapsed = std::min(push->elapsed + Frame::Get().Step(), push->duration);
        const bool isDone = push->elapsed >= push->duration;
        // The last step takes delta itself, so the sum is free of rounding. A duration of 0 is
        // done at once and is never divided by.
        const Vector3 moved = isDone ? push->delta : push->delta * (push->elapsed / push->duration);
        // Adds only what is new since the last frame, so several pushes add up. A push by 2 over
        // 0.5 seconds has moved 0.4 after 0.1 seconds and 0.8 after 0.2.
        Owner().SetPosition(Owner().Position() + moved - push->moved);
        push->moved = moved;
        if (isDone) EndPush(push.get());
    }
}

void MovementBehaviour::EndPush(const Push* push) {
    std::erase_if(pushes, [push](const auto& each) { return each.get() == push; });
    // A push can be ended twice, by running out and by its subscription. The second time nothing
    // is left to do, and the agent is not switched on again.
    if (!pushes.empty() || pushing.IsIdle()) return;
    pushing.Renew();
    if (agent) agent->SetEnabled(true);
}

// ---- arriving ----

MovementSystem::MovementSystem() {
    infos.reserve(120);
    Frame::Get().On(FrameStep::Update).Subscribe(life, [this] { Update(); });
}

std::shared_ptr<MovementInfo> MovementSystem::AddAgentsPath(MovementBehaviour& behaviour, const NavPath& path,
                                                            float arriveDistance) {
    auto info = std::make_shared<MovementInfo>();
    info->behaviour = &behaviour;
    const float way = path.Length() - std::max(arriveDistance, 0.0f), speed = behaviour.Agent().speed;
    // A path of 12 with an arrive distance of 2 and a speed of 4 is expected in 2.5 seconds.
    // Without speed the time is infinite, which sorts the entry to the front, where it is looked
    // at last.
    info->arriveTime = Frame::Get().GameTime() + (speed > 0 ? way / speed : INFINITY);
    // The list must stay in descending order of time, since Update reads it from the back.
    infos.insert(std::ranges::lower_bound(infos, info->arriveTime, std::greater(), &MovementInfo::arriveTime), info);
    return info;
}

void MovementSystem::Update() {
    std::vector<std::shared_ptr<MovementInfo>> arrived;
    // With 10 entries this visits 9, 8 and 7. Going backwards, an erased entry does not shift
    // those still to be visited.
    for (size_t i = infos.size(), last = i > 3 ? i - 3 : 0; i-- > last;) {
        const MovementInfo& info = *infos[i];
        MovementBehaviour* behaviour = info.behaviour.Get();
        const bool isOver = info.status != MovementInfo::Status::Active || !behaviour || !behaviour->Agent().HasPath();
        if (!isOver) {
            // One that stands on its target is there, however near it was to come.
            if (behaviour->Agent().RemainingDistance() > std::max(0.0f, behaviour->StoppingDistance())) continue;
            // Completed only after the loop, because a callback may call MoveTo, which inserts
            // into infos and would upset the indices.
            arrived.push_back(infos[i]);
        }
        infos.erase(infos.begin() + static_cast<ptrdiff_t>(i));
    }
    for (const auto& info : arrived) {
        // Whoever was told before may have sent it elsewhere.
        if (info->status != MovementInfo::Status::Active || !info->behaviour) continue;
        Guarded("arrival", [&] { info->behaviour->CompleteMovement(); });
    }
}

}  // namespace dawn

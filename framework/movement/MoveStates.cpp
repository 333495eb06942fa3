/*
 * Sends figures to places as steps of a sequence and tells the state machine when a step is over.
 * PerformState goes through Walk, which picks speed and animation and hands the way to
 * MovementBehaviour; its callback, a timer or an interruption then reports to the machine. That
 * callback can come inside the call that starts the walk, so a state may be over before its
 * PerformState has returned. The free functions build steps that run later and therefore hold
 * handles, and the last one compares the scenes' destinations with the mesh.
 */
#include "framework/movement/MoveStates.h"

#include <algorithm>

#include "engine/motion/Animator.h"
#include "engine/scene/World.h"
#include "framework/movement/AnimHashes.h"
#include "framework/movement/MovementBehaviour.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

namespace {

constexpr float InterruptionFade = 0.2f;
// So fast that nobody would see them walk.
constexpr float WarpingTimeScale = 5;

void Idle(Animator* animator, float fadeTime) {
    AnimationCommandBuffer::Get().PlayState(animator, AnimHashes::IdleState, false, fadeTime);
}

// Throws without an agent or its movement. InterruptAndComplete and Cancel look the movement up
// themselves, so they still report to the machine when the figure is gone.
MovementBehaviour& MovementOf(const Handle<IAgent>& agent) {
    MovementBehaviour* movement = agent ? agent->Movement() : nullptr;
    if (!movement) throw InvalidOperation("there is nobody to walk");
    return *movement;
}

}  // namespace

void MoveState::Walk(const Callback<void()>& onReached) {
    MovementBehaviour& movement = MovementOf(agent);
    float speed = options.customSpeed;
    int32_t animation = options.animation;
    switch (options.mode) {
        case MoveMode::Walk:
            speed = agent->WalkSpeed();
            animation = AnimHashes::WalkState;
            break;
        case MoveMode::Run:
            speed = agent->RunSpeed();
            animation = AnimHashes::RunState;
            break;
        case MoveMode::Custom:
            // With a walking speed of 2, a custom speed of 2 still walks and 3.5 runs.
            if (animation == 0) animation = speed > agent->WalkSpeed() ? AnimHashes::RunState : AnimHashes::WalkState;
            break;
        default: throw ArgumentOutOfRange("mode");
    }
    // This must come before MoveTo: for a figure that is already there, MoveTo calls onReached at
    // once, and the idle animation has to be the later one.
    AnimationCommandBuffer::Get().PlayState(movement.Animator(), animation, true, options.fadeTime);
    movement.MoveTo(destination, speed, onReached, options.arriveDistance);
}

void MoveState::Stand(float fadeTime) {
    if (agent) Idle(agent->Animator(), fadeTime);
}

void MoveState::PerformState(IStackStateMachine& machine) {
    if (TimeScale::Scale() > WarpingTimeScale) {
        // This warp takes no callback, so the state stands and completes by itself, without
        // waiting for completeAfterTime.
        MovementOf(agent).Agent().Warp(destination);
        Stand(options.fadeTime);
        return machine.StateCompleted(*this);
    }
    const bool hasTime = options.completeAfterTime > 0;
    if (hasTime) {
        Frame::Get().After(running, options.completeAfterTime, [this, &machine] { InterruptAndComplete(machine); });
    }
    // A copy of its own, because the callback may be called after this run has ended. It is
    // checked before any member is touched.
    const CancellationToken whileRunning(running);
    const auto arrive = [this, &machine, hasTime, whileRunning] {
        if (whileRunning.IsCancelled()) return;
        Stand(options.fadeTime);
        // With a time limit an early arrival only stands still; the timer above completes the
        // state.
        if (!hasTime) machine.StateCompleted(*this);
    };
    Walk(arrive);
    // Walk may have completed the state already, so the local token is asked before the members
    // are used again.
    if (whileRunning.IsCancelled() || hasTime) return;
    MovementBehaviour& movement = MovementOf(agent);
    // Still performing but without a path means that MoveTo found no way. WarpTo then calls the
    // same arrive, which completes the state.
    if (movement.PerformingMovement() && !movement.Agent().HasPath()) movement.WarpTo(destination, arrive);
}

void MoveState::InterruptAndComplete(IStackStateMachine& machine) {
    // Interrupting drops the walk's callback, so arrive cannot report a second end.
    if (MovementBehaviour* movement = agent ? agent->Movement() : nullptr) movement->InterruptMovement();
    Stand(InterruptionFade);
    machine.StateCompleted(*this);
}

void MoveState::Cancel(IStackStateMachine& machine) {
    if (MovementBehaviour* movement = agent ? agent->Movement() : nullptr) movement->InterruptMovement();
    Stand(InterruptionFade);
    machine.StateFailed(*this);
}

void MoveState::CompleteOnStart(IStackStateMachine& machine) {
    Stand(InterruptionFade);
    machine.StateCompleted(*this);
}

void MoveForSomeTimeState::PerformState(IStackStateMachine& machine) {
    // Only this timer completes the state. It is set before Walk, and options.completeAfterTime
    // plays no part here.
    TimeSystem::Get().AddTimer(running, seconds, [this, &machine] { machine.StateCompleted(*this); });
    // It may arrive when this state is long over.
    Walk([walker = agent, fadeTime = options.fadeTime] {
        if (walker) Idle(walker->Animator(), fadeTime);
    });
}

StackState NavMeshWarp(IAgent* agent, Vector3 target) {
    return [agent = Handle(agent), target] {
        if (NavMeshAgent* walker = agent ? agent->NavMeshAgent() : nullptr) walker->Warp(target);
    };
}

StackState StopNavMeshUpdating(IAgent* agent) {
    return [agent = Handle(agent)] { MovementOf(agent).SetUpdatingAgent(false); };
}

StackState WarpToTarget(IAgent* agent, Handle<SceneObject> target) {
    return [agent = Handle(agent), target] {
        SceneObject* figure = agent ? agent->GameObject() : nullptr;
        if (!figure || !target) return;
        figure->SetPosition(target->Position());
        figure->SetRotation(target->Rotation());
    };
}

// ---- places ----

INavigationSource::Destination INavigationSource::Destination::Of(const Handle<SceneObject>& object) {
    if (!object) return {};
    return {object, {object->Position()}, 1};
}

std::vector<std::string> FindPlacesOffTheNavMesh(float sampleArea) {
    std::vector<std::string> found;
    for (const Handle<Scene>& scene : World::Get().Scenes()) {
        for (const Handle<SceneObject>& root : scene->Roots()) {
            for (const INavigationSource* source : root->GetAllHereAndBelow<INavigationSource>()) {
                for (const INavigationSource::Destination& destination : source->Destinations()) {
                    const auto onMesh = std::ranges::count_if(destination.points, [&](Vector3 point) {
                        return NavMesh::Get().Nearest(point, sampleArea).has_value();
                    });
                    // The 1 keeps a destination without points from dividing by zero. With 100
                    // points of which 50 are on the mesh, the share is 0.5.
                    const float share = static_cast<float>(onMesh) / std::max<size_t>(1, destination.points.size());
                    // The second condition reports a destination with no point on the mesh even if
                    // its threshold is 0.
                    if (share >= destination.threshold && onMesh > 0) continue;
                    found.push_back(source->NavigationName() + " " +
                                    (destination.object ? destination.object->Name() : ""));
                }
            }
        }
    }
    return found;
}

}  // namespace dawn

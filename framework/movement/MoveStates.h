#pragma once

#include <optional>

#include "engine/navigation/NavMesh.h"
#include "framework/core/SequenceSSM.h"
#include "framework/movement/Agent.h"

// Walking as steps of a sequence.
//
//     std::make_shared<MoveState>(agent, table.Position())
//     std::make_shared<MoveState>(agent, exit, MoveOptions{.mode = MoveMode::Run, .completeAfterTime = 20})
namespace dawn {

#define MOVE_MODES(X) X(Walk, 0) X(Run, 1) X(Custom, 2)
NAMED_ENUM(MoveMode, int32_t, MOVE_MODES)

struct MoveOptions {
    MoveMode mode = MoveMode::Walk;
    // These are for the mode `Custom`. Without an animation it walks or runs, by the speed.
    float customSpeed = 3.5f;
    int32_t animation = 0;
    float fadeTime = -1;  // between animations; below 0: at once
    std::optional<float> arriveDistance;
    // Seconds after which it is over, wherever the figure is; 0: when it arrives.
    float completeAfterTime = 0;
};

// Walks, and is over when the figure arrives. One that finds no way is there at once, unless it has a time: nobody
// stands about for good.
class MoveState : public InterruptibleState {
public:
    MoveState(IAgent* agent, Vector3 destination, MoveOptions options = {})
        : agent(agent), destination(destination), options(options) {}

protected:
    void PerformState(IStackStateMachine& machine) override;
    void InterruptAndComplete(IStackStateMachine& machine) override;
    void Cancel(IStackStateMachine& machine) override;
    void CompleteOnStart(IStackStateMachine& machine) override;

    void Walk(const Callback<void()>& onReached);
    void Stand(float fadeTime);

    Handle<IAgent> agent;
    Vector3 destination;
    MoveOptions options;
};

// Walks, and is over after a time, while the figure goes on to its target.
class MoveForSomeTimeState : public MoveState {
public:
    MoveForSomeTimeState(IAgent* agent, Vector3 destination, float seconds, MoveOptions options = {})
        : MoveState(agent, destination, options), seconds(seconds) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    float seconds;
};

// Steps that take no time.
StackState NavMeshWarp(IAgent* agent, Vector3 target);
StackState StopNavMeshUpdating(IAgent* agent);
// Places the figure itself, wherever its walker is.
StackState WarpToTarget(IAgent* agent, Handle<SceneObject> target);

// ---- what figures go to ----

#define NAV_MESH_AREAS(X) X(Walkable, 0) X(InsideBuilding, 3)
// The areas of the game's grounds, by their numbers.
NAMED_ENUM(NavMeshArea, int32_t, NAV_MESH_AREAS)

// A place in the scene that figures are sent to.
class INavigationSource {
public:
    struct Destination {
        Handle<SceneObject> object;
        std::vector<Vector3> points;
        float threshold = 1;  // the share of the points that must lie on the mesh

        static Destination Of(const Handle<SceneObject>& object);
    };

    virtual ~INavigationSource() = default;
    virtual std::string NavigationName() const = 0;
    virtual std::vector<Destination> Destinations() const = 0;
};

// The places in the loaded scenes that nobody can reach, by name: for tests of scenes.
std::vector<std::string> FindPlacesOffTheNavMesh(float sampleArea = 0.5f);

class Types;
void RegisterMovement(Types& types);

}  // namespace dawn

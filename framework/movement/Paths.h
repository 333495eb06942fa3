#pragma once

#include <optional>

#include "engine/motion/Curve.h"
#include "engine/motion/Path.h"
#include "engine/reactive/Property.h"
#include "framework/core/SequenceSSM.h"
#include "framework/movement/MoveStates.h"

// What doesn't walk but follows a line that designers drew, and areas from which places are drawn by chance.
namespace dawn {

// How a curve goes on after a joint: as it came and as far bent, as it came, or in any direction.
#define PATH_JOINT_KINDS(X) X(Free, 0) X(Aligned, 1) X(Mirrored, 2)
NAMED_ENUM(PathJointKind, int32_t, PATH_JOINT_KINDS)

struct PathJoint {
    Vector3 at;
    // What bends the curve before and after it, as seen from the joint.
    Vector3 before, after;
    PathJointKind kind = PathJointKind::Mirrored;

    // Follows from `before`: all of it where it is mirrored, the direction where it is aligned.
    Vector3 After() const;
    // Moves what bends the curve on one side. The other side follows as the joint's kind says.
    void BendBefore(Vector3 to);
    void BendAfter(Vector3 to);
    void Describe(Fields& fields);
};

// A line through the scene. It lies where its object does. Either all its points are given or its joints:
//
//     { class: "PathCreator", isRing: true,
//       joints: [{ at: [0, 0, 9], before: [5, 0, 0] }, { at: [0, 0, -9], before: [-5, 0, 0] }] }
class PathCreator : public Behaviour {
public:
    BezierPath bezier;
    std::vector<PathJoint> joints;
    bool isRing = false;  // the last joint leads to the first one
    dawn::Path Path() const;

    // The points of the curve as its joints make them: joint, control, control, joint ... A joint takes its controls
    // along, a control bends the other side of its joint. Whoever drives along the path goes on along the old one.
    size_t ControlPointCount() const;
    Vector3 GetControlPoint(size_t index) const;
    void SetControlPoint(size_t index, Vector3 point);
    void Describe(Fields& fields) override;
};

// Drives its object along a path.
class BezierPathAgent : public Behaviour {
public:
    float speed = 1;
    std::optional<Curve> pace;  // the speed is multiplied by it at each share of the way
    // Keeps the object upright.
    bool freezeZAxis = false;
    Handle<PathCreator> around;  // a path that it drives around from the start, without an end

    // The callback comes at the end, and at Stop.
    void MoveDistance(Path path, float distance, Callback<void()> onCompleted = {});
    void MoveTillEnd(Path path, Callback<void()> onCompleted = {});
    // Drives around and around; for 0 seconds without an end.
    void MoveLoop(Path path, float seconds, Callback<void()> onCompleted = {});
    void Stop();

    Property<bool>& IsMoving() { return isMoving; }

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override { isMoving = false; }
    void OnStart() override;

private:
    void Start(Path followed, PathEnd end, Callback<void()> onCompleted);
    void Advance();

    Path path;
    PathEnd instruction = PathEnd::Stop;
    float distanceTravelled = 0, distance = 0;
    float timeTravelled = 0, timeToTravel = 0;
    Callback<void()> completed;
    Lifetime moving;
    Property<bool> isMoving;
};

// Drives along a path to its end, or around it for a time.
class FollowBezierPathState : public InterruptibleState {
public:
    static StackState OneTime(BezierPathAgent& agent, PathCreator& path);
    static StackState Loop(BezierPathAgent& agent, PathCreator& path, float seconds);
    FollowBezierPathState(BezierPathAgent& agent, PathCreator& path, PathEnd instruction, float loopTimeToTravel)
        : agent(&agent), path(&path), instruction(instruction), loopTimeToTravel(loopTimeToTravel) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    void InterruptAndComplete(IStackStateMachine& machine) override;
    void Cancel(IStackStateMachine& machine) override;

    Handle<BezierPathAgent> agent;
    Handle<PathCreator> path;
    PathEnd instruction;
    float loopTimeToTravel;
};

// Flat rectangles around the object, each at a height of its own.
class RectAreas : public Behaviour {
public:
    struct HeightRect {
        dawn::Rect rect{-10, -20, 20, 40};  // along x and z
        float height = 0;
        void Describe(Fields& fields);
    };
    std::vector<HeightRect> rects{{}};

    Vector3 RandomPointInsideRect(const HeightRect& area) const;
    Vector3 RandomPointInsideAnyRect() const;
    // A hundred points, of which a share must lie on the navigation mesh.
    INavigationSource::Destination Destinations(float rate) const;

    void Describe(Fields& fields) override;
};

}  // namespace dawn

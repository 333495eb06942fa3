/*
 * Builds Bezier paths from joints and moves objects along them at a set speed. PathCreator turns
 * its joints, or its plain curve if it has none, into a path in world space. BezierPathAgent takes
 * such a path, advances on each frame update and calls back when Stop ends the journey, whether at
 * its end or early. FollowBezierPathState wraps this as a step of a sequence. RectAreas is
 * separate and supplies random points as destinations for the mesh check.
 */
#include "framework/movement/Paths.h"

#include <cmath>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/random/Random.h"

namespace dawn {

Vector3 PathJoint::After() const {
    switch (kind) {
        case PathJointKind::Free: return after;
        // Turns against the side before and keeps its own length: with before at (-3, 0, 0) and an
        // after of length 2, the result is (2, 0, 0).
        case PathJointKind::Aligned: return before.Normalized() * -after.Length();
        case PathJointKind::Mirrored: return before * -1;
    }
    throw ArgumentOutOfRange("kind");
}

void PathJoint::BendBefore(Vector3 to) {
    after = After();  // the length that an aligned side keeps
    before = to;
    after = After();
}

void PathJoint::BendAfter(Vector3 to) {
    // The other side turns to stay in line but keeps its length.
    if (kind == PathJointKind::Aligned) before = to.Normalized() * -before.Length();
    // After() derives a mirrored side from before, so before has to change for the new bend to
    // show.
    if (kind == PathJointKind::Mirrored) before = to * -1;
    after = to;
}

void PathJoint::Describe(Fields& fields) { FIELDS(at, before, after, kind); }

void PathCreator::Describe(Fields& fields) {
    bezier.Describe(fields);
    FIELDS(joints, isRing);
}

// Lists the points as joint, handle, handle, joint. Needs at least one joint, which the callers
// check. The copy of the joints is needed because a ring gets its first joint again at the end.
static BezierPath Join(std::vector<PathJoint> joints, bool isRing) {
    if (isRing) joints.push_back(joints.front());
    BezierPath path;
    for (const PathJoint& joint : joints) {
        if (!path.points.empty()) path.points.push_back(joint.at + joint.before);
        path.points.push_back(joint.at);
        path.points.push_back(joint.at + joint.After());
    }
    // The last joint has no curve after it, so its outgoing handle goes.
    path.points.pop_back();
    return path;
}

size_t PathCreator::ControlPointCount() const {
    // Must agree with Join: four joints give 10 points, or 13 as a ring.
    return joints.empty() ? 0 : 3 * (joints.size() - (isRing ? 0 : 1)) + 1;
}

Vector3 PathCreator::GetControlPoint(size_t index) const {
    if (index >= ControlPointCount()) throw ArgumentOutOfRange("index");
    return Join(joints, isRing).points[index];
}

void PathCreator::SetControlPoint(size_t index, Vector3 point) {
    if (index >= ControlPointCount()) throw ArgumentOutOfRange("index");
    // A joint owns its point and the handles on both sides: indices 2, 3 and 4 belong to joint 1.
    // In a ring of four joints, 11 and 12 wrap round to joint 0.
    PathJoint& joint = joints[(index + 1) / 3 % joints.size()];
    // The handles are stored relative to the joint, so they move along with it.
    if (index % 3 == 0) joint.at = point;
    else if (index % 3 == 1) joint.BendAfter(point - joint.at);
    else joint.BendBefore(point - joint.at);
}

Path PathCreator::Path() const {
    BezierPath placed = joints.empty() ? bezier : Join(joints, isRing);
    // Changes a copy, so the stored points stay in the owner's local space.
    for (Vector3& point : placed.points) point = Owner().ToWorld(point);
    return placed.ToPath();
}

// ---- even speed ----

void BezierPathAgent::Describe(Fields& fields) { FIELDS(speed, pace, freezeZAxis, around); }

void BezierPathAgent::OnStart() {
    if (around) MoveLoop(around->Path(), 0);
}

void BezierPathAgent::MoveDistance(Path followed, float end, Callback<void()> onCompleted) {
    distance = end;
    Start(std::move(followed), PathEnd::Stop, std::move(onCompleted));
}

void BezierPathAgent::MoveTillEnd(Path followed, Callback<void()> onCompleted) {
    // Measured before the path is moved away in the next call.
    const float length = followed.Length();
    MoveDistance(std::move(followed), length, std::move(onCompleted));
}

void BezierPathAgent::MoveLoop(Path followed, float seconds, Callback<void()> onCompleted) {
    // With 0 or less the loop does not end by time and runs until it is stopped or replaced, as
    // for the path set in OnStart.
    timeToTravel = seconds;
    Start(std::move(followed), PathEnd::Loop, std::move(onCompleted));
}

void BezierPathAgent::Start(Path followed, PathEnd end, Callback<void()> onCompleted) {
    path = std::move(followed);
    instruction = end;
    distanceTravelled = timeTravelled = 0;
    // Replaces the callback of an earlier journey without calling it.
    completed = std::move(onCompleted);
    moving.Renew();
    // Ties the updates to the time this component is enabled.
    moving.EndWith(WhileEnabled());
    isMoving = true;
    Frame::Get().On(FrameStep::Update).Subscribe(moving, [this] { Advance(); });
}

void BezierPathAgent::Stop() {
    moving.Renew();
    path = {};
    // Taken out and called last, so that the callback can start a new journey without this one
    // overwriting it.
    const Callback<void()> callback = std::exchange(completed, {});
    isMoving = false;
    if (callback) callback();
}

void BezierPathAgent::Advance() {
    const float seconds = Frame::Get().Step();
    timeTravelled += seconds;
    // The pace is read at the share of the path already covered, starting again with each round:
    // 25 travelled on a path of 10 gives 0.5.
    const float share = pace && path.Length() > 0 ? std::fmod(distanceTravelled / path.Length(), 1.0f) : 0;
    distanceTravelled += seconds * speed * (pace ? pace->At(share) : 1);
    Owner().SetPosition(path.PointAt(distanceTravelled, instruction));
    if (freezeZAxis) {
        const Vector3 direction = path.DirectionAt(distanceTravelled, instruction);
        // Leaves out the height, so the object turns towards its way without tilting on slopes.
        Owner().SetRotation(Quaternion::LookRotation({direction.x, 0, direction.z}));
    } else {
        Owner().SetRotation(path.RotationAt(distanceTravelled, instruction));
    }
    // A single journey ends by distance, a loop by time. The object has been placed already, so
    // its last step still counts.
    const bool isThere = instruction == PathEnd::Stop ? distanceTravelled >= distance
                                                      : timeToTravel > 0 && timeTravelled >= timeToTravel;
    if (isThere) Stop();
}

StackState FollowBezierPathState::OneTime(BezierPathAgent& agent, PathCreator& path) {
    // The -1 is not used, since PerformState reads the time only for a loop.
    return std::make_shared<FollowBezierPathState>(agent, path, PathEnd::Stop, -1.0f);
}
StackState FollowBezierPathState::Loop(BezierPathAgent& agent, PathCreator& path, float seconds) {
    return std::make_shared<FollowBezierPathState>(agent, path, PathEnd::Loop, seconds);
}

void FollowBezierPathState::PerformState(IStackStateMachine& machine) {
    if (!agent || !path) throw InvalidOperation("there is no path, or nobody to follow it");
    // The agent also calls this when it is stopped early, and the token keeps a run that is
    // already over from reporting completion.
    const auto onCompleted = [this, &machine, whileRunning = CancellationToken(running)] {
        if (!whileRunning.IsCancelled()) machine.StateCompleted(*this);
    };
    if (instruction == PathEnd::Loop) agent->MoveLoop(path->Path(), loopTimeToTravel, onCompleted);
    else agent->MoveTillEnd(path->Path(), onCompleted);
}

void FollowBezierPathState::InterruptAndComplete(IStackStateMachine& machine) {
    if (agent) agent->Stop();
    machine.StateCompleted(*this);
}

void FollowBezierPathState::Cancel(IStackStateMachine& machine) {
    if (agent) agent->Stop();
    machine.StateFailed(*this);
}

// ---- areas ----

void RectAreas::HeightRect::Describe(Fields& fields) {
    fields.Add("x", rect.x);
    fields.Add("y", rect.y);
    fields.Add("width", rect.width);
    fields.Add("height", rect.height);
    fields.Add("atHeight", height);
}

void RectAreas::Describe(Fields& fields) { FIELD(rects, AtLeast(1)); }

Vector3 RectAreas::RandomPointInsideRect(const HeightRect& area) const {
    Random& random = Random::Engine();
    const float x = random.Float(area.rect.x, area.rect.Right());
    // The rectangle's y runs along the world's z. Only the owner's position is added, not its
    // rotation or scale.
    return Owner().Position() + Vector3{x, area.height, random.Float(area.rect.y, area.rect.Top())};
}

Vector3 RectAreas::RandomPointInsideAnyRect() const {
    // Picks by index and not by size, so small rectangles get their points more densely. There
    // must be at least one.
    return RandomPointInsideRect(rects[static_cast<size_t>(Random::Engine().Int(0, static_cast<int>(rects.size())))]);
}

INavigationSource::Destination RectAreas::Destinations(float rate) const {
    INavigationSource::Destination destination{&Owner(), {}, rate};
    // The points are drawn anew for each call. With a rate of 0.5, at least 50 of the 100 must lie
    // on the mesh for FindPlacesOffTheNavMesh to accept the place.
    for (int i = 0; i < 100; ++i) destination.points.push_back(RandomPointInsideAnyRect());
    return destination;
}

}  // namespace dawn

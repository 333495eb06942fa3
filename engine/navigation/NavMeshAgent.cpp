/*
 * Walks agents along their paths, all in one step a frame. Crowd first copies the place and
 * velocity of those that avoid others, then advances each enabled agent against these copies. An
 * agent catches up with its object and with changes of the mesh before it walks, either exactly
 * along its path or steering around its neighbours. Its steps end in MoveTo, which notes where the
 * object was put, so that a later difference shows that somebody else moved it.
 */
#include "engine/navigation/NavMeshAgent.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/frame/Frame.h"

namespace dawn {

namespace {

// How far from the mesh a walker may be put and still find onto it.
constexpr float SnapDistance = 2;
// How far somebody steps out of a new building.
constexpr float StepOutDistance = 15;
// In seconds: how long a walker goes without real progress before it seeks its way anew, and how
// long it then ignores others.
constexpr float Patience = 1, PushingTime = 2;

Vector3 Flat(Vector3 v) { return {v.x, 0, v.z}; }

}  // namespace

// All walkers, moved together once a frame.
class Crowd {
public:
    static Crowd& Get() { return Frame::Get().Own<Crowd>(); }
    Crowd() {
        Frame::Get().On(FrameStep::Update).Subscribe(life, [this] { Step(); });
    }

    std::vector<Handle<NavMeshAgent>> agents;

    // Copied before anyone advances, so the order of the list doesn't change what walkers see of
    // each other. The velocity is from the step before.
    struct Body {
        const NavMeshAgent* agent;
        Vector3 position, velocity;
        float radius;
    };
    std::vector<Body> bodies;  // of those that avoid others

private:
    void Step() {
        const float seconds = Frame::Get().Step();
        // Advance divides by this to get the velocity.
        if (seconds <= 0) return;
        bodies.clear();
        for (const auto& agent : agents) {
            if (agent->avoidsOthers && agent->IsOnNavMesh()) {
                bodies.push_back({agent.Get(), agent->position, agent->velocity, agent->radius});
            }
        }
        // Nothing in here calls the game, so nobody comes or goes.
        for (const auto& agent : agents) agent->Advance(seconds, *this);
    }
    Lifetime life;
};

void NavMeshAgent::Describe(Fields& fields) {
    FIELD(speed, AtLeast(0));
    FIELDS(angularSpeed, stoppingDistance, radius, avoidsOthers, areas);
}

void NavMeshAgent::OnEnable() {
    Crowd::Get().agents.emplace_back(this);
    // The ground is looked for only when first needed, from wherever the object is by then.
    isPlaced = false;
}

void NavMeshAgent::OnDisable() {
    std::erase(Crowd::Get().agents, this);
    ResetPath();
    isOnMesh = false;
}

// ---- where it is ----

void NavMeshAgent::Place() {
    isPlaced = true;
    meshVersion = NavMesh::Get().Version();
    objectPosition = Owner().Position();
    const std::optional<Vector3> ground = NavMesh::Get().Nearest(objectPosition, SnapDistance, areas);
    isOnMesh = ground.has_value();
    position = ground.value_or(objectPosition);
    if (isOnMesh && updatesPosition) MoveTo(position);
}

void NavMeshAgent::FollowObject() {
    if (!IsActiveAndEnabled()) return;
    const bool hasMeshChanged = meshVersion != NavMesh::Get().Version();
    if (!isPlaced || (!isOnMesh && hasMeshChanged)) return Place();
    if (hasMeshChanged) FollowMesh();
    if (!updatesPosition || Owner().Position() == objectPosition) return;
    // Somebody has put the object elsewhere.
    objectPosition = Owner().Position();
    // Only the walker's radius counts here, not SnapDistance: with 0.3, an object put 1 beside the
    // mesh is off it.
    const std::optional<Vector3> ground = NavMesh::Get().Nearest(objectPosition, radius, areas);
    isOnMesh = ground.has_value();
    position = ground.value_or(objectPosition);
}

void NavMeshAgent::FollowMesh() {
    meshVersion = NavMesh::Get().Version();
    if (!NavMesh::Get().Nearest(position, radius, areas)) {
        // Something was built where it stands: it steps out.
        const std::optional<Vector3> ground = NavMesh::Get().Nearest(position, StepOutDistance, areas);
        isOnMesh = ground.has_value();
        if (ground) MoveTo(*ground);
    }
    if (isOnMesh && next < path.corners.size()) FindWayAnew();
}

bool NavMeshAgent::IsOnNavMesh() {
    FollowObject();
    return isOnMesh;
}

Vector3 NavMeshAgent::NextPosition() {
    FollowObject();
    return position;
}

void NavMeshAgent::MoveTo(Vector3 point) {
    position = point;
    if (!updatesPosition) return;
    Owner().SetPosition(point);
    // Read back instead of copied from the point, so FollowObject compares with exactly what the
    // object reports.
    objectPosition = Owner().Position();
}

bool NavMeshAgent::Warp(Vector3 point) {
    const std::optional<Vector3> ground = NavMesh::Get().Nearest(point, SnapDistance, areas);
    if (!ground) return false;
    ResetPath();
    isPlaced = isOnMesh = true;
    position = *ground;
    Owner().SetPosition(position);
    objectPosition = Owner().Position();
    return true;
}

void NavMeshAgent::SetUpdatesPosition(bool value) {
    if (updatesPosition == value) return;
    if (value && isPlaced && isOnMesh) {
        updatesPosition = true;
        MoveTo(position);
    } else {
        // When letting go, this takes up the object's last move first; once updatesPosition is
        // false, FollowObject ignores such moves.
        FollowObject();
        updatesPosition = value;
    }
}

// ---- where it goes ----

void NavMeshAgent::SetPath(NavPath value) {
    path = std::move(value);
    // Corner 0 is the start, so the walk heads for corner 1. An empty path gives 0, which equals
    // the size: nothing is left to walk.
    next = std::min<size_t>(1, path.corners.size());
    velocity = {};
    if (!path) return;
    bestRemaining = RemainingDistance();
    sinceProgress = pushesThroughFor = 0;
}

float NavMeshAgent::RemainingDistance() const {
    float distance = 0;
    Vector3 from = position;
    for (size_t i = next; i < path.corners.size(); ++i) {
        distance += Distance(from, path.corners[i]);
        from = path.corners[i];
    }
    return distance;
}

void NavMeshAgent::FindWayAnew() {
    // The last corner serves as the target, so the path must not be empty, and a partial path is
    // renewed only to where it ended. If no way is found, the old path stays.
    NavPath other = NavMesh::Get().FindPath(position, path.corners.back(), areas);
    if (!other) return;
    path = std::move(other);
    next = std::min<size_t>(1, path.corners.size());
    bestRemaining = RemainingDistance();
}

void NavMeshAgent::Advance(float seconds, const Crowd& crowd) {
    // This also follows the object and the mesh, which can replace the path, so next is read only
    // afterwards.
    if (!IsOnNavMesh()) return;
    if (isStopped || next >= path.corners.size()) {
        velocity = {};
        return;
    }
    const Vector3 before = position;
    if (avoidsOthers && pushesThroughFor <= 0) AdvanceAround(seconds, crowd);
    else AdvanceOnPath(seconds);
    velocity = (position - before) / seconds;
    if (updatesRotation) LookWhereItGoes(seconds);
}

void NavMeshAgent::AdvanceOnPath(float seconds) {
    pushesThroughFor -= seconds;
    Vector3 place = position;
    // One step may pass several corners: with 0.3 left and a corner 0.1 away, it takes that corner
    // and goes 0.2 towards the next.
    for (float left = speed * seconds; left > 0 && next < path.corners.size();) {
        const Vector3 way = path.corners[next] - place;
        const float length = way.Length();
        if (length > left) {
            place += way * (left / length);
            break;
        }
        left -= length;
        place = path.corners[next++];
    }
    MoveTo(place);
}

void NavMeshAgent::AdvanceAround(float seconds, const Crowd& crowd) {
    const Vector3 way = Flat(path.corners[next] - position);
    const Vector3 ahead = way.Normalized(), right{ahead.z, 0, -ahead.x};
    Vector3 aside;
    for (const Crowd::Body& other : crowd.bodies) {
        if (other.agent == this) continue;
        const Vector3 apart = Flat(other.position - position);
        // With radius 0.3 each and speed 3.5, reach is 0.6 and sight 2.7, which adds 0.6 seconds
        // of walking.
        const float reach = radius + other.radius, sight = reach + speed * 0.6f;
        const float squared = apart.SquaredLength();
        if (squared > sight * sight) continue;
        const float distance = std::sqrt(squared);
        if (distance < reach) {
            // Already too near: apart, and each to its right.
            const Vector3 out = distance > 1e-3f ? -apart / distance : right;
            aside += out * (1.5f * (1 - distance / reach)) + right * 0.2f;
        }
        // Those in the way that come nearer are passed on the side where there is more room, or else on the right.
        const float sideways = Dot(apart, right);
        // Skipped are those behind, those far enough to the side, and those moving ahead nearly as
        // fast as this one.
        if (Dot(apart, ahead) <= 0 || std::abs(sideways) > reach || Dot(other.velocity, ahead) >= speed * 0.9f)
            continue;
        // Only somebody clearly on the right is passed on the left. Two who meet head-on both
        // choose their own right, and so opposite sides.
        const float side = sideways > reach * 0.3f ? -1.0f : 1.0f;
        aside += right * (side * (1 - distance / sight) * 1.2f);
    }

    if (aside == Vector3{}) {
        AdvanceOnPath(seconds);
    } else {
        // Normalized, so others bend the way but don't lengthen the step. It leaves the line of
        // the path, so Slide has to keep it on the mesh.
        const Vector3 step = (ahead + aside).Normalized() * (speed * seconds);
        MoveTo(NavMesh::Get().Slide(position, position + step, areas));
        // Pushed aside, it may pass a corner at a distance.
        const bool isLast = next + 1 == path.corners.size();
        if (!isLast && Flat(path.corners[next] - position).Length() < radius) ++next;
    }

    const float remaining = RemainingDistance();
    sinceProgress += seconds;
    // At speed 3.5 it has to come 0.875 nearer than its best before the clock starts over. Smaller
    // gains, such as swaying in a throng, count as stuck once Patience is over.
    if (remaining < bestRemaining - speed * Patience * 0.25f || next >= path.corners.size()) {
        bestRemaining = remaining;
        sinceProgress = 0;
    } else if (sinceProgress > Patience) {
        FindWayAnew();
        sinceProgress = 0;
        pushesThroughFor = PushingTime;
    }
}

void NavMeshAgent::LookWhereItGoes(float seconds) {
    const Vector3 direction = Flat(velocity).Normalized();
    if (direction == Vector3{} || Dot(direction, facing) > 0.99999f) return;
    const Quaternion now = Owner().Rotation(), wanted = Quaternion::LookRotation(direction);
    const float angle = Angle(now, wanted), turn = angularSpeed * seconds;
    Owner().SetRotation(angle <= turn ? wanted : Slerp(now, wanted, turn / angle));
    // Zero while still turning, so the check above lets the next step go on. At 360 degrees a
    // second, a step of 1/30 second turns it by 12.
    facing = angle <= turn ? direction : Vector3{};
}

void RegisterNavigation(Types& types) {
    types.Add<NavMeshSource>();
    types.Add<NavMeshObstacle>();
    types.Add<NavMeshAgent>();
}

}  // namespace dawn

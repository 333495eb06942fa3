/*
 * Moves the bodies, finds which colliders overlap, pushes solid ones apart and tells everybody
 * concerned. Each step first collects all pairs, as meetings if a trigger takes part and as
 * touches otherwise, and finishes its own work before it calls any listener. `present` and
 * `touching` carry the pairs from step to step, so that beginnings and ends can be told from what
 * lasts. Both stay sorted by a key made of the two colliders' numbers, and the searches rely on
 * that order.
 */
#include "engine/physics/Physics.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"

namespace dawn {

namespace {
constexpr auto ByKey = [](const auto& a, const auto& b) { return a.key < b.key; };
}  // namespace

Physics& Physics::Get() { return Frame::Get().Own<Physics>(); }

Physics::Physics() {
    meetings.fill(AllLayers);
    Frame::Get().On(FrameStep::Physics).Subscribe(life, [this] { Step(); });
}

void Physics::SetLayersMeet(int a, int b, bool meet) {
    if (std::min(a, b) < 0 || std::max(a, b) > 31) throw ArgumentOutOfRange("layer");
    // Both directions are set, so it doesn't matter which layer is asked about first.
    for (auto [from, to] : {std::pair{a, b}, std::pair{b, a}}) {
        if (meet) meetings[from] |= 1u << to;
        else meetings[from] &= ~(1u << to);
    }
}

void Physics::Add(Collider& collider) {
    // A collider that is enabled again gets a new number, so its pairs have new keys and count as
    // new.
    collider.number = ++lastNumber;
    colliders.emplace_back(&collider);
}

void Physics::Remove(Collider& collider) {
    std::erase(colliders, &collider);
    std::vector<Handle<Collider>> lost;
    // The pairs are taken out before anybody is told, so a listener that removes further colliders
    // finds the lists in order.
    std::erase_if(present, [&](const Meeting& meeting) {
        const bool isOfIt = meeting.a == &collider || meeting.b == &collider;
        if (isOfIt) lost.push_back(meeting.a == &collider ? meeting.b : meeting.a);
        return isOfIt;
    });
    for (const Handle<Collider>& other : lost) {
        if (other && other->exitOnLoss) Guarded("Left", [&] { other->left.Emit(&collider); });
    }
}

std::optional<RayHit> Physics::Cast(const Ray& ray, float length, LayerMask layers) const {
    std::optional<RayHit> nearest;
    for (const Handle<Collider>& collider : colliders) {
        // Bit n of the mask stands for layer n: layer 3 needs the mask 8. Triggers are hit like
        // all others.
        if (!(layers >> collider->Owner().Layer() & 1)) continue;
        const std::optional<Shape::Hit> hit = collider->InWorld().Cast(ray);
        if (!hit || hit->distance > length) continue;
        // Each hit shortens the ray, so a later collider has to be at least as near to replace it.
        length = hit->distance;
        nearest = {collider, ray.At(hit->distance), hit->normal, hit->distance};
    }
    return nearest;
}

void Physics::FindWhoMeets(std::vector<Meeting>& meetings, std::vector<Touch>& touches) {
    placed.clear();
    for (const Handle<Collider>& collider : colliders) {
        const Shape shape = collider->InWorld();
        Body* body = bodies.empty() ? nullptr : collider->Owner().GetHereOrAbove<Body>();
        // A disabled body counts as none, so its colliders stand like walls.
        if (body && !body->IsActiveAndEnabled()) body = nullptr;
        if (body && !collider->isTrigger) {
            const Vector3 extents = shape.Frame().extents;
            // Inertia works with this size, so it is set before PushApart needs it.
            body->size = std::max({extents.x, extents.y, extents.z});
        }
        placed.push_back({shape, collider.Get(), body, shape.Frame().Min().x, shape.Frame().Max().x});
    }
    // So each has to look only at those that begin before it ends.
    std::ranges::sort(placed, {}, [](const Placed& one) { return std::pair(one.low, one.collider->number); });

    for (size_t i = 0; i < placed.size(); ++i) {
        // With spans 0 to 2, 1 to 3 and 5 to 6 along x, the first is compared with the second and
        // stops at the third.
        for (size_t j = i + 1; j < placed.size() && placed[j].low <= placed[i].high; ++j) {
            const Placed *a = &placed[i], *b = &placed[j];
            const bool isMeeting = a->collider->isTrigger || b->collider->isTrigger;
            // Triggers are exempt: they also meet walls and parts of their own body.
            if (!isMeeting && a->body == b->body) continue;  // both none, or parts of one
            if ((a->collider->isStill && b->collider->isStill) || &a->collider->Owner() == &b->collider->Owner())
                continue;
            if (!LayersMeet(a->collider->Owner().Layer(), b->collider->Owner().Layer())) continue;
            // The lower number comes first, so a pair has the same key in each step, whichever
            // begins further left. Numbers 3 and 7 give 3 in the upper half and 7 in the lower.
            if (a->collider->number > b->collider->number) std::swap(a, b);
            const std::optional<Shape::Overlap> overlap = a->shape.OverlapWith(b->shape);
            if (!overlap) continue;
            const uint64_t key = uint64_t{a->collider->number} << 32 | b->collider->number;
            if (isMeeting) meetings.push_back({key, a->collider, b->collider});
            else touches.push_back({key, a->collider, b->collider, a->body, b->body, *overlap});
        }
    }
    std::sort(meetings.begin(), meetings.end(), ByKey);
    std::sort(touches.begin(), touches.end(), ByKey);
}

void Physics::Step() {
    const bool anyTrigger = std::ranges::any_of(colliders, [](auto& collider) { return collider->isTrigger; });
    // Without triggers or bodies there is nothing to do here; Cast works without a step.
    if (!anyTrigger && bodies.empty()) return;
    for (const Handle<Body>& body : bodies) body->Move(Frame::PhysicsStep);

    std::vector<Meeting> now, gone, come;
    std::vector<Touch> touches;
    FindWhoMeets(now, touches);
    PushApart(touches);
    // If `present` has keys 1 and 2 and `now` has 2 and 3, then 1 is gone and 3 has come.
    // `present` isn't replaced by `now`: Leave and Enter change it pair by pair, so it stays right
    // when a listener removes a collider in between.
    std::set_difference(present.begin(), present.end(), now.begin(), now.end(), std::back_inserter(gone), ByKey);
    std::set_difference(now.begin(), now.end(), present.begin(), present.end(), std::back_inserter(come), ByKey);
    // From here on anybody may vanish.
    TellTouches(touches);
    for (const Meeting& meeting : gone) Leave(meeting.key);
    for (const Meeting& meeting : come) Enter(meeting);
}

// Works on speeds first and on positions last. The normal points from b to a, so a negative speed
// along it means that they approach. An impulse goes to a as it is and to b reversed.
void Physics::PushApart(std::vector<Touch>& touches) {
    const auto speedApart = [](const Touch& touch) {
        const Vector3 ofA = touch.a ? touch.a->VelocityAt(touch.overlap.point) : Vector3{};
        return ofA - (touch.b ? touch.b->VelocityAt(touch.overlap.point) : Vector3{});
    };
    // How much speed an impulse along the axis gives.
    const auto ease = [](const Body* body, Vector3 point, Vector3 axis) {
        if (!body) return 0.0f;
        const float turning = body->freezeRotation ? 0 : Cross(point - body->Owner().Position(), axis).SquaredLength();
        return 1 / body->mass + turning / body->Inertia();
    };
    const auto push = [](Touch& touch, Vector3 impulse) {
        if (touch.a) touch.a->AddImpulse(impulse, touch.overlap.point);
        if (touch.b) touch.b->AddImpulse(-impulse, touch.overlap.point);
        touch.impulse += impulse;
    };

    for (Touch& touch : touches) {
        const float bounce = std::max(touch.a ? touch.a->bounce : 0, touch.b ? touch.b->bounce : 0);
        const float speed = Dot(speedApart(touch), touch.overlap.normal);
        // Taken before any push changes the speeds: approaching at 3 with a bounce of 0.2 asks for
        // 0.6 apart. Slower than 1 there is no bounce, so things come to rest.
        if (speed < -1) touch.bounceSpeed = -speed * bounce;
    }
    // A push at one touch changes the speeds at others of the same body, so several rounds bring
    // them closer to agreement.
    for (int round = 0; round < 4; ++round) {
        for (Touch& touch : touches) {
            const Vector3 normal = touch.overlap.normal, point = touch.overlap.point;
            const auto easeAlong = [&](Vector3 axis) {
                return ease(touch.a.Get(), point, axis) + ease(touch.b.Get(), point, axis);
            };
            const float missing = touch.bounceSpeed - Dot(speedApart(touch), normal);
            const float before = touch.pushed;
            // The sum may shrink but not fall below zero, so a later round can take back a push
            // but never pull. After 2, a correction of -3 leaves 0 and takes back 2. At least one
            // side has a body, so the divisor isn't zero.
            touch.pushed = std::max(0.0f, before + missing / easeAlong(normal));
            push(touch, normal * (touch.pushed - before));

            const Vector3 speed = speedApart(touch), sliding = speed - normal * Dot(speed, normal);
            const float slidingSpeed = sliding.Length();
            if (slidingSpeed < 1e-4f) continue;
            const Vector3 along = sliding / slidingSpeed;
            const float friction = std::min(touch.a ? touch.a->friction : 1, touch.b ? touch.b->friction : 1);
            // Friction is limited by this round's push: 0.5 of a push of 2 allows 1. It can stop
            // the sliding but not reverse it.
            const float most = friction * (touch.pushed - before);
            push(touch, along * -std::clamp(slidingSpeed / easeAlong(along), 0.0f, std::max(0.0f, most)));
        }
    }
    for (const Touch& touch : touches) {
        // What still overlaps is moved out, the lighter one further.
        const float ofA = touch.a ? 1 / touch.a->mass : 0, ofB = touch.b ? 1 / touch.b->mass : 0;
        // Half of what is deeper than 0.005 is undone in a step. Depth 0.105 gives 0.05, which
        // masses 1 and 3 share as 0.0375 and 0.0125.
        const Vector3 out = touch.overlap.normal * (std::max(0.0f, touch.overlap.depth - 0.005f) * 0.5f / (ofA + ofB));
        if (touch.a) touch.a->Owner().SetPosition(touch.a->Owner().Position() + out * ofA);
        if (touch.b) touch.b->Owner().SetPosition(touch.b->Owner().Position() - out * ofB);
    }
}

void Physics::TellTouches(const std::vector<Touch>& touches) {
    const std::vector<uint64_t> before = std::exchange(touching, {});
    // Filled before anybody is told. The touches come sorted, so the next step can search these
    // keys.
    for (const Touch& touch : touches) touching.push_back(touch.key);
    for (const Touch& touch : touches) {
        const bool isFirst = !std::ranges::binary_search(before, touch.key);
        const auto tell = [&](const Handle<Body>& body, const Handle<Body>& other, const Handle<Collider>& collider,
                              Vector3 impulse) {
            // An earlier listener may have disabled or destroyed either side.
            if (!body || !body->IsActiveAndEnabled() || !collider) return;
            Guarded("contact", [&] { body->contacts.Emit({collider, other, touch.overlap.point, impulse, isFirst}); });
        };
        tell(touch.a, touch.b, touch.colliderB, touch.impulse);
        tell(touch.b, touch.a, touch.colliderA, -touch.impulse);
    }
}

void Physics::Enter(const Meeting& meeting) {
    // Who was told before may have ended one of them.
    const auto isThere = [](const Handle<Collider>& collider) { return collider && collider->IsActiveAndEnabled(); };
    if (!isThere(meeting.a) || !isThere(meeting.b)) return;
    // Entered before telling, so if a listener disables one of them, Remove finds the pair.
    present.insert(std::lower_bound(present.begin(), present.end(), meeting, ByKey), meeting);
    Guarded("Entered", [&] { meeting.a->entered.Emit(meeting.b); });
    if (meeting.b) Guarded("Entered", [&] { meeting.b->entered.Emit(meeting.a); });
}

void Physics::Leave(uint64_t key) {
    const auto place = std::lower_bound(present.begin(), present.end(), Meeting{key}, ByKey);
    // A listener may have removed the pair since the step listed it.
    if (place == present.end() || place->key != key) return;
    // A copy, since erasing ends `place` and listeners may change `present`.
    const Meeting meeting = *place;
    present.erase(place);
    Guarded("Left", [&] { meeting.a->left.Emit(meeting.b); });
    if (meeting.b) Guarded("Left", [&] { meeting.b->left.Emit(meeting.a); });
}

}  // namespace dawn

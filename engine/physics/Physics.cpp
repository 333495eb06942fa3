#include "engine/physics/Physics.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"

namespace dawn {

namespace {
constexpr auto ByKey = [](const auto& a, const auto& b) { return a.key < b.key; };
}

Physics& Physics::Get() { return Frame::Get().Own<Physics>(); }

Physics::Physics() {
    meetings.fill(AllLayers);
    Frame::Get().On(FrameStep::Physics).Subscribe(life, [this] { Step(); });
}

void Physics::SetLayersMeet(int a, int b, bool meet) {
    if (std::min(a, b) < 0 || std::max(a, b) > 31) throw ArgumentOutOfRange("layer");
    for (auto [from, to] : {std::pair{a, b}, std::pair{b, a}}) {
        if (meet) meetings[from] |= 1u << to;
        else meetings[from] &= ~(1u << to);
    }
}

void Physics::Add(Collider& collider) {
    collider.number = ++lastNumber;
    colliders.emplace_back(&collider);
}

void Physics::Remove(Collider& collider) {
    std::erase(colliders, &collider);
    std::vector<Handle<Collider>> lost;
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
        if (!(layers >> collider->Owner().Layer() & 1)) continue;
        const std::optional<Shape::Hit> hit = collider->InWorld().Cast(ray);
        if (!hit || hit->distance > length) continue;
        length = hit->distance;
        nearest = {collider, ray.At(hit->distance), hit->normal, hit->distance};
    }
    return nearest;
}

std::vector<Handle<Collider>> Physics::Overlapping(const Shape& shape, LayerMask layers) const {
    std::vector<Handle<Collider>> found;
    for (const Handle<Collider>& collider : colliders) {
        if (layers >> collider->Owner().Layer() & 1 && collider->InWorld().OverlapWith(shape)) found.push_back(collider);
    }
    return found;
}

std::vector<Physics::Meeting> Physics::FindMeetings() const {
    // Sorted by where they begin, each has to look only at those that begin before it ends.
    struct Placed {
        Shape shape;
        Collider* collider;
        float low, high;
    };
    std::vector<Placed> placed;
    placed.reserve(colliders.size());
    for (const Handle<Collider>& collider : colliders) {
        const Shape shape = collider->InWorld();
        placed.push_back({shape, collider.Get(), shape.Frame().Min().x, shape.Frame().Max().x});
    }
    std::stable_sort(placed.begin(), placed.end(), [](auto& a, auto& b) { return a.low < b.low; });

    std::vector<Meeting> meetings;
    for (size_t i = 0; i < placed.size(); ++i) {
        for (size_t j = i + 1; j < placed.size() && placed[j].low <= placed[i].high; ++j) {
            Collider *a = placed[i].collider, *b = placed[j].collider;
            if (!a->isTrigger && !b->isTrigger) continue;
            if ((a->isStill && b->isStill) || &a->Owner() == &b->Owner()) continue;
            if (!LayersMeet(a->Owner().Layer(), b->Owner().Layer())) continue;
            if (!placed[i].shape.OverlapWith(placed[j].shape)) continue;
            if (a->number > b->number) std::swap(a, b);
            meetings.push_back({uint64_t{a->number} << 32 | b->number, a, b});
        }
    }
    std::sort(meetings.begin(), meetings.end(), ByKey);
    return meetings;
}

void Physics::Step() {
    if (std::none_of(colliders.begin(), colliders.end(), [](auto& collider) { return collider->isTrigger; })) return;
    const std::vector<Meeting> now = FindMeetings();
    std::vector<Meeting> gone, come;
    std::set_difference(present.begin(), present.end(), now.begin(), now.end(), std::back_inserter(gone), ByKey);
    std::set_difference(now.begin(), now.end(), present.begin(), present.end(), std::back_inserter(come), ByKey);
    for (const Meeting& meeting : gone) Leave(meeting.key);
    for (const Meeting& meeting : come) Enter(meeting);
}

void Physics::Enter(const Meeting& meeting) {
    // Who was told before may have ended one of them.
    const auto isThere = [](const Handle<Collider>& collider) { return collider && collider->IsActiveAndEnabled(); };
    if (!isThere(meeting.a) || !isThere(meeting.b)) return;
    present.insert(std::lower_bound(present.begin(), present.end(), meeting, ByKey), meeting);
    Guarded("Entered", [&] { meeting.a->entered.Emit(meeting.b); });
    if (meeting.b) Guarded("Entered", [&] { meeting.b->entered.Emit(meeting.a); });
}

void Physics::Leave(uint64_t key) {
    const auto place = std::lower_bound(present.begin(), present.end(), Meeting{key}, ByKey);
    if (place == present.end() || place->key != key) return;
    const Meeting meeting = *place;
    present.erase(place);
    Guarded("Left", [&] { meeting.a->left.Emit(meeting.b); });
    if (meeting.b) Guarded("Left", [&] { meeting.b->left.Emit(meeting.a); });
}

}  // namespace dawn

/*
 * Finds places where a figure can stand near a thing. There are three ways: at given objects, on a
 * circle around the owner, or at the first spot on the nav mesh in a direction. Each can give the
 * best place for a figure coming from some point, or list all its places. Only the places at
 * objects are really reserved; the others just compute a position.
 */
#include "framework/movement/InteractionPositions.h"

#include <algorithm>

#include "engine/base/Fields.h"

namespace dawn {

namespace {

Vector3 OnGround(Vector3 v) { return {v.x, 0, v.z}; }

Vector3 Around(const SceneObject& center, float degrees) {
    return Quaternion::AngleAxis(degrees, {0, 1, 0}) * OnGround(center.Forward()).Normalized();
}

}  // namespace

std::optional<Vector3> InteractionPositions::Reserve(Lifetime& standing, SceneObject& figure) {
    standing.Renew();
    return GetBestInteractionPosition(figure.Position());
}

// ---- at objects ----

void TransformInteractionPositions::Describe(Fields& fields) { FIELD(positions, AtLeast(1)); }

SceneObject* TransformInteractionPositions::FindBest(Vector3 from) {
    // Pairs whose place or figure is gone would otherwise keep a place taken.
    std::erase_if(occupied, [](const auto& each) { return !each.first || !each.second; });
    SceneObject* best = nullptr;
    std::pair<bool, float> bestRank;
    for (const Handle<SceneObject>& place : positions) {
        if (!place) continue;
        const bool isTaken = std::ranges::any_of(occupied, [&](const auto& each) { return each.first == place; });
        // Pairs compare by their first part first, and false is less than true. A free place 5
        // away, (false, 5), therefore beats a taken one 1 away, (true, 1). On a tie the earlier in
        // the list wins.
        const std::pair rank(isTaken, Distance(from, place->Position()));
        if (best && rank >= bestRank) continue;
        best = place.Get();
        bestRank = rank;
    }
    return best;
}

std::optional<Vector3> TransformInteractionPositions::GetBestInteractionPosition(Vector3 from) {
    const SceneObject* best = FindBest(from);
    return best ? std::optional(best->Position()) : std::nullopt;
}

std::vector<Vector3> TransformInteractionPositions::GetAllInteractionPositions() {
    std::vector<Vector3> all;
    for (const Handle<SceneObject>& place : positions) {
        if (place) all.push_back(place->Position());
    }
    return all;
}

std::optional<Vector3> TransformInteractionPositions::Reserve(Lifetime& standing, SceneObject& figure) {
    // Comes before the search, so that the figure's own earlier place counts as free again.
    standing.Renew();
    const Handle<SceneObject> best = FindBest(figure.Position());
    if (!best) return {};
    // When all are taken, the last to come takes over.
    std::erase_if(occupied, [&](const auto& each) { return each.first == best; });
    occupied.emplace_back(best, &figure);
    // Removes just this pair. If another figure has taken the place over, its pair differs and
    // stays.
    standing.Add(Subscription([self = Handle(this), best, who = Handle(&figure)] {
        if (self) std::erase(self->occupied, std::pair(best, who));
    }));
    return best->Position();
}

// ---- around it ----

void RadiusInteractionPositions::Describe(Fields& fields) {
    FIELDS(radius);
    // GetAllInteractionPositions() divides by this, so it must not be 0.
    FIELD(totalPositionsTries, AtLeast(1));
}

std::optional<Vector3> RadiusInteractionPositions::GetBestInteractionPosition(Vector3 from) {
    // The direction is flat, so the place has the owner's height. For an owner at the origin, a
    // radius of 1 and a figure at (3, 2, 4), it is (0.6, 0, 0.8).
    return Owner().Position() + OnGround(from - Owner().Position()).Normalized() * radius;
}

std::vector<Vector3> RadiusInteractionPositions::GetAllInteractionPositions() {
    std::vector<Vector3> all;
    const int step = 360 / totalPositionsTries;  // whole degrees
    for (int i = 0; i < totalPositionsTries; ++i) {
        all.push_back(Owner().Position() + Around(Owner(), static_cast<float>(i * step)) * radius);
    }
    return all;
}

void NearestOnNavMeshPositions::Describe(Fields& fields) {
    FIELDS(centerOffset, stepSize, stepCount);
    FIELD(totalPositionsTries, AtLeast(1));
    FIELDS(areas);
}

// Tries points outwards and stops at the first with ground nearby: by default at 2.4, 2.9, 3.4 and
// 3.9 from the owner, all at height 0.
std::optional<Vector3> NearestOnNavMeshPositions::Along(Vector3 direction) const {
    for (int i = 0; i < stepCount; ++i) {
        const Vector3 tried = OnGround(Owner().Position() + direction * (centerOffset + i * stepSize));
        if (auto found = NavMesh::Get().Nearest(tried, 0.2f, areas)) return found;
    }
    return {};
}

std::optional<Vector3> NearestOnNavMeshPositions::GetBestInteractionPosition(Vector3 from) {
    return Along(OnGround(from - Owner().Position()).Normalized());
}

std::vector<Vector3> NearestOnNavMeshPositions::GetAllInteractionPositions() {
    std::vector<Vector3> all;
    for (int i = 0; i < totalPositionsTries; ++i) {
        // Directions without ground are left out, so there may be fewer places than tries.
        if (auto found = Along(Around(Owner(), i * 360.0f / totalPositionsTries))) all.push_back(*found);
    }
    return all;
}

}  // namespace dawn

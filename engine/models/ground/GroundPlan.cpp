#include "engine/models/ground/GroundPlan.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Frame2D.h"
#include "engine/models/ground/PaintedGround.h"

namespace dawn {

namespace {

Rect RectAround(const std::vector<Vector2>& points, float reach) {
    Frame2D frame;
    for (Vector2 point : points) frame.Add(point);
    return {frame.low.x - reach, frame.low.y - reach, frame.Size().x + 2 * reach, frame.Size().y + 2 * reach};
}

// Steps are short, so that a part of it is all that lies near a place.
bool Touches(const std::vector<Vector2>& points, float reach, const Rect& area) {
    for (size_t i = 1; i < points.size(); ++i) {
        if (RectAround({points[i - 1], points[i]}, reach).Overlaps(area)) return true;
    }
    return false;
}

}  // namespace

Color GroundPlan::At(Vector2 place) const { return PaintedGround(*this).At(place); }

GroundPlan GroundPlan::Near(Rect area) const {
    if (repeats > 0) return *this;
    constexpr float Edges = 3,
                    PerMetre = 2;  // pavements, crossings and ragged edges; metres that a metre of wall hides
    float reach = Edges;
    for (const Patch& patch : patches) reach = std::max(reach, Edges + patch.height * PerMetre);
    const Rect wide{area.x - reach, area.y - reach, area.width + 2 * reach, area.height + 2 * reach};
    GroundPlan near{.kind = kind, .road = road};
    for (const Patch& patch : patches) {
        const float hidden = std::max(-patch.height, 0.0f) * PerMetre;
        // How far away raised ground is shows everywhere around it.
        const bool isNear =
            patch.height > 0 ||
            (patch.IsBand()
                 ? Touches(patch.points, patch.width / 2 + hidden, wide)
                 : RectAround({patch.at}, std::max(patch.size.x, patch.size.y) * 0.71f + 2 * hidden).Overlaps(wide));
        if (isNear) near.patches.push_back(patch);
    }
    for (const Road& road : roads) {
        if (Touches(road.points, road.width / 2, wide)) near.roads.push_back(road);
    }
    return near;
}

void GroundPlan::Road::Describe(Fields& fields) { FIELDS(points, width, isMarked); }
void GroundPlan::Patch::Describe(Fields& fields) {
    FIELDS(at, size, kind, isRound, turn, points, width, height, cliff);
}

}  // namespace dawn

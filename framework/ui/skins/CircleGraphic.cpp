/*
 * Draws an ellipse that fills its rectangle, as a mesh built anew at each Draw. Depending on the
 * mode, the mesh covers the inside, a rim of edgeThickness, or what the ellipse leaves free in the
 * rectangle's corners.
 */
#include "framework/ui/skins/CircleGraphic.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"

namespace dawn {

namespace {

constexpr float Radians = 0.017453292f;

// The angle is in radians and starts at the right. The inset shortens both radii by the same
// amount.
Vector2 OnEllipse(const Rect& rect, float angle, float inset = 0) {
    const Vector2 center = rect.Center();
    return {center.x + (rect.width / 2 - inset) * Cos(angle), center.y + (rect.height / 2 - inset) * Sin(angle)};
}

}  // namespace

FlatMesh CircleGraphic::BuildMesh(const Rect& rect, Color tint) const {
    FlatMesh mesh;
    auto add = [&](Vector2 point) { mesh.vertices.push_back({point, tint, {}}); };
    auto triangle = [&](size_t a, size_t b, size_t c) {
        for (size_t index : {a, b, c}) mesh.indices.push_back(static_cast<uint16_t>(index));
    };
    // Fewer than three points would enclose no area.
    const size_t count = static_cast<size_t>(std::max(3, detail));
    const float step = 360.0f / static_cast<float>(count) * Radians;

    if (mode == CircleMode::FillInside) {
        add(rect.Center());
        for (size_t i = 0; i < count; ++i) add(OnEllipse(rect, static_cast<float>(i) * step));
        for (size_t i = 1; i < count; ++i) triangle(i + 1, i, 0);
        // The centre is vertex 0 and the rim has 1 to count, so the last point must be joined to
        // the first by hand.
        triangle(1, count, 0);
    } else if (mode == CircleMode::Edge) {
        // Points come in pairs: the outer one of pair i has index 2 * i, the inner one 2 * i + 1.
        // Two triangles fill the gap between neighbouring pairs.
        for (size_t i = 0; i < count; ++i) {
            add(OnEllipse(rect, static_cast<float>(i) * step));
            add(OnEllipse(rect, static_cast<float>(i) * step, edgeThickness));
        }
        for (size_t i = 1; i < count; ++i) {
            triangle(2 * i, 2 * i - 2, 2 * i - 1);
            triangle(2 * i, 2 * i - 1, 2 * i + 1);
        }
        triangle(0, 2 * count - 2, 2 * count - 1);
        triangle(0, 2 * count - 1, 1);
    } else {
        // Each quarter is joined to its corner.
        const size_t quarter = (static_cast<size_t>(detail) + 3) / 4;
        const float quarterStep = 360.0f / static_cast<float>(4 * quarter) * Radians;
        add({rect.Right(), rect.Top()});
        add({rect.x, rect.Top()});
        add({rect.x, rect.y});
        add({rect.Right(), rect.y});
        // The corners were added in the order in which the angle passes them, from the upper right
        // on, so corner and quarter share a number. Neighbouring quarters each add their common
        // point. With 3 steps that makes 4 corners and 16 points, joined to 12 triangles.
        for (size_t corner = 0; corner < 4; ++corner) {
            for (size_t i = 0; i <= quarter; ++i) {
                add(OnEllipse(rect, static_cast<float>(corner * quarter + i) * quarterStep));
                if (i > 0) triangle(corner, mesh.vertices.size() - 2, mesh.vertices.size() - 1);
            }
        }
    }
    return mesh;
}

void CircleGraphic::Draw(Painter& painter, const Placed& place, Color tint) const {
    const FlatMesh mesh = BuildMesh(place.rect, tint);
    painter.DrawMesh(place, mesh.vertices, mesh.indices, nullptr);
}

void CircleGraphic::Describe(Fields& fields) {
    Graphic::Describe(fields);
    FIELDS(detail, mode, edgeThickness);
}

}  // namespace dawn

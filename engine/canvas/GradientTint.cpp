#include "engine/canvas/GradientTint.h"

#include <cmath>

#include "engine/base/Fields.h"

namespace dawn {

float GradientColors::ShareAt(const Rect& rect, Vector2 point) const {
    Vector2 way{Cos(angle * DegreesToRadians), Sin(angle * DegreesToRadians)};
    if (!ignoreRatio) {
        way.x *= rect.height / rect.width;
        const float length = way.Length();
        way = length > 0.00001f ? way / length : Vector2();
    }
    const float share = (point.x - rect.x) / rect.width * way.y + (point.y - rect.y) / rect.height * way.x;
    return share - 0.5f * (way.x + way.y) + 0.5f;
}

Color GradientColors::At(const Rect& rect, Vector2 point) const { return gradient.At(Clamp01(ShareAt(rect, point))); }

std::optional<Vector2> PointOn(const Placed& place, Vector2 canvasPoint) {
    const Vector2 &right = place.right, &up = place.up, way = canvasPoint - place.pivot;
    const float area = right.x * up.y - right.y * up.x;
    if (area == 0) return std::nullopt;
    return Vector2{(way.x * up.y - way.y * up.x) / area, (right.x * way.y - right.y * way.x) / area};
}

void GradientTint::Describe(Fields& fields) { FIELDS(gradient, angle, ignoreRatio); }

}  // namespace dawn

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

void GradientTint::Describe(Fields& fields) { FIELDS(gradient, angle, ignoreRatio); }

}  // namespace dawn

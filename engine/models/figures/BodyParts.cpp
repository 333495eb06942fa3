/*
 * Turns simple shapes into `BodyPart` records, stretched, turned and moved by the placement last
 * set. The axes hold the turn and the stretch together, so directions go through `Turn` alone and
 * points through `Put`, which adds the offset. Records are appended to `all` in the order of the
 * calls.
 */
#include "engine/models/figures/BodyParts.h"

#include <cmath>

namespace dawn {

std::vector<Vector3> BodyPart::Corners() const {
    std::vector<Vector3> corners;
    if (kind == Kind::Box) {
        for (float x : {-1.0f, 1.0f}) {
            for (float y : {-1.0f, 1.0f}) {
                for (float z : {-1.0f, 1.0f}) corners.push_back(middle + right * x + up * y + ahead * z);
            }
        }
        return corners;
    }
    constexpr float Slant = 0.70710678f;
    constexpr Vector2 around[] = {{1, 0},  {Slant, Slant},   {0, 1},  {-Slant, Slant},
                                  {-1, 0}, {-Slant, -Slant}, {0, -1}, {Slant, -Slant}};
    const auto add = [&](float radius, float height) {
        for (Vector2 p : around) corners.push_back(middle + up * height + (right * p.x + ahead * p.y) * radius);
    };
    if (kind == Kind::Ball) {
        corners = {middle - up, middle + up};
        // At a height of 0.707, a ball of radius 1 has a cross-section of radius sqrt(1 - 0.5) =
        // 0.707.
        for (float height : {-Slant, 0.0f, Slant}) add(std::sqrt(1 - height * height), height);
    } else {
        add(radius, 0);
        add(endRadius, kind == Kind::Cone ? 1 : 0);
    }
    return corners;
}

// Replaces the former placement instead of adding to it. The stretch acts along the shape's own
// axes before the turn, and `at` is not stretched.
void BodyParts::Place(Vector3 at, Quaternion turned, Vector3 grown) {
    offset = at;
    right = turned * Vector3{grown.x, 0, 0};
    up = turned * Vector3{0, grown.y, 0};
    ahead = turned * Vector3{0, 0, grown.z};
}

void BodyParts::AddBall(Vector3 middle, Vector3 radii, Color color) {
    all.push_back({.middle = Put(middle),
                   .right = right * radii.x,
                   .up = up * radii.y,
                   .ahead = ahead * radii.z,
                   .color = color});
}

void BodyParts::AddLimb(Vector3 from, Vector3 to, float radius, float endRadius, Color color) {
    AddBall(from, Vector3{1, 1, 1} * radius, color);
    AddBall(to, Vector3{1, 1, 1} * endRadius, color);
    const Vector3 way = to - from;
    // Both balls are already in, so a limb shorter than 0.1 mm still shows; a cone of no length
    // would have no direction to normalize.
    if (way.SquaredLength() < 1e-8f) return;
    const Vector3 along = way.Normalized();
    // The cross product with the upright axis shrinks to nothing for an upright limb, so there the
    // x axis takes its place.
    const Vector3 aside = Cross(along, std::abs(along.y) > 0.9f ? Vector3{1, 0, 0} : Vector3{0, 1, 0}).Normalized();
    all.push_back({.kind = BodyPart::Kind::Cone,
                   .middle = Put(from),
                   .right = Turn(aside),
                   .up = Turn(way),
                   .ahead = Turn(Cross(along, aside)),
                   .radius = radius,
                   .endRadius = endRadius,
                   .color = color});
}

void BodyParts::AddTurned(Vector3 at, std::span<const Vector2> outline, Color color) {
    for (size_t i = 0; i + 1 < outline.size(); ++i) {
        Vector2 low = outline[i], high = outline[i + 1];
        BodyPart shape{.kind = BodyPart::Kind::Cone, .right = right, .ahead = ahead, .color = color};
        if (std::abs(high.y - low.y) < 1e-4f) {
            shape.kind = BodyPart::Kind::Ring;
            // Has to be read before the swap, which puts the wider radius first, as a ring's
            // outside.
            shape.isTurned = high.x > low.x;
            if (high.x > low.x) std::swap(low, high);
            shape.up = up;
        } else {
            // An outline that runs down is the inside of a wall. From {0.15, 0.26} to {0.13,
            // 0.24}, it is marked as turned and swapped, which gives a cone 0.02 high that starts
            // at 0.24.
            shape.isTurned = high.y < low.y;
            if (shape.isTurned) std::swap(low, high);
            shape.up = up * (high.y - low.y);
        }
        shape.middle = Put(at + Vector3{0, low.y, 0});
        shape.radius = low.x;
        shape.endRadius = high.x;
        all.push_back(shape);
    }
}

void BodyParts::AddBox(Vector3 at, Vector3 size, Color color) {
    all.push_back({.kind = BodyPart::Kind::Box,
                   .middle = Put(at),
                   .right = right * (size.x / 2),
                   .up = up * (size.y / 2),
                   .ahead = ahead * (size.z / 2),
                   .color = color});
}

}  // namespace dawn

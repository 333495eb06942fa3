/*
 * Builds boxes and capsules in world space, finds where a ray enters them and how deep two of them
 * overlap. Both factories store a world-aligned frame beside the exact shape, and OverlapWith
 * compares the frames first, so that distant pairs cost little. With a capsule, an overlap comes
 * down to the point of its line nearest to the other shape; two boxes are searched for a direction
 * that separates them. A ball is a capsule with equal ends, a line without direction, so the code
 * for lines handles that case before it divides by a length.
 */
#include "engine/physics/Shape.h"

#include <algorithm>

namespace dawn {

namespace {

constexpr float Tiny = 1e-6f;

float& Part(Vector3& v, int i) { return i == 0 ? v.x : i == 1 ? v.y : v.z; }
float Part(const Vector3& v, int i) { return i == 0 ? v.x : i == 1 ? v.y : v.z; }

// Solves the quadratic for a direction of length 1. With the origin 10 before the centre and
// radius 1, b is -10, c is 99 and root is 1, which gives 9. A negative c means that the ray begins
// inside, a positive b that it moves away.
std::optional<float> EnterBall(const Ray& ray, Vector3 center, float radius) {
    const Vector3 toRay = ray.origin - center;
    const float b = Dot(toRay, ray.direction), c = Dot(toRay, toRay) - radius * radius;
    const float root = b * b - c;
    if (c < 0 || b > 0 || root < 0) return {};
    return -b - std::sqrt(root);
}

// Where two lines come nearest, as shares of their lengths.
std::pair<float, float> NearestShares(Vector3 from1, Vector3 to1, Vector3 from2, Vector3 to2) {
    const Vector3 d1 = to1 - from1, d2 = to2 - from2, r = from1 - from2;
    const float a = Dot(d1, d1), e = Dot(d2, d2), f = Dot(d2, r), c = Dot(d1, r), b = Dot(d1, d2);
    // Both a and e are squared lengths, so a line shorter than 0.001 counts as a point. Cast
    // relies on this when it passes one point as both ends.
    if (a < Tiny) return {0, e < Tiny ? 0 : Clamp01(f / e)};
    if (e < Tiny) return {Clamp01(-c / a), 0};
    const float parallel = a * e - b * b;
    // On parallel lines the divisor vanishes, so the search starts from the middle.
    float s = parallel > Tiny ? Clamp01((b * f - c * e) / parallel) : 0.5f;
    const float t = Clamp01((b * s + f) / e);
    // Clamping t may have moved the best place on the first line. For (0,0)-(10,0) and
    // (4,1)-(8,5), s begins at 0.3, t is cut from -0.25 to 0, and s becomes 0.4.
    s = Clamp01((b * t - c) / a);
    return {s, t};
}

}  // namespace

Shape Shape::Box(Vector3 center, Quaternion rotation, Vector3 extents) {
    Shape shape;
    shape.isBox = true;
    shape.center = center;
    shape.extents = extents;
    shape.axes = {rotation * Vector3{1, 0, 0}, rotation * Vector3{0, 1, 0}, rotation * Vector3{0, 0, 1}};
    // ReachAlong reads the axes and extents, so both are set by now. Extents are half sizes: with
    // 1 on each axis and a turn of 45 degrees around y, the reach along x is 0.707 + 0.707 =
    // 1.414.
    const Vector3 reach{shape.ReachAlong({1, 0, 0}), shape.ReachAlong({0, 1, 0}), shape.ReachAlong({0, 0, 1})};
    shape.frame = {center, reach};
    return shape;
}

Shape Shape::Capsule(Vector3 from, Vector3 to, float radius) {
    Shape shape;
    shape.from = from;
    shape.to = to;
    shape.center = (from + to) * 0.5f;
    shape.radius = radius;
    const Vector3 half = (to - from) * 0.5f;
    shape.frame = {shape.center, {std::abs(half.x) + radius, std::abs(half.y) + radius, std::abs(half.z) + radius}};
    return shape;
}

// The result is a distance only if the axis has length 1.
float Shape::ReachAlong(Vector3 axis) const {
    float reach = 0;
    for (int i = 0; i < 3; ++i) reach += std::abs(Dot(axes[i], axis)) * Part(extents, i);
    return reach;
}

std::optional<Shape::Hit> Shape::Cast(const Ray& ray) const {
    if (isBox) {
        // The ray is in the box while it is between all three pairs of faces, so from the last
        // entry to the first exit.
        float enter = -INFINITY, leave = INFINITY;
        Vector3 normal;
        for (int i = 0; i < 3; ++i) {
            const float start = Dot(ray.origin - center, axes[i]), speed = Dot(ray.direction, axes[i]);
            const float reach = Part(extents, i);
            // A ray along these faces never crosses them, and dividing by its speed would fail: it
            // is between them for good or not at all.
            if (std::abs(speed) < Tiny) {
                if (std::abs(start) > reach) return {};
                continue;
            }
            // Moving up an axis, the ray meets the lower face first. From -10 at speed 1 with
            // reach 2, near is 8 and far is 12.
            const float side = speed > 0 ? -1.0f : 1.0f;
            const float near = (side * reach - start) / speed, far = (-side * reach - start) / speed;
            if (near > enter) {
                enter = near;
                normal = axes[i] * side;
            }
            leave = std::min(leave, far);
        }
        if (enter < 0 || enter > leave) return {};
        return Hit{enter, normal};
    }

    // The nearest of the two ends and the tube between them.
    std::optional<float> best = EnterBall(ray, from, radius);
    if (from == to) return best ? std::optional(Hit{*best, (ray.At(*best) - from) / radius}) : std::nullopt;
    const auto [share, unused] = NearestShares(from, to, ray.origin, ray.origin);
    // EnterBall only notices an origin inside its own ball. From inside the tube, a ray towards an
    // end would otherwise report a hit there.
    if (Distance(Lerp(from, to, share), ray.origin) < radius) return {};
    if (auto other = EnterBall(ray, to, radius); other && (!best || *other < *best)) best = other;
    const Vector3 along = (to - from).Normalized(), start = ray.origin - from;
    // Without the parts along the line, the tube is a circle and the ray a line in a plane.
    const Vector3 across = ray.direction - along * Dot(ray.direction, along),
                  startAcross = start - along * Dot(start, along);
    const float a = Dot(across, across), b = Dot(across, startAcross);
    const float root = b * b - a * (Dot(startAcross, startAcross) - radius * radius);
    // When a is tiny the ray runs along the tube and can only enter by an end.
    if (a > Tiny && root >= 0) {
        const float distance = (-b - std::sqrt(root)) / a;
        // The quadratic knows an endless tube; beyond the ends the balls decide.
        const float height = Dot(start + ray.direction * distance, along);
        if (distance >= 0 && height >= 0 && height <= Distance(from, to) && (!best || distance < *best))
            best = distance;
    }
    if (!best) return {};
    const Vector3 point = ray.At(*best);
    const auto [place, alsoUnused] = NearestShares(from, to, point, point);
    return Hit{*best, (point - Lerp(from, to, place)).Normalized()};
}

Shape::Nearest Shape::NearestTo(Vector3 point) const {
    const Vector3 offset = point - center;
    Vector3 local{Dot(offset, axes[0]), Dot(offset, axes[1]), Dot(offset, axes[2])}, outside;
    float shallowest = -INFINITY;
    int side = 0;
    for (int i = 0; i < 3; ++i) {
        // Below 0 between the two faces of this axis, above 0 beyond one of them.
        const float past = std::abs(Part(local, i)) - Part(extents, i);
        if (past > 0) Part(outside, i) = Part(local, i) > 0 ? past : -past;
        if (past > shallowest) {
            shallowest = past;
            side = i;
        }
    }
    // Inside, the nearest face is the one with the largest value below 0. For extents of 1 and the
    // local point (0.9, 0, 0) that is -0.1, with the normal along x.
    if (shallowest <= 0) return {shallowest, axes[side] * (Part(local, side) < 0 ? -1.0f : 1.0f)};
    const float distance = outside.Length();
    return {distance, (axes[0] * outside.x + axes[1] * outside.y + axes[2] * outside.z) / std::max(distance, Tiny)};
}

Vector3 Shape::LinePointNearestTo(const Shape& other) const {
    if (from == to) return from;
    if (!other.isBox) return Lerp(from, to, NearestShares(from, to, other.from, other.to).first);
    // The distance to a box has one lowest place along a line.
    float low = 0, high = 1;
    // Each round drops a third, so 24 rounds leave about 0.00006 of the line.
    for (int i = 0; i < 24; ++i) {
        const float a = low + (high - low) / 3, b = high - (high - low) / 3;
        if (other.NearestTo(Lerp(from, to, a)).distance <= other.NearestTo(Lerp(from, to, b)).distance) high = b;
        else low = a;
    }
    return Lerp(from, to, (low + high) / 2);
}

Vector3 Shape::TouchingPoint(const Shape& other) const {
    // In the middle of the corners that are inside the other.
    Vector3 sum;
    int count = 0;
    for (const auto& [box, around] : {std::pair{this, &other}, std::pair{&other, this}}) {
        for (int i = 0; i < 8; ++i) {
            const Vector3 corner = box->center + box->axes[0] * (i & 1 ? box->extents.x : -box->extents.x) +
                                   box->axes[1] * (i & 2 ? box->extents.y : -box->extents.y) +
                                   box->axes[2] * (i & 4 ? box->extents.z : -box->extents.z);
            // The tolerance lets corners count that merely rest on a face.
            if (around->NearestTo(corner).distance > 0.01f) continue;
            sum += corner;
            ++count;
        }
    }
    if (count > 0) return sum / static_cast<float>(count);
    // Only edges cross: in the middle of what the frames share.
    const Vector3 low{std::max(frame.Min().x, other.frame.Min().x), std::max(frame.Min().y, other.frame.Min().y),
                      std::max(frame.Min().z, other.frame.Min().z)};
    const Vector3 high{std::min(frame.Max().x, other.frame.Max().x), std::min(frame.Max().y, other.frame.Max().y),
                       std::min(frame.Max().z, other.frame.Max().z)};
    return (low + high) * 0.5f;
}

std::optional<Shape::Overlap> Shape::OverlapWith(const Shape& other) const {
    const Vector3 apart = frame.center - other.frame.center, reach = frame.extents + other.frame.extents;
    if (std::abs(apart.x) > reach.x || std::abs(apart.y) > reach.y || std::abs(apart.z) > reach.z) return {};

    // Only the capsule's side is written out, and its way out is the opposite of the box's.
    if (isBox && !other.isBox) {
        std::optional<Overlap> overlap = other.OverlapWith(*this);
        if (overlap) overlap->normal = -overlap->normal;
        return overlap;
    }
    if (!isBox) {
        const Vector3 mine = LinePointNearestTo(other);
        Nearest nearest;
        if (other.isBox) {
            nearest = other.NearestTo(mine);
        } else {
            const Vector3 way = mine - other.LinePointNearestTo(*this);
            // Where the lines cross there is no direction between them, so up is taken.
            nearest = {way.Length() - other.radius, way.Length() > Tiny ? way.Normalized() : Vector3{0, 1, 0}};
        }
        // A ball of radius 0.5 at x 1.4 beside a box that ends at 1 has distance 0.4 and depth
        // 0.1. The point is at 0.95, halfway between 0.9 and 1.
        const float depth = radius - nearest.distance;
        if (depth < 0) return {};
        return Overlap{nearest.normal, depth, mine - nearest.normal * (radius - depth / 2)};
    }

    // Two boxes are apart if they are along one of these directions.
    Overlap least{{}, INFINITY, {}};
    const auto isApartAlong = [&](Vector3 axis) {
        const float length = axis.Length();
        // The cross product of parallel edges is almost 0 and gives no direction.
        if (length < 1e-3f) return false;
        axis = axis / length;
        const float distance = Dot(center - other.center, axis);
        const float depth = ReachAlong(axis) + other.ReachAlong(axis) - std::abs(distance);
        // A later direction must win by a margin, so that near ties stay with the faces, which are
        // tried first. The sign makes the normal point from the other box to this one.
        if (depth < least.depth - 1e-4f) least = {distance < 0 ? -axis : axis, depth, {}};
        return depth < 0;
    };
    for (const Vector3& axis : axes)
        if (isApartAlong(axis)) return {};
    for (const Vector3& axis : other.axes)
        if (isApartAlong(axis)) return {};
    // Boxes can be apart with only an edge facing an edge, which no face direction shows.
    for (const Vector3& a : axes) {
        for (const Vector3& b : other.axes)
            if (isApartAlong(Cross(a, b))) return {};
    }
    least.point = TouchingPoint(other);
    return least;
}

}  // namespace dawn

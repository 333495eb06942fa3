#pragma once

#include <array>
#include <optional>

#include "engine/base/Math.h"

namespace dawn {

// A box in any position, or all that lies within a distance of a line: a ball, a capsule.
class Shape {
public:
    static Shape Box(Vector3 center, Quaternion rotation, Vector3 extents);
    static Shape Ball(Vector3 center, float radius) { return Capsule(center, center, radius); }
    static Shape Capsule(Vector3 from, Vector3 to, float radius);

    // The box around it along the world's axes.
    const Bounds& Frame() const { return frame; }

    struct Hit {
        float distance;
        Vector3 normal;
    };
    // Finds where a ray enters. Gives none when it misses or begins inside.
    std::optional<Hit> Cast(const Ray& ray) const;

    struct Overlap {
        Vector3 normal;  // the shortest way out for this shape
        float depth;
        Vector3 point;  // in the middle of what they share
    };
    std::optional<Overlap> OverlapWith(const Shape& other) const;

private:
    struct Nearest {
        float distance;  // below 0 inside
        Vector3 normal;  // from the surface to the point
    };
    Nearest NearestTo(Vector3 point) const;  // for boxes
    // The point of the line that comes nearest to the other shape, or lies deepest in it.
    Vector3 LinePointNearestTo(const Shape& other) const;
    Vector3 TouchingPoint(const Shape& other) const;  // of two boxes
    float ReachAlong(Vector3 axis) const;             // of a box from its centre

    bool isBox = false;
    Vector3 center;
    std::array<Vector3, 3> axes;  // of a box
    Vector3 extents;
    Vector3 from, to;  // of a capsule
    float radius = 0;
    Bounds frame;
};

}  // namespace dawn

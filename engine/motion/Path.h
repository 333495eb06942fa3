#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/base/Math.h"

namespace dawn {

class Fields;

// What lies beyond the end of a path.
#define PATH_ENDS(X) X(Loop, 0) X(Reverse, 1) X(Stop, 2)
NAMED_ENUM(PathEnd, int32_t, PATH_ENDS)

// A line through the world, walked by the distance travelled on it.
class Path {
public:
    Path() = default;
    // A path that leads straight from point to point.
    explicit Path(std::vector<Vector3> corners);
    // A smooth curve through all points.
    static Path Through(const std::vector<Vector3>& points);

    float Length() const { return distances.empty() ? 0 : distances.back(); }
    Vector3 PointAt(float distance, PathEnd end = PathEnd::Stop) const;
    Vector3 DirectionAt(float distance, PathEnd end = PathEnd::Stop) const;
    // Gives the rotation that looks along the path, upright.
    Quaternion RotationAt(float distance, PathEnd end = PathEnd::Stop) const;

private:
    struct Place {
        size_t next;  // the corner ahead
        float share;  // of the way to it
    };
    Place Find(float distance, PathEnd end) const;

    std::vector<Vector3> corners;
    std::vector<float> distances;
};

// A path drawn by designers: from each point to the next but two, bent by the two between them.
struct BezierPath {
    std::vector<Vector3> points;  // point, control, control, point, control, control, point ...

    Path ToPath() const;
    void Describe(Fields& fields);
};

}  // namespace dawn

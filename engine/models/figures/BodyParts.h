#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Math.h"

namespace dawn {

// A part of a figure, as it is: round things stay round however near one looks.
struct BodyPart {
    enum class Kind : uint8_t { Ball, Cone, Ring, Box };
    Kind kind = Kind::Ball;
    // Whether one looks into a cone, or sees a ring from below.
    bool isTurned = false;
    Vector3 middle;  // of a cone, that of its lower end
    // The ways from its middle to the surface of a ball or a box; of a cone, `up` leads to its other end, and the
    // others are as long as a radius of 1.
    Vector3 right, up, ahead;
    float radius = 1, endRadius = 1;  // of a cone at both ends, of a ring outside and inside
    Color color;

    // Some places on its surface, by which its size can be told.
    std::vector<Vector3> Corners() const;
};

// Puts figures together from such parts, in metres.
class BodyParts {
public:
    std::vector<BodyPart> all;

    // All that is added from now on is stretched, turned about the middle and moved.
    void Place(Vector3 at, Quaternion turned, Vector3 grown = {1, 1, 1});

    void AddBall(Vector3 middle, Vector3 radii, Color color);
    // Adds a bone that leads from one ball to another.
    void AddLimb(Vector3 from, Vector3 to, float radius, float endRadius, Color color);
    // Adds what is turned about an upright axis: each x is a radius and each y its height, from the bottom to the top.
    void AddTurned(Vector3 at, std::span<const Vector2> outline, Color color);
    // Adds a box, of which `at` is the middle.
    void AddBox(Vector3 at, Vector3 size, Color color);

private:
    Vector3 Turn(Vector3 way) const { return right * way.x + up * way.y + ahead * way.z; }
    Vector3 Put(Vector3 p) const { return offset + Turn(p); }

    Vector3 offset, right{1, 0, 0}, up{0, 1, 0}, ahead{0, 0, 1};
};

}  // namespace dawn

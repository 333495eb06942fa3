#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/models/Surface.h"

namespace dawn {

// A solid thing made of coloured faces, in metres around the middle of the ground that it stands on. Whoever draws it
// adds the light.
class Mesh {
public:
    struct Triangle {
        std::array<Vector3, 3> corners;
        Color color;
        Color light;  // what it shines with in the dark; clear for most
        Surface surface = Surface::Plain;
        // A round thing says which way it faces at each corner, so that its edges don't show.
        bool isRound = false;
        std::array<Vector3, 3> normals{};
    };
    std::vector<Triangle> triangles;

    // The surface of all that is added from now on, but for the tops of boxes and drums.
    Surface surface = Surface::Plain;

    // All that is added from now on is stretched, turned about the middle and moved.
    void Place(Vector3 at, float turnedBy = 0) { Place(at, Quaternion::AngleAxis(turnedBy, {0, 1, 0})); }
    void Place(Vector3 at, Quaternion turned, Vector3 grown = {1, 1, 1});

    void AddTriangle(Vector3 a, Vector3 b, Vector3 c, Color color, Color light = {});
    void AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color, Color light = {});
    // Add a box, of which `at` is the middle of the bottom.
    void AddBox(Vector3 at, Vector3 size, Color color, Color top);
    void AddBox(Vector3 at, Vector3 size, Color color) { AddBox(at, size, color, color); }
    // Adds something round, with another radius at the top where one is given: 0 makes a cone.
    void AddDrum(Vector3 at, float radius, float height, Color color, Color top, float topRadius = -1, int sides = 28);
    void AddDome(Vector3 at, float radius, float height, Color color);
    // Adds a beam from one point to another.
    void AddBeam(Vector3 from, Vector3 to, float thickness, Color color);
    // Adds a roof with two slopes, whose ridge runs along x or z, whichever is longer.
    void AddGable(Vector3 at, Vector3 size, Color roof, Color walls);
    void AddPyramid(Vector3 at, Vector3 size, Color color);
    // These are round things without edges, in so many sides.
    void AddBall(Vector3 middle, Vector3 radii, Color color, int sides);
    // Adds a bone that leads from one ball to another.
    void AddLimb(Vector3 from, Vector3 to, float radius, float endRadius, Color color, int sides);
    // Adds what is turned about an upright axis: each x is a radius and each y its height, from the bottom to the top.
    void AddTurned(Vector3 at, std::span<const Vector2> outline, Color color, int sides);
    // Adds a stone: a ball pushed out of shape.
    void AddRock(Vector3 at, Vector3 size, Color color, uint32_t seed);

private:
    Vector3 Put(Vector3 p) const {
        return offset + right * (p.x * grown.x) + up * (p.y * grown.y) + ahead * (p.z * grown.z);
    }
    struct Corner {
        Vector3 at, normal;
    };
    // Joins rings of so many corners, each with the next.
    void AddRings(std::span<Corner> corners, int sides, Color color);

    Vector3 offset, right{1, 0, 0}, up{0, 1, 0}, ahead{0, 0, 1}, grown{1, 1, 1};
};

// A colour made lighter (above 1) or darker.
constexpr Color Shade(Color color, float by) { return {color.r * by, color.g * by, color.b * by, color.a}; }

}  // namespace dawn

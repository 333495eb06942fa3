#pragma once

#include <array>
#include <cstdint>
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
    };
    std::vector<Triangle> triangles;

    // Of all that is added from now on, but for the tops of boxes and drums.
    Surface surface = Surface::Plain;

    // All that is added from now on is turned about the middle and moved.
    void Place(Vector3 at, float turnedBy = 0);

    void AddTriangle(Vector3 a, Vector3 b, Vector3 c, Color color, Color light = {});
    void AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color, Color light = {});
    // By the middle of its bottom.
    void AddBox(Vector3 at, Vector3 size, Color color, Color top);
    void AddBox(Vector3 at, Vector3 size, Color color) { AddBox(at, size, color, color); }
    // Round, with another radius at the top: 0 makes a cone.
    void AddDrum(Vector3 at, float radius, float height, Color color, Color top, float topRadius = -1, int sides = 28);
    void AddDome(Vector3 at, float radius, float height, Color color);
    // From one point to another.
    void AddBeam(Vector3 from, Vector3 to, float thickness, Color color);
    // With its ridge along x or z, whichever is longer.
    void AddGable(Vector3 at, Vector3 size, Color roof, Color walls);
    void AddPyramid(Vector3 at, Vector3 size, Color color);
    // A stone: a ball pushed out of shape.
    void AddRock(Vector3 at, Vector3 size, Color color, uint32_t seed);

private:
    Vector3 offset;
    float turnCos = 1, turnSin = 0;
};

// A colour made lighter (above 1) or darker.
constexpr Color Shade(Color color, float by) { return {color.r * by, color.g * by, color.b * by, color.a}; }

}  // namespace dawn

/*
 * Builds solid shapes as a flat list of coloured triangles. Place sets a frame of offset, turned
 * axes and stretch, and what is added later is laid out in local coordinates and passed through
 * Put once, on its way into `triangles`. Flat shapes reach it through AddQuad and AddTriangle.
 * Round ones gather rings of corners with normals and hand them to AddRings, which places both.
 * The current `surface` is stamped on each triangle as it is added, so Place and `surface` must be
 * set before the shape they are meant for.
 */
#include "engine/models/Mesh.h"

#include <algorithm>
#include <utility>

#include "engine/random/Random.h"

namespace dawn {

// Replaces the whole frame rather than adding to the last one, and leaves triangles already in the
// list where they are. Put stretches along the local axes first, then turns, then moves.
void Mesh::Place(Vector3 at, Quaternion turned, Vector3 stretched) {
    offset = at;
    right = turned * Vector3{1, 0, 0};
    up = turned * Vector3{0, 1, 0};
    ahead = turned * Vector3{0, 0, 1};
    grown = stretched;
}

void Mesh::AddTriangle(Vector3 a, Vector3 b, Vector3 c, Color color, Color light) {
    triangles.push_back({{Put(a), Put(b), Put(c)}, color, light, surface});
}

void Mesh::AddRings(std::span<Corner> corners, int sides, Color color) {
    // Corners are placed in the caller's own storage, so the same corners must not be passed
    // twice. Normals are divided by the stretch instead of multiplied, which keeps them square to
    // a stretched face; no part of `grown` may be zero here.
    for (Corner& corner : corners) {
        const Vector3 n = corner.normal;
        corner = {Put(corner.at),
                  (right * (n.x / grown.x) + up * (n.y / grown.y) + ahead * (n.z / grown.z)).Normalized()};
    }
    // Pushes straight into the list, because AddTriangle would put the corners through the frame a
    // second time.
    auto add = [&](const Corner& a, const Corner& b, const Corner& c) {
        const Vector3 ab = b.at - a.at, bc = c.at - b.at, ca = a.at - c.at;
        // Where a ring shrinks to a point, as at the poles of a ball, one triangle of each pair
        // has an edge of almost no length. Those under 0.00001 long are dropped.
        if (std::min({ab.SquaredLength(), bc.SquaredLength(), ca.SquaredLength()}) < 1e-10f) return;
        triangles.push_back({{a.at, b.at, c.at}, color, {}, surface, true, {a.normal, b.normal, c.normal}});
    };
    const auto count = static_cast<size_t>(sides);
    // Stops at the last ring, which has none after it to join: 24 corners in 8 sides give starts 0
    // and 8, so two bands.
    for (size_t ring = 0; ring + count < corners.size(); ring += count) {
        for (size_t i = 0; i < count; ++i) {
            const size_t next = (i + 1) % count;
            const Corner &a = corners[ring + i], &b = corners[ring + next], &c = corners[ring + count + next],
                         &d = corners[ring + count + i];
            add(a, b, c);
            add(a, c, d);
        }
    }
}

// Points on a circle.
static std::vector<Vector2> Around(int sides) {
    std::vector<Vector2> points;
    for (int i = 0; i < sides; ++i) {
        // The point at a full turn is left out, since it would repeat the first; AddRings wraps
        // round to the first by itself.
        const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
        points.push_back({Cos(angle), Sin(angle)});
    }
    return points;
}

void Mesh::AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color, Color light) {
    AddTriangle(a, b, c, color, light);
    AddTriangle(a, c, d, color, light);
}

void Mesh::AddBox(Vector3 at, Vector3 size, Color color, Color top) {
    const float x = size.x / 2, z = size.z / 2, y0 = at.y, y1 = at.y + size.y;
    // The second number of each Vector2 holds z here. The box gets four walls and a top, but no
    // face underneath.
    const std::array<Vector2, 4> corners{
        Vector2{at.x - x, at.z - z}, {at.x - x, at.z + z}, {at.x + x, at.z + z}, {at.x + x, at.z - z}};
    for (int i = 0; i < 4; ++i) {
        const Vector2 a = corners[i], b = corners[(i + 1) % 4];
        AddQuad({a.x, y0, a.y}, {b.x, y0, b.y}, {b.x, y1, b.y}, {a.x, y1, a.y}, color);
    }
    // The top is plain whatever the walls are made of, and the caller's surface is put back
    // afterwards for the next shape.
    const Surface sides = std::exchange(surface, Surface::Plain);
    AddQuad({corners[0].x, y1, corners[0].y}, {corners[1].x, y1, corners[1].y}, {corners[2].x, y1, corners[2].y},
            {corners[3].x, y1, corners[3].y}, top);
    surface = sides;
}

void Mesh::AddDrum(Vector3 at, float radius, float height, Color color, Color top, float topRadius, int sides) {
    // A negative top radius, which is the default, means straight sides.
    if (topRadius < 0) topRadius = radius;
    const Vector3 tip = at + Vector3{0, height, 0};
    for (int i = 0; i < sides; ++i) {
        const float a = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
        const float b = 2 * Pi * static_cast<float>(i + 1) / static_cast<float>(sides);
        const Vector3 da{Cos(a), 0, Sin(a)}, db{Cos(b), 0, Sin(b)};
        AddQuad(at + da * radius, at + db * radius, tip + db * topRadius, tip + da * topRadius, color);
        // A cone has no lid: with a top radius of 0 the walls already meet at the tip.
        if (topRadius <= 0) continue;
        const Surface around = std::exchange(surface, Surface::Plain);
        AddTriangle(tip, tip + da * topRadius, tip + db * topRadius, top);
        surface = around;
    }
}

void Mesh::AddDome(Vector3 at, float radius, float height, Color color) {
    constexpr int Rings = 8, Sides = 28;
    auto point = [&](int ring, int side) {
        // Runs from 0 at the rim to a quarter turn at the top, so `radius` sets the width and
        // `height` the rise independently.
        const float up = Pi / 2 * static_cast<float>(ring) / Rings;
        const float around = 2 * Pi * static_cast<float>(side) / Sides;
        return at + Vector3{Cos(up) * Cos(around) * radius, Sin(up) * height, Cos(up) * Sin(around) * radius};
    };
    for (int ring = 0; ring < Rings; ++ring) {
        for (int side = 0; side < Sides; ++side) {
            AddQuad(point(ring, side), point(ring, side + 1), point(ring + 1, side + 1), point(ring + 1, side), color);
        }
    }
}

void Mesh::AddBeam(Vector3 from, Vector3 to, float thickness, Color color) {
    const Vector3 along = (to - from).Normalized();
    // The cross product with a parallel axis is zero and gives no direction, so a nearly upright
    // beam is measured against x instead of y. The two ends must differ for `along` to exist.
    const Vector3 aside = Cross(along, std::abs(along.y) > 0.9f ? Vector3{1, 0, 0} : Vector3{0, 1, 0}).Normalized();
    const Vector3 a = aside * (thickness / 2), b = Cross(along, aside) * (thickness / 2);
    // Half the thickness each way along two square directions makes a square section as wide as
    // `thickness`. Only the end at `to` is closed.
    const std::array<Vector3, 4> around{a + b, b - a, -a - b, a - b};
    for (int i = 0; i < 4; ++i) {
        const Vector3 p = around[i], q = around[(i + 1) % 4];
        AddQuad(from + p, from + q, to + q, to + p, color);
    }
    AddQuad(to + around[0], to + around[1], to + around[2], to + around[3], color);
}

void Mesh::AddGable(Vector3 at, Vector3 size, Color roof, Color walls) {
    // A size of 6 by 2 by 4 puts the ridge along x, from -3 to 3 at height 2, with the eaves at z
    // -2 and 2. A square roof also takes x.
    const bool alongX = size.x >= size.z;
    const float length = (alongX ? size.x : size.z) / 2, half = (alongX ? size.z : size.x) / 2;
    auto point = [&](float along, float up, float aside) {
        return at + (alongX ? Vector3{along, up, aside} : Vector3{aside, up, along});
    };
    for (float side : {-1.0f, 1.0f}) {
        AddQuad(point(-length, 0, side * half), point(length, 0, side * half), point(length, size.y, 0),
                point(-length, size.y, 0), roof);
        // Each pass adds one slope and one end wall. The wall is plaster, while the slope keeps
        // the caller's surface.
        const Surface slope = std::exchange(surface, Surface::Plaster);
        AddTriangle(point(side * length, 0, -half), point(side * length, 0, half), point(side * length, size.y, 0),
                    walls);
        surface = slope;
    }
}

void Mesh::AddPyramid(Vector3 at, Vector3 size, Color color) {
    const float x = size.x / 2, z = size.z / 2;
    const std::array<Vector3, 4> corners{at + Vector3{-x, 0, -z}, at + Vector3{-x, 0, z}, at + Vector3{x, 0, z},
                                         at + Vector3{x, 0, -z}};
    for (int i = 0; i < 4; ++i) AddTriangle(corners[i], corners[(i + 1) % 4], at + Vector3{0, size.y, 0}, color);
}

void Mesh::AddBall(Vector3 middle, Vector3 radii, Color color, int sides) {
    const int rings = std::max(3, sides / 2);
    const std::vector<Vector2> around = Around(sides);
    std::vector<Corner> corners;
    for (int ring = 0; ring <= rings; ++ring) {
        const float up = Pi * (static_cast<float>(ring) / static_cast<float>(rings) - 0.5f), high = Sin(up),
                    wide = Cos(up);
        for (Vector2 p : around) {
            // On a stretched ball the normal is not the direction from the middle, so it is
            // divided by the radii where the position is multiplied. No radius may be zero.
            const Vector3 n{wide * p.x, high, wide * p.y};
            corners.push_back({middle + Vector3{n.x * radii.x, n.y * radii.y, n.z * radii.z},
                               Vector3{n.x / radii.x, n.y / radii.y, n.z / radii.z}.Normalized()});
        }
    }
    AddRings(corners, sides, color);
}

void Mesh::AddLimb(Vector3 from, Vector3 to, float radius, float endRadius, Color color, int sides) {
    const Vector3 along = (to - from).Normalized();
    const Vector3 aside = Cross(along, std::abs(along.y) > 0.9f ? Vector3{1, 0, 0} : Vector3{0, 1, 0}).Normalized();
    const Vector3 other = Cross(along, aside);
    const int caps = std::max(1, sides / 4);
    const std::vector<Vector2> around = Around(sides);
    std::vector<Corner> corners;
    for (int ring = -caps; ring <= caps; ++ring) {  // from the tip of one ball to that of the other
        const float up = Pi / 2 * static_cast<float>(ring) / static_cast<float>(caps), high = Sin(up), wide = Cos(up);
        for (bool isEnd : {false, true}) {
            // The middle ring is made twice, once around each end, and the band between those two
            // is the shaft. With 10 sides, `caps` is 2 and there are six rings: three at `from`,
            // then three at `to`.
            if (isEnd ? ring < 0 : ring > 0) continue;
            for (Vector2 p : around) {
                const Vector3 n = (aside * p.x + other * p.y) * wide + along * high;
                corners.push_back({(isEnd ? to : from) + n * (isEnd ? endRadius : radius), n});
            }
        }
    }
    AddRings(corners, sides, color);
}

void Mesh::AddTurned(Vector3 at, std::span<const Vector2> outline, Color color, int sides) {
    const std::vector<Vector2> around = Around(sides);
    for (size_t i = 0; i + 1 < outline.size(); ++i) {
        const Vector2 slope = (outline[i + 1] - outline[i]).Normalized();
        // Each stretch of the outline has its own corners and normals, so it is smooth around the
        // axis but keeps a crease where it meets the next.
        std::vector<Corner> corners;
        for (size_t ring : {i, i + 1}) {
            for (Vector2 p : around) {
                // The normal is the slope turned by a quarter: an upright stretch (0, 1) faces
                // straight out, and one running inwards (-1, 0) faces up. An outline given from
                // top to bottom would face inwards.
                corners.push_back({at + Vector3{p.x * outline[ring].x, outline[ring].y, p.y * outline[ring].x},
                                   {p.x * slope.y, -slope.x, p.y * slope.y}});
            }
        }
        AddRings(corners, sides, color);
    }
}

void Mesh::AddRock(Vector3 at, Vector3 size, Color color, uint32_t seed) {
    constexpr int Rings = 4, Sides = 8;
    std::array<std::array<Vector3, Sides>, Rings + 1> points;
    // The same seed gives the same stone, as long as the number and order of draws below stay as
    // they are.
    Random random(seed);
    for (int ring = 0; ring <= Rings; ++ring) {
        const float up = Pi / 2 * static_cast<float>(ring) / Rings;
        for (int side = 0; side < Sides; ++side) {
            // A shift of at most 0.3 of a step either way keeps neighbouring corners from passing
            // each other.
            const float around = 2 * Pi * (static_cast<float>(side) + random.Float(-0.3f, 0.3f)) / Sides;
            const float out = random.Float(0.75f, 1.1f) * Cos(up);
            points[ring][side] = at + Vector3{Cos(around) * out * size.x / 2, Sin(up) * size.y * random.Float(0.85f, 1),
                                              Sin(around) * out * size.z / 2};
        }
    }
    // Gathers the top ring, whose heights were drawn separately, into one peak. Its draws still
    // count, as the shades below follow them.
    points[Rings].fill(at + Vector3{0, size.y, 0});
    for (int ring = 0; ring < Rings; ++ring) {
        for (int side = 0; side < Sides; ++side) {
            const int next = (side + 1) % Sides;
            AddQuad(points[ring][side], points[ring][next], points[ring + 1][next], points[ring + 1][side],
                    Shade(color, random.Float(0.94f, 1.06f)));
        }
    }
}

}  // namespace dawn

#include "engine/models/Mesh.h"

#include <algorithm>
#include <utility>

#include "engine/random/Random.h"

namespace dawn {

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

void Mesh::AddRound(const std::array<Vector3, 4>& corners, const std::array<Vector3, 4>& normals, Color color) {
    std::array<Vector3, 4> places, facing;
    for (size_t i = 0; i < 4; ++i) {
        places[i] = Put(corners[i]);
        const Vector3 n = normals[i];
        facing[i] = (right * (n.x / grown.x) + up * (n.y / grown.y) + ahead * (n.z / grown.z)).Normalized();
    }
    for (auto [b, c] : {std::pair(1, 2), std::pair(2, 3)}) {
        if ((places[b] - places[0]).SquaredLength() < 1e-10f || (places[c] - places[b]).SquaredLength() < 1e-10f) continue;
        triangles.push_back({{places[0], places[b], places[c]}, color, {}, surface, true, {facing[0], facing[b], facing[c]}});
    }
}

void Mesh::AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color, Color light) {
    AddTriangle(a, b, c, color, light);
    AddTriangle(a, c, d, color, light);
}

void Mesh::AddBox(Vector3 at, Vector3 size, Color color, Color top) {
    const float x = size.x / 2, z = size.z / 2, y0 = at.y, y1 = at.y + size.y;
    const std::array<Vector2, 4> corners{Vector2{at.x - x, at.z - z}, {at.x - x, at.z + z}, {at.x + x, at.z + z},
                                         {at.x + x, at.z - z}};
    for (int i = 0; i < 4; ++i) {
        const Vector2 a = corners[i], b = corners[(i + 1) % 4];
        AddQuad({a.x, y0, a.y}, {b.x, y0, b.y}, {b.x, y1, b.y}, {a.x, y1, a.y}, color);
    }
    const Surface sides = std::exchange(surface, Surface::Plain);
    AddQuad({corners[0].x, y1, corners[0].y}, {corners[1].x, y1, corners[1].y}, {corners[2].x, y1, corners[2].y},
            {corners[3].x, y1, corners[3].y}, top);
    surface = sides;
}

void Mesh::AddDrum(Vector3 at, float radius, float height, Color color, Color top, float topRadius, int sides) {
    if (topRadius < 0) topRadius = radius;
    const Vector3 tip = at + Vector3{0, height, 0};
    for (int i = 0; i < sides; ++i) {
        const float a = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
        const float b = 2 * Pi * static_cast<float>(i + 1) / static_cast<float>(sides);
        const Vector3 da{Cos(a), 0, Sin(a)}, db{Cos(b), 0, Sin(b)};
        AddQuad(at + da * radius, at + db * radius, tip + db * topRadius, tip + da * topRadius, color);
        if (topRadius <= 0) continue;
        const Surface around = std::exchange(surface, Surface::Plain);
        AddTriangle(tip, tip + da * topRadius, tip + db * topRadius, top);
        surface = around;
    }
}

void Mesh::AddDome(Vector3 at, float radius, float height, Color color) {
    constexpr int Rings = 8, Sides = 28;
    auto point = [&](int ring, int side) {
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
    const Vector3 aside = Cross(along, std::abs(along.y) > 0.9f ? Vector3{1, 0, 0} : Vector3{0, 1, 0}).Normalized();
    const Vector3 a = aside * (thickness / 2), b = Cross(along, aside) * (thickness / 2);
    const std::array<Vector3, 4> around{a + b, b - a, -a - b, a - b};
    for (int i = 0; i < 4; ++i) {
        const Vector3 p = around[i], q = around[(i + 1) % 4];
        AddQuad(from + p, from + q, to + q, to + p, color);
    }
    AddQuad(to + around[0], to + around[1], to + around[2], to + around[3], color);
}

void Mesh::AddGable(Vector3 at, Vector3 size, Color roof, Color walls) {
    const bool alongX = size.x >= size.z;
    const float length = (alongX ? size.x : size.z) / 2, half = (alongX ? size.z : size.x) / 2;
    auto point = [&](float along, float up, float aside) {
        return at + (alongX ? Vector3{along, up, aside} : Vector3{aside, up, along});
    };
    for (float side : {-1.0f, 1.0f}) {
        AddQuad(point(-length, 0, side * half), point(length, 0, side * half), point(length, size.y, 0),
                point(-length, size.y, 0), roof);
        const Surface slope = std::exchange(surface, Surface::Plaster);
        AddTriangle(point(side * length, 0, -half), point(side * length, 0, half), point(side * length, size.y, 0), walls);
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
    auto at = [&](int ring, int side) {
        const float up = Pi * (static_cast<float>(ring) / static_cast<float>(rings) - 0.5f);
        const float around = 2 * Pi * static_cast<float>(side) / static_cast<float>(sides);
        return Vector3{Cos(up) * Cos(around), Sin(up), Cos(up) * Sin(around)};
    };
    auto place = [&](Vector3 n) { return middle + Vector3{n.x * radii.x, n.y * radii.y, n.z * radii.z}; };
    auto normal = [&](Vector3 n) { return Vector3{n.x / radii.x, n.y / radii.y, n.z / radii.z}.Normalized(); };
    for (int ring = 0; ring < rings; ++ring) {
        for (int side = 0; side < sides; ++side) {
            const Vector3 a = at(ring, side), b = at(ring, side + 1), c = at(ring + 1, side + 1), d = at(ring + 1, side);
            AddRound({place(a), place(b), place(c), place(d)}, {normal(a), normal(b), normal(c), normal(d)}, color);
        }
    }
}

void Mesh::AddLimb(Vector3 from, Vector3 to, float radius, float endRadius, Color color, int sides) {
    const Vector3 along = (to - from).Normalized();
    const Vector3 aside = Cross(along, std::abs(along.y) > 0.9f ? Vector3{1, 0, 0} : Vector3{0, 1, 0}).Normalized();
    const Vector3 other = Cross(along, aside);
    const int caps = std::max(2, sides / 5);
    auto ring = [&](int index, int side) {  // from the tip of one ball to that of the other
        const bool isEnd = index > caps;
        const float up = Pi / 2 * (isEnd ? static_cast<float>(index - caps - 1) / static_cast<float>(caps)
                                         : static_cast<float>(index) / static_cast<float>(caps) - 1);
        const float around = 2 * Pi * static_cast<float>(side) / static_cast<float>(sides);
        const Vector3 n = (aside * Cos(around) + other * Sin(around)) * Cos(up) + along * Sin(up);
        return std::pair((isEnd ? to : from) + n * (isEnd ? endRadius : radius), n);
    };
    for (int i = 0; i < 2 * caps + 1; ++i) {
        for (int side = 0; side < sides; ++side) {
            const auto a = ring(i, side), b = ring(i, side + 1), c = ring(i + 1, side + 1), d = ring(i + 1, side);
            AddRound({a.first, b.first, c.first, d.first}, {a.second, b.second, c.second, d.second}, color);
        }
    }
}

void Mesh::AddTurned(Vector3 at, std::span<const Vector2> outline, Color color, int sides) {
    for (size_t i = 0; i + 1 < outline.size(); ++i) {
        const Vector2 low = outline[i], high = outline[i + 1], slope = (high - low).Normalized();
        for (int side = 0; side < sides; ++side) {
            auto way = [&](int s) {
                const float around = 2 * Pi * static_cast<float>(s) / static_cast<float>(sides);
                return Vector2{Cos(around), Sin(around)};
            };
            const Vector2 a = way(side), b = way(side + 1);
            auto point = [&](Vector2 to, Vector2 p) { return at + Vector3{to.x * p.x, p.y, to.y * p.x}; };
            auto normal = [&](Vector2 to) { return Vector3{to.x * slope.y, -slope.x, to.y * slope.y}; };
            AddRound({point(a, low), point(b, low), point(b, high), point(a, high)},
                     {normal(a), normal(b), normal(b), normal(a)}, color);
        }
    }
}

void Mesh::AddRock(Vector3 at, Vector3 size, Color color, uint32_t seed) {
    constexpr int Rings = 4, Sides = 8;
    std::array<std::array<Vector3, Sides>, Rings + 1> points;
    Random random(seed);
    for (int ring = 0; ring <= Rings; ++ring) {
        const float up = Pi / 2 * static_cast<float>(ring) / Rings;
        for (int side = 0; side < Sides; ++side) {
            const float around = 2 * Pi * (static_cast<float>(side) + random.Float(-0.3f, 0.3f)) / Sides;
            const float out = random.Float(0.75f, 1.1f) * Cos(up);
            points[ring][side] = at + Vector3{Cos(around) * out * size.x / 2, Sin(up) * size.y * random.Float(0.85f, 1),
                                              Sin(around) * out * size.z / 2};
        }
    }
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

#include "engine/models/Landmarks.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

namespace dawn {

using namespace paints;

void Light(Mesh& mesh, size_t from, Color light) {
    for (size_t i = from; i < mesh.triangles.size(); ++i) mesh.triangles[i].light = light;
}

void AddLamp(Mesh& mesh, Vector3 at, float size, Color color) {
    const size_t from = mesh.triangles.size();
    mesh.AddBox(at, {size, size, size}, color);
    Light(mesh, from, color);
}

void AddTent(Mesh& mesh, Vector3 at, Vector3 size, Color color) {
    mesh.AddGable(at, size, color, Shade(color, 0.85f));
    const bool alongX = size.x >= size.z;
    const float end = (alongX ? size.x : size.z) / 2 + 0.03f, half = (alongX ? size.z : size.x) * 0.16f;
    auto point = [&](float aside, float up) {
        return at + (alongX ? Vector3{-end, up, aside} : Vector3{aside, up, -end});
    };
    mesh.AddTriangle(point(-half, 0.02f), point(half, 0.02f), point(0, size.y * 0.8f), Dark, Shade(Lamp, 0.6f));
}

void AddRings(Mesh& mesh, Vector3 size, std::initializer_list<Vector2> steps, Color low, Color high, int sides,
              float uneven, Random& random) {
    std::vector<std::vector<Vector3>> rings;
    std::vector<float> out(static_cast<size_t>(sides));
    for (float& share : out) share = random.Float(1 - uneven, 1);
    for (Vector2 step : steps) {
        rings.emplace_back();
        for (int i = 0; i < sides; ++i) {
            const float around = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
            const float reach = step.x * out[static_cast<size_t>(i)] * random.Float(1 - uneven * 0.4f, 1) / 2;
            rings.back().push_back({Cos(around) * reach * size.x, step.y * size.y * random.Float(1 - uneven * 0.15f, 1),
                                    Sin(around) * reach * size.z});
        }
    }
    for (size_t r = 0; r + 1 < rings.size(); ++r) {
        const Color color = Lerp(low, high, static_cast<float>(r) / static_cast<float>(rings.size() - 1));
        for (size_t i = 0; i < rings[r].size(); ++i) {
            const size_t next = (i + 1) % rings[r].size();
            mesh.AddQuad(rings[r][i], rings[r][next], rings[r + 1][next], rings[r + 1][i],
                         Shade(color, random.Float(0.96f, 1.04f)));
        }
    }
    Vector3 middle;
    for (Vector3 p : rings.back()) middle = middle + p / static_cast<float>(sides);
    for (size_t i = 0; i < rings.back().size(); ++i)
        mesh.AddTriangle(middle, rings.back()[i], rings.back()[(i + 1) % rings.back().size()], high);
}

void AddHull(Mesh& mesh, Vector3 size, Color paint, float lean) {
    constexpr int Parts = 14;
    const float c = Cos(lean * DegreesToRadians), s = Sin(lean * DegreesToRadians);
    auto place = [&](float along, float up, float aside) {
        return Vector3{along * size.x, up * c - aside * s + std::abs(s) * size.z * 0.3f, aside * c + up * s};
    };
    // Half as wide as the deck there, and how high it is: the bow rises.
    auto half = [&](float t) {
        return size.z / 2 * (t < 0.35f ? std::sqrt(std::max(t / 0.35f, 0.0f)) : 1 - 0.22f * Clamp01((t - 0.8f) / 0.2f));
    };
    auto high = [&](float t) {
        return size.y * (1 + 0.28f * Clamp01((0.35f - t) / 0.35f) * Clamp01((0.35f - t) / 0.35f) +
                         0.06f * Clamp01((t - 0.7f) / 0.3f));
    };
    const Color below = Color::Hex(0x8E4632), deck = Color::Hex(0xA88458);
    for (int i = 0; i < Parts; ++i) {
        const float t0 = static_cast<float>(i) / Parts, t1 = static_cast<float>(i + 1) / Parts, x0 = t0 - 0.5f,
                    x1 = t1 - 0.5f;
        for (float side : {-1.0f, 1.0f}) {
            auto skin = [&](float low0, float low1, float in0, float in1, Color color) {
                mesh.AddQuad(place(x0, high(t0) * low0, side * half(t0) * in0),
                             place(x1, high(t1) * low0, side * half(t1) * in0),
                             place(x1, high(t1) * low1, side * half(t1) * in1),
                             place(x0, high(t0) * low1, side * half(t0) * in1), color);
            };
            const Surface before = std::exchange(mesh.surface, Surface::Plaster);
            skin(0, 0.42f, 0.55f, 0.88f, Shade(below, i % 2 ? 0.97f : 1.03f));
            skin(0.42f, 1.08f, 0.88f, 1, Shade(paint, i % 2 ? 0.97f : 1.03f));
            skin(0.5f, 0.56f, 0.9f, 0.925f, Color::Hex(0xD9D2C2));
            mesh.surface = before;
        }
        const Surface before = std::exchange(mesh.surface, Surface::Planks);
        mesh.AddQuad(place(x0, high(t0), -half(t0)), place(x1, high(t1), -half(t1)), place(x1, high(t1), half(t1)),
                     place(x0, high(t0), half(t0)), deck);
        mesh.surface = before;
    }
    mesh.AddQuad(place(0.5f, 0, -half(1) * 0.55f), place(0.5f, 0, half(1) * 0.55f),
                 place(0.5f, high(1) * 1.08f, half(1)), place(0.5f, high(1) * 1.08f, -half(1)), Shade(paint, 0.9f));
}

void AddDish(Mesh& mesh, Vector3 at, float radius) {
    const Color shell = Color::Hex(0xDAD5C8);
    const Vector3 rim = at + Vector3{0, radius * 0.5f, 0}, ear = rim + Vector3{0, radius * 0.7f, 0};
    mesh.AddDrum(at, radius * 0.3f, radius * 0.5f, Steel, shell, radius, 16);
    mesh.AddDrum(rim, radius * 0.86f, 0.03f, shell, Shade(shell, 0.8f), -1, 16);
    mesh.AddDrum(rim, radius * 0.5f, 0.06f, shell, Shade(shell, 0.66f), -1, 16);
    mesh.AddBeam(rim, ear, radius * 0.08f, Dark);
    mesh.AddBox(ear, {radius * 0.24f, radius * 0.2f, radius * 0.24f}, Color::Hex(0xC2502F));
}

void AddLattice(Mesh& mesh, Vector3 foot, float half, float top, float height, Color color) {
    const int levels = std::max(3, RoundToInt(height / (half * 2.4f + 1)));
    static constexpr Vector2 corners[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    auto at = [&](int i, int level) {
        const float part = static_cast<float>(level) / static_cast<float>(levels), out = Lerp(half, top, part);
        return foot + Vector3{corners[i % 4].x * out, height * part, corners[i % 4].y * out};
    };
    for (int i = 0; i < 4; ++i) {
        mesh.AddBeam(at(i, 0), at(i, levels), 0.2f, color);
        for (int level = 0; level < levels; ++level) {
            mesh.AddBeam(at(i, level), at(i + 1, level + 1), 0.1f, Shade(color, 0.88f));
            mesh.AddBeam(at(i, level + 1), at(i + 1, level + 1), 0.12f, color);
        }
    }
}

void AddLandmark(Mesh& mesh, const PropModel& model) {
    Random random(static_cast<uint64_t>(model.variant) * 31 + static_cast<uint64_t>(model.shape));
    const Vector3 size = model.size;
    const Color color = model.color;
    switch (model.shape) {
        case PropShape::Heap:
            return AddRings(mesh, size, {{1, 0}, {0.86f, 0.14f}, {0.6f, 0.5f}, {0.3f, 0.85f}, {0.12f, 1}},
                            Shade(color, 0.92f), Shade(color, 1.08f), 18, 0.16f, random);
        case PropShape::Mesa:
            return AddRings(mesh, size,
                            {{1, 0},
                             {0.8f, 0.22f},
                             {0.74f, 0.25f},
                             {0.7f, 0.5f},
                             {0.66f, 0.52f},
                             {0.62f, 0.82f},
                             {0.6f, 0.84f},
                             {0.56f, 1}},
                            Shade(color, 0.88f), Shade(color, 1.12f), 13, 0.3f, random);
        default: break;
    }
    for (const auto add :
         {AddHarbourThing, AddFoundryThing, AddForestThing, AddTowerThing, AddTownThing, AddFairThing}) {
        if (add(mesh, model, random)) return;
    }
}

}  // namespace dawn

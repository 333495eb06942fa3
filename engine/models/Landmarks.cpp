#include "engine/models/Landmarks.h"

#include <utility>

#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

namespace dawn {

using namespace paints;

namespace {

// The last faces shine.
void Light(Mesh& mesh, size_t from, Color light) {
    for (size_t i = from; i < mesh.triangles.size(); ++i) mesh.triangles[i].light = light;
}

void AddLamp(Mesh& mesh, Vector3 at, float size, Color color) {
    const size_t from = mesh.triangles.size();
    mesh.AddBox(at, {size, size, size}, color);
    Light(mesh, from, color);
}

// A heap or a hill: rings around its middle, each a little out of shape. `steps` are shares of its radius and its
// height.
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

// ---- the harbour ----

void AddShip(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z, deck = h * 0.42f;
    if (model.variant % 3 == 1) {  // only its ribs are left
        const int ribs = RoundToInt(w / 1.4f);
        mesh.AddBeam({-w / 2, 0.2f, 0}, {w / 2, 0.2f, 0}, 0.5f, Dark);
        for (int i = 0; i < ribs; ++i) {
            const float t = (static_cast<float>(i) + 0.5f) / static_cast<float>(ribs), x = (t - 0.5f) * w;
            const float half = d / 2 * std::min(1.0f, 0.25f + 3 * t);
            for (float side : {-1.0f, 1.0f}) {
                const float high = h * 0.7f * random.Float(0.45f, 1);
                mesh.AddBeam({x, 0.2f, 0}, {x, high * 0.35f, side * half * 0.8f}, 0.3f, model.color);
                mesh.AddBeam({x, high * 0.35f, side * half * 0.8f}, {x, high, side * half}, 0.26f,
                             Shade(model.color, 0.9f));
            }
        }
        return;
    }
    AddHull(mesh, {w, deck, d}, model.color, model.variant % 3 == 2 ? 9 : 0);
    // What stands at the stern, in white that has seen better days.
    const Color white = Color::Hex(0xD9D2C2), glass = Color::Hex(0x31455A);
    const float x = w * 0.26f;
    for (int floor = 0; floor < (h > 7 ? 3 : 2); ++floor) {
        const float part = 1 - 0.16f * static_cast<float>(floor), low = deck + 2.1f * static_cast<float>(floor);
        const Vector3 size{w * 0.26f * part, 2, d * 0.7f * part};
        mesh.surface = Surface::Plaster;
        mesh.AddBox({x, low, 0}, size, Shade(white, 0.97f), Shade(white, 1.08f));
        mesh.surface = Surface::Plain;
        mesh.AddBox({x, low + 1.95f, 0}, {size.x + 0.5f, 0.14f, size.z + 0.5f}, Shade(white, 0.9f), white);
        for (float side : {-1.0f, 1.0f}) {
            for (int i = 0; i < 3; ++i) {
                const float along = (static_cast<float>(i) - 1) * size.x * 0.3f;
                mesh.AddQuad({x + along - 0.3f, low + 0.8f, side * (size.z / 2 + 0.03f)},
                             {x + along + 0.3f, low + 0.8f, side * (size.z / 2 + 0.03f)},
                             {x + along + 0.3f, low + 1.4f, side * (size.z / 2 + 0.03f)},
                             {x + along - 0.3f, low + 1.4f, side * (size.z / 2 + 0.03f)}, glass);
            }
        }
        mesh.AddQuad({x - size.x / 2 - 0.03f, low + 0.9f, -size.z * 0.4f},
                     {x - size.x / 2 - 0.03f, low + 0.9f, size.z * 0.4f},
                     {x - size.x / 2 - 0.03f, low + 1.5f, size.z * 0.4f},
                     {x - size.x / 2 - 0.03f, low + 1.5f, -size.z * 0.4f}, glass);
    }
    mesh.AddDrum({w * 0.36f, deck + 1.8f, 0}, d * 0.13f, h * 0.45f, Color::Hex(0xC9862E), Dark, d * 0.11f, 16);
    mesh.AddDrum({w * 0.36f, deck + 1.8f + h * 0.33f, 0}, d * 0.135f, h * 0.07f, Dark, Dark, -1, 16);
    mesh.AddBeam({-w * 0.12f, deck, 0}, {-w * 0.12f, h, 0}, 0.22f, Wood);
    mesh.AddBeam({-w * 0.12f, h * 0.6f, 0}, {-w * 0.33f, h * 0.9f, 0}, 0.14f, Wood);
    mesh.AddBox({-w * 0.2f, deck, 0}, {w * 0.14f, 0.4f, d * 0.4f}, Shade(Rust, 0.9f), Rust);
}

void AddCrane(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z, gate = h * 0.4f;
    const Color color = model.color;
    for (float x : {-0.4f, 0.4f}) {
        for (float z : {-0.4f, 0.4f}) {
            mesh.AddBeam({x * w, 0.3f, z * d}, {x * w * 0.7f, gate, z * d * 0.7f}, 0.5f, color);
            mesh.AddBox({x * w, 0, z * d}, {1.1f, 0.5f, 0.7f}, Dark, Steel);
        }
        mesh.AddBeam({x * w * 0.86f, gate * 0.5f, -0.34f * d}, {x * w * 0.86f, gate * 0.5f, 0.34f * d}, 0.3f,
                     Shade(color, 0.85f));
    }
    mesh.AddBox({0, gate, 0}, {w * 0.7f, 0.6f, d * 0.7f}, color, Shade(color, 1.1f));
    mesh.AddDrum({0, gate + 0.6f, 0}, w * 0.16f, 0.6f, Steel, Steel, -1, 16);
    const float cabin = gate + 1.2f;
    mesh.surface = Surface::Sheet;
    mesh.AddBox({w * 0.12f, cabin, 0}, {w * 0.55f, h * 0.16f, d * 0.42f}, Shade(color, 1.05f), Shade(color, 0.8f));
    mesh.surface = Surface::Plain;
    mesh.AddBox({-w * 0.2f, cabin, d * 0.1f}, {w * 0.2f, h * 0.12f, d * 0.25f}, Color::Hex(0x4A6478),
                Shade(color, 1.1f));
    // Its arm points out over what was water once.
    const Vector3 foot{-w * 0.1f, cabin + h * 0.1f, 0}, tip{-w * 1.05f, h, 0}, top{w * 0.1f, h * 0.92f, 0};
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBeam(foot + Vector3{0, 0, side * 0.6f}, tip, 0.26f, color);
        for (int i = 0; i < 6; ++i) {
            const float a = static_cast<float>(i) / 6, b = a + 1.0f / 6;
            const Vector3 p = foot + (tip - foot) * a + Vector3{0, 0, side * 0.6f * (1 - a)};
            const Vector3 q = foot + (tip - foot) * b - Vector3{0, 0, side * 0.6f * (1 - b)};
            mesh.AddBeam(p, q, 0.1f, Shade(color, 0.9f));
        }
    }
    mesh.AddBeam({w * 0.1f, cabin + h * 0.14f, 0}, top, 0.3f, Shade(color, 0.9f));
    mesh.AddBeam(top, tip, 0.08f, Dark);
    mesh.AddBeam(top, {w * 0.38f, cabin + h * 0.16f, 0}, 0.08f, Dark);
    mesh.AddBeam(tip, tip - Vector3{0, h * 0.5f, 0}, 0.07f, Dark);
    mesh.AddBox(tip - Vector3{0, h * 0.5f + 0.6f, 0}, {0.5f, 0.6f, 0.4f}, Color::Hex(0xE0B04A));
}

void AddBuoy(Mesh& mesh, const PropModel& model) {
    const float r = model.size.x / 2, h = model.size.y;
    mesh.AddDrum({}, r, h * 0.25f, model.color, Shade(model.color, 1.1f), r * 0.9f, 18);
    mesh.AddDrum({0, h * 0.25f, 0}, r * 0.6f, h * 0.5f, Color::Hex(0xE8DFCC), model.color, r * 0.2f, 4);
    AddLamp(mesh, {0, h * 0.75f, 0}, r * 0.3f, Color::Hex(0xFF6A4A));
}

void AddPier(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    const int boards = RoundToInt(w / 0.55f);
    for (int i = 0; i < boards; ++i) {
        if (random.Float() < 0.08f) continue;
        const float x = -w / 2 + w * (static_cast<float>(i) + 0.5f) / static_cast<float>(boards);
        mesh.AddBox({x, h - 0.15f, random.Float(-0.1f, 0.1f)}, {0.48f, 0.15f, d},
                    Shade(model.color, random.Float(0.85f, 1.1f)));
    }
    for (float x = -w / 2; x <= w / 2; x += 2.6f) {
        for (float side : {-0.42f, 0.42f})
            mesh.AddBeam({x, 0, side * d}, {x, h + 0.7f, side * d}, 0.3f, Shade(model.color, 0.7f));
    }
}

// ---- the foundry ----

void AddChimney(Mesh& mesh, const PropModel& model) {
    const float r = model.size.x / 2, h = model.size.y;
    mesh.AddBox({}, {r * 2.2f, h * 0.08f, r * 2.2f}, Shade(model.color, 0.85f), model.color);
    mesh.surface = Surface::Bricks;
    mesh.AddDrum({0, h * 0.08f, 0}, r * 0.8f, h * 0.9f, model.color, Dark, r * 0.5f, 18);
    mesh.surface = Surface::Plain;
    for (float up : {0.45f, 0.7f, 0.94f})
        mesh.AddDrum({0, h * up, 0}, r * (0.83f - 0.3f * up), h * 0.018f, Steel, Steel, -1, 18);
}

void AddWagon(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    for (float side : {-0.36f, 0.36f})
        mesh.AddBox({0, 0, side * d}, {w * 1.25f, 0.14f, 0.14f}, Steel, Shade(Steel, 1.2f));
    for (float x = -0.55f; x < 0.6f; x += 0.14f)
        mesh.AddBox({x * w, 0, 0}, {0.3f, 0.07f, d * 1.05f}, Shade(Wood, 0.7f));
    for (float x : {-0.32f, 0.32f}) {
        for (float side : {-0.36f, 0.36f})
            mesh.AddBeam({x * w, 0.5f, side * d - 0.08f}, {x * w, 0.5f, side * d + 0.08f}, 0.7f, Dark);
    }
    const float low = 0.7f, x0 = w * 0.36f, x1 = w * 0.48f, z0 = d * 0.34f, z1 = d * 0.48f;
    const Vector3 bottom[] = {{-x0, low, -z0}, {x0, low, -z0}, {x0, low, z0}, {-x0, low, z0}};
    const Vector3 top[] = {{-x1, h, -z1}, {x1, h, -z1}, {x1, h, z1}, {-x1, h, z1}};
    for (int i = 0; i < 4; ++i) {
        mesh.AddQuad(bottom[i], bottom[(i + 1) % 4], top[(i + 1) % 4], top[i], model.color);
        mesh.AddBeam(top[i], top[(i + 1) % 4], 0.14f, Shade(model.color, 1.15f));
    }
    for (int i = 0; i < 6; ++i) {
        const float s = random.Float(0.8f, 1.4f);
        mesh.AddRock({random.Float(-0.3f, 0.3f) * w, h - 0.5f, random.Float(-0.25f, 0.25f) * d}, {s, s * 0.7f, s},
                     Color::Hex(0x5A4A42), static_cast<uint32_t>(i));
    }
}

// ---- the forest and the tower ----

// Concrete that is half in the ground, with a slit to look out and a heavy door.
void AddBunker(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    mesh.surface = Surface::Plaster;
    const Vector3 low[] = {{-w / 2, 0, -d / 2}, {w / 2, 0, -d / 2}, {w / 2, 0, d / 2}, {-w / 2, 0, d / 2}};
    const Vector3 top[] = {
        {-w * 0.36f, h, -d * 0.34f}, {w * 0.36f, h, -d * 0.34f}, {w * 0.36f, h, d * 0.34f}, {-w * 0.36f, h, d * 0.34f}};
    for (int i = 0; i < 4; ++i) mesh.AddQuad(low[i], low[(i + 1) % 4], top[(i + 1) % 4], top[i], model.color);
    mesh.AddQuad(top[0], top[1], top[2], top[3], Lerp(model.color, Color::Hex(0x6F7F4A), 0.5f));
    mesh.surface = Surface::Plain;
    mesh.AddBox({0, 0, -d * 0.46f}, {w * 0.26f, h * 0.62f, d * 0.14f}, Shade(model.color, 0.85f),
                Shade(model.color, 1.1f));
    mesh.AddBox({0, 0, -d * 0.535f}, {w * 0.17f, h * 0.5f, 0.08f}, Color::Hex(0x5F6B5A));
    AddLamp(mesh, {0, h * 0.66f, -d * 0.5f}, 0.28f, Lamp);
    mesh.AddBox({-w * 0.45f, h * 0.5f, 0}, {0.5f, h * 0.14f, d * 0.4f}, Dark);
    for (float side : {-0.2f, 0.22f}) mesh.AddDrum({side * w, h, 0.1f * d}, 0.35f, 0.9f, Steel, Dark, -1, 12);
}

void AddBranch(Mesh& mesh, Vector3 from, Vector3 way, float thickness, Color color, int forks, Random& random) {
    const Vector3 to = from + way;
    mesh.AddBeam(from, to, thickness, color);
    for (int i = 0; forks > 0 && i < 3; ++i) {
        const float part = random.Float(0.5f, 1), length = way.Length() * random.Float(0.5f, 0.72f),
                    around = random.Float(0, 2 * Pi);
        const Vector3 aside = Vector3{Cos(around), random.Float(0.3f, 1), Sin(around)}.Normalized();
        AddBranch(mesh, from + way * part, (way.Normalized() * 0.5f + aside).Normalized() * length, thickness * 0.55f,
                  Shade(color, 1.06f), forks - 1, random);
    }
}

void AddDeadTree(Mesh& mesh, const PropModel& model, Random& random) {
    const float h = model.size.y;
    AddBranch(mesh, {}, {random.Float(-0.1f, 0.1f) * h, h * 0.5f, random.Float(-0.1f, 0.1f) * h}, h * 0.07f,
              model.color, 3, random);
    for (int i = 0; i < 4; ++i) {  // roots
        const float around = 1.6f * static_cast<float>(i) + random.Float(0, 0.6f);
        mesh.AddBeam({0, 0.35f, 0}, {Cos(around) * h * 0.11f, 0, Sin(around) * h * 0.11f}, h * 0.035f,
                     Shade(model.color, 0.85f));
    }
}

void AddAntenna(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y;
    AddLattice(mesh, {}, w * 0.22f, w * 0.05f, h * 0.9f, model.color);
    mesh.AddBeam({0, h * 0.9f, 0}, {0, h, 0}, 0.12f, model.color);
    AddLamp(mesh, {0, h - 0.2f, 0}, 0.35f, Color::Hex(0xFF4A3A));
    for (int i = 0; i < 3; ++i) {
        const float up = h * (0.5f + 0.13f * static_cast<float>(i)), around = random.Float(0, 2 * Pi),
                    r = w * random.Float(0.12f, 0.2f);
        const Vector3 out{Cos(around), 0, Sin(around)};
        AddDish(mesh, Vector3{0, up, 0} + out * (r + 0.3f), r);
    }
    for (int i = 0; i < 3; ++i) {
        const float around = 2 * Pi * static_cast<float>(i) / 3 + 0.4f;
        mesh.AddBeam({0, h * 0.7f, 0}, {Cos(around) * w / 2, 0, Sin(around) * w / 2}, 0.05f, Dark);
    }
}

void AddTurbine(Mesh& mesh, const PropModel& model) {
    const float h = model.size.y, blade = h * 0.4f, hub = h * 0.62f;
    mesh.AddDrum({}, h * 0.035f, hub, model.color, model.color, h * 0.02f, 14);
    mesh.AddBox({0, hub - 0.3f, 0}, {1, 0.9f, 2}, Shade(model.color, 0.9f), model.color);
    const Vector3 middle{0, hub + 0.1f, -1.15f};
    for (int i = 0; i < 3; ++i) {
        const float a = 2 * Pi * static_cast<float>(i) / 3 + 0.3f + static_cast<float>(model.variant) * 0.5f;
        const Vector3 out{Sin(a), Cos(a), 0}, aside{Cos(a), -Sin(a), 0};
        mesh.AddQuad(middle + aside * 0.12f, middle + out * blade * 0.25f + aside * 0.5f, middle + out * blade,
                     middle - aside * 0.2f, Shade(model.color, 1.08f));
    }
    mesh.AddDrum(middle - Vector3{0, 0.3f, -0.1f}, 0.35f, 0.6f, Color::Hex(0xC2502F), Color::Hex(0xC2502F), -1, 12);
}

void AddPylon(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y;
    AddLattice(mesh, {}, w * 0.24f, w * 0.05f, h, model.color);
    for (float up : {0.66f, 0.84f}) {
        const float reach = w * (up < 0.7f ? 0.5f : 0.38f);
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddBeam({0, h * up, 0}, {side * reach, h * up, 0}, 0.14f, model.color);
            mesh.AddBeam({0, h * (up + 0.07f), 0}, {side * reach, h * up, 0}, 0.1f, model.color);
            mesh.AddBeam({side * reach, h * up, 0}, {side * reach, h * up - 0.8f, 0}, 0.16f, Color::Hex(0x5F8A8C));
            mesh.AddBeam({side * reach, h * up - 0.8f, 0}, {side * reach * 1.06f, h * up * 0.35f, 0.3f}, 0.05f,
                         Dark);  // torn
        }
    }
}

// Odd variants have golden metal, and each 2 more open the lid by a tenth: what is in there shines.
void AddChest(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z, box = h * 0.56f, edge = w * 0.055f;
    const float opening = static_cast<float>(model.variant / 2) / 10;
    const bool isOpen = opening > 0;
    const Color metal = model.variant % 2 ? Color::Hex(0xE8BC58) : Color::Hex(0xB9BFC8), wood = model.color;
    mesh.surface = Surface::Planks;
    mesh.AddBox({}, {w, box, d}, wood, wood);
    mesh.surface = Surface::Plain;
    for (float x : {-0.4f, -0.14f, 0.14f, 0.4f})
        mesh.AddBox({x * (w - edge), 0, 0}, {edge * 1.5f, box, d + edge}, Shade(metal, 0.95f), metal);
    for (float y : {0.0f, box - edge * 0.8f})
        mesh.AddBox({0, y, 0}, {w + edge * 0.8f, edge, d + edge * 0.8f}, metal, Shade(metal, 1.1f));
    if (isOpen) mesh.AddBox({0, box, 0}, {w - edge, edge * 0.4f, d - edge}, Color::Hex(0x4A3420), Color::Hex(0x4A3420));
    // The lid is half a barrel. Open, it leans back.
    constexpr int Sides = 10;
    const float tilt = opening * 105 * DegreesToRadians, tall = h - box;
    auto point = [&](int i, float x, float out) {
        const float up = Pi * static_cast<float>(i) / Sides;
        const float y = Sin(up) * (tall + out),
                    z = -Cos(up) * (d / 2 + out) - d / 2;  // from the hinge, which is behind
        return Vector3{x, box + y * Cos(tilt) - z * Sin(tilt), d / 2 + z * Cos(tilt) + y * Sin(tilt)};
    };
    for (int i = 0; i < Sides; ++i) {
        mesh.surface = Surface::Planks;
        mesh.AddQuad(point(i, -w / 2, 0), point(i, w / 2, 0), point(i + 1, w / 2, 0), point(i + 1, -w / 2, 0),
                     Shade(wood, isOpen ? 0.7f : 1.06f));
        mesh.surface = Surface::Plain;
        for (float side : {-1.0f, 1.0f})
            mesh.AddTriangle(point(0, side * w / 2, 0) * 0.5f + point(Sides, side * w / 2, 0) * 0.5f,
                             point(i, side * w / 2, 0), point(i + 1, side * w / 2, 0), Shade(wood, 0.85f));
        for (float x : {-0.4f, -0.14f, 0.14f, 0.4f}) {
            const float a = x * (w - edge) - edge * 0.75f, b = a + edge * 1.5f;
            mesh.AddQuad(point(i, a, edge * 0.5f), point(i, b, edge * 0.5f), point(i + 1, b, edge * 0.5f),
                         point(i + 1, a, edge * 0.5f), metal);
        }
    }
    if (!isOpen) {
        mesh.AddBox({0, box - h * 0.13f, -d / 2 - edge}, {w * 0.16f, h * 0.22f, edge * 1.5f}, Color::Hex(0xF2CE72),
                    Color::Hex(0xFFE7A4));
        mesh.AddBox({0, box - h * 0.07f, -d / 2 - edge * 1.8f}, {w * 0.04f, h * 0.09f, edge * 0.3f}, Dark);
        return;
    }
    const size_t from = mesh.triangles.size();
    Random random(7);
    for (int i = 0; i < 14; ++i) {
        const float s = random.Float(0.14f, 0.24f) * w;
        mesh.AddRock({random.Float(-0.36f, 0.36f) * w, box - s * 0.4f, random.Float(-0.3f, 0.3f) * d}, {s, s, s},
                     i % 4 ? Color::Hex(0xFFD768) : Color::Hex(0x7FD8F0), static_cast<uint32_t>(i));
    }
    Light(mesh, from, Color::Hex(0xFFCE6A, 0.7f));
}

}  // namespace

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
        case PropShape::Ship: return AddShip(mesh, model, random);
        case PropShape::Crane: return AddCrane(mesh, model);
        case PropShape::Buoy: return AddBuoy(mesh, model);
        case PropShape::Pier: return AddPier(mesh, model, random);
        case PropShape::Chimney: return AddChimney(mesh, model);
        case PropShape::Wagon: return AddWagon(mesh, model, random);
        case PropShape::Bunker: return AddBunker(mesh, model);
        case PropShape::Antenna: return AddAntenna(mesh, model, random);
        case PropShape::Turbine: return AddTurbine(mesh, model);
        case PropShape::Pylon: return AddPylon(mesh, model);
        case PropShape::DeadTree: return AddDeadTree(mesh, model, random);
        case PropShape::Chest: return AddChest(mesh, model);
        case PropShape::Gull:
            mesh.AddBeam({0, size.y / 2, -size.z / 2}, {0, size.y / 2, size.z / 2}, size.z * 0.2f, color);
            for (float side : {-1.0f, 1.0f}) {
                const Vector3 root{0, size.y / 2, 0}, joint{side * size.x * 0.25f, size.y, size.z * 0.1f},
                    tip{side * size.x / 2, size.y * 0.6f, -size.z * 0.2f};
                mesh.AddQuad(root + Vector3{0, 0, size.z * 0.16f}, joint + Vector3{0, 0, size.z * 0.12f},
                             joint - Vector3{0, 0, size.z * 0.12f}, root - Vector3{0, 0, size.z * 0.16f}, color);
                mesh.AddTriangle(joint + Vector3{0, 0, size.z * 0.12f}, tip, joint - Vector3{0, 0, size.z * 0.12f},
                                 Shade(color, 0.7f));
            }
            return;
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
        default: return;
    }
}

}  // namespace dawn

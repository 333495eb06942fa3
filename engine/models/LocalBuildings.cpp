#include <algorithm>
#include <utility>

#include "engine/models/BuildingParts.h"
#include "engine/models/Landmarks.h"

namespace dawn {

using namespace paints;

namespace {

constexpr Color White = Color::Hex(0xDDD6C6), Fire = Color::Hex(0xFF9A3C), Cold = Color::Hex(0x9FE8D8);

class LocalBuilder : BuildingParts {
public:
    explicit LocalBuilder(const BuildingModel& model) : BuildingParts(model) {}

    Mesh Build() {
        switch (model.shape) {
            case BuildingShape::Steamer: Steamer(); break;
            case BuildingShape::Lighthouse: Lighthouse(); break;
            case BuildingShape::Hulk: Hulk(); break;
            case BuildingShape::Furnace: Furnace(); break;
            case BuildingShape::Forge: Forge(); break;
            case BuildingShape::Reactor: Reactor(); break;
            case BuildingShape::Burrow: Burrow(); break;
            case BuildingShape::Spire: Spire(); break;
            case BuildingShape::Perch: Perch(); break;
            default: break;
        }
        return std::move(mesh);
    }

private:
    // All faces that `add` adds shine.
    template <class Add>
    void Shining(Color light, Add add) {
        const size_t from = mesh.triangles.size();
        add();
        for (size_t i = from; i < mesh.triangles.size(); ++i) mesh.triangles[i].light = light;
    }
    void Bulb(Vector3 at, float size, Color color = Lamp) {
        Shining(color, [&] { mesh.AddBox(at, {size, size, size}, color); });
    }
    void Funnel(Vector3 at, float radius, float height) {
        mesh.AddDrum(at, radius, height, model.roof, Dark, radius * 0.88f, 20);
        mesh.AddDrum(at + Vector3{0, height * 0.62f, 0}, radius * 0.97f, height * 0.12f, White, White, -1, 20);
        mesh.AddDrum(at + Vector3{0, height * 0.9f, 0}, radius * 0.94f, height * 0.1f, Dark, Dark, -1, 20);
    }
    // A round pipe that hangs around something.
    void Ring(Vector3 at, float radius, float thickness, Color color, int sides = 16) {
        auto point = [&](int i) {
            const float around = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
            return at + Vector3{Cos(around) * radius, 0, Sin(around) * radius};
        };
        for (int i = 0; i < sides; ++i) mesh.AddBeam(point(i), point(i + 1), thickness, color);
    }
    // A roof like half a barrel, with its ridge along x, and the walls at its ends.
    void Barrel(Vector3 at, Vector3 size, Color color, Color ends, Surface surface) {
        constexpr int Sides = 14;
        auto point = [&](int i, float end) {
            const float up = Pi * static_cast<float>(i) / Sides;
            return at + Vector3{end * size.x / 2, Sin(up) * size.y, -Cos(up) * size.z / 2};
        };
        for (int i = 0; i < Sides; ++i) {
            mesh.surface = surface;
            mesh.AddQuad(point(i, -1), point(i, 1), point(i + 1, 1), point(i + 1, -1), color);
            mesh.surface = Surface::Plaster;
            for (float end : {-1.0f, 1.0f})
                mesh.AddTriangle(at + Vector3{end * size.x / 2, 0, 0}, point(i, end), point(i + 1, end), ends);
        }
        mesh.surface = Surface::Plain;
    }

    // ---- the harbour ----

    // A ship that has become a power plant: its boilers still burn.
    void Steamer() {
        Pad(1.2f);
        for (float x : {-0.3f, 0.0f, 0.3f})
            mesh.AddBox({x * w, 0.2f, 0}, {0.8f, 1, d * 0.62f}, Wood, Shade(Wood, 1.1f));
        const float deck = h * 0.3f;
        mesh.Place({0, 0.7f, 0});
        AddHull(mesh, {w * 1.08f, deck, d * 0.72f}, model.walls);
        mesh.Place({});
        const float top = deck + 0.7f, floor = h * 0.12f;
        const int floors = tier >= 3 ? 3 : 2;
        for (int i = 0; i < floors; ++i) {
            const float part = 1 - 0.17f * static_cast<float>(i);
            const Vector3 at{w * 0.1f, top + floor * static_cast<float>(i), 0},
                size{w * 0.58f * part, floor, d * 0.5f * part};
            Walls(at, size, Shade(White, 0.98f), Surface::Plaster);
            Windows(at, size, 1, false, 0.7f);
            mesh.AddBox(at + Vector3{0, floor, 0}, {size.x + 0.7f, 0.16f, size.z + 0.7f}, Shade(White, 0.85f),
                        Shade(Wood, 1.1f));
        }
        const float foot = top + floor * static_cast<float>(floors);
        Funnel({w * 0.16f, foot, 0}, d * 0.13f, h * 1.12f - foot);
        if (tier >= 2) Funnel({-w * 0.1f, foot, 0}, d * 0.1f, h - foot);
        // The boilers stand before it, in reach of whoever carries the coal.
        for (int i = 0; i < 3; ++i) {
            const Vector3 at{(static_cast<float>(i) - 1) * w * 0.3f, 0.2f, -d * 0.43f};
            mesh.AddDrum(at, w * 0.1f, h * 0.26f, Color::Hex(0xB07A3E), Color::Hex(0xD9A55C), -1, 18);
            for (float up : {0.2f, 0.75f})
                mesh.AddDrum(at + Vector3{0, h * 0.26f * up, 0}, w * 0.105f, 0.2f, Dark, Dark, -1, 18);
            Shining(Fire, [&] {
                const float z = at.z - w * 0.106f;
                mesh.AddQuad({at.x - 0.45f, 0.7f, z}, {at.x + 0.45f, 0.7f, z}, {at.x + 0.45f, 1.7f, z},
                             {at.x - 0.45f, 1.7f, z}, Fire);
            });
            mesh.AddBeam(at + Vector3{0, h * 0.26f, 0}, {at.x * 0.8f, top + 0.4f, -d * 0.2f}, 0.4f,
                         Color::Hex(0xB07A3E));
        }
        mesh.AddBeam({-w * 0.36f, top, 0}, {-w * 0.36f, h * 0.85f, 0}, 0.24f, Wood);
        mesh.AddBeam({-w * 0.36f, h * 0.8f, 0}, {w * 0.16f, h * 1.05f, 0}, 0.06f, Dark);
        if (tier >= 4) Flag({-w * 0.36f, h * 0.7f, 0}, h * 0.3f, model.roof);
    }

    void Lighthouse() {
        Pad(0.4f);
        const float r = std::min(w, d) * 0.3f, tall = h * 0.72f;
        mesh.AddRock({}, {w, 1.2f, d}, Color::Hex(0x9A9284), 3);
        constexpr int Bands = 5;
        for (int i = 0; i < Bands; ++i) {
            const float a = static_cast<float>(i) / Bands, b = a + 1.0f / Bands;
            const Color color = i % 2 ? model.roof : model.walls;
            mesh.surface = Surface::Plaster;
            mesh.AddDrum({0, 0.6f + tall * a, 0}, r * (1 - 0.4f * a), tall / Bands, color, color, r * (1 - 0.4f * b),
                         20);
            mesh.surface = Surface::Plain;
        }
        const float top = 0.6f + tall;
        mesh.AddDrum({0, top, 0}, r * 0.95f, 0.3f, Dark, Steel, -1, 20);
        Ring({0, top + 1.1f, 0}, r * 0.9f, 0.1f, Dark);
        Shining(Lamp,
                [&] { mesh.AddDrum({0, top + 0.3f, 0}, r * 0.45f, h * 0.12f, Color::Hex(0xFFE9A8), Lamp, -1, 12); });
        for (int i = 0; i < 6; ++i) {
            const float around = Pi * static_cast<float>(i) / 3;
            const Vector3 at{Cos(around) * r * 0.5f, top + 0.3f, Sin(around) * r * 0.5f};
            mesh.AddBeam(at, at + Vector3{0, h * 0.12f, 0}, 0.12f, Dark);
        }
        mesh.AddDrum({0, top + 0.3f + h * 0.12f, 0}, r * 0.62f, h * 0.1f, model.roof, model.roof, 0, 16);
        if (tier >= 2) {  // somebody lives beside it
            Walls({w * 0.3f, 0.2f, -d * 0.28f}, {w * 0.36f, 2, d * 0.34f}, White, Surface::Planks);
            Gable({w * 0.3f, 2.2f, -d * 0.28f}, {w * 0.42f, 1.3f, d * 0.4f}, model.roof, Surface::Tiles);
        }
        if (tier >= 3) CrateStack({-w * 0.4f, 0.2f, -d * 0.35f});
    }

    // People live where cargo was.
    void Hulk() {
        Pad(0.6f, Color::Hex(0xB9AE98));
        const float deck = h * 0.42f;
        mesh.Place({0, 0.25f, 0});
        AddHull(mesh, {w * 1.02f, deck, d * 0.86f}, model.walls);
        mesh.Place({});
        for (int i = 0; i < 6; ++i) {  // portholes
            const float x = (static_cast<float>(i) - 1.8f) * w * 0.125f, z = -d * 0.43f;
            const bool isLit = random.Float() < 0.75f;
            mesh.AddBox({x, deck * 0.72f, z}, {0.78f, 0.78f, 0.16f}, Shade(Steel, 1.1f));
            Shining(isLit ? Lamp : Color::Clear(), [&] {
                mesh.AddBox({x, deck * 0.72f + 0.12f, z - 0.05f}, {0.54f, 0.54f, 0.14f},
                            isLit ? Color::Hex(0xF2C26B) : Glass);
            });
        }
        static constexpr uint32_t cabins[] = {0xC98A2B, 0x3F7F95, 0xB5553C, 0xE0D8C4};
        const int count = std::min(2 + tier, 5);
        for (int i = 0; i < count; ++i) {
            const bool isUpper = i >= 3;
            const Vector3 at{(static_cast<float>(i % 3) - 0.55f + (isUpper ? 0.4f : 0)) * w * 0.26f,
                             deck + 0.4f + (isUpper ? h * 0.24f : 0), 0};
            const Vector3 size{w * 0.24f, h * 0.23f, d * 0.5f};
            Walls(at, size, Color::Hex(cabins[i % 4]), Surface::Sheet);
            Windows(at, size, 1, i == 0, 0.7f);
            mesh.AddBox(at + Vector3{0, size.y, 0}, {size.x + 0.3f, 0.14f, size.z + 0.4f}, Dark, model.roof);
        }
        // The washing, and a ladder.
        const Vector3 a{-w * 0.4f, h * 0.85f, 0}, b{w * 0.4f, h * 0.8f, 0};
        mesh.AddBeam({-w * 0.4f, deck, 0}, a, 0.16f, Wood);
        mesh.AddBeam(a, b, 0.05f, Dark);
        for (int i = 0; i < 5; ++i) {
            const Vector3 p = a + (b - a) * (0.12f + 0.08f * static_cast<float>(i));
            mesh.AddQuad(p, p + Vector3{0.6f, 0, 0}, p + Vector3{0.6f, -0.9f, 0}, p + Vector3{0, -0.9f, 0},
                         Color::Hex(cabins[(i + 3) % 4]));
        }
        for (float side : {-0.3f, 0.3f})
            mesh.AddBeam({w * 0.42f + side, 0.2f, -d * 0.62f}, {w * 0.42f + side, deck + 0.3f, -d * 0.38f}, 0.12f,
                         Wood);
    }

    // ---- the foundry ----

    void Furnace() {
        Pad(1.6f, Color::Hex(0x7A6E66));
        const float r = std::min(w, d) * 0.25f, body = h * 0.62f;
        const Vector3 at{w * 0.12f, 0.2f, d * 0.1f};
        mesh.surface = Surface::Bricks;
        mesh.AddDrum(at, r * 1.25f, body * 0.3f, Shade(model.walls, 0.8f), model.walls, r * 1.1f, 16);
        mesh.AddDrum(at + Vector3{0, body * 0.3f, 0}, r * 0.95f, body * 0.25f, model.walls, model.walls, r * 1.08f, 16);
        mesh.AddDrum(at + Vector3{0, body * 0.55f, 0}, r * 1.08f, body * 0.45f, Shade(model.walls, 1.05f), model.walls,
                     r * 0.7f, 16);
        mesh.surface = Surface::Plain;
        for (float up : {0.3f, 0.55f, 0.8f})
            mesh.AddDrum(at + Vector3{0, body * up, 0}, r * (up < 0.6f ? 1.14f : 0.93f), 0.3f, Dark, Steel, -1, 16);
        Ring(at + Vector3{0, body * 0.36f, 0}, r * 1.4f, 0.55f, Rust);
        mesh.AddDrum(at + Vector3{0, body, 0}, r * 0.7f, h * 0.1f, Steel, Dark, r * 0.4f, 16);
        Shining(Fire, [&] {
            mesh.AddDrum(at + Vector3{0, body + h * 0.1f, 0}, r * 0.34f, 0.15f, Fire, Color::Hex(0xFFD08A), -1, 12);
        });
        // Iron runs out toward the viewer.
        Shining(Fire, [&] {
            const float z = at.z - r * 1.24f;
            mesh.AddQuad({at.x - 0.6f, 0.3f, z}, {at.x + 0.6f, 0.3f, z}, {at.x + 0.45f, 1.6f, z + 0.1f},
                         {at.x - 0.45f, 1.6f, z + 0.1f}, Color::Hex(0xFFC46A));
            mesh.AddBox({at.x, 0.22f, (z - d * 0.5f) / 2}, {0.7f, 0.12f, z + d * 0.5f}, Color::Hex(0xFF7A2A));
        });
        // The way up for ore.
        const Vector3 low{-w * 0.55f, 0.4f, -d * 0.25f}, top = at + Vector3{-r * 0.3f, body + h * 0.16f, 0};
        for (float side : {-0.7f, 0.7f}) {
            mesh.AddBeam(low + Vector3{0, 0, side}, top + Vector3{0, 0, side}, 0.3f, Steel);
            for (int i = 1; i < 5; ++i) {
                const Vector3 p = low + (top - low) * (static_cast<float>(i) / 5) + Vector3{0, 0, side};
                if (i < 4) mesh.AddBeam(p, {p.x, 0.2f, p.z}, 0.18f, Shade(Steel, 0.8f));
            }
        }
        const Vector3 skip = low + (top - low) * 0.55f;
        mesh.AddBox(skip, {1.4f, 1.1f, 1.2f}, Rust, Dark);
        // Hot stoves.
        for (int i = 0; i < std::min(1 + tier, 4); ++i) {
            const Vector3 stove{-w * 0.36f + w * 0.22f * static_cast<float>(i), 0.2f, d * 0.44f};
            mesh.AddDrum(stove, w * 0.09f, h * 0.46f, Shade(model.roof, 0.95f), model.roof, -1, 16);
            mesh.AddDome(stove + Vector3{0, h * 0.46f, 0}, w * 0.09f, w * 0.08f, Shade(model.roof, 1.1f));
        }
        Chimney({w * 0.48f, 0.2f, d * 0.3f}, h, 0.75f, Color::Hex(0x8A5342));
    }

    // Halls with a roof like a saw.
    void Forge() {
        Pad(1, Color::Hex(0x7A6E66));
        const float wall = h * 0.52f;
        Walls({0, 0.2f, 0}, {w, wall, d}, model.walls, Surface::Bricks);
        Windows({0, 0.2f, 0}, {w, wall, d}, 1, true, 0.6f);
        const int teeth = std::max(2, RoundToInt(w / 3.4f));
        for (int i = 0; i < teeth; ++i) {
            const float x0 = -w / 2 + w * static_cast<float>(i) / static_cast<float>(teeth),
                        x1 = x0 + w / static_cast<float>(teeth);
            const float low = wall + 0.2f, high = h * 0.82f, z = d / 2 + 0.2f;
            mesh.surface = Surface::Sheet;
            mesh.AddQuad({x0, high, -z}, {x0, high, z}, {x1, low, z}, {x1, low, -z}, model.roof);
            mesh.surface = Surface::Glass;
            mesh.AddQuad({x0, low, -z}, {x0, low, z}, {x0, high, z}, {x0, high, -z}, Color::Hex(0xE0A860), Fire);
            mesh.surface = Surface::Bricks;
            for (float side : {-z, z})
                mesh.AddTriangle({x0, low, side}, {x0, high, side}, {x1, low, side}, Shade(model.walls, 1.04f));
            mesh.surface = Surface::Plain;
        }
        Chimney({w * 0.38f, 0.2f, d * 0.36f}, h * 1.25f, 0.6f, Color::Hex(0x8A5342));
        if (tier >= 3) Chimney({w * 0.16f, 0.2f, d * 0.38f}, h * 1.1f, 0.5f, Color::Hex(0x8A5342));
        if (tier >= 2) CrateStack({-w * 0.3f, 0.25f, -d * 0.5f - 0.5f});
    }

    // ---- the bunker ----

    void Reactor() {
        Pad(1.4f, Color::Hex(0x7E8474));
        const float r = std::min(w, d) * 0.46f;
        mesh.surface = Surface::Plaster;
        mesh.AddDrum({0, 0.2f, 0}, r * 1.1f, h * 0.16f, Shade(model.walls, 0.9f), model.walls, r, 12);
        mesh.AddDome({0, h * 0.16f, 0}, r * 0.92f, h * 0.34f, model.walls);
        mesh.surface = Surface::Plain;
        for (int i = 0; i < 12; ++i) {
            const float around = 2 * Pi * (static_cast<float>(i) + 0.5f) / 12;
            Bulb({Cos(around) * r * 1.02f, h * 0.16f + 0.3f, Sin(around) * r * 1.02f}, 0.32f, i % 3 ? Cold : Lamp);
        }
        // What keeps the lamps burning stands in the middle.
        mesh.AddDrum({0, h * 0.46f, 0}, r * 0.36f, h * 0.08f, Dark, Steel, -1, 16);
        Shining(Cold,
                [&] { mesh.AddDrum({0, h * 0.54f, 0}, r * 0.26f, h * 0.2f, Color::Hex(0xBFF5E6), Cold, -1, 16); });
        for (int i = 0; i < 4; ++i) {
            const float around = Pi / 2 * static_cast<float>(i) + 0.4f;
            const Vector3 out{Cos(around), 0, Sin(around)};
            mesh.AddBeam(out * (r * 0.3f) + Vector3{0, h * 0.54f, 0}, out * (r * 0.3f) + Vector3{0, h * 0.76f, 0},
                         0.24f, Dark);
            mesh.AddBeam(out * (r * 0.36f) + Vector3{0, h * 0.5f, 0}, out * (r * 1.12f) + Vector3{0, 0.6f, 0}, 0.5f,
                         model.roof);
        }
        mesh.AddDrum({0, h * 0.74f, 0}, r * 0.4f, h * 0.06f, model.roof, Shade(model.roof, 1.1f), -1, 16);
        mesh.AddBeam({0, h * 0.8f, 0}, {0, h, 0}, 0.18f, Dark);
        Bulb({0, h - 0.2f, 0}, 0.4f, Color::Hex(0xFF5A4A));
        for (int i = 0; i < tier; ++i) {
            const Vector3 at{-w * 0.42f + 1.7f * static_cast<float>(i), 0.2f, -d * 0.5f};
            mesh.AddBox(at, {1.3f, 1.8f, 1}, Color::Hex(0x5F6B5A), Shade(Steel, 1.1f));
            Bulb(at + Vector3{0, 1.2f, -0.5f}, 0.22f, Cold);
        }
        mesh.AddBox({0, 0.2f, -r * 1.08f}, {2.6f, h * 0.2f, 0.8f}, Shade(model.walls, 0.8f), model.walls);
        mesh.AddBox({0, 0.2f, -r * 1.08f - 0.42f}, {1.7f, h * 0.16f, 0.1f}, Color::Hex(0xB98A2E));
    }

    // A house under a roof of sheet metal and moss.
    void Burrow() {
        Pad(0.8f, Color::Hex(0x6B5F4A));
        const int count = tier >= 3 ? 2 : 1;
        for (int i = 0; i < count; ++i) {
            const float deep = d / static_cast<float>(count);
            const Vector3 at{0, 0.2f, -d / 2 + deep * (static_cast<float>(i) + 0.5f)};
            Barrel(at, {w, h * 0.8f, deep * 0.96f}, i % 2 ? model.roof : Lerp(model.roof, Color::Hex(0x6F7F4A), 0.45f),
                   model.walls, Surface::Sheet);
            for (int patch = 0; patch < 3; ++patch) {
                const float x = random.Float(-0.4f, 0.4f) * w;
                mesh.AddRock(at + Vector3{x, h * 0.72f, 0}, {w * 0.2f, h * 0.16f, deep * 0.4f}, Color::Hex(0x6E8246),
                             static_cast<uint32_t>(patch + i * 3));
            }
            const float end = -w / 2 - 0.04f;
            mesh.AddQuad({end, 0.2f, at.z - 0.6f}, {end, 0.2f, at.z + 0.6f}, {end, 2.3f, at.z + 0.6f},
                         {end, 2.3f, at.z - 0.6f}, Color::Hex(0x5A3A22));
            Bulb({end - 0.1f, 2.5f, at.z}, 0.3f);
        }
        // Dormers look toward the viewer.
        for (int i = 0; i < 3; ++i) {
            const float x = (static_cast<float>(i) - 1) * w * 0.28f;
            mesh.AddBox({x, 0.2f + h * 0.16f, -d * 0.46f}, {1.4f, h * 0.3f, 1}, Shade(model.walls, 1.05f), model.roof);
            Shining(Lamp, [&] {
                mesh.AddBox({x, 0.3f + h * 0.22f, -d * 0.46f - 0.5f}, {0.9f, h * 0.16f, 0.06f}, Color::Hex(0xF2C26B));
            });
        }
        mesh.AddDrum({w * 0.3f, h * 0.6f, d * 0.2f}, 0.28f, h * 0.6f, Steel, Dark, -1, 10);
        mesh.AddDrum({w * 0.3f, h * 1.2f, d * 0.2f}, 0.45f, 0.3f, Dark, Steel, 0, 10);
    }

    // ---- the last tower ----

    void Spire() {
        Pad(1.4f);
        const float half = std::min(w, d) * 0.32f, base = h * 0.2f;
        Walls({0, 0.2f, 0}, {w * 0.82f, base, d * 0.82f}, model.walls, Surface::Plaster);
        Windows({0, 0.2f, 0}, {w * 0.82f, base, d * 0.82f}, 1, true, 0.8f);
        FlatRoof({0, base + 0.2f, 0}, w * 0.82f, d * 0.82f, model.roof);
        AddLattice(mesh, {0, base + 0.3f, 0}, half * 0.8f, half * 0.16f, h * 1.15f - base, Color::Hex(0xC2502F));
        for (int i = 0; i < 2 + (tier >= 3); ++i) {  // cabins hang in it
            const float up = h * (0.42f + 0.2f * static_cast<float>(i)),
                        side = half * (1.5f - 0.3f * static_cast<float>(i));
            Walls({0, up, 0}, {side, h * 0.08f, side}, White, Surface::Sheet);
            Windows({0, up, 0}, {side, h * 0.08f, side}, 1, false, 0.9f);
            mesh.AddBox({0, up + h * 0.08f, 0}, {side + 0.5f, 0.16f, side + 0.5f}, model.roof,
                        Shade(model.roof, 1.15f));
        }
        for (int i = 0; i < 2 + tier; ++i) {  // and ears to listen with
            const float around = 2.4f * static_cast<float>(i) + 3.6f, up = h * (0.34f + 0.1f * static_cast<float>(i));
            const Vector3 out{Cos(around), 0, Sin(around)};
            const float r = half * (0.42f - 0.03f * static_cast<float>(i));
            mesh.AddBeam({0, up, 0}, out * half + Vector3{0, up, 0}, 0.16f, Steel);
            AddDish(mesh, out * half + Vector3{0, up, 0}, r);
        }
        Bulb({0, h * 1.15f + 0.3f, 0}, 0.5f, Color::Hex(0xFF4A3A));
        for (float side : {-1.0f, 1.0f})
            mesh.AddBeam({0, h * 0.95f, 0}, {side * w * 0.55f, 0.3f, -d * 0.5f}, 0.07f, Dark);
    }

    // Cabins on legs, one on the other, so that the wind finds little to hold.
    void Perch() {
        Pad(0.4f);
        const int floors = std::min(1 + tier, 3);
        const float leg = h * 0.22f, floor = (h - leg) / 3;
        for (float x : {-0.4f, 0.0f, 0.4f}) {
            for (float z : {-0.4f, 0.4f}) mesh.AddBeam({x * w, 0.2f, z * d}, {x * w, leg + 0.3f, z * d}, 0.34f, Steel);
        }
        for (int i = 0; i < floors; ++i) {
            const float shift = (i % 2 ? 0.08f : -0.05f) * w;
            const Vector3 at{shift, leg + 0.2f + floor * static_cast<float>(i), 0},
                size{w * (0.96f - 0.14f * static_cast<float>(i)), floor - 0.2f, d * 0.84f};
            Walls(at, size, i % 2 ? Shade(model.walls, 1.1f) : model.walls, Surface::Sheet);
            Windows(at, size, 1, i == 0, 0.7f);
            mesh.AddBox(at + Vector3{0, size.y, 0}, {size.x + 0.7f, 0.18f, size.z + 0.7f}, Dark, model.roof);
        }
        const Vector3 top{0, leg + 0.2f + floor * static_cast<float>(floors), 0};
        AddDish(mesh, top + Vector3{-w * 0.2f, 0.4f, 0}, 1.2f);
        mesh.AddBeam(top + Vector3{w * 0.25f, 0, 0}, top + Vector3{w * 0.25f, 3, 0}, 0.12f, Dark);
        for (float side : {-0.34f, 0.34f})
            mesh.AddBeam({w * 0.3f + side, 0.2f, -d * 0.62f}, {w * 0.3f + side, leg + 0.3f, -d * 0.42f}, 0.12f, Wood);
        if (tier >= 2) Flag(top + Vector3{w * 0.36f, 0, d * 0.2f}, 2.6f, model.roof);
    }
};

}  // namespace

Mesh BuildLocal(const BuildingModel& model) { return LocalBuilder(model).Build(); }

}  // namespace dawn

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/models/BuildingParts.h"
#include "engine/models/Landmarks.h"

namespace dawn {

using namespace paints;

namespace {

class HarbourBuilder : BuildingParts {
public:
    explicit HarbourBuilder(const BuildingModel& model) : BuildingParts(model) {}

    Mesh Build() {
        switch (model.shape) {
            case BuildingShape::Steamer: Steamer(); break;
            case BuildingShape::Lighthouse: Lighthouse(); break;
            case BuildingShape::Hulk: Hulk(); break;
            default: break;
        }
        return std::move(mesh);
    }

private:
    void Funnel(Vector3 at, float radius, float height) {
        mesh.AddDrum(at, radius, height, model.roof, Dark, radius * 0.88f, 20);
        mesh.AddDrum(at + Vector3{0, height * 0.62f, 0}, radius * 0.97f, height * 0.12f, White, White, -1, 20);
        mesh.AddDrum(at + Vector3{0, height * 0.9f, 0}, radius * 0.94f, height * 0.1f, Dark, Dark, -1, 20);
    }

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
};

}  // namespace

Mesh BuildInHarbour(const BuildingModel& model) { return HarbourBuilder(model).Build(); }

}  // namespace dawn

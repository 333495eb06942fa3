/*
 * Builds the meshes of four forest buildings out of drums, boxes, beams and lamps, scaled by the
 * width, height and depth of the model. BuildInForest makes a builder for one building, Build
 * picks the method for the shape, and that method adds its parts to the mesh held by the base
 * class. Parts are placed about the middle of the ground, with the front at negative z. Many start
 * where the one below ends, so their heights must change together.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/models/BuildingParts.h"
#include "engine/models/Landmarks.h"

namespace dawn {

using namespace paints;

namespace {

class ForestBuilder : BuildingParts {
public:
    explicit ForestBuilder(const BuildingModel& model) : BuildingParts(model) {}

    Mesh Build() {
        switch (model.shape) {
            case BuildingShape::Reactor: Reactor(); break;
            case BuildingShape::Burrow: Burrow(); break;
            case BuildingShape::Cookhouse: Cookhouse(); break;
            case BuildingShape::LoomHouse: LoomHouse(); break;
            default: break;
        }
        // The mesh is a member, so a plain return would copy it. Moving it out leaves the builder
        // spent: call Build once for a builder.
        return std::move(mesh);
    }

private:
    void Reactor() {
        Pad(1.4f, Color::Hex(0x7E8474));
        // The shorter side decides the radius on an oblong plot: 10 by 8 gives 8 * 0.46 = 3.68.
        const float r = std::min(w, d) * 0.46f;
        mesh.surface = Surface::Plaster;
        mesh.AddDrum({0, 0.2f, 0}, r * 1.1f, h * 0.16f, Shade(model.walls, 0.9f), model.walls, r, 12);
        mesh.AddDome({0, h * 0.16f, 0}, r * 0.92f, h * 0.34f, model.walls);
        mesh.surface = Surface::Plain;
        for (int i = 0; i < 12; ++i) {
            // The half turns the ring by 15 degrees, so lamps stand at 15, 45, 75 and so on. Those
            // with i of 0, 3, 6 and 9 are warm, the others cold.
            const float around = 2 * Pi * (static_cast<float>(i) + 0.5f) / 12;
            Bulb({Cos(around) * r * 1.02f, h * 0.16f + 0.3f, Sin(around) * r * 1.02f}, 0.32f, i % 3 ? Cold : Lamp);
        }
        // What keeps the lamps burning stands in the middle.
        mesh.AddDrum({0, h * 0.46f, 0}, r * 0.36f, h * 0.08f, Dark, Steel, -1, 16);
        // From here up the parts stack: the glowing drum fills 0.54 to 0.74 of the height, the cap
        // 0.74 to 0.8, and the mast the rest.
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
        // The porch front lies 0.4 before its middle; the door, 0.1 thick and 0.42 out, stands
        // 0.07 proud of it.
        mesh.AddBox({0, 0.2f, -r * 1.08f - 0.42f}, {1.7f, h * 0.16f, 0.1f}, Color::Hex(0xB98A2E));
    }

    // A house under a roof of sheet metal and moss.
    void Burrow() {
        Pad(0.8f, Color::Hex(0x6B5F4A));
        // From tier 3 on two barrels share the depth. With d = 12 each gets 6 and they stand at z
        // = -3 and 3; the 0.96 leaves a gap between them.
        const int count = tier >= 3 ? 2 : 1;
        for (int i = 0; i < count; ++i) {
            const float deep = d / static_cast<float>(count);
            const Vector3 at{0, 0.2f, -d / 2 + deep * (static_cast<float>(i) + 0.5f)};
            Barrel(at, {w, h * 0.8f, deep * 0.96f}, i % 2 ? model.roof : Lerp(model.roof, Color::Hex(0x6F7F4A), 0.45f),
                   model.walls, Surface::Sheet);
            for (int patch = 0; patch < 3; ++patch) {
                const float x = random.Float(-0.4f, 0.4f) * w;
                // Seeds run from 0 to 5 over both barrels, so no two patches are built from the
                // same one.
                mesh.AddRock(at + Vector3{x, h * 0.72f, 0}, {w * 0.2f, h * 0.16f, deep * 0.4f}, Color::Hex(0x6E8246),
                             static_cast<uint32_t>(patch + i * 3));
            }
            // A little outside the end wall, so that the flat door doesn't flicker against it.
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

    // Pots as high as a man, on fires that never go out.
    void Cookhouse() {
        const Color copper = Color::Hex(0xC27A42), stone = Color::Hex(0x8A8474);
        Pad(1.2f, stone);
        Barrel({0, 0.2f, d * 0.2f}, {w, h * 0.62f, d * 0.6f}, model.roof, model.walls, Surface::Sheet);
        for (float x : {-0.3f, 0.3f})
            Chimney({x * w, 0.2f, d * 0.42f}, h * (x < 0 ? 1.05f : 0.9f), 0.6f, Color::Hex(0x8A5342));
        mesh.surface = Surface::Bricks;
        mesh.AddBox({0, 0.2f, -d * 0.3f}, {w * 0.98f, 0.7f, d * 0.34f}, Shade(stone, 0.85f), stone);
        mesh.surface = Surface::Plain;
        // Tier 0 gives one pot, tier 1 two, and higher ones three, as soups has three colours to
        // index.
        const int pots = std::min(1 + tier, 3);
        static constexpr uint32_t soups[] = {0xE0932E, 0x8FB04A, 0xC2452F};
        for (int i = 0; i < pots; ++i) {
            // Centres the row: three pots stand at -0.31, 0 and 0.31 of w, two at -0.155 and
            // 0.155.
            const float r = w * 0.125f, x = (static_cast<float>(i) - 0.5f * static_cast<float>(pots - 1)) * w * 0.31f;
            const Vector3 at{x, 0.9f, -d * 0.3f};
            Shining(Fire, [&] { mesh.AddDrum(at, r * 0.75f, 0.5f, Fire, Color::Hex(0xFFD08A), r * 0.5f, 10); });
            // Radius and height up the side: a neck of 0.86 r at 1.45 r, where the soup lies, and
            // a rim flaring above it.
            const Vector2 outline[] = {{r * 0.4f, 0},          {r * 0.9f, r * 0.3f}, {r * 1.02f, r * 0.9f},
                                       {r * 0.86f, r * 1.45f}, {r, r * 1.6f},        {r * 0.86f, r * 1.6f}};
            mesh.AddTurned(at + Vector3{0, 0.4f, 0}, outline, copper, 18);
            mesh.AddDrum(at + Vector3{0, 0.4f + r * 1.45f, 0}, r * 0.86f, 0.06f, copper, Color::Hex(soups[i]), -1, 18);
            mesh.AddBeam(at + Vector3{r * 0.2f, r * 1.7f, 0}, at + Vector3{r * 0.9f, r * 3.1f, r * 0.3f}, 0.16f,
                         Wood);  // a ladle
        }
        for (int i = 0; i < 7; ++i) Bulb({(static_cast<float>(i) - 3) * w * 0.15f, h * 0.5f, -d * 0.1f}, 0.26f);
    }

    // Its threads hang from the ridge to the ground, and become cloth on the way.
    void LoomHouse() {
        static constexpr uint32_t colors[] = {0xB5382B, 0xE0A83A, 0xEFE6D0, 0x2F7F85, 0x7A4A86};
        Pad(1, Color::Hex(0x7A7260));
        Barrel({0, 0.2f, d * 0.22f}, {w, h * 0.72f, d * 0.56f}, model.roof, model.walls, Surface::Sheet);
        const float half = w * 0.42f;
        const Vector3 top{0, h, d * 0.02f}, foot{0, 0.7f, -d * 0.5f};
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddBeam({side * (half + 0.3f), 0.2f, foot.z}, {side * (half + 0.3f), h + 0.4f, top.z}, 0.42f, Wood);
            mesh.AddBeam({side * (half + 0.3f), 0.2f, d * 0.3f}, {side * (half + 0.3f), h, top.z}, 0.3f,
                         Shade(Wood, 0.8f));
        }
        for (Vector3 beam : {top, foot})
            mesh.AddBeam(beam - Vector3{half + 0.6f, 0, 0}, beam + Vector3{half + 0.6f, 0, 0}, 0.5f, Shade(Wood, 1.1f));
        // Maps a share of the way from the foot beam (0) to the top beam (1) to a point on the
        // leaning plane that cloth and threads share.
        const auto at = [&](float x, float up) { return Vector3{x, 0, 0} + foot + (top - foot) * up; };
        constexpr int Columns = 18, Rows = 12;
        // Tier 0 weaves 0.3 of the way up and tier 4 0.78; the limit keeps bare threads in sight
        // above the cloth.
        const float step = 2 * half / Columns, woven = 0.3f + 0.12f * static_cast<float>(std::min(tier, 4));
        for (int i = 0; i < Columns; ++i) {
            const float x = -half + step * static_cast<float>(i);
            // Counts columns outward from the middle on both sides: 8 and 9 give 0, while 0 and 17
            // give 8. Integer division drops the half.
            const int aside = std::abs(2 * i + 1 - Columns) / 2;
            for (int row = 0; row < Rows; ++row) {
                const float a = woven * static_cast<float>(row) / Rows, b = woven * static_cast<float>(row + 1) / Rows;
                // Distances from the middle column and from row 5 add up, which draws nested
                // diamonds that repeat after 7. Column 4, row 2 gives (4 + 3) % 7 = 0, the colour
                // of the middle.
                const int ring = (aside + std::abs(row - 5)) % 7;
                const Color color = row == 0 || row == Rows - 1 ? Color::Hex(colors[1])
                                                                : Color::Hex(colors[ring < 2   ? 0
                                                                                    : ring < 3 ? 2
                                                                                    : ring < 5 ? 3
                                                                                    : ring < 6 ? 1
                                                                                               : 4]);
                mesh.AddQuad(at(x, a), at(x + step, a), at(x + step, b), at(x, b), color);
            }
            mesh.AddBeam(at(x + step / 2, woven), at(x + step / 2, 1), 0.09f, Color::Hex(colors[i % 5]));
        }
        for (int i = 0; i < 4; ++i) {  // rolls that are done
            // Three rolls lie side by side, 0.85 apart; the fourth goes back to the first place,
            // 0.7 higher and 0.4 along, and so rests in the hollow between two.
            const Vector3 roll{w * 0.5f + 0.2f, 0.55f + (i == 3 ? 0.7f : 0),
                               -d * 0.3f + 0.85f * static_cast<float>(i % 3) + (i == 3 ? 0.4f : 0)};
            mesh.AddLimb(roll - Vector3{1, 0, 0}, roll + Vector3{0.8f, 0, 0}, 0.4f, 0.4f, Color::Hex(colors[i]), 12);
        }
        for (float side : {-1.0f, 1.0f}) Bulb({side * (half + 0.3f), h + 0.5f, top.z}, 0.45f);
        Bulb({0, h + 0.3f, top.z - 0.3f}, 0.4f);
    }
};

}  // namespace

Mesh BuildInForest(const BuildingModel& model) { return ForestBuilder(model).Build(); }

}  // namespace dawn

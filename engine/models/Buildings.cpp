/*
 * Turns the description of a building or a prop into a mesh. For a building, one method chosen by
 * its shape adds the body, and shapes not handled here are offered to the builders of the single
 * places. Improvements, damage and scaffolding then follow in that order, and a dark building
 * loses its lights last, so that this covers everything added before. All steps append to the one
 * mesh inherited from BuildingParts, and most sizes are shares of the model's width, height and
 * depth. Props take a shorter way: a picture comes from its plan, and other shapes go to the
 * everyday things first and to the landmarks second.
 */
#include <algorithm>
#include <utility>

#include "engine/models/BuildingParts.h"
#include "engine/models/Landmarks.h"
#include "engine/models/SolidModel.h"
#include "engine/models/Things.h"

// The shapes of buildings. Each is put together from boxes, drums and beams, in its own size and colours.
namespace dawn {

using namespace paints;

namespace {

// Good for one Build only, because the finished mesh is moved out of it and the shapes append to
// whatever the mesh holds.
class Builder : BuildingParts {
public:
    explicit Builder(const BuildingModel& model) : BuildingParts(model) {}

    Mesh Build() {
        switch (model.shape) {
            case BuildingShape::Block: Block(); break;
            case BuildingShape::Hall: Hall(); break;
            case BuildingShape::Greenhouse: Greenhouse(); break;
            case BuildingShape::Tanks: Tanks(); break;
            case BuildingShape::Generator: Generator(); break;
            case BuildingShape::Keep: Keep(); break;
            case BuildingShape::Pump: Pump(); break;
            case BuildingShape::Watchtower: Watchtower(); break;
            case BuildingShape::WaterTower: WaterTower(); break;
            case BuildingShape::Hospital: Hospital(); break;
            case BuildingShape::Tents: Tents(); break;
            case BuildingShape::Mast: Mast(); break;
            case BuildingShape::Workshop: Workshop(); break;
            case BuildingShape::Dome: Dome(); break;
            case BuildingShape::Site: Site(); break;
            case BuildingShape::Shelters: Shelters(); break;
            case BuildingShape::MovieScreen: MovieScreen(); break;
            default:
                // A builder returns an empty mesh for a shape that is not its own, so the first
                // one that returns triangles wins and the rest are no longer called.
                for (const auto build : {BuildInHarbour, BuildInFoundry, BuildInForest, BuildOnTower}) {
                    if (mesh.triangles.empty()) mesh = build(model);
                }
        }
        // The house goes in as it stands before anything is added to it. A building site is left
        // out, since there is no house yet to improve.
        if (model.tier > 1 && model.shape != BuildingShape::Site) {
            const Mesh more = BuildImprovements(model, mesh);
            mesh.triangles.insert(mesh.triangles.end(), more.triangles.begin(), more.triangles.end());
        }
        if (model.damage > 0) Damage();
        if (model.scaffolding > 0) Scaffolding();
        // This must stay after all steps that add triangles, or their lights would remain on.
        if (model.isDark) {
            for (Mesh::Triangle& triangle : mesh.triangles) triangle.light = {};
        }
        // The mesh is a member, which a plain return would copy.
        return std::move(mesh);
    }

private:
    // ---- whole buildings ----

    void Block() {
        Pad();
        // One floor for about 3 of height: a height of 10 gives 3 floors, and a very low block
        // still gets one.
        const int floors = std::max(1, RoundToInt(h / 3));
        Walls({0, 0.2f, 0}, {w, h, d}, model.walls, Surface::Bricks);
        Windows({0, 0.2f, 0}, {w, h, d}, floors);
        FlatRoof({0, h + 0.2f, 0}, w, d, model.roof);
        if (tier >= 2) {
            // The smaller upper part sits off the middle, from -0.15 to 0.35 of the width. Its
            // windows are drawn after those below, so reaching tier 2 does not change which of the
            // lower windows are lit.
            const float upper = h * 0.45f;
            Walls({w * 0.1f, h + 0.3f, d * 0.1f}, {w * 0.5f, upper + 0.2f, d * 0.5f}, Shade(model.walls, 1.06f),
                  Surface::Plaster);
            Windows({w * 0.1f, h + 0.5f, d * 0.1f}, {w * 0.5f, upper, d * 0.5f}, std::max(1, floors / 2), false);
            FlatRoof({w * 0.1f, h + 0.5f + upper, d * 0.1f}, w * 0.5f, d * 0.5f, model.roof, false);
        }
        if (tier >= 4) Flag({-w * 0.38f, h + 0.4f, d * 0.38f}, 3.5f, Red);
    }

    void Hall() {
        Pad();
        // The walls take 55% of the height and the gable the rest, so the roof ends at h + 0.2
        // however the two are split.
        const float wall = h * 0.55f;
        Walls({0, 0.2f, 0}, {w, wall, d}, model.walls, Surface::Planks);
        Windows({0, 0.2f, 0}, {w, wall, d}, 1);
        Gable({0, wall + 0.2f, 0}, {w + 0.7f, h - wall, d + 0.7f}, model.roof, Surface::Tiles);
        // The planks and the ridge.
        const bool alongX = w >= d;
        // The beam runs along the longer side, or along x if both are equal. It ends 0.35 beyond
        // the walls, which is half of the 0.7 by which the gable is wider, so it is flush with the
        // roof's edge.
        const Vector3 ridge = alongX ? Vector3{w / 2 + 0.35f, h + 0.25f, 0} : Vector3{0, h + 0.25f, d / 2 + 0.35f};
        mesh.AddBeam(Vector3{-ridge.x, ridge.y, -ridge.z}, ridge, 0.3f, Shade(model.roof, 0.8f));
        // It starts at the top of the walls and ends at 1.3 times the height. For a height of 6
        // that is 7.8, well over the ridge at 6.2.
        if (tier >= 2) Chimney({w * 0.25f, wall, d * 0.2f}, h * 0.75f, 0.45f, Color::Hex(0x9C6B52));
        if (tier >= 3) {
            mesh.AddBox({-w * 0.5f - 0.9f, 0.2f, d * 0.15f}, {1.8f, wall * 0.75f, d * 0.45f}, Shade(model.walls, 1.08f),
                        Shade(model.roof, 0.9f));
        }
        if (tier >= 2) CrateStack({-w * 0.15f, 0.25f, -d * 0.5f - 0.5f});
    }

    void Greenhouse() {
        Pad(1, Color::Hex(0x8F7A5C));
        const Color pane = Color::Hex(0x8FD6A0), frame = Color::Hex(0xE8F1E4), light = Color::Hex(0xB8FFB0);
        const int houses = tier >= 3 ? 3 : tier >= 2 ? 2 : 1;
        // The depth is shared out evenly. With a depth of 9 at tier 3, each house gets 3 and their
        // middles are at -3, 0 and 3. Taking 0.15 off each half leaves a gap of 0.3 between
        // neighbours.
        const float each = d / static_cast<float>(houses), wall = h * 0.5f;
        for (int i = 0; i < houses; ++i) {
            const float z = -d / 2 + each * (static_cast<float>(i) + 0.5f), half = each / 2 - 0.15f;
            mesh.AddBox({0, 0.2f, z}, {w, 0.4f, half * 2}, Color::Hex(0x9B8264));
            // Remembers where the glass begins, so that the loop below lights the panes and the
            // glass roof but neither the bed before them nor the frame after them.
            const size_t before = mesh.triangles.size();
            mesh.surface = Surface::Glass;
            mesh.AddBox({0, 0.6f, z}, {w - 0.1f, wall, half * 2 - 0.1f}, pane);
            mesh.AddGable({0, wall + 0.6f, z}, {w, h - wall, half * 2}, Shade(pane, 1.08f), pane);
            mesh.surface = Surface::Plain;
            for (size_t t = before; t < mesh.triangles.size(); ++t) mesh.triangles[t].light = Shade(light, 0.3f);
            const int bars = std::max(3, RoundToInt(w / 1.4f));
            // Counts one more than the bars, so that both ends of the house get a post. A width of
            // 7 gives 5 spaces and 6 pairs of posts.
            for (int bar = 0; bar <= bars; ++bar) {
                const float x = -w / 2 + w * static_cast<float>(bar) / static_cast<float>(bars);
                for (float side : {-1.0f, 1.0f}) {
                    mesh.AddBeam({x, 0.5f, z + side * half}, {x, wall + 0.6f, z + side * half}, 0.11f, frame);
                    mesh.AddBeam({x, wall + 0.6f, z + side * half}, {x, h + 0.6f, z}, 0.11f, frame);
                }
            }
            mesh.AddBeam({-w / 2, h + 0.6f, z}, {w / 2, h + 0.6f, z}, 0.2f, frame);
            // Rows of green behind the panes.
            for (int plant = 0; plant < 7; ++plant) {
                const float x = -w / 2 + w * (static_cast<float>(plant) + 0.5f) / 7;
                // Each plant draws its own height above the bed, up to 0.55 of the glass wall, so
                // the tops stay below the eaves. They are flat shapes along the -z side, a little
                // outside the glass so that it does not cover them.
                const float up = 0.7f + random.Float(0.3f, wall * 0.55f);
                mesh.AddQuad({x - 0.4f, 0.7f, z - half - 0.03f}, {x + 0.4f, 0.7f, z - half - 0.03f},
                             {x + 0.25f, up, z - half - 0.03f}, {x - 0.25f, up, z - half - 0.03f},
                             Color::Hex(0x4E9A4A));
            }
        }
    }

    void Tanks() {
        Pad(0.8f);
        // The upper limit of 5 is also the number of places below, so raising it needs more
        // places. From four tanks on the radius shrinks to make room.
        const int count = std::clamp(tier + 1, 2, 5);
        const float radius = std::min(w, d) * (count > 3 ? 0.21f : 0.25f);
        const std::array<Vector3, 5> places{Vector3{w * 0.24f, 0.25f, d * 0.24f},
                                            {-w * 0.24f, 0.25f, d * 0.24f},
                                            {w * 0.24f, 0.25f, -d * 0.24f},
                                            {-w * 0.24f, 0.25f, -d * 0.24f},
                                            {0, 0.25f, 0}};
        for (int i = 0; i < count; ++i) {
            // The first tank and the one in the middle have the full height, the others 78% of it.
            const float height = h * (i == 0 || i == 4 ? 1 : 0.78f);
            mesh.AddDrum(places[i], radius, height, model.walls, Shade(model.walls, 1.22f));
            for (float band : {0.3f, 0.62f, 0.94f}) {
                // The bands are 0.07 wider than the tank, or they would vanish inside it. Their
                // heights are shares of the tank's own height, so low tanks keep the same pattern.
                mesh.AddDrum(places[i] + Vector3{0, height * band, 0}, radius + 0.07f, height * 0.05f,
                             Shade(model.walls, 0.8f), Shade(model.walls, 0.9f));
            }
            mesh.AddDrum(places[i] + Vector3{0, height, 0}, radius * 0.25f, 0.35f, Steel, Steel, -1, 12);
        }
        for (float side : {-1.0f, 1.0f}) {
            // The two long pipes run through the rows of tanks at 0.24 of the depth, and the one
            // after the loop joins them at their -x ends.
            mesh.AddBeam({-w * 0.4f, 0.8f, side * d * 0.24f}, {w * 0.4f, 0.8f, side * d * 0.24f}, 0.35f, model.roof);
        }
        mesh.AddBeam({-w * 0.4f, 0.8f, -d * 0.4f}, {-w * 0.4f, 0.8f, d * 0.4f}, 0.35f, model.roof);
    }

    // A furnace with eight sides.
    void Generator() {
        Pad(1.6f);
        // For a height of 20 the body is 9 high and starts at 3.15, so the roof plate begins at
        // 12.15.
        const float r = std::min(w, d) * 0.36f, body = h * 0.45f, foot = body * 0.35f;
        const Color hot = Color::Hex(0xFF9A3C);
        // Gives the corners of the eight sides. Index 8 is a full turn and falls on corner 0, so i
        // + 1 needs no wrapping.
        auto corner = [](int i, float out, float up) {
            const float a = 2 * Pi * static_cast<float>(i) / 8;
            return Vector3{Cos(a) * out, up, Sin(a) * out};
        };
        mesh.surface = Surface::Bricks;
        mesh.AddDrum({0, 0.2f, 0}, r * 1.3f, foot, Shade(model.walls, 0.85f), Shade(model.walls, 1.05f), -1, 8);
        mesh.surface = Surface::Plaster;
        mesh.AddDrum({0, foot, 0}, r * 1.05f, body, model.walls, model.walls, r * 0.9f, 8);
        mesh.surface = Surface::Plain;
        for (int i = 0; i < 8; ++i) {
            // Ribs, a railing, and the fire behind its grates.
            mesh.AddBeam(corner(i, r * 1.07f, foot), corner(i, r * 0.92f, foot + body), 0.36f, Shade(Steel, 0.75f));
            mesh.AddBeam(corner(i, r * 1.27f, foot + 1.2f), corner(i + 1, r * 1.27f, foot + 1.2f), 0.12f,
                         Color::Hex(0xE0B04A));
            mesh.AddBeam(corner(i, r * 1.27f, foot + 0.2f), corner(i, r * 1.27f, foot + 1.2f), 0.14f,
                         Color::Hex(0xE0B04A));
            const float a = 2 * Pi * (static_cast<float>(i) + 0.5f) / 8;
            const Vector3 out{Cos(a), 0, Sin(a)}, along{-Sin(a), 0, Cos(a)};
            auto point = [&](float aside, float up, float further) {
                // The middle of a side is nearer to the axis than its corners, by the cosine of
                // 22.5 degrees, about 0.924. So the wall there runs from 0.970 r at the foot to
                // 0.832 r at the top. The line from 0.975 to 0.835 keeps just outside it. Changing
                // the radii of the body means changing these numbers too.
                return out * (r * (0.975f - 0.14f * up) + further) + along * (aside * r) +
                       Vector3{0, foot + body * up, 0};
            };
            auto pane = [&](float wide, float low, float high, float further, Color color, Color light) {
                mesh.AddQuad(point(-wide, low, further), point(wide, low, further), point(wide, high, further),
                             point(-wide, high, further), color, light);
            };
            // The layers lie one before the other: the dark opening at 0.03, the fire at 0.07 and
            // the bars at 0.12. With equal distances they would fight for the same plane.
            pane(0.28f, 0.26f, 0.8f, 0.03f, Dark, {});
            pane(0.22f, 0.32f, 0.5f, 0.07f, Color::Hex(0xFFC45A), hot);
            pane(0.22f, 0.5f, 0.74f, 0.07f, hot, hot);
            for (float aside : {-0.11f, 0.0f, 0.11f}) {
                mesh.AddBeam(point(aside, 0.3f, 0.12f), point(aside, 0.76f, 0.12f), 0.14f, Dark);
            }
        }
        const float top = foot + body;
        mesh.AddDrum({0, top, 0}, r * 1.04f, h * 0.06f, model.roof, Shade(model.roof, 1.15f), -1, 8);
        mesh.surface = Surface::Sheet;
        mesh.AddDrum({0, top + h * 0.06f, 0}, r * 0.8f, h * 0.2f, Steel, Shade(Steel, 0.8f), r * 0.4f, 8);
        mesh.surface = Surface::Plain;
        // It begins 0.02 of the height below the upper end of the hood, which leaves no gap
        // between them.
        Chimney({0, top + h * 0.24f, 0}, h * 0.38f, r * 0.3f, Shade(Steel, 0.9f));
        const int pipes = std::clamp(tier + 1, 2, 4);
        for (int i = 0; i < pipes; ++i) {
            // The first two pipes stand on the +z side and the next two on the -z side, with x
            // changing sign each time. That makes four different corners, and a fifth pipe would
            // fall on a used one.
            const float x = (i % 2 ? 1.0f : -1.0f) * w * 0.42f, z = (i < 2 ? 1.0f : -1.0f) * d * 0.42f;
            // The heights go through 0.62, 0.72 and 0.82 of the building, and the fourth pipe is
            // as high as the first.
            Chimney({x, 0.2f, z}, h * (0.62f + 0.1f * static_cast<float>(i % 3)), 0.55f, Rust);
            mesh.AddBeam({x, h * 0.22f, z}, {0, h * 0.3f, 0}, 0.45f, Steel);
        }
        for (int i = 0; i < tier; ++i) {
            mesh.AddDrum({-w * 0.5f + 1.2f * static_cast<float>(i), 0.25f, -d * 0.48f}, 0.5f, 1.2f,
                         Color::Hex(0xC7772E), Color::Hex(0xE39A4E), -1, 14);
        }
    }

    void Keep() {
        Pad(1.5f);
        // The wide lower part and the narrower upper one together reach 66% of the height, and the
        // rest is left for what stands on top.
        const float wall = h * 0.36f, upper = h * 0.3f, inner = 0.6f;
        Walls({0, 0.2f, 0}, {w * 0.88f, wall, d * 0.88f}, model.walls, Surface::Bricks);
        Windows({0, 0.2f, 0}, {w * 0.88f, wall, d * 0.88f}, 2);
        mesh.AddBox({0, wall + 0.2f, 0}, {w * 0.9f, 0.3f, d * 0.9f}, model.roof, Shade(model.walls, 1.12f));
        // Starts 0.1 above the foot of the slab, inside it, so that no gap shows where the upper
        // part begins.
        Walls({0, wall + 0.3f, 0}, {w * inner, upper, d * inner}, Shade(model.walls, 1.05f), Surface::Plaster);
        Windows({0, wall + 0.3f, 0}, {w * inner, upper, d * inner}, 2, false);
        FlatRoof({0, wall + upper + 0.3f, 0}, w * inner, d * inner, model.roof, false);
        for (float x : {-1.0f, 1.0f}) {
            for (float z : {-1.0f, 1.0f}) {
                // The towers stand at 0.43 of the width and depth while the walls end at 0.44, so
                // each tower encloses a corner of the lower part. Their side comes from the width
                // alone, which keeps them square on any ground.
                const Vector3 at{x * w * 0.43f, 0.2f, z * d * 0.43f};
                const float side = w * 0.13f, high = h * 0.62f;
                Walls(at, {side, high, side}, Shade(model.walls, 0.94f), Surface::Bricks);
                Windows(at, {side, high, side}, 3, false, 0.7f);
                mesh.surface = Surface::Tiles;
                mesh.AddPyramid(at + Vector3{0, high, 0}, {side * 1.35f, side * 1.1f, side * 1.35f}, model.roof);
                mesh.surface = Surface::Plain;
            }
        }
        if (tier >= 2) Flag({0, wall + upper + 0.6f, 0}, 4, Red);
        if (tier >= 3) {
            mesh.AddBox({0, wall + upper + 0.5f, 0}, {w * 0.3f, upper * 0.7f, d * 0.3f}, Shade(model.walls, 1.1f));
            Windows({0, wall + upper + 0.5f, 0}, {w * 0.3f, upper * 0.7f, d * 0.3f}, 1, false, 0.8f);
            // The pyramid starts where the small top floor ends: that begins 0.5 above wall +
            // upper and is 0.7 of upper high.
            mesh.AddPyramid({0, wall + upper * 1.7f + 0.5f, 0}, {w * 0.36f, h * 0.16f, d * 0.36f}, model.roof);
        }
    }

    void Pump() {
        Pad(0.6f, Color::Hex(0x8C7B66));
        const float top = h * 0.62f;
        mesh.AddBox({0, 0.2f, 0}, {w * 0.8f, 0.5f, d * 0.3f}, Dark, Steel);
        for (float side : {-1.0f, 1.0f}) {
            // Each pair of legs leans together to carry the beam at its middle. Their feet have
            // fixed distances and do not move apart on wider ground.
            mesh.AddBeam({-1.2f, 0.5f, side * 0.8f}, {0, top, side * 0.25f}, 0.3f, model.walls);
            mesh.AddBeam({1.2f, 0.5f, side * 0.8f}, {0, top, side * 0.25f}, 0.3f, model.walls);
        }
        // The beam is frozen in mid swing, with its -x end up. For a height of 10 the middle is at
        // 6.2 and the ends are at 7.4 and 5, and what hangs at either end takes its length from
        // these.
        const float tilt = h * 0.12f, reach = w * 0.4f;
        mesh.AddBeam({-reach, top + tilt, 0}, {reach, top - tilt, 0}, 0.55f, model.roof);
        mesh.AddBox({-reach, top + tilt - 1.3f, 0}, {0.8f, 1.9f, 0.7f}, model.roof, Shade(model.roof, 1.2f));
        mesh.AddBeam({-reach - 0.2f, 0.3f, 0}, {-reach - 0.2f, top + tilt - 1, 0}, 0.12f, Steel);
        mesh.AddDrum({reach * 0.95f, 0.6f, 0}, 0.9f, 0.9f, Rust, Shade(Rust, 1.2f), -1, 18);
        mesh.AddBeam({reach * 0.95f, 1, 0}, {reach * 0.95f, top - tilt, 0}, 0.2f, Steel);
        const int barrels = 1 + tier;
        for (int i = 0; i < barrels; ++i) {
            // Barrels are 0.96 wide and 1.15 apart, in a row that grows towards +x with each tier.
            const Vector3 at{-w * 0.4f + static_cast<float>(i) * 1.15f, 0.25f, d * 0.36f};
            mesh.AddDrum(at, 0.48f, 1.2f, i % 2 ? Color::Hex(0x3B6E8F) : Rust, Shade(Steel, 1.1f), -1, 14);
        }
        if (tier >= 2) {
            mesh.AddDrum({w * 0.32f, 0.25f, -d * 0.32f}, 1.2f, h * 0.4f, Shade(model.walls, 0.95f),
                         Shade(model.walls, 1.2f));
        }
    }

    // Four legs with struts, shared by the watchtower and the water tower. They end 0.2 above the
    // given top, because they start at 0.2.
    void Legs(float half, float top, float spread, Color color) {
        // The corners go round the square, so that i and i + 1 always share a side. The remainder
        // in the function below lets leg 4 stand for leg 0.
        const std::array<Vector2, 4> corners{Vector2{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
        auto leg = [&](int i, float part) {
            // At the foot the distance is half * spread, at the top just half. With half 3 and
            // spread 1.35 it shrinks from 4.05 to 3, and halfway up it is 3.525.
            const float out = half * (spread + (1 - spread) * part);
            return Vector3{corners[i % 4].x * out, 0.2f + top * part, corners[i % 4].y * out};
        };
        for (int i = 0; i < 4; ++i) {
            mesh.AddBeam(leg(i, 0), leg(i, 1), 0.3f, color);
            for (float part : {0.0f, 0.33f, 0.66f}) {
                // Three storeys of struts, each with a slanting and a level one per side. The last
                // ends at 0.99 of the leg, just under the top.
                mesh.AddBeam(leg(i, part), leg(i + 1, part + 0.33f), 0.13f, Shade(color, 0.9f));
                mesh.AddBeam(leg(i, part + 0.33f), leg(i + 1, part + 0.33f), 0.16f, color);
            }
        }
    }

    void Watchtower() {
        Pad(0.4f, Color::Hex(0x8F7F68));
        // Legs, cabin and roof take 55%, 20% and 16% of the height. The roof's tip is thus at 0.91
        // h + 0.3, which leaves room for a flag.
        const float half = std::min(w, d) * 0.36f, top = h * 0.55f, cabin = h * 0.2f;
        Legs(half, top, 1.35f, Wood);
        mesh.AddBox({0, top + 0.1f, 0}, {half * 2.7f, 0.25f, half * 2.7f}, Wood, Shade(Wood, 1.1f));
        // The cabin starts inside the platform, which reaches up to top + 0.35.
        mesh.AddBox({0, top + 0.3f, 0}, {half * 2, cabin, half * 2}, model.walls);
        Windows({0, top + 0.3f, 0}, {half * 2, cabin, half * 2}, 1, false, 0.9f);
        mesh.surface = Surface::Tiles;
        mesh.AddPyramid({0, top + cabin + 0.3f, 0}, {half * 3, h * 0.16f, half * 3}, model.roof);
        mesh.surface = Surface::Plain;
        for (int i = 0; i < 8; ++i) {
            // The steps of a ladder on the -x side, an eighth of the legs' height apart.
            mesh.AddBeam({-half * 1.5f, 0.3f + top * static_cast<float>(i) / 8, -0.4f},
                         {-half * 1.5f, 0.3f + top * static_cast<float>(i) / 8, 0.4f}, 0.12f, Wood);
        }
        if (tier >= 2) {  // a light that looks over the sands
            mesh.AddDrum({-half * 1.1f, top + 0.5f, -half * 1.1f}, 0.4f, 0.5f, Steel, Lamp, -1, 14);
            mesh.triangles.back().light = Lamp;
        }
        // The foot of the pole is below the tip of the roof, so that the flag seems to grow out of
        // it.
        if (tier >= 3) Flag({0, top + cabin + h * 0.15f, 0}, 2.6f, Red);
        if (tier >= 2) CrateStack({half * 1.2f, 0.2f, -half * 1.7f});
    }

    void WaterTower() {
        Pad(0.6f);
        // From the ground up: legs to 0.42 of the height, a funnel of 0.07, the tank of 0.34 and a
        // cone of 0.15. That adds up to 0.98, and each part starts where the one below ends, so a
        // change to one share must be carried through the sums that follow.
        const float r = std::min(w, d) * 0.36f, top = h * 0.42f, tank = h * 0.34f;
        Legs(r * 0.85f, top, 1.3f, Steel);
        // The funnel widens from half the radius to the full one, to meet the tank.
        mesh.AddDrum({0, top, 0}, r * 0.5f, h * 0.07f, model.walls, model.walls, r);
        mesh.surface = Surface::Planks;
        mesh.AddDrum({0, top + h * 0.07f, 0}, r, tank, model.walls, Shade(model.walls, 1.2f));
        mesh.surface = Surface::Plain;
        for (float band : {0.15f, 0.5f, 0.85f}) {
            mesh.AddDrum({0, top + h * 0.07f + tank * band, 0}, r + 0.08f, tank * 0.06f, Shade(model.walls, 0.75f),
                         Shade(model.walls, 0.9f));
        }
        mesh.AddDrum({0, top + h * 0.07f + tank, 0}, r * 1.12f, h * 0.15f, model.roof, model.roof, 0);
        mesh.AddBeam({0, 0.2f, 0}, {0, top, 0}, 0.6f, Steel);
        const int barrels = tier;
        for (int i = 0; i < barrels; ++i) {
            mesh.AddDrum({w * 0.42f, 0.25f, -d * 0.4f + static_cast<float>(i) * 1.3f}, 0.55f, 1.3f,
                         Color::Hex(0x3E86B8), Color::Hex(0x7CC0E6), -1, 16);
        }
    }

    // The directions should be of length 1 and at right angles, as they span the plane of the
    // cross. The size is half the length of a bar: 0.6 gives bars 1.2 long and about 0.41 wide.
    void Cross(Vector3 middle, Vector3 right, Vector3 up, float size) {
        const Vector3 r = right * size, u = up * size;
        // Both bars lie in one plane and overlap in the middle. That does not show, because they
        // have the same colour and light.
        for (auto [a, b] : {std::pair{r, u * 0.34f}, std::pair{r * 0.34f, u}}) {
            mesh.AddQuad(middle - a - b, middle + a - b, middle + a + b, middle - a + b, Color::Hex(0xD8322A),
                         Color::Hex(0xFF5A4A));
        }
    }

    void Hospital() {
        Pad();
        const int floors = std::max(2, RoundToInt(h / 2.8f));
        Walls({0, 0.2f, 0}, {w, h, d}, model.walls, Surface::Plaster);
        Windows({0, 0.2f, 0}, {w, h, d}, floors, true, 0.3f);
        // No equipment here, as it would stand in the way of the cross on the roof.
        FlatRoof({0, h + 0.2f, 0}, w, d, model.roof, false);
        Cross({0, h + 0.62f, 0}, {1, 0, 0}, {0, 0, 1}, std::min(w, d) * 0.26f);
        // The porch.
        mesh.AddBox({-w / 2 - 0.9f, 0.2f, 0}, {1.8f, h / static_cast<float>(floors), d * 0.35f},
                    Shade(model.walls, 1.05f), Red);
        Cross({-w / 2 - 1.84f, h / static_cast<float>(floors) * 0.6f, 0}, {0, 0, 1}, {0, 1, 0}, 0.6f);
        if (tier >= 2) {
            // Begins at 0.13 of the width and depth. The bars of the cross are at most 0.09 to
            // each side of the middle, so the two never touch.
            mesh.AddBox({w * 0.28f, h + 0.4f, d * 0.28f}, {w * 0.3f, 1.6f, d * 0.3f}, model.walls, Steel);
        }
    }

    void Tents() {
        Pad(0.5f, Color::Hex(0xA48A62));
        const int rows = tier >= 3 ? 3 : 2;
        const float each = d / static_cast<float>(rows);
        // Two tents per row: the remainder by 2 picks the side and the whole division by 2 the
        // row. With a depth of 9 and three rows, the middles are at -3, 0 and 3.
        for (int i = 0; i < rows * 2; ++i) {
            const Vector3 at{(i % 2 ? 1.0f : -1.0f) * w * 0.25f, 0.22f,
                             -d / 2 + each * (static_cast<float>(i / 2) + 0.5f)};
            AddTent(mesh, at, {w * 0.42f, h * 0.85f, each * 0.78f}, i % 3 == 1 ? model.roof : model.walls);
        }
        mesh.AddBox({0, 0.22f, 0}, {0.9f, 0.3f, 0.9f}, Dark, Color::Hex(0xFF8A30));
        // The fire's glow goes to the last two triangles in the mesh, so nothing may be added
        // between the box and this line.
        mesh.triangles.back().light = mesh.triangles[mesh.triangles.size() - 2].light = Color::Hex(0xFF8A30);
    }

    void Mast() {
        Pad();
        const float house = h * 0.22f;
        Walls({0, 0.2f, 0}, {w, house, d}, model.walls, Surface::Plaster);
        Windows({0, 0.2f, 0}, {w, house, d}, 1);
        FlatRoof({0, house + 0.2f, 0}, w, d, model.roof);
        const float half = std::min(w, d) * 0.16f;
        const Vector3 foot{0, house + 0.4f, 0};
        constexpr int Steps = 6;
        auto corner = [&](int i, int step) {
            // The mast narrows to 15% of its half width at the top. After three of the six steps
            // it is at 57.5%.
            const float part = static_cast<float>(step) / Steps, out = half * (1 - part * 0.85f);
            // The signs lead round the square, so (i + 1) % 4 is always a neighbour. The highest
            // corners are at h + 0.4, as the foot already stands on the roof of the house.
            return foot + Vector3{(i == 1 || i == 2 ? 1 : -1) * out, (h - house) * part, (i >= 2 ? 1 : -1) * out};
        };
        for (int step = 0; step < Steps; ++step) {
            const Color color = step % 2 ? Color::Hex(0xF0EDE6) : Red;
            for (int i = 0; i < 4; ++i) {
                mesh.AddBeam(corner(i, step), corner(i, step + 1), 0.2f, color);
                mesh.AddBeam(corner(i, step), corner((i + 1) % 4, step + 1), 0.1f, color);
            }
        }
        mesh.AddDrum(foot + Vector3{-half, (h - house) * 0.5f, -half}, 1.2f, 0.35f, Color::Hex(0xE8E4DA),
                     Color::Hex(0xFFFFFF), 0.8f, 18);
        // Marks the start of the lamp at the tip, so that the mast and the dish below it stay
        // unlit.
        const size_t before = mesh.triangles.size();
        mesh.AddBox(foot + Vector3{0, h - house, 0}, {0.4f, 0.4f, 0.4f}, Red);
        for (size_t t = before; t < mesh.triangles.size(); ++t) mesh.triangles[t].light = Color::Hex(0xFF5040);
    }

    void Workshop() {
        Pad();
        const float wall = h * 0.6f;
        Walls({0, 0.2f, 0}, {w, wall, d}, model.walls, Surface::Bricks);
        // Only the walls count for the floors, not the teeth above them: a height of 10 gives
        // walls of 6 and two floors.
        Windows({0, 0.2f, 0}, {w, wall, d}, std::max(1, RoundToInt(wall / 3)));
        // A roof of teeth, with glass in the steep sides.
        const int teeth = 3;
        // The teeth share the width evenly and reach 0.15 beyond the walls on both sides. For a
        // height of 10 they start at 6.2 and peak at 10.2.
        const float each = w / teeth, y = wall + 0.2f, top = h - wall, z = d / 2 + 0.15f;
        for (int i = 0; i < teeth; ++i) {
            const float x = -w / 2 + each * static_cast<float>(i);
            mesh.surface = Surface::Sheet;
            // Each tooth is steep at its -x edge and slopes down to the foot of the next one. The
            // triangles below close its two open ends.
            mesh.AddQuad({x, y + top, -z}, {x, y + top, z}, {x + each, y, z}, {x + each, y, -z}, model.roof);
            mesh.surface = Surface::Plain;
            mesh.AddQuad({x, y, -z}, {x, y, z}, {x, y + top, z}, {x, y + top, -z}, Color::Hex(0x9CC4D4),
                         Shade(Lamp, 0.35f));
            for (float side : {-1.0f, 1.0f}) {
                mesh.AddTriangle({x, y, side * z}, {x + each, y, side * z}, {x, y + top, side * z}, model.walls);
            }
        }
        Chimney({w * 0.36f, wall, d * 0.36f}, h * 0.7f, 0.55f, Rust);
        if (tier >= 2) Chimney({w * 0.12f, wall, d * 0.36f}, h * 0.85f, 0.55f, Rust);
        CrateStack({-w * 0.5f - 0.9f, 0.2f, -d * 0.25f});
    }

    void Dome() {
        Pad();
        // The round wall takes a quarter of the height, and the dome rises over the remaining
        // three quarters to h + 0.2.
        const float r = std::min(w, d) * 0.47f, ring = h * 0.25f;
        mesh.AddDrum({0, 0.2f, 0}, r, ring, model.walls, model.walls);
        for (int i = 0; i < 12; ++i) {
            const float a = 2 * Pi * static_cast<float>(i) / 12;
            // The middle of the lower edge of a window, set 0.05 outside the wall so that the wall
            // does not cover it.
            const Vector3 middle{Cos(a) * (r + 0.05f), 0.2f + ring * 0.3f, Sin(a) * (r + 0.05f)},
                aside{-Sin(a) * 0.5f, 0, Cos(a) * 0.5f};
            const Vector3 up{0, ring * 0.45f, 0};
            mesh.AddQuad(middle - aside, middle + aside, middle + aside + up, middle - aside + up,
                         i % 3 ? Glass : Color::Hex(0xF2C26B), Lamp);
        }
        mesh.AddDome({0, ring + 0.2f, 0}, r * 1.02f, h - ring, model.roof);
        mesh.AddDrum({0, h, 0}, r * 0.2f, 0.6f, Steel, Lamp, -1, 16);
    }

    // Where people once came by car: a sunrise over the sea that all of them remember.
    void MovieScreen() {
        Pad(0.8f);
        // The picture fills the space from low to h and looks towards -z. Posts and braces are on
        // the other side of it, where they cannot cover it.
        const float low = h * 0.26f, half = w * 0.47f, z = -d * 0.1f, glows = tier > 1 ? 0.9f : 0.75f;
        for (float x : {-0.42f, -0.14f, 0.14f, 0.42f}) {
            mesh.AddBeam({x * w, 0.2f, z + 0.5f}, {x * w, h, z + 0.5f}, 0.45f, Wood);
            mesh.AddBeam({x * w, 0.2f, d * 0.46f}, {x * w, h * 0.8f, z + 0.6f}, 0.32f, Shade(Wood, 0.8f));
        }
        mesh.surface = Surface::Planks;
        mesh.AddBox({0, low - 0.5f, z + 0.2f}, {w, h - low + 0.9f, 0.5f}, model.roof, Shade(model.roof, 1.2f));
        mesh.surface = Surface::Plain;
        // Draws one rectangle of the film. Across, -1 to 1 is the width of the picture, and
        // upwards 0 to 1 is its height. The wooden board ends at z - 0.05, so the picture lies
        // 0.03 before it, and `nearer` brings a shape in front of those already there.
        const auto show = [&](float x0, float y0, float x1, float y1, float nearer, Color color) {
            const float high = h - low, front = z - 0.08f - nearer;
            const auto at = [&](float x, float y) { return Vector3{x * half, low + y * high, front}; };
            mesh.AddQuad(at(x0, y0), at(x1, y0), at(x1, y1), at(x0, y1), Shade(color, 1.45f), Shade(color, glows));
        };
        mesh.AddBox({0, h + 0.4f, z + 0.2f}, {w * 0.5f, 1.3f, 0.5f}, Red, Shade(Red, 1.2f));
        // Dividing by 12 with 13 bulbs puts one at either end of the board. The smaller row below
        // does the same with 5 bulbs.
        for (int i = 0; i < 13; ++i) Bulb({(static_cast<float>(i) / 12 - 0.5f) * w, h + 0.45f, z - 0.2f}, 0.3f);
        for (int i = 0; i < 5; ++i)
            Bulb({(static_cast<float>(i) / 4 - 0.5f) * w * 0.42f, h + 0.95f, z - 0.2f}, 0.42f, Color::Hex(0xFFE9A8));
        if (tier < 3) {  // there is a film only then; these are sewn sheets
            for (int i = 0; i < 12; ++i) {
                // Four columns and three rows: patch 6 is in column 2 and row 1, so it starts at x
                // = 0 and y = 1/3.
                const float x = static_cast<float>(i % 4) / 2 - 1, y = static_cast<float>(i / 4) / 3;
                const Color cloth =
                    Shade(Color::Hex(i * 7 % 5 ? 0xB9AD92 : 0x9FA48F), 1.25f + 0.07f * static_cast<float>(i * 5 % 4));
                mesh.AddQuad({x * half, low + y * (h - low), z - 0.08f},
                             {(x + 0.5f) * half, low + y * (h - low), z - 0.08f},
                             {(x + 0.5f) * half, low + (y + 1 / 3.0f) * (h - low), z - 0.08f},
                             {x * half, low + (y + 1 / 3.0f) * (h - low), z - 0.08f}, cloth);
            }
            return;
        }
        static constexpr uint32_t sky[] = {0xFFE3A0, 0xFFC47A, 0xF79A6A, 0xD9748A, 0x8A6AA8};
        for (int i = 0; i < 5; ++i)
            show(-1, 0.34f + 0.132f * static_cast<float>(i), 1, 0.472f + 0.132f * static_cast<float>(i), 0,
                 Color::Hex(sky[i]));
        show(-1, 0, 1, 0.34f, 0, Color::Hex(0x2F7F9C));
        // One unit across is half the width, one unit up the whole height of the picture. Widths
        // multiplied by this ratio come out in the measure of the heights, which keeps the sun
        // round on a screen of any shape.
        const float across = (h - low) / half;  // as wide as high
        for (int i = 0; i < 16; ++i) {          // the sun
            // Half a disc in 16 strips, widest at the horizon. A strip is 0.022 high while the
            // next starts after 0.02125, so they overlap a little and no slits open between them.
            const float up = static_cast<float>(i) / 16, out = std::sqrt(1 - up * up) * 0.34f * across;
            show(-out, 0.34f + 0.34f * up, out, 0.362f + 0.34f * up, 0.03f, Color::Hex(0xFFF6D0));
        }
        for (int i = 0; i < 5; ++i) {  // and its way on the water
            // The stripes become narrower from 0.3 to 0.12 and sink from 0.285 to 0.045, so the
            // last one is still inside the sea.
            const float out = (0.3f - 0.045f * static_cast<float>(i)) * across,
                        up = 0.285f - 0.06f * static_cast<float>(i);
            show(-out, up, out, up + 0.026f, 0.03f, Color::Hex(0xFFE3A0));
        }
    }

    // Foundations, and what will be needed on them.
    void Site() {
        // What lies ready for it looks like what is built elsewhere in the place.
        const Color soil = Lerp(Color::Hex(0xA07B52), model.walls, 0.3f), tape = Color::Hex(0xF0B429);
        mesh.AddBox({}, {w + 0.6f, 0.1f, d + 0.6f}, Shade(soil, 0.8f), soil);
        // Only width and depth count on a site. The height of the later building plays no part in
        // what lies here.
        const float x = w * 0.33f, z = d * 0.3f;
        const std::array<Vector3, 4> corners{Vector3{-x, 0.1f, -z}, {-x, 0.1f, z}, {x, 0.1f, z}, {x, 0.1f, -z}};
        for (int i = 0; i < 4; ++i) {
            const Vector3 a = corners[i], way = corners[(i + 1) % 4] - a;
            // On two of the four sides the way points backwards, so its absolute length is used.
            // The extra 0.5 is the wall's thickness and also fills the corners.
            mesh.AddBox(a + way * 0.5f, {std::abs(way.x) + 0.5f, 0.45f, std::abs(way.z) + 0.5f}, Concrete,
                        Shade(Concrete, 1.12f));
            const int rods = std::max(2, RoundToInt(way.Length() / 1.3f));
            for (int rod = 0; rod < rods; ++rod) {
                const Vector3 foot =
                    a + way * (static_cast<float>(rod) / static_cast<float>(rods)) + Vector3{0, 0.4f, 0};
                mesh.AddBeam(foot, foot + Vector3{0, 0.9f, 0}, 0.09f, Rust);
            }
        }
        mesh.AddDrum({0.4f, 0.1f, 0}, 1.5f, 1, Color::Hex(0xD9BC86), Color::Hex(0xD9BC86), 0, 16);  // sand
        mesh.surface = Surface::Bricks;
        mesh.AddBox({-w * 0.44f, 0.1f, -d * 0.1f}, {1.1f, 0.9f, 1.7f}, model.walls, Shade(model.walls, 1.15f));
        mesh.surface = Surface::Plain;
        for (int i = 0; i < 6; ++i) {
            // Six planks in two layers of three: i / 3 gives the layer and i % 3 the place in it.
            const float up = 0.25f + 0.24f * static_cast<float>(i / 3),
                        at = -d * 0.46f + 0.36f * static_cast<float>(i % 3);
            mesh.AddBeam({-w * 0.25f, up, at}, {w * 0.2f, up, at}, 0.27f, Shade(Wood, i % 2 ? 1 : 1.12f));
        }
        CrateStack({w * 0.36f, 0.1f, -d * 0.42f});
        for (float side : {-1.0f, 1.0f}) {  // barriers at the corners
            // The minus before the depth puts the two barriers at opposite corners, one at -x and
            // +z, the other at +x and -z.
            const Vector3 at{side * w * 0.46f, 0.1f, side * d * -0.46f};
            for (float leg : {-0.7f, 0.7f}) mesh.AddBeam(at + Vector3{leg, 0, 0}, at + Vector3{leg, 1, 0}, 0.12f, Dark);
            for (int i = 0; i < 4; ++i) {
                // Four pieces of 0.4 cover the bar from -0.8 to 0.8, and the two colours take
                // turns.
                const Vector3 from = at + Vector3{-0.8f + 0.4f * static_cast<float>(i), 0.85f, 0};
                mesh.AddBeam(from, from + Vector3{0.4f, 0, 0}, 0.24f, i % 2 ? Color::Hex(0xF6F1E4) : tape);
            }
        }
    }

    void Shelters() {
        Pad(0.8f);
        // There are four colours below, so the upper limit must not exceed their number.
        const int count = std::clamp(tier + 1, 2, 4);  // stacked homes in old containers
        const std::array<Color, 4> colors{model.walls, model.roof, Color::Hex(0x4F7D8C), Color::Hex(0xC49A3F)};
        // More homes make each one lower, and the stack keeps the height of the model: 9 with
        // three homes gives 3 each.
        const float high = h / static_cast<float>(count);
        for (int i = 0; i < count; ++i) {
            const bool alongX = i % 2 == 0;
            const Vector3 at{alongX ? 0 : w * 0.04f, 0.2f + high * static_cast<float>(i), alongX ? 0 : -d * 0.02f};
            // The homes lie crosswise in turn, so their ends stick out over those below. Only the
            // lowest one gets a door.
            const Vector3 size{w * (alongX ? 0.96f : 0.8f), high, d * (alongX ? 0.8f : 0.92f)};
            Walls(at, size, colors[i], Surface::Sheet);
            Windows(at, size, 1, i == 0, 0.55f);
            mesh.AddBox(at + Vector3{0, high - 0.14f, 0}, {size.x + 0.16f, 0.17f, size.z + 0.16f},
                        Shade(colors[i], 0.75f), Shade(colors[i], 1.1f));
        }
        mesh.AddBeam({-w * 0.48f, 0.2f, d * 0.3f}, {-w * 0.48f, h, d * 0.3f}, 0.2f, Steel);
        mesh.AddBox({w * 0.2f, h + 0.2f, d * 0.15f}, {1.2f, 0.9f, 1.2f}, Steel, Shade(Steel, 1.2f));
    }

    // ---- states ----

    void Scaffolding() {
        const float out = 0.7f, top = h * 0.95f;
        // A level about every 2.2: a height of 9 gives a top of 8.55 and four levels.
        const int levels = std::max(2, RoundToInt(top / 2.2f));
        const float x = w / 2 + out, z = d / 2 + out;
        const std::array<Vector2, 4> corners{Vector2{-x, -z}, {-x, z}, {x, z}, {x, -z}};
        for (int side = 0; side < 4; ++side) {
            const Vector2 a = corners[side], way = corners[(side + 1) % 4] - a;
            const int posts = std::max(2, RoundToInt(way.Length() / 3));
            // Goes up to and including the last post, so that both ends of a side are held.
            for (int i = 0; i <= posts; ++i) {
                const Vector2 p = a + way * (static_cast<float>(i) / static_cast<float>(posts));
                mesh.AddBeam({p.x, 0, p.y}, {p.x, top, p.y}, 0.15f, Color::Hex(0xE0B04A));
            }
            for (int level = 1; level <= levels; ++level) {
                const float y = top * static_cast<float>(level) / static_cast<float>(levels);
                const Vector2 b = a + way;
                mesh.AddBeam({a.x, y, a.y}, {b.x, y, b.y}, 0.24f, Wood);
                // The slanting braces rise by 1 above their level. The highest level has none, as
                // it would stick out over the posts.
                if (level < levels) mesh.AddBeam({a.x, y, a.y}, {b.x, y + 1, b.y}, 0.08f, Color::Hex(0xE0B04A));
            }
        }
        // Sheets hang where work goes on.
        const float done = 1 - model.scaffolding;
        for (int side = 0; side < 2; ++side) {
            // The sheets hang on the -x and the -z side, over the middle part of each from 10% to
            // 62%.
            const Vector2 a = corners[side == 0 ? 0 : 3], b = corners[side == 0 ? 1 : 0];
            const Vector2 from = a + (b - a) * 0.1f, to = a + (b - a) * 0.62f;
            // The lower edge climbs as the work gets done. With all of it left the sheet reaches
            // the ground, with a quarter left it starts at 0.6 of the top, and a fifth of the
            // height stays covered until the scaffolding is gone.
            const float low = top * done * 0.8f;
            mesh.AddQuad({from.x, low, from.y}, {to.x, low, to.y}, {to.x, top, to.y}, {from.x, top, from.y},
                         Color::Hex(0x5E9BB5));
        }
    }

    void Damage() {
        // A source of its own with a fixed seed, so the marks do not depend on how many numbers
        // the windows have used.
        Random holes(11);
        // From just over 6 marks up to 20 at full damage, and 13 at half.
        const int count = RoundToInt(6 + 14 * model.damage);
        // The holes are painted flat on the planes of a box as wide and deep as the model, so they
        // suit only shapes with walls there. The test relies on the order of the enum: a new shape
        // placed before Steamer will get holes.
        const bool isBox = model.shape < BuildingShape::Steamer || model.shape == BuildingShape::Forge;
        for (int i = 0; isBox && i < count; ++i) {
            const bool onX = i % 2 == 0;
            // The draws are made in a fixed order, three for each hole. More damage therefore
            // keeps the earlier holes in place and makes them larger, but the rocks of a box shape
            // change, since they are drawn after all holes.
            const float along = holes.Float(-0.42f, 0.42f), up = holes.Float(0.1f, 0.85f) * h;
            const float size = holes.Float(0.4f, 0.9f) * (0.6f + model.damage);
            const Vector3 middle =
                onX ? Vector3{-w / 2 - 0.06f, up, along * d} : Vector3{along * w, up, -d / 2 - 0.06f};
            const Vector3 aside = onX ? Vector3{0, 0, size} : Vector3{size, 0, 0};
            // A diamond with its upper tip a little longer than the lower one.
            mesh.AddQuad(middle - aside, middle + Vector3{0, -size * 0.8f, 0}, middle + aside,
                         middle + Vector3{0, size, 0}, Color::Hex(0x2A2522));
        }
        for (int i = 0; i < count; ++i) {
            const float a = holes.Float(0, 2 * Pi), size = holes.Float(0.5f, 1.4f);
            // The rocks lie on an oval 0.5 outside the walls, around all sides and for every
            // shape.
            mesh.AddRock({Cos(a) * (w / 2 + 0.5f), 0.1f, Sin(a) * (d / 2 + 0.5f)}, {size, size * 0.7f, size},
                         Shade(model.walls, holes.Float(0.6f, 0.9f)), static_cast<uint32_t>(i));
        }
    }
};

}  // namespace

// The builder refers to this model rather than copying it, and is gone once the mesh has been
// returned.
Mesh BuildingModel::Build() const { return Builder(*this).Build(); }

Mesh PropModel::Build() const {
    if (shape == PropShape::Picture) return Plan()();
    Mesh mesh;
    // The variant and the shape make up the seed, so equal props look the same each time. Variant
    // 2 of the shape with value 5 starts from 1959.
    Random random(static_cast<uint64_t>(variant) * 977 + static_cast<uint64_t>(shape));
    // The result tells whether the shape was dealt with. Landmarks are tried only if it was not,
    // so a prop is never built twice.
    if (!AddEverydayThing(mesh, *this, random)) AddLandmark(mesh, *this);
    return mesh;
}

}  // namespace dawn

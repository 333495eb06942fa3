/*
 * Builds the mesh of a building that carries a mast, a rotor's axle or tall cells, picked by the
 * shape in its BuildingModel. BuildOnTower makes a TowerBuilder for one model, and Build sends it
 * to the method for that shape. Each of these lays a pad first and then stacks its parts upward,
 * adding to one shared mesh. Sizes are mostly shares of w, d and h, while tier adds cabins,
 * dishes, cells or flags. The finished mesh is moved out at the end, so a builder serves for one
 * building.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/models/BuildingParts.h"
#include "engine/models/Landmarks.h"

namespace dawn {

using namespace paints;

namespace {

// The base is private, so Build is all that a caller can reach. The shape methods share mesh, and
// the order in which they add parts matters where a surface is set in between.
class TowerBuilder : BuildingParts {
public:
    explicit TowerBuilder(const BuildingModel& model) : BuildingParts(model) {}

    Mesh Build() {
        switch (model.shape) {
            case BuildingShape::Spire: Spire(); break;
            case BuildingShape::Perch: Perch(); break;
            case BuildingShape::Windmill: Windmill(); break;
            case BuildingShape::BatteryHouse: BatteryHouse(); break;
            case BuildingShape::RadioHouse: RadioHouse(); break;
            case BuildingShape::Beacon: Beacon(); break;
            // A shape from another family adds nothing here and raises no error.
            default: break;
        }
        // mesh is a member and not a local, so a plain return would copy it. After the move the
        // builder must not be used again.
        return std::move(mesh);
    }

private:
    void Spire() {
        Pad(1.4f);
        // half sets the scale of the mast, its cabins and its dishes. It comes from the shorter
        // side, so that they keep their proportions on a long plot.
        const float half = std::min(w, d) * 0.32f, base = h * 0.2f;
        Walls({0, 0.2f, 0}, {w * 0.82f, base, d * 0.82f}, model.walls, Surface::Plaster);
        Windows({0, 0.2f, 0}, {w * 0.82f, base, d * 0.82f}, 1, true, 0.8f);
        FlatRoof({0, base + 0.2f, 0}, w * 0.82f, d * 0.82f, model.roof);
        // The lattice starts at base + 0.3 and is h * 1.15 - base tall, so it ends at h * 1.15 +
        // 0.3. The red bulb further down sits at just that height; change both together.
        AddLattice(mesh, {0, base + 0.3f, 0}, half * 0.8f, half * 0.16f, h * 1.15f - base, Color::Hex(0xC2502F));
        // The comparison counts as 0 or 1, so there are two cabins below tier 3 and three from
        // there on.
        for (int i = 0; i < 2 + (tier >= 3); ++i) {  // cabins hang in it
            // The cabins stand at 0.38, 0.6 and 0.82 of h, and their sides shrink from 1.9 to 1.45
            // to 1 times half, as the mast narrows. A floor is never lower than 2.2, which takes
            // over when h is below 27.5.
            const float up = h * (0.38f + 0.22f * static_cast<float>(i)),
                        side = half * (1.9f - 0.45f * static_cast<float>(i)), floor = std::max(h * 0.08f, 2.2f);
            mesh.AddBox({0, up - 0.5f, 0}, {side + 1.2f, 0.3f, side + 1.2f}, Dark, Wood);
            Walls({0, up, 0}, {side, floor, side}, White, Surface::Sheet);
            Windows({0, up, 0}, {side, floor, side}, 1, false, 0.95f);
            mesh.AddBox({0, up + floor, 0}, {side + 0.4f, 0.5f, side + 0.4f}, model.roof, Shade(Steel, 1.15f));
            for (float x : {-0.5f, 0.5f}) {
                // The platform reaches (side + 1.2) / 2 from the middle and the bulbs stand at
                // (side + 1) / 2, so each is 0.1 in from its corner.
                for (float z : {-0.5f, 0.5f}) Bulb({x * (side + 1), up - 0.1f, z * (side + 1)}, 0.4f);
            }
        }
        for (int i = 0; i < 2 + tier; ++i) {  // and ears to listen with
            // Each dish is turned 2.4 radians, about 137 degrees, from the last and sits a tenth
            // of h higher, so neighbours don't hang over each other.
            const float around = 2.4f * static_cast<float>(i) + 3.6f, up = h * (0.34f + 0.1f * static_cast<float>(i));
            const Vector3 out{Cos(around), 0, Sin(around)};
            const float r = half * (0.42f - 0.03f * static_cast<float>(i));
            mesh.AddBeam({0, up, 0}, out * half + Vector3{0, up, 0}, 0.16f, Steel);
            AddDish(mesh, out * half + Vector3{0, up, 0}, r);
        }
        Bulb({0, h * 1.15f + 0.3f, 0}, 0.5f, Color::Hex(0xFF4A3A));
        // Two stays run from near the top to the corners of the plot on the -z side.
        for (float side : {-1.0f, 1.0f})
            mesh.AddBeam({0, h * 0.95f, 0}, {side * w * 0.55f, 0.3f, -d * 0.5f}, 0.07f, Dark);
    }

    // Cabins on legs, one on the other, so that the wind finds little to hold.
    void Perch() {
        Pad(0.4f);
        const int floors = std::min(1 + tier, 3);
        // The height above the legs is always split in three, even when fewer floors are built, so
        // a low tier is a shorter house and not one with taller rooms. With h = 20 the legs take
        // 4.4 and a floor 5.2: two floors end at 15, three at 20.2.
        const float leg = h * 0.22f, floor = (h - leg) / 3;
        for (float x : {-0.4f, 0.0f, 0.4f}) {
            for (float z : {-0.4f, 0.4f}) mesh.AddBeam({x * w, 0.2f, z * d}, {x * w, leg + 0.3f, z * d}, 0.34f, Steel);
        }
        for (int i = 0; i < floors; ++i) {
            // Even floors move to -x and odd ones to +x, which gives the stack its crooked look.
            const float shift = (i % 2 ? 0.08f : -0.05f) * w;
            // A cabin is 0.2 lower than its share of the height. The roof plate of 0.18 fits into
            // that gap, just under the next cabin.
            const Vector3 at{shift, leg + 0.2f + floor * static_cast<float>(i), 0},
                size{w * (0.96f - 0.14f * static_cast<float>(i)), floor - 0.2f, d * 0.84f};
            Walls(at, size, i % 2 ? Shade(model.walls, 1.1f) : model.walls, Surface::Sheet);
            Windows(at, size, 1, i == 0, 0.7f);
            mesh.AddBox(at + Vector3{0, size.y, 0}, {size.x + 0.7f, 0.18f, size.z + 0.7f}, Dark, model.roof);
        }
        // The top of the last floor that was built. Dish, pole and flag hang on it, so they follow
        // the number of floors.
        const Vector3 top{0, leg + 0.2f + floor * static_cast<float>(floors), 0};
        AddDish(mesh, top + Vector3{-w * 0.2f, 0.4f, 0}, 1.2f);
        mesh.AddBeam(top + Vector3{w * 0.25f, 0, 0}, top + Vector3{w * 0.25f, 3, 0}, 0.12f, Dark);
        // The two rails are 0.34 to each side in plain units, so the way up keeps its width
        // however wide the house is.
        for (float side : {-0.34f, 0.34f})
            mesh.AddBeam({w * 0.3f + side, 0.2f, -d * 0.62f}, {w * 0.3f + side, leg + 0.3f, -d * 0.42f}, 0.12f, Wood);
        if (tier >= 2) Flag(top + Vector3{w * 0.36f, 0, d * 0.2f}, 2.6f, model.roof);
    }

    // Its sails turn, so they are a thing of their own.
    void Windmill() {
        Pad(0.6f, Color::Hex(0x9A9488));
        const float r = std::min(w, d) * 0.36f, tall = h * 0.62f;
        // The surface stays on the mesh for whatever is added after it. It has to go back to Plain
        // before the ring and the cap, or they would look like planks.
        mesh.surface = Surface::Bricks;
        mesh.AddDrum({0, 0.2f, 0}, r, tall * 0.4f, Shade(model.walls, 0.86f), model.walls, r * 0.86f, 12);
        mesh.surface = Surface::Planks;
        // The planks start at 0.84 of r where the bricks end at 0.86, which leaves a small ledge.
        // Both have 12 sides, so their edges line up.
        mesh.AddDrum({0, 0.2f + tall * 0.4f, 0}, r * 0.84f, tall * 0.6f, model.walls, model.walls, r * 0.58f, 12);
        mesh.surface = Surface::Plain;
        Ring({0, tall * 0.42f + 0.9f, 0}, r * 1.05f, 0.1f, Wood, 12);
        mesh.AddDrum({0, tall * 0.4f, 0}, r * 1.12f, 0.25f, Wood, Shade(Wood, 1.15f), -1, 12);
        mesh.AddDrum({0, tall, 0}, r * 0.72f, h * 0.16f, model.roof, model.roof, 0, 12);
        // The windows move inward as the tower narrows: at 0.18 of its height they are 0.935 r
        // out, at 0.8 only 0.712 r. A new taper for the drums needs a new 0.36 here, or the
        // windows sink in or float.
        for (float up : {0.18f, 0.6f, 0.8f})
            Shining(Lamp, [&] {
                mesh.AddBox({0, tall * up, -r * (1 - 0.36f * up)}, {0.9f, 1.1f, 0.3f}, Color::Hex(0xF2C26B));
            });
        // The axle leaves the cap on the -z side and ends 0.4 beyond the hub. No sail is added
        // here.
        const Vector3 hub{0, tall + h * 0.02f, -r * 0.95f};
        mesh.AddBeam({0, hub.y, 0}, hub - Vector3{0, 0, 0.4f}, 0.6f, Dark);
    }

    // Cells as high as a house, each with lamps that tell how full it is.
    void BatteryHouse() {
        Pad(1);
        Walls({0, 0.2f, d * 0.26f}, {w, h * 0.5f, d * 0.44f}, model.walls, Surface::Sheet);
        Windows({0, 0.2f, d * 0.26f}, {w, h * 0.5f, d * 0.44f}, 1, false, 0.8f);
        FlatRoof({0, h * 0.5f + 0.2f, d * 0.26f}, w, d * 0.44f, model.roof);
        const int cells = std::min(2 + tier, 4);
        // Four cells at steps of 0.245 w put the outer ones 0.3675 w from the middle. With a
        // radius of 0.105 w they reach 0.4725 w, still within the plot, and 0.035 w stays free
        // between two cells.
        const float r = w * 0.105f, tall = h * 0.82f, step = w * 0.245f;
        const Color full = Color::Hex(0x8CFF7A), body = Color::Hex(0x34506A), band = Color::Hex(0xE8BC4A);
        for (int i = 0; i < cells; ++i) {
            // Taking off half of cells - 1 centres the row, whatever their number.
            const Vector3 at{(static_cast<float>(i) - 0.5f * static_cast<float>(cells - 1)) * step, 0.2f, -d * 0.24f};
            mesh.AddDrum(at, r, tall * 0.7f, body, body, -1, 20);
            // Body, band and cap take 0.7, 0.2 and 0.1 of the height, so they add up to tall,
            // where the cable starts.
            mesh.AddDrum(at + Vector3{0, tall * 0.7f, 0}, r * 1.03f, tall * 0.2f, band, Shade(band, 1.1f), -1, 20);
            mesh.AddDrum(at + Vector3{0, tall * 0.9f, 0}, r * 0.4f, tall * 0.1f, Steel, Shade(Steel, 1.3f), -1, 12);
            for (int bar = 0; bar < 4; ++bar) {
                // The cells show 4, 3, 2 and again 4 lit bars. The highest bar ends at 0.625 of
                // tall, below the band.
                const bool isLit = bar < 4 - i % 3;
                const Vector3 lamp = at + Vector3{0, tall * (0.1f + 0.145f * static_cast<float>(bar)), -r};
                if (isLit) Shining(full, [&] { mesh.AddBox(lamp, {r * 0.9f, tall * 0.09f, 0.24f}, full); });
                else mesh.AddBox(lamp, {r * 0.9f, tall * 0.09f, 0.24f}, Dark);
            }
            const Vector3 top = at + Vector3{0, tall, 0};
            // Each cell is wired to the next. The last has no neighbour, so its cable goes down to
            // the house behind.
            mesh.AddBeam(top, i + 1 < cells ? top + Vector3{step, 0, 0} : Vector3{w * 0.4f, h * 0.56f, d * 0.2f}, 0.22f,
                         Color::Hex(0xC2502F));
        }
    }

    // Built like what is made in it.
    void RadioHouse() {
        Pad(0.8f);
        // front lies 0.05 before the wall, so that the cream face and the wall don't share a plane
        // and flicker.
        const float wide = w * 0.94f, tall = h * 0.78f, deep = d * 0.8f, front = -deep / 2 - 0.05f;
        const Color wood = model.walls, cream = Color::Hex(0xEFE3C8);
        Walls({0, 0.5f, 0}, {wide, tall, deep}, wood, Surface::Planks);
        for (float x : {-0.42f, 0.42f}) mesh.AddBox({x * wide, 0.2f, 0}, {0.9f, 0.4f, deep}, Dark);
        mesh.AddBox({0, tall + 0.5f, 0}, {wide + 0.5f, 0.35f, deep + 0.5f}, model.roof, Shade(model.roof, 1.15f));
        mesh.AddQuad({-wide * 0.47f, 0.9f, front}, {wide * 0.47f, 0.9f, front}, {wide * 0.47f, tall + 0.1f, front},
                     {-wide * 0.47f, tall + 0.1f, front}, cream);
        const Vector3 speaker{-wide * 0.2f, 0.5f + tall * 0.52f, front - 0.05f};
        // Five discs, each 0.03 nearer to the viewer than the larger one behind it, so the smaller
        // ones stay visible. Radii go from 0.4 to 0.1 of tall, dark and brown in turn.
        for (int ring = 0; ring < 5; ++ring) {
            const float r = tall * (0.4f - 0.075f * static_cast<float>(ring)),
                        z = speaker.z - 0.03f * static_cast<float>(ring);
            for (int i = 0; i < 20; ++i) {
                const float a = Pi / 10 * static_cast<float>(i), b = a + Pi / 10;
                // b comes before a, which makes the triangles face -z, away from the house.
                // Swapping them turns the faces round.
                mesh.AddTriangle({speaker.x, speaker.y, z}, {speaker.x + Cos(b) * r, speaker.y + Sin(b) * r, z},
                                 {speaker.x + Cos(a) * r, speaker.y + Sin(a) * r, z},
                                 ring % 2 ? Color::Hex(0x8A5A3A) : Dark);
            }
        }
        Shining(Lamp, [&] {
            mesh.AddBox({wide * 0.28f, 0.5f + tall * 0.62f, front}, {wide * 0.32f, tall * 0.2f, 0.14f},
                        Color::Hex(0xFFD98A));
        });
        // The needle reaches further out than the dial, or the dial would hide it.
        mesh.AddBox({wide * 0.24f, 0.5f + tall * 0.6f, front - 0.1f}, {0.14f, tall * 0.24f, 0.1f}, Red);
        // 0.2 and 0.36 lie evenly around 0.28, the middle of the dial above.
        for (float x : {0.2f, 0.36f})
            mesh.AddBall({x * wide, 0.5f + tall * 0.42f, front}, {0.5f, 0.5f, 0.35f}, Color::Hex(0xC2502F), 12);
        mesh.AddBox({wide * 0.28f, 0.5f, front}, {1.2f, tall * 0.3f, 0.12f}, Color::Hex(0x5A3A22));
        const Vector3 foot{wide * 0.4f, tall + 0.8f, 0}, tip = foot + Vector3{wide * 0.2f, h * 0.62f, 0};
        mesh.AddBeam(foot, tip, 0.16f, Steel);
        Bulb(tip, 0.45f, Color::Hex(0xFF6A4A));
        AddDish(mesh, {-wide * 0.24f, tall + 0.9f, 0}, 1.4f);
        if (tier >= 3) AddDish(mesh, {wide * 0.06f, tall + 0.9f, deep * 0.15f}, 1);
    }

    // A mast that calls one of the other places, in its colour.
    void Beacon() {
        Pad(0.8f);
        const Color shine = Shade(model.roof, 1.15f);
        // The house keeps its height of 3.2 and the mast gets the rest, so h has to be well above
        // that.
        const float house = 3.2f, half = std::min(w, d) * 0.3f;
        Walls({0, 0.2f, 0}, {w * 0.8f, house, d * 0.8f}, model.walls, Surface::Plaster);
        Windows({0, 0.2f, 0}, {w * 0.8f, house, d * 0.8f}, 1, true, 0.9f);
        FlatRoof({0, house + 0.2f, 0}, w * 0.8f, d * 0.8f, model.roof, false);
        AddLattice(mesh, {0, house + 0.3f, 0}, half, half * 0.16f, h - house, Color::Hex(0xE4DCCB));
        for (float up : {0.45f, 0.66f, 0.86f}) {
            // The rings shrink from 0.7 to 0.29 of half on their way up, to stay close around the
            // narrowing mast.
            const float out = half * (1.15f - up);
            Shining(shine, [&] { Ring({0, house + (h - house) * up, 0}, out + 0.35f, 0.28f, shine, 10); });
        }
        // tier counts for two at most, so there are never more than four dishes; the fourth sits
        // at 0.64 of the mast.
        for (int i = 0; i < 2 + std::min(tier, 2); ++i) {
            const float around = 1.9f * static_cast<float>(i) + 3.4f,
                        up = house + (h - house) * (0.25f + 0.13f * static_cast<float>(i));
            const Vector3 out{Cos(around), 0, Sin(around)};
            AddDish(mesh, out * (half + 0.4f) + Vector3{0, up, 0}, half * (0.75f - 0.1f * static_cast<float>(i)));
        }
        Bulb({0, h, 0}, 0.9f, shine);
        if (tier >= 2) Flag({w * 0.36f, house, -d * 0.34f}, 2.6f, model.roof);
    }
};

}  // namespace

// The builder is a temporary, so nobody can build twice from a mesh that has been moved away.
Mesh BuildOnTower(const BuildingModel& model) { return TowerBuilder(model).Build(); }

}  // namespace dawn

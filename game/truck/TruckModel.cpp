/*
 * Builds the truck's mesh from its level and from whether the opossum rides along. The constructor
 * of a helper does all the work: it clamps the level, then runs one step after another, each
 * adding shapes to the same mesh. A step begins at a certain level, and some steps change form as
 * the level grows. The truck's own steps come first, then one part from the cities' table for each
 * level above eight, and the opossum last. Coordinates are the truck's own: x across, y up from
 * the ground, z forward.
 */
#include "game/truck/TruckModel.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "game/truck/TruckParts.h"

namespace dawn {
namespace {

constexpr Color Yellow = Color::Hex(0xE8B02E), Cream = Color::Hex(0xF1E4C3), Rust = Color::Hex(0x9A5D38);
constexpr Color DarkRust = Color::Hex(0x6E4630), Rubber = Color::Hex(0x2B2A2C), Steel = Color::Hex(0x8D949B);
constexpr Color Iron = Color::Hex(0x4A4846), Glass = Color::Hex(0x5E8CA3), Wood = Color::Hex(0xA8794A);
constexpr Color Canvas = Color::Hex(0x6F8A52), Brick = Color::Hex(0xB0533A), Lamp = Color::Hex(0xFFE08A);
constexpr Color Blue = Color::Hex(0x2E4F86), Green = Color::Hex(0x5FA04B), Red = Color::Hex(0xB8402E);

// The chassis beams start at 0.85 and are 0.35 high, so they end at 1.2. The planks of the first
// two levels start at Deck - 0.05, the same height, and so rest on them.
constexpr float Deck = 1.25f;  // of the loading area, above the ground
// The z of the front axle and of the two at the back. Hubs in TruckParts.cpp repeats these three
// numbers, so whoever moves an axle must move its hubs as well.
constexpr float Axles[] = {3.5f, -2.2f, -3.9f};
constexpr float CabBack = 1.6f;

class Builder {
public:
    // Clamping here keeps the table of the cities' parts from being read past its end, however
    // high the model's level is. The steps below read the clamped level and not the model's.
    explicit Builder(const TruckModel& model) : level(std::clamp(model.level, 1, TruckModel::MaxLevel)) {
        Chassis();
        Cab();
        if (level >= 3) Body();
        if (level >= 4) Luggage();
        if (level >= 6) Roof();
        if (level >= 7) Garden();
        if (level >= TruckModel::OwnLevels) Armour();
        // Level 8 adds nothing here, level 9 adds part 0, and level 40 adds parts 0 to 31. Parts
        // add up: a later one may stand on an earlier one.
        for (int i = TruckModel::OwnLevels; i < level; ++i)
            TruckPartsOfCities()[static_cast<size_t>(i - TruckModel::OwnLevels)].add(mesh);
        if (model.hasOpossum) Opossum();
    }
    Mesh mesh;

private:
    // Here x and z are the middle of the box, but y is its bottom, so things are stacked by adding
    // heights. The last argument is the factor for the box's second colour.
    void Box(Vector3 at, Vector3 size, Color color, float top = 1.12f) {
        mesh.AddBox(at, size, color, Shade(color, top));
    }

    // Adds a wheel on an axle across the truck.
    void Wheel(Vector3 at, float radius, float width, bool isWorn = false) {
        // The place is the wheel's middle, so a wheel that is to touch the ground needs a y equal
        // to its radius, as with 0.75 and 0.75 in Chassis.
        constexpr int Sides = 18;
        const Color rim = isWorn ? Rust : level >= 4 ? Cream : Steel;
        auto point = [&](int i, float share, float aside) {
            const float angle = 2 * Pi * static_cast<float>(i) / Sides;
            return at + Vector3{aside, Sin(angle) * radius * share, Cos(angle) * radius * share};
        };
        // Each of the 18 steps adds a piece of tread and, on both faces, a piece of tyre from 0.55
        // of the radius outwards and a wedge of rim inside it. The rim changes its shade every
        // three steps, so that one can see it turn or stand.
        for (int i = 0; i < Sides; ++i) {
            mesh.AddQuad(point(i, 1, -width / 2), point(i + 1, 1, -width / 2), point(i + 1, 1, width / 2),
                         point(i, 1, width / 2), i % 2 ? Rubber : Shade(Rubber, 1.5f));
            for (float side : {-1.0f, 1.0f}) {
                const float out = side * width / 2;
                mesh.AddQuad(point(i, 0.55f, out), point(i + 1, 0.55f, out), point(i + 1, 1, out), point(i, 1, out),
                             Shade(Rubber, 1.2f));
                mesh.AddTriangle(at + Vector3{out, 0, 0}, point(i, 0.55f, out), point(i + 1, 0.55f, out),
                                 i % 6 < 3 ? rim : Shade(rim, 0.85f));
            }
        }
    }

    void Chassis() {
        for (float side : {-0.7f, 0.7f}) Box({side, 0.85f, -0.2f}, {0.3f, 0.35f, 9.8f}, level > 1 ? Iron : DarkRust);
        for (float z : {-4.6f, -0.6f, 1.2f}) Box({0, 0.85f, z}, {1.7f, 0.25f, 0.3f}, Iron);
        for (float z : Axles) Box({0, 0.62f, z}, {2.8f, 0.22f, 0.22f}, Iron);
        for (float z : Axles) {
            for (float side : {-1.0f, 1.0f}) {
                // Two are missing at first: bricks do their work.
                const bool isMissing = level == 1 && ((z > 0 && side > 0) || (z < -3 && side < 0));
                // The missing wheels are the front one at positive x and the last one at negative
                // x, so they lie diagonally and four wheels remain. The bricks start at y = 0,
                // while a wheel's place is its middle.
                if (isMissing) Bricks({side * 1.35f, 0, z});
                else Wheel({side * 1.45f, 0.75f, z}, 0.75f, 0.5f, level == 1);
            }
        }
        // These floors serve levels 1 and 2 only. From level 3 on Body lays its own, which would
        // overlap with them.
        if (level >= 2 && level < 3) Box({0, Deck - 0.05f, -1.8f}, {2.9f, 0.12f, 6.3f}, Wood);
        if (level == 1) {
            // Four planks, each 0.7 long and 1.3 apart, leave gaps of 0.6 between them.
            for (int i = 0; i < 4; ++i)
                Box({0, Deck - 0.05f, -4.2f + 1.3f * static_cast<float>(i)}, {2.7f, 0.1f, 0.7f}, Shade(Wood, 0.75f));
        }
        if (level >= 3) {
            Box({1.35f, 0.75f, 0.1f}, {0.5f, 0.5f, 1.3f}, Steel);  // the tank
            Box({-1.35f, 0.75f, 0.1f}, {0.5f, 0.5f, 1.3f}, Red);   // the tools
        }
    }

    void Bricks(Vector3 at) {
        for (int i = 0; i < 3; ++i) {
            // Despite its name this is a shift along x, not a rotation. The layers go to -0.08,
            // 0.12 and -0.08, so the pile looks uneven. Its top is at 0.56 + 0.26 = 0.82, which
            // reaches into the axle's beam between 0.62 and 0.84.
            const float turn = i % 2 ? 0.12f : -0.08f;
            Box(at + Vector3{turn, 0.28f * static_cast<float>(i), 0}, {0.75f, 0.26f, 0.6f},
                Shade(Brick, 0.9f + 0.1f * static_cast<float>(i)));
        }
    }

    void Cab() {
        const Color paint = level == 1 ? Rust : Yellow, band = level == 1 ? Shade(Yellow, 0.75f) : Cream;
        // The bonnet, or the engine that it has to cover.
        if (level == 1) {
            Box({0, 1.15f, 3.9f}, {1.1f, 0.7f, 1.1f}, Iron);
            Box({0.2f, 1.85f, 3.9f}, {0.4f, 0.25f, 0.6f}, Steel);
            Box({-0.3f, 1.85f, 4.1f}, {0.25f, 0.15f, 0.25f}, Red);
        } else {
            Box({0, 1.05f, 3.95f}, {2.1f, 1.15f, 1.5f}, paint);
            Box({0, 1.05f, 4.71f}, {1.3f, 0.8f, 0.06f}, Iron);
            for (int i = 0; i < 4; ++i)
                Box({0, 1.13f + 0.18f * static_cast<float>(i), 4.75f}, {1.25f, 0.07f, 0.06f}, Steel);
        }
        for (float side : {-1.0f, 1.0f}) {
            Box({side * 1.4f, 1.38f, 3.75f}, {0.75f, 0.2f, 1.6f},
                level == 1 ? DarkRust : Shade(paint, 0.82f));  // mudguards
            // The wreck has lost the headlight at positive x. The mudguard is added before this
            // line, so it stays.
            if (level == 1 && side > 0) continue;
            LightAt({side * 1.35f, 1.6f, 4.42f}, 0.22f);
        }
        Box({0, 0.7f, 4.85f}, {3, 0.32f, 0.22f}, level == 1 ? DarkRust : Steel);

        // The cabin: walls up to the windows, pillars, a roof.
        const float middle = (CabBack + 3.2f) / 2, length = 3.2f - CabBack;
        Box({0, 1.05f, middle}, {2.7f, 1.15f, length}, paint);
        // The band is 0.04 wider and longer than the walls, so that its faces lie 0.02 outside
        // theirs and don't coincide with them.
        Box({0, 1.75f, middle}, {2.74f, 0.22f, length + 0.04f}, band);
        mesh.AddBox({0, 2.2f, middle}, {2.5f, 0.85f, length - 0.15f}, Glass, Glass);
        for (float x : {-1.28f, 1.28f}) {
            for (float z : {CabBack + 0.06f, 3.14f}) Box({x, 2.2f, z}, {0.16f, 0.85f, 0.16f}, paint);
        }
        if (level == 1) {
            // The opening is not cut out: a dark box reaches x = 1.385, just outside the wall at
            // 1.35 and the band at 1.37, and covers both.
            mesh.AddBox({1.36f, 1.1f, middle}, {0.05f, 1.9f, 0.95f}, Shade(Iron, 0.5f), Iron);  // no door
            Box({-0.2f, 3.05f, middle}, {2.4f, 0.14f, length + 0.1f}, Shade(Rust, 1.1f));
        } else {
            Box({0, 3.05f, middle}, {2.85f, 0.2f, length + 0.3f}, Cream);
            for (float x : {-1.38f, 1.38f}) {
                Box({x, 2.05f, middle - 0.45f}, {0.06f, 0.08f, 0.28f}, Steel);
                Box({x * 1.14f, 2.3f, 3.25f}, {0.14f, 0.45f, 0.1f}, Iron);  // mirrors
                Daisy({x * 1.005f, 1.4f, middle + 0.05f}, x > 0 ? 1.0f : -1.0f);
            }
        }
        if (level >= 3) {
            Drum({-1.25f, 1.2f, CabBack - 0.2f}, 0.14f, 2.6f, Steel);
            Drum({-1.25f, 3.8f, CabBack - 0.2f}, 0.17f, 0.25f, Iron);
        }
    }

    void Drum(Vector3 at, float radius, float height, Color color) {
        mesh.AddDrum(at, radius, height, color, Shade(color, 1.2f), -1, 12);
    }

    void LightAt(Vector3 at, float size) {
        Box(at, {size * 2, size * 2, 0.2f}, Steel);
        // The box is 0.2 deep, so its front is 0.1 ahead of its middle. The shining face lies at
        // 0.12 and stays visible.
        mesh.AddQuad(at + Vector3{-size, 0, 0.12f}, at + Vector3{size, 0, 0.12f}, at + Vector3{size, size * 2, 0.12f},
                     at + Vector3{-size, size * 2, 0.12f}, Lamp, Lamp);
    }

    // Adds a daisy. It is her name, for those who cannot read.
    void Daisy(Vector3 at, float side) {
        // Draws a flat disc of eight triangles in the plane of the door, with its middle at the
        // given angle and radius from the flower's. The side says which way is outwards.
        auto leaf = [&](float angle, float radius, float size, Color color, float out) {
            const Vector3 middle = at + Vector3{side * out, Sin(angle) * radius, Cos(angle) * radius};
            constexpr int Sides = 8;
            for (int i = 0; i < Sides; ++i) {
                auto point = [&](int k) {
                    const float a = 2 * Pi * static_cast<float>(k) / Sides;
                    return middle + Vector3{0, Sin(a) * size, Cos(a) * size};
                };
                mesh.AddTriangle(middle, point(i), point(i + 1), color);
            }
        };
        for (int i = 0; i < 7; ++i) leaf(2 * Pi * static_cast<float>(i) / 7, 0.2f, 0.11f, Color::White(), 0.03f);
        // The orange middle is 0.05 from the door and the petals are 0.03, so it covers their
        // inner ends.
        leaf(0, 0, 0.12f, Color::Hex(0xE07B1F), 0.05f);
    }

    // Builds the back: first under canvas, then a house.
    void Body() {
        constexpr float Middle = -1.9f, Length = 6.3f;
        Box({0, Deck - 0.1f, Middle}, {3.2f, 0.22f, Length}, Wood);
        // The floor above is common to both forms. From level 5 the house replaces the boards and
        // the canvas below, so they must not be added as well.
        if (level >= 5) return House(Middle, Length);
        for (float side : {-1.0f, 1.0f}) {
            for (int i = 0; i < 3; ++i) {
                Box({side * 1.55f, Deck + 0.15f + 0.3f * static_cast<float>(i), Middle}, {0.1f, 0.24f, Length},
                    Shade(Wood, 0.9f + 0.1f * static_cast<float>(i % 2)));
            }
        }
        // Hoops with cloth over them.
        constexpr int Arcs = 10;
        // Gives a point on half an ellipse from one side over the top to the other. Neighbouring
        // pieces ask for the same points, so the cloth has no gaps. Its highest point is 2.2 +
        // 1.35 = 3.55.
        auto point = [&](int i, float z) {
            const float angle = Pi * static_cast<float>(i) / Arcs;
            return Vector3{Cos(angle) * 1.52f, Deck + 0.95f + Sin(angle) * 1.35f, z};
        };
        for (int part = 0; part < 4; ++part) {
            const float from = Middle - Length / 2 + Length / 4 * static_cast<float>(part), to = from + Length / 4;
            for (int i = 0; i < Arcs; ++i) {
                // The patch takes the steps 7 to 9 of the third section, which is low on the side
                // of negative x.
                const Color cloth =
                    part == 2 && i > 6 ? Shade(Red, 1.1f) : Shade(Canvas, part % 2 ? 1 : 1.08f);  // a patch
                mesh.AddQuad(point(i, from), point(i + 1, from), point(i + 1, to), point(i, to), cloth);
            }
        }
        // Fans of triangles close the canvas at the front and at the back.
        for (float z : {Middle - Length / 2, Middle + Length / 2}) {
            for (int i = 0; i < Arcs; ++i) {
                mesh.AddTriangle({0, Deck + 0.95f, z}, point(i, z), point(i + 1, z), Shade(Canvas, 0.7f));
            }
        }
    }

    void House(float middle, float length) {
        constexpr float Height = 2.2f, Width = 3.1f;
        const float bottom = Deck + 0.12f;
        Box({0, bottom, middle}, {Width, Height, length}, Yellow);
        Box({0, bottom, middle}, {Width + 0.06f, 0.5f, length + 0.06f}, Cream);
        for (float side : {-1.0f, 1.0f}) {
            for (float z : {middle - 2.1f, middle - 0.1f, middle + 1.9f}) {
                // The places are z = -4, -2 and 0, and the house's middle is -1.9, so this holds
                // only for the foremost one at positive x. The house gets one door and five
                // windows.
                if (side > 0 && z > middle) {
                    Box({side * Width / 2, bottom, z}, {0.1f, 1.85f, 0.9f}, Red);  // the door, and its steps
                    Box({side * (Width / 2 + 0.3f), 0.55f, z}, {0.6f, 0.12f, 0.8f}, Wood);
                    Box({side * (Width / 2 + 0.2f), 0.95f, z}, {0.4f, 0.12f, 0.8f}, Wood);
                    continue;
                }
                // The frame reaches 1.55 + 0.05 = 1.6 from the middle. The pane lies at 1.59 +
                // 0.03 = 1.62, just in front of it.
                const float out = side * (Width / 2 + 0.04f);
                Box({side * Width / 2, bottom + 0.85f, z}, {0.1f, 0.95f, 1.15f}, Cream);
                mesh.AddQuad({out + side * 0.03f, bottom + 0.95f, z - 0.45f},
                             {out + side * 0.03f, bottom + 0.95f, z + 0.45f},
                             {out + side * 0.03f, bottom + 1.7f, z + 0.45f},
                             {out + side * 0.03f, bottom + 1.7f, z - 0.45f}, Glass, Lamp);
                Box({side * (Width / 2 + 0.12f), bottom + 0.7f, z}, {0.25f, 0.2f, 1.1f}, Brick);
                Box({side * (Width / 2 + 0.12f), bottom + 0.9f, z}, {0.2f, 0.14f, 1}, Green);
            }
        }
        Box({0, bottom + Height, middle}, {Width + 0.35f, 0.18f, length + 0.35f}, Shade(Cream, 0.95f));
        Box({-0.9f, bottom + Height + 0.18f, middle + 2.3f}, {0.4f, 0.9f, 0.4f}, Brick);
        Box({-0.9f, bottom + Height + 1.08f, middle + 2.3f}, {0.55f, 0.12f, 0.55f}, Iron);
    }

    // The height on which things on the roof stand. For the house it is the sum of Deck, 0.12, the
    // walls' 2.2 and the roof's 0.18, thus 3.75. House doesn't use this method, so a change of its
    // heights has to be repeated here.
    float Top() const { return Deck + (level >= 5 ? 2.5f : 2.3f); }

    // Adds luggage: whoever leaves for good takes everything along.
    void Luggage() {
        // The cabin's roof ends at 3.05 + 0.2 = 3.25, where the rack begins, and the luggage
        // stands on the rack at 3.33.
        const float z = (CabBack + 3.2f) / 2;
        Box({0, 3.25f, z}, {2.5f, 0.08f, 1.5f}, Iron);
        Box({-0.6f, 3.33f, z - 0.1f}, {0.9f, 0.55f, 1}, Wood);
        Box({0.5f, 3.33f, z + 0.2f}, {1, 0.4f, 0.7f}, Red);
        Drum({0.6f, 3.33f, z - 0.45f}, 0.26f, 0.6f, Blue);
        // A bumper for those who don't give way, and the fifth wheel for those who did.
        Box({0, 0.55f, 5.05f}, {3.1f, 0.8f, 0.16f}, Iron);
        for (float x : {-1.2f, 0.0f, 1.2f}) Box({x, 0.5f, 5.15f}, {0.16f, 1.1f, 0.16f}, Steel);
        for (int i = 0; i < 4; ++i) LightAt({-0.9f + 0.6f * static_cast<float>(i), 3.3f, 3.3f}, 0.16f);
        Wheel({0, 1.9f, -5.3f}, 0.62f, 0.1f);
        Box({0, 1.5f, -5.2f}, {1, 0.8f, 0.12f}, Iron);
    }

    void Roof() {
        const float top = Top();
        // Two tilted panels, each with its higher edge towards the front. They end at z = -2.05,
        // which leaves the roof ahead of them free for Garden.
        for (float z : {-4.0f, -2.6f}) {
            const Vector3 a{-1.35f, top + 0.25f, z - 0.55f}, b{1.35f, top + 0.25f, z - 0.55f};
            const Vector3 c{1.35f, top + 0.7f, z + 0.55f}, d{-1.35f, top + 0.7f, z + 0.55f};
            mesh.AddQuad(a, b, c, d, Blue);
            for (int i = 1; i < 4; ++i) {
                const float share = static_cast<float>(i) / 4, x = -1.35f + 2.7f * share;
                // The bars lie 0.02 above the panel, or they would sink into it.
                mesh.AddBeam({x, a.y + 0.02f, a.z}, {x, c.y + 0.02f, c.z}, 0.04f, Cream);
            }
            Box({0, top, z + 0.4f}, {2.2f, 0.5f, 0.1f}, Steel);
        }
        mesh.AddBeam({1.2f, top, 0.9f}, {1.2f, top + 1.8f, 0.9f}, 0.08f, Steel);
        mesh.AddDrum({1.2f, top + 1.1f, 0.9f}, 0.08f, 0.3f, Cream, Cream, 0.5f, 14);
    }

    void Garden() {
        const float top = Top();
        Box({0, top, -1}, {2.6f, 0.3f, 1.7f}, Wood);
        Box({0, top + 0.3f, -1}, {2.4f, 0.06f, 1.5f}, Color::Hex(0x5B4030));
        for (int i = 0; i < 8; ++i) {
            // Two rows of four plants, on earth that ends at top + 0.36. Plants 0, 3 and 6 are
            // lighter and bear something red.
            const Vector3 at{-0.95f + 0.63f * static_cast<float>(i % 4), top + 0.36f, i < 4 ? -1.35f : -0.65f};
            mesh.AddDome(at, 0.26f, 0.45f, i % 3 ? Green : Shade(Green, 1.25f));
            if (i % 3 == 0) mesh.AddDome(at + Vector3{0, 0.4f, 0}, 0.1f, 0.12f, Red);
        }
        for (float x : {-1.6f, 1.6f}) mesh.AddBeam({x, top + 0.55f, -5}, {x, top + 0.55f, 1.2f}, 0.07f, Cream);
        for (float x : {-1.6f, 1.6f}) {
            for (float z : {-5.0f, -2.9f, -0.8f, 1.2f}) mesh.AddBeam({x, top, z}, {x, top + 0.55f, z}, 0.07f, Cream);
        }
    }

    void Armour() {
        // A plough, and a flag to be seen by.
        for (float side : {-1.0f, 1.0f}) {
            // Both halves share the edge at x = 0, which is furthest ahead at z = 6.3, and run
            // back to the sides. Ram places its spikes along this slope.
            mesh.AddQuad({0, 0.15f, 6.3f}, {side * 1.7f, 0.15f, 5.2f}, {side * 1.7f, 1.2f, 5.1f}, {0, 1, 5.8f},
                         side > 0 ? Steel : Shade(Steel, 0.85f));
        }
        const float top = Top();
        mesh.AddBeam({-1.3f, top, -4.8f}, {-1.3f, top + 3, -4.8f}, 0.1f, Steel);
        mesh.AddQuad({-1.3f, top + 2, -4.8f}, {-1.3f, top + 2, -3}, {-1.3f, top + 3, -3}, {-1.3f, top + 3, -4.8f},
                     Yellow);
        // The white patch lies 0.02 beside the flag, on the side of negative x, so that it doesn't
        // coincide with the yellow.
        mesh.AddQuad({-1.32f, top + 2.3f, -4.3f}, {-1.32f, top + 2.3f, -3.5f}, {-1.32f, top + 2.7f, -3.5f},
                     {-1.32f, top + 2.7f, -4.3f}, Color::White());
    }

    // Adds the opossum. He was there when the paint dried, and nobody had the heart.
    void Opossum() {
        constexpr Color Fur = Color::Hex(0x9C9A9B), Face = Color::Hex(0xF2ECE6), Pink = Color::Hex(0xE79AA0);
        // He sits on whatever is highest there: the roof at 3.25, the luggage from level 4, and
        // from level 20 the bedroom, which ends at 5.35. Level 20 is Bedroom's place in the table
        // of parts, so if that moves, this number must follow.
        const Vector3 at{-0.2f, level >= 20 ? 5.35f : level >= 4 ? 3.85f : 3.25f, 2.3f};
        mesh.AddRock(at, {0.55f, 0.5f, 0.95f}, Fur, 4);
        mesh.AddRock(at + Vector3{0, 0.12f, 0.55f}, {0.36f, 0.34f, 0.42f}, Face, 7);
        Box(at + Vector3{0, 0.2f, 0.78f}, {0.08f, 0.08f, 0.08f}, Pink);
        for (float x : {-0.13f, 0.13f}) Box(at + Vector3{x, 0.42f, 0.5f}, {0.11f, 0.13f, 0.05f}, Iron);
        mesh.AddBeam(at + Vector3{0, 0.12f, -0.45f}, at + Vector3{0.35f, 0.3f, -1}, 0.08f, Pink);
    }

    const int level;
};

}  // namespace

// The builder lives only for this call, so its mesh can be moved out instead of copied.
Mesh TruckModel::Build() const { return std::move(Builder(*this).mesh); }
// Names the two fields that the builder reads. A new field that changes the mesh belongs here, and
// in LookId too.
std::function<Mesh()> TruckModel::Plan() const { return PlanWith(&TruckModel::level, &TruckModel::hasOpossum); }

Vector3 TruckModel::PlaceOfNews(int level) {
    level = std::clamp(level, 1, MaxLevel);
    // Level 9 takes entry 0, the same part that the builder adds last at that level. The first
    // eight levels have no entries in that table and use the places below.
    if (level > OwnLevels) return TruckPartsOfCities()[static_cast<size_t>(level - OwnLevels - 1)].place;
    static constexpr Vector3 places[] = {{0, 2, 3},     {0, 2, 3},  {0, 2.4f, -2}, {0, 2.6f, 3.4f},
                                         {0, 2.6f, -2}, {0, 4, -3}, {0, 4.2f, -1}, {0, 1.5f, 5}};
    return places[level - 1];
}

void TruckModel::Describe(Fields& fields) {
    SolidModel::Describe(fields);
    // The builder clamps as well, since code can set the public field to more than this range.
    FIELD(level, Between(1, MaxLevel));
    FIELDS(hasOpossum, sign);
}

}  // namespace dawn

/*
 * Adds the parts that the truck gets in the cities, one for each level above its own eight. Each
 * part is a function that appends shapes to the mesh it is given, and a table pairs it with the
 * place where it can be seen. TruckModel.cpp walks the table from its start up to the current
 * level, so a part can count on the truck's own shapes and on the parts before it. Positions are
 * fixed numbers that match shapes built there or earlier in the table, so both have to change
 * together.
 */
#include "game/truck/TruckParts.h"

#include <cmath>

#include "engine/models/Landmarks.h"
#include "engine/models/Paints.h"
#include "game/truck/TruckModel.h"

namespace dawn {

using namespace paints;

namespace {

constexpr Color Gold = Color::Hex(0xF2B632), Ivory = Color::Hex(0xF1E4C3), Copper = Color::Hex(0xC27A42);
constexpr Color Azure = Color::Hex(0x3E86B8), Glow = Color::Hex(0x8CFF7A), Moss = Color::Hex(0x6E8246);
// Side is where the window panes lie, a little outside the walls at 1.55. Roof is 0.15 above the
// house's upper surface at 3.75, which is why parts that stand there subtract something from it.
constexpr float Side = 1.62f, Roof = 3.9f, Back = -5.1f;        // where its walls end
// Bonnet is 1.05 + 1.15 from the cab's own box. Alcove is the top of Bedroom, 4 + 1.2 + 0.15 =
// 5.35, so parts that use it must come after Bedroom in the table.
constexpr float Bonnet = 2.2f, Alcove = 5.35f, Middle = -1.9f;  // heights of what lies further ahead, and the house's z

void AddLit(Mesh& mesh, Vector3 at, Vector3 size, Color color) {
    // The count of triangles before the box is added tells Light where the new ones begin. Taken
    // afterwards, it would leave the box out. Other parts use the same three steps.
    const size_t from = mesh.triangles.size();
    mesh.AddBox(at, size, color);
    Light(mesh, from, color);
}

// Adds a round thing that faces forward, or to a side.
void AddDisc(Mesh& mesh, Vector3 at, Vector3 right, float outer, float inner, Color color, Color second) {
    // The disc stands upright: one axis is the given direction, the other is always y. With {0, 0,
    // 1} it faces sideways. An inner radius of 0 closes the hole, as in Hubs.
    constexpr int Sides = 16;
    const auto point = [&](int i, float radius) {
        const float angle = 2 * Pi * static_cast<float>(i) / Sides;
        return at + right * (Cos(angle) * radius) + Vector3{0, Sin(angle) * radius, 0};
    };
    for (int i = 0; i < Sides; ++i) {
        // Colours change every two steps, so 16 steps give eight fields, four of each colour.
        mesh.AddQuad(point(i, inner), point(i + 1, inner), point(i + 1, outer), point(i, outer),
                     i / 2 % 2 ? color : second);
    }
}

// Hangs small things on a line that sags a little.
template <class Add>
void Hang(Vector3 from, Vector3 to, int count, float sag, Add add) {
    for (int i = 0; i < count; ++i) {
        // Things hang in the middle of equal shares, so none sits on an end of the line: of 11,
        // the first is at 1/22. The term 4 * share * (1 - share) is 0 at the ends and 1 in the
        // middle, where the full sag applies. A count of 0 adds nothing.
        const float share = (static_cast<float>(i) + 0.5f) / static_cast<float>(count);
        add(from + (to - from) * share - Vector3{0, 4 * sag * share * (1 - share), 0}, i);
    }
}

// ---- from the harbour ----

void Lifebelts(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        // The openings of the house are at z = -4, -2 and 0, so the belts hang between them.
        for (const float z : {-1.0f, -3.0f})
            AddDisc(mesh, {side * (Side + 0.16f), 2.55f, z}, {0, 0, 1}, 0.46f, 0.24f, Red, Ivory);
    }
}

void Funnel(Mesh& mesh) {
    // Roof - 0.15 is the house's upper surface. The bands above have slightly larger radii than
    // the funnel, or they would vanish inside it.
    const Vector3 at{0.1f, Roof - 0.15f, 0.65f};
    mesh.AddDrum(at, 0.42f, 1.7f, Red, Dark, 0.38f, 18);
    mesh.AddDrum(at + Vector3{0, 0.85f, 0}, 0.43f, 0.35f, Ivory, Ivory, -1, 18);
    mesh.AddDrum(at + Vector3{0, 1.5f, 0}, 0.44f, 0.25f, Dark, Dark, -1, 18);
}

void Crane(Mesh& mesh) {
    // The tip hangs at z = -7, just behind the edge of the porch's cloth at -6.95, so that the
    // line passes it.
    const Vector3 foot{1.25f, Roof - 0.1f, Back + 0.2f}, top = foot + Vector3{0, 1.7f, 0}, tip{1.1f, top.y + 0.7f, -7};
    mesh.AddBeam(foot, top, 0.24f, Gold);
    mesh.AddBeam(top, tip, 0.2f, Gold);
    mesh.AddBeam(foot + Vector3{0, 0.5f, 0}, (top + tip) / 2, 0.12f, Gold);
    const Vector3 hook = tip - Vector3{0, 2.1f, 0};
    mesh.AddBeam(tip, hook, 0.05f, Dark);
    mesh.AddBeam(hook, hook - Vector3{0, 1.1f, 0}, 0.16f, Steel);  // an anchor, for the nights
    for (const float side : {-1.0f, 1.0f}) {
        mesh.AddBeam(hook - Vector3{0, 1.1f, 0}, hook + Vector3{side * 0.55f, -0.75f, 0}, 0.16f, Steel);
        mesh.AddBeam(hook - Vector3{0, 0.2f, 0}, hook + Vector3{side * 0.3f, -0.2f, 0}, 0.1f, Steel);
    }
}

// ---- from the foundry ----

void Mudguards(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        // Covers both rear axles on each side, from z = -5 to -1.1. The nine rivets start at -4.8
        // and end at -1.28, within its length.
        mesh.AddBox({side * 1.72f, 1.02f, -3.05f}, {0.14f, 0.62f, 3.9f}, Copper, Shade(Copper, 1.2f));
        for (int i = 0; i < 9; ++i) {
            mesh.AddBox({side * 1.8f, 1.5f, -4.8f + 0.44f * static_cast<float>(i)}, {0.05f, 0.08f, 0.08f},
                        Shade(Copper, 1.4f));
        }
    }
}

void Bell(Mesh& mesh) {
    const float z = 3.95f;
    for (const float x : {-0.5f, 0.5f}) mesh.AddBeam({x, Bonnet, z}, {x, Bonnet + 1.05f, z}, 0.1f, Dark);
    mesh.AddBeam({-0.6f, Bonnet + 1.05f, z}, {0.6f, Bonnet + 1.05f, z}, 0.12f, Dark);
    // Pairs of radius and height, from the mouth to a closed top. The bell begins 0.3 above the
    // bonnet and is 0.7 high, so it reaches the crossbar.
    static constexpr Vector2 outline[] = {{0.4f, 0}, {0.3f, 0.16f}, {0.24f, 0.5f}, {0.12f, 0.66f}, {0, 0.7f}};
    mesh.AddTurned({0, Bonnet + 0.3f, z}, outline, Gold, 16);
    mesh.AddBall({0, Bonnet + 0.26f, z}, {0.09f, 0.09f, 0.09f}, Dark, 8);
}

void Hubs(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        // The same z as the truck's axles. The tyres end at x = 1.45 + 0.25 = 1.7, and the discs
        // at 1.73 lie just outside them.
        for (const float z : {3.5f, -2.2f, -3.9f}) {
            AddDisc(mesh, {side * 1.73f, 0.75f, z}, {0, 0, 1}, 0.47f, 0, Gold, Shade(Gold, 0.8f));
            mesh.AddLimb({side * 1.7f, 0.75f, z}, {side * 2, 0.75f, z}, 0.14f, 0.02f, Ivory, 8);
        }
    }
}

void Floodlights(Mesh& mesh) {
    for (const float x : {-1.3f, 1.3f}) mesh.AddBeam({x, 3.2f, 3.4f}, {x, 3.95f, 3.4f}, 0.1f, Dark);
    mesh.AddBeam({-1.4f, 3.9f, 3.4f}, {1.4f, 3.9f, 3.4f}, 0.1f, Dark);
    for (int i = 0; i < 5; ++i) {
        const float x = -1.12f + 0.56f * static_cast<float>(i);
        mesh.AddBox({x, 3.6f, 3.42f}, {0.5f, 0.5f, 0.2f}, Dark);
        // The housing's front is at z = 3.52. The lit box is centred there and stands out by 0.06,
        // so it isn't hidden.
        AddLit(mesh, {x, 3.65f, 3.52f}, {0.4f, 0.4f, 0.12f}, Color::Hex(0xFFF0C0));
    }
}

void Exhausts(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        // At z = 1.4 the pipes stand in the gap between the house, which ends at 1.25, and the
        // cabin, which begins at 1.6.
        const Vector3 at{side * 1.5f, 1.3f, 1.4f};
        mesh.AddDrum(at, 0.2f, 3.9f, Color::Hex(0xD5D9DC), Dark, -1, 14);
        for (const float up : {1.2f, 1.9f, 2.6f})
            mesh.AddDrum(at + Vector3{0, up, 0}, 0.25f, 0.12f, Copper, Copper, -1, 14);
        // Counting starts after the pipe and its rings, so that only the flame is handed to Light.
        const size_t from = mesh.triangles.size();
        mesh.AddDrum(at + Vector3{0, 3.9f, 0}, 0.17f, 0.35f, Fire, Fire, 0, 10);
        Light(mesh, from, Fire);
    }
}

void Ram(Mesh& mesh) {
    for (int i = 0; i < 5; ++i) {
        // The plough recedes by 1.1 over a width of 1.7, about 0.65 for each unit of x, and the
        // spikes follow it: z is 6.25 in the middle and 5.34 at x = 1.4.
        const float x = -1.4f + 0.7f * static_cast<float>(i), z = 6.25f - std::abs(x) * 0.65f;
        mesh.AddLimb({x, 0.75f, z - 0.2f}, {x * 1.08f, 0.85f, z + 0.65f}, 0.15f, 0.02f, Gold, 8);
        mesh.AddBox({x, 1.02f, z - 0.35f}, {0.5f, 0.24f, 0.3f}, i % 2 ? Ivory : Red);
    }
}

void Porch(Mesh& mesh) {
    // The middle of a floor that is 1.7 deep and begins at the house's back. It ends at 1.1 + 0.16
    // = 1.26, the height at which Kitchen stands.
    const float z = Back - 0.85f;
    mesh.AddBox({0, 1.1f, z}, {3, 0.16f, 1.7f}, Wood, Shade(Wood, 1.2f));
    mesh.AddBeam({0, 0.9f, Back}, {0, 1.1f, z - 0.8f}, 0.2f, Dark);
    for (const float x : {-1.45f, 1.45f}) {
        mesh.AddBeam({x, 1.9f, Back}, {x, 1.9f, z - 0.8f}, 0.08f, Ivory);
        mesh.AddBeam({x, 1.2f, z - 0.8f}, {x, 3.9f, z - 0.8f}, 0.1f, Ivory);
    }
    mesh.AddBeam({-1.45f, 1.9f, z - 0.8f}, {1.45f, 1.9f, z - 0.8f}, 0.08f, Ivory);
    for (int i = 0; i < 6; ++i) {  // a roof of striped cloth
        const float x = -1.65f + 0.55f * static_cast<float>(i);
        mesh.AddQuad({x, 3.85f, z - 1}, {x + 0.55f, 3.85f, z - 1}, {x + 0.55f, 4.15f, Back + 0.1f},
                     {x, 4.15f, Back + 0.1f}, i % 2 ? Ivory : Red);
    }
    AddLamp(mesh, {-1.45f, 3.4f, z - 0.8f}, 0.3f, Lamp);
}

// ---- from the forest ----

void Glowcaps(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        mesh.AddBox({side * (Side + 0.1f), Roof - 0.28f, Middle}, {0.34f, 0.2f, 6.2f}, Moss, Shade(Moss, 1.15f));
        for (int i = 0; i < 7; ++i) {
            const Vector3 at{side * (Side + 0.12f), Roof - 0.1f, -4.7f + 0.93f * static_cast<float>(i)};
            // Caps 0, 3 and 6 are larger. The size also sets the height of the stem, and the dome
            // begins where the stem ends.
            const float size = i % 3 ? 0.2f : 0.3f;
            mesh.AddBeam(at, at + Vector3{0, size, 0}, 0.08f, Ivory);
            const size_t from = mesh.triangles.size();
            mesh.AddDome(at + Vector3{0, size, 0}, size, size * 0.8f, Cold);
            Light(mesh, from, Cold);
        }
    }
}

// Adds a bed above the driver's head.
void Bedroom(Mesh& mesh) {
    // The floor at 4 leaves room for the luggage on the cab, which ends at 3.88. The four posts
    // carry the box from 3.2 up.
    const Vector3 at{0, 4, 2.25f};
    for (const float x : {-1.2f, 1.2f}) {
        for (const float z : {1.4f, 3.1f}) mesh.AddBeam({x, 3.2f, z}, {x, 4, z}, 0.14f, Dark);
    }
    mesh.AddBox(at, {2.8f, 1.2f, 2.2f}, Color::Hex(0xE8B02E), Ivory);
    mesh.AddBox(at, {2.86f, 0.25f, 2.26f}, Ivory);
    mesh.AddBox(at + Vector3{0, 1.2f, 0}, {3.1f, 0.15f, 2.5f}, Ivory);
    // The panes are added last and together, so that the walls and the roof stay unlit.
    const size_t from = mesh.triangles.size();
    mesh.AddBox(at + Vector3{0, 0.45f, 1.1f}, {1.9f, 0.6f, 0.1f}, Glass);
    for (const float side : {-1.0f, 1.0f}) mesh.AddBox(at + Vector3{side * 1.4f, 0.45f, 0}, {0.1f, 0.6f, 1.2f}, Glass);
    Light(mesh, from, Lamp);
}

void Awning(Mesh& mesh) {
    static constexpr uint32_t colors[] = {0xB5382B, 0xE0A83A, 0xEFE6D0, 0x2F7F85, 0x7A4A86};
    for (const float side : {-1.0f, 1.0f}) {
        for (int i = 0; i < 10; ++i) {
            const float z = -4.9f + 0.6f * static_cast<float>(i);
            for (int row = 0; row < 3; ++row) {
                const float a = static_cast<float>(row) / 3, b = static_cast<float>(row + 1) / 3;
                // Goes outwards by 1.05 and down by 0.6 as the share grows from 0 to 1. One row's
                // end is the next row's start, so the cloth is closed.
                const auto at = [&](float out, float along) {
                    return Vector3{side * (Side + out * 1.05f), Roof - 0.35f - out * 0.6f, along};
                };
                // Adding the row to the strip's number shifts the colours by one in each row,
                // which makes the pattern run diagonally.
                mesh.AddQuad(at(a, z), at(a, z + 0.6f), at(b, z + 0.6f), at(b, z), Color::Hex(colors[(i + row) % 5]));
            }
        }
    }
}

void Kitchen(Mesh& mesh) {
    // This is the top of the porch's floor, so Porch has to come earlier in the table.
    const Vector3 at{0.75f, 1.26f, Back - 0.9f};
    const size_t from = mesh.triangles.size();
    mesh.AddDrum(at, 0.35f, 0.3f, Fire, Fire, 0.2f, 10);
    Light(mesh, from, Fire);
    static constexpr Vector2 outline[] = {{0.2f, 0}, {0.48f, 0.15f}, {0.54f, 0.45f}, {0.44f, 0.75f}, {0.5f, 0.82f}};
    mesh.AddTurned(at + Vector3{0, 0.25f, 0}, outline, Copper, 16);
    // The soup lies at 0.95, a little below the pot's rim at 0.25 + 0.82 = 1.07.
    mesh.AddDrum(at + Vector3{0, 0.95f, 0}, 0.44f, 0.04f, Copper, Color::Hex(0xE0932E), -1, 16);
    mesh.AddBeam(at + Vector3{0.1f, 1, 0}, at + Vector3{0.5f, 1.8f, 0}, 0.08f, Wood);
}

void Pennants(Mesh& mesh) {
    static constexpr uint32_t colors[] = {0xC0392B, 0xF1E4C3, 0x3E86B8, 0xF2B632};
    // The line starts at the flag's pole, which Armour puts at x = -1.3 and z = -4.8, and ends at
    // the edge of the bedroom's roof.
    const Vector3 from{-1.3f, Roof + 1.9f, -4.8f}, to{-1.2f, Alcove, 1.2f};
    mesh.AddBeam(from, to, 0.04f, Dark);
    // The sag is 0 because the line is a straight beam. With any other value the pennants would
    // leave it.
    Hang(from, to, 9, 0, [&](Vector3 at, int i) {
        mesh.AddTriangle(at - Vector3{0, 0, 0.26f}, at + Vector3{0, 0, 0.26f}, at - Vector3{0.05f, 0.6f, 0},
                         Color::Hex(colors[i % 4]));
    });
}

void RainBarrel(Mesh& mesh) {
    const Vector3 at{-0.75f, Alcove, 1.8f};
    mesh.AddDrum(at, 0.5f, 1.1f, Azure, Shade(Azure, 1.3f), -1, 18);
    for (const float up : {0.2f, 0.75f}) mesh.AddDrum(at + Vector3{0, up, 0}, 0.53f, 0.1f, Dark, Dark, -1, 18);
}

void Telescope(Mesh& mesh) {
    const Vector3 at{0.65f, Alcove, 2.5f}, eye = at + Vector3{0, 0.8f, 0};
    for (const Vector3 foot : {Vector3{-0.35f, 0, -0.25f}, {0.35f, 0, -0.25f}, {0, 0, 0.4f}})
        mesh.AddBeam(at + foot, eye, 0.07f, Wood);
    // The tube's rear end is 0.2 below the point where the legs meet and its front end 0.35 above
    // it, so it looks up and ahead.
    mesh.AddLimb(eye - Vector3{0, 0.2f, 0.5f}, eye + Vector3{0, 0.35f, 0.9f}, 0.12f, 0.2f, Gold, 14);
}

void SteelDoors(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        for (int i = 0; i < 14; ++i) {
            const float z = -5 + 0.45f * static_cast<float>(i), x = side * (Side + 0.07f);
            // The upper edge is shifted by 0.2 along z, which slants the stripes. Each begins
            // where the last one ended, and 14 of 0.45 make 6.3, the house's length.
            mesh.AddQuad({x, 1.62f, z}, {x, 1.62f, z + 0.45f}, {x, 2.02f, z + 0.65f}, {x, 2.02f, z + 0.2f},
                         i % 2 ? Dark : Gold);
        }
    }
}

// ---- from the rock above the clouds ----

void Antenna(Mesh& mesh) {
    // The foot is between the panels, which end at z = -2.05, and the garden's bed, which begins
    // at -1.85.
    const Vector3 foot{0.1f, Roof - 0.1f, -1.95f};
    AddLattice(mesh, foot, 0.6f, 0.08f, 3.9f, Color::Hex(0xC2502F));
    AddLamp(mesh, foot + Vector3{0, 3.9f, 0}, 0.3f, Color::Hex(0xFF5A4A));
}

void Windmill(Mesh& mesh) {
    const Vector3 foot{0, Roof - 0.1f, -4.85f}, hub = foot + Vector3{0, 2, 0.2f};
    mesh.AddBeam(foot, foot + Vector3{0, 2, 0}, 0.14f, Steel);
    for (int i = 0; i < 6; ++i) {
        const float angle = Pi / 3 * static_cast<float>(i) + 0.3f;
        // The second vector is at right angles to the blade and leans forward by 0.1, so the
        // blades are pitched and not flat.
        const Vector3 out{Cos(angle), Sin(angle), 0}, aside{-out.y * 0.26f, out.x * 0.26f, 0.1f};
        mesh.AddQuad(hub + out * 0.15f, hub + out * 0.3f + aside, hub + out + aside, hub + out, i % 2 ? Ivory : Red);
    }
    mesh.AddBall(hub, {0.15f, 0.15f, 0.15f}, Dark, 8);
}

void Batteries(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        for (int i = 0; i < 2; ++i) {
            // The cells stand on the front mudguards, whose top is at 1.38 + 0.2 = 1.58.
            const Vector3 at{side * 1.42f, 1.6f, 3.15f + 0.55f * static_cast<float>(i)};
            mesh.AddDrum(at, 0.24f, 0.75f, Color::Hex(0x34506A), Steel, -1, 14);
            mesh.AddDrum(at + Vector3{0, 0.6f, 0}, 0.25f, 0.15f, Gold, Gold, -1, 14);
            for (int lamp = 0; lamp < 2; ++lamp)
                AddLit(mesh, at + Vector3{side * 0.22f, 0.12f + 0.22f * static_cast<float>(lamp), 0},
                       {0.08f, 0.14f, 0.24f}, Glow);
        }
    }
}

void Loudspeakers(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 at{side * 1.25f, Alcove + 0.55f, 3};
        mesh.AddBeam(at - Vector3{0, 0.6f, 0}, at, 0.1f, Dark);
        mesh.AddLimb(at - Vector3{0, 0, 0.3f}, at + Vector3{side * 0.15f, 0, 0.55f}, 0.08f, 0.42f, Gold, 16);
        mesh.AddBall(at + Vector3{side * 0.17f, 0, 0.85f}, {0.26f, 0.26f, 0.14f}, Dark, 14);
    }
}

void Bulbs(Mesh& mesh) {
    static constexpr uint32_t colors[] = {0xFFBC5C, 0xFF6A5A, 0x8CFF7A, 0x7AD0FF};
    for (const float side : {-1.0f, 1.0f}) {
        // Each string runs from a post at the back to the bedroom's roof. Its middle bulb is the
        // sixth, at share 0.5, and hangs the full 0.45 below the straight line.
        const Vector3 from{side * 1.85f, Roof + 0.5f, -5.1f}, to{side * 1.6f, Alcove, 1.3f};
        mesh.AddBeam(from - Vector3{0, 0.9f, 0}, from, 0.08f, Dark);
        Hang(from, to, 11, 0.45f, [&](Vector3 at, int i) { AddLamp(mesh, at, 0.22f, Color::Hex(colors[i % 4])); });
    }
}

void Dish(Mesh& mesh) {
    // At z = -3.3 the foot is in the middle of the gap between the two panels, whose edges are at
    // -3.45 and -3.15.
    const Vector3 foot{-0.75f, Roof - 0.1f, -3.3f};
    mesh.AddBeam(foot, foot + Vector3{0, 1.1f, 0}, 0.16f, Steel);
    AddDish(mesh, foot + Vector3{0, 1, 0}, 0.85f);
}

void Balloon(Mesh& mesh) {
    constexpr int Sides = 12, Rows = 6;
    const Vector3 middle{0.2f, 8.6f, -3.4f};
    const auto point = [&](int i, int row) {
        // Rows run from the lowest point to the highest. At both ends the sine is 0, so the points
        // of a row fall together and close the balloon.
        const float around = 2 * Pi * static_cast<float>(i) / Sides, up = Pi * static_cast<float>(row) / Rows;
        return middle + Vector3{Sin(up) * Cos(around) * 1.25f, -Cos(up) * 1.45f, Sin(up) * Sin(around) * 1.25f};
    };
    for (int i = 0; i < Sides; ++i) {
        for (int row = 0; row < Rows; ++row) {
            mesh.AddQuad(point(i, row), point(i + 1, row), point(i + 1, row + 1), point(i, row + 1),
                         i / 2 % 2  ? Ivory
                         : row == 3 ? Gold
                                    : Red);
        }
    }
    const Vector3 basket = middle - Vector3{0, 2.4f, 0};
    mesh.AddBox(basket, {0.5f, 0.4f, 0.5f}, Wood, Shade(Wood, 0.6f));
    for (const float x : {-0.22f, 0.22f})
        mesh.AddBeam(basket + Vector3{x, 0.4f, 0}, middle + Vector3{x * 3, -1.2f, 0}, 0.04f, Dark);
    mesh.AddBeam(basket, {0.2f, Roof, -3.4f}, 0.05f, Dark);
}

void Underglow(Mesh& mesh) {
    const Color shine = Color::Hex(0x7AE0FF);
    for (const float side : {-1.0f, 1.0f}) AddLit(mesh, {side * Side, 1.12f, -0.1f}, {0.16f, 0.14f, 9.4f}, shine);
    // The porch ends at Back - 1.7, so this strip lies along its rear edge and needs the porch to
    // be there.
    AddLit(mesh, {0, 1.1f, Back - 1.72f}, {3, 0.14f, 0.12f}, shine);
}

// Puts a sun on the truck's nose.
void Figurehead(Mesh& mesh) {
    const Vector3 at{0, 1.72f, 4.95f};
    for (int i = 0; i < 11; ++i) {
        // Dividing by 10 for 11 rays puts the first at 0 and the last at 180 degrees, a half
        // circle above the nose. Their roots at 0.4 are hidden behind the ball, whose radius is
        // 0.48.
        const float angle = Pi * static_cast<float>(i) / 10;
        const Vector3 out{Cos(angle), Sin(angle), 0}, aside{-out.y * 0.12f, out.x * 0.12f, 0};
        mesh.AddTriangle(at + out * 0.4f - aside, at + out * 0.4f + aside, at + out * (i % 2 ? 0.85f : 1.15f),
                         i % 2 ? Ivory : Gold);
    }
    const size_t from = mesh.triangles.size();
    mesh.AddBall(at, {0.48f, 0.48f, 0.14f}, Color::Hex(0xFFD45A), 16);
    Light(mesh, from, Color::Hex(0xFFD45A));
}

// Adds the garden, which comes along wherever they go.
void Conservatory(Mesh& mesh) {
    constexpr int Ribs = 10, Rows = 4;
    const Vector3 foot{0, Roof - 0.1f, -1};
    const auto point = [&](int i, int row) {
        const float around = 2 * Pi * static_cast<float>(i) / Ribs, up = Pi / 2 * static_cast<float>(row) / Rows;
        // A dome over the garden's bed, wider across than along the truck. In the last row the
        // cosine is 0, so the ribs meet at the top, 1.9 above the foot, where the lamp is.
        return foot + Vector3{Cos(up) * Cos(around) * 1.45f, 0.3f + Sin(up) * 1.6f, Cos(up) * Sin(around) * 1.1f};
    };
    for (int i = 0; i < Ribs; ++i) {
        for (int row = 0; row < Rows; ++row) {
            // Every second field has a pane and the others stay open, so one can see the plants.
            if (i % 2) {
                mesh.AddQuad(point(i, row), point(i + 1, row), point(i + 1, row + 1), point(i, row + 1),
                             Color::Hex(0x9FE0C8), Color::Hex(0x5A8A70));
            }
            mesh.AddBeam(point(i, row), point(i, row + 1), 0.08f, Gold);
        }
        mesh.AddBeam(point(i, 0), point(i + 1, 0), 0.14f, Gold);
    }
    AddLamp(mesh, foot + Vector3{0, 1.9f, 0}, 0.34f, Color::Hex(0xFFE9A8));
}

// Adds a light, so that those who come later find the way.
void Beacon(Mesh& mesh) {
    const Vector3 at{-0.1f, Alcove, 1.3f};
    for (int i = 0; i < 4; ++i) {
        // Each ring's upper radius, out - 0.05, is the lower radius of the next, so the tower
        // narrows without steps. Four rings of 0.45 reach 1.8, where the gallery begins.
        const float up = 0.45f * static_cast<float>(i), out = 0.42f - 0.05f * static_cast<float>(i);
        mesh.AddDrum(at + Vector3{0, up, 0}, out, 0.45f, i % 2 ? Ivory : Red, Ivory, out - 0.05f, 14);
    }
    mesh.AddDrum(at + Vector3{0, 1.8f, 0}, 0.42f, 0.1f, Dark, Dark, -1, 14);
    AddLamp(mesh, at + Vector3{0, 1.9f, 0}, 0.4f, Color::Hex(0xFFE9A8));
    mesh.AddDrum(at + Vector3{0, 2.3f, 0}, 0.4f, 0.4f, Red, Red, 0, 14);
}

void Rockets(Mesh& mesh) {
    static constexpr uint32_t colors[] = {0xC0392B, 0x3E86B8, 0xF2B632, 0x7A4A86, 0x5FA04B};
    mesh.AddBox({0, Roof + 0.6f, Back + 0.35f}, {2.5f, 0.12f, 0.2f}, Wood);
    for (int i = 0; i < 5; ++i) {
        const Vector3 at{-1 + 0.5f * static_cast<float>(i), Roof - 0.1f, Back + 0.35f};
        mesh.AddDrum(at, 0.16f, 1.3f, Color::Hex(colors[i]), Ivory, -1, 10);
        mesh.AddDrum(at + Vector3{0, 1.3f, 0}, 0.22f, 0.5f, Ivory, Ivory, 0, 10);
    }
}

// Adds a slide from the garden to the ground, for the small ones.
void Slide(Mesh& mesh) {
    const Vector3 top{1.75f, Roof, 0.6f}, foot{4.2f, 0.25f, 0.6f};
    constexpr Vector3 half{0, 0, 0.45f};
    mesh.AddQuad(top - half, top + half, foot + half, foot - half, Color::Hex(0xE0503A));
    for (const float side : {-1.0f, 1.0f}) {
        mesh.AddBeam(top + half * side + Vector3{0, 0.2f, 0}, foot + half * side + Vector3{0, 0.2f, 0}, 0.16f, Gold);
        // The middle of the slide is at x = 2.975, so a leg to 2.97 stands upright.
        mesh.AddBeam(Lerp(top, foot, 0.5f) + half * side, {2.97f, 0, 0.6f + 0.45f * side}, 0.1f, Dark);
    }
}

void Rainbow(Mesh& mesh) {
    static constexpr uint32_t colors[] = {0xE0503A, 0xF2953A, 0xF7D24A, 0x6FBF5A, 0x4A9AD8, 0x8A6AC0};
    constexpr int Parts = 16;
    for (int band = 0; band < 6; ++band) {
        // Each band is 0.17 wide and starts where the one outside it ends. The outermost radius of
        // 3.1 around the house's middle spans z from -5 to 1.2, about the house's length.
        const float out = 3.1f - 0.17f * static_cast<float>(band);
        const auto at = [&](int i, float radius) {
            const float angle = Pi * static_cast<float>(i) / Parts;
            return Vector3{0, Roof + 0.3f + Sin(angle) * radius * 0.95f, Middle + Cos(angle) * radius};
        };
        for (int i = 0; i < Parts; ++i) {
            const Color color = Color::Hex(colors[band]);
            mesh.AddQuad(at(i, out), at(i + 1, out), at(i + 1, out - 0.17f), at(i, out - 0.17f), color,
                         color.WithAlpha(0.4f));
        }
    }
}

// The order is the order of the levels: entry 0 comes at level 9, entry 31 at level 40. Moving an
// entry changes when players get it, can take away what a later part stands on, and for Bedroom
// also affects where the opossum sits. The place is what PlaceOfNews returns, so it should stay
// near the shape when that moves.
constexpr TruckPart Parts[] = {
    {{1.7f, 2.6f, -2}, Lifebelts},
    {{0, 4.8f, 0.6f}, Funnel},
    {{1.2f, 4, -6}, Crane},
    {{1.7f, 1.4f, -3}, Mudguards},
    {{0, 2.8f, 4}, Bell},
    {{1.7f, 0.9f, 0}, Hubs},
    {{0, 3.9f, 3.4f}, Floodlights},
    {{1.5f, 4, 1.4f}, Exhausts},
    {{0, 0.9f, 6}, Ram},
    {{0, 2.6f, -6}, Porch},
    {{1.7f, 4, -2}, Glowcaps},
    {{0, 4.6f, 2.3f}, Bedroom},
    {{2, 3.4f, -2}, Awning},
    {{0.7f, 1.9f, -6}, Kitchen},
    {{-1.2f, 5, -2}, Pennants},
    {{-0.7f, 5.9f, 1.8f}, RainBarrel},
    {{0.6f, 6, 2.6f}, Telescope},
    {{1.7f, 1.8f, -2}, SteelDoors},
    {{0, 6, -2}, Antenna},
    {{0, 5.6f, -4.8f}, Windmill},
    {{1.4f, 2, 3.4f}, Batteries},
    {{0, 5.9f, 3}, Loudspeakers},
    {{1.8f, 4.4f, -2}, Bulbs},
    {{-0.7f, 5.2f, -3.3f}, Dish},
    {{0.2f, 7.6f, -3.4f}, Balloon},
    {{1.7f, 1.2f, 4}, Underglow},
    {{0, 2, 5}, Figurehead},
    {{0, 4.8f, -1}, Conservatory},
    {{-0.1f, 6.8f, 1.3f}, Beacon},
    {{0, 4.7f, -4.8f}, Rockets},
    {{2.9f, 2.2f, 0.6f}, Slide},
    {{0, 6, -1.9f}, Rainbow},
};
// Stops the build if the table and the levels differ in number, since TruckModel.cpp computes
// indices from the levels and doesn't look at the table's size.
static_assert(std::size(Parts) == TruckModel::MaxLevel - TruckModel::OwnLevels);

}  // namespace

// The span refers to an array that exists as long as the program, so callers may keep it.
std::span<const TruckPart> TruckPartsOfCities() { return Parts; }

}  // namespace dawn

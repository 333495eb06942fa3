/*
 * Builds the forest props, from a bunker and a gate in a hill to glowing mushrooms and moss beds.
 * AddForestThing picks the function for the shape, which adds to a mesh that the caller owns.
 * Props stand on y = 0 about their own middle, with the front at negative z. The surface and the
 * place of the mesh are state that outlasts a call, so the functions that change them set them
 * back. Glowing parts are marked by remembering the triangle count before adding them and handing
 * it to Light.
 */
#include <algorithm>
#include <cmath>

#include "engine/models/Landmarks.h"
#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

namespace dawn {

using namespace paints;

namespace {

// Draws one branch and, while forks are left, calls itself for three thinner ones that start in
// its outer half. The count grows threefold: forks = 3 gives 1 + 3 + 9 + 27 = 40 beams, 4 would
// give 121.
void AddBranch(Mesh& mesh, Vector3 from, Vector3 way, float thickness, Color color, int forks, Random& random) {
    const Vector3 to = from + way;
    mesh.AddBeam(from, to, thickness, color);
    for (int i = 0; forks > 0 && i < 3; ++i) {
        const float part = random.Float(0.5f, 1), length = way.Length() * random.Float(0.5f, 0.72f),
                    around = random.Float(0, 2 * Pi);
        // The upward part is at least 0.3 before normalising, so twigs tend up; half of the
        // parent's direction is mixed in below so that they follow it.
        const Vector3 aside = Vector3{Cos(around), random.Float(0.3f, 1), Sin(around)}.Normalized();
        AddBranch(mesh, from + way * part, (way.Normalized() * 0.5f + aside).Normalized() * length, thickness * 0.55f,
                  Shade(color, 1.06f), forks - 1, random);
    }
}

// Concrete that is half in the ground, with a slit to look out and a heavy door.
void AddBunker(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    mesh.surface = Surface::Plaster;
    // Corners of both rings go round in the same order, so that low[i] lies under top[i] and % 4
    // closes the last wall. No quad closes the bottom.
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
    // At half height the sloping wall is 0.43 w from the middle. With w = 10 the slit reaches from
    // 4.25 to 4.75 and so shows through the wall at 4.3.
    mesh.AddBox({-w * 0.45f, h * 0.5f, 0}, {0.5f, h * 0.14f, d * 0.4f}, Dark);
    for (float side : {-0.2f, 0.22f}) mesh.AddDrum({side * w, h, 0.1f * d}, 0.35f, 0.9f, Steel, Dark, -1, 12);
}

void AddDeadTree(Mesh& mesh, const PropModel& model, Random& random) {
    const float h = model.size.y;
    AddBranch(mesh, {}, {random.Float(-0.1f, 0.1f) * h, h * 0.5f, random.Float(-0.1f, 0.1f) * h}, h * 0.07f,
              model.color, 3, random);
    for (int i = 0; i < 4; ++i) {  // roots
        // 1.6 is about a quarter turn, and the spread of 0.6 is too small for two roots to take
        // the same direction.
        const float around = 1.6f * static_cast<float>(i) + random.Float(0, 0.6f);
        mesh.AddBeam({0, 0.35f, 0}, {Cos(around) * h * 0.11f, 0, Sin(around) * h * 0.11f}, h * 0.035f,
                     Shade(model.color, 0.85f));
    }
}

// A way through a hill: two piers and a lintel with moss on them, and light from within.
void AddSteelGate(Mesh& mesh, const PropModel& model, Random& random) {
    // The opening and two piers share the width: w = 20 gives 8.4 and 5.8 each, with pier middles
    // at 7.1 to either side.
    const float w = model.size.x, h = model.size.y, d = model.size.z, open = w * 0.42f, pier = (w - open) / 2;
    const Color wall = model.color, yellow = Color::Hex(0xE0A62E);
    mesh.surface = Surface::Plaster;
    for (float side : {-1.0f, 1.0f}) {
        const float x = side * (open + pier) / 2;
        mesh.AddBox({x, 0, -d * 0.2f}, {pier, h * 0.86f, d * 0.6f}, wall, Shade(wall, 1.1f));
        mesh.AddBox({side * (open / 2 + 0.5f), 0, -d / 2 - 0.4f}, {1, h * 0.8f, 0.9f}, Shade(wall, 0.88f),
                    Shade(wall, 1.1f));
        mesh.AddBox({side * (w / 2 - 0.5f), 0, -d / 2 - 0.6f}, {1.3f, h * 0.62f, 1.3f}, Shade(wall, 0.92f),
                    Shade(wall, 1.1f));
    }
    mesh.AddBox({0, h * 0.66f, -d * 0.27f}, {w * 1.02f, h * 0.22f, d * 0.54f}, Shade(wall, 1.05f), Shade(wall, 1.12f));
    mesh.surface = Surface::Plain;
    // What warns of it.
    for (int i = 0; i < 12; ++i) {
        // Twelve leaning stripes, wider together than the opening. Their tops are shifted by 0.6
        // of a step, and z lies 0.03 before the lintel's front at -0.54 d.
        const float step = open * 1.3f / 12, x = -open * 0.65f + step * static_cast<float>(i), low = h * 0.68f,
                    high = h * 0.76f, z = -d * 0.54f - 0.03f;
        mesh.AddQuad({x, low, z}, {x + step, low, z}, {x + step * 1.6f, high, z}, {x + step * 0.6f, high, z},
                     i % 2 ? Dark : yellow);
    }
    // Inside it is never night.
    const size_t from = mesh.triangles.size();
    const float back = -d * 0.22f;
    mesh.AddQuad({-open / 2, 0.05f, back}, {open / 2, 0.05f, back}, {open / 2, h * 0.66f, back},
                 {-open / 2, h * 0.66f, back}, Color::Hex(0xD9A050));
    Light(mesh, from, Color::Hex(0xFFB45A, 0.8f));
    for (float side : {-1.0f, 1.0f}) {
        AddLamp(mesh, {side * (open / 2 + 0.5f), h * 0.8f, -d / 2 - 0.5f}, 0.55f, Color::Hex(0xFFC25C));
        AddLamp(mesh, {side * w * 0.42f, h * 0.62f, -d / 2 - 0.7f}, 0.4f, Color::Hex(0xFF5A3A));
    }
    // The hill that it leads through.
    const Color moss = Color::Hex(0x5A7036);
    // Moves what is added next behind the gate. Without the return to {} below, the rocks, trees
    // and hanging moss would move back as well.
    mesh.Place({0, 0, d * 1.1f});
    AddRings(mesh, {w * 2.1f, h * 1.1f, d * 2.5f},
             {{1, 0}, {0.96f, 0.22f}, {0.88f, 0.45f}, {0.76f, 0.68f}, {0.58f, 0.86f}, {0.36f, 0.97f}, {0.16f, 1}},
             Shade(moss, 0.78f), Shade(moss, 1.15f), 26, 0.14f, random);
    mesh.Place({});
    for (int i = 0; i < 12; ++i) {
        const float s = random.Float(0.04f, 0.09f) * w;
        mesh.AddRock({random.Float(-0.5f, 0.5f) * w, h * 0.86f, -d * random.Float(0.1f, 0.5f)},
                     {s * 1.8f, s * 0.8f, s * 1.2f}, i % 3 ? Shade(moss, random.Float(0.9f, 1.3f)) : Shade(wall, 0.9f),
                     static_cast<uint32_t>(i));
    }
    for (int i = 0; i < 4; ++i) {  // and the trees on it
        const float x = w * (-0.52f + 0.34f * static_cast<float>(i)), tall = h * random.Float(0.3f, 0.42f);
        // The foot sinks by 0.16 for each metre from the middle, to follow the round hill: w = 20
        // and h = 10 give 8.04 at x = -10.4 and 9.19 at 3.2.
        AddBranch(mesh, {x, h * 0.97f - std::abs(x) * 0.16f, d * 0.75f}, {random.Float(-0.1f, 0.1f) * tall, tall, 0},
                  h * 0.045f, Color::Hex(0x6E6152), 3, random);
    }
    for (int i = 0; i < 9; ++i) {  // it hangs down
        const float x = random.Float(-0.5f, 0.5f) * w, wide = random.Float(0.3f, 0.8f), hangs = random.Float(0.6f, 2);
        mesh.AddTriangle({x - wide, h * 0.87f, -d * 0.55f}, {x + wide, h * 0.87f, -d * 0.55f},
                         {x, h * 0.87f - hangs, -d * 0.56f}, Color::Hex(0x66803C));
    }
}

void AddSteelDoor(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    mesh.AddBox({}, {w, h, d}, Shade(model.color, 0.9f), model.color);
    for (float y : {0.1f, 0.5f, 0.88f})
        mesh.AddBox({0, h * y, -d / 2}, {w, 0.22f, 0.2f}, Shade(model.color, 0.75f), Shade(model.color, 1.15f));
    for (int i = 0; i < 6; ++i) {
        // A stripe is half a step wide and leans by the other half, so the last one ends exactly
        // at the edge of the door.
        const float step = w / 6, x = -w / 2 + step * static_cast<float>(i), z = -d / 2 - 0.04f;
        mesh.AddQuad({x, h * 0.2f, z}, {x + step * 0.5f, h * 0.2f, z}, {x + step, h * 0.36f, z},
                     {x + step * 0.5f, h * 0.36f, z}, Color::Hex(0xE0A62E));
    }
    for (int i = 0; i < 8; ++i) {  // its wheel
        const float a = Pi / 4 * static_cast<float>(i), b = a + Pi / 4;
        const Vector3 middle{0, h * 0.66f, -d / 2 - 0.25f};
        const Vector3 p = middle + Vector3{Cos(a), Sin(a), 0} * (h * 0.13f),
                      q = middle + Vector3{Cos(b), Sin(b), 0} * (h * 0.13f);
        mesh.AddBeam(p, q, 0.16f, Color::Hex(0xC2502F));
        if (i % 2 == 0) mesh.AddBeam(middle, p, 0.12f, Color::Hex(0xC2502F));
    }
}

// Mushrooms that shine in the dark.
void AddGlowcap(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y;
    for (int i = 0; i < 6; ++i) {
        const float s = i == 0 ? 1 : random.Float(0.35f, 0.75f), around = random.Float(0, 2 * Pi),
                    out = i == 0 ? 0 : w * random.Float(0.3f, 0.6f);
        const Vector3 at{Cos(around) * out, 0, Sin(around) * out};
        mesh.AddLimb(at, at + Vector3{0, h * 0.62f * s, 0}, 0.09f * h * s, 0.06f * h * s, Color::Hex(0xD8E4D0), 8);
        // The cap starts at 0.55 of the height and the stem ends at 0.62, so they overlap instead
        // of leaving a gap; the top comes to 0.97.
        const float r = h * 0.36f * s, y = h * 0.55f * s;
        const Vector2 cap[] = {{r * 0.2f, 0},
                               {r, 0.04f * h * s},
                               {r * 0.8f, 0.24f * h * s},
                               {r * 0.35f, 0.38f * h * s},
                               {0, 0.42f * h * s}};
        const size_t from = mesh.triangles.size();
        mesh.AddTurned(at + Vector3{0, y, 0}, cap, model.color, 12);
        Light(mesh, from, model.color.WithAlpha(0.3f));
    }
}

// Moss that is grown in boards, row by row.
void AddMossBed(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    mesh.AddBox({}, {w, h * 0.5f, d}, Shade(Wood, 0.85f), Color::Hex(0x4A3A28));
    // Rows about 0.8 wide, at least two: w = 4 gives 5, w = 1 still 2. The factor 1.15 below lets
    // neighbours overlap.
    const int count = std::max(2, RoundToInt(w / 0.8f));
    for (int i = 0; i < count; ++i) {
        const float x = -w / 2 + w * (static_cast<float>(i) + 0.5f) / static_cast<float>(count);
        mesh.AddRock({x, h * 0.4f, random.Float(-0.08f, 0.08f) * d},
                     {w / static_cast<float>(count) * 1.15f, h * random.Float(0.6f, 1), d * 0.86f},
                     Shade(model.color, random.Float(0.82f, 1.18f)), static_cast<uint32_t>(i + model.variant));
    }
}

}  // namespace

// Returns false for a shape that isn't built here, with mesh and random untouched, so the caller
// can try elsewhere.
bool AddForestThing(Mesh& mesh, const PropModel& model, Random& random) {
    switch (model.shape) {
        case PropShape::Bunker: AddBunker(mesh, model); break;
        case PropShape::DeadTree: AddDeadTree(mesh, model, random); break;
        case PropShape::SteelGate: AddSteelGate(mesh, model, random); break;
        case PropShape::SteelDoor: AddSteelDoor(mesh, model); break;
        case PropShape::Glowcap: AddGlowcap(mesh, model, random); break;
        case PropShape::MossBed: AddMossBed(mesh, model, random); break;
        default: return false;
    }
    return true;
}

}  // namespace dawn

/*
 * Builds foundry props: a chimney, a loaded wagon on rails, a channel of running iron and a slag
 * heap. AddFoundryThing picks the function by shape, and that adds to the caller's mesh, with
 * random numbers for uneven bricks, rocks and flows. For iron and fresh slag the triangle count is
 * taken first, so that Light reaches just what was added after it.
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

void AddChimney(Mesh& mesh, const PropModel& model) {
    const float r = model.size.x / 2, h = model.size.y;
    mesh.AddBox({}, {r * 2.2f, h * 0.08f, r * 2.2f}, Shade(model.color, 0.85f), model.color);
    mesh.surface = Surface::Bricks;
    mesh.AddDrum({0, h * 0.08f, 0}, r * 0.8f, h * 0.9f, model.color, Dark, r * 0.5f, 18);
    mesh.surface = Surface::Plain;
    // The hoops shrink with the shaft, which tapers from 0.8 to 0.5 r, and stay a little wider: at
    // 0.7 they have 0.62 r where the bricks have 0.59.
    for (float up : {0.45f, 0.7f, 0.94f})
        mesh.AddDrum({0, h * up, 0}, r * (0.83f - 0.3f * up), h * 0.018f, Steel, Steel, -1, 18);
}

void AddWagon(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    for (float side : {-0.36f, 0.36f})
        mesh.AddBox({0, 0, side * d}, {w * 1.25f, 0.14f, 0.14f}, Steel, Shade(Steel, 1.2f));
    // Nine sleepers, the last at 0.57; the limit lies well clear of it, so rounding can't change
    // the count.
    for (float x = -0.55f; x < 0.6f; x += 0.14f)
        mesh.AddBox({x * w, 0, 0}, {0.3f, 0.07f, d * 1.05f}, Shade(Wood, 0.7f));
    for (float x : {-0.32f, 0.32f}) {
        for (float side : {-0.36f, 0.36f})
            mesh.AddBeam({x * w, 0.5f, side * d - 0.08f}, {x * w, 0.5f, side * d + 0.08f}, 0.7f, Dark);
    }
    // The tub starts at 0.7 and widens toward h, so h must be greater than 0.7.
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

// Iron runs along x, between two rows of bricks.
void AddRunner(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    mesh.AddBox({}, {w, h * 0.3f, d}, Shade(model.color, 0.6f));
    for (float side : {-0.42f, 0.42f}) {
        for (float x = -w / 2; x < w / 2 - 0.2f; x += 0.9f) {
            mesh.AddBox({std::min(x + 0.43f, w / 2 - 0.1f), 0, side * d},
                        {0.82f, h * random.Float(0.85f, 1.1f), d * 0.2f},
                        Shade(model.color, random.Float(0.85f, 1.1f)));
        }
    }
    const size_t from = mesh.triangles.size();
    // The last piece is cut to end at w / 2. Stopping 0.1 early keeps rounding from adding one of
    // almost no length: w = 6 gives five whole pieces.
    for (float x = -w / 2; x < w / 2 - 0.1f; x += 1.2f) {
        const float length = std::min(1.2f, w / 2 - x);
        mesh.AddBox({x + length / 2, h * 0.3f, 0}, {length, h * 0.25f, d * 0.6f},
                    Lerp(Color::Hex(0xFF7A24), Color::Hex(0xFFC65A), random.Float()));
    }
    Light(mesh, from, Color::Hex(0xFF8A32));
}

// What the furnace leaves. From variant 10 on it was poured out lately, and glows where it runs down.
void AddSlag(Mesh& mesh, const PropModel& model, Random& random) {
    // Share of the radius and share of the height, from the foot up. The heap and the flows both
    // use it, so change it for both at once. Heights must rise strictly, as the lookup below
    // divides by their differences.
    static constexpr Vector2 steps[] = {{1, 0},         {0.94f, 0.1f},  {0.82f, 0.36f}, {0.69f, 0.64f},
                                        {0.58f, 0.88f}, {0.52f, 0.97f}, {0.4f, 1}};
    const Vector3 size = model.size;
    AddRings(mesh, size, {steps[0], steps[1], steps[2], steps[3], steps[4], steps[5], steps[6]},
             Shade(model.color, 0.82f), Shade(model.color, 1.2f), 23, 0.24f, random);
    for (int i = 0; i < 9; ++i) {
        const float around = random.Float(0, 2 * Pi), s = size.x * random.Float(0.05f, 0.1f);
        mesh.AddRock({Cos(around) * size.x * 0.47f, 0, Sin(around) * size.z * 0.47f}, {s, s * 0.7f, s},
                     Shade(model.color, random.Float(0.8f, 1.2f)), static_cast<uint32_t>(i));
    }
    if (model.variant < 10) return;
    const size_t from = mesh.triangles.size();
    for (int i = 0; i < 2; ++i) {
        float around = -2.3f + 1.1f * static_cast<float>(i) + random.Float(-0.25f, 0.25f);  // toward the viewer
        const float end = random.Float(0.05f, 0.5f);
        constexpr int Parts = 18;
        auto on = [&](float height) {  // its surface
            // Finds the step below the height; starting at 5 keeps k + 1 inside the seven. Height
            // 0.5 stops at k = 2, where t is 0.5 and out is 0.755 * 0.45 = 0.34.
            size_t k = 5;
            while (k > 0 && steps[k].y > height) --k;
            const float t = Clamp01((height - steps[k].y) / (steps[k + 1].y - steps[k].y)),
                        out = Lerp(steps[k].x, steps[k + 1].x, t) * 0.45f;
            return Vector3{Cos(around) * out * size.x, height * size.y + 0.05f, Sin(around) * out * size.z};
        };
        Vector3 last = on(0.99f);
        for (int part = 1; part <= Parts; ++part) {
            const float t = static_cast<float>(part) / Parts;
            // The lambda reads this angle by reference, so the flow bends from the next point on.
            around += 0.05f * Sin(static_cast<float>(part) * 0.9f + static_cast<float>(i));
            const Vector3 next = on(0.99f - t * (0.99f - end));
            // The thickness falls by 0.009 / 18 = 0.0005 a part, just the difference of 0.016 and
            // 0.0155, so a part ends as thick as the next begins. Another value of Parts needs
            // another 0.0155.
            mesh.AddLimb(last, next, size.x * (0.016f - 0.009f * t), size.x * (0.0155f - 0.009f * t),
                         Lerp(Color::Hex(0xFFB04A), Color::Hex(0xB8361A), t), 7);
            last = next;
        }
    }
    Light(mesh, from, Color::Hex(0xFF7A2C));
}

}  // namespace

// False means that the shape is not built here and nothing was added.
bool AddFoundryThing(Mesh& mesh, const PropModel& model, Random& random) {
    switch (model.shape) {
        case PropShape::Chimney: AddChimney(mesh, model); break;
        case PropShape::Wagon: AddWagon(mesh, model, random); break;
        case PropShape::Runner: AddRunner(mesh, model, random); break;
        case PropShape::Slag: AddSlag(mesh, model, random); break;
        default: return false;
    }
    return true;
}

}  // namespace dawn

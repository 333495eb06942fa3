/*
 * Builds fairground props and hay bales from a model's size and colour, appending them to a
 * caller's mesh. AddFairThing picks one function by shape and returns false, with nothing added,
 * for a shape it doesn't list. The functions share no state but the mesh and the colour table, and
 * they draw no random numbers, so equal models give equal parts. The big wheel is built around its
 * axle, while the others measure up from the ground.
 */
#include "engine/models/Landmarks.h"
#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

namespace dawn {

using namespace paints;

namespace {

constexpr uint32_t Sweets[] = {0xE8505B, 0xF9B13C, 0x4FB3BF, 0xF7EFD8, 0x9A6FC0, 0x7FBF5A};

// Around the middle of its axle, so that it can turn.
void AddBigWheel(Mesh& mesh, const PropModel& model) {
    constexpr int Cabins = 12;
    const float r = model.size.x / 2, d = model.size.z / 2;
    mesh.AddBeam({0, 0, -d * 1.6f}, {0, 0, d * 1.6f}, 0.9f, Dark);
    for (int i = 0; i < Cabins; ++i) {
        // Sine gives x and cosine gives y, so cabin 0 hangs at the top and the others follow in
        // steps of 30 degrees. b is the next cabin's angle, and the last rim piece ends where the
        // first began.
        const float a = 2 * Pi / Cabins * static_cast<float>(i), b = a + 2 * Pi / Cabins;
        const Vector3 here{Sin(a) * r, Cos(a) * r, 0}, next{Sin(b) * r, Cos(b) * r, 0};
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 aside{0, 0, side * d};
            mesh.AddBeam(aside, here + aside, 0.16f, White);
            mesh.AddBeam(here + aside, next + aside, 0.26f, model.color);
            AddLamp(mesh, here * 1.02f + aside, 0.45f, Color::Hex(Sweets[i % 6]));
            AddLamp(mesh, (here + next) * 0.5f + aside, 0.36f, Color::Hex(0xFFE6A8));
        }
        // Shifting the index by 2 gives a cabin another colour than the lamps at the end of its
        // own spokes. Its depth is kept below d so that it fits between the two rims.
        mesh.AddBall(here, {r * 0.13f, r * 0.13f, d * 0.9f}, Color::Hex(Sweets[(i + 2) % 6]), 10);
    }
}

// Its legs: the axle lies at their height.
void AddWheelStand(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x / 2, h = model.size.y, d = model.size.z / 2;
    for (const float side : {-1.0f, 1.0f}) {
        for (const float foot : {-1.0f, 1.0f})
            mesh.AddBeam({foot * w, 0, side * d * 1.2f}, {0, h, side * d}, 0.55f, model.color);
        // Halfway up, a leg is at 0.5 * w and 1.1 * d, the middle between its foot and the axle,
        // so the bar ends exactly on both legs.
        mesh.AddBeam({-w * 0.5f, h * 0.5f, side * d * 1.1f}, {w * 0.5f, h * 0.5f, side * d * 1.1f}, 0.3f, White);
    }
    mesh.AddBox({}, {w * 2.3f, 0.5f, d * 3.4f}, Shade(Concrete, 0.9f), Concrete);
}

// Under a striped roof, horses go round. Every sixth part looks like the next.
void AddCarousel(Mesh& mesh, const PropModel& model) {
    // Keep this even: the stripes and the horses alternate by i % 2, and an odd count would put
    // two alike side by side where the ring closes.
    constexpr int Parts = 12;
    const float r = model.size.x / 2, h = model.size.y;
    mesh.AddDrum({}, r, h * 0.08f, model.color, Color::Hex(0xF2E4C4), -1, 24);
    // The column starts on the platform at 0.08 * h and ends at 0.64 * h, level with the edge of
    // the roof.
    mesh.AddDrum({0, h * 0.08f, 0}, r * 0.24f, h * 0.56f, Color::Hex(0xF7EFD8), White, -1, 12);
    for (int i = 0; i < Parts; ++i) {
        const float a = 2 * Pi / Parts * static_cast<float>(i), b = a + 2 * Pi / Parts;
        const Vector3 p{Cos(a) * r, h * 0.64f, Sin(a) * r}, q{Cos(b) * r, h * 0.64f, Sin(b) * r}, top{0, h, 0};
        const Color color = i % 2 ? Color::Hex(0xF7EFD8) : model.color;
        mesh.AddTriangle(p, top, q, color);
        mesh.AddQuad(p, q, q - Vector3{0, h * 0.08f, 0}, p - Vector3{0, h * 0.08f, 0}, Shade(color, 0.92f));
        AddLamp(mesh, p * 1.01f - Vector3{0, h * 0.12f, 0}, 0.34f, Color::Hex(0xFFE09A));
        const float out = r * 0.72f, up = h * (i % 2 ? 0.2f : 0.27f);
        // ahead is the direction of travel along the circle, at right angles to the radius and of
        // length 1. At a = 0 the horse stands at +x and looks to +z. The body is thus 1.05 long
        // whatever the carousel's size.
        const Vector3 horse{Cos(a) * out, up, Sin(a) * out}, ahead{-Sin(a), 0, Cos(a)};
        mesh.AddBeam({horse.x, h * 0.08f, horse.z}, {horse.x, h * 0.6f, horse.z}, 0.12f, Color::Hex(0xE8BC58));
        const Color coat = Color::Hex(Sweets[i % 2 ? 3 : 2]);
        mesh.AddLimb(horse - ahead * 0.55f, horse + ahead * 0.5f, 0.34f, 0.3f, coat, 8);
        mesh.AddLimb(horse + ahead * 0.5f, horse + ahead * 0.95f + Vector3{0, 0.75f, 0}, 0.2f, 0.17f, coat, 8);
    }
    mesh.AddBeam({0, h, 0}, {0, h * 1.18f, 0}, 0.14f, Wood);
    mesh.AddTriangle({0, h * 1.18f, 0}, {0, h * 1.06f, 0}, {1.3f, h * 1.12f, 0}, Red);
}

// Straw, rolled up.
void AddHayBale(Mesh& mesh, const PropModel& model) {
    const float r = model.size.y / 2, half = model.size.x / 2;
    // The axis lies at height r, half of size.y, so the bale just touches the ground. size.z has
    // no effect.
    mesh.AddLimb({-half, r, 0}, {half, r, 0}, r, r, model.color, 14);
    // The bands sit at 2.02 * r, slightly above the top of the straw at 2 * r, so that they aren't
    // swallowed by it.
    for (const float x : {-0.5f, 0.5f})
        mesh.AddBeam({x * half, r * 2.02f, -0.1f}, {x * half, r * 2.02f, 0.1f}, 0.1f, Shade(model.color, 0.7f));
}

}  // namespace

bool AddFairThing(Mesh& mesh, const PropModel& model, Random&) {
    switch (model.shape) {
        case PropShape::BigWheel: AddBigWheel(mesh, model); break;
        case PropShape::WheelStand: AddWheelStand(mesh, model); break;
        case PropShape::Carousel: AddCarousel(mesh, model); break;
        case PropShape::HayBale: AddHayBale(mesh, model); break;
        default: return false;
    }
    return true;
}

}  // namespace dawn

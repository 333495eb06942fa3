#include <algorithm>
#include <cmath>

#include "engine/models/Landmarks.h"
#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

namespace dawn {

using namespace paints;

namespace {

void AddShip(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z, deck = h * 0.42f;
    if (model.variant % 3 == 1) {  // only its ribs are left
        const int ribs = RoundToInt(w / 1.4f);
        mesh.AddBeam({-w / 2, 0.2f, 0}, {w / 2, 0.2f, 0}, 0.5f, Dark);
        for (int i = 0; i < ribs; ++i) {
            const float t = (static_cast<float>(i) + 0.5f) / static_cast<float>(ribs), x = (t - 0.5f) * w;
            const float half = d / 2 * std::min(1.0f, 0.25f + 3 * t);
            for (float side : {-1.0f, 1.0f}) {
                const float high = h * 0.7f * random.Float(0.45f, 1);
                mesh.AddBeam({x, 0.2f, 0}, {x, high * 0.35f, side * half * 0.8f}, 0.3f, model.color);
                mesh.AddBeam({x, high * 0.35f, side * half * 0.8f}, {x, high, side * half}, 0.26f,
                             Shade(model.color, 0.9f));
            }
        }
        return;
    }
    AddHull(mesh, {w, deck, d}, model.color, model.variant % 3 == 2 ? 9 : 0);
    // What stands at the stern, in white that has seen better days.
    const Color white = Color::Hex(0xD9D2C2), glass = Color::Hex(0x31455A);
    const float x = w * 0.26f;
    for (int floor = 0; floor < (h > 7 ? 3 : 2); ++floor) {
        const float part = 1 - 0.16f * static_cast<float>(floor), low = deck + 2.1f * static_cast<float>(floor);
        const Vector3 size{w * 0.26f * part, 2, d * 0.7f * part};
        mesh.surface = Surface::Plaster;
        mesh.AddBox({x, low, 0}, size, Shade(white, 0.97f), Shade(white, 1.08f));
        mesh.surface = Surface::Plain;
        mesh.AddBox({x, low + 1.95f, 0}, {size.x + 0.5f, 0.14f, size.z + 0.5f}, Shade(white, 0.9f), white);
        for (float side : {-1.0f, 1.0f}) {
            for (int i = 0; i < 3; ++i) {
                const float along = (static_cast<float>(i) - 1) * size.x * 0.3f;
                mesh.AddQuad({x + along - 0.3f, low + 0.8f, side * (size.z / 2 + 0.03f)},
                             {x + along + 0.3f, low + 0.8f, side * (size.z / 2 + 0.03f)},
                             {x + along + 0.3f, low + 1.4f, side * (size.z / 2 + 0.03f)},
                             {x + along - 0.3f, low + 1.4f, side * (size.z / 2 + 0.03f)}, glass);
            }
        }
        mesh.AddQuad({x - size.x / 2 - 0.03f, low + 0.9f, -size.z * 0.4f},
                     {x - size.x / 2 - 0.03f, low + 0.9f, size.z * 0.4f},
                     {x - size.x / 2 - 0.03f, low + 1.5f, size.z * 0.4f},
                     {x - size.x / 2 - 0.03f, low + 1.5f, -size.z * 0.4f}, glass);
    }
    mesh.AddDrum({w * 0.36f, deck + 1.8f, 0}, d * 0.13f, h * 0.45f, Color::Hex(0xC9862E), Dark, d * 0.11f, 16);
    mesh.AddDrum({w * 0.36f, deck + 1.8f + h * 0.33f, 0}, d * 0.135f, h * 0.07f, Dark, Dark, -1, 16);
    mesh.AddBeam({-w * 0.12f, deck, 0}, {-w * 0.12f, h, 0}, 0.22f, Wood);
    mesh.AddBeam({-w * 0.12f, h * 0.6f, 0}, {-w * 0.33f, h * 0.9f, 0}, 0.14f, Wood);
    mesh.AddBox({-w * 0.2f, deck, 0}, {w * 0.14f, 0.4f, d * 0.4f}, Shade(Rust, 0.9f), Rust);
}

void AddCrane(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z, gate = h * 0.4f;
    const Color color = model.color;
    for (float x : {-0.4f, 0.4f}) {
        for (float z : {-0.4f, 0.4f}) {
            mesh.AddBeam({x * w, 0.3f, z * d}, {x * w * 0.7f, gate, z * d * 0.7f}, 0.5f, color);
            mesh.AddBox({x * w, 0, z * d}, {1.1f, 0.5f, 0.7f}, Dark, Steel);
        }
        mesh.AddBeam({x * w * 0.86f, gate * 0.5f, -0.34f * d}, {x * w * 0.86f, gate * 0.5f, 0.34f * d}, 0.3f,
                     Shade(color, 0.85f));
    }
    mesh.AddBox({0, gate, 0}, {w * 0.7f, 0.6f, d * 0.7f}, color, Shade(color, 1.1f));
    mesh.AddDrum({0, gate + 0.6f, 0}, w * 0.16f, 0.6f, Steel, Steel, -1, 16);
    const float cabin = gate + 1.2f;
    mesh.surface = Surface::Sheet;
    mesh.AddBox({w * 0.12f, cabin, 0}, {w * 0.55f, h * 0.16f, d * 0.42f}, Shade(color, 1.05f), Shade(color, 0.8f));
    mesh.surface = Surface::Plain;
    mesh.AddBox({-w * 0.2f, cabin, d * 0.1f}, {w * 0.2f, h * 0.12f, d * 0.25f}, Color::Hex(0x4A6478),
                Shade(color, 1.1f));
    // Its arm points out over what was water once.
    const Vector3 foot{-w * 0.1f, cabin + h * 0.1f, 0}, tip{-w * 1.05f, h, 0}, top{w * 0.1f, h * 0.92f, 0};
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBeam(foot + Vector3{0, 0, side * 0.6f}, tip, 0.26f, color);
        for (int i = 0; i < 6; ++i) {
            const float a = static_cast<float>(i) / 6, b = a + 1.0f / 6;
            const Vector3 p = foot + (tip - foot) * a + Vector3{0, 0, side * 0.6f * (1 - a)};
            const Vector3 q = foot + (tip - foot) * b - Vector3{0, 0, side * 0.6f * (1 - b)};
            mesh.AddBeam(p, q, 0.1f, Shade(color, 0.9f));
        }
    }
    mesh.AddBeam({w * 0.1f, cabin + h * 0.14f, 0}, top, 0.3f, Shade(color, 0.9f));
    mesh.AddBeam(top, tip, 0.08f, Dark);
    mesh.AddBeam(top, {w * 0.38f, cabin + h * 0.16f, 0}, 0.08f, Dark);
    mesh.AddBeam(tip, tip - Vector3{0, h * 0.5f, 0}, 0.07f, Dark);
    mesh.AddBox(tip - Vector3{0, h * 0.5f + 0.6f, 0}, {0.5f, 0.6f, 0.4f}, Color::Hex(0xE0B04A));
}

void AddBuoy(Mesh& mesh, const PropModel& model) {
    const float r = model.size.x / 2, h = model.size.y;
    mesh.AddDrum({}, r, h * 0.25f, model.color, Shade(model.color, 1.1f), r * 0.9f, 18);
    mesh.AddDrum({0, h * 0.25f, 0}, r * 0.6f, h * 0.5f, Color::Hex(0xE8DFCC), model.color, r * 0.2f, 4);
    AddLamp(mesh, {0, h * 0.75f, 0}, r * 0.3f, Color::Hex(0xFF6A4A));
}

void AddPier(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    const int boards = RoundToInt(w / 0.55f);
    for (int i = 0; i < boards; ++i) {
        if (random.Float() < 0.08f) continue;
        const float x = -w / 2 + w * (static_cast<float>(i) + 0.5f) / static_cast<float>(boards);
        mesh.AddBox({x, h - 0.15f, random.Float(-0.1f, 0.1f)}, {0.48f, 0.15f, d},
                    Shade(model.color, random.Float(0.85f, 1.1f)));
    }
    for (float x = -w / 2; x <= w / 2; x += 2.6f) {
        for (float side : {-0.42f, 0.42f})
            mesh.AddBeam({x, 0, side * d}, {x, h + 0.7f, side * d}, 0.3f, Shade(model.color, 0.7f));
    }
}

// Bollards, and the rope between them.
void AddRope(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y;
    const int parts = std::max(1, RoundToInt(w / 3.4f));
    for (int i = 0; i <= parts; ++i) {
        const float x = w * (static_cast<float>(i) / static_cast<float>(parts) - 0.5f);
        mesh.AddDrum({x, 0, 0}, h * 0.26f, h * 0.75f, model.color, model.color, h * 0.2f, 10);
        mesh.AddDrum({x, h * 0.75f, 0}, h * 0.34f, h * 0.25f, Shade(model.color, 1.2f), Shade(model.color, 1.35f), -1,
                     10);
        if (i == parts) break;
        const float step = w / static_cast<float>(parts) / 6;
        auto hang = [&](int k) {
            const float t = static_cast<float>(k) / 6 * 2 - 1;
            return Vector3{x + step * static_cast<float>(k), h * (0.22f + 0.48f * t * t), 0};
        };
        for (int k = 0; k < 6; ++k) mesh.AddBeam(hang(k), hang(k + 1), 0.13f, Color::Hex(0xD8BE8A));
    }
}

// Stairs from a quay down to the ground: they begin at the height of their object, and lead toward -z.
void AddStairs(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    constexpr int Steps = 9;
    for (int i = 0; i < Steps; ++i) {
        const float up = h * static_cast<float>(Steps - i) / Steps;
        mesh.AddBox({0, 0, d * (0.5f - (static_cast<float>(i) + 0.5f) / Steps)}, {w, up, d / Steps + 0.02f},
                    Shade(model.color, 0.86f), Shade(model.color, i % 2 ? 1 : 1.08f));
    }
}

void AddGull(Mesh& mesh, const PropModel& model) {
    const Vector3 size = model.size;
    const Color color = model.color;
    mesh.AddBeam({0, size.y / 2, -size.z / 2}, {0, size.y / 2, size.z / 2}, size.z * 0.2f, color);
    for (float side : {-1.0f, 1.0f}) {
        const Vector3 root{0, size.y / 2, 0}, joint{side * size.x * 0.25f, size.y, size.z * 0.1f},
            tip{side * size.x / 2, size.y * 0.6f, -size.z * 0.2f};
        mesh.AddQuad(root + Vector3{0, 0, size.z * 0.16f}, joint + Vector3{0, 0, size.z * 0.12f},
                     joint - Vector3{0, 0, size.z * 0.12f}, root - Vector3{0, 0, size.z * 0.16f}, color);
        mesh.AddTriangle(joint + Vector3{0, 0, size.z * 0.12f}, tip, joint - Vector3{0, 0, size.z * 0.12f},
                         Shade(color, 0.7f));
    }
}

}  // namespace

bool AddHarbourThing(Mesh& mesh, const PropModel& model, Random& random) {
    switch (model.shape) {
        case PropShape::Ship: AddShip(mesh, model, random); break;
        case PropShape::Crane: AddCrane(mesh, model); break;
        case PropShape::Buoy: AddBuoy(mesh, model); break;
        case PropShape::Pier: AddPier(mesh, model, random); break;
        case PropShape::Rope: AddRope(mesh, model); break;
        case PropShape::Stairs: AddStairs(mesh, model); break;
        case PropShape::Gull: AddGull(mesh, model); break;
        default: return false;
    }
    return true;
}

}  // namespace dawn

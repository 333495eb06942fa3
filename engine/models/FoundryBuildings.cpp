/*
 * Builds two foundry buildings: a round furnace with its ore ramp and stoves, and a brick hall
 * under a saw-tooth roof. BuildInFoundry makes a builder for one model; Build chooses by shape and
 * hands out the mesh that the base class has gathered. Sizes follow w, h and d, and the tier adds
 * stoves, chimneys or crates.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/models/BuildingParts.h"
#include "engine/models/Landmarks.h"

namespace dawn {

using namespace paints;

namespace {

class FoundryBuilder : BuildingParts {
public:
    explicit FoundryBuilder(const BuildingModel& model) : BuildingParts(model) {}

    Mesh Build() {
        switch (model.shape) {
            case BuildingShape::Furnace: Furnace(); break;
            case BuildingShape::Forge: Forge(); break;
            default: break;
        }
        // Moves the member out instead of copying it, so a builder is good for one Build.
        return std::move(mesh);
    }

private:
    void Furnace() {
        Pad(1.6f, Color::Hex(0x7A6E66));
        const float r = std::min(w, d) * 0.25f, body = h * 0.62f;
        const Vector3 at{w * 0.12f, 0.2f, d * 0.1f};
        mesh.surface = Surface::Bricks;
        // Three drums make the body, each starting where the last ends: at 0, 0.3 and 0.55 of it.
        // The upper two share the radius 1.08 r at their joint, so change both together.
        mesh.AddDrum(at, r * 1.25f, body * 0.3f, Shade(model.walls, 0.8f), model.walls, r * 1.1f, 16);
        mesh.AddDrum(at + Vector3{0, body * 0.3f, 0}, r * 0.95f, body * 0.25f, model.walls, model.walls, r * 1.08f, 16);
        mesh.AddDrum(at + Vector3{0, body * 0.55f, 0}, r * 1.08f, body * 0.45f, Shade(model.walls, 1.05f), model.walls,
                     r * 0.7f, 16);
        mesh.surface = Surface::Plain;
        for (float up : {0.3f, 0.55f, 0.8f})
            mesh.AddDrum(at + Vector3{0, body * up, 0}, r * (up < 0.6f ? 1.14f : 0.93f), 0.3f, Dark, Steel, -1, 16);
        Ring(at + Vector3{0, body * 0.36f, 0}, r * 1.4f, 0.55f, Rust);
        mesh.AddDrum(at + Vector3{0, body, 0}, r * 0.7f, h * 0.1f, Steel, Dark, r * 0.4f, 16);
        Shining(Fire, [&] {
            mesh.AddDrum(at + Vector3{0, body + h * 0.1f, 0}, r * 0.34f, 0.15f, Fire, Color::Hex(0xFFD08A), -1, 12);
        });
        // Iron runs out toward the viewer.
        Shining(Fire, [&] {
            const float z = at.z - r * 1.24f;
            mesh.AddQuad({at.x - 0.6f, 0.3f, z}, {at.x + 0.6f, 0.3f, z}, {at.x + 0.45f, 1.6f, z + 0.1f},
                         {at.x - 0.45f, 1.6f, z + 0.1f}, Color::Hex(0xFFC46A));
            // Runs from the furnace to the front edge: its middle is half way between z and -d /
            // 2, its length their distance. With z = -2.5 and d = 12 that is -4.25 and 3.5.
            mesh.AddBox({at.x, 0.22f, (z - d * 0.5f) / 2}, {0.7f, 0.12f, z + d * 0.5f}, Color::Hex(0xFF7A2A));
        });
        // The way up for ore.
        const Vector3 low{-w * 0.55f, 0.4f, -d * 0.25f}, top = at + Vector3{-r * 0.3f, body + h * 0.16f, 0};
        for (float side : {-0.7f, 0.7f}) {
            mesh.AddBeam(low + Vector3{0, 0, side}, top + Vector3{0, 0, side}, 0.3f, Steel);
            for (int i = 1; i < 5; ++i) {
                const Vector3 p = low + (top - low) * (static_cast<float>(i) / 5) + Vector3{0, 0, side};
                if (i < 4) mesh.AddBeam(p, {p.x, 0.2f, p.z}, 0.18f, Shade(Steel, 0.8f));
            }
        }
        const Vector3 skip = low + (top - low) * 0.55f;
        mesh.AddBox(skip, {1.4f, 1.1f, 1.2f}, Rust, Dark);
        // Hot stoves.
        for (int i = 0; i < std::min(1 + tier, 4); ++i) {
            const Vector3 stove{-w * 0.36f + w * 0.22f * static_cast<float>(i), 0.2f, d * 0.44f};
            mesh.AddDrum(stove, w * 0.09f, h * 0.46f, Shade(model.roof, 0.95f), model.roof, -1, 16);
            mesh.AddDome(stove + Vector3{0, h * 0.46f, 0}, w * 0.09f, w * 0.08f, Shade(model.roof, 1.1f));
        }
        Chimney({w * 0.48f, 0.2f, d * 0.3f}, h, 0.75f, Color::Hex(0x8A5342));
    }

    // Halls with a roof like a saw.
    void Forge() {
        Pad(1, Color::Hex(0x7A6E66));
        const float wall = h * 0.52f;
        Walls({0, 0.2f, 0}, {w, wall, d}, model.walls, Surface::Bricks);
        Windows({0, 0.2f, 0}, {w, wall, d}, 1, true, 0.6f);
        // Teeth about 3.4 wide, at least two: w = 12 gives 3.53, rounded to 4 teeth of 3 each.
        const int teeth = std::max(2, RoundToInt(w / 3.4f));
        for (int i = 0; i < teeth; ++i) {
            const float x0 = -w / 2 + w * static_cast<float>(i) / static_cast<float>(teeth),
                        x1 = x0 + w / static_cast<float>(teeth);
            // The walls stand on 0.2, which low must include to meet their top. The extra 0.2 in z
            // makes eaves.
            const float low = wall + 0.2f, high = h * 0.82f, z = d / 2 + 0.2f;
            mesh.surface = Surface::Sheet;
            // A tooth falls from high at x0 to low at x1; the upright glass at x0 and a brick
            // triangle at both ends close it.
            mesh.AddQuad({x0, high, -z}, {x0, high, z}, {x1, low, z}, {x1, low, -z}, model.roof);
            mesh.surface = Surface::Glass;
            mesh.AddQuad({x0, low, -z}, {x0, low, z}, {x0, high, z}, {x0, high, -z}, Color::Hex(0xE0A860), Fire);
            mesh.surface = Surface::Bricks;
            for (float side : {-z, z})
                mesh.AddTriangle({x0, low, side}, {x0, high, side}, {x1, low, side}, Shade(model.walls, 1.04f));
            mesh.surface = Surface::Plain;
        }
        Chimney({w * 0.38f, 0.2f, d * 0.36f}, h * 1.25f, 0.6f, Color::Hex(0x8A5342));
        if (tier >= 3) Chimney({w * 0.16f, 0.2f, d * 0.38f}, h * 1.1f, 0.5f, Color::Hex(0x8A5342));
        if (tier >= 2) CrateStack({-w * 0.3f, 0.25f, -d * 0.5f - 0.5f});
    }
};

}  // namespace

Mesh BuildInFoundry(const BuildingModel& model) { return FoundryBuilder(model).Build(); }

}  // namespace dawn

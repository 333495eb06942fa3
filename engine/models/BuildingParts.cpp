/*
 * Appends the parts that many buildings share to one mesh: walls, roofs, rows of windows and small
 * fittings. Two pieces of state run through the calls: the surface set on the mesh, which faces
 * added later take on, and the random source, which Windows advances with each window it draws.
 * Parts that set a surface put it back to Plain when done, while Pane restores the one it found.
 * Walls and Windows know nothing of each other, so a caller passes the same box to both to make
 * the panes lie on the wall.
 */
#include "engine/models/BuildingParts.h"

#include <algorithm>
#include <utility>

namespace dawn {

using namespace paints;

// The seed depends on the shape alone, so buildings of equal shape and size get the same lit
// windows each time they are built. The model is kept by reference and must outlive this object.
BuildingParts::BuildingParts(const BuildingModel& model)
    : model(model),
      w(model.size.x),
      h(model.size.y),
      d(model.size.z),
      tier(std::min(model.tier, 5)),
      random(static_cast<uint64_t>(model.shape) * 31 + 5) {}

void BuildingParts::Walls(Vector3 at, Vector3 size, Color color, Surface surface) {
    mesh.surface = surface;
    mesh.AddBox(at, size, color, Shade(color, 1.1f));
    mesh.surface = Surface::Plain;
}
void BuildingParts::Gable(Vector3 at, Vector3 size, Color roof, Surface surface) {
    mesh.surface = surface;
    mesh.AddGable(at, size, roof, model.walls);
    mesh.surface = Surface::Plain;
}

void BuildingParts::Pad(float wider, Color color) {
    mesh.AddBox({}, {w + wider, 0.25f, d + wider}, Shade(color, 0.85f), color);
}

// Glass in a frame that stands out a little, with a sill below.
template <class Point>
void BuildingParts::Pane(Point point, float middle, float half, float low, float high, Color color, Color light) {
    constexpr float Edge = 0.11f;
    // A pane that starts at 0 and has no light is a door, and its frame is darker.
    const Color frame = Shade(Lerp(model.walls, Color::Hex(0xF3EAD8), 0.55f), light.a > 0 || low > 0 ? 1 : 0.7f);
    auto quad = [&](float wide, float from, float to, float out, Color own, Color shine) {
        mesh.AddQuad(point(middle - wide, from, out), point(middle + wide, from, out), point(middle + wide, to, out),
                     point(middle - wide, to, out), own, shine);
    };
    // Each layer needs its own surface, so the caller's is set aside here and put back at the end.
    const Surface wall = std::exchange(mesh.surface, Surface::Plain);
    // The frame stands out 0.04 and the pane 0.06, so the pane is not hidden in the frame's plane.
    // A door's frame has no lower edge, which would reach below the floor.
    quad(half + Edge, low - (low > 0 ? Edge : 0), high + Edge, 0.04f, frame, {});
    mesh.surface = low > 0 ? Surface::Glass : Surface::Planks;
    quad(half, low, high, 0.06f, color, light);
    mesh.surface = Surface::Plain;
    if (low > 0) {
        const Vector3 a = point(middle - half - Edge, low - Edge, 0),
                      b = point(middle + half + Edge, low - Edge, 0.22f);
        // The two points are opposite corners of the sill. Their order differs from side to side,
        // hence the absolute sizes.
        mesh.AddBox({(a.x + b.x) / 2, a.y - 0.08f, (a.z + b.z) / 2}, {std::abs(a.x - b.x), 0.1f, std::abs(a.z - b.z)},
                    frame);
    }
    mesh.surface = wall;
}

// Rows of windows on all four sides of a box, and a door on its front.
void BuildingParts::Windows(Vector3 at, Vector3 size, int floors, bool hasDoor, float share) {
    const float floor = size.y / static_cast<float>(floors);
    // Sides 0 to 3 face -z, -x, +z and +x, so the front with the door is the -x side.
    for (int side = 0; side < 4; ++side) {
        const bool alongX = side % 2 == 0;
        const float length = alongX ? size.x : size.z, wall = (alongX ? size.z : size.x) / 2;
        const float sign = side < 2 ? -1.0f : 1.0f;
        auto point = [&](float along, float up, float out) {
            out = sign * (wall + out);
            return at + (alongX ? Vector3{along, up, out} : Vector3{out, up, along});
        };
        // A length of 8 gives 4 windows with a step of 2. The door then takes index 2, whose
        // middle is at 1. A short wall still gets one window.
        const int count = std::max(1, FloorToInt(length / 1.7f));
        const float step = length / static_cast<float>(count);
        const int doorAt = hasDoor && side == 1 ? count / 2 : -1;
        for (int row = 0; row < floors; ++row) {
            const float low = floor * (static_cast<float>(row) + 0.28f), high = low + floor * 0.46f;
            for (int i = 0; i < count; ++i) {
                const float middle = -length / 2 + step * (static_cast<float>(i) + 0.5f);
                if (row == 0 && i == doorAt) {
                    Pane(point, middle, step * 0.4f, 0, floor * 0.78f, Color::Hex(0x5A3A22), {});
                    continue;
                }
                // The draw comes before the test for darkness, so a dark building uses up as many
                // random numbers as a bright one and its later windows stay the same.
                const bool lit = random.Float() < share && !model.isDark;
                Pane(point, middle, step * 0.27f, low, high, lit ? Color::Hex(0xF2C26B) : Glass,
                     random.Float() < 0.8f ? Lamp : Color::Clear());
            }
        }
    }
}
// A flat roof with a rim and what stands on roofs.
void BuildingParts::FlatRoof(Vector3 at, float width, float depth, Color rim, bool equipped) {
    constexpr float Thick = 0.35f, High = 0.65f;
    mesh.AddBox(at, {width, 0.12f, depth}, rim, Shade(Concrete, 0.94f));
    for (float side : {-1.0f, 1.0f}) {
        // The rims along x reach over the corners, and those along z are shorter by one thickness,
        // so they meet without overlapping.
        mesh.AddBox(at + Vector3{0, 0, side * depth / 2}, {width + Thick, High, Thick}, rim, Shade(rim, 1.14f));
        mesh.AddBox(at + Vector3{side * width / 2, 0, 0}, {Thick, High, depth - Thick}, rim, Shade(rim, 1.14f));
    }
    if (!equipped) return;
    const Vector3 top = at + Vector3{0, 0.12f, 0};
    const Vector3 fan = top + Vector3{width * 0.28f, 0, depth * 0.25f};
    mesh.AddBox(fan, {1.5f, 0.9f, 1.3f}, Steel, Shade(Steel, 1.2f));
    mesh.AddDrum(fan + Vector3{0, 0.9f, 0}, 0.5f, 0.08f, Dark, Shade(Dark, 1.3f), -1, 14);
    mesh.AddBox(top + Vector3{-width * 0.3f, 0, depth * 0.3f}, {0.9f, 0.6f, 0.9f}, Steel, Shade(Steel, 1.15f));
    mesh.AddBeam(top + Vector3{-width * 0.3f, 0.5f, depth * 0.3f}, top + Vector3{width * 0.2f, 0.5f, depth * 0.27f},
                 0.22f, Shade(Steel, 1.05f));
    if (tier >= 2) {  // an antenna
        const Vector3 foot = top + Vector3{width * 0.38f, 0, -depth * 0.3f};
        mesh.AddBeam(foot, foot + Vector3{0, 2.4f, 0}, 0.09f, Dark);
        for (float up : {1.5f, 1.9f, 2.3f})
            mesh.AddBeam(foot + Vector3{-0.5f, up, 0}, foot + Vector3{0.5f, up, 0}, 0.07f, Dark);
    }
    if (tier >= 3) {  // panels that catch the sun
        // Tier 3 gets two panels and tier 5 four. Their spacing of 1.5 is fixed and does not
        // shrink with the roof.
        for (int i = 0; i < tier - 1; ++i) {
            const Vector3 p = top + Vector3{-width * 0.32f + static_cast<float>(i) * 1.5f, 0.1f, -depth * 0.28f};
            mesh.AddQuad(p, p + Vector3{1.2f, 0, 0}, p + Vector3{1.2f, 0.7f, 1.3f}, p + Vector3{0, 0.7f, 1.3f},
                         Color::Hex(0x2E5A8C));
        }
    }
}

void BuildingParts::Chimney(Vector3 at, float height, float radius, Color color) {
    mesh.surface = Surface::Bricks;
    mesh.AddDrum(at, radius, height, color, Dark, radius * 0.8f, 16);
    mesh.surface = Surface::Plain;
    // At 0.8 of the height the tapering shaft is down to 0.84 of its radius, so a band of 0.92
    // stands out from it.
    mesh.AddDrum(at + Vector3{0, height * 0.8f, 0}, radius * 0.92f, height * 0.08f, Red, Red, -1, 16);
}

void BuildingParts::Flag(Vector3 at, float height, Color color) {
    mesh.AddBeam(at, at + Vector3{0, height, 0}, 0.12f, Steel);
    const Vector3 top = at + Vector3{0, height - 0.1f, 0};
    mesh.AddTriangle(top, top + Vector3{1.5f, -0.5f, -0.5f}, top + Vector3{0, -1, 0}, color);
}

void BuildingParts::CrateStack(Vector3 at) {
    mesh.AddBox(at, {0.9f, 0.9f, 0.9f}, Wood, Shade(Wood, 1.15f));
    mesh.AddBox(at + Vector3{1, 0, 0.2f}, {0.8f, 0.7f, 0.8f}, Shade(Wood, 0.9f), Wood);
    // It rests on the first crate, which is 0.9 high.
    mesh.AddBox(at + Vector3{0.2f, 0.9f, 0}, {0.7f, 0.7f, 0.7f}, Wood, Shade(Wood, 1.2f));
}

void BuildingParts::Bulb(Vector3 at, float size, Color color) {
    Shining(color, [&] { mesh.AddBox(at, {size, size, size}, color); });
}

void BuildingParts::Ring(Vector3 at, float radius, float thickness, Color color, int sides) {
    auto point = [&](int i) {
        const float around = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
        return at + Vector3{Cos(around) * radius, 0, Sin(around) * radius};
    };
    // The last beam ends at point(sides), a full turn from point 0, which closes the ring.
    for (int i = 0; i < sides; ++i) mesh.AddBeam(point(i), point(i + 1), thickness, color);
}

void BuildingParts::Barrel(Vector3 at, Vector3 size, Color color, Color ends, Surface surface) {
    constexpr int Sides = 14;
    // Runs from the -z edge over the ridge at i = 7 to the +z edge. The rise is size.y whatever
    // the depth, so the arch may be flatter or steeper than a half circle.
    auto point = [&](int i, float end) {
        const float up = Pi * static_cast<float>(i) / Sides;
        return at + Vector3{end * size.x / 2, Sin(up) * size.y, -Cos(up) * size.z / 2};
    };
    for (int i = 0; i < Sides; ++i) {
        mesh.surface = surface;
        mesh.AddQuad(point(i, -1), point(i, 1), point(i + 1, 1), point(i + 1, -1), color);
        mesh.surface = Surface::Plaster;
        // Each end wall is a fan of triangles around the middle of its foot.
        for (float end : {-1.0f, 1.0f})
            mesh.AddTriangle(at + Vector3{end * size.x / 2, 0, 0}, point(i, end), point(i + 1, end), ends);
    }
    mesh.surface = Surface::Plain;
}

}  // namespace dawn

/*
 * Adds the things of a town to a mesh that the caller owns: stalls, lights, washing, signs, a fuel
 * station, chests and ponds. AddTownThing picks the function by shape and returns false for a
 * shape that isn't among them. Parts are placed around the origin in shares of model.size, with
 * fixed sizes for small details. Stall, washing, both kinds of sign and pond draw from the
 * caller's Random, so the order of their draws is part of how they look. A function that changes
 * the mesh's surface or placement sets it back, since both hold for all that is added later.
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

// A counter with a striped roof of canvas.
void AddStall(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    for (float x : {-0.46f, 0.46f}) {
        // The posts on the -z side reach 0.72 h and those behind them h, which gives the canvas
        // its slope.
        mesh.AddBeam({x * w, 0, -d * 0.42f}, {x * w, h * 0.72f, -d * 0.42f}, 0.14f, Wood);
        mesh.AddBeam({x * w, 0, d * 0.42f}, {x * w, h, d * 0.42f}, 0.14f, Wood);
    }
    mesh.surface = Surface::Planks;
    mesh.AddBox({0, 0, -d * 0.2f}, {w * 0.84f, h * 0.3f, d * 0.3f}, Wood, Shade(Wood, 1.2f));
    // Without this the goods, the canvas and the lamp would be planks too.
    mesh.surface = Surface::Plain;
    for (int i = 0; i < 7; ++i) {
        static constexpr uint32_t goods[] = {0xC9452F, 0xE0B04A, 0x5E9A4E, 0xD8D0BE, 0x3F7F95};
        // The size is drawn first and the colour second, for each of the seven goods. The 5 below
        // is the length of goods, so the two change together.
        const float s = random.Float(0.3f, 0.5f);
        mesh.AddBox({(static_cast<float>(i) / 6 - 0.5f) * w * 0.72f, h * 0.3f, -d * 0.2f}, {s, s, s},
                    Color::Hex(goods[random.Int(0, 5)]));
    }
    constexpr int Stripes = 6;
    for (int i = 0; i < Stripes; ++i) {
        // The canvas is 1.1 w wide, a little more than the stall, and is cut into equal stripes
        // from the left edge. Stripes is an int, but the cast before it keeps the division from
        // rounding down to 0.
        const float x0 = (static_cast<float>(i) / Stripes - 0.5f) * w * 1.1f, x1 = x0 + w * 1.1f / Stripes;
        const Color color = i % 2 ? Color::Hex(0xF2E8D2) : model.color;
        mesh.AddQuad({x0, h * 0.72f, -d * 0.62f}, {x1, h * 0.72f, -d * 0.62f}, {x1, h, d * 0.5f}, {x0, h, d * 0.5f},
                     color);
        // The edge that hangs down in front starts at the same line where the roof ends, so no gap
        // shows. It is darker, to set it off from the roof.
        mesh.AddQuad({x0, h * 0.6f, -d * 0.63f}, {x1, h * 0.6f, -d * 0.63f}, {x1, h * 0.72f, -d * 0.62f},
                     {x0, h * 0.72f, -d * 0.62f}, Shade(color, 0.9f));
    }
    AddLamp(mesh, {0, h * 0.62f, 0}, 0.26f, Lamp);
}

// A string of bulbs between two masts.
void AddBulbs(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y;
    for (float side : {-0.5f, 0.5f}) mesh.AddBeam({side * w, 0, 0}, {side * w, h, 0}, 0.2f, model.color);
    // About one bulb for each 1.1 of width: w = 11 gives ten parts. A short string still gets
    // four, or its curve would look broken.
    const int parts = std::max(4, RoundToInt(w / 1.1f));
    // t runs from -1 to 1, and its square lifts both ends. With h = 5 the string is at 4.9 on the
    // masts and at 3.9 in the middle.
    auto hang = [&](int i) {
        const float t = static_cast<float>(i) / static_cast<float>(parts) * 2 - 1;
        return Vector3{t * w / 2, h * (0.78f + 0.2f * t * t), 0};
    };
    for (int i = 0; i < parts; ++i) {
        mesh.AddBeam(hang(i), hang(i + 1), 0.07f, Dark);
        static constexpr uint32_t lamps[] = {0xFFD27A, 0xFFB45A, 0xFFE6A8, 0xFF8E62};
        // The points on the masts stay without a bulb: the first by this test, the last because i
        // never gets to parts.
        if (i > 0) AddLamp(mesh, hang(i) - Vector3{0, 0.42f, 0}, 0.36f, Color::Hex(lamps[i % 4]));
    }
}

// Cloth that dries. It hangs from two poles, in as many colours as there are.
void AddWashing(Mesh& mesh, const PropModel& model, Random& random) {
    static constexpr uint32_t colors[] = {0xC2452F, 0xE0A83A, 0x3F8A8C, 0xE8DFC8, 0x8A5A9A, 0x5F8A4A};
    const float w = model.size.x, h = model.size.y;
    for (float side : {-0.5f, 0.5f}) mesh.AddBeam({side * w, 0, 0}, {side * w, h, 0}, 0.18f, Wood);
    mesh.AddBeam({-w / 2, h * 0.96f, 0}, {w / 2, h * 0.96f, 0}, 0.05f, Dark);
    // The step is at the end of the loop, since each cloth has its own width. The start is kept
    // below 0.4 w and edge may go to 0.47 w, so the last cloth has some width left and x always
    // grows.
    for (float x = -w * 0.46f; x < w * 0.4f;) {
        const float wide = random.Float(0.9f, 1.5f), low = h * random.Float(0.2f, 0.45f);
        // Two draws from the same list, so a cloth may get a band of its own colour. The 6 is the
        // length of colors.
        const Color color = Color::Hex(colors[random.Int(0, 6)]), band = Color::Hex(colors[random.Int(0, 6)]);
        // Cuts off the last cloth before the pole. With w = 8 no cloth goes beyond 3.76, and the
        // pole is at 4.
        const float edge = std::min(x + wide, w * 0.47f);
        mesh.AddQuad({x, low, -0.12f}, {edge, low, 0.08f}, {edge, h * 0.95f, 0}, {x, h * 0.95f, 0}, color);
        // The band lies between 0.16 and 0.32 of the cloth's own height, so it fits long and short
        // ones. Its corners are a few hundredths nearer to -z than the cloth, which keeps it
        // visible on that side.
        const float a = low + (h * 0.95f - low) * 0.16f, b = low + (h * 0.95f - low) * 0.32f;
        mesh.AddQuad({x, a, -0.14f}, {edge, a, 0.04f}, {edge, b, 0.02f}, {x, b, -0.12f}, band);
        x = edge + 0.12f;
    }
}

// Nobody has filled up here for long. One end of its roof has come down.
void AddFuelStation(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z;
    const Color cream = Color::Hex(0xF0E4CC), trim = model.color;
    // The slab is 0.2 high, and shop, pumps and posts start on top of it.
    mesh.AddBox({0, 0, 0}, {w * 1.16f, 0.2f, d * 1.2f}, Concrete, Shade(Concrete, 1.14f));
    // the shop, and one window that somebody has lit again
    const float shop = h * 0.66f, from = -0.56f * w, to = -0.1f * w, front = -d * 0.14f;
    mesh.surface = Surface::Plaster;
    // Its middle at 0.18 d less half of its depth, 0.32 d, gives -0.14 d, the value of front. Move
    // the shop and front has to move too, or the panes no longer lie on the wall.
    mesh.AddBox({(from + to) / 2, 0.2f, d * 0.18f}, {to - from, shop, d * 0.64f}, cream, Shade(Concrete, 1.05f));
    mesh.surface = Surface::Plain;
    mesh.AddBox({(from + to) / 2, 0.2f + shop, d * 0.18f}, {to - from + 0.4f, h * 0.1f, d * 0.68f}, trim,
                Shade(cream, 0.9f));
    // x0 and x1 are shares of the shop's width and y0 and y1 of its height, so the windows keep
    // their places at any size. The pane lies 0.04 before the wall, so that the two don't flicker.
    const auto pane = [&](float x0, float x1, float y0, float y1, Color color, Color light) {
        const float a = Lerp(from, to, x0), b = Lerp(from, to, x1), z = front - 0.04f;
        mesh.AddQuad({a, y0 * shop, z}, {b, y0 * shop, z}, {b, y1 * shop, z}, {a, y1 * shop, z}, color, light);
    };
    pane(0.08f, 0.46f, 0.3f, 0.8f, Lamp, Lamp);
    pane(0.53f, 0.68f, 0.06f, 0.8f, Shade(Wood, 0.7f), {});
    pane(0.74f, 0.94f, 0.3f, 0.8f, Glass, {});
    // Two slanting boards over the dark window. They reach from 0.72 to 0.96, a little past the
    // pane on both sides.
    for (float y : {0.4f, 0.62f})
        mesh.AddBeam({Lerp(from, to, 0.72f), y * shop, front - 0.1f},
                     {Lerp(from, to, 0.96f), (y + 0.1f) * shop, front - 0.1f}, 0.24f, Wood);
    // the roof over the pumps, in three parts
    const float z0 = -d * 0.5f, z1 = d * 0.3f, thick = h * 0.2f, top = h * 0.84f;
    // One slab of roof whose ends may be at different heights, y0 at x0 and y1 at x1. The corners
    // go round in order, and the % 4 joins the last to the first. Each side has a cream stripe
    // over the lowest 0.36 of its thickness and the trim colour above.
    const auto part = [&](float x0, float x1, float y0, float y1, Color color) {
        const Vector3 low[] = {{x0 * w, y0, z0}, {x1 * w, y1, z0}, {x1 * w, y1, z1}, {x0 * w, y0, z1}};
        const Vector3 up{0, thick, 0}, stripe{0, thick * 0.36f, 0};
        for (int i = 0; i < 4; ++i) {
            const Vector3 a = low[i], b = low[(i + 1) % 4];
            mesh.AddQuad(a, b, b + stripe, a + stripe, cream);
            mesh.AddQuad(a + stripe, b + stripe, b + up, a + up, trim);
        }
        mesh.AddQuad(low[0] + up, low[1] + up, low[2] + up, low[3] + up, color);
        mesh.AddQuad(low[0], low[1], low[2], low[3], Shade(cream, 0.6f));
    };
    part(-0.06f, 0.17f, top, top, Shade(trim, 1.1f));
    part(0.17f, 0.38f, top, top, Shade(cream, 0.98f));
    // The fallen part starts 0.015 w after the second, as a crack, and slopes from just under the
    // roof down to 0.3 h.
    part(0.395f, 0.6f, top - 0.2f, h * 0.3f, Shade(trim, 1.05f));
    // The posts stand under the two level parts only; the third has none.
    for (float x : {-0.01f, 0.33f}) {
        for (float z : {z0 * 0.8f, z1 * 0.7f}) mesh.AddBeam({x * w, 0.2f, z}, {x * w, top, z}, 0.4f, Steel);
    }
    for (float x : {0.08f, 0.25f}) {
        const Vector3 at{x * w, 0.2f, -d * 0.3f};
        mesh.AddBox(at, {w * 0.12f, 0.25f, d * 0.2f}, Concrete, Shade(Concrete, 1.2f));
        mesh.AddBox(at + Vector3{0, 0.25f, 0}, {1, 1.4f, 0.8f}, trim, cream);
        mesh.AddBox(at + Vector3{0, 1.65f, 0}, {1, 0.8f, 0.8f}, cream, trim);
        // Taken before the box is added, so that it marks the first of its triangles. Light runs
        // before the hose is added, which keeps the hose out of the glow.
        const size_t lit = mesh.triangles.size();
        mesh.AddBox(at + Vector3{0, 1.8f, -0.42f}, {0.64f, 0.45f, 0.06f}, Lamp);
        Light(mesh, lit, Lamp);
        mesh.AddBeam(at + Vector3{0.5f, 1.5f, 0}, at + Vector3{0.8f, 0.5f, -0.2f}, 0.12f, Dark);
    }
    // Its sign still calls them.
    const Vector3 sign{-w * 0.72f, 0, -d * 0.4f};
    // The sign stands at -0.72 w, beyond the slab, which ends at -0.58 w.
    mesh.AddBeam(sign, sign + Vector3{0, h * 1.7f, 0}, 0.4f, Steel);
    mesh.AddBox(sign + Vector3{0, h * 1.2f, 0}, {w * 0.24f, h * 0.62f, 0.5f}, trim, Shade(trim, 1.2f));
    // One mark for the sun and the line under it: both are added before the call to Light and
    // shine in the same colour.
    const size_t shines = mesh.triangles.size();
    for (int i = 0; i < 5; ++i) {  // a sun, half over the edge of the world
        // Each strip is as wide as a circle is at that height: 0.04 * i * i is the square of i /
        // 5. Half the width goes from 0.09 w at the bottom to 0.6 of that at the top. More than
        // six strips would take the root of a negative number. They are 0.055 h apart and 0.056 h
        // tall, so no gaps show.
        const float up = h * (1.4f + 0.055f * static_cast<float>(i)),
                    out = w * 0.09f * std::sqrt(1 - 0.04f * static_cast<float>(i * i));
        mesh.AddBox(sign + Vector3{0, up, -0.27f}, {out * 2, h * 0.056f, 0.08f}, Color::Hex(0xFFDC8A));
    }
    mesh.AddBox(sign + Vector3{0, h * 1.3f, -0.27f}, {w * 0.2f, h * 0.045f, 0.08f}, cream);
    Light(mesh, shines, Color::Hex(0xFFC86A));
}

// Over the road: where it led.
void AddRoadSign(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y;
    const Color white = Color::Hex(0xF4EEDC);
    for (float side : {-0.5f, 0.5f}) {
        mesh.AddBeam({side * w, 0, 0}, {side * w, h, 0}, 0.34f, Steel);
        // A brace behind each post, from the ground up to 0.6 h.
        mesh.AddBeam({side * w, 0, 0.9f}, {side * w, h * 0.6f, 0}, 0.2f, Steel);
    }
    for (float up : {0.7f, 0.98f}) mesh.AddBeam({-w / 2, h * up, 0}, {w / 2, h * up, 0}, 0.24f, Steel);
    for (float x : {-0.22f, 0.22f}) {
        const float low = h * 0.6f, high = h * 1.06f;
        mesh.AddBox({x * w, low, -0.25f}, {w * 0.4f, high - low, 0.16f}, model.color, Shade(model.color, 1.2f));
        // x0 and x1 are shares of w, counted from the middle of the board, and y is a share of the
        // board's height.
        const auto line = [&](float x0, float x1, float y) {
            mesh.AddBox({(x + (x0 + x1) / 2) * w, low + (high - low) * y, -0.36f}, {(x1 - x0) * w, 0.24f, 0.05f},
                        white);
        };
        // Only the right end is drawn, so the lines begin under each other like writing. The first
        // is 0.17 to 0.25 of w long, the second 0.09 to 0.19.
        line(-0.15f, random.Float(0.02f, 0.1f), 0.66f);
        line(-0.15f, random.Float(-0.06f, 0.04f), 0.42f);
        // Lines, shaft and head of the arrow each lie a little further out from the board, so none
        // of them is hidden by the one below.
        const float ax = x * w + w * 0.1f, ay = low + (high - low) * 0.2f;
        mesh.AddBeam({ax, ay, -0.38f}, {ax, ay + 0.9f, -0.38f}, 0.16f, white);
        mesh.AddTriangle({ax - 0.35f, ay + 0.8f, -0.4f}, {ax + 0.35f, ay + 0.8f, -0.4f}, {ax, ay + 1.3f, -0.4f}, white);
    }
}

// A post with boards that somebody has painted.
void AddSignpost(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y;
    static constexpr uint32_t colors[] = {0xD9503A, 0x3F8F8A, 0xE8B04A, 0xF0E4CC};
    mesh.AddBeam({}, {0, h, 0}, 0.26f, Wood);
    // One board for each entry in colors; a fifth needs a fifth colour.
    for (int i = 0; i < 4; ++i) {
        // Place sets the spot and the turn for all that follows, so the board can be built around
        // its own origin. Each call takes the place of the last one. The boards are a quarter turn
        // apart, give or take 14 degrees, at 0.9, 0.73, 0.56 and 0.39 of h.
        mesh.Place({0, h * (0.9f - 0.17f * static_cast<float>(i)), 0},
                   90 * static_cast<float>(i) + random.Float(-14, 14) + 20);
        const Color color = Color::Hex(colors[i]);
        mesh.AddBox({w * 0.22f, -0.3f, 0}, {w * 0.52f, 0.6f, 0.14f}, color, Shade(color, 1.2f));
        // The tip is flat and not a box, so it is added once for each face of the board.
        for (float z : {-0.07f, 0.07f})
            mesh.AddTriangle({w * 0.48f, -0.3f, z}, {w * 0.62f, 0, z}, {w * 0.48f, 0.3f, z}, color);
    }
    // Back to the origin, or whatever is added to this mesh next would sit on the last board.
    mesh.Place({});
}

// Wood, with two arms and what is left of its wires' glass.
void AddPowerPole(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y;
    mesh.AddLimb({}, {0, h, 0}, 0.24f, 0.17f, model.color, 8);
    for (float up : {0.96f, 0.86f}) {
        // The upper arm is the longer one. The glass below is placed in shares of half, so it fits
        // both.
        const float half = w * (up > 0.9f ? 0.5f : 0.36f);
        mesh.AddBeam({-half, h * up, 0}, {half, h * up, 0}, 0.22f, Shade(model.color, 0.9f));
        for (float x : {-0.92f, -0.4f, 0.4f, 0.92f})
            mesh.AddDrum({x * half, h * up + 0.1f, 0}, 0.13f, 0.34f, Color::Hex(0x7FC0B8), Color::Hex(0xB8E4DC), 0.09f,
                         8);
    }
    // Odd variants carry a steel drum on the -z side.
    if (model.variant % 2) mesh.AddDrum({0, h * 0.66f, -0.5f}, 0.42f, 1.2f, Steel, Shade(Steel, 1.2f), -1, 14);
}

// Odd variants have golden metal, and each 2 more open the lid by a tenth: what is in there shines.
void AddChest(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y, d = model.size.z, box = h * 0.56f, edge = w * 0.055f;
    // The division by 2 is between ints and drops the rest, so variants 0 and 1 are closed.
    // Variant 7 gives 3 and so 0.3, with golden metal since it is odd.
    const float opening = static_cast<float>(model.variant / 2) / 10;
    const bool isOpen = opening > 0;
    const Color metal = model.variant % 2 ? Color::Hex(0xE8BC58) : Color::Hex(0xB9BFC8), wood = model.color;
    mesh.surface = Surface::Planks;
    mesh.AddBox({}, {w, box, d}, wood, wood);
    mesh.surface = Surface::Plain;
    for (float x : {-0.4f, -0.14f, 0.14f, 0.4f})
        mesh.AddBox({x * (w - edge), 0, 0}, {edge * 1.5f, box, d + edge}, Shade(metal, 0.95f), metal);
    for (float y : {0.0f, box - edge * 0.8f})
        mesh.AddBox({0, y, 0}, {w + edge * 0.8f, edge, d + edge * 0.8f}, metal, Shade(metal, 1.1f));
    // A dark sheet over the box, so that one looks into shadow and not onto a wooden top. Closed,
    // the lid hides this and it is left out.
    if (isOpen) mesh.AddBox({0, box, 0}, {w - edge, edge * 0.4f, d - edge}, Color::Hex(0x4A3420), Color::Hex(0x4A3420));
    // The lid is half a barrel. Open, it leans back.
    constexpr int Sides = 10;
    // Fully open is 105 degrees, a little past upright. Variant 7, at 0.3, has its lid at 31.5.
    const float tilt = opening * 105 * DegreesToRadians, tall = h - box;
    // A point on the lid: i goes from the front edge at 0 over the top to the hinge at Sides, and
    // out lifts it off the wood. y and z are counted from the hinge, turned there by tilt and only
    // then moved to the back of the box. Closed, i = 0 has z = -d and lands at -d / 2, right on
    // the front edge.
    auto point = [&](int i, float x, float out) {
        const float up = Pi * static_cast<float>(i) / Sides;
        const float y = Sin(up) * (tall + out),
                    z = -Cos(up) * (d / 2 + out) - d / 2;  // from the hinge, which is behind
        return Vector3{x, box + y * Cos(tilt) - z * Sin(tilt), d / 2 + z * Cos(tilt) + y * Sin(tilt)};
    };
    for (int i = 0; i < Sides; ++i) {
        mesh.surface = Surface::Planks;
        // An open lid shows its inner side, so its wood is darker.
        mesh.AddQuad(point(i, -w / 2, 0), point(i, w / 2, 0), point(i + 1, w / 2, 0), point(i + 1, -w / 2, 0),
                     Shade(wood, isOpen ? 0.7f : 1.06f));
        mesh.surface = Surface::Plain;
        // Closes both ends of the barrel with a fan of triangles around the middle of the lid's
        // lower edge.
        for (float side : {-1.0f, 1.0f})
            mesh.AddTriangle(point(0, side * w / 2, 0) * 0.5f + point(Sides, side * w / 2, 0) * 0.5f,
                             point(i, side * w / 2, 0), point(i + 1, side * w / 2, 0), Shade(wood, 0.85f));
        // The same four places and the same width as the metal on the box, so the bands run on
        // over the lid. Change both lists together.
        for (float x : {-0.4f, -0.14f, 0.14f, 0.4f}) {
            const float a = x * (w - edge) - edge * 0.75f, b = a + edge * 1.5f;
            mesh.AddQuad(point(i, a, edge * 0.5f), point(i, b, edge * 0.5f), point(i + 1, b, edge * 0.5f),
                         point(i + 1, a, edge * 0.5f), metal);
        }
    }
    // The lock belongs to a closed chest. The return skips the treasure, which nobody could see.
    if (!isOpen) {
        mesh.AddBox({0, box - h * 0.13f, -d / 2 - edge}, {w * 0.16f, h * 0.22f, edge * 1.5f}, Color::Hex(0xF2CE72),
                    Color::Hex(0xFFE7A4));
        mesh.AddBox({0, box - h * 0.07f, -d / 2 - edge * 1.8f}, {w * 0.04f, h * 0.09f, edge * 0.3f}, Dark);
        return;
    }
    const size_t from = mesh.triangles.size();
    // A Random of its own with a fixed seed, so the heap has the same pattern in each chest and
    // doesn't use up the caller's numbers.
    Random random(7);
    for (int i = 0; i < 14; ++i) {
        const float s = random.Float(0.14f, 0.24f) * w;
        // Values in braces are worked out from left to right, so x is drawn before z with any
        // compiler. Each piece sinks by 0.4 of its size, and each fourth one, from the first on,
        // is blue.
        mesh.AddRock({random.Float(-0.36f, 0.36f) * w, box - s * 0.4f, random.Float(-0.3f, 0.3f) * d}, {s, s, s},
                     i % 4 ? Color::Hex(0xFFD768) : Color::Hex(0x7FD8F0), static_cast<uint32_t>(i));
    }
    Light(mesh, from, Color::Hex(0xFFCE6A, 0.7f));
}

// Still water, deep in its middle, with a few lights on it. It takes the colour of its material.
void AddPond(Mesh& mesh, const PropModel& model, Random& random) {
    constexpr int Sides = 26;
    // share is 0 in the middle and 1 at the shore. The two axes have their own sizes, so the pond
    // can be an oval.
    const auto point = [&](int i, float share) {
        const float around = 2 * Pi * static_cast<float>(i) / Sides;
        return Vector3{Cos(around) * model.size.x / 2 * share, 0.03f, Sin(around) * model.size.z / 2 * share};
    };
    // Five borders make four rings, and lights has one entry for each ring. A new border needs a
    // new light and a higher count in the loop below.
    static constexpr float rings[] = {0, 0.45f, 0.75f, 0.93f, 1};
    static constexpr float lights[] = {0.72f, 0.84f, 0.95f, 1.2f};
    for (int i = 0; i < Sides; ++i) {
        for (int ring = 0; ring < 4; ++ring) {
            // In the first ring two corners fall together in the middle, so its quads are really
            // triangles. The colour goes from 0.72 in the middle to 1.2 at the shore, which makes
            // the water look deep.
            mesh.AddQuad(point(i, rings[ring]), point(i + 1, rings[ring]), point(i + 1, rings[ring + 1]),
                         point(i, rings[ring + 1]), Shade(model.color, lights[ring]));
        }
    }
    for (int i = 0; i < 7; ++i) {
        // The lights lie at 0.05 over the water's 0.03, so they don't flicker with it. At worst
        // one reaches 0.4 of the width and 0.28 of the depth from the middle, about 0.98 of the
        // way to the shore.
        const Vector3 at{random.Float(-0.28f, 0.28f) * model.size.x, 0.05f, random.Float(-0.28f, 0.28f) * model.size.z},
            half{random.Float(0.05f, 0.12f) * model.size.x, 0, 0}, up{0, 0, 0.09f};
        mesh.AddQuad(at - half - up, at + half - up, at + half + up, at - half + up, Shade(model.color, 1.35f));
    }
}

}  // namespace

bool AddTownThing(Mesh& mesh, const PropModel& model, Random& random) {
    switch (model.shape) {
        case PropShape::Stall: AddStall(mesh, model, random); break;
        case PropShape::Bulbs: AddBulbs(mesh, model); break;
        case PropShape::Washing: AddWashing(mesh, model, random); break;
        case PropShape::FuelStation: AddFuelStation(mesh, model); break;
        case PropShape::RoadSign: AddRoadSign(mesh, model, random); break;
        case PropShape::Signpost: AddSignpost(mesh, model, random); break;
        case PropShape::PowerPole: AddPowerPole(mesh, model); break;
        case PropShape::Chest: AddChest(mesh, model); break;
        case PropShape::Pond: AddPond(mesh, model, random); break;
        // Nothing has been added or drawn at this point, so mesh and Random can go on to another
        // family.
        default: return false;
    }
    return true;
}

}  // namespace dawn

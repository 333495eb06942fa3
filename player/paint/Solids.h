#pragma once

#include <algorithm>

#include "engine/models/Mesh.h"
#include "player/paint/Bitmap.h"
#include "player/paint/Pixels.h"

namespace dawn {

// From where the world is seen, without the place: all that a picture of a solid thing depends on.
struct View {
    Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
    float scale = 20;  // pixels a metre

    // In pixels, +y down, from where the origin of the world is.
    Vector2 Project(Vector3 p) const { return {Dot(p, right) * scale, -Dot(p, up) * scale}; }
};

// What a mesh looks like in one view.
struct SolidPicture {
    Bitmap body, shadow;
    // What its lamps and windows add in the dark: to itself, and to the ground around it.
    Bitmap light, pool;
    // Where their upper left corners lie, in pixels from where the mesh's own origin is. Its light lies on its body.
    int bodyX = 0, bodyY = 0, shadowX = 0, shadowY = 0, poolX = 0, poolY = 0;
    float scale = 0;  // that of its view
    int64_t lastUse = 0;
};

struct Finish {
    float reach = 1.1f;                                 // how far things darken what is near them, in metres
    bool hasShadow = true;                              // on the ground
    bool isAlone = false;                               // all processors draw it together
    Area window{-1 << 20, -1 << 20, 1 << 20, 1 << 20};  // what is needed of it, in pixels from its own origin
};

// Where one looks for what hides the sky from a place and makes a corner dark, in parts of `Finish::reach`.
inline constexpr Vector2 HidesSky[] = {{0.2f, 0.06f}, {-0.1f, 0.28f},  {-0.36f, -0.1f}, {0.12f, -0.45f},
                                       {0.5f, 0.25f}, {-0.3f, 0.6f},   {-0.72f, -0.3f}, {0.4f, -0.75f},
                                       {0.9f, 0.2f},  {-0.05f, 0.97f}, {-0.95f, 0.2f},  {-0.35f, -0.9f}};

// Where the sun stands, and what its picture has to the right and above.
inline const Vector3 ToSun = Vector3{-0.8f, 1.25f, 0.35f}.Normalized();
inline const Vector3 SunRight = Cross({0, 1, 0}, ToSun).Normalized(), SunUp = Cross(ToSun, SunRight);
// How a colour looks on a surface that faces the sun and the sky so much, so high above the ground: as far as the sun
// reaches it, and as other things hide the sky. One place, or several at once.
template <class Number>
INLINED void PutInLight(Number& red, Number& green, Number& blue, const Number& towardsSun, const Number& up,
                        const Number& height, const Number& sun, const Number& hidden) {
    const Number none{}, all = none + 1.0f;
    const Number direct = __builtin_elementwise_max(towardsSun, none) * sun;
    // Near the ground less of the sky reaches a wall, and some light comes up from the sand.
    const Number high = __builtin_elementwise_min(__builtin_elementwise_max(height / 2.5f, none), all);
    const Number low = up > 0.9f ? all : 0.82f + 0.18f * high;
    const Number sky = (0.66f + 0.34f * up) * low * (1 - 0.75f * hidden);
    const Number sand = __builtin_elementwise_max(none, 0.5f - 0.5f * up) * 0.16f;
    red *= 0.58f * sky + 0.7f * direct + 1.1f * sand;
    green *= 0.6f * sky + 0.64f * direct + 0.9f * sand;
    blue *= 0.68f * sky + 0.52f * direct + 0.65f * sand;
}
inline Color InLight(Color color, Vector3 normal, float height, float sun, float hidden) {
    PutInLight(color.r, color.g, color.b, Dot(normal, ToSun), normal.y, height, sun, hidden);
    return color;
}

// Draws a mesh with lights and shadows. `turn` is around the upright axis, in degrees.
SolidPicture DrawSolid(const Mesh& mesh, float turn, const View& view, const Finish& finish = {});
// Draws a thing from above at a corner, as the city is seen, filling that size; on all processors for those who wait.
Bitmap DrawThing(const Mesh& mesh, int width, int height, bool isAwaited);

}  // namespace dawn

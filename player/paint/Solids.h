#pragma once

#include <algorithm>

#include "engine/models/Mesh.h"
#include "player/paint/Bitmap.h"

namespace dawn {

// From where the world is seen, without the place: all that a picture of a solid thing depends on.
struct View {
    Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
    float scale = 20;  // pixels a metre

    // In pixels, +y down, from where the origin of the world is.
    Vector2 Project(Vector3 p) const { return {Dot(p, right) * scale, -Dot(p, up) * scale}; }
};

// A mesh as it looks from there.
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

// Where the sun stands, and what its picture has to the right and above.
inline const Vector3 ToSun = Vector3{-0.8f, 1.25f, 0.35f}.Normalized();
inline const Vector3 SunRight = Cross({0, 1, 0}, ToSun).Normalized(), SunUp = Cross(ToSun, SunRight);
// How a colour looks on a surface that faces there, so high above the ground: as far as the sun reaches it, and as
// other things hide the sky.
inline Color InLight(Color color, Vector3 normal, float height, float sun, float hidden) {
    const float direct = std::max(Dot(normal, ToSun), 0.0f) * sun;
    // Near the ground less of the sky reaches a wall, and some light comes up from the sand.
    const float low = normal.y > 0.9f ? 1 : Lerp(0.82f, 1, height / 2.5f);
    const float sky = (0.66f + 0.34f * normal.y) * low * (1 - 0.75f * hidden);
    const float sand = std::max(0.0f, 0.5f - 0.5f * normal.y) * 0.16f;
    return {color.r * (0.58f * sky + 0.7f * direct + 1.1f * sand),
            color.g * (0.6f * sky + 0.64f * direct + 0.9f * sand),
            color.b * (0.68f * sky + 0.52f * direct + 0.65f * sand), color.a};
}

// With lights and shadows. `turn` is around the upright axis, in degrees.
SolidPicture DrawSolid(const Mesh& mesh, float turn, const View& view, const Finish& finish = {});
// From above at a corner, as the city is seen, filling a picture of that size. On all processors, for those who wait.
Bitmap DrawThing(const Mesh& mesh, int width, int height, bool isAwaited);

}  // namespace dawn

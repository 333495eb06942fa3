#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

#include "engine/base/Math.h"

namespace dawn {

class Sprite;
class Look;
class TextLayout;

// Where something stands on a canvas: its own rectangle's corners in canvas units, after all scaling and turning above it.
struct Placed {
    Rect rect;                                // before turning and scaling, around its pivot point
    Vector2 pivot;                            // where that point lies on the canvas
    Vector2 right{1, 0}, up{0, 1};            // what one unit of the rectangle becomes there
    Vector2 At(Vector2 local) const { return pivot + right * local.x + up * local.y; }
};

struct PaintVertex {
    Vector2 position;  // like the rectangle's points
    Color color;
    Vector2 texture;
};

// How a picture fills up: a part of it, from one side or around its middle.
enum class FillWay { None, Right, Left, Up, Down, Around };

// Whoever draws canvases. The player program does; without it nothing is drawn, and the game doesn't notice.
class Painter {
public:
    virtual ~Painter() = default;

    virtual void DrawLook(const Placed& place, const Look& look, Color color) = 0;
    virtual void DrawSprite(const Placed& place, const Sprite& sprite, Color color, FillWay way, float fill) = 0;
    virtual void DrawText(const Placed& place, const TextLayout& text, Color color) = 0;
    // Triangles; `sprite` may be none.
    virtual void DrawMesh(const Placed& place, std::span<const PaintVertex> vertices, std::span<const uint16_t> indices,
                          const Sprite* sprite) = 0;
    // What a camera sees, by the name of its target.
    virtual void DrawTarget(const Placed& place, const std::string& target, Color color) = 0;

    // Nothing is drawn outside, until the matching PopClip. Clips add up.
    virtual void PushClip(const Placed& place) = 0;
    virtual void PopClip() = 0;
};

}  // namespace dawn

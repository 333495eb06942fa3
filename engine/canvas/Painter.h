#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

#include "engine/base/Enums.h"
#include "engine/base/Math.h"

namespace dawn {

class Sprite;
class Look;
class ParticleSystem;
class TextLayout;
struct Moment;

// Where something stands on the screen, in canvas units from the middle of the screen; +y is up. Screen::ToPixel has
// pixels.
struct Placed {
    Rect rect;                      // before turning and scaling, around its pivot point
    Vector2 pivot;                  // where that point lies on the canvas
    Vector2 right{1, 0}, up{0, 1};  // what one unit of the rectangle becomes there
    float sunk = 0;                 // how far a finger has pressed it into its lip
    Vector2 At(Vector2 local) const { return pivot + right * local.x + up * local.y; }
};

struct PaintVertex {
    Vector2 position;  // in the rectangle's own units, as it is before it is turned and scaled
    Color color;
    Vector2 texture;
};

// How a picture fills up: a part of it, from one side or around its middle.
#define FILL_WAYS(X) X(None, 0) X(Right, 1) X(Left, 2) X(Up, 3) X(Down, 4) X(Around, 5)
NAMED_ENUM(FillWay, int32_t, FILL_WAYS)

// Whoever draws canvases. The player program does; without it nothing is drawn, and the game doesn't notice.
class Painter {
public:
    virtual ~Painter() = default;

    virtual void DrawLook(const Placed& place, const Look& look, Color color) = 0;
    virtual void DrawSprite(const Placed& place, const Sprite& sprite, Color color, FillWay way, float fill) = 0;
    // Draws a sprite that a SkeletalAnimation moves: a figure limb by limb, any other picture as a whole.
    virtual void DrawMoving(const Placed& place, const Sprite& sprite, Color color, const Moment& moment) {
        DrawSprite(place, sprite, color, FillWay::None, 1);
    }
    // The text's pieces lie in the rectangle: see engine/graphics/TextLayout.h.
    virtual void DrawText(const Placed& place, const TextLayout& text, Color color) = 0;
    // Draws triangles; `sprite` may be none.
    virtual void DrawMesh(const Placed& place, std::span<const PaintVertex> vertices, std::span<const uint16_t> indices,
                          const Sprite* sprite) = 0;
    // The places of particles are points of the screen, like Placed::pivot.
    virtual void DrawParticles(const ParticleSystem& system, Color color) {}
    // Draws what a camera sees, by the name of its target.
    virtual void DrawTarget(const Placed& place, const std::string& target, Color color) = 0;

    // Nothing is drawn outside, until the matching PopClip. Clips add up.
    virtual void PushClip(const Placed& place) = 0;
    virtual void PopClip() = 0;
};

}  // namespace dawn

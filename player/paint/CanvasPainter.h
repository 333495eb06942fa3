#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/GradientTint.h"
#include "engine/canvas/ImageEffect.h"
#include "player/paint/Pictures.h"
#include "player/paint/Strokes.h"

namespace dawn {

// Draws the interface: see Screen::Draw.
class CanvasPainter : public Painter, public GradientPainter, public ImageEffectPainter {
public:
    // The picture that a camera fills, or none.
    using FindTarget = std::function<const Bitmap*(const std::string& name, int width, int height)>;
    CanvasPainter(Pictures& pictures, Strokes& brush, float pixelsPerUnit, FindTarget findTarget);

    void DrawLook(const Placed& place, const Look& look, Color color) override;
    void DrawSprite(const Placed& place, const Sprite& sprite, Color color, FillWay way, float fill) override;
    void DrawGrey(const Placed& place, const Sprite& sprite, Color color) override;
    void DrawOutlined(const Placed& place, const Sprite& sprite, Color color) override;
    void DrawMoving(const Placed& place, const Sprite& sprite, Color color, const Moment& moment) override;
    void DrawText(const Placed& place, const TextLayout& text, Color color) override;
    void DrawMesh(const Placed& place, std::span<const PaintVertex> vertices, std::span<const uint16_t> indices,
                  const Sprite* sprite) override;
    void DrawParticles(const ParticleSystem& system, Color color) override;
    void DrawTarget(const Placed& place, const std::string& target, Color color) override;
    void PushColors(const Placed& place, const GradientColors& colors) override { tints.push_back({place, &colors}); }
    void PopColors() override { tints.pop_back(); }
    void PushClip(const Placed& place) override;
    void PopClip() override;

private:
    Vector2 ToPixel(Vector2 canvasPoint) const;
    // Neither turned nor stretched: then pictures can be copied as they are.
    static bool IsPlain(const Placed& place) { return place.right == Vector2{1, 0} && place.up == Vector2{0, 1}; }
    Area PixelsOf(const Placed& place) const;
    // The size that a rectangle has on the screen before it is turned or stretched.
    Vector2 PixelSize(const Placed& place) const { return place.rect.Size() * scale; }
    // Draws a picture that begins at a point of the rectangle, in canvas units from its upper left corner. It may have
    // a margin, so many more pixels on each side. The column in its middle is there `more` times more, and all of it is
    // drawn `grows` times as large.
    void Put(const Placed& place, const Bitmap& picture, Color color, Vector2 from = {}, int margin = 0, int more = 0,
             int grows = 1);
    // Gives false when no camera fills such a target.
    bool PutTarget(const Placed& place, const std::string& target, Color color);
    void DrawLetters(const Placed& place, const TextLayout& text, Color color, bool isOutline);

    // Draws something that lies in that area, piece by piece where colours run over it.
    template <class Draw>
    void InColors(const Area& area, Color color, Draw draw);
    Color ColorAt(Vector2 pixel) const;

    Pictures& pictures;
    Strokes& brush;
    Vector2 middle;
    const float scale;  // pixels per unit
    FindTarget findTarget;
    std::vector<Area> clips;
    struct Tint {
        Placed place;
        const GradientColors* colors;
    };
    std::vector<Tint> tints;
};

}  // namespace dawn

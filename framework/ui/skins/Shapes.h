#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/motion/Curve.h"

// Graphics that make their own surface.
namespace dawn {

struct FlatMesh {
    std::vector<PaintVertex> vertices;
    std::vector<uint16_t> indices;
};

#define CIRCLE_MODES(X)                                  \
    X(FillInside, 0)                                     \
    X(FillOutside, 1) /* all of the rectangle but it */  \
    X(Edge, 2)
NAMED_ENUM(CircleMode, int32_t, CIRCLE_MODES)

// A circle, or an ellipse, that fills its rectangle.
class CircleGraphic : public Graphic {
public:
    int detail = 64;  // corners
    CircleMode mode = CircleMode::FillInside;
    float edgeThickness = 1;

    FlatMesh BuildMesh(const Rect& rect, Color tint) const;
    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    void Describe(Fields& fields) override;
};

// Colours that run over its rectangle: from the bottom to the top, or turned clockwise by the angle.
class GradientGraphic : public Graphic {
public:
    Gradient gradient;
    float angle = 0;          // in degrees
    bool ignoreRatio = true;  // 45 degrees is then the diagonal, also where the rectangle is no square

    // From 0 to 1 on the way, for a point inside the rectangle.
    float ShareAt(const Rect& rect, Vector2 point) const;
    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn

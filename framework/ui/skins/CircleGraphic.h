#pragma once

#include "engine/canvas/Graphic.h"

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

// A circle, or an ellipse, that fills its rectangle. It is drawn corner by corner each time: for one of many that are
// always there, an Image with a round sprite costs far less.
class CircleGraphic : public Graphic {
public:
    int detail = 64;  // corners
    CircleMode mode = CircleMode::FillInside;
    float edgeThickness = 1;

    FlatMesh BuildMesh(const Rect& rect, Color tint) const;
    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn

#pragma once

#include <optional>

#include "engine/canvas/Painter.h"
#include "engine/motion/Curve.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// Colours that run over a rectangle: from the bottom to the top, or turned clockwise by the angle.
struct GradientColors {
    Gradient gradient;
    float angle = 0;          // in degrees
    bool ignoreRatio = true;  // 45 degrees is then the diagonal, also where the rectangle is no square

    // How far along the gradient a point of the rectangle lies, from 0 to 1.
    float ShareAt(const Rect& rect, Vector2 point) const;
    Color At(const Rect& rect, Vector2 point) const;
};

// Colours the picture, surface or text of its object. Where that is white, the gradient is seen as it is:
//
//     victoryText: { with: [{ class: "GradientTint",
//                             gradient: { keys: [{ color: "#EE9524" }, { time: 1, color: "#FFF4DA" }] } }] }
class GradientTint : public Behaviour, public GradientColors {
public:
    void Describe(Fields& fields) override;
};

// A Painter that knows gradients. What is drawn between PushColors and PopColors is coloured by where it lies.
class GradientPainter {
public:
    virtual ~GradientPainter() = default;
    // Both must stay until PopColors.
    virtual void PushColors(const Placed& place, const GradientColors& colors) = 0;
    virtual void PopColors() = 0;
};

// Where a point of the canvas lies in the rectangle of a place. Nothing lies on one without an extent.
std::optional<Vector2> PointOn(const Placed& place, Vector2 canvasPoint);

}  // namespace dawn

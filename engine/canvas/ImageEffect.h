#pragma once

#include <optional>

#include "engine/canvas/Painter.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

#define IMAGE_EFFECTS(X)                        \
    X(None, 0) X(Grey, 1) /* without colours */ \
    X(Tiles, 2)           /* again and again, in the sprite's own size */ \
    X(Outline, 3)         /* cut out, with a white edge around it */
NAMED_ENUM(ImageEffectMode, int32_t, IMAGE_EFFECTS)

// Another way to show the picture of its object. On a control, or on what lies on one, it may depend on its state:
//
//     portrait: { with: [{ class: "ImageEffect", disabled: "Grey" }] }
class ImageEffect : public Behaviour {
public:
    ImageEffectMode mode = ImageEffectMode::None;
    std::optional<ImageEffectMode> pressed, disabled;  // left out: the same as `mode`

    ImageEffectMode Now() const;
    void Describe(Fields& fields) override;
};

// A Painter that knows how to leave out the colours, and to draw an edge around a picture.
class ImageEffectPainter {
public:
    virtual ~ImageEffectPainter() = default;
    virtual void DrawGrey(const Placed& place, const Sprite& sprite, Color color) = 0;
    virtual void DrawOutlined(const Placed& place, const Sprite& sprite, Color color) = 0;
};

}  // namespace dawn

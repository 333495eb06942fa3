#pragma once

#include "engine/graphics/Renderer.h"

namespace dawn {

// Something painted on the ground, below all that stands there: a ring around a place, the reach of a blow.
class GroundMark : public Renderer {
public:
    struct Corner {
        Vector3 place;  // from its object
        Color color;
    };
    std::vector<Corner> corners;  // three for each triangle

    // An ellipse whose middle and edge have these colours.
    void SetDisc(Vector2 radius, Color middle, Color edge);

    Bounds WorldBounds() const override;
};

}  // namespace dawn

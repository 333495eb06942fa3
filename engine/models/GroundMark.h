#pragma once

#include "engine/graphics/Renderer.h"

namespace dawn {

// Something painted on the ground, below all that stands there: a ring around a place, the reach of a blow. One in the
// air lies over everything instead: the trace of a shot, a bar over somebody's head.
class GroundMark : public Renderer {
public:
    struct Corner {
        Vector3 place;  // from its object
        Color color;
    };
    std::vector<Corner> corners;  // three for each triangle
    bool isInAir = false;

    // An ellipse whose middle and edge have these colours.
    void SetDisc(Vector2 radius, Color middle, Color edge);
    // Four corners in their order around, each with its colour.
    void AddQuad(const Corner& a, const Corner& b, const Corner& c, const Corner& d);

    Bounds WorldBounds() const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn

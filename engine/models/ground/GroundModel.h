#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/models/ground/GroundPlan.h"

namespace dawn {

class Types;

// The ground of a world, at the height of its object.
class GroundModel : public Renderer {
public:
    Vector2 size{400, 400};
    // How far it has moved under all that stands on it. Only cameras without perspective show that.
    Vector3 slide;

    const GroundPlan& Plan() const { return plan; }
    void SetPlan(GroundPlan value);
    // A number that no other plan has ever had.
    int Look() const { return look; }

    Bounds WorldBounds() const override;
    void Describe(Fields& fields) override;

private:
    GroundPlan plan;
    int look = NextLook();
    static int NextLook();
};

void RegisterGrounds(Types& types);

}  // namespace dawn

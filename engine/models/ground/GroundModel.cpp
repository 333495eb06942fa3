/*
 * Keeps the plan of a flat ground and gives it a new number whenever SetPlan replaces it, so that
 * a user of Look can tell by comparing numbers that the plan was exchanged.
 */
#include "engine/models/ground/GroundModel.h"

#include <utility>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/models/ground/GroundMark.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

void GroundModel::SetPlan(GroundPlan value) {
    plan = std::move(value);
    look = NextLook();
}

int GroundModel::NextLook() {
    // Shared by all models, so two of them don't get the same number.
    static int last = 0;
    return ++last;
}

Bounds GroundModel::WorldBounds() const { return {Owner().Position(), {size.x / 2, 0, size.y / 2}}; }

void GroundModel::Describe(Fields& fields) {
    Renderer::Describe(fields);
    FIELDS(size);
    fields.Add("kind", plan.kind);
    fields.Add("road", plan.road);
    fields.Add("roads", plan.roads);
    fields.Add("patches", plan.patches);
    fields.Add("repeats", plan.repeats);
}

void RegisterGrounds(Types& types) {
    types.Add<GroundModel>();
    types.Add<GroundMark>();
    types.Add<LightBeam>();
    types.Add<Horizon>();
}

}  // namespace dawn

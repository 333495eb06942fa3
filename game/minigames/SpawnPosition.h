#pragma once

#include "engine/base/Enums.h"
#include "engine/motion/Curve.h"
#include "engine/random/Random.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

class Template;

#define SPAWN_POSITION_TYPES(X) X(Random, 0) X(Center, 1)
NAMED_ENUM(SpawnPositionType, int32_t, SPAWN_POSITION_TYPES)

// Draws a place on the line on which enemies appear, from 0 at its left end to 1.
inline float RollPositionX(SpawnPositionType type) {
    return type == SpawnPositionType::Center ? 0.5f : Random::Engine().Float();
}

// The line on which enemies appear. Whoever has come from it goes with it.
class SpawnLineBehaviour : public Behaviour {
public:
    Curve inputToPositionXCurve;

    Vector3 GetPosition(float normalizedX) const;
    void Describe(Fields& fields) override;

protected:
    SceneObject& Place(Template& source, float normalizedX);
    void OnDestroy() override;

private:
    std::vector<Handle<SceneObject>> objects;
};

}  // namespace dawn

#pragma once

#include "engine/base/Enums.h"
#include "engine/random/Random.h"

namespace dawn {

#define SPAWN_POSITION_TYPES(X) X(Random, 0) X(Center, 1)
NAMED_ENUM(SpawnPositionType, int32_t, SPAWN_POSITION_TYPES)

// From 0, the left end of the line on which enemies appear, to 1.
inline float RollPositionX(SpawnPositionType type) { return type == SpawnPositionType::Center ? 0.5f : Random::Engine().Float(); }

}  // namespace dawn

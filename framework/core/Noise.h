#pragma once

#include "engine/base/Math.h"

namespace dawn {

// Chance without jumps: neighbouring points have nearly the same value, and each point always has its own.
enum class NoiseMethodType {
    Value,   // from 0 to 1
    Perlin,  // around 0, which it is on every whole coordinate
};

// In one, two or three dimensions: only as many coordinates count.
float Noise(NoiseMethodType type, int dimensions, Vector3 point, float frequency);

// Ever finer noise laid over the first, within the same range. Each octave has the last one's frequency times
// `lacunarity` and its strength times `persistence`.
float NoiseSum(NoiseMethodType type, int dimensions, Vector3 point, float frequency, int octaves, float lacunarity,
               float persistence);

}  // namespace dawn

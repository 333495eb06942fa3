#pragma once

#include "engine/base/Math.h"

namespace dawn {

// On the ground, whatever the heights.
constexpr float GetSqrDistance2D(Vector3 a, Vector3 b) {
    float x = a.x - b.x, z = a.z - b.z;
    return x * x + z * z;
}

// How large something looks from its widest side: the product of its two larger sizes.
constexpr float TwoDimensionFakeVolume(Vector3 size) {
    if (size.x < size.y && size.x < size.z) return size.y * size.z;
    if (size.y < size.x && size.y < size.z) return size.x * size.z;
    return size.x * size.y;
}

// From one range to another, and as far outside it as the value was.
constexpr float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}

}  // namespace dawn

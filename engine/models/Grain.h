#pragma once

#include "engine/base/Math.h"

namespace dawn {

// A number from 0 to 1 for each whole place, as if at random, and the same on every machine.
inline float Grain(int x, int y) {
    uint32_t hash = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u;
    hash = (hash ^ (hash >> 15)) * 0x2C1B3C6Du;
    hash = (hash ^ (hash >> 12)) * 0x297A2D39u;
    return static_cast<float>((hash ^ (hash >> 15)) & 0xFFFF) / 65535.0f;
}

// Gives the whole number below a value, for places that are never out of range.
inline int CellOf(float value) {
    const int cut = static_cast<int>(value);
    return cut - (static_cast<float>(cut) > value);
}

// Gives a smooth number from 0 to 1, with about one hill for each whole place.
inline float Noise(Vector2 p) {
    const int x = CellOf(p.x), y = CellOf(p.y);
    float u = p.x - static_cast<float>(x), v = p.y - static_cast<float>(y);
    u = u * u * (3 - 2 * u);
    v = v * v * (3 - 2 * v);
    const float low = Grain(x, y) + (Grain(x + 1, y) - Grain(x, y)) * u;
    const float high = Grain(x, y + 1) + (Grain(x + 1, y + 1) - Grain(x, y + 1)) * u;
    return low + (high - low) * v;
}

}  // namespace dawn

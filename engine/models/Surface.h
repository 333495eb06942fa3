#pragma once

#include <cstdint>

#include "engine/base/Math.h"

namespace dawn {

// What a face is made of.
enum class Surface : uint8_t { Plain, Plaster, Bricks, Planks, Sheet, Tiles, Glass };

// How light the surface is there, about 1. `at` runs along the face, in metres: level across it, and up.
float ShadeOf(Surface surface, Vector2 at);

}  // namespace dawn

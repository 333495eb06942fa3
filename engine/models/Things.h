#pragma once

#include <string_view>

#include "engine/models/Mesh.h"

namespace dawn {

// Whether an emoji stands in the world as a model: a tree, a campfire, a pot.
bool IsThing(std::string_view glyph);
Mesh BuildThing(std::string_view glyph, float height);

}  // namespace dawn

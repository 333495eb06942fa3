#pragma once

#include "engine/graphics/Renderer.h"

namespace dawn {

// Gives the smallest box around all of them, or an empty one at the origin for none.
Bounds ComputeBounds(const std::vector<Renderer*>& renderers);
// Leaves out particles, and renderers that are missing.
Bounds ComputeBoundsForMeshesAndSkinMeshes(std::vector<Renderer*> renderers);

}  // namespace dawn

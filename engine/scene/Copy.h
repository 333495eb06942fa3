#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

// Copies an object with all that is below it, under the parent and with the same place relative to it. Where the
// original's parts refer to each other, the copy's refer to their own. Its behaviours, whose classes must be in the
// type table, wake when all have their fields.
SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);

}  // namespace dawn

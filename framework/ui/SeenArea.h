#pragma once

#include "engine/base/Math.h"

namespace dawn {

class SceneObject;

// Where the player sees a control, in canvas units. Of a thing in the world it is the point at which that stands.
Rect SeenArea(const SceneObject& object);

}  // namespace dawn

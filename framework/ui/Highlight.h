#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

// Lifts a control above all that was shown so far, a tutorial's shade for instance.
void PlaceOnTop(SceneObject& control);
void PlaceOnTop(SceneObject& control, int order);
// Puts it back to where it was drawn before.
void CancelPlaceOnTop(SceneObject& control);

}  // namespace dawn

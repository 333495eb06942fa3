#pragma once

#include "framework/ui/Aligners.h"

namespace dawn {

// Shows an arrow at the edge of a box that was placed on that side of a control, pointing at it.
void ShowArrow(SceneObject& box, Vector2 control, AlignMode side);

}  // namespace dawn

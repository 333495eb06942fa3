#pragma once

#include "engine/scene/RectTransform.h"

namespace dawn {

// Whether a control of what lies over the world covers a part of that area, in canvas units. No sign is shown there.
bool LiesUnderControls(const Rect& area);

}  // namespace dawn

#pragma once

#include "engine/scene/Behaviour.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

// On what one reads over the world, such as the words of a guide: it covers signs as controls do.
class CoversSigns : public Behaviour {};

// Whether a control of what lies over the world covers a part of that area, in canvas units. No sign is shown there.
bool LiesUnderControls(const Rect& area);

}  // namespace dawn

#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

// Beside a control that leads from one thing to the next, as an arrow does. It means the same whatever is shown around
// it, so taps that follow each other within a frame all count.
class LeadsOn : public Behaviour {};

}  // namespace dawn

#pragma once

#include "engine/scene/Behaviour.h"

namespace dawn {

// Shows the player which control is meant: a frame that beats around it, until the next tap.
void PointAtControl(Behaviour* control);

}  // namespace dawn

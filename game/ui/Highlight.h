#pragma once

#include "engine/scene/Behaviour.h"

namespace dawn {

// Shows the player a control: a frame around it and a finger below, until the next tap or the end of the lifetime.
void Highlight(SceneObject& control, Lifetime& showing);

}  // namespace dawn

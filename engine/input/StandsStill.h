#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

// On a screen whose controls stay where they are when the player moves the world. A press on one of them is meant for
// that control, however far the hand slips on it, and leaves the world alone.
class StandsStill : public Behaviour {};

}  // namespace dawn

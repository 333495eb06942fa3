#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

// Beside a control, says whether all taps count there that follow each other quickly, whatever changes around it, as
// with an arrow that leads from one thing to the next; or else no second click of a double-click. Other controls take
// those that find them as they were.
class QuickTaps : public Behaviour {
public:
    bool areTaken = true;
};

}  // namespace dawn

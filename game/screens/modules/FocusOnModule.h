#pragma once

#include "game/modules/Module.h"

namespace dawn {

// Moves the camera so that the module stands above its sheet. As long as that shows, each piece of equipment that is
// improved comes into view.
void FocusOnModule(Lifetime& showing, const ModuleController& module);
// Afterwards: the module stands in the middle, and the camera is as near as the player had it before.
void LeaveModule(const ModuleController* module);

}  // namespace dawn

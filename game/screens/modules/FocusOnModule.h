#pragma once

#include "game/modules/Module.h"

namespace dawn {

// Moves the camera so that the module stands above its sheet. As long as that shows, each piece of equipment that is
// improved comes into view. Screens that do this carry a RestoreZoomHideHandler.
void FocusOnModule(Lifetime& showing, const ModuleController& module);
// Ends that, and leaves the module in the middle of the screen.
void LeaveModule(const ModuleController* module);

}  // namespace dawn

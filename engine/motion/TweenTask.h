#pragma once

#include "engine/motion/Tween.h"
#include "engine/tasks/Task.h"

namespace dawn {

// Waits until a tween is over: true when it arrived, false when it was killed.
Task<bool> Finished(const Tween& tween, CancellationToken cancel = {});

}  // namespace dawn

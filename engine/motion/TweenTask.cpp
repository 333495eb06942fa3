/*
 * Makes the end of a tween awaitable, by way of a TaskSource that the WhenOver callback completes.
 */
#include "engine/motion/TweenTask.h"

namespace dawn {

Task<bool> Finished(const Tween& tween, CancellationToken cancel) {
    TaskSource<bool> source;
    tween.WhenOver([source](bool completed) { source.Complete(completed); });
    return WaitFor(source.Task(), std::move(cancel));
}

}  // namespace dawn

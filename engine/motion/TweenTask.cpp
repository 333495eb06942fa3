#include "engine/motion/TweenTask.h"

namespace dawn {

Task<bool> Finished(const Tween& tween, CancellationToken cancel) {
    TaskSource<bool> source;
    detail::FailWhenCancelled(source, cancel);
    tween.WhenOver([source](bool completed) { source.Complete(completed); });
    return source.Task();
}

}  // namespace dawn

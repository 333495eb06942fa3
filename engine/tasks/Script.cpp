#include "engine/tasks/Script.h"

#include "engine/frame/Frame.h"

namespace dawn {

void CallAfter(Lifetime& life, double after, Callback<void()> callback) {
    if (after == Never) return;
    if (after < 0) callback();
    else Frame::Get().After(life, after, std::move(callback), TimeKind::Unscaled);
}

}  // namespace dawn

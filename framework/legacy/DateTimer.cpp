/*
 * Turns the time left until a date into a delayed call on the frame, and holds the callback until
 * it is completed, cancelled or moved.
 */
#include "framework/legacy/DateTimer.h"

#include <algorithm>

#include "engine/frame/Frame.h"

namespace dawn::utilities {

float DateTimer::Progress() const {
    return static_cast<float>(std::clamp(TimeElapsed().TotalSeconds() / Duration().TotalSeconds(), 0.0, 1.0));
}

void DateTimer::Start(Callback<void()> called) {
    const double left = TimeLeft().TotalSeconds();
    if (left <= 0) return called();
    callback = std::move(called);
    waiting.Renew();
    Frame::Get().After(waiting, left, [this] { Complete(); });
}

void DateTimer::Cancel() {
    waiting.Renew();
    callback = {};
}

void DateTimer::Complete() {
    // The callback is taken out before it runs, so it may call Start again without its new wait
    // being cleared.
    const auto called = std::exchange(callback, {});
    Cancel();
    if (called) called();
}

void DateTimer::Adjust(TimeSpan delta) {
    auto called = std::exchange(callback, {});
    Cancel();
    StartTime += delta;
    FinishTime += delta;
    // Start measures the time left anew, so a timer moved into the past calls back right here.
    if (called) Start(std::move(called));
}

}  // namespace dawn::utilities

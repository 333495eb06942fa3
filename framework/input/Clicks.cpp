/*
 * Turns raw pointer events into streams of clicks: one kind for taps that barely moved, one that
 * repeats while the pointer is held. The two functions at the end give an object its trigger when
 * it has none and hand out the trigger's stream. The dispatcher listens to such a trigger while
 * enabled and passes each click to a handler above it.
 */
#include "framework/input/Clicks.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Application.h"

namespace dawn {

void ObservablePointerClickWithinThresholdTrigger::OnPointerClick(PointerEvent& event) {
    const Vector2 window = Application::Get().windowSize;
    // With the default 0.02 and a window of 1920 by 1080 the limit is 21.6 pixels, in any
    // direction.
    const float limit = threshold * std::min(window.x, window.y);
    if (Distance(event.position, event.pressPosition) <= limit) clicks.Emit(event);
}

void ObservablePointerClickWithinThresholdTrigger::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(threshold);
}

void ClickWithinThresholdDispatcher::OnEnable() {
    if (!clickTrigger) clickTrigger = &Owner().GetOrAdd<ObservablePointerClickWithinThresholdTrigger>();
    // The subscription ends with the enabling, so enabling it again doesn't pass each click on
    // twice.
    clickTrigger->OnClick().Subscribe(WhileEnabled(), [this] { ChildClick<IClickDispatcher>(*this); });
}

void ClickWithinThresholdDispatcher::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(clickTrigger);
}

void ObservableStickClickTrigger::OnPointerDown(PointerEvent&) {
    timePassed = 0;
    stickClicksCount = 0;
    currentInterval = maxInterval;
    pressedIn = Frame::Get().Number();
    stick = true;
    // Comes last: a listener may end the hold during this very click, and setting `stick` after it
    // would undo that.
    clicks.Emit();
}

void ObservableStickClickTrigger::Update() {
    // The step of the press's own frame is time from before the press, so it must not count as
    // holding.
    if (!stick || pressedIn == Frame::Get().Number()) return;
    timePassed += Frame::Get().Step();
    if (timePassed <= currentInterval) return;
    // What went beyond the interval is dropped, so a long frame gives one click and not several.
    timePassed = 0;
    ++stickClicksCount;
    // The count is at least 1 here. With the default limits the first three repeats keep 0.3, the
    // fourth gives 0.25, the sixteenth 0.0625, and from the seventeenth on it stays at 0.06.
    currentInterval = Clamp(1.0f / static_cast<float>(stickClicksCount), minInterval, maxInterval);
    clicks.Emit();
}

void ObservableStickClickTrigger::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(maxInterval, minInterval);
}

Stream<PointerEvent> OnClickWithinThresholdAsObservable(SceneObject* object, float threshold) {
    if (!object) return Stream<PointerEvent>::Empty();
    auto& trigger = object->GetOrAdd<ObservablePointerClickWithinThresholdTrigger>();
    // An object has one trigger for all who follow it, so a new threshold holds for earlier
    // subscribers too.
    if (threshold > 0) trigger.threshold = threshold;
    return trigger.OnPointerClickWithinThreshold();
}

Stream<Unit> OnStickClickAsObservable(SceneObject* object) {
    if (!object) return Stream<Unit>::Empty();
    return object->GetOrAdd<ObservableStickClickTrigger>().OnStickClick();
}

}  // namespace dawn

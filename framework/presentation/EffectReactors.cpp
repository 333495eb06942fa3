/*
 * Shows an effect at a click, no more often than its interval allows, and passes clicks on a sign
 * to the object that the sign belongs to.
 */
#include "framework/presentation/EffectReactors.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Controls.h"
#include "engine/frame/Frame.h"
#include "framework/input/Clicks.h"

namespace dawn {

void EffectClickHandler::OnStart() {
    SceneObject& source = clickableSource ? *clickableSource : Owner();
    // Takes one source of clicks, a clickable before a button, so that an object with both doesn't
    // answer twice.
    if (auto* clickable = source.Get<IClickable>())
        clickable->OnClick().Subscribe(UntilDestroyed(), [this] { OnClick(); });
    else if (auto* button = source.Get<Button>()) button->Clicks().Subscribe(UntilDestroyed(), [this] { OnClick(); });
}

void EffectClickHandler::OnClick() {
    const double now = RealTime::Now();
    // Refused clicks don't restart the wait: with 0.4 seconds and clicks at 1.0, 1.3 and 1.5, the
    // first and third show.
    if (isBlocked || now - lastClick <= static_cast<double>(minRepeatInterval)) return;
    lastClick = now;
    effectInfo.Show(&Owner());
}

void EffectClickHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(clickableSource, effectInfo, minRepeatInterval);
}

void CanvasSign::OnPointerClick(PointerEvent& event) {
    // The nearest trigger at or above the target gets the click; without one it has no effect.
    for (SceneObject* place = target.object.Get(); place; place = place->Parent()) {
        if (auto* taps = place->Get<ObservablePointerClickWithinThresholdTrigger>()) return taps->OnPointerClick(event);
    }
}

}  // namespace dawn

/*
 * Small behaviours that tie something else to the showing, hiding or scrolling of an object. The
 * delayed ones bind their action to a Lifetime, and renewing it drops an action that is still
 * pending.
 */
#include "framework/ui/Companions.h"

#include "engine/base/Fields.h"
#include "engine/canvas/ScrollView.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void AutoHide::OnElementShown(UIElementBase& element, TransitionMode) {
    // Shown again during the wait, the element gets the full delay from now on.
    waiting.Renew();
    Frame::Get().After(waiting, delay, [&element] { element.Hide(); });
}
void AutoHide::Describe(Fields& fields) { FIELDS(delay); }

// Never inside the call, for the screen has more to do in hiding. Nobody would make a part of a screen anew.
void ReleaseHideHandler::OnElementHidden(UIElementBase& element, TransitionMode) {
    releasing.Renew();
    if (element.Info()) Frame::Get().After(releasing, delay, [this] { Destroy(&Owner()); });
}
void ReleaseHideHandler::Describe(Fields& fields) { FIELDS(delay); }

void LinkedScreen::OnElementShown(UIElementBase&, TransitionMode mode) {
    UiManager::Get().ShowUiElement(screen, {}, {.mode = mode});
}
void LinkedScreen::OnElementHidden(UIElementBase&, TransitionMode mode) {
    UiManager::Get().HideUiElement(screen, mode);
}
void LinkedScreen::Describe(Fields& fields) { FIELDS(screen, hideMode); }

void OnlyInside::LateUpdate() {
    // The view is looked up once and then kept. As long as there is none above, the objects stay
    // as they are and the next frame looks again.
    if (!frame) {
        if (const auto* view = Owner().GetAbove<ScrollView>()) frame = &view->Owner();
        else return;
    }
    const bool isInside = Owner().MakeRect().WorldRect().Overlaps(frame->MakeRect().WorldRect());
    for (const Handle<SceneObject>& object : objects) {
        // Compares first, so that SetActive is called only when the object comes into sight or
        // leaves it.
        if (object && object->IsActiveSelf() != isInside) object->SetActive(isInside);
    }
}
void OnlyInside::Describe(Fields& fields) { FIELDS(frame, objects); }

}  // namespace dawn

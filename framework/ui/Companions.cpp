#include "framework/ui/Companions.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void AutoHide::OnElementShown(UIElementBase& element, TransitionMode) {
    waiting.Renew();
    Frame::Get().After(waiting, delay, [&element] { element.Hide(); });
}
void AutoHide::Describe(Fields& fields) { FIELDS(delay); }

void LinkedScreen::OnElementShown(UIElementBase&, TransitionMode mode) {
    UiManager::Get().ShowUiElement(screen, {}, {.mode = mode});
}
void LinkedScreen::OnElementHidden(UIElementBase&, TransitionMode mode) {
    UiManager::Get().HideUiElement(screen, mode);
}
void LinkedScreen::Describe(Fields& fields) { FIELDS(screen, hideMode); }

void OnlyInside::Target::SetActive(bool value) const {
    for (const Handle<SceneObject>& object : objects) {
        if (object) object->SetActive(value);
    }
}

void OnlyInside::OnElementShown(UIElementBase&, TransitionMode) {
    watching.Renew();
    Frame::Get().On(FrameStep::Late).Subscribe(watching, [this] {
        if (!frame) return;
        const Rect inside = frame->MakeRect().WorldRect();
        for (const Target& target : targets) {
            if (target.trigger) target.SetActive(target.trigger->MakeRect().WorldRect().Overlaps(inside));
        }
    });
}
void OnlyInside::OnElementHidden(UIElementBase&, TransitionMode) {
    watching.Renew();
    for (const Target& target : targets) target.SetActive(false);
}

void OnlyInside::Target::Describe(Fields& fields) { FIELDS(trigger, objects); }
void OnlyInside::Describe(Fields& fields) { FIELDS(frame, targets); }

}  // namespace dawn

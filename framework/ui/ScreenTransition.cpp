#include "framework/ui/ScreenTransition.h"

#include "engine/canvas/Canvas.h"
#include "engine/motion/SceneTweens.h"

namespace dawn {

static Tween Fade(CanvasGroup& group, float alpha) {
    Handle<CanvasGroup> faded = &group;
    Tween fade = To([faded] { return faded->alpha; }, [faded](float now) { faded->alpha = now; }, alpha,
                    ScreenTransition::Duration);
    return fade.SetTarget(&group).SetTime(TimeKind::Unscaled);
}

void ScreenTransition::OnElementShown(UIElementBase& element, TransitionMode mode) {
    moving.Renew();
    auto& group = element.Owner().GetOrAdd<CanvasGroup>();
    group.blocksTaps = group.interactable = true;
    const bool isAtOnce = Includes(mode, TransitionMode::Force);
    group.alpha = isAtOnce ? 1.0f : 0.0f;
    if (!isAtOnce) Fade(group, 1).Play(moving);
}

void ScreenTransition::OnElementHidden(UIElementBase& element, TransitionMode mode) {
    moving.Renew();
    SceneObject& object = element.Owner();
    auto& group = object.GetOrAdd<CanvasGroup>();
    group.blocksTaps = group.interactable = false;
    if (Includes(mode, TransitionMode::Force) || !object.IsActive()) return object.SetActive(false);
    Fade(group, 0).OnComplete([object = Handle<SceneObject>(&object)] { object->SetActive(false); }).Play(moving);
}

}  // namespace dawn

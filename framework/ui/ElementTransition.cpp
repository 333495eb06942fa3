#include "framework/ui/ElementTransition.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void ElementTransition::OnElementShown(UIElementBase&, TransitionMode mode) {
    auto& group = Owner().GetOrAdd<CanvasGroup>();
    group.blocksTaps = group.interactable = true;
    MoveTo(1, mode);
}

void ElementTransition::OnElementHidden(UIElementBase&, TransitionMode mode) {
    auto& group = Owner().GetOrAdd<CanvasGroup>();
    group.blocksTaps = group.interactable = false;
    MoveTo(0, mode);
}

void ElementTransition::MoveTo(float end, TransitionMode mode) {
    moving.Renew();
    auto arrive = [this, end] {
        Put(end);
        if (end == 0) Owner().SetActive(false);
    };
    if (Includes(mode, TransitionMode::Force) || duration + delay <= 0 || !Owner().IsActive()) return arrive();
    Put(presence);
    To([this] { return presence; }, [this](float now) { Put(now); }, end, duration)
        .SetEase(ease)
        .SetDelay(delay)
        .SetTime(TimeKind::Unscaled)
        .SetTarget(this)
        .OnComplete(arrive)
        .Play(moving);
}

void ElementTransition::Put(float now) {
    presence = now;
    Owner().GetOrAdd<CanvasGroup>().alpha = std::clamp(alpha + (1 - alpha) * now, 0.0f, 1.0f);
    if (scale != 1) {
        const float size = scale + (1 - scale) * now;
        Owner().SetLocalScale({size, size, 1});
    }
    RectTransform* rect = offset == Vector2() ? nullptr : Owner().Rect();
    if (!rect) return;
    if (!home) home = rect->anchoredPosition;
    rect->anchoredPosition = *home + offset * (1 - now);
}

void ElementTransition::Describe(Fields& fields) { FIELDS(alpha, scale, offset, duration, delay, ease); }

}  // namespace dawn

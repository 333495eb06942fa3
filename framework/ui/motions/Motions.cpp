/*
 * Fades groups, hurries sequences on and keeps ornaments moving, all with tweens. A sequence given
 * to TweenAccelerator leaves the common clock and moves by the frame's step times animationSpeed.
 * LoopingMotion notes its object's state when enabled and lets one tween run a share from 0 to 1,
 * which Put turns into place, scale, rotation and colours.
 */
#include "framework/ui/motions/Motions.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/GradientTint.h"

namespace dawn {

Tween FadeTo(Handle<CanvasGroup> group, float alpha, float seconds) {
    return To([group] { return group->alpha; }, [group](float now) { group->alpha = now; }, alpha, seconds)
        .SetTarget(group);
}

Sequence& TweenAccelerator::Setup(Sequence& tween) {
    tween.SetManual();
    // Reset at both ends, so that a tap during one run doesn't hurry the next.
    tween.PrependCallback([this] { animationSpeed = 1; });
    tween.AppendCallback([this] { animationSpeed = 1; });
    running = tween;
    return tween;
}

void TweenAccelerator::OnShow(UIElementBase& element) {
    Frame::Get().On(FrameStep::Animation).Subscribe(element.Showing(), [this] {
        AdvanceManualTweens(Frame::Get().Step() * animationSpeed, Frame::Get().UnscaledStep() * animationSpeed);
    });
}

void TweenAccelerator::OnClick() {
    if (running.IsActive()) animationSpeed = speed;
}

void TweenAccelerator::OnHide() {
    running = {};
    animationSpeed = 1;
}

void LoopingMotion::OnEnable() {
    homePosition = Owner().LocalPosition();
    homeScale = Owner().LocalScale();
    homeRotation = Owner().LocalRotation();
    if (const auto* tint = Owner().Get<GradientTint>()) homeGradient = tint->gradient;
    // After 360 or 720 degrees it looks as at the start and can begin again. After 90 a restart
    // would jump, so it goes back.
    const bool isRound = std::fmod(turn, 360.0f) == 0 && turn != 0;
    To([] { return 0.0f; }, [this](float share) { Put(share); }, 1, duration)
        .SetEase(ease)
        .SetLoops(Endless, isRound ? LoopMode::Restart : LoopMode::BackAndForth)
        .Play(WhileEnabled());
}

// Back to the noted state, or the next OnEnable would take a halfway one for home.
void LoopingMotion::OnDisable() { Put(0); }

// What is left at its default isn't written, so others may set it. A scale of 1.2 gives 1.1 at a
// share of 0.5.
void LoopingMotion::Put(float share) {
    if (offset != Vector2()) Owner().SetLocalPosition(homePosition + Vector3{offset.x, offset.y, 0} * share);
    if (scale != 1) Owner().SetLocalScale(homeScale * (1 + (scale - 1) * share));
    if (turn != 0) Owner().SetLocalRotation(homeRotation * Quaternion::Euler({0, 0, turn * share}));
    auto* tint = gradient.keys.empty() ? nullptr : Owner().Get<GradientTint>();
    for (size_t i = 0; tint && i < std::min(homeGradient.keys.size(), gradient.keys.size()); ++i) {
        const Gradient::Key &from = homeGradient.keys[i], &to = gradient.keys[i];
        tint->gradient.keys[i] = {Lerp(from.time, to.time, share), Lerp(from.color, to.color, share)};
    }
}

void LoopingMotion::Describe(Fields& fields) { FIELDS(scale, turn, offset, gradient, duration, ease); }

void RegisterMotions(Types& types) { types.Add<LoopingMotion>(); }

}  // namespace dawn

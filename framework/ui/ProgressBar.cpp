#include "framework/ui/ProgressBar.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void ProgressBar::Put(float now) {
    shown = now;
    Draw(now);
}

void ProgressBar::Draw(float now) {
    if (!filled) return;
    auto* image = filled->Get<Image>();
    if (image && image->way != FillWay::None) image->fill = now;
    else if (RectTransform* rect = filled->Rect()) rect->anchorMax.x = std::clamp(now, 0.0f, 1.0f);
}

void ProgressBar::SetValue(float to, bool animated, float animateFromValue) {
    value = to;
    moving.Renew();
    if (animateFromValue >= 0) Put(ConvertToRange(animateFromValue));
    to = ConvertToRange(to);
    const float way = to - shown;
    if (!animated || totalAnimationTime <= 0 || std::abs(way) < 1e-6f || (way < 0 && !enableDecreaseAnimation)) {
        return Put(to);
    }
    To([this] { return shown; }, [this](float now) { Put(now); }, to, std::abs(way) * totalAnimationTime)
        .SetTarget(this)
        .Play(moving);
}

void ProgressBar::Follow(Lifetime& life, Callback<float()> source) {
    following.End();
    SetValue(source());
    following = Frame::Get().On(FrameStep::Update).Subscribe(life, [this, source] { SetValue(source()); });
}

void ProgressBar::Describe(Fields& fields) { FIELDS(filled, totalAnimationTime, enableDecreaseAnimation); }

// ---- around ----

void RadialProgressBar::Draw(float now) {
    if (fillAmountImage) fillAmountImage->fill = now;
}

float RadialProgressBar::ConvertToRange(float value) const {
    return value < 0.001f || value > 0.999f ? std::nearbyint(value) : Lerp(range.x, range.y, value);
}

void RadialProgressBar::Describe(Fields& fields) {
    FIELDS(fillAmountImage, range, totalAnimationTime, enableDecreaseAnimation);
}

}  // namespace dawn

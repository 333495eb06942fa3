/*
 * Shows a share from 0 to 1 as a straight bar or a ring, at once or as a tween. SetValue keeps the
 * raw value, converts it with ConvertToRange and passes the result to Put, directly or through the
 * tween. Put records what is shown and calls the virtual Draw, which is where the two kinds of bar
 * differ. Follow feeds SetValue from a source on each frame update.
 */
#include "framework/ui/values/ProgressBar.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Widgets.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/values/TimerText.h"

namespace dawn {

void ProgressBar::Put(float now) {
    shown = now;
    Draw(now);
}

// Amber while it fills, and green when it is full.
static void ShowWhetherFull(Image& image, bool isFull) {
    if (!image.look) return;
    const std::string_view is = image.look->Name(), should = isFull ? "BarGreen" : "BarFill";
    // Swaps between these two looks alone, so a bar with a look of its own keeps it.
    if (is != should && (is == "BarGreen" || is == "BarFill")) Widgets::SetLook(image.Owner(), should);
}

void ProgressBar::Draw(float now) {
    if (!filled) return;
    auto* image = filled->Get<Image>();
    if (image) ShowWhetherFull(*image, now >= 1);
    // An ease such as OutBack can carry the number past 1. The anchor is clamped so that the part
    // does not grow beyond its parent.
    if (image && image->way != FillWay::None) image->fill = now;
    else if (RectTransform* rect = filled->Rect()) rect->anchorMax.x = std::clamp(now, 0.0f, 1.0f);
}

void ProgressBar::SetValue(float to, bool animated, float animateFromValue) {
    value = to;
    // Ends the movement before, which would otherwise go on writing over what is shown.
    moving.Renew();
    if (animateFromValue >= 0) Put(ConvertToRange(animateFromValue));
    to = ConvertToRange(to);
    const float way = to - shown;
    const bool isWanted = animated && (way > 0 || enableDecreaseAnimation);
    // Without changeTime the duration grows with the distance: from 0.3 to 0.9 at 1.5 s a bar
    // takes 0.9 s. With it, `animated` and enableDecreaseAnimation no longer matter.
    const float seconds = changeTime > 0 ? changeTime : isWanted ? std::abs(way) * totalAnimationTime : 0;
    if (seconds <= 0 || std::abs(way) < 1e-6f) return Put(to);
    To([this] { return shown; }, [this](float now) { Put(now); }, to, seconds)
        .SetEase(ease)
        .SetTarget(this)
        .Play(moving);
}

void ProgressBar::Follow(Lifetime& life, Callback<float()> source) {
    following.End();
    SetValue(source());
    following = Frame::Get().On(FrameStep::Update).Subscribe(life, [this, source] { SetValue(source()); });
}

void ProgressBar::Describe(Fields& fields) {
    FIELDS(filled, totalAnimationTime, enableDecreaseAnimation, changeTime, ease);
}

// ---- around ----

void RadialProgressBar::Draw(float now) {
    if (fillAmountImage) fillAmountImage->fill = now;
}

float RadialProgressBar::ConvertToRange(float value) const {
    // Close to either end the range is left out, so that empty is 0 and full is 1. Between them a
    // range of 0.1 to 0.9 turns 0.25 into 0.1 + 0.8 * 0.25 = 0.3.
    return value < 0.001f || value > 0.999f ? std::nearbyint(value) : Lerp(range.x, range.y, value);
}

void RadialProgressBar::Describe(Fields& fields) {
    FIELDS(fillAmountImage, range, totalAnimationTime, enableDecreaseAnimation, changeTime, ease);
}

void RegisterValues(Types& types) {
    types.Add<ProgressBar>();
    types.Add<RadialProgressBar>();
    types.Add<TimerText>();
}

}  // namespace dawn

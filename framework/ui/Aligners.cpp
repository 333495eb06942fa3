#include "framework/ui/Aligners.h"

#include <algorithm>

#include "engine/scene/Behaviour.h"
#include "framework/core/RectExtensions.h"

namespace dawn {

AlignSettings::AlignSettings(const Behaviour& control, AlignMode preferredMode)
    : anchorFrame(&control.Owner()), preferredMode(preferredMode) {}

void AlignSettings::Describe(Fields& fields) { FIELDS(anchorFrame, masterFrame, margin, padding, preferredMode); }

namespace {

constexpr Rect Everywhere{-250000, -250000, 500000, 500000};

AlignMode ChooseSide(Vector2 size, const Rect& master, const Rect& anchor, AlignMode preferred) {
    const float toTop = master.Top() - anchor.Top(), toBottom = anchor.y - master.y;
    const float toLeft = anchor.x - master.x, toRight = master.Right() - anchor.Right();
    switch (preferred) {
        case AlignMode::Top:
            if (size.y < toTop) return preferred;
            break;
        case AlignMode::Bottom:
            if (size.y < toBottom) return preferred;
            break;
        case AlignMode::Left:
            if (size.x < toLeft) return preferred;
            break;
        case AlignMode::Right:
            if (size.x < toRight) return preferred;
            break;
    }
    const float spaces[] = {toTop, toBottom, toLeft, toRight};
    return static_cast<AlignMode>(std::max_element(std::begin(spaces), std::end(spaces)) - spaces);
}

// Where both bounds can't hold, the lower one does.
float Within(float value, float low, float high) { return std::max(low, std::min(value, high)); }

}  // namespace

AlignMode AlignUtility::AlignElement(SceneObject& element, Rect master, Rect anchor, float margin, float padding,
                                     AlignMode preferred) {
    anchor = Expand(anchor, margin);
    master = Padding(master, padding);
    RectTransform& frame = element.MakeRect();
    const Vector2 size = frame.WorldRect().Size();
    const AlignMode side = ChooseSide(size, master, anchor, preferred);
    const float x = Within(anchor.Center().x, master.x + size.x / 2, master.Right() - size.x / 2);
    const float y = Within(anchor.Center().y, master.y + size.y / 2, master.Top() - size.y / 2);
    Vector2 place;
    switch (side) {
        case AlignMode::Top:
            frame.pivot = {0.5f, 0};
            place = {x, anchor.Top()};
            break;
        case AlignMode::Bottom:
            frame.pivot = {0.5f, 1};
            place = {x, anchor.y};
            break;
        case AlignMode::Left:
            frame.pivot = {1, 0.5f};
            place = {anchor.x, y};
            break;
        case AlignMode::Right:
            frame.pivot = {0, 0.5f};
            place = {anchor.Right(), y};
            break;
    }
    element.SetPosition({place.x, place.y, 0});
    return side;
}

AlignMode AlignUtility::AlignElement(SceneObject& element, const AlignSettings& settings) {
    const RectTransform* anchor = settings.anchorFrame ? settings.anchorFrame->Rect() : nullptr;
    const RectTransform* master = settings.masterFrame ? settings.masterFrame->Rect() : nullptr;
    return AlignElement(element, master ? master->WorldRect() : Everywhere, anchor ? anchor->WorldRect() : Rect(),
                        settings.margin, settings.padding, settings.preferredMode);
}

}  // namespace dawn

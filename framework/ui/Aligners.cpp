/*
 * Finds the side of a control on which an element has room, and puts it there. The overload that
 * takes settings turns the two frames into rectangles, and the other one does the placing: it
 * picks the side by the free room, shifts the element along that edge to stay inside, then sets
 * pivot and position. The y axis points up, so the top of a rectangle is its larger y.
 */
#include "framework/ui/Aligners.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/scene/Behaviour.h"
#include "framework/camera/CameraController.h"
#include "framework/core/RectExtensions.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/SeenArea.h"

namespace dawn {

AlignSettings::AlignSettings(const Behaviour& control, AlignMode preferredMode)
    : anchorFrame(&control.Owner()), preferredMode(preferredMode) {}

void AlignSettings::Describe(Fields& fields) { FIELDS(anchorFrame, masterFrame, margin, padding, preferredMode); }

// A side is negative where `from` sticks out of `to`. With `from` reaching from y 100 to 150 and
// `to` from 0 to 600, top is 450 and bottom 100.
RectOffset RectOffset::Between(const Rect& from, const Rect& to) {
    return {to.Top() - from.Top(), from.y - to.y, from.x - to.x, to.Right() - from.Right()};
}

AlignMode RectOffset::ValidateAlignMode(AlignMode desiredMode, Vector2 size) const {
    const std::pair<AlignMode, float> sides[] = {
        {AlignMode::Top, top}, {AlignMode::Bottom, bottom}, {AlignMode::Left, left}, {AlignMode::Right, right}};
    const bool isBeside = desiredMode == AlignMode::Left || desiredMode == AlignMode::Right;
    for (const auto& [side, room] : sides) {
        // Something exactly as large as the room does not count as fitting.
        if (side == desiredMode && (isBeside ? size.x : size.y) < room) return side;
    }
    // From here on the size no longer matters: the roomiest side is taken even if the element is
    // too large for it.
    const float most = std::max({top, bottom, left, right});
    for (const auto& [side, room] : sides) {
        // The tolerance grows with the numbers, being 0.25 at 250000, so that rounding does not
        // decide between equal sides. Among those the order of the list does.
        if (most - room <= 1e-6f * std::abs(most)) return side;
    }
    return AlignMode::Top;
}

// An object without a rectangle gives a point of no size, where the camera shows it. Without a
// camera controller the result is an empty rectangle at the origin.
Rect SeenArea(const SceneObject& object) {
    if (const RectTransform* rect = object.Rect()) return rect->WorldRect();
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera) return {};
    const Vector2 seen = Screen::Get().FromPixel(camera->Camera().WorldToScreen(object.Position()).XY());
    return {seen.x, seen.y, 0, 0};
}

Vector2 AlignUtility::GetPivot(AlignMode side) {
    switch (side) {
        case AlignMode::Bottom: return {0.5f, 1};
        case AlignMode::Left: return {1, 0.5f};
        case AlignMode::Right: return {0, 0.5f};
        default: return {0.5f, 0};
    }
}

Vector3 AlignUtility::GetPosition(AlignMode side, const Rect& anchor, Vector2 middle) {
    switch (side) {
        case AlignMode::Top: return {middle.x, anchor.Top(), 0};
        case AlignMode::Bottom: return {middle.x, anchor.y, 0};
        case AlignMode::Left: return {anchor.x, middle.y, 0};
        case AlignMode::Right: return {anchor.Right(), middle.y, 0};
    }
    return {};
}

// Where both bounds can't hold, the lower one does.
static float Within(float value, float low, float high) { return std::max(low, std::min(value, high)); }

AlignMode AlignUtility::AlignElement(SceneObject& element, Rect master, Rect anchor, float margin, float padding,
                                     AlignMode preferred) {
    // The margin is added to the anchor itself, so it counts both in the room that is left and in
    // the final distance.
    anchor = Expand(anchor, margin);
    master = Padding(master, padding);
    RectTransform& frame = element.MakeRect();
    const Vector2 size = frame.WorldRect().Size();
    const AlignMode side = RectOffset::Between(anchor, master).ValidateAlignMode(preferred, size);
    // Keeps half the element's width free on either side. In a padded master from 20 to 980 the
    // centre of an element 300 wide stays between 170 and 830, so a control centred at 50 gives
    // 170.
    const float x = Within(anchor.Center().x, master.x + size.x / 2, master.Right() - size.x / 2);
    const float y = Within(anchor.Center().y, master.y + size.y / 2, master.Top() - size.y / 2);
    // The position is meant for the touching point, so the pivot has to be on it first.
    frame.pivot = GetPivot(side);
    element.SetPosition(GetPosition(side, anchor, {x, y}));
    return side;
}

AlignMode AlignUtility::AlignElement(SceneObject& element, const AlignSettings& settings) {
    const RectTransform* master = settings.masterFrame ? settings.masterFrame->Rect() : nullptr;
    // A master without a rectangle counts like none at all.
    const Rect room = master ? master->WorldRect() : Everywhere;
    Rect anchor = settings.anchorFrame ? SeenArea(*settings.anchorFrame) : Rect();
    // A thing in the world may be out of sight; what explains it is not.
    if (settings.anchorFrame && !settings.anchorFrame->Rect()) {
        // A point at x = -400 beside a room that begins at 0 is taken as 0, so the element lands
        // at the edge nearest to it.
        anchor.x = Within(anchor.x, room.x, room.Right());
        anchor.y = Within(anchor.y, room.y, room.Top());
    }
    return AlignElement(element, room, anchor, settings.margin, settings.padding, settings.preferredMode);
}

}  // namespace dawn

/*
 * Works out a rectangle's size, place and corners from its anchors, pivot and offsets. Anchors are
 * fractions of the parent's rectangle, and sizeDelta is what the size has beyond the span between
 * them. Without a parent rectangle that span counts as zero.
 */
#include "engine/scene/RectTransform.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

namespace dawn {

Vector2 RectTransform::ParentSize() const {
    // With equal anchors the span is zero whatever the parent's size, so the walk up is spared.
    if (anchorMin == anchorMax) return {};
    RectTransform* above = owner.Parent() ? owner.Parent()->Rect() : nullptr;
    return above ? above->Size() : Vector2{};
}

Vector2 RectTransform::AnchorPoint() const {
    RectTransform* above = owner.Parent() ? owner.Parent()->Rect() : nullptr;
    if (!above) return {};
    // Measured from the parent's pivot: both anchors at 1, a parent pivot of 0.5 and a width of
    // 200 give 100.
    return Scaled(anchorMin + Scaled(anchorMax - anchorMin, pivot) - above->pivot, above->Size());
}

void RectTransform::SetSize(Vector2 size) { sizeDelta = size - Scaled(anchorMax - anchorMin, ParentSize()); }

Rect RectTransform::LocalRect() const {
    Vector2 size = Size();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    dawn::Rect rect = LocalRect();
    return {owner.ToWorld({rect.x, rect.y, 0}), owner.ToWorld({rect.x, rect.Top(), 0}),
            owner.ToWorld({rect.Right(), rect.Top(), 0}), owner.ToWorld({rect.Right(), rect.y, 0})};
}

Rect RectTransform::WorldRect() const {
    auto corners = WorldCorners();
    // Mirroring can swap the opposite corners.
    return {std::min(corners[0].x, corners[2].x), std::min(corners[0].y, corners[2].y),
            std::abs(corners[2].x - corners[0].x), std::abs(corners[2].y - corners[0].y)};
}

void RectTransform::SetOffsetMin(Vector2 offset) {
    Vector2 moved = offset - OffsetMin();
    sizeDelta -= moved;
    // Keeps the opposite edge in place: with pivot 0.5, moving by 10 shrinks the size by 10 and
    // shifts the position by 5.
    anchoredPosition += Scaled(moved, Vector2{1, 1} - pivot);
}

void RectTransform::SetOffsetMax(Vector2 offset) {
    Vector2 moved = offset - OffsetMax();
    sizeDelta += moved;
    anchoredPosition += Scaled(moved, pivot);
}

void RectTransform::Stretch(float margin) {
    anchorMin = {0, 0};
    anchorMax = {1, 1};
    anchoredPosition = {};
    sizeDelta = {-2 * margin, -2 * margin};
}

}  // namespace dawn

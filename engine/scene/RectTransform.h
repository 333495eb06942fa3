#pragma once

#include <array>
#include <memory>

#include "engine/base/Math.h"

namespace dawn {

class Behaviour;
class SceneObject;
struct CanvasParts;

// The rectangle of an object on a canvas, laid out by its parent's. With the parent's size P:
//
//     size        = (anchorMax - anchorMin) * P + sizeDelta
//     pivot point = (anchorMin + (anchorMax - anchorMin) * pivot) * P + anchoredPosition
//
// Units are those of the 1080 x 2196 reference canvas, +y is up.
class RectTransform {
public:
    explicit RectTransform(SceneObject& owner) : owner(owner) {}

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vector2 anchoredPosition, sizeDelta{100, 100};

    Vector2 Size() const { return SizeIn(ParentSize()); }
    Vector2 SizeIn(Vector2 parentSize) const { return Scaled(anchorMax - anchorMin, parentSize) + sizeDelta; }
    // Keeps the anchors.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }
    // The rectangle around its own pivot point, which is (0, 0).
    dawn::Rect LocalRect() const;
    // Lower left, upper left, upper right, lower right, in the world.
    std::array<Vector3, 4> WorldCorners() const;
    // The rectangle between those corners, for objects that are not rotated.
    dawn::Rect WorldRect() const;

    // The distance of its lower left corner from the lower left anchor, and of its upper right from the upper right.
    Vector2 OffsetMin() const { return anchoredPosition - Scaled(sizeDelta, pivot); }
    Vector2 OffsetMax() const { return anchoredPosition + Scaled(sizeDelta, Vector2{1, 1} - pivot); }
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);

    // Fills the parent, less a margin.
    void Stretch(float margin = 0);

private:
    friend class SceneObject;
    friend void Destroy(Behaviour* behaviour);
    friend struct CanvasParts;
    static constexpr Vector2 Scaled(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    Vector2 ParentSize() const;
    // Where anchoredPosition (0, 0) lies, seen from the parent's pivot point.
    Vector2 AnchorPoint() const;

    SceneObject& owner;
    // What its canvas knows of its behaviours; forgotten when one comes or goes.
    std::shared_ptr<CanvasParts> parts;
};

}  // namespace dawn

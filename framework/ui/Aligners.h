#pragma once

#include "engine/base/Fields.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

// Places what explains a control next to it: bubbles, hints, small popups.
namespace dawn {

// The side of the control on which it goes.
#define ALIGN_MODES(X) X(Top, 0) X(Bottom, 1) X(Left, 2) X(Right, 3)
NAMED_ENUM(AlignMode, int32_t, ALIGN_MODES)

struct AlignSettings {
    AlignSettings() = default;
    explicit AlignSettings(const Behaviour& control, AlignMode preferredMode = AlignMode::Top);

    Handle<SceneObject> anchorFrame;  // the control
    Handle<SceneObject> masterFrame;  // stays inside; none for the safe area
    float margin = 20;                // kept free around the control
    float padding = 20;               // kept free within the master frame
    AlignMode preferredMode = AlignMode::Top;

    void Describe(Fields& fields);
};

// The room on each side of one rectangle within another.
struct RectOffset {
    float top = 0, bottom = 0, left = 0, right = 0;

    static RectOffset Between(const Rect& from, const Rect& to);
    // Gives that side where something of that size fits there, or else the first of those with most room.
    AlignMode ValidateAlignMode(AlignMode desiredMode, Vector2 size) const;
};

namespace AlignUtility {

// Where there is no frame to stay in.
constexpr Rect Everywhere{-250000, -250000, 500000, 500000};

// The point of an element that touches the control when it stands on that side...
Vector2 GetPivot(AlignMode side);
// ...and where it does so: on the control's edge, in line with `middle`.
Vector3 GetPosition(AlignMode side, const Rect& anchor, Vector2 middle);

// Puts it on the preferred side if it fits there, or else where most room is. Gives the side.
AlignMode AlignElement(SceneObject& element, const AlignSettings& settings);
// The rectangles are those of the world.
AlignMode AlignElement(SceneObject& element, Rect master, Rect anchor, float margin, float padding,
                       AlignMode preferred);

}  // namespace AlignUtility

// An element that places itself.
class IElementAligner {
public:
    virtual ~IElementAligner() = default;
    virtual void Align(const AlignSettings& settings) = 0;
};

}  // namespace dawn

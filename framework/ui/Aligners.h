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
    float padding = 20;               // and within the master frame
    AlignMode preferredMode = AlignMode::Top;

    void Describe(Fields& fields);
};

namespace AlignUtility {

// On the preferred side where it fits there, or else where most room is. Gives the side.
AlignMode AlignElement(SceneObject& element, const AlignSettings& settings);
// The same in the world's rectangles.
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

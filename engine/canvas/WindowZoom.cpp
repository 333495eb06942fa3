#include "engine/canvas/WindowZoom.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/WidePlace.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

// How far what lies on it looks over its upper edge.
static float HeightAbove(const SceneObject& window) {
    float above = 0;
    const float edge = window.Rect()->WorldRect().Top(), scale = window.WorldScale().y;
    for (size_t i = 0; i < window.ChildCount(); ++i) {
        const SceneObject& child = window.Child(i);
        if (child.IsActiveSelf() && child.Rect())
            above = std::max(above, (child.Rect()->WorldRect().Top() - edge) / scale);
    }
    return above;
}

// In steps, for a window whose content changes a little stays as it is.
void WindowZoom::Update() {
    constexpr Vector2 Free{120, 260};  // beside it and above
    const Vector2 room = Screen::Get().Size() - Free, size = Owner().Rect()->Size();
    const float above = WidePlace::IsWide() ? HeightAbove(Owner()) : 0;
    float scale = 1;
    for (const float step : {1.25f, 1.5f}) {
        if (WidePlace::IsWide() && size.x * step <= room.x && size.y * step <= room.y &&
            (size.y / 2 + above) * step <= Screen::Get().Size().y / 2)
            scale = step;
    }
    if (Owner().LocalScale().x != scale) Owner().SetLocalScale({scale, scale, 1});
}

}  // namespace dawn

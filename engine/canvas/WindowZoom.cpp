#include "engine/canvas/WindowZoom.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/WidePlace.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

// In steps, for a window whose content changes a little stays as it is.
void WindowZoom::Update() {
    constexpr Vector2 Free{120, 260};  // beside it and above
    const Vector2 room = Screen::Get().Size() - Free, size = Owner().Rect()->Size();
    float scale = 1;
    for (const float step : {1.25f, 1.5f}) {
        if (WidePlace::IsWide() && size.x * step <= room.x && size.y * step <= room.y) scale = step;
    }
    if (Owner().LocalScale().x != scale) Owner().SetLocalScale({scale, scale, 1});
}

}  // namespace dawn

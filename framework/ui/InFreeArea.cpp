#include "framework/ui/InFreeArea.h"

#include "engine/canvas/Canvas.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void InFreeArea::LateUpdate() {
    const Screen& screen = Screen::Get();
    if (!screen.IsWide() && !isBesideWindow) return;
    isBesideWindow = screen.IsWide();
    const Vector2 all = screen.Size();
    const Rect free = isBesideWindow ? screen.FreeArea() : Rect{-all.x / 2, -all.y / 2, all.x, all.y};
    RectTransform& rect = Owner().MakeRect();
    const Vector2 less = free.Size() - all;
    if (rect.sizeDelta == less && rect.anchoredPosition == free.Center()) return;
    rect.anchorMin = {0, 0};
    rect.anchorMax = {1, 1};
    rect.sizeDelta = less;
    rect.anchoredPosition = free.Center();
}

}  // namespace dawn

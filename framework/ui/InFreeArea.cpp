#include "framework/ui/InFreeArea.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void InFreeArea::Describe(Fields& fields) { FIELDS(isAround); }

void InFreeArea::LateUpdate() {
    const Screen& screen = Screen::Get();
    const bool isWide = screen.IsWide();
    // After a wide window it goes on measuring: what surrounds it finds its new size only later.
    wasEverWide |= isWide;
    if (!wasEverWide) return;
    const Vector2 size = screen.Size();
    const Rect all{-size.x / 2, -size.y / 2, size.x, size.y}, wanted = isWide && !isAround ? screen.FreeArea() : all;
    const SceneObject* parent = Owner().Parent();
    const Rect above = isAround && parent && parent->Rect() ? parent->Rect()->WorldRect() : all;
    RectTransform& rect = Owner().MakeRect();
    const Vector2 more = wanted.Size() - above.Size(), by = wanted.Center() - above.Center();
    if (rect.sizeDelta == more && rect.anchoredPosition == by) return;
    rect.anchorMin = {0, 0};
    rect.anchorMax = {1, 1};
    rect.sizeDelta = more;
    rect.anchoredPosition = by;
}

}  // namespace dawn

#include "framework/ui/Highlight.h"

#include "engine/canvas/Canvas.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// Tells the canvas of a highlight from one that the control has anyway.
class HighlightCanvas : public Canvas {};

void PlaceOnTop(SceneObject& control) { PlaceOnTop(control, UiManager::Get().LastSortingOrder() + 100); }

void PlaceOnTop(SceneObject& control, int order) {
    Canvas* canvas = control.Get<Canvas>();
    if (!canvas) canvas = &control.Add<HighlightCanvas>();
    canvas->overridesOrder = true;
    canvas->order = order;
}

void CancelPlaceOnTop(SceneObject& control) { Destroy(control.Get<HighlightCanvas>()); }

}  // namespace dawn

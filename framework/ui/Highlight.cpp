#include "framework/ui/Highlight.h"

#include "engine/canvas/Canvas.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// Tells the canvas of a highlight from one that the control has anyway.
class HighlightCanvas : public Canvas {};

// On a control that is lifted by a canvas of its own: how that was before.
class LiftedCanvas : public Behaviour {
public:
    bool overridesOrder = false;
    int order = 0, liftedTo = 0;
};

void PlaceOnTop(SceneObject& control) { PlaceOnTop(control, UiManager::Get().LastSortingOrder() + 100); }

void PlaceOnTop(SceneObject& control, int order) {
    Canvas* canvas = control.Get<Canvas>();
    if (!canvas) canvas = &control.Add<HighlightCanvas>();
    if (!As<HighlightCanvas>(canvas)) {
        const LiftedCanvas* already = control.Get<LiftedCanvas>();
        auto& lifted = control.GetOrAdd<LiftedCanvas>();
        if (!already) lifted.overridesOrder = canvas->overridesOrder;
        if (!already || canvas->order != lifted.liftedTo) lifted.order = canvas->order;
        lifted.liftedTo = order;
    }
    canvas->overridesOrder = true;
    canvas->order = order;
}

void CancelPlaceOnTop(SceneObject& control) {
    Destroy(control.Get<HighlightCanvas>());
    auto* lifted = control.Get<LiftedCanvas>();
    if (auto* canvas = lifted ? control.Get<Canvas>() : nullptr) {
        canvas->overridesOrder = lifted->overridesOrder;
        // A screen that was shown anew meanwhile has its place already.
        if (canvas->order == lifted->liftedTo) canvas->order = lifted->order;
    }
    Destroy(lifted);
}

}  // namespace dawn

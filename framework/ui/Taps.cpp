/*
 * Finds active objects by name and taps them. FindOnScreen goes through the open elements from the
 * last opened back, and then asks their folds. TapOn turns a find into a tap at a pixel, or else
 * calls a click handler in the world directly.
 */
#include "framework/ui/Taps.h"

#include "engine/canvas/Canvas.h"
#include "engine/input/Handlers.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "framework/ui/UiManager.h"

namespace dawn {

static SceneObject* FindBelow(SceneObject& root, std::string_view name) {
    SceneObject* found = nullptr;
    root.Walk([&](SceneObject& object) {
        if (!found && object.IsActive() && object.Name() == name) found = &object;
        return !found && object.IsActive();
    });
    return found;
}

SceneObject* FindOnScreen(std::string_view name) {
    const auto open = UiManager::Get().ActiveElements();
    for (auto element = open.rbegin(); element != open.rend(); ++element) {
        if (SceneObject* found = FindBelow((*element)->Owner(), name)) return found;
    }
    // Folds come after the plain search, since Unfold changes what is shown.
    for (const auto& element : open) {
        for (IFold* fold : element->Owner().GetAllHereAndBelow<IFold>()) {
            if (SceneObject* found = fold->Unfold(name)) return found;
        }
    }
    return nullptr;
}

bool TapOn(std::string_view name) {
    if (SceneObject* widget = FindOnScreen(name)) {
        // Unfolding may have just changed what is shown, so the layout is settled before the
        // middle is taken.
        Screen::Get().UpdateLayout();
        Input::Get().Tap(Screen::Get().ToPixel(widget->MakeRect().WorldRect().Center()));
        return true;
    }
    for (const Handle<Scene>& scene : World::Get().Scenes()) {
        for (const Handle<SceneObject>& root : scene->Roots()) {
            SceneObject* thing = FindBelow(*root, name);
            auto* handler = thing ? thing->GetHereOrBelow<IPointerClickHandler>() : nullptr;
            // A match without a handler ends the search below this root; the next root is tried.
            if (!handler) continue;
            PointerEvent click;
            handler->OnPointerClick(click);
            return true;
        }
    }
    return false;
}

}  // namespace dawn

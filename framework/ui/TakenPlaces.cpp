#include "framework/ui/TakenPlaces.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/frame/Frame.h"
#include "framework/ui/UiManager.h"

namespace dawn {

namespace {

// Where controls lie over the world, looked at now and then.
class TakenPlaces {
public:
    const std::vector<Rect>& Areas() {
        constexpr double Often = 0.5;
        const double now = Frame::Get().UnscaledTime();
        if (now >= nextLook) {
            nextLook = now + Often;
            Look();
        }
        return areas;
    }

private:
    void Look() {
        areas.clear();
        for (const Handle<UIElementBase>& element : UiManager::Get().ActiveElements()) {
            if (!element || !element->Info() || !element->Info()->allowOther) continue;
            Add<Control>(element->Owner());
            Add<CoversSigns>(element->Owner());
        }
    }
    template <class T>
    void Add(const SceneObject& element) {
        for (const T* part : element.GetAllHereAndBelow<T>()) {
            const SceneObject& object = part->Owner();
            if (part->IsActiveAndEnabled() && object.Rect() && !IsFaded(object))
                areas.push_back(object.Rect()->WorldRect());
        }
    }
    static bool IsFaded(const SceneObject& object) {
        for (const SceneObject* above = &object; above; above = above->Parent()) {
            const CanvasGroup* group = above->Get<CanvasGroup>();
            if (group && group->alpha < 0.5f) return true;
        }
        return false;
    }
    std::vector<Rect> areas;
    double nextLook = 0;
};

}  // namespace

bool LiesUnderControls(const Rect& area) {
    const std::vector<Rect>& taken = Frame::Get().Own<TakenPlaces>().Areas();
    return std::ranges::any_of(taken, [&](const Rect& place) { return place.Overlaps(area); });
}

}  // namespace dawn

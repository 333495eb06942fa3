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
    struct Area {
        Rect place;
        Handle<const SceneObject> object;
    };
    std::vector<Handle<CoversSigns>> words;

    const std::vector<Area>& Areas() {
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
            for (const Control* control : element->Owner().GetAllHereAndBelow<Control>()) Add(*control);
        }
        std::erase_if(words, [](const auto& one) { return !one || !one->IsActiveAndEnabled(); });
        for (const auto& one : words) Add(*one);
    }
    void Add(const Behaviour& part) {
        const SceneObject& object = part.Owner();
        if (part.IsActiveAndEnabled() && object.Rect() && !IsFaded(object))
            areas.push_back({object.Rect()->WorldRect(), &object});
    }
    static bool IsFaded(const SceneObject& object) {
        for (const SceneObject* above = &object; above; above = above->Parent()) {
            const CanvasGroup* group = above->Get<CanvasGroup>();
            if (group && group->alpha < 0.5f) return true;
        }
        return false;
    }
    std::vector<Area> areas;
    double nextLook = 0;
};

}  // namespace

void CoversSigns::OnEnable() {
    auto& words = Frame::Get().Own<TakenPlaces>().words;
    if (!std::ranges::count(words, this)) words.emplace_back(this);
}

bool LiesUnderControls(const Rect& area, const SceneObject* sign) {
    return std::ranges::any_of(Frame::Get().Own<TakenPlaces>().Areas(), [&](const auto& taken) {
        return taken.place.Overlaps(area) && !(sign && taken.object && taken.object->IsBelow(*sign));
    });
}

bool LiesUnderWords(Vector2 place, const SceneObject* cover) {
    const auto order = [](const SceneObject& object) {
        const Canvas* canvas = object.GetHereOrAbove<Canvas>();
        return canvas ? canvas->order : 0;
    };
    return std::ranges::any_of(Frame::Get().Own<TakenPlaces>().words, [&](const auto& one) {
        return one && one->IsActiveAndEnabled() && !(cover && order(one->Owner()) < order(*cover)) &&
               one->Owner().Rect()->WorldRect().Contains(place);
    });
}

}  // namespace dawn

#include "framework/ui/skins/SkinSwitcher.h"

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"
#include "framework/core/SceneExtensions.h"
#include "framework/ui/RegisterUi.h"
#include "framework/ui/skins/Shapes.h"

namespace dawn {

void SkinSwitcher::ActivateSkin(int index) {
    current = index;
    for (const Handle<ISkinReactor>& reactor : GetComponentsInHierarchyBelow<ISkinReactor, SkinSwitcher>(Owner())) {
        if (reactor) reactor->ActivateSkin(index);
    }
}

void SkinReactor::ActivateSkin(int index) {
    if (index >= 0 && static_cast<size_t>(index) < skins.size()) skins[static_cast<size_t>(index)].Apply(Owner());
}

void SkinReactor::Skin::Apply(SceneObject& object) const {
    if (isActive) object.SetActive(*isActive);
    if (alpha) object.GetOrAdd<CanvasGroup>().alpha = *alpha;
    if (position) object.MakeRect().anchoredPosition = *position;
    if (size) object.MakeRect().sizeDelta = *size;
    if (auto* button = object.Get<Button>(); button && isInteractable) button->SetInteractable(*isInteractable);
    auto* graphic = object.Get<Graphic>();
    if (graphic && color) graphic->color = *color;
    if (auto* image = As<Image>(graphic)) {
        if (look) image->look = look;
        if (sprite) image->sprite = sprite;
    }
    if (auto* label = As<Label>(graphic)) {
        if (text) label->SetText(text->Localize());
        if (textSize) label->size = *textSize;
    }
}

void SkinReactor::Skin::Describe(Fields& fields) {
    FIELDS(isActive, color, look, sprite, text, textSize, alpha, position, size, isInteractable);
}

void SkinReactor::Describe(Fields& fields) { FIELDS(skins); }

namespace {

// Gives the controls on its object more or less room: by skin, at the left, right, top and bottom. Others keep what
// there is.
class LayoutGroupSkinReactor : public Behaviour, public ISkinReactor {
public:
    struct Padding {
        float left = 0, right = 0, top = 0, bottom = 0;
        void Describe(Fields& fields) { FIELDS(left, right, top, bottom); }
    };
    std::vector<Padding> paddings;

    void ActivateSkin(int index) override {
        auto* group = Owner().Get<LayoutGroup>();
        if (!group || index < 0 || index >= static_cast<int>(paddings.size())) return;
        const Padding& room = paddings[static_cast<size_t>(index)];
        group->left = room.left, group->right = room.right, group->top = room.top, group->bottom = room.bottom;
    }
    void Describe(Fields& fields) override { FIELDS(paddings); }
};

}  // namespace

void RegisterSkins(Types& types) {
    types.Add<CircleGraphic>();
    types.Add<GradientGraphic>();
    types.Add<LayoutGroupSkinReactor>();
    types.Add<SkinReactor>();
    types.Add<SkinSwitcher>();
}

}  // namespace dawn

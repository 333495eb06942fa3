#include "framework/ui/SkinSwitcher.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Graphic.h"
#include "engine/scene/RectTransform.h"
#include "framework/core/SceneExtensions.h"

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

}  // namespace dawn

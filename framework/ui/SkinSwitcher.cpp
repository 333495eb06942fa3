#include "framework/ui/SkinSwitcher.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Graphic.h"
#include "framework/core/SceneExtensions.h"

namespace dawn {

void SkinSwitcher::ActivateSkin(int index) {
    current = index;
    for (const Handle<ISkinReactor>& reactor : GetComponentsInHierarchyBelow<ISkinReactor, SkinSwitcher>(Owner())) {
        if (reactor) reactor->ActivateSkin(index);
    }
}

void SkinReactor::ActivateSkin(int index) {
    if (index < 0 || static_cast<size_t>(index) >= skins.size()) return;
    const Skin& skin = skins[static_cast<size_t>(index)];
    if (skin.isActive) Owner().SetActive(*skin.isActive);
    auto* graphic = Owner().Get<Graphic>();
    if (graphic && skin.color) graphic->color = *skin.color;
    if (auto* image = As<Image>(graphic)) {
        if (skin.look) image->look = skin.look;
        if (skin.sprite) image->sprite = skin.sprite;
    }
    if (auto* label = As<Label>(graphic)) {
        if (skin.text) label->SetText(skin.text->Localize());
        if (skin.textSize) label->size = *skin.textSize;
    }
}

void SkinReactor::Skin::Describe(Fields& fields) {
    fields.Add("isActive", isActive);
    fields.Add("color", color);
    fields.Add("look", look);
    fields.Add("sprite", sprite);
    fields.Add("text", text);
    fields.Add("textSize", textSize);
}

void SkinReactor::Describe(Fields& fields) { fields.Add("skins", skins); }

}  // namespace dawn

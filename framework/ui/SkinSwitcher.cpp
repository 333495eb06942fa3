#include "framework/ui/SkinSwitcher.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Graphic.h"

namespace dawn {

void SkinSwitcher::ActivateSkin(int index) {
    current = index;
    std::vector<Handle<Behaviour>> reactors;
    Owner().Walk([&](SceneObject& object) {
        if (&object != &Owner() && object.Get<SkinSwitcher>()) return false;
        for (const Handle<Behaviour>& behaviour : object.Behaviours()) {
            if (As<ISkinReactor>(behaviour.Get())) reactors.push_back(behaviour);
        }
        return true;
    });
    for (const Handle<Behaviour>& reactor : reactors) {
        if (reactor) As<ISkinReactor>(reactor.Get())->ActivateSkin(index);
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

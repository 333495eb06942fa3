/*
 * Builds a layered icon from its config, one child object with its own image for each part, and
 * registers the types of the game's UI. Each Layer owns its object, so clearing the list also
 * removes the old pictures from the scene.
 */
#include "game/ui/CompositeIcon.h"

#include "engine/base/Types.h"
#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "game/ui/NoInternetPopup.h"
#include "game/ui/Triumph.h"
#include "game/ui/UiSounds.h"

namespace dawn {

void CompositeIconConfig::IconPart::Describe(Fields& fields) {
    FIELDS(sprite);
    FIELD(positionX, Between(0, 1));
    FIELD(positionY, Between(0, 1));
    // Scales can't be negative, so mirroring needs the reversed flag.
    FIELD(scaleX, AtLeast(0.1));
    FIELD(scaleY, AtLeast(0.1));
    FIELDS(reversed);
}

void CompositeIconConfig::Describe(Fields& fields) { FIELD(iconParts, AtLeast(1)); }

void CompositeIconPanel::OnShow(CompositeIconConfig& config) {
    layers.clear();
    for (const CompositeIconConfig::IconPart& part : config.iconParts) {
        auto layer = std::make_unique<Layer>();
        SceneObject& object = SceneObject::Create("layer", &Owner());
        // Keeps a layout on the owner from moving the layer away from its anchor.
        object.Add<LayoutElement>().ignored = true;
        RectTransform& rect = object.MakeRect();
        // Both anchors meet in one point: 0.25 and 0.5 put the layer a quarter along the width and
        // halfway up.
        rect.anchorMin = rect.anchorMax = {part.positionX, part.positionY};
        rect.anchoredPosition = {};
        // A negative width mirrors the sprite: 1.5 reversed becomes -1.5.
        object.SetLocalScale({part.reversed ? -part.scaleX : part.scaleX, part.scaleY, 1});
        layer->object = &object;
        layer->loader.image = &object.Add<Image>();
        layer->loader.LoadImmediate(part.sprite, true);
        layers.push_back(std::move(layer));
    }
}

void IconLabel::Describe(Fields& fields) { FIELDS(skinSwitcher); }

void RegisterGameUi(Types& types) {
    types.Add<TriumphView>();
    types.Add<CompositeIconConfig>();
    types.Add<TapSounds>();
    AddScreen<NoInternetPopup>(types, Screens::NoInternetPopup, {.allowOther = true, .closesOnBack = true});
}

}  // namespace dawn

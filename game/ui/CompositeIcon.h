#pragma once

#include "engine/content/Asset.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/skins/SkinSwitcher.h"

namespace dawn {

class Types;

// A picture in layers, the last one on top. Places and sizes are shares: of the whole, and of each sprite's own size.
class CompositeIconConfig : public Asset {
public:
    struct IconPart {
        SpriteSource sprite;
        float positionX = 0.5f, positionY = 0.5f, scaleX = 1, scaleY = 1;
        bool reversed = false;

        void Describe(Fields& fields);
    };
    std::vector<IconPart> iconParts;

    void Describe(Fields& fields) override;
};

class CompositeIconPanel : public UIElement<CompositeIconConfig> {
protected:
    void OnShow(CompositeIconConfig& config) override;
    void OnHide() override { layers.clear(); }

private:
    struct Layer {
        Handle<SceneObject> object;
        SpriteLoader loader;
        ~Layer() { Destroy(object); }
    };
    std::vector<std::unique_ptr<Layer>> layers;
};

// Marks a product with a badge.
#define ICON_LABEL_TYPES(X) X(None, 0) X(Highlighted, 1) X(OneDay, 2)
NAMED_ENUM(IconLabelType, int32_t, ICON_LABEL_TYPES)

class IconLabel : public UIElement<IconLabelType> {
public:
    Handle<SkinSwitcher> skinSwitcher;

    void Describe(Fields& fields) override;

protected:
    void OnShow(IconLabelType type) override { skinSwitcher->ActivateSkin(static_cast<int>(type)); }
};

void RegisterGameUi(Types& types);

}  // namespace dawn

#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "game/modules/Module.h"

namespace dawn {

// The way from the canteen to the kitchen's book.
class KitchenPanel : public UIElement<ModuleController> {
public:
    Handle<Button> alchemyButton;
    Handle<SceneObject> hasFuelPoint;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

}  // namespace dawn

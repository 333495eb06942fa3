#pragma once

#include "framework/ui/values/ProgressBar.h"
#include "game/modules/Module.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// Explains a resource as everywhere else, but without a way to the module that the player looks at already.
BubbleData ResourceBubble(const IResourceSkin* resource, const ModuleController& shown);

// Shows what a module makes, takes and gives, in small figures.
class ModuleStatsPanel : public UIElement<ModuleController> {
public:
    std::vector<Handle<FigurePanel>> figures;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;

private:
    void Update(const std::vector<Figure>& shown);
};

// Shows the store of water or oil.
class StoragePanel : public UIElement<ModuleController> {
public:
    Handle<ProgressBar> progress;
    Handle<Label> progressText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

}  // namespace dawn

#pragma once

#include "framework/ui/lists/PanelsLayout.h"
#include "game/screens/city/HeatPanels.h"
#include "game/ui/ResourcePanels.h"

// What only the generator's screens show.
namespace dawn {

// Modules that the generator's next level lets the player build or improve.
struct UnlockedModuleInfo {
    Handle<ModuleController> module;
    bool isNew = false;
    int count = 1;  // how many alike modules there are
};
std::vector<UnlockedModuleInfo> UnlockedByMainModule();

class UnlockedModuleInfoPanel : public UIElement<UnlockedModuleInfo> {
public:
    SpriteLoader previewIcon;
    Handle<Label> nameText, newText;
    Handle<FigurePanel> product;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const UnlockedModuleInfo& unlocked) override;
};

// Shows what else the next level brings: how much more it burns, and how much better it cools, or else how much more
// power it has.
class UnlockedByMainModulePanel : public UIElement<MainModuleController> {
public:
    Handle<Label> titleText;
    Handle<FigurePanel> consumption, cooling;
    Handle<CoolnessPanel> nextCoolness;
    Handle<PanelsGrid<UnlockedModuleInfoPanel>> layout;

    void Describe(Fields& fields) override;

protected:
    void OnShow(MainModuleController& generator) override;
};

}  // namespace dawn

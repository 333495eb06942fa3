#pragma once

#include "framework/ui/buttons/RadioButtons.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "game/screens/city/AttentionIndicator.h"
#include "game/screens/city/PremiumAdvPanel.h"
#include "game/screens/modules/WorkersPanel.h"

namespace dawn {

// Shows a module with what it looks like, what it makes and who works there.
class ModuleManagementPanel : public UIElement<WorkModuleController> {
public:
    SpriteLoader previewIcon, productionIcon;
    Handle<Label> nameText, workerNameText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(WorkModuleController& module) override;
};

class ModuleWorkerManagementPanel : public ModuleManagementPanel {
public:
    Handle<Label> workersAmountText;
    Handle<ModuleWorkersPanel> workersPanel;
    void Describe(Fields& fields) override;

protected:
    void OnShow(WorkModuleController& module) override;
    std::vector<Handle<UIElementBase>> Children() const override { return {workersPanel}; }
};

class ModuleExtraWorkManagementPanel : public ModuleManagementPanel {
public:
    Handle<ModuleExtraWorkPanel> extraWorkPanel;
    void Describe(Fields& fields) override;

protected:
    std::vector<Handle<UIElementBase>> Children() const override { return {extraWorkPanel}; }
};

// Lists all who work in the city, module by module; on the other tab, where there is such work,
// which modules work through the night.
class CenterManagementScreen : public UIElement<> {
public:
    Handle<Label> workingAmount, pendingAmount, unassignedAmount;
    Handle<Label> premiumEffectText;  // says what a subscriber's city has of it
    Handle<PremiumAdvPanel> premiumAdvPanel;
    Handle<TabsPanel> tabs;
    Handle<PanelsLayout<ModuleWorkerManagementPanel>> moduleManagement;
    Handle<PanelsLayout<ModuleExtraWorkManagementPanel>> extraWork;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void CountWorkers();
    void UpdateLayout();
    void ShowPanels(int selectedIndex);

    std::vector<WorkModuleController*> workModules, extraWorkModules;
    Lifetime counting;
};

// Waits while somebody could still be given a place to work.
struct CenterManagementIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

}  // namespace dawn

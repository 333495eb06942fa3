#pragma once

#include "game/quests/QuestHelper.h"
#include "game/screens/modules/ConstructionPanels.h"
#include "game/screens/modules/GeneratorPanels.h"
#include "game/screens/modules/KitchenPanel.h"
#include "game/screens/modules/ManagerPanel.h"
#include "game/screens/modules/NuancesPanel.h"
#include "game/screens/modules/PropertyPanel.h"
#include "game/screens/modules/ResidentsPanels.h"
#include "game/screens/modules/StatPanels.h"
#include "game/screens/modules/WorkersPanel.h"
#include "game/screens/totems/TotemPanels.h"

// The screens that open when the player taps a module in the city. The city can be seen above them.
namespace dawn {

class Types;

class ModuleHeaderPanel : public UIElement<ModuleController> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, levelText;
    Handle<ProgressBar> progress;  // to the module's next level
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

// The base of all screens of modules.
class ModuleScreen : public UIElement<ModuleController>, public IQuestHelper {
public:
    ModuleController* Module() const { return Context().Get<ModuleController>(); }

    void Describe(Fields& fields) override;
    void ShowHelper(QuestContext context) override;

protected:
    void OnShow(ModuleController& module) override;
    void OnHide() override;
    std::vector<Handle<UIElementBase>> Children() const override { return {header, manager}; }
    // The control where that is done, if this screen has it.
    virtual Behaviour* ControlFor(QuestContext context) const;

    Handle<ModuleHeaderPanel> header;
    Handle<ModuleManagerPanel> manager;
};

// The screen that builds a module, and later brings it to its next level.
class ModuleScreen_NotBuilt : public ModuleScreen {
public:
    Handle<Label> description;
    Handle<FigurePanel> product;                        // shown for a new hall
    Handle<UnlockedByMainModulePanel> unlockedModules;  // shown for the generator
    Handle<ModuleConstructionPanel> constructionPanel;
    Handle<ModuleUnderConstructionPanel> underConstructionPanel;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
    Behaviour* ControlFor(QuestContext context) const override;
};
// The generator has the same screen, but under an id of its own.
class MainModuleUpgradeScreen : public ModuleScreen_NotBuilt {};

class ModuleScreen_Built : public ModuleScreen {
public:
    Handle<Button> previousButton, nextButton;  // these lead to the neighbouring modules
    Handle<ModuleStatsPanel> stats;
    Handle<KitchenPanel> kitchen;
    Handle<StoragePanel> storage;
    std::vector<Handle<ModulePropertyPanel>> properties;
    Handle<ModuleWorkersPanel> workers;
    Handle<DormPanel> dorm;
    Handle<ModuleExtraWorkPanel> extraWork;
    Handle<ModuleNuancesPanel> nuances;
    Handle<TotemsModulePanel> totemsPanel;
    Handle<Button> moduleUpgrade;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow(ModuleController& module) override;
    void OnHide() override;
    std::vector<Handle<UIElementBase>> Children() const override;
    Behaviour* ControlFor(QuestContext context) const override;

private:
    void ShowNeighbour(ModuleController* neighbour);
    void ShowUpgradeButton(ModuleController& module);
};

// The screen of the generator.
class ModuleScreen_Oil_Built : public ModuleScreen_Built {
public:
    Handle<ModuleVentPanel> vent;
    Handle<ModuleTemperaturePanel> temperature;
    Handle<Button> skinsButton;  // shown where there are skins

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
    std::vector<Handle<UIElementBase>> Children() const override;
};

void RegisterModuleScreens(Types& types);
// The steps by which scenarios use these screens.
void RegisterModuleSteps(Types& types);

}  // namespace dawn

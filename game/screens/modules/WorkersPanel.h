#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "game/modules/WorkModule.h"

// The panels that show who works and lives in a module.
namespace dawn {

// A workstation, and who has it.
struct WorkerInModule {
    std::shared_ptr<WorkstationSlot> slot;
    Handle<IVirodaAgent> worker;
};

class WorkerInModulePanel : public UIElement<WorkerInModule> {
public:
    SpriteLoader icon;
    Handle<Label> requiredLevel;  // the level that the hero needs, while the workstation is locked

    void Describe(Fields& fields) override;

protected:
    void OnShow(const WorkerInModule& place) override;
};

// Gives the module's workstations to survivors, and takes them back.
class ModuleWorkersPanel : public UIElement<ModuleController> {
public:
    Handle<Label> titleText;
    std::vector<Handle<WorkerInModulePanel>> workers;
    Handle<Button> resignButton, assignButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;

private:
    void UpdateInfo(WorkModuleController& module);
};

// Lets a module work through the night.
class ModuleExtraWorkPanel : public UIElement<ModuleController> {
public:
    Handle<Toggle> extraWorkToggle;
    Handle<Label> stateText;

    // False in the first city, where newcomers have enough to learn.
    static bool IsFor(const WorkModuleController& module);
    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

}  // namespace dawn

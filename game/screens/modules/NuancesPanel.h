#pragma once

#include "framework/ui/values/ProgressBar.h"
#include "game/modules/CanteenModule.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// Says in a few words what is special about a module; a tap tells more. Canteens, hospitals and watchtowers have such
// things.
class ModuleNuancesPanel : public UIElement<ModuleController> {
public:
    SpriteLoader icon;
    Handle<Label> titleText, info;
    Handle<Button> moreButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;

private:
    bool ShowKitchen(CanteenModuleController& kitchen);
};

// A kind of meal, and the level of the cook that it takes.
struct DinnerOption {
    CanteenDinnerSettings::Info dinner;
    Currency meal = Currency::MealTier1;
    bool isLocked = false;
};

class DinnerOptionPanel : public UIElement<DinnerOption> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, valueText, lockedInfo;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const DinnerOption& option) override;
};

// The meals of a canteen: the better its cook, the better they are.
class KitchenNuancesPopup : public UIElement<CanteenModuleController> {
public:
    SpriteLoader managerPicture;
    Handle<Label> managerLevelValue;
    Handle<ProgressBar> levelProgress;  // shows the way to the best meal
    Handle<Label> managerLevelProgressValue;
    Handle<Label> tipText;  // says what a meal takes, or where the cook is
    std::vector<Handle<DinnerOptionPanel>> dinnerOptions;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CanteenModuleController& kitchen) override;
};

}  // namespace dawn

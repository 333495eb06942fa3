#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/modules/MainModule.h"
#include "game/ui/ResourcePanels.h"

// What only the generator's screens show.
namespace dawn {

// How hot the city is.
class ModuleTemperaturePanel : public UIElement<MainModuleController> {
public:
    Handle<ProgressBar> temperatureBar;
    Handle<Label> currentTemperature, temperatureAdvice;
    Gradient gradient;  // of the bar, from comfortable to the hottest

    void Describe(Fields& fields) override;

protected:
    void OnShow(MainModuleController& generator) override;

private:
    void UpdateInfo(const MainModuleController& generator);
};

// The switch, and a fan that turns while it is on.
class ModuleVentPanel : public UIElement<MainModuleController> {
public:
    Handle<Image> ventImage;
    Handle<Toggle> activeToggle;
    AudioClipPlayback activeOnSound, activeOffSound;
    float normalSpeed = 220;  // in degrees a second
    float transitionDuration = 1.2f;

    void Describe(Fields& fields) override;

protected:
    void OnShow(MainModuleController& generator) override;

private:
    void ToggleActive(MainModuleController& generator);
    float currentSpeed = 0;
};

// Modules that the generator's next level lets the player build or improve.
struct UnlockedModuleInfo {
    Handle<ModuleController> module;
    bool isNew = false;
    int count = 1;  // alike
};
std::vector<UnlockedModuleInfo> UnlockedByMainModule();

class UnlockedModuleInfoPanel : public UIElement<UnlockedModuleInfo> {
public:
    SpriteLoader previewIcon;
    Handle<Label> nameText, newText;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const UnlockedModuleInfo& unlocked) override;
};

// What else the next level brings: how much more water it drinks, and how much better it cools.
class UnlockedByMainModulePanel : public UIElement<MainModuleController> {
public:
    Handle<Label> titleText;
    Handle<FigurePanel> consumption, cooling;
    Handle<PanelsGrid<UnlockedModuleInfoPanel>> layout;

    void Describe(Fields& fields) override;

protected:
    void OnShow(MainModuleController& generator) override;
};

}  // namespace dawn

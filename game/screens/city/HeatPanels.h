#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/modules/MainModule.h"

// How hot the city is, and what the generator does about it.
namespace dawn {

// How well the generator cools: a picture for each step, and a number for more than there is room for.
class CoolnessPanel : public UIElement<MainModuleController> {
public:
    bool showNextLevel = false;
    std::vector<Handle<Image>> icons;
    Handle<Label> moreText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(MainModuleController& generator) override;
};

// How hot the city is.
class ModuleTemperaturePanel : public UIElement<MainModuleController> {
public:
    Handle<ProgressBar> temperatureBar;
    Handle<Label> currentTemperature, temperatureAdvice;
    Handle<CoolnessPanel> coolness;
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

// Tells all about the heat at a glance, with the water that cooling takes. Its buttons lead to where both come from.
class CityHeatPanel : public UIElement<> {
public:
    Handle<ModuleVentPanel> vent;
    Handle<ModuleTemperaturePanel> temperature;
    Handle<ProgressBar> waterProgress;
    Handle<Label> waterAmountText, waterConsumptionText;
    Handle<Button> generatorButton, waterButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn

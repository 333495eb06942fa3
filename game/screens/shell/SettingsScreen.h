#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"

namespace dawn {

class SettingsScreen : public UIElement<> {
public:
    Handle<Toggle> musicToggle, soundsToggle, temperatureToggle;
    Handle<Dropdown> languageDropdown;
    Handle<Label> versionText;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
};

}  // namespace dawn

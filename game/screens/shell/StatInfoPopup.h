#pragma once

#include "framework/assets/SpriteLoader.h"
#include "framework/ui/ProgressBar.h"
#include "framework/ui/RadioButtons.h"
#include "game/modules/Agent.h"

namespace dawn {

// What a need is about, and how well the city meets it.
class StatInfoPanel : public UIElement<StatType> {
public:
    SpriteLoader icon;
    Handle<Label> name, descriptionText, percentText;
    Handle<ProgressBar> progressBar;

    void Describe(Fields& fields) override;

protected:
    void OnShow(StatType need) override;
};

// The needs of the survivors. Shown with the number of one, it begins with that.
class StatInfoPopup : public UIElement<> {
public:
    Handle<RadioButtonsGroup> tabs;
    Handle<StatInfoPanel> panel;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn

#pragma once

#include "framework/assets/SpriteLoader.h"
#include "framework/ui/PanelsLayout.h"
#include "framework/ui/ProgressBar.h"
#include "framework/ui/RadioButtons.h"
#include "framework/ui/SkinSwitcher.h"
#include "game/modules/Agent.h"
#include "game/screens/city/PremiumAdvPanel.h"
#include "game/survivors/Happiness.h"

namespace dawn {

// A mood, and how much more or less survivors make in it.
class HappyRangePanel : public UIElement<HappyRangeData> {
public:
    SpriteLoader icon;
    Handle<Label> productionText;
    Handle<SkinSwitcher> skin;  // 1: as it is now

    void Describe(Fields& fields) override;

protected:
    void OnShow(const HappyRangeData& range) override;
};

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
    Handle<PanelsLayout<HappyRangePanel>> moods;
    Handle<PremiumAdvPanel> premiumPanel;
    Handle<RadioButtonsGroup> tabs;
    Handle<StatInfoPanel> panel;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn

#pragma once

#include "framework/assets/SpriteLoader.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/lists/TabScroll.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/modules/IVirodaAgent.h"
#include "game/screens/city/PremiumAdvPanel.h"
#include "game/survivors/Happiness.h"

namespace dawn {

// A mood, and how much more or less survivors make in it.
class HappyRangePanel : public UIElement<HappyRangeData> {
public:
    SpriteLoader icon;
    Handle<Label> productionText;
    Handle<SkinSwitcher> skin;  // 1: the present mood

    void Describe(Fields& fields) override;

protected:
    void OnShow(const HappyRangeData& range) override;
};

// Says what it means when a need is met so far.
struct NeedLevel {
    SpriteSource icon;
    float value = 1;
    LocalizableText text;
    void Describe(Fields& fields);
};
class NeedLevelPanel : public UIElement<NeedLevel> {
public:
    SpriteLoader icon;
    Handle<ProgressBar> progressBar;
    Handle<Label> text;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const NeedLevel& level) override;
};

// What a need is about, and how well the city meets it.
class StatInfoPanel : public UIElement<StatType> {
public:
    SpriteLoader icon;
    Handle<Label> name, descriptionText, percentText;
    Handle<ProgressBar> progressBar;
    Handle<PanelsLayout<NeedLevelPanel>> bars;
    std::vector<NeedLevel> levels;

    void Describe(Fields& fields) override;

protected:
    void OnShow(StatType need) override;
};

// The needs of the survivors, a page each. Shown with the number of one, it begins with that.
class StatInfoPopup : public UIElement<> {
public:
    Handle<PanelsLayout<HappyRangePanel>> moods;
    Handle<PremiumAdvPanel> premiumPanel;
    Handle<SceneObject> subscribedState;  // shown in its place to those who have the subscription
    Handle<RadioButtonsGroup> tabs;
    Handle<PanelsLayout<StatInfoPanel>> panels;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;

private:
    TabScroll* scroll = nullptr;
};

// In the city of an event people lack nothing, and there are only their moods.
class StatInfoEventScreen : public UIElement<> {
public:
    Handle<PanelsLayout<HappyRangePanel>> moods;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn

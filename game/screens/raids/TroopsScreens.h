#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/screens/raids/BarScreens.h"

// One kind of troops at a time: what they can do, their training and their level.
namespace dawn {

struct TroopsTabChosen {
    TroopsType type;
};
class RaidTroopsTab : public UIElement<TroopsProduction>, public IPointerClickHandler {
public:
    Handle<TroopsMiniPanel> picture;
    Handle<Label> power;
    Handle<TroopsUpgradeIndicator> upgradeIndicator;
    Handle<SkinSwitcher> skinSwitcher;  // 1: chosen

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(TroopsProduction& production) override;
};

// Shows what troops can do, and next to it what they could on the next level.
struct TroopsStat {
    TroopsProduction* production;
    TroopsStatType type;
    bool withNextLevel;
};
class TroopsStatPanel : public UIElement<TroopsStat> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, currentValue, nextValue;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TroopsStat& stat) override;
};

// Shows a batch: its size and price, its progress, or that it is ready.
class TroopsProductionPanel : public UIElement<TroopsProduction> {
public:
    Handle<SkinSwitcher> skinSwitcher;  // the state's number
    Handle<Label> amountText, powerText;
    Handle<Button> minusButton, plusButton;
    Handle<Slider> slider;
    Handle<Label> trainingTimer;
    Handle<ProgressBar> progressBar;
    Handle<TimerText> progressTimer;
    Handle<ClanSupportRequestPanel> supportPanel;
    Handle<PriceButton> productionButton, speedUpButton;
    Handle<Button> collectButton;
    LocalizableText selectedText{"{raids.batch}"}, progressText{"{raids.inTraining}"}, finishedText{"{raids.ready}"};
    void Describe(Fields& fields) override;

protected:
    void OnShow(TroopsProduction& production) override;

private:
    void Update(TroopsProduction& production);
    void ShowSpeedUp(TroopsProduction& production);
    void Select(TroopsProduction& production, int amount);
    Lifetime progress;
    int speedUpPrice = -1;
};

class RaidTroopsScreen : public UIElement<TroopsType>, public IHierarchyHandler<TroopsTabChosen> {
public:
    std::vector<Handle<RaidTroopsTab>> tabs;  // one for each kind
    SpriteLoader picture;
    Handle<Label> titleText, ownedText;
    Handle<TroopsLevelPanel> levelIcon;
    Handle<Label> levelText;
    std::vector<Handle<TroopsMiniPanel>> kinds;  // these, those whom they drive away, and those who drive them away
    Handle<PanelsLayout<TroopsStatPanel>> stats;
    Handle<TroopsProductionPanel> productionPanel;
    Handle<Button> upgradeButton;
    Handle<TroopsUpgradeIndicator> upgradeIndicator;

    void OnMessage(const TroopsTabChosen& chosen) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(TroopsType type) override;
};

// Shows the next level, and what it costs.
class TroopsUpgradePopup : public UIElement<TroopsType> {
public:
    Handle<Label> titleText, tierText;
    SpriteLoader picture;
    Handle<PanelsLayout<TroopsStatPanel>> stats;
    Handle<PanelsLayout<RequiredResourcePanel>> costs;
    Handle<Button> levelButton;
    AudioClipPlayback upgradeSound;
    void Describe(Fields& fields) override;

protected:
    void OnShow(TroopsType type) override;

private:
    void UpdateInfo(TroopsProduction& production);
    Lifetime level;
};

void RegisterTroopsScreens(Types& types);

}  // namespace dawn

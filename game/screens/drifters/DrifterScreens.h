#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/drifters/DrifterExchanges.h"
#include "game/screens/drifters/ExchangePanels.h"

namespace dawn {

// Shows how well a drifter knows the player, and what the next step brings.
class DrifterRelationshipPanel : public UIElement<DrifterController> {
public:
    Handle<Label> levelText, progressText, finalLevelState;
    Handle<ProgressBar> progressBar;
    Handle<RewardPanel> reward;

    bool IsProgressVisible() const { return required > 0; }
    // Counts one exchange more than the panel was shown with.
    void IncreaseByOne();
    void Describe(Fields& fields) override;

protected:
    void OnShow(DrifterController& drifter) override;

private:
    void Refresh(bool animated);
    int completed = 0, required = 0;
};

// ---- what drifters may bring ----

class DrifterRewardTip : public UIElement<DrifterRewardTipData> {
public:
    SpriteLoader icon;
    Handle<Label> title, chance;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const DrifterRewardTipData& tip) override;
};
class DrifterRewardSetPanel : public UIElement<DrifterRewardSetData> {
public:
    SpriteLoader legendIcon;
    Handle<Label> legendText;
    Handle<PanelsGrid<DrifterRewardTip>> rewards;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const DrifterRewardSetData& set) override;
};
class DrifterRewardTipsPopup : public UIElement<DrifterController> {
public:
    Handle<PanelsLayout<DrifterRewardSetPanel>> sets;
    void Describe(Fields& fields) override { FIELDS(sets); }

protected:
    void OnShow(DrifterController& drifter) override { sets->ShowAll(drifter.Exchange().RewardsData()); }
};
// Opens the list of what a drifter may bring. It hides for one who says nothing of that.
class DrifterTipsInvoker : public UIElement<DrifterController> {
public:
    Handle<Button> button;
    void Describe(Fields& fields) override { FIELDS(button); }

protected:
    void OnShow(DrifterController& drifter) override;
};

// ---- all drifters ----

class DrifterPanel : public UIElement<DrifterController> {
public:
    SpriteLoader picture;
    Handle<Label> title, description;
    Handle<DrifterRelationshipPanel> relationshipPanel;
    Handle<DrifterTipsInvoker> tipsInvoker;
    Handle<Button> tradeButton;
    Handle<SkinSwitcher> skinSwitcher;  // 0 in the city, 1 known, 2 never seen
    void Describe(Fields& fields) override;

protected:
    void OnShow(DrifterController& drifter) override;
};

class DrifterScreen : public UIElement<> {
public:
    Handle<PanelsLayout<DrifterPanel>> layout;
    void Describe(Fields& fields) override { FIELDS(layout); }

protected:
    void OnShow() override;
};

// ---- a drifter who is in the city ----

// The drifter stays while this popup is open.
class DrifterPopup : public UIElement<DrifterController>,
                     public IHierarchyHandler<HideIntentionMessage>,
                     public IBackButtonHandler {
public:
    SpriteLoader picture;
    Handle<Label> title, phraseText;
    Handle<DrifterRelationshipPanel> relationshipPanel;
    Handle<DrifterTipsInvoker> tipsInvoker;
    Handle<FreeDrifterExchangeModePanel> freePanel;
    Handle<TradeDrifterModePanel> tradePanel;
    Handle<RouletteExchangeDrifterModePanel> roulettePanel;
    AudioClipPlayback rewardSound;
    float relationshipStartIncreasingDelay = 1, relationshipIncreaseTime = 0.6f;

    void OnMessage(const HideIntentionMessage& message) override;
    void OnBackButton() override { OnMessage({}); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(DrifterController& shown) override;
    void OnHide() override;

private:
    void ShowRewards();
    Handle<DrifterController> drifter;
    std::shared_ptr<IReward> exchangeReward, relationshipReward;  // these have not been shown yet
};

}  // namespace dawn

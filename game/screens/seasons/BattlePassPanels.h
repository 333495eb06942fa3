#pragma once

#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/seasons/BattlePass.h"
#include "game/ui/ResourcePanels.h"

// The season's pass: a ladder, with a reward for everybody on one side and one for the premium on the other.
namespace dawn {

struct BattlePassSide {
    std::shared_ptr<BattlePassLevel> level;
    bool isPremium = false;
};
class BattlePassSidePanel : public UIElement<BattlePassSide> {
public:
    Handle<RewardLayout> rewards;
    Handle<Button> claimButton;
    Handle<SkinSwitcher> skin;  // 0 claimed, 1 to claim, 2 locked
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BattlePassSide& side) override;
};

class BattlePassLevelPanel : public UIElement<BattlePassLevel> {
public:
    Handle<Label> levelText;
    Handle<ProgressBar> progress;      // from this level to the next
    Handle<ProgressBar> prevProgress;  // fills on the way to the first level, which has none before it
    Handle<BattlePassSidePanel> common, premium;
    Handle<SkinSwitcher> levelSwitcher;  // 0 reached, 1 ahead, 2 reached with the premium
    void Describe(Fields& fields) override;

protected:
    void OnShow(BattlePassLevel& level) override;
};

// Shows how far the player is on the pass, also beside the board.
class BattlePassProgressPanel : public UIElement<> {
public:
    Handle<Image> icon;  // points fly to this picture
    Handle<Label> levelText, pointsText;
    Handle<ProgressBar> progressBar;
    Handle<TimerText> timerText;
    Handle<BubbleInvoker> resourceBubbleInvoker;  // says where points come from
    Handle<SkinSwitcher> skinSwitcher;            // 1 with the premium
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Refresh();
};

class BattlePassPanel : public UIElement<> {
public:
    Handle<BattlePassProgressPanel> progressPanel;
    Handle<Button> buyPremiumButton;
    Handle<PanelsLayout<BattlePassLevelPanel>> levelsLayout;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
};

// A kind of reward, and how much of it the premium gives in all.
struct SummedReward {
    std::shared_ptr<IRewardInfo> reward;
    BigNumber amount;
};
class BattlePassRewardPanel : public UIElement<SummedReward> {
public:
    Handle<RewardPanel> rewardPanel;
    Handle<Label> amountText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const SummedReward& summed) override;
};

// Sells the premium. The popup closes by itself when that is bought.
class BattlePassBuyPremiumPopup : public UIElement<> {
public:
    Handle<PanelsGrid<BattlePassRewardPanel>> rewardLayout;
    Handle<TimerText> timerText;
    Handle<PurchaseButton> buyButton;
    Handle<BattlePassPremiumPurchaseConfig> buyConfig;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn

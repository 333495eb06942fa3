#pragma once

#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "game/offers/CumulativeAds.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/AdsButton.h"

namespace dawn {

// Shows how many videos the player has watched, and what the next ones bring beside their own rewards. An AdsButton
// that knows it lets it show its progress first.
class CumulativeAdsPanel : public UIElement<>, public ICumulativeAdsPanel {
public:
    Handle<TimerText> timer;
    Handle<RewardPanel> middleReward, finalReward;
    Handle<Image> middleRewardCheckmark, finalRewardCheckmark;
    Handle<ProgressBar> progressBar;
    Handle<Label> progressText;
    float progressWithoutRewardTime = 0.8f, progressWithRewardTime = 1, rewardItselfAnimationTime = 0.8f;

    void OnAdRewardReadyToClaim(AdsButton& button, Callback<void()> callback) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override { cache.reset(); }

private:
    void SetData(const CumulativeAdsData& data);
    void ShowReward();

    std::optional<CumulativeAdsData> cache;  // the data that are shown
};

}  // namespace dawn

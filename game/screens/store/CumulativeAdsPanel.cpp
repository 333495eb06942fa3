/*
 * Shows progress towards a middle and a final reward for watched ads, and holds back each step
 * forward until the button asks for it. The cache is the state on screen, which may lag behind the
 * controller's. OnAdRewardReadyToClaim catches up, waits for the bar, then lets ShowReward present
 * what was earned.
 */
#include "game/screens/store/CumulativeAdsPanel.h"

#include "engine/frame/Frame.h"
#include "engine/text/Format.h"

namespace dawn {

void CumulativeAdsPanel::OnShow() {
    auto* ads = CumulativeAdsController::Get();
    Owner().SetActive(ads != nullptr);
    if (!ads) return;
    middleReward->Show(ads->MiddleReward().AsRewardInfo());
    finalReward->Show(ads->FinalReward().AsRewardInfo());
    timer->Follow(showing, [ads] { return ads->Data()->timer; });
    SetData(ads->Data());
    // One more is shown when the button says so; a new period at once.
    ads->Data().Changes().Subscribe(showing, [this](const CumulativeAdsData& data) {
        // Only a fall in the count, as when a period starts over, is drawn here. A rise waits for
        // OnAdRewardReadyToClaim, which would find nothing new if the cache had moved already.
        if (data.adsWatched < cache->adsWatched) SetData(data);
    });
}

void CumulativeAdsPanel::SetData(const CumulativeAdsData& data) {
    cache = data;
    progressBar->SetValue(static_cast<float>(data.adsWatched) / static_cast<float>(data.adsTotal), true);
    progressText->SetText(Format("{0}/{1}", data.adsWatched, data.adsTotal));
    middleRewardCheckmark->Owner().SetActive(data.adsWatched >= data.adsTotal / 2);
    finalRewardCheckmark->Owner().SetActive(data.adsWatched >= data.adsTotal);
}

void CumulativeAdsPanel::OnAdRewardReadyToClaim(AdsButton&, Callback<void()> callback) {
    const auto* ads = CumulativeAdsController::Get();
    // With no progress left to show, the button goes on without waiting.
    if (!cache || !ads || ads->Data()->adsWatched == cache->adsWatched) {
        if (callback) callback();
        return;
    }
    SetData(ads->Data());
    const bool isAny = ads->IsAnyToShow();
    const float delay = isAny ? progressWithRewardTime : progressWithoutRewardTime;
    const float more = isAny ? rewardItselfAnimationTime : 0;
    Frame::Get().After(showing, delay, [this] { ShowReward(); }, TimeKind::Unscaled);
    // With the default times the callback comes after 1 + 0.8 seconds if there is a reward to
    // show, and after 0.8 if not.
    if (callback) Frame::Get().After(showing, delay + more, std::move(callback), TimeKind::Unscaled);
}

void CumulativeAdsPanel::ShowReward() {
    auto* ads = CumulativeAdsController::Get();
    const auto shown = ads ? ads->TakeToShow() : nullptr;
    if (!shown) return;
    // SetData has stored the new count by now, so a full count means the final reward.
    const bool isMiddle = cache && cache->adsWatched < cache->adsTotal;
    shown->OnAfterClaimed(&(isMiddle ? middleReward : finalReward)->Owner());
}

void CumulativeAdsPanel::Describe(Fields& fields) {
    FIELDS(timer, progressBar, progressText, middleReward, middleRewardCheckmark, finalReward, finalRewardCheckmark);
}

}  // namespace dawn

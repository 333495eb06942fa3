#pragma once

#include "engine/services/Ads.h"
#include "framework/core/SequenceSSM.h"
#include "game/ads/RewardedAds.h"

namespace dawn {

// Keeps one video loaded, and tells the game what becomes of it. There is one for the whole program.
class RewardedAdsController : public IRewardedAdsProvider {
public:
    // Begins as if `retryAttempt` loads had failed, so that the first new attempts are far apart.
    explicit RewardedAdsController(std::string adUnitId, int retryAttempt = 6);

    // Ends when the player is done with the question for his consent.
    Task<AdsConfiguration> Initialize();

    const Property<bool>& RewardedVideoReady() const override { return ready; }
    bool IsRewardedVideoAvailable() const override;
    void ShowRewardedVideo(std::shared_ptr<IRewardedAdHandler> next) override;

private:
    void LoadAd();
    void On(const AdEvent& event);
    void OnLoadFailed();
    void OnWatched();
    void OnDisplayFailed();

    const std::string adUnitId;
    int retryAttempt;
    Property<bool> ready{false};
    std::shared_ptr<IRewardedAdHandler> handler;  // of the video shown last, until it has an answer
    bool isPlaying = false;
    Lifetime life;
};

// A step of start-up. The very first start waits for the player's answer to the question for his consent. Where he
// gives none in time, the next start asks again.
StackState InitRewardedAds(void (*onConsent)(const AdsConfiguration&));
// Whether the player has answered, now or long ago. Until then nothing about him is sent.
bool IsConsentResolved();

}  // namespace dawn

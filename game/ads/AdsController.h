#pragma once

#include "framework/entities/EntityController.h"
#include "game/ads/RewardedAds.h"

namespace dawn {

class Types;

// What the player has bought that takes ads away.
enum class NoAdsSource : uint32_t { None = 0, NoAdsSubscription = 1, OneTimeSubscription = 2 };

struct AdsStatusComponent : Component {
    Property<bool> noAdsStatus{false};
    int totalAdsWatched = 0;
    int offersApplied = 0;   // how many offers that the city makes have worked
    bool isFirstDay = true;  // the first day has offers of its own
    void Save(SaveStream& s) override;
};

// Starts videos, and counts those that the account has watched.
class AdsController : public EntityController, public IAdsController {
public:
    void SetEntity(Entity& e) override;

    const Property<bool>& NoAdsStatus() const override { return status->noAdsStatus; }
    void SetNoAdsStatus(bool hasNoAds, NoAdsSource source);

    void OnAdViewed(IRewardedAdHandler& handler) override;
    bool TryStartAdsOrGrantReward(std::shared_ptr<IRewardedAdHandler> handler) override;

    int TotalAdsWatched() const { return status->totalAdsWatched; }
    bool IsFirstDay() const { return status->isFirstDay; }
    void OnFirstDayEnded() { status->isFirstDay = false; }
    void OnOfferEffectApplied() { ++status->offersApplied; }

private:
    AdsStatusComponent* status = nullptr;
    uint32_t noAdsSources = 0;  // not saved: each session is told them anew
};

void RegisterAds(Types& types);

}  // namespace dawn

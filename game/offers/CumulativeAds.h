#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/time/TimeInterval.h"
#include "framework/time/Timers.h"
#include "game/rewards/RewardInfo.h"

// Something more for those who watch several videos within some hours: at half of them, and at the last.
namespace dawn {

class Types;

struct CumulativeAdsSettings : SettingsComponent {
    int adsTotal = 8;
    TimeInterval period{.hours = 8};
    RewardInfo rewardMiddle, rewardFinal;
    void Describe(Fields& fields) override;
};
struct CumulativeAdsStatus : Component {
    int adsWatched = 0;
    DateTime periodFinish;
    void Save(SaveStream& s) override { s(adsWatched, periodFinish); }
};

struct CumulativeAdsData {
    int adsWatched = 0, adsTotal = 0;
    std::shared_ptr<SimpleTimer> timer;  // to the end of the period
    bool operator==(const CumulativeAdsData&) const = default;
};

class CumulativeAdsController : public EntityController {
public:
    static CumulativeAdsController* Get() { return ServicesRegistry::Get<CumulativeAdsController>(); }

    const Property<CumulativeAdsData>& Data() const { return data; }
    // Each reward is given at once. Whoever shows it takes it from here, before the player has got what the video
    // itself was for; else it is shown then.
    bool IsAnyToShow() const { return toShow != nullptr; }
    std::shared_ptr<IReward> TakeToShow() { return std::exchange(toShow, nullptr); }
    const RewardInfo& MiddleReward() const { return settings->rewardMiddle; }
    const RewardInfo& FinalReward() const { return settings->rewardFinal; }
    void OnAdRewardReceived();

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

private:
    void Restart();
    void Wait();

    const CumulativeAdsSettings* settings = nullptr;
    CumulativeAdsStatus* status = nullptr;
    std::shared_ptr<SimpleTimer> timer;
    Property<CumulativeAdsData> data;
    std::shared_ptr<IReward> toShow;
    Lifetime waiting;
};

void RegisterCumulativeAds(Types& types);

}  // namespace dawn

/*
 * Counts the rewarded videos watched within a period and gives an extra reward at half of the
 * total and at the total. Initialize resumes the saved period or starts a new one, and the timer
 * set by Wait calls Restart at its end, so periods follow each other. The count and the end of the
 * period live in the saved status, while data mirrors them for screens.
 */
#include "game/offers/CumulativeAds.h"

#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"
#include "game/ads/RewardedAds.h"

namespace dawn {

void CumulativeAdsSettings::Describe(Fields& fields) {
    // With at least 2 the half is at least 1, so the middle reward has a video of its own before
    // the last.
    FIELD(adsTotal, AtLeast(2));
    FIELDS(period, rewardMiddle, rewardFinal);
}

void CumulativeAdsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<CumulativeAdsSettings>();
    status = &e.GetOrAddComponent<CumulativeAdsStatus>();
}

Task<bool> CumulativeAdsController::Initialize(CancellationToken) {
    if (!settings) return Task<bool>::From(true);
    Lifetime& life = UntilDisabled(GetEntity());
    waiting.EndWith(life);
    ServicesRegistry::Register(life, *this);
    LimitDue(status->periodFinish, settings->period.ToTimeSpan());
    if (TimeSystem::Get().DateTimeNow() < status->periodFinish) Wait();
    else Restart();
    Message::Receive<AdRewardMessage>().Subscribe(life, [this] { OnAdRewardReceived(); });
    Message::Receive<AdRewardClaimedMessage>().Subscribe(life, [this] {
        if (const auto left = TakeToShow()) left->OnAfterClaimed();
    });
    return Task<bool>::From(true);
}

void CumulativeAdsController::Restart() {
    status->adsWatched = 0;
    // The count and the finish must both be set before Wait, which builds the timer and the data
    // from them.
    status->periodFinish = TimeSystem::Get().DateTimeNow() + settings->period.ToTimeSpan();
    Wait();
}

void CumulativeAdsController::Wait() {
    timer = TimeSystem::Get().AddTimer(waiting, status->periodFinish, [this] { Restart(); });
    data = CumulativeAdsData{status->adsWatched, settings->adsTotal, timer};
}

void CumulativeAdsController::OnAdRewardReceived() {
    // Further videos count for nothing until the period restarts.
    if (status->adsWatched >= settings->adsTotal) return;
    const int watched = ++status->adsWatched;
    data = CumulativeAdsData{watched, settings->adsTotal, timer};
    // The half is rounded down: a total of 8 rewards videos 4 and 8, a total of 5 rewards 2 and 5.
    if (watched != settings->adsTotal && watched != settings->adsTotal / 2) return;
    toShow = (watched == settings->adsTotal ? settings->rewardFinal : settings->rewardMiddle).CreateReward();
    toShow->Claim();
}

void RegisterCumulativeAds(Types& types) {
    types.Add<CumulativeAdsController>(30025);
    types.Add<CumulativeAdsSettings>(30026);
    types.Add<CumulativeAdsStatus>(30027);
}

}  // namespace dawn

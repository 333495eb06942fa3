/*
 * Decides whether a reward needs a video, and counts the videos watched. A handler enters through
 * TryStartAdsOrGrantReward and is either paid at once or passed to the video provider. After a
 * video, OnAdViewed raises the saved total and reports certain milestones.
 */
#include "game/ads/AdsController.h"

#include <algorithm>

#include "engine/services/Attribution.h"
#include "engine/services/Outside.h"
#include "engine/text/Format.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"

namespace dawn {

void AdsStatusComponent::Save(SaveStream& s) {
    s(noAdsStatus, totalAdsWatched);
    // Older saves have neither field. Without the else, isFirstDay would keep its default of true
    // and give an old account a first day again.
    if (s.Since(500)) s(offersApplied, isFirstDay);
    else isFirstDay = false;
}

void AdsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<AdsStatusComponent>();
    ServicesRegistry::Register<IAdsController>(UntilDisabled(e), *this);
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

void AdsController::SetNoAdsStatus(bool hasNoAds, NoAdsSource source) {
    const auto bit = static_cast<uint32_t>(source);
    // One bit for each source: with both set the value is 3, and taking away 1 leaves 2, so ads
    // stay off.
    noAdsSources = hasNoAds ? noAdsSources | bit : noAdsSources & ~bit;
    status->noAdsStatus = noAdsSources != 0;
}

bool AdsController::TryStartAdsOrGrantReward(std::shared_ptr<IRewardedAdHandler> handler) {
    // Comes first, so that players without ads aren't paid an empty reward either.
    if (!handler->Brings().OrSayWhyNot()) return false;
    if (handler->ForceNoAds() || status->noAdsStatus) {
        Message::Publish(AdRewardMessage{handler->AdSource(), false});
        handler->OnSuccess();
        return true;
    }
    auto* videos = ServicesRegistry::Get<IRewardedAdsProvider>();
    if (!videos || !videos->IsRewardedVideoAvailable()) return false;
    // True now means that the video was asked for; the reward follows later through the handler.
    videos->ShowRewardedVideo(std::move(handler));
    return true;
}

void AdsController::OnAdViewed(IRewardedAdHandler&) {
    if (status->noAdsStatus) return;
    const int watched = ++status->totalAdsWatched;
    static constexpr int told[] = {5, 10, 15, 20, 30};
    // Exact matches: the 5th video is reported, the 6th isn't.
    if (std::ranges::count(told, watched) == 0) return;
    const std::string event = Format("af_ad_watched_{0}", watched);
    Outside::Get().attribution.Send(event, {});
    Message::Publish(AnalyticsEvent(event));
}

void RegisterAds(Types& types) {
    types.Add<AdsController>(10005);
    types.Add<AdsStatusComponent>(25007);
}

}  // namespace dawn

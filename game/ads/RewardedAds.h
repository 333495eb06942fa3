#pragma once

#include <memory>
#include <string>

#include "engine/base/Enums.h"
#include "engine/base/Object.h"
#include "engine/reactive/Property.h"
#include "framework/purchases/Gain.h"
#include "game/analytics/AnalyticsMessages.h"

// Rewards for watching a video. A feature that gives one makes a handler and shows an AdsButton with it.
namespace dawn {

// The places where the player may be asked to watch a video; analytics hear which it was.
#define AD_SOURCES(X)                                                                                               \
    X(None, 0) X(Debug, 1) X(FreeChest, 2) X(FreeChips, 3) X(Galley, 100) X(Patron, 101)                            \
    X(IncreaseOfflineIncome, 200) X(DrifterExchange, 201) X(ComplaintRestoringAdsOffer, 250)                        \
    X(ResourceAdsOffer, 251) X(GemsAdsOffer, 252) X(RogueliteEquipmentAdsOffer, 253) X(VipCampaign, 300)            \
    X(Trainings, 350) X(StableCampaign, 400) X(TotemChest, 401) X(MiniInventory, 450) X(MergeTwoBubble, 500)        \
    X(Event7D, 501)
NAMED_ENUM(AdSource, int32_t, AD_SOURCES)

class IRewardedAdHandler : public Object {
public:
    virtual dawn::AdSource AdSource() const = 0;
    virtual bool IsAvailable() const { return true; }
    // What the reward would be worth now. Where that is nothing, no video starts.
    virtual Gain Brings() const { return {}; }
    // Pays what was offered when the video began, whatever has become of that since. Comes once at most.
    virtual void OnSuccess() = 0;
    // The video could not be shown. Another one may follow.
    virtual void OnFail() {}
    // The reward needs no video, whoever asks.
    virtual bool ForceNoAds() const { return false; }
};

// Plays videos, or grants at once to players who bought their removal.
class IAdsController {
public:
    virtual ~IAdsController() = default;
    virtual const Property<bool>& NoAdsStatus() const = 0;
    virtual void OnAdViewed(IRewardedAdHandler& handler) = 0;
    // False when there is no video at the moment, or nothing to be had for one.
    virtual bool TryStartAdsOrGrantReward(std::shared_ptr<IRewardedAdHandler> handler) = 0;
};

class IRewardedAdsProvider {
public:
    virtual ~IRewardedAdsProvider() = default;
    virtual const Property<bool>& RewardedVideoReady() const = 0;
    virtual bool IsRewardedVideoAvailable() const = 0;
    virtual void ShowRewardedVideo(std::shared_ptr<IRewardedAdHandler> handler) = 0;
};

// ---- what happens to a video. Analytics hear it ----

struct VideoAdEvent : AnalyticsEvent {
    VideoAdEvent(const char* context, dawn::AdSource source)
        : AnalyticsEvent("video_ads", {{"context", context}, {"placement", NameOf(source)}}), source(source) {}
    const dawn::AdSource source;
};
// The player sees a button that offers a video.
struct AdPopupOpenedAnalyticMessage : VideoAdEvent {
    explicit AdPopupOpenedAnalyticMessage(dawn::AdSource source) : VideoAdEvent("ad_popup_opened", source) {}
};
struct AdViewMessage : VideoAdEvent {
    explicit AdViewMessage(dawn::AdSource source) : VideoAdEvent("ad_view", source) {}
};
struct AdClickedMessage : VideoAdEvent {
    explicit AdClickedMessage(dawn::AdSource source) : VideoAdEvent("ad_click", source) {}
};
struct AdFailMessage : VideoAdEvent {
    explicit AdFailMessage(dawn::AdSource source) : VideoAdEvent("ad_fail", source) {}
};
// Comes before each reward, also for players who need no video.
struct AdRewardMessage {
    dawn::AdSource source;
    bool isAdWatched;
};
// Comes after the reward: the player has got what the video was for.
struct AdRewardClaimedMessage {};
struct AdRevenueMessage {
    std::string adPlatform, adUnit, adFormat, adNetwork;
    double revenue;
};

}  // namespace dawn

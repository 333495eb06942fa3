/*
 * Runs one rewarded video at a time, from loading to reward. ShowRewardedVideo stores the handler,
 * and the events of the ads service then lead to OnWatched or OnDisplayFailed, which take the
 * handler out and answer it. Both load the next video, as does the hiding of one. InitRewardedAds
 * creates the controller, registers it as the provider and deals with consent.
 */
#include "game/ads/RewardedAdsController.h"

#include <algorithm>

#include "engine/frame/Frame.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "framework/core/MessageService.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/RunningGame.h"

namespace dawn {

static IAds& Ads() { return Outside::Get().ads; }

RewardedAdsController::RewardedAdsController(std::string unit, int retryAttempt)
    : adUnitId(std::move(unit)), retryAttempt(retryAttempt) {
    Ads().Events().Subscribe(life, [this](const AdEvent& event) {
        // The event stream is shared, so events of other units are dropped here.
        if (event.unit == adUnitId) On(event);
    });
    // A game that is left takes along what the video was for. That is not the player's fault, so it counts as watched.
    Message::Receive<BeforeLoadingMessage>().Subscribe(life, [this] {
        // A video that is already hidden has isPlaying false; its handler is let go without a
        // reward.
        if (isPlaying) OnWatched();
        handler = nullptr;
    });
}

Task<AdsConfiguration> RewardedAdsController::Initialize() {
    const AdsConfiguration configuration = co_await Ads().Initialize();
    LoadAd();
    co_return configuration;
}

bool RewardedAdsController::IsRewardedVideoAvailable() const { return !isPlaying && Ads().IsReady(adUnitId); }

void RewardedAdsController::LoadAd() {
    // Callers clear isPlaying before they come here, as it would hold ready at false.
    ready = IsRewardedVideoAvailable();
    Ads().Load(adUnitId);
}

void RewardedAdsController::ShowRewardedVideo(std::shared_ptr<IRewardedAdHandler> next) {
    // The handler hears nothing in this case, neither OnSuccess nor OnFail.
    if (!IsRewardedVideoAvailable()) return;
    Message::Publish(AdViewMessage(next->AdSource()));
    if (auto* cycle = ServicesRegistry::Get<IGameCycle>()) cycle->DontLoadOnFocus();
    handler = std::move(next);
    // Handler and flag are in place before Show, so that an event which follows at once finds
    // them.
    isPlaying = true;
    Ads().Show(adUnitId);
}

void RewardedAdsController::On(const AdEvent& event) {
    switch (event.kind) {
        case AdEventKind::Loaded:
            retryAttempt = 0;
            ready = IsRewardedVideoAvailable();
            break;
        case AdEventKind::LoadFailed: return OnLoadFailed();
        case AdEventKind::Displayed: break;
        case AdEventKind::DisplayFailed: return OnDisplayFailed();
        case AdEventKind::Clicked:
            if (handler) Message::Publish(AdClickedMessage(handler->AdSource()));
            break;
        case AdEventKind::Rewarded: return OnWatched();
        // The handler is kept here, so Rewarded can pay it whether it comes before or after
        // Hidden.
        case AdEventKind::Hidden:  // the reward may still come
            isPlaying = false;
            return LoadAd();
        case AdEventKind::RevenuePaid:
            Message::Publish(AdRevenueMessage{"AppLovin", event.unit, event.format, event.network, event.revenue});
    }
}

// The next attempt comes after 2, 4, 8 ... seconds, at most about a minute.
void RewardedAdsController::OnLoadFailed() {
    ready = IsRewardedVideoAvailable();
    // A load that succeeds resets the count to 0, so the next failure waits 1 << 1 = 2 seconds.
    // The cap of 6 gives 64, which is also the first wait of a controller that starts at 6.
    retryAttempt = std::min(6, retryAttempt + 1);
    Frame::Get().After(life, 1 << retryAttempt, [this] { LoadAd(); }, TimeKind::Unscaled);
}

void RewardedAdsController::OnWatched() {
    isPlaying = false;
    LoadAd();
    // Emptied before anything is paid: a second Rewarded event finds no handler and returns below,
    // and a video that OnSuccess may start can store its own handler without losing it.
    const auto watched = std::exchange(handler, nullptr);
    if (!watched) return;
    if (auto* ads = ServicesRegistry::Get<IAdsController>()) ads->OnAdViewed(*watched);
    Message::Publish(AdRewardMessage{watched->AdSource(), true});
    Message::Publish(VideoAdEvent("ad_finish", watched->AdSource()));
    watched->OnSuccess();
}

void RewardedAdsController::OnDisplayFailed() {
    isPlaying = false;
    LoadAd();
    // Taken out first for the same reason: OnFail may ask for another video.
    const auto failed = std::exchange(handler, nullptr);
    if (!failed) return;
    Message::Publish(AdFailMessage(failed->AdSource()));
    failed->OnFail();
}

// ---- start-up ----

namespace {

struct RunningAds {
    RewardedAdsController controller{"rewarded_video"};
    // Declared after the controller and so destroyed before it; the registration is bound to this
    // lifetime.
    Lifetime life;
};

constexpr const char* ConsentResolved = "consent_resolved";

Task<> Begin(RewardedAdsController& controller, void (*onConsent)(const AdsConfiguration&)) {
    const AdsConfiguration configuration = co_await controller.Initialize();
    // Consent stays unrecorded, so the next start counts as a first one again and waits.
    if (configuration.countryCode.empty()) co_return;  // the service is silent
    Device::Get().settings.Set(ConsentResolved, 1);
    onConsent(configuration);
}

}  // namespace

// Begin stores 1, so -1 can only mean that nothing was stored.
bool IsConsentResolved() { return Device::Get().settings.Get(ConsentResolved, -1) != -1; }

StackState InitRewardedAds(void (*onConsent)(const AdsConfiguration&)) {
    return [onConsent]() -> Task<> {
        auto& ads = Frame::Get().Own<RunningAds>();
        ServicesRegistry::Register<IRewardedAdsProvider>(ads.life, ads.controller);
        // Read before Begin, which may store the answer itself.
        const bool isFirstStart = !IsConsentResolved();
        Task<> beginning = Begin(ads.controller, onConsent);
        // Later starts let the same task run alongside, so a slow ads service doesn't delay them.
        if (isFirstStart) co_await beginning;
        else Start(ads.life, [beginning](CancellationToken) mutable -> Task<> { co_await beginning; });
    };
}

}  // namespace dawn

/*
 * Passes between the attribution and analytics services what one learns and another needs, and
 * hands out what led the player here. LinkServices subscribes to the user id, the attribution
 * service's answers, the push tokens and the ad revenue, and then starts attribution. ReadOrigin
 * turns an answer into userAttributes, which is kept in the Links of the current Frame.
 * GetUserAttributes waits for that value, and TellOrigin reports it to the first analytics
 * service. Calling LinkServices again renews its subscriptions but keeps an origin that is already
 * known.
 */
#include "game/app/ServiceLinks.h"

#include "engine/content/Assets.h"
#include "engine/services/Ads.h"
#include "engine/services/Analytics.h"
#include "engine/services/Attribution.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "engine/text/Format.h"
#include "framework/core/ConfigAssets.h"
#include "framework/core/MessageService.h"
#include "framework/session/UserIdService.h"
#include "game/ads/RewardedAds.h"

namespace dawn {

namespace {

constexpr const char* ToldOrigin = "atdats";

struct Links {
    Lifetime life;
    Property<std::optional<userAttributes>> origin;
};
Links& CurrentLinks() { return Frame::Get().Own<Links>(); }

// Fields that are missing or no text become empty, so an incomplete answer still gives a usable
// result.
userAttributes ReadOrigin(const Json& origin) {
    const auto text = [&origin](const char* key) {
        const Json* value = origin.Find(key);
        return value && value->GetKind() == Json::Kind::Text ? value->AsText() : std::string();
    };
    const Json* cost = origin.Find("af_cpi");
    const bool isText = cost && cost->GetKind() == Json::Kind::Text;
    // The cost may come as text or as a number. Text is read by the rules of the device's culture,
    // where "0,5" can mean a half. A number is written out first and read with the invariant
    // culture, whose decimal sign is a point. What can't be read counts as 0.
    const std::string written = isText ? cost->AsText() : cost ? cost->Write() : "";
    return {.af_status = text("af_status"),
            .campaign = text("campaign"),
            .media_source = text("media_source"),
            .retargeting_conversion_type = text("retargeting_conversion_type"),
            .af_channel = text("af_channel"),
            .af_cpi = ParseFloat(written, isText ? Device::Get().culture : Culture::Invariant()).value_or(0)};
}

}  // namespace

Task<userAttributes> GetUserAttributes() {
    const auto& origin = CurrentLinks().origin;
    if (!origin.Get()) {
        const auto told = FirstOf(origin.Changes());  // waiting must not hold the stream that holds the wait
        (void)co_await told;
    }
    // The subscription in LinkServices stores a value and no empty optional, so there is something
    // to return after the wait.
    co_return *origin.Get();
}

// Tells the first analytics service what led the player here, once for each installation.
static Task<> TellOrigin() {
    const userAttributes origin = co_await GetUserAttributes();
    // Looked up after the wait and not before it: if two calls wait for the same answer, the first
    // to go on sets the mark and the second stops here.
    if (Device::Get().settings.Get(ToldOrigin, 0) == 1) co_return;
    IAnalyticsSink& analytics = Outside::Get().firstAnalytics;
    EventValues referrer;
    if (!origin.campaign.empty()) referrer.emplace_back("campaign", origin.campaign);
    if (!origin.media_source.empty()) referrer.emplace_back("source", origin.media_source);
    analytics.Send("referrer", referrer);
    for (const auto& [property, value] : {std::pair{"AF_Campaign", origin.campaign},
                                          {"AF_MediaSource", origin.media_source},
                                          {"AF_Channel", origin.af_channel}}) {
        if (!value.empty()) analytics.SetUserProperty(property, value);
    }
    // Set last, so if the program ends before this line, the next start tells it all again.
    Device::Get().settings.Set(ToldOrigin, 1);
}

void LinkServices(const AdsConfiguration& consent) {
    Lifetime& life = CurrentLinks().life;
    // Ends what an earlier call subscribed to. Otherwise each ad would be reported twice after a
    // second call.
    life.Renew();
    Outside& outside = Outside::Get();
    IAttribution& attribution = outside.attribution;
    const auto* credentials = Assets::Get().FindUnique<CredentialsConfig>();
    attribution.Initialize(credentials ? std::to_string(credentials->appStoreId) : "");
    UserIdService::Get().UserId().Subscribe(life, [&outside](const std::string& id) {
        if (id.empty()) return;
        outside.attribution.SetUserId(id);
        outside.secondAnalytics.SetUserProperty("custom_device_id", id);
    });
    // Subscribed before Start below, so that an answer which comes at once is heard. Anything but
    // an object is ignored, and whoever waits goes on waiting.
    attribution.Origins().Subscribe(life, [](const Json& origin) {
        if (origin.GetKind() == Json::Kind::Object) CurrentLinks().origin.SetAndNotify(ReadOrigin(origin));
    });
    (void)TellOrigin();
    outside.secondAnalytics.PushTokens().Subscribe(
        life, [&attribution](const std::string& token) { attribution.SetUninstallToken(token); });
    Message::Receive<AdRevenueMessage>().Subscribe(life, [&outside](const AdRevenueMessage& ad) {
        outside.secondAnalytics.Send("ad_impression", {{"ad_platform", ad.adPlatform},
                                                       {"ad_source", ad.adNetwork},
                                                       {"ad_unit_name", ad.adUnit},
                                                       {"ad_format", ad.adFormat},
                                                       {"value", ad.revenue},
                                                       {"currency", "USD"}});
    });
    constexpr int asksForConsent = 1;
    // Comes after the subscriptions. The id is asked for after this, and it may still be empty.
    attribution.Start(consent.consentRegion == asksForConsent);
    if (!attribution.Id().empty()) outside.firstAnalytics.SetUserProperty("ad_tracker_id", attribution.Id());
}

}  // namespace dawn

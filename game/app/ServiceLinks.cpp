#include "game/app/ServiceLinks.h"

#include "engine/content/Assets.h"
#include "engine/services/Ads.h"
#include "engine/services/Analytics.h"
#include "engine/services/Attribution.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "framework/core/ConfigAssets.h"
#include "framework/core/MessageService.h"
#include "framework/session/UserIdService.h"
#include "game/ads/RewardedAds.h"

namespace dawn {

namespace {

constexpr const char* ToldOrigin = "atdats";

// What led him here, for the first analytics service. Once for each installation.
void TellOrigin(const Json& origin) {
    if (origin.GetKind() != Json::Kind::Object || Device::Get().settings.Get(ToldOrigin, 0) == 1) return;
    IAnalyticsSink& analytics = Outside::Get().firstAnalytics;
    for (const auto& [property, key] :
         {std::pair{"AF_Campaign", "campaign"}, {"AF_MediaSource", "media_source"}, {"AF_Channel", "af_channel"}}) {
        const Json* value = origin.Find(key);
        if (value && value->GetKind() == Json::Kind::Text && !value->AsText().empty())
            analytics.SetUserProperty(property, value->AsText());
    }
    Device::Get().settings.Set(ToldOrigin, 1);
}

}  // namespace

void LinkServices(const AdsConfiguration& consent) {
    struct Links {
        Lifetime life;
    };
    Lifetime& life = Frame::Get().Own<Links>().life;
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
    attribution.Origins().Subscribe(life, TellOrigin);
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
    attribution.Start(consent.consentRegion == asksForConsent);
    if (!attribution.Id().empty()) outside.firstAnalytics.SetUserProperty("ad_tracker_id", attribution.Id());
}

}  // namespace dawn

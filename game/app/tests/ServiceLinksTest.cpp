#include "framework/core/MessageService.h"
#include "game/ads/RewardedAds.h"
#include "game/app/tests/AppTest.h"
#include "game/modules/Center.h"

namespace dawn {

struct ServiceLinksTest : AppTest {
    bool IsTold(const std::string& part) const {
        const auto& lines = host->outside.events.Lines();
        return std::ranges::any_of(lines, [&](const std::string& line) { return line.find(part) != line.npos; });
    }
};

TEST_F(ServiceLinksTest, NothingIsSentOfAPlayerWhoHasNotAgreed) {
    Prepare();
    host->outside.ads.initializing.Next(AdsConfiguration(), Never);
    App::Initialize();
    host->Pass(60);
    EXPECT_TRUE(ICenter::Current()) << "the game does not wait for ever";
    for (const char* service : {"first", "second", "attribution start"}) EXPECT_FALSE(IsTold(std::string(" ") + service)) << service;
    Start();
    EXPECT_TRUE(IsTold(" first ")) << "asked again, he agrees";
    EXPECT_TRUE(IsTold("attribution start needs_consent=false"));
}

TEST_F(ServiceLinksTest, ServicesHearOfEachOther) {
    Prepare();
    host->outside.attribution.origin.Next(Json::Parse(R"({"campaign": "spring", "media_source": "radio", "af_channel": 5})"));
    App::Initialize();
    host->Pass(12);
    EXPECT_TRUE(IsTold("first set property AF_Campaign=\"spring\""));
    EXPECT_FALSE(IsTold("AF_Channel")) << "that is no text";
    EXPECT_TRUE(IsTold("set uninstall token"));
    Message::Publish(AdRevenueMessage{"AppLovin", "unit", "REWARDED", "network", 0.25});
    EXPECT_TRUE(IsTold("second ad_impression ad_platform=\"AppLovin\""));
    EXPECT_FALSE(IsTold("first ad_impression"));
}

}  // namespace dawn

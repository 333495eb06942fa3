/*
 * Tests when a rewarded video is shown, when it pays and when none is needed. Watch asks
 * AdsController for a video on behalf of one Gift, which counts successes and failures. The host's
 * ads can be told to fail, and time has to pass before a video ends. Told reads the log of events
 * from where it stopped the last time.
 */
#include "framework/core/MessageService.h"
#include "game/ads/AdsController.h"
#include "game/app/tests/CityTest.h"

namespace dawn {

class AdsTest : public CityTest {
protected:
    struct Gift : IRewardedAdHandler {
        dawn::AdSource AdSource() const override { return AdSource::FreeChest; }
        void OnSuccess() override { ++given; }
        void OnFail() override { ++failed; }
        int given = 0, failed = 0;
    };
    bool Watch() { return ads.TryStartAdsOrGrantReward(gift); }
    // What analytics were told of videos since the last call.
    std::string Told() {
        std::string told;
        const auto& lines = host.outside.events.Lines();
        for (; read < lines.size(); ++read) {
            const size_t event = lines[read].find("first video_ads");
            // Keeps the line from its context on, which leaves out the part before it that differs
            // from run to run.
            if (event != std::string::npos) told += lines[read].substr(lines[read].find("context=")) + "\n";
        }
        return told;
    }

    AdsController& ads = *ServicesRegistry::Get<AdsController>();
    std::shared_ptr<Gift> gift = std::make_shared<Gift>();
    // The first line that Told hasn't looked at yet. Each line is returned once at most.
    size_t read = 0;
};

TEST_F(AdsTest, AWatchedVideoIsRewardedOnce) {
    EXPECT_TRUE(Watch());
    EXPECT_FALSE(Watch()) << "that one is running";
    EXPECT_EQ(gift->given, 0);
    Pass(5);
    EXPECT_EQ(gift->given, 1);
    EXPECT_EQ(Told(), "context=\"ad_view\" placement=\"FreeChest\"\ncontext=\"ad_finish\" placement=\"FreeChest\"\n");
    for (int i = 0; i < 4; ++i) {
        EXPECT_TRUE(Watch()) << "there is another";
        Pass(5);
    }
    // The first video and the four from the loop: 1 + 4 = 5.
    EXPECT_EQ(ads.TotalAdsWatched(), 5);
    EXPECT_TRUE(IsTold("af_ad_watched_5"));

    // The next video breaks off after a tenth of a second. It counts as failed, and the rewards
    // stay at 5.
    host.outside.ads.showing.Next({{AdEventKind::DisplayFailed, 0.1}});
    Watch();
    Pass(5);
    EXPECT_EQ(gift->failed, 1);
    EXPECT_EQ(gift->given, 5);
}

TEST_F(AdsTest, WithoutANetworkThereIsNoneForAWhile) {
    // The next two attempts to load a video fail; the third one works.
    for (int i = 0; i < 2; ++i) host.outside.ads.loading.Next(false);
    Watch();
    Pass(2);
    EXPECT_FALSE(Watch());
    // 2 + 7 = 9 seconds have passed by now, more than the 2 + 4 that both retries take.
    Pass(7);
    EXPECT_TRUE(Watch()) << "it was tried again after two and four seconds";
}

TEST_F(AdsTest, WhoPaidForItSeesNone) {
    ads.SetNoAdsStatus(true, NoAdsSource::NoAdsSubscription);
    ads.SetNoAdsStatus(true, NoAdsSource::OneTimeSubscription);
    // Two sources grant the same right. Taking one away must leave the other in force.
    ads.SetNoAdsStatus(false, NoAdsSource::NoAdsSubscription);
    Watch();
    // Rewarded at once, with no time passing and no video counted.
    EXPECT_EQ(gift->given, 1);
    ads.SetNoAdsStatus(false, NoAdsSource::OneTimeSubscription);
    Watch();
    // Now a video has to run first. No time passes here, so the reward is still the one from
    // before.
    EXPECT_EQ(gift->given, 1);
    EXPECT_EQ(ads.TotalAdsWatched(), 0);
}

}  // namespace dawn

#include "engine/services/StoreServices.h"
#include "framework/core/MessageService.h"
#include "game/ads/RewardedAds.h"
#include "game/app/ServiceLinks.h"
#include "game/app/StoreSteps.h"
#include "game/app/tests/AppTest.h"
#include "game/modules/Center.h"
#include "game/rating/RateUs.h"
#include "game/resources/CurrencyProviders.h"

namespace dawn {

struct ServiceLinksTest : AppTest {
    bool IsTold(const std::string& part) const {
        const auto& lines = host->outside.events.Lines();
        // Any part of a line will do, so the spaces in a searched text matter: " first " does not
        // match a longer word that begins the same way.
        return std::ranges::any_of(lines, [&](const std::string& line) { return line.find(part) != line.npos; });
    }
};

TEST_F(ServiceLinksTest, NothingIsSentOfAPlayerWhoHasNotAgreed) {
    Prepare();
    // This answer never arrives, so the app is left waiting for consent while the 60 seconds pass.
    host->outside.ads.initializing.Next(AdsConfiguration(), Never);
    App::Initialize();
    host->Pass(60);
    EXPECT_TRUE(ICenter::Current()) << "the game does not wait for ever";
    for (const char* service : {"first", "second", "attribution start"})
        EXPECT_FALSE(IsTold(std::string(" ") + service)) << service;
    Start();
    EXPECT_TRUE(IsTold(" first ")) << "asked again, he agrees";
    EXPECT_TRUE(IsTold("attribution start needs_consent=false"));
}

TEST_F(ServiceLinksTest, ServicesHearOfEachOther) {
    Prepare();
    // The channel is a number where a text is expected and must be left out, and the price is a
    // text with a decimal comma.
    host->outside.attribution.origin.Next(Json::Parse(
        R"({"af_status": "Non-organic", "campaign": "spring", "media_source": "radio",
            "af_channel": 5, "af_cpi": "0,5"})"));
    // With a Russian device "0,5" has to be read as 0.5.
    host->device.culture = Culture::Russian();
    App::Initialize();
    host->Pass(12);
    EXPECT_TRUE(IsTold("first set property AF_Campaign=\"spring\""));
    EXPECT_TRUE(IsTold("first referrer campaign=\"spring\" source=\"radio\""));
    const Task<userAttributes> origin = GetUserAttributes();
    ASSERT_TRUE(origin.IsDone());
    EXPECT_EQ(origin.Result().af_cpi, 0.5f);
    EXPECT_EQ(origin.Result().af_status, "Non-organic");
    // A field the answer does not have comes out as an empty text.
    EXPECT_EQ(origin.Result().retargeting_conversion_type, "");
    EXPECT_FALSE(IsTold("AF_Channel")) << "that is no text";
    EXPECT_TRUE(IsTold("attribution initialize application=\"9999999999\""));
    EXPECT_TRUE(IsTold("set uninstall token"));
    // Advertising revenue goes to one of the two services and must not reach the other.
    Message::Publish(AdRevenueMessage{"AppLovin", "unit", "REWARDED", "network", 0.25});
    EXPECT_TRUE(IsTold("second ad_impression ad_platform=\"AppLovin\""));
    EXPECT_FALSE(IsTold("first ad_impression"));
}

// The sanitizers tell of a wait that outlives the program.
TEST_F(ServiceLinksTest, ThePlayerMayQuitBeforeAnybodyHasSaidWhereHeCameFrom) {
    Prepare();
    // The origin is asked for but never told, so the wait for it is still open when the test ends.
    host->outside.attribution.origin.Next(Json::Parse(R"({"campaign": "spring"})"), Never);
    App::Initialize();
    host->Pass(12);
    EXPECT_TRUE(IsTold("attribution initialize"));
    EXPECT_FALSE(IsTold("first referrer"));
}

TEST_F(ServiceLinksTest, TwoMachinesWithOneCloudGoOnWithEachOthersGame) {
    const std::string other = folder + "-other";
    std::filesystem::remove_all(other);
    const auto play = [this](const std::string& data, double seconds) {
        // The old host is destroyed first. Without this line the new one would be built while the
        // old one still exists.
        host = nullptr;
        host = std::make_unique<Host>(Host::Options{.dataFolder = data, .seed = 1});
        App::Initialize({.skipTutorials = true});
        host->Pass(20);
        // What the machine found is read before its own 100 gems are added, so each run shows what
        // the one before left.
        const int found = Data(Currency::Gems)->Amount()->AsInt();
        Data(Currency::Gems)->Add(100);
        host->Pass(seconds);
        EXPECT_TRUE(Cycle().TrySaveNow());
        // After the save, a few seconds are left for it to reach the cloud.
        host->Pass(5);
        return found;
    };
    const int gems = play(folder, 60);
    std::filesystem::create_directories(other + "/services");
    // Both data folders now lead to one cloud, while everything else stays separate.
    std::filesystem::create_directory_symlink(folder + "/services/cloud", other + "/services/cloud");
    EXPECT_EQ(play(other, 60), gems + 100);
    // The first machine has its own older game with 100 more, but must take up the newer one with
    // 200.
    EXPECT_EQ(play(folder, 0), gems + 200);
    host = nullptr;
    // Removing the folder deletes the link itself and not the cloud it points to.
    std::filesystem::remove_all(other);
}

TEST_F(ServiceLinksTest, TheStoreAsksForAReviewOrSaysWhyNot) {
    Start();
    std::string told;
    Lifetime life;
    ServicesRegistry::Get<MessageService>()->OnMessagePublished().Subscribe(life, [&](const AnyMessage& message) {
        if (const auto* review = message.As<InAppReviewMessage>()) told += review->flow + " " + review->status + ", ";
    });
    auto& store = host->outside.review;
    // Two answers are queued for three requests, and the third gets what the store says by
    // default, PlayStoreNotFound.
    store.requesting.Next(std::nullopt);
    store.requesting.Next(ReviewError::NoError);
    std::vector<bool> answers;
    for (int i = 0; i < 3; ++i) {
        const Task<bool> asking = RequestReviewFlow();
        host->Pass(3);
        answers.push_back(asking.Result());
    }
    EXPECT_EQ(answers, (std::vector{false, true, false}));
    // A review is asked for only after a request without error, so the three attempts leave 1 + 2
    // + 1 messages.
    EXPECT_EQ(told,
              "request_flow is_null, request_flow NoError, review_flow NoError, request_flow PlayStoreNotFound, ");
}

}  // namespace dawn

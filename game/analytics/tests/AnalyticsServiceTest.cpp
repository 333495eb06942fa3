#include "game/analytics/AnalyticsService.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/services/StandIns.h"
#include "engine/system/Device.h"
#include "game/analytics/ShellEvents.h"
#include "game/analytics/ThirdAnalytics.h"

namespace dawn {
namespace {

struct AnalyticsTest : testing::Test {
    Frame frame;
    // The process id keeps test programs that run side by side out of each other's files. Device
    // and outside are built from this path, so it has to be declared before them.
    std::string folder = std::filesystem::temp_directory_path() / ("analytics" + std::to_string(getpid()));
    Device device{folder};
    StandIns outside{folder};
    Lifetime life;
    MessageService messages;
    Property<std::string> userId{"me"};
    AnalyticsService& analytics = AnalyticsService::Get();

    AnalyticsTest() {
        ServicesRegistry::Register(life, messages);
        analytics.Initialize(messages);
    }
    ~AnalyticsTest() override { std::filesystem::remove_all(folder); }

    void Start() {
        Task<> starting = analytics.Start(userId);
        for (int i = 0; i < 100; ++i) frame.Run(1);
    }
    // What the services were told since the last call, without the times.
    std::string Told() {
        std::string told;
        for (const std::string& line : outside.events.Lines()) told += line.substr(line.find(' ') + 1) + "\n";
        // exchange gives back the old mark while it sets the new one: with 50 characters before
        // and 80 now, the last 30 are returned and read becomes 80.
        return told.substr(std::exchange(read, told.size()));
    }
    size_t read = 0;
};

}  // namespace

TEST_F(AnalyticsTest, EventsGoToAllServicesWithWhatIsKnownOfThePlayer) {
    // An event from before Start is dropped, not kept for later: the lines expected below hold the
    // user ids alone.
    Message::Publish(AnalyticsEvent("too_early"));
    Start();
    EXPECT_EQ(Told(), "second set user id user=***\nfirst set user id user=***\n");
    analytics.SetGlobalParameters([](EventParameters& all) { all.Add("center_current", 2); });
    Message::Publish(ArenaStageFinishedAnalyticsMessage(3, ArenaStageFinishedContext::Lost));
    Message::Publish(OfferInappedAnalyticsMessage("starter", "", 5));
    EXPECT_EQ(Told(),
              "second arena_level_finish center_current=2 level=3 reason=\"loose\"\n"
              "first arena_level_finish center_current=2 level=3 reason=\"loose\"\n"
              "second offer_inapped center_current=2 id=\"starter\" time_left=5\n"
              "first offer_inapped center_current=2 id=\"starter\" time_left=5\n");
    analytics.SetGlobalParameters({});
    Message::Publish(BattleStartedAnalyticsMessage(1, true));
    Message::Publish(FirstAnalyticsEvent("in_app_purchase", {{"product_id", "gems"}}));
    EXPECT_EQ(Told(),
              "second battle_started level=1 is_new_build=\"true\"\n"
              "first battle_started level=1 is_new_build=true\n"
              "first in_app_purchase product_id=\"gems\"\n");
    userId = "somebody else";
    EXPECT_EQ(Told(), "second set user id user=***\nfirst set user id user=***\n");
}

TEST_F(AnalyticsTest, AServiceThatCannotBeUsedHoldsUpNobody) {
    // The second service answers no before it is asked, so only the first gets the event.
    outside.secondAnalytics.starting.Next(false);
    Start();
    Told();
    Message::Publish(BattleStartedAnalyticsMessage(1, true));
    EXPECT_EQ(Told(), "first battle_started level=1 is_new_build=true\n");
}

TEST_F(AnalyticsTest, AThirdServiceTakesEventsAsTexts) {
    ThirdAnalytics third;
    std::string told;
    third.report = [&](const std::string& event, const std::string& json) { told += event + json; };
    Start();
    analytics.Add(third, userId);
    Message::Publish(AnalyticsEvent("raid", {{"won", true}, {"place", 1}, {"place", 2}}));
    EXPECT_EQ(told, R"(raid{"won":true,"place":2})");
}

TEST_F(AnalyticsTest, LongPlayersAreCountedOnce) {
    Start();
    Told();
    SendTotalTimePlayed(TimeSpan::FromMinutes(45));
    // Kept in a string, because a second call to Told would return nothing for the later checks.
    // 45 minutes pass the marks at 20 and 40, but not the one at 60.
    std::string told = Told();
    EXPECT_NE(told.find("first af_total_time_20"), std::string::npos) << told;
    EXPECT_NE(told.find("first af_total_time_40"), std::string::npos) << told;
    EXPECT_EQ(told.find("af_total_time_60"), std::string::npos) << told;
    SendTotalTimePlayed(TimeSpan::FromMinutes(46));
    EXPECT_EQ(Told(), "");
}

}  // namespace dawn

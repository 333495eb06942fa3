#include <filesystem>

#include "engine/content/FieldsJson.h"
#include "engine/system/Files.h"
#include "framework/time/ServerTimeController.h"
#include "game/account/GameInstanceController.h"
#include "game/account/PersonalAccountController.h"
#include "game/app/tests/CityTest.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeScreenIds.h"
#include "game/server/Leaderboards.h"
#include "gameserver/Community.h"
#include "gameserver/GameServer.h"

namespace dawn {
namespace {

// A game on a server of the test's own.
struct AccountTest : PlayingTest {
    AccountTest() : PlayingTest({.dataFolder = FreshFolder(), .seed = 1}) {
        host.outside.http.Serve("http://test/", server.Serving());
    }
    void Play() {
        App::Initialize({.skipTutorials = true, .server = "http://test/"});
        Pass(15);
        ASSERT_TRUE(ServerUserController::Get());
    }
    static ServerUserController& Account() { return *ServerUserController::Get(); }
    static MergeLeaderboardController& Table() { return Account().MergeLeaderboard(); }
    static const std::string& Name() { return ServicesRegistry::Get<PersonalAccountController>()->PlayerName(); }
    static void Merge(int count) {
        for (; count > 0; --count) Message::Publish(MergeTwoElementMergedMessage{});
    }

    GameServer server{{.folder = host.device.dataFolder + "/test_server", .salt = "a cup of water at noon"}};
};

TEST_F(AccountTest, IsMadeAtTheFirstStartUnderANameThatIsFree) {
    server.On("register").Next(ServerError::NickInUse);
    Play();
    EXPECT_TRUE(Account().ShouldTryToSendRequests());
    EXPECT_TRUE(Account().IsMe(Account().Me()));
    EXPECT_EQ(Name().find(GameInstanceController::Get()->UserId().substr(0, 4)), Name().npos)
        << "the device's id is for the server alone";

    auto renamed = Account().UpdateProfile("Nadia", 2);
    Pass(1);
    EXPECT_EQ(renamed.Result(), 0);
    auto taken = Account().UpdateProfile("Anna", 2);
    Pass(1);
    EXPECT_EQ(taken.Result(), 1001);
}

TEST_F(AccountTest, WhoseNamesAreRefusedIsNotRegisteredAgainAndAgain) {
    server.On("register").Always(ServerError::NickInUse);
    Play();
    int asked = 0;
    host.outside.http.Serve("http://test/", [&](const HttpRequest& request) {
        asked += request.url.find("action=register") != std::string::npos;
        return server.Serving()(request);
    });
    Pass(200);
    EXPECT_EQ(asked, 0);
}

TEST_F(AccountTest, TheGameStartsWithoutAServerAndCatchesUp) {
    server.On("register").Next(Treatment::NoConnection, 20);
    Play();
    EXPECT_TRUE(ICenter::Current()) << "a silent server keeps nobody waiting";
    EXPECT_FALSE(Account().ShouldTryToSendRequests());
    EXPECT_EQ(Account().Sync().Result().errorCode, ERROR_CODE_NOT_REGISTERED);
    const std::string name = Name();
    Pass(60);
    EXPECT_TRUE(Account().ShouldTryToSendRequests());
    EXPECT_EQ(Name(), name);
}

TEST_F(AccountTest, DoesWhatTheServerWantsAndSkipsWhatItCannotRead) {
    Play();
    Account().ProcessActions({{"rewardLeaderboard", "{\"leaderboardId\":"},
                              {"dance", "{}"},
                              {"rewardLeaderboard", R"({"leaderboardId":"coll_items","place":3})"},
                              {"rewardLeaderboard", R"({"leaderboardId":"other","place":1})"}});
    EXPECT_NE(log.Take().find("rewardLeaderboard"), std::string::npos);
    const auto open = Account().UnresolvedLeaderboardRewards().Get();
    ASSERT_EQ(open.size(), 1u) << "nobody knows the other table";

    const BigNumber gems = Data(Currency::Gems)->Amount();
    EXPECT_TRUE(Table().ClaimPlaceRewards(open[0]));
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 100);
    EXPECT_FALSE(Table().ClaimPlaceRewards(open[0])) << "once";
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 100);
    EXPECT_TRUE(Account().UnresolvedLeaderboardRewards()->empty());
}

// Whoever runs the server that the player is a guest on.
TEST_F(AccountTest, NoServerTakesThePrizesThatOthersOweOrFillsTheSave) {
    Play();
    auto tell = [number = 0](int week, int place) mutable {
        const LeaderboardRewardActionData prize{.leaderboardId = "coll_items", .place = place, .week = week};
        Account().ProcessActions({{"rewardLeaderboard", ToJson(prize).Write(), std::to_string(number++)}});
        return Account().UnresolvedLeaderboardRewards()->size();
    };
    const int week = gameserver::WeekOf(ServerTimeController::Now().UnixSeconds());
    EXPECT_EQ(tell(week - 1, 100'000), 0u) << "brings nothing";
    EXPECT_EQ(tell(week - 1, 3), 1u);
    EXPECT_EQ(tell(week - 1, 3), 1u);
    EXPECT_EQ(tell(week, 250), 1u) << "is not over";
    host.Sleep(7 * 24 * 60 * 60);
    Pass(15);
    EXPECT_EQ(tell(week, 3), 2u);
    for (int i = 2; i < 100; ++i) tell(week - i, 3);
    EXPECT_LE(Account().UnresolvedLeaderboardRewards()->size(), 20u);
}

TEST_F(AccountTest, NoAnswerMakesLaterQuestionsTooLong) {
    Play();
    std::vector<ActionData> actions{{"dance", "{}", std::string(40'000, 'x')}};
    for (int i = 0; i < 2000; ++i) actions.push_back({"dance", "{}", "a long number " + std::to_string(i)});
    Account().ProcessActions(actions);
    size_t longest = 0;
    host.outside.http.Serve("http://test/", [&](const HttpRequest& request) {
        longest = std::max(longest, request.url.size());
        return server.Serving()(request);
    });
    Pass(65);
    EXPECT_GT(longest, 0u);
    EXPECT_LT(longest, 8000u);
}

TEST_F(AccountTest, MergesOfAWeekEarnRewardsThatOutlastIt) {
    Play();
    EXPECT_TRUE(Table().IsReady());
    EXPECT_EQ(Table().GetNextPointsTarget(), 20);
    Merge(550);
    EXPECT_EQ(Table().LocalPoints().Get(), 550);
    EXPECT_EQ(Table().LastReceivedRewardIndex(), -1) << "the server decides";
    Pass(60);
    EXPECT_EQ(Table().LocalPoints().Get(), 550);
    EXPECT_EQ(Table().LastReceivedRewardIndex(), 5) << "the last one a second time";
    Table().ClaimReward();
    EXPECT_EQ(Table().LastCollectedRewardIndex(), 0) << "one a tap";
    for (int tap = 0; tap < 7; ++tap) Table().ClaimReward();
    EXPECT_EQ(Table().LastCollectedRewardIndex(), 5) << "and none that wasn't reached";
    Merge(1000);
    Pass(60);

    host.Sleep(7 * 24 * 60 * 60);
    Pass(2);
    EXPECT_TRUE(Table().ShouldReset());
    EXPECT_EQ(Table().LocalPoints().Get(), 0);
    Rewards rewards;
    ASSERT_TRUE(Table().TryReset(rewards));
    EXPECT_FALSE(rewards.empty());
    EXPECT_EQ(Table().LastCollectedRewardIndex(), -1);
    EXPECT_FALSE(Table().TryReset(rewards));
    Pass(60);
    ASSERT_EQ(Account().UnresolvedLeaderboardRewards()->size(), 1u) << "and a place";
    auto page = Table().GetUsers(1, 50);
    Pass(1);
    EXPECT_EQ(page.Result().data.size(), 50u);
}

TEST_F(AccountTest, TheTableThatIsOpenWhenTheWeekTurnsShowsWhatComesNext) {
    const auto clock = host.device.utcTime;
    const int week = gameserver::WeekOf(clock().UnixSeconds());
    const TimeSpan ahead = DateTime::FromUnixSeconds(gameserver::StartOfWeek(week + 1) - 180) - clock();
    host.device.utcTime = [=] { return clock() + ahead; };
    Play();
    Merge(70);
    Pass(65);
    ASSERT_GE(Table().LastReceivedRewardIndex(), 1);
    Open(Screens::MergeLeaderboardScreen, {}, {.force = true});
    Pass(130);
    EXPECT_TRUE(CanRead("The week is over"));
    Tap("okButton");
    Pass(2);
    EXPECT_EQ(Text("pointsProgress"), "0 / 20");
}

TEST_F(AccountTest, APrizeWhoseAnswerWasLostComesOnce) {
    Play();
    Merge(2000);
    Pass(60);
    for (int i = 0; i < 2; ++i) server.On("sync").Next(Treatment::BadDigest);
    host.Sleep(7 * 24 * 60 * 60);
    Pass(5);
    EXPECT_EQ(Account().UnresolvedLeaderboardRewards()->size(), 0u);
    for (int i = 0; i < 2; ++i) {
        Pass(130);
        EXPECT_EQ(Account().UnresolvedLeaderboardRewards()->size(), 1u);
    }
}

// The player is not paid again on his way back, either.
TEST_F(AccountTest, WhoGoesToAnotherServerIsPaidForTheMergesSoFar) {
    Play();
    Merge(70);
    Pass(60);
    ASSERT_GE(Table().LastReceivedRewardIndex(), 1);
    const auto playOn = [this](GameServer& there) {
        host.outside.http.Serve("http://test/", there.Serving());
        Pass(65);
        Rewards rewards;
        Table().TryReset(rewards);
        return rewards.size();
    };
    GameServer friends{{.folder = host.device.dataFolder + "/friends", .salt = "a cup of water at noon"}};
    EXPECT_GE(playOn(friends), 2u);
    EXPECT_EQ(Table().GetNextPointsTarget(), 20);
    EXPECT_EQ(playOn(server), 0u);
    EXPECT_FALSE(Table().ShouldReset());
    Merge(25);
    Pass(65);
    EXPECT_EQ(Table().LastReceivedRewardIndex(), 0) << "for these alone";
}

TEST_F(AccountTest, AServerThatHasMissedWeeksCountsOnlyTheMergesOfThisOne) {
    Play();
    Merge(10);
    Pass(65);
    GameServer desktop{{.folder = host.device.dataFolder + "/desktop", .salt = "a cup of water at noon"}};
    host.outside.http.Serve("http://test/", desktop.Serving());
    Pass(65);
    Merge(900);
    Pass(65);
    host.Sleep(7 * 24 * 60 * 60);
    Pass(5);
    Rewards rewards;
    ASSERT_TRUE(Table().TryReset(rewards));
    Merge(25);
    Pass(65);
    const int place = Table().Player().place;

    host.outside.http.Serve("http://test/", server.Serving());
    Pass(65);
    EXPECT_EQ(Table().LocalPoints().Get(), 25);
    EXPECT_EQ(Table().LastReceivedRewardIndex(), 0);
    EXPECT_FALSE(Table().ShouldReset());
    EXPECT_NEAR(Table().Player().place.Get(), place, 2) << "the server knows it, too";
}

TEST_F(AccountTest, TwoServersThatKnowOfAWeekBringOnePrize) {
    GameServer laptop{{.folder = host.device.dataFolder + "/laptop", .salt = "a cup of water at noon"}};
    const auto playOn = [this](GameServer& there, int merges) {
        host.outside.http.Serve("http://test/", there.Serving());
        Pass(65);
        Merge(merges);
        Pass(65);
    };
    Play();
    for (const size_t weeks : {1u, 2u}) {
        playOn(server, 2000);
        playOn(laptop, 2000);
        host.Sleep(7 * 24 * 60 * 60);
        Pass(70);
        host.Sleep(180);  // so long that the game is loaded anew
        playOn(server, 0);
        EXPECT_EQ(Account().UnresolvedLeaderboardRewards()->size(), weeks);
    }
}

// Written by 0.33. The server of a laptop that was not used since tells of a week that is long settled.
TEST_F(AccountTest, AnOlderSaveHasHadThePrizesOfTheWeeksBeforeItsOwn) {
    std::filesystem::create_directories(host.device.dataFolder + "/Saves");
    ASSERT_TRUE(
        ReplaceFile(host.device.dataFolder + "/Saves/autosave.sve", *ReadFile("game/app/tests/saves/SetBack.sve")));
    Play();
    host.Sleep(180);  // so long that it is saved and loaded anew
    Pass(15);
    const auto isPaid = [](int week) {
        const size_t before = Account().UnresolvedLeaderboardRewards()->size();
        const LeaderboardRewardActionData prize{.leaderboardId = "coll_items", .place = 60, .week = week};
        Account().ProcessActions({{"rewardLeaderboard", ToJson(prize).Write()}});
        return Account().UnresolvedLeaderboardRewards()->size() > before;
    };
    const int week = gameserver::WeekOf(ServerTimeController::Now().UnixSeconds());
    host.Sleep(14 * 24 * 60 * 60);
    Pass(15);
    EXPECT_FALSE(isPaid(week - 1));
    EXPECT_TRUE(isPaid(week));
    EXPECT_TRUE(isPaid(week + 1));
}

TEST_F(AccountTest, AWeekIsPaidOnceWhenTheClockIsSetBack) {
    Play();
    Merge(70);
    Pass(60);
    host.Sleep(7 * 24 * 60 * 60);
    Pass(2);
    Rewards rewards;
    ASSERT_TRUE(Table().TryReset(rewards));
    EXPECT_FALSE(rewards.empty());

    const auto clock = host.device.utcTime;
    for (const int days : {-7, 0, -7, 0}) {
        host.device.utcTime = [clock, days] { return clock() + TimeSpan::FromDays(days); };
        host.Sleep(180);  // so long that the game is loaded anew
        Pass(70);
        EXPECT_FALSE(Table().TryReset(rewards)) << days;
    }
}

}  // namespace
}  // namespace dawn

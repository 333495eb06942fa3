/*
 * Plays whole games against a server of the test's own and checks registering, syncing and weekly
 * prizes. Play starts the game on the fixture's GameServer, and PlayOn saves, puts another server
 * at the same address and continues there. Pass lets game time run, so that the sync comes round,
 * while host.Sleep moves on to other weeks. Some tests put a function around the real server to
 * count, delay or change its answers, and HostileHost answers by itself. Results are read from the
 * controller that is current, since a loaded game has one of its own.
 */
#include <filesystem>
#include <map>
#include <random>

#include "engine/content/FieldsJson.h"
#include "engine/system/Files.h"
#include "engine/system/Hash.h"
#include "engine/text/Text.h"
#include "framework/session/IGameCycle.h"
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
        // More than the five seconds that WaitAtStart may take in all, so the start is over by
        // then.
        Pass(15);
        ASSERT_TRUE(ServerUserController::Get());
    }
    // The player begins anew, on that server.
    void PlayOn(HttpServer there, double seconds = 80) {
        // Saved before the address changes hands, so that what he earned on the old server comes
        // along. The default of 80 seconds has room for one sync at the usual interval of 60.
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        host.outside.http.Serve("http://test/", std::move(there));
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(seconds);
    }
    // Looked up at each call: PlayOn and long sleeps load the game anew, and a kept reference
    // would belong to the controller before.
    static ServerUserController& Account() { return *ServerUserController::Get(); }
    static MergeLeaderboardController& Table() { return Account().MergeLeaderboard(); }
    static const std::string& Name() { return ServicesRegistry::Get<PersonalAccountController>()->PlayerName(); }
    static void Merge(int count) {
        for (; count > 0; --count) Message::Publish(MergeTwoElementMergedMessage{});
    }

    // Made after the base class, whose host gives the folder, and before the constructor's body,
    // which serves it.
    GameServer server{{.folder = host.device.dataFolder + "/test_server", .salt = "a cup of water at noon"}};
};

TEST_F(AccountTest, IsMadeAtTheFirstStartUnderANameThatIsFree) {
    server.On("register").Next(ServerError::NickInUse);
    Play();
    EXPECT_TRUE(Account().ShouldTryToSendRequests());
    EXPECT_TRUE(Account().IsMe(Account().Me()));
    // Stricter than Init, which looks for the first five characters: a name without the first four
    // cannot hold five.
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
    // Counts from here on, after the two tries of the start. The 200 seconds below bring CatchUp
    // round about three times without a registration.
    host.outside.http.Serve("http://test/", [&](const HttpRequest& request) {
        asked += request.url.find("action=register") != std::string::npos;
        return server.Serving()(request);
    });
    Pass(200);
    EXPECT_EQ(asked, 0);
}

TEST_F(AccountTest, TheGameStartsWithoutAServerAndCatchesUp) {
    // A missing connection is no refusal, so isRefused stays false and CatchUp registers him
    // later.
    server.On("register").Next(Treatment::NoConnection, 20);
    Play();
    EXPECT_TRUE(ICenter::Current()) << "a silent server keeps nobody waiting";
    EXPECT_FALSE(Account().ShouldTryToSendRequests());
    // No Pass is needed: Sync gives this error before it waits for anything.
    EXPECT_EQ(Account().Sync().Result().errorCode, ERROR_CODE_NOT_REGISTERED);
    const std::string name = Name();
    Pass(60);
    EXPECT_TRUE(Account().ShouldTryToSendRequests());
    EXPECT_EQ(Name(), name);
}

TEST_F(AccountTest, DoesWhatTheServerWantsAndSkipsWhatItCannotRead) {
    Play();
    // Cut short, unknown, good, and for another table. None has an id or a week, so none is
    // remembered as done and the good one counts as over.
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
    // The copy in open still holds the prize, but the account's list does not, so the second claim
    // brings nothing.
    EXPECT_FALSE(Table().ClaimPlaceRewards(open[0])) << "once";
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 100);
    EXPECT_TRUE(Account().UnresolvedLeaderboardRewards()->empty());
}

// Whoever runs the server that the player is a guest on.
TEST_F(AccountTest, NoServerTakesThePrizesThatOthersOweOrFillsTheSave) {
    Play();
    // A new id for each call keeps ProcessActions from skipping the action, so week and place
    // alone decide. Gives how many prizes wait afterwards.
    auto tell = [number = 0](int week, int place) mutable {
        const LeaderboardRewardActionData prize{.leaderboardId = "coll_items", .place = place, .week = week};
        Account().ProcessActions({{"rewardLeaderboard", ToJson(prize).Write(), std::to_string(number++)}});
        return Account().UnresolvedLeaderboardRewards()->size();
    };
    const int week = gameserver::WeekOf(ServerTimeController::Now().UnixSeconds());
    EXPECT_EQ(tell(week - 1, 100'000), 0u) << "brings nothing";
    const BigNumber gems = Data(Currency::Gems)->Amount();
    EXPECT_EQ(tell(week - 1, 200), 1u);
    ASSERT_TRUE(Table().ClaimPlaceRewards(Account().UnresolvedLeaderboardRewards()->at(0)));
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 10);
    // 2 beats 200 and waits as a new prize with before = 200. The same again and a worse one
    // change nothing.
    EXPECT_EQ(tell(week - 1, 2), 1u) << "says who knows better";
    EXPECT_EQ(tell(week - 1, 2), 1u);
    EXPECT_EQ(tell(week - 1, 200), 1u);
    ASSERT_TRUE(Table().ClaimPlaceRewards(Account().UnresolvedLeaderboardRewards()->at(0)));
    // 10 for place 200 were paid already, so the better place adds 90 to make the 100 that it is
    // worth.
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 100) << "both together are the better one";
    EXPECT_EQ(tell(week - 2, 3), 1u);
    EXPECT_EQ(tell(week, 250), 1u) << "is not over";
    host.Sleep(7 * 24 * 60 * 60);
    Pass(15);
    EXPECT_EQ(tell(week, 3), 2u);
    // Offers 97 more weeks to a list of 2. ProcessAction stops adding at 20.
    for (int i = 3; i < 100; ++i) tell(week - i, 3);
    EXPECT_LE(Account().UnresolvedLeaderboardRewards()->size(), 20u);
}

// He answers as an older server, which signs nothing, and says what he likes.
struct HostileHost {
    std::map<std::string, std::string> says;  // the data, by the action
    size_t longestQuestion = 0;

    Timed<HttpResponse> operator()(const HttpRequest& request) {
        longestQuestion = std::max(longestQuestion, request.url.size());
        // Reads one value of the question, which must have the name behind an &. For rand it skips
        // the 6 characters of "&rand=" and goes up to the next &, or to the end where there is
        // none.
        const auto valueOf = [&](const std::string& name) {
            const size_t begin = request.url.find("&" + name + "=") + name.size() + 2;
            return request.url.substr(begin, request.url.find('&', begin) - begin);
        };
        const auto found = says.find(valueOf("action"));
        const std::string json = Json::Object()
                                     .Set("error", found == says.end() ? 1 : 0)
                                     .Set("rand", std::atoll(valueOf("rand").c_str()))
                                     .Set("data", found == says.end() ? Json() : Json::Parse(found->second))
                                     .Write(JsonLayout::FormSafe);
        // The digest covers the very text that follows json=, with the salt that the fixture's
        // servers use.
        return {{.body = "hash=" + Md5(json + "a cup of water at noon") + "&json=" + json}, 0};
    }
    HttpServer Serving() {
        // Wraps a pointer, not a copy, so that later changes to says are heard and longestQuestion
        // can be read outside. The host must outlive the serving.
        return [this](const HttpRequest& request) { return (*this)(request); };
    }
};

// He tells of thousands of honours and clashes that are over, and gives everything an endless name.
TEST_F(AccountTest, AnEveningWithAHostileHostLeavesNothingInTheSave) {
    Play();
    const std::string file = host.device.dataFolder + "/Saves/autosave.sve", endless(100'000, 'x');
    const auto size = [&] {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        Pass(1);
        return ReadFile(file).value_or("").size();
    };
    const size_t before = size();
    HostileHost hostile;
    std::vector<ActionData> actions;
    const auto add = [&](const char* action, const Json& data, const std::string& id = "") {
        actions.push_back({action, data.Write(), id});
    };
    for (int i = 0; i < 6000; ++i) {
        const std::string number = std::to_string(i);
        if (i % 3 == 0) add("clanLeader", ToJson(ClanLeaderActionData{"Wolves " + number, "Wolf|Blue"}));
        if (i % 3 == 1) add("clanLeader", ToJson(ClanLeaderActionData{endless.substr(0, 500), "Wolf|Blue"}), number);
        if (i % 3 == 2)
            add("clanEventOver",
                ToJson(
                    ClanEventData{.eventId = i, .timeToEnd = i % 2, .counter = "gem_counter", .clanValue = INT32_MAX}));
    }
    hostile.says["register"] = R"({"uid":"p1","companyName":"Anna"})";
    hostile.says["clanStatus"] = R"({"status":1,"clanId":"c1","leaderId":")" + endless + R"(","clanName":"Wolves"})";
    hostile.says["clanInfo"] = R"({"clanId":"c1","name":")" + endless + R"(","description":")" + endless + "\"}";
    PlayOn(hostile.Serving());
    for (int minute = 0; minute < 5; ++minute) {
        std::ranges::shuffle(actions, std::mt19937(static_cast<uint32_t>(minute)));
        hostile.says["sync"] = ToJson(SyncResponse{.uid = endless, .actions = actions}).Write();
        Pass(60);
    }
    EXPECT_LT(size(), before + 20'000);
    EXPECT_GT(hostile.longestQuestion, 0u);
    // Each sync carries the done actions along, so their ids must not make the question grow
    // without end.
    EXPECT_LT(hostile.longestQuestion, 8000u);
    PlayOn(server.Serving());
    EXPECT_TRUE(Account().ShouldTryToSendRequests());
    EXPECT_LT(size(), before + 20'000);
}

// The host passes some questions on to the friend's own server, hears of the prize there, and lets him say that he has
// it already.
TEST_F(AccountTest, NoHostTakesAPrizeThatAnotherServerOwes) {
    Play();
    Merge(2000);
    Pass(60);
    host.Sleep(7 * 24 * 60 * 60);
    std::string prize;
    HttpServer honest = server.Serving();
    const auto passOn = [&](const HttpRequest& request) {
        Timed<HttpResponse> answer = honest(request);
        std::string& body = answer.value.body;
        const size_t id = body.find(R"("id":")");
        if (request.url.find("action=sync") == std::string::npos || id == std::string::npos) return answer;
        // The 6 characters of "id":" are skipped, and the id runs up to the next quotation mark.
        prize = body.substr(id + 6, body.find('"', id + 6) - id - 6);
        // The prize becomes an unknown action with its id intact: the game notes it as done and
        // pays nothing. The text has changed, so the digest is made anew.
        const std::string json = ReplaceAll(body.substr(body.find("&json=") + 6), "rewardLeaderboard", "dance");
        body = "hash=" + Md5(json + "a cup of water at noon") + "&json=" + json;
        return answer;
    };
    host.outside.http.Serve("http://test/", passOn);
    Pass(90);
    ASSERT_FALSE(prize.empty());
    EXPECT_EQ(Account().UnresolvedLeaderboardRewards()->size(), 0u);

    HostileHost hostile;
    // The second id holds the real one behind a comma, so it would match as well if a list of ids
    // were cut at commas.
    hostile.says["sync"] =
        ToJson(SyncResponse{.uid = "p1", .actions = {{"dance", "{}", prize}, {"dance", "{}", "1," + prize}}}).Write();
    PlayOn(hostile.Serving());
    PlayOn(passOn);
    EXPECT_EQ(Account().UnresolvedLeaderboardRewards()->size(), 0u);
    PlayOn(server.Serving());
    EXPECT_EQ(Account().UnresolvedLeaderboardRewards()->size(), 1u);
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
    // Seven taps for the five rewards that are left, 1 to 5: the last two find nothing to collect.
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

// The week may be over before the next minute.
TEST_F(AccountTest, AMergeThatEarnsARewardIsToldAtOnce) {
    Play();
    int told = 0;
    host.outside.http.Serve("http://test/", [&](const HttpRequest& request) {
        told += request.url.find("action=sync&") != std::string::npos;
        return server.Serving()(request);
    });
    // 30 merges take 3 seconds, well under the sync interval. The one question comes from the 20th
    // merge, where the first reward is reached, and the ten after it ask nothing.
    for (int merges = 0; merges < 30; ++merges) {
        Merge(1);
        Pass(0.1);
    }
    EXPECT_EQ(Table().LastReceivedRewardIndex(), 0);
    EXPECT_EQ(told, 1);
}

// What it says is older than the answer to the question at the merge.
TEST_F(AccountTest, AnAnswerThatComesLateTakesNoMergesBack) {
    Play();
    Merge(10);
    Pass(70);
    bool isLate = false;
    host.outside.http.Serve("http://test/", [&](const HttpRequest& request) {
        auto answer = server.Serving()(request);
        if (!isLate && request.url.find("action=leaderboardWeeklyUserRank") != std::string::npos) {
            isLate = true;
            answer.after = 3;
        }
        return answer;
    });
    // Goes in tenths to stop right after the question was asked, while its answer is still on the
    // way.
    for (int tenths = 0; tenths < 700 && !isLate; ++tenths) Pass(0.1);
    ASSERT_TRUE(isLate);
    Merge(10);
    Pass(4);
    // The late answer knows of 10 merges. Taking it at its word would lose the 10 made meanwhile.
    EXPECT_EQ(Table().LocalPoints()->AsInt(), 20);
}

TEST_F(AccountTest, TheTableThatIsOpenWhenTheWeekTurnsShowsWhatComesNext) {
    const auto clock = host.device.utcTime;
    const int week = gameserver::WeekOf(clock().UnixSeconds());
    // Sets the clock 180 seconds before the next week. Play and the first Pass use 80 of them, so
    // the week turns during the 130 with the table open.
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
    // The first round waits for the prize, the second shows that further syncs do not add it
    // again.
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
        PlayOn(there.Serving());
        Rewards rewards;
        Table().TryReset(rewards);
        return rewards.size();
    };
    GameServer friends{{.folder = host.device.dataFolder + "/friends", .salt = "a cup of water at noon"}};
    // Index 1 was reached without a claim, which makes at least the rewards 0 and 1 due on
    // leaving.
    EXPECT_GE(playOn(friends), 2u);
    EXPECT_EQ(Table().GetNextPointsTarget(), 20);
    EXPECT_EQ(playOn(server), 0u);
    EXPECT_FALSE(Table().ShouldReset());
    // 25 pass the first target of 20. With the 70 from before it would be 95, and index 1 would be
    // reached again.
    Merge(25);
    Pass(65);
    EXPECT_EQ(Table().LastReceivedRewardIndex(), 0) << "for these alone";
}

TEST_F(AccountTest, AServerThatHasMissedWeeksCountsOnlyTheMergesOfThisOne) {
    Play();
    Merge(10);
    Pass(65);
    GameServer desktop{{.folder = host.device.dataFolder + "/desktop", .salt = "a cup of water at noon"}};
    PlayOn(desktop.Serving());
    Merge(900);
    Pass(65);
    host.Sleep(7 * 24 * 60 * 60);
    Pass(5);
    Rewards rewards;
    ASSERT_TRUE(Table().TryReset(rewards));
    Merge(25);
    Pass(65);
    const int place = Table().Player().place;

    // This server last heard of 10 merges, and there are 935 by now. Of the difference of 925 it
    // may count just the 25 made this week.
    PlayOn(server.Serving());
    EXPECT_EQ(Table().LocalPoints().Get(), 25);
    EXPECT_EQ(Table().LastReceivedRewardIndex(), 0);
    EXPECT_FALSE(Table().ShouldReset());
    EXPECT_NEAR(Table().Player().place.Get(), place, 2) << "the server knows it, too";

    GameServer friends{{.folder = host.device.dataFolder + "/friends", .salt = "a cup of water at noon"}};
    PlayOn(friends.Serving());
    EXPECT_EQ(Table().LocalPoints().Get(), 25) << "also one that has never seen him";
    EXPECT_FALSE(Table().ShouldReset());
}

TEST_F(AccountTest, AServerThatHasNeverSeenHimCountsNoMergesOfTheWeekBefore) {
    Play();
    for (int week = 0; week < 2; ++week) {
        Merge(100);
        Pass(65);
        host.Sleep(7 * 24 * 60 * 60);
        // After the second week no time passes, so the game learns that the week is over on the
        // new server.
        if (week == 0) Pass(5);
    }
    GameServer friends{{.folder = host.device.dataFolder + "/friends", .salt = "a cup of water at noon"}};
    PlayOn(friends.Serving(), 15);
    const int first = Table().Player().place;
    Pass(65);
    EXPECT_EQ(Table().Player().place, first) << "whoever leaves at once has merged nothing, either";
}

TEST_F(AccountTest, TwoServersThatKnowOfAWeekBringOnePrize) {
    GameServer laptop{{.folder = host.device.dataFolder + "/laptop", .salt = "a cup of water at noon"}};
    const auto playOn = [this](GameServer& there, int merges) {
        PlayOn(there.Serving());
        Merge(merges);
        Pass(65);
    };
    Play();
    // In each round both servers owe a prize for the same week. Nothing is claimed, so one may be
    // waiting after the first round and two after the second.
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
        // No id is given, so the done actions cannot be the reason for a refusal.
        Account().ProcessActions({{"rewardLeaderboard", ToJson(prize).Write()}});
        return Account().UnresolvedLeaderboardRewards()->size() > before;
    };
    const int week = gameserver::WeekOf(ServerTimeController::Now().UnixSeconds());
    // Two weeks later both week and week + 1 are over, so what turns down week - 1 is the older
    // save and not the calendar.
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
        // Counts from the clock as it was at the start, so the shifts do not add up: the days go
        // back one week, to the present, and once more.
        host.device.utcTime = [clock, days] { return clock() + TimeSpan::FromDays(days); };
        host.Sleep(180);  // so long that the game is loaded anew
        Pass(70);
        EXPECT_FALSE(Table().TryReset(rewards)) << days;
    }
}

}  // namespace
}  // namespace dawn

/*
 * Tests clans from the player's side: membership, help, clashes and raids, and chat. One group of
 * tests goes through the test server, where the friend acts as the second member and `server.On`
 * spoils or delays chosen answers; another hands event lists straight to `ApplyServerResponse`, so
 * that the points are known exactly. `Pass` lets the game run, while `host.Sleep` moves the clock
 * on without it. Gems are added and spent in equal amounts in several tests, so that a later
 * change in their amount can come only from rewards.
 */
#include "engine/content/Assets.h"
#include "game/clans/tests/ClanTest.h"

#include "framework/session/IGameCycle.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/city/AbsenceNews.h"
#include "game/clans/ClanEventKinds.h"
#include "game/clans/ClanRaid.h"
#include "game/clans/ClanScreenIds.h"
#include "game/merge/MergeMessages.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/modules/StorageModules.h"
#include "game/raids/RaidMechanic.h"
#include "game/rewards/TimeSkips.h"
#include "game/server/Leaderboards.h"

namespace dawn {
namespace {

TEST(ClanContentTest, DesignersAreToldWhatIsWrong) {
    ClanSettings clans;
    clans.defaultIcon = "Wolf";
    clans.defaultBackground = "Sand";
    // The same single entry goes into both lists, so one default is found and the other is
    // missing. Each check therefore yields exactly one message, first for the backgrounds and then
    // for the icons.
    clans.bannerIcons = clans.bannerBackgrounds = {{.type = "Wolf"}};
    EXPECT_EQ(clans.Validate(), std::vector<std::string>{"В массиве бекграундов баннеров отсутствует дефолтный!"});
    clans.bannerIcons = clans.bannerBackgrounds = {{.type = "Sand"}};
    EXPECT_EQ(clans.Validate(), std::vector<std::string>{"В массиве иконок баннеров отсутствует дефолтная!"});

    ConsumablesClanEventSettings clash;
    clash.consumablePoints.Set(Currency::WaterSkipSmall, 1);
    EXPECT_TRUE(clash.Validate().empty());
    clash.consumablePoints.Set(Currency::TimeSkipSuperSmall, 1);
    EXPECT_EQ(clash.Validate().size(), 1u);
}

// ---- membership ----

using ClansTest = ClanTest;

TEST_F(ClansTest, TheyOpenInTheSecondCityWhereverThePlayerIs) {
    EXPECT_FALSE(ClanController::AreClansOpen());
    EventsMode::Get()->CheatLoadEvent(0);
    Pass(15);
    // Makes sure that an event's city really is the current one; otherwise the check below would
    // only repeat the first.
    ASSERT_TRUE(ICenter::Current()->EventId());
    EXPECT_FALSE(ClanController::AreClansOpen());
}

TEST_F(ClansTest, AClanIsFoundedLedAndLeft) {
    int left = 0, leaders = 0;
    // Counts only a message that carries the clan's name, so a leave message with an empty or
    // other name would show up as a wrong count at the end.
    Message::Receive<ClanLeaveMessage>().Subscribe(
        life, [&](const ClanLeaveMessage& message) { left += message.Name == "Wolves"; });
    Message::Receive<ClanLeaderChangedMessage>().Subscribe(life, [&] { ++leaders; });
    EXPECT_LE(Clan().CanCreateOrJoinClanIn(), TimeSpan());
    Found("Wolves");
    EXPECT_TRUE(Clan().IsLeader());
    EXPECT_EQ(Clan().Banner()->ToString(), "Fox|Red");
    // Founding a clan starts a wait of about a day before the next one can be founded or joined.
    // Before it the remaining time was zero or less, which means that it is allowed.
    EXPECT_GT(Clan().CanCreateOrJoinClanIn().TotalHours(), 23.9);
    Invite();
    EXPECT_TRUE(Wait(Clan().UpdateMyClanInfo()).isValid);
    EXPECT_EQ(Clan().MembersCount(), 2);

    EXPECT_EQ(Wait(Clan().LeaveClan()).errorCode, 9012) << "somebody is still there";
    const std::string friendId = Wait(other->Sync(1, 0, 0, 0), 1).data.uid;
    // The leader cannot leave while the friend is still a member, so he first hands over the lead.
    // After that he is a plain Member and the same call to leave succeeds.
    EXPECT_TRUE(Wait(Clan().MakeNewClanLeader(friendId)).isValid);
    EXPECT_EQ(Clan().Role(), EClanRole::Member);
    EXPECT_EQ(leaders, 1);
    // By now the friend leads and the player is a Member. The attempt throws in the game, where
    // the refused leave above came back with an errorCode.
    EXPECT_THROW(Wait(Clan().ClanUserDelete(friendId)), ArgumentError);
    EXPECT_TRUE(Wait(Clan().LeaveClan()).isValid);
    EXPECT_FALSE(Clan().InClan());
    EXPECT_EQ(left, 1);
    // One more answer from the server after the leave, to see that having no clan is not taken for
    // a change of leader.
    EXPECT_TRUE(Wait(Clan().SearchClans("", EClanSearchOption::ShowAll)).isValid);
    EXPECT_EQ(leaders, 1) << "no clan, no new leader";
}

TEST_F(ClansTest, WhoIsSentAwayIsToldOnce) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    EXPECT_EQ(Clan().Role(), EClanRole::Member);
    EXPECT_FALSE(Chat().Messages().empty());
    int left = 0;
    // Counts only those messages that say somebody else ended the membership.
    Message::Receive<ClanLeaveMessage>().Subscribe(
        life, [&](const ClanLeaveMessage& message) { left += !message.IsSelfLeave; });
    ASSERT_TRUE(Wait(other->ClanUserDelete(id, ServerUserController::Get()->Me()), 1).isValid);
    // The chat is empty already after this request and its six seconds. The 80 seconds that follow
    // leave room for further syncs, and the leave must still have been told just once.
    Wait(Clan().SearchClans("", EClanSearchOption::ShowAll));
    EXPECT_TRUE(Chat().Messages().empty());
    Pass(80);
    EXPECT_FALSE(Clan().InClan());
    EXPECT_EQ(left, 1);
}

TEST_F(ClansTest, WhatHappenedToHimIsReadAlsoByWhoQuitsBeforeHeIsFree) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    const std::string me = ServerUserController::Get()->Me(), friendId = Wait(other->Sync(1, 0, 0, 0), 1).data.uid;
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    // Saves and continues from that save, as if the player had quit and come back. What he has not
    // been told yet must therefore survive in the save.
    const auto quit = [this] {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(20);
    };
    // With the leaderboard open the news has to wait, even after a sync and 70 more seconds. It
    // shows after the first restart, and once it is confirmed the second restart must not bring it
    // back.
    const auto hearBusily = [&](const char* news) {
        Open(Screens::ClansLeaderboardScreen);
        Wait(Clan().Sync());
        Pass(70);
        EXPECT_FALSE(CanRead(news));
        quit();
        EXPECT_TRUE(CanRead(news));
        Tap("okButton");
        quit();
        EXPECT_FALSE(CanRead(news)) << "he has read it";
    };
    ASSERT_TRUE(Wait(other->ClanMakeNewLeader(id, me), 1).isValid);
    hearBusily("You lead the clan");
    // The lead goes back to the friend first, who then sends the player away as the leader of the
    // clan. This gives the second kind of news its own round.
    ASSERT_TRUE(Wait(Clan().MakeNewClanLeader(friendId)).isValid);
    ASSERT_TRUE(Wait(other->ClanUserDelete(id, me), 1).isValid);
    hearBusily("not in this clan any more");
}

TEST_F(ClansTest, WhoLeavesAgainHasOnlyNotHeardTheAnswer) {
    Found("Wolves");
    server.On("clanUserDelete").Next(Treatment::BadDigest);
    EXPECT_FALSE(Wait(Clan().LeaveClan()).isValid);
    EXPECT_TRUE(Clan().InClan());
    // The first request had reached the server and only its answer was spoilt, so the game still
    // believed in the clan. The second gets no valid answer either, as the player is out already,
    // yet the game now accepts that he has left.
    EXPECT_FALSE(Wait(Clan().LeaveClan()).isValid);
    EXPECT_FALSE(Clan().InClan());
}

TEST_F(ClansTest, WhoWasSentAwayComesBackWhenHeIsInvited) {
    Found("Wolves");
    Invite();
    const std::string uid = Wait(other->Sync(1, 0, 0, 0), 1).data.uid;
    ASSERT_TRUE(Wait(Clan().ClanUserDelete(uid)).isValid);
    // Whoever was sent away cannot simply join again; the same request succeeds at the end of the
    // test, after InviteAgain.
    EXPECT_FALSE(Wait(other->ClanJoinRequest(Clan().Id()), 1).isValid);
    ASSERT_TRUE(Wait(Chat().LoadMessages(), 1));
    EXPECT_EQ(Chat().Messages().back().Text, "Friend <b>");
    // The last chat message carries the id of the one who was sent away, which is what an
    // invitation needs. After InviteAgain the text is unchanged and only the id is gone. The name
    // keeps its "<b>" as it was typed.
    EXPECT_EQ(Chat().Messages().back().UserId, uid);
    ASSERT_TRUE(Wait(Clan().InviteAgain(uid), 1).isValid);
    ASSERT_TRUE(Wait(Chat().LoadMessages(), 1));
    EXPECT_EQ(Chat().Messages().back().Text, "Friend <b>");
    EXPECT_EQ(Chat().Messages().back().UserId, "") << "there is nobody left to invite";
    EXPECT_TRUE(Wait(other->ClanJoinRequest(Clan().Id()), 1).isValid);
}

TEST_F(ClansTest, WhoIsMadeLeaderWhileHePlaysOnAnotherServerHearsOfIt) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    const std::string me = ServerUserController::Get()->Me();
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    GameServer home({.folder = host.device.dataFolder + "/home", .salt = Settings().Salt()});
    PlayOn(home);
    // This server knows nothing of the Crows, so after 80 seconds there the game shows no clan,
    // though the membership on the first server goes on.
    Pass(80);
    EXPECT_FALSE(Clan().InClan());
    PlayOn(server);
    ASSERT_TRUE(Wait(other->ClanMakeNewLeader(id, me), 1).isValid);
    // Gives the game more than a minute to ask the server by itself; nothing in the test calls
    // Sync here.
    Pass(80);
    EXPECT_TRUE(Clan().IsLeader());
    EXPECT_TRUE(CanRead("You lead the clan"));
}

TEST_F(ClansTest, AnotherServerHasOtherClansAndSendsNobodyAway) {
    Found("Wolves");
    GameServer friends({.folder = host.device.dataFolder + "/friends", .salt = Settings().Salt()});
    PlayOn(friends);
    // Looks after every second, so that a notice that shows only for a moment is caught too. One
    // look after 80 seconds could miss it.
    for (int i = 0; i < 80; ++i) {
        Pass(1);
        EXPECT_FALSE(CanRead("not in this clan any more"));
    }
    EXPECT_FALSE(Clan().InClan());
    PlayOn(server);
    Pass(80);
    // Name and lead come back from the first server, where the clan went on existing.
    EXPECT_EQ(Clan().Name().Get(), "Wolves");
    EXPECT_TRUE(Clan().IsLeader());
}

TEST_F(ClansTest, AnAnswerFromBeforeChangesNothing) {
    Found("Wolves");
    // The answer to the sync is held back for eight seconds. The leave is asked for later but
    // answered within one, so the sync's answer, which still knows the clan, arrives last and must
    // not put the player back into it.
    server.On("clanStatus").Next(Treatment::Fair, 8);
    auto late = Clan().Sync();
    ASSERT_TRUE(Wait(Clan().LeaveClan(), 1).isValid);
    Pass(10);
    EXPECT_FALSE(Clan().InClan());
    EXPECT_TRUE(Clan().Id()->empty());

    server.On("clanStatus").Always(Treatment::NoConnection);
    // A sync without a connection reports its own error code and leaves the membership as it was.
    EXPECT_EQ(Wait(Clan().Sync()).errorCode, ERROR_CODE_NO_INTERNET);
    EXPECT_FALSE(Clan().InClan());
}

// Whoever ran a server could fill it, before there were limits.
TEST_F(ClansTest, AFloodedSaveGetsSmallWhenItIsLoaded) {
    // Measures a copy that has been through the save stream's cloning, not the object that was
    // filled, since the limits take effect on loading.
    const auto sizeOnceLoaded = [](const auto& status) {
        return SaveStream::GetBytes({SaveStream::Clone(*SaveStream::Clone(status)).get()}).size();
    };
    const std::string endless(100'000, 'x');
    ClanStatus clan;
    clan.Name = clan.ClanLeaderId = endless;
    clan.Notices.assign(10'000, {"Wolves", "Wolf|Blue"});
    // The two texts hold 200,000 characters, and this notice adds 100,000 to a list of 10,000. To
    // stay below 10,000 bytes, long texts and the length of the list must both be cut.
    clan.Notices.back().Name = endless;
    EXPECT_LT(sizeOnceLoaded(clan), 10'000u);
    ClanEventsStatus events;
    // A thousand events and a thousand entries for paid ones cannot both be kept whole in fewer
    // than 2000 bytes.
    for (int i = 0; i < 1000; ++i) {
        events.clanEvents.push_back(MakeClanEvent("gem_counter"));
        events.paidEvents.Set(i, 0);
    }
    EXPECT_LT(sizeOnceLoaded(events), 2000u);
    ClanSupportStatus help;
    help.supportActions.assign(10'000, {.supporterName = "Anna"});
    EXPECT_LT(sizeOnceLoaded(help), 2000u);
}

TEST_F(ClansTest, AServerThatContradictsItselfIsAskedNoFasterForThat) {
    Found("Wolves");
    int left = 0;
    Message::Receive<ClanLeaveMessage>().Subscribe(life, [&] { ++left; });
    // Only this one question is answered as if the player were not in the clan; the others still
    // know him there. If one answer put him out and the next took him back without a pause, the
    // count of leave messages would grow with each round for 30 seconds.
    server.On("clanInfo").Always(ServerError::NotInThatClan);
    Wait(Clan().Sync(), 30);
    EXPECT_LE(left, 2);
}

// ---- help ----

struct ClanHelpTest : ClanTest {
    // Starts constructions one after another until one has more than 20 seconds left, so that it
    // does not end by itself while the test is still asking for help. Shorter ones that were
    // started on the way go on running. It throws if no module qualifies.
    ModuleController& Build() {
        Data(Currency::Gems)->Add(1000);
        for (ModuleController* module : ICenter::Current()->Modules()) {
            if (!module->CanStartConstruction(false) || module->IsConstructing()) continue;
            module->ConstructionCost();
            ConstructionController::Get().StartConstruction(*module);
            if (module->ConstructionTimer() && module->ConstructionTimer()->TimeLeft() > TimeSpan::FromSeconds(20))
                return *module;
        }
        throw InvalidOperation("nothing to build");
    }
    // The friend helps with everything.
    void HelpFromFriend() {
        for (const SupportRequestData& request : Wait(other->GeSupportRequests(), 1).data)
            Wait(other->SupportToMember(request.help_id), 1);
    }
};

TEST_F(ClanHelpTest, AClanSpeedsUpAConstruction) {
    ModuleController& module = Build();
    const MySupportRequest request = MySupportRequest::Create(module);
    EXPECT_EQ(Support().IsCanAskSupport(request), SupportStatusType::NotInClan);
    Found("Wolves");
    Invite();
    // A failed request must not leave the construction marked as asked for. The status goes back
    // to None, and the same request can be sent again and then counts as InProgress.
    server.On("helpRequest").Next(Treatment::HttpError);
    EXPECT_FALSE(Wait(Support().AskSupportFor(request), 1));
    EXPECT_EQ(Support().IsCanAskSupport(request), SupportStatusType::None);
    EXPECT_TRUE(Wait(Support().AskSupportFor(request), 1));
    EXPECT_EQ(Support().IsCanAskSupport(request), SupportStatusType::InProgress);
    HelpFromFriend();
    // A little over a minute, in which the game fetches the friend's help by itself.
    Pass(65);
    EXPECT_FALSE(module.IsConstructing()) << "five minutes are saved at least";
}

TEST_F(ClanHelpTest, HelpComesAlsoWhereTheAnswerToTheRequestWasLost) {
    ModuleController& module = Build();
    const MySupportRequest request = MySupportRequest::Create(module);
    Found("Wolves");
    Invite();
    // Both requests reach the server and both answers are spoilt, so to the game each looks like a
    // failure. The server must still hold just one request for this construction, which is counted
    // by its description, and the friend's help must reach it.
    for (int i = 0; i < 2; ++i) server.On("helpRequest").Next(Treatment::BadDigest);
    EXPECT_FALSE(Wait(Support().AskSupportFor(request), 1));
    EXPECT_EQ(Support().IsCanAskSupport(request), SupportStatusType::None) << "he may ask again";
    EXPECT_FALSE(Wait(Support().AskSupportFor(request), 1));
    EXPECT_EQ(
        std::ranges::count(Wait(other->GeSupportRequests(), 1).data, request.Info, &SupportRequestData::description),
        1);
    HelpFromFriend();
    Pass(65);
    EXPECT_FALSE(module.IsConstructing());
}

TEST_F(ClanHelpTest, HelpWaitsUntilItCanBeUsed) {
    Found("Wolves");
    Invite();
    // Nothing is known of raids here, as before they have come up.
    EXPECT_TRUE(Wait(Support().AskSupportFor(MySupportRequest::ForTroops(1, 2, 10, TimeSpan::FromHours(2))), 1));
    HelpFromFriend();
    Pass(65);

    struct Raids : IRaidsForClans {
        bool IsActive() const override { return true; }
        HelpTarget TroopsInProduction(int troops) const override {
            // The target is const here, so the callback adds to a mutable field. It sums up the
            // seconds, which makes a second use of the same help visible.
            return {HelpTarget::InProgress, TimeSpan::FromHours(2), [this](int seconds) { saved += seconds; }};
        }
        HelpTarget RaidInProgress(int) const override { return {HelpTarget::Gone}; }
        bool IsTitle(const std::string&) const override { return false; }
        void GatherArmyForClan() override {}
        Stream<TimeSpan> RaidClaimed() const override { return {}; }
        Stream<Troops> TroopsReceived() const override { return {}; }
        mutable int saved = 0;
    } raids;
    ServicesRegistry::Register<IRaidsForClans>(life, raids);
    // The help came while no raids were registered and had to be kept. Now two hours are left,
    // which is 7200 seconds, and a tenth of them is 720. Publishing the message again must not add
    // to that; help used twice would give 1440.
    Message::Publish(LoadGameModeMessage{VirodaMode::Get(), 0});
    EXPECT_EQ(raids.saved, 720) << "a tenth of what is left";
    Message::Publish(LoadGameModeMessage{VirodaMode::Get(), 0});
    EXPECT_EQ(raids.saved, 720) << "once";
}

TEST_F(ClanHelpTest, WhatOthersAskForIsReadWithCare) {
    const struct {
        int type;
        const char *info, *text;
    } cases[] = {
        {2, R"({"resourceType":1,"level":3,"amount":12})", "Motorcycles: 12, level 3"},
        {2, R"({"resourceType":77,"level":3,"amount":12})", "Needs a hand"},
        {1, R"({"level":1,"center":"<size=900>x","name":"y","centerUniqueID":1})", "Needs a hand"},
        {1, R"({"level":1,"center":"{city1.name}","name":"{saves.notWritten}"})", "Needs a hand"},
        {1, R"({"level":1,"center":"{canteen.name}","name":"{canteen.name}"})", "Needs a hand"},
        {3, R"({"difficlty":1,"name":"{saves.notWritten}"})", "Needs a hand"},
        {1, "{\"level\":", "Needs a hand"},
        {99, "{}", "Needs a hand"},
    };
    // Info comes from other players, so only the first case is turned into a description. A
    // resource type of 77, markup in a name, keys of other texts, broken json and an unknown
    // request type each give the same neutral line.
    for (const auto& each : cases)
        EXPECT_EQ(Support().GetLocalizedDescription({each.type, 1, each.info}), each.text) << each.info;
    // The other direction: what the configured neighbours ask for has to pass the same checks, so
    // a need that can no longer be read is noticed here.
    for (const HelpIdea& idea : Assets::Get().FindUnique<ServerSettingsConfig>()->neighboursNeed) {
        const std::string info = idea.info.Write();
        EXPECT_NE(Support().GetLocalizedDescription({static_cast<int>(idea.type), 1, info}), "Needs a hand") << info;
    }
}

TEST_F(ClanHelpTest, HelpsComeBackAtTheirHour) {
    Found("Wolves");  // it is noon, and they come back at three
    // Time enough for neighbours to ask for help, and little enough that it is still less than
    // three hours to the hour at which helps come back.
    Pass(400);
    const auto requests = Wait(Support().GeSupportRequests(), 1);
    ASSERT_FALSE(requests.data.empty()) << "neighbours need help, too";
    EXPECT_TRUE(Wait(Support().SupportToMember(requests.data[0].help_id), 1).isValid);
    EXPECT_EQ(Support().SupportRequestsCount(), 2);
    EXPECT_LT(Support().Timer().Get()->TimeLeft().TotalHours(), 3);
    // One help was given, so two are left. Three hours after noon the count is back at three, and
    // the timer then runs to the same hour of the next day, which is more than 23 hours away.
    host.Sleep(3 * 60 * 60);
    Pass(1);
    EXPECT_EQ(Support().SupportRequestsCount(), 3);
    EXPECT_GT(Support().Timer().Get()->TimeLeft().TotalHours(), 23);
}

// ---- events ----

struct ClanEventsTest : ClanTest {
    // `clanValue` is the total that the server reports for the clan. A `timeToEnd` of 0 makes an
    // event that is over already.
    static ClanEventData Clash(int id, int clanValue, int timeToEnd = 1000) {
        return {.eventId = id,
                .type = EClanEventType::Clan,
                .timeToEnd = timeToEnd,
                .counter = "gem_counter",
                .clanValue = clanValue,
                .totalTime = 2000};
    }
};

TEST_F(ClanEventsTest, RewardsFollowWhatTheClanHasDone) {
    ClanEventSettings settings;
    settings.tableReward = {{100}, {300}, {600}};
    // The index is that of the last reward reached, and -1 means none: 99 points are too few for
    // the first, 100 are enough. Beyond the table every further 10 points count as one more, so
    // 619 gives 3 and 620 gives 4.
    const std::pair<int, int> reached[] = {{0, -1}, {99, -1}, {100, 0}, {299, 0}, {600, 2}, {619, 3}, {620, 4}};
    for (const auto& [points, index] : reached)
        EXPECT_EQ(settings.RecalculateLastReceivedReward(points), index) << points;
    EXPECT_EQ(settings.GetRequiredPointsForReward(5), 630);
    // The table ends at index 2, and 2500 points beyond it are 250 repeats of 10, so the index is
    // 252.
    EXPECT_EQ(settings.RecalculateLastReceivedReward(600 + 10 * 250), 252);
    EXPECT_LT(settings.RecalculateLastReceivedReward(INT_MAX), 20'000) << "whatever the server says";
    // With no step between repeats there is nothing to divide by, and the index stays at the last
    // entry of the table.
    settings.extraRequiredPointsPerRepeatableReward = 0;
    EXPECT_EQ(settings.RecalculateLastReceivedReward(9999), 2);
}

TEST_F(ClanEventsTest, AStageThatTheClanHasReachedStaysReachedWhenLaterGamesAskForMore) {
    ClanEventSettings small, large;
    small.tableReward = {{100}, {300}};
    large.tableReward = {{100}, {900}};
    const auto event = MakeClanEvent("gem_counter");
    event->Run(small, [] {});
    event->Sync(Clash(7, 300));
    // From here on the second stage asks for 900. With 301 points the larger table alone would
    // give index 0, but the stage was reached at 300 and stays. With 299 the clan is below what it
    // had then, so the index is worked out anew and falls to 0.
    event->Run(large, [] {});
    event->Sync(Clash(7, 301));
    EXPECT_EQ(event->LastReceivedRewardIndex(), 1);
    event->Sync(Clash(7, 299));
    EXPECT_EQ(event->LastReceivedRewardIndex(), 0) << "the clan has less than before";
}

TEST_F(ClanEventsTest, EventsCountReportAndEndWithRewards) {
    EXPECT_EQ(Events()
                  .ApplyServerResponse(
                      {Clash(7, 150), Clash(8, 0, 0), {.eventId = 9, .timeToEnd = 50, .counter = "dance_counter"}})
                  .Points,
              0);
    GenericClanEvent* clash = Events().TryGetClanClashEvent();
    ASSERT_TRUE(clash);
    EXPECT_EQ(Events().GetCurrentEventsForServer().size(), 1u) << "the others are over or unknown";
    int asked = 0;
    Events().OnForceUpdate().Subscribe(life, [&] { ++asked; });
    // Adding gems does not count, only spending them. The server's 150 and the 40 spent make 190,
    // which asks for nothing yet. The next two steps lead to 200 and 210, and the server must be
    // asked once for them, not twice.
    Data(Currency::Gems)->Add(500);
    Data(Currency::Gems)->Spend(40, CurrencySpendContext::Ignore());
    EXPECT_EQ(clash->GetLocalClanValue(), 190);
    EXPECT_EQ(asked, 0);
    Data(Currency::Gems)->Spend(10, CurrencySpendContext::Ignore());
    Data(Currency::Gems)->Spend(10, CurrencySpendContext::Ignore());
    EXPECT_EQ(asked, 1) << "the next reward is reached";

    // The report holds what was spent here, 40 + 10 + 10 = 60, and names the counter it came from.
    // The clan's new total of 560 is taken from the server and reaches the second reward.
    const SyncPointData report = Events().ApplyServerResponse({Clash(7, 560)});
    EXPECT_EQ(report.Points, 60);
    EXPECT_EQ(report.Source, "gem_counter");
    EXPECT_EQ(clash->LocalValue(), 60);
    EXPECT_EQ(clash->LastReceivedRewardIndex(), 1);
    const BigNumber nitra = Data(Currency::CardLevelResource)->Amount(), gems = Data(Currency::Gems)->Amount();
    // Two rewards are reached, at index 0 and 1. This claims the first, and the second is left for
    // the end of the event.
    clash->ClaimReward();
    EXPECT_EQ(Data(Currency::CardLevelResource)->Amount(), nitra + 100);

    int closed = 0;
    Message::Receive<ClanEventCloseMessage>().Subscribe(life, [&] { ++closed; });
    // An event that is missing from the list has ended. The game closes it once and pays the
    // reward that was not claimed.
    Events().ApplyServerResponse({});
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 15) << "what was still due";
    EXPECT_FALSE(Events().TryGetClanClashEvent());
    Pass(1);
    EXPECT_TRUE(CanRead("The clash is over"));
}

TEST_F(ClanEventsTest, WhoComesBackHearsOfTheClashWithAllElse) {
    Events().ApplyServerResponse({Clash(7, 560)});
    // No time passes between the end of the clash and the welcome message, so the window that the
    // test before this one sees after a second has not come up yet. The news takes its place and
    // hands out the rewards through `take`.
    Events().ApplyServerResponse({});
    std::vector<AbsenceNews> news;
    Message::Publish(WelcomeBackMessage{news});
    ASSERT_EQ(news.size(), 1u);
    EXPECT_FALSE(news.front().brings.empty());
    news.front().take();
    Pass(2);
    EXPECT_FALSE(CanRead("The clash is over")) << "once is enough";
}

TEST_F(ClanEventsTest, AWeekThatEndsWithoutHimPaysWhatHisClanHasReached) {
    Found("Wolves");
    Invite();
    Wait(Clan().Sync());
    const GenericClanEvent& clash = *Events().TryGetClanClashEvent();
    ASSERT_FALSE(clash.HasRewards());
    // The friend's points go to the server only. The player's game does not sync before the week
    // is over, so at the end it has to learn from the server what the clan reached.
    ASSERT_TRUE(Wait(other->ClanEvents(Clan().Id(), "", {{.eventId = clash.EventId, .count = 1500}}), 1).isValid);
    ASSERT_FALSE(clash.HasRewards()) << "his game has not seen it";
    const BigNumber gems = Data(Currency::Gems)->Amount();
    host.Sleep(7 * 24 * 60 * 60);
    // The sum is compared after each of three minutes: it must be complete after the first and
    // must not grow again with later syncs.
    for (int minute = 0; minute < 3; ++minute) {
        Pass(60);
        EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 15 + 30 + 40) << "with what the neighbours did, and once";
    }
}

TEST_F(ClanEventsTest, WhatHeDidWhileTheHostWasAwayCountsThoughTheWeekIsOver) {
    Found("Wolves");
    const int clash = Events().TryGetClanClashEvent()->EventId;
    // From here every request fails at once, so the game cannot learn that the week has ended, nor
    // report what was spent.
    host.outside.http.Serve("http://test/", [](const HttpRequest&) { return Timed{HttpResponse::NoConnection(), 0}; });
    const BigNumber gems = Data(Currency::Gems)->Amount();
    // Two weeks go by, with 1000 gems spent in the first and 500 in the second. As the game still
    // knows only the old clash, both belong to it, and the server counts 1500 when it can be
    // reached again.
    for (const int spent : {1000, 500}) {
        Data(Currency::Gems)->Add(spent);
        Data(Currency::Gems)->Spend(spent, CurrencySpendContext::Ignore());
        host.Sleep(7 * 24 * 60 * 60);
        Pass(20);
        EXPECT_EQ(Events().TryGetClanClashEvent()->EventId, clash) << "he has heard of no other";
    }
    host.outside.http.Serve("http://test/", server.Serving());
    for (int minute = 0; minute < 4; ++minute) {
        Pass(60);
        EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 15 + 30 + 40) << "with what the neighbours did, and once";
    }
    EXPECT_EQ(Clan().AllPoints(), 1500);
}

// He hears of it a minute later.
TEST_F(ClanEventsTest, WhoIsInAnotherClanAlreadyIsPaidByTheOneThatSentHimAway) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    Data(Currency::Gems)->Add(40);
    Data(Currency::Gems)->Spend(40, CurrencySpendContext::Ignore());
    // Reports the 40 gems to the Crows before the friend adds 1500 and sends the player away.
    Wait(Clan().Sync());
    const int clash = Events().TryGetClanClashEvent()->EventId;
    ASSERT_TRUE(Wait(other->ClanEvents(id, "", {{.eventId = clash, .count = 1500}}), 1).isValid);
    ASSERT_TRUE(Wait(other->ClanUserDelete(id, ServerUserController::Get()->Me()), 1).isValid);
    const BigNumber gems = Data(Currency::Gems)->Amount();
    Wait(Clan().SearchClans("", EClanSearchOption::ShowAll), 1);
    Found("Wolves");
    Data(Currency::Gems)->Add(70);
    Data(Currency::Gems)->Spend(70, CurrencySpendContext::Ignore());
    Pass(130);
    // Two stages are paid for the Crows' clash although the player is in the Wolves by now. The 70
    // gems spent since the founding must count for the Wolves alone, and the 40 from before must
    // not be carried over.
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 15 + 30);
    EXPECT_EQ(Events().TryGetClanClashEvent()->LocalValue(), 70) << "the rest was for the Crows";
    EXPECT_EQ(Clan().Name().Get(), "Wolves");
}

// The answer about the clan may come before that about the player.
TEST_F(ClanEventsTest, WhatWasStillMissingWhenAnEventWasPaidComesLater) {
    Events().ApplyServerResponse({Clash(7, 560)});
    Events().ApplyServerResponse({});
    // Measured after the clash was closed and paid for 560 points, so only what is added later is
    // seen.
    const BigNumber gems = Data(Currency::Gems)->Amount();
    for (int told = 0; told < 2; ++told) {
        // The server now says that the ended clash reached 1500. The difference of 30 gems is paid
        // once, and hearing the same total a second time brings nothing more.
        Message::Publish(Clash(7, 1500, 0));
        Events().ApplyServerResponse({});
        EXPECT_EQ(Data(Currency::Gems)->Amount(), gems + 30);
    }
}

TEST_F(ClanEventsTest, WhatHeDidForHisClanIsThereWhenHeComesBackFromAnotherServer) {
    Found("Wolves");
    const auto spend = [](int gems) {
        Data(Currency::Gems)->Add(gems);
        Data(Currency::Gems)->Spend(gems, CurrencySpendContext::Ignore());
    };
    spend(40);
    Wait(Clan().Sync());
    GameServer home({.folder = host.device.dataFolder + "/home", .salt = Settings().Salt()});
    PlayOn(home);
    Pass(80);
    spend(500);
    PlayOn(server);
    Pass(80);
    const GenericClanEvent& clash = *Events().TryGetClanClashEvent();
    // Only the 40 spent for this clan come back; the 500 spent on the other server are not mixed
    // in. Five more make 45 for both the player and the clan, which shows that the first 40 were
    // not reported twice.
    EXPECT_EQ(clash.LocalValue(), 40);
    spend(5);
    Wait(Clan().Sync());
    EXPECT_EQ(clash.LocalValue(), 45);
    EXPECT_EQ(clash.ClanValue(), 45);
}

TEST_F(ClanEventsTest, EachClashCountsWhatItSays) {
    const auto count = [](const char* counter) {
        for (const RunningClanEventData& event : Events().GetCurrentEventsForServer()) {
            if (event.counter == counter) return event.count;
        }
        // Tells an event that is not running from one that has counted nothing yet.
        return -1;
    };
    Events().ApplyServerResponse(
        {{.eventId = 1, .timeToEnd = 100000, .counter = "consumables_counter", .totalTime = 200000},
         {.eventId = 2, .timeToEnd = 100000, .counter = "gambling_counter", .totalTime = 200000}});
    Data(Currency::ConstructionTicketsSmall)->Add(5);
    Data(Currency::ConstructionTicketsSmall)->Spend(2, CurrencySpendContext::Ignore());
    // Two tickets give 4 points, so each is worth 2; the three that were not spent give none. The
    // two time skips below add 16, which makes 20.
    EXPECT_EQ(count("consumables_counter"), 4);
    TimeSkipController& skips = *ServicesRegistry::Get<TimeSkipController>();
    skips.AddTimeSkip(TimeSkipType::TimeSkip1, 2);
    skips.UseTimeSkip(TimeSkipType::TimeSkip1, skips.GetPayout(TimeSkipType::TimeSkip1, 2));
    EXPECT_EQ(count("consumables_counter"), 20);

    const auto gamble = [] {
        Data(Currency::EventChipResource)->Add(10);
        Data(Currency::EventChipResource)->Spend(3, CurrencySpendContext::Ignore());
    };
    // Chips are spent here with an event's city loaded. Ten are added and three spent, and only
    // the three count.
    EventsMode::Get()->CheatLoadEvent(0);
    Pass(15);
    ASSERT_TRUE(ICenter::Current()->EventId());
    gamble();
    EXPECT_EQ(count("gambling_counter"), 3);
}

struct MergeClashTest : ClanTest {
    MergeClashTest() : ClanTest("merger_counter") {}
};
TEST_F(MergeClashTest, ItGoesOnAfterTheNextStart) {
    Found("Wolves");
    const auto merged = [] {
        Message::Publish(MergeTwoElementMergedMessage{});
        const GenericClanEvent* clash = Events().TryGetClanClashEvent();
        // Gives -1 when no clash is running, so a clash that is lost after the pause cannot be
        // mistaken for one with no merges.
        return clash ? clash->LocalValue().Get() : -1;
    };
    EXPECT_EQ(merged(), 1);
    host.Sleep(200);
    Pass(20);
    // A 2 needs both that the first merge was kept and that the event is listening to merges
    // again.
    EXPECT_EQ(merged(), 2);
}

TEST_F(ClanEventsTest, ArmiesGoToTheClansRaidTwiceADay) {
    struct Army : IClanRaidArmy {
        SingleCurrencyInstance StartPrice() const override { return {Currency::Gems, 1}; }
        int PlayerPower() const override { return 1500; }
    } army;
    ClanRaidController& raid = *ClanRaidController::Get();
    EXPECT_FALSE(raid.TrySendOnRaid(army)) << "there is no clan";
    Found("Wolves");
    Invite();
    ASSERT_TRUE(raid.TryGetRaidClanEvent());
    const int id = raid.TryGetRaidClanEvent()->EventId;
    // The friend has 1000 points, so he stands first in the list. One army of 1500 overtakes him,
    // and the order must change at once, before the server has answered.
    ASSERT_TRUE(Wait(other->ClanEvents(Clan().Id(), "", {{.eventId = id, .count = 1000}}), 1).isValid);
    Wait(Clan().Sync());
    const auto& members = raid.TryGetRaidClanEvent()->Users();
    EXPECT_FALSE(Clan().IsMe(members.at(0).uid));
    EXPECT_TRUE(raid.TrySendOnRaid(army));
    EXPECT_EQ(raid.TryGetRaidClanEvent()->LocalValue(), 1500);
    EXPECT_TRUE(Clan().IsMe(members.at(0).uid)) << "he leads at once";
    EXPECT_TRUE(raid.TrySendOnRaid(army));
    EXPECT_FALSE(raid.TrySendOnRaid(army));
    // Two seconds are much less than the minute between the game's own syncs, so the armies must
    // have been reported when they were sent. The total is the friend's 1000 and two armies of
    // 1500.
    Pass(2);
    EXPECT_EQ(raid.TryGetRaidClanEvent()->ClanValue(), 4000) << "the server knows it, should he leave now";
    LocalizableText reason;
    EXPECT_FALSE(raid.IsRaidAvailable(reason));
    EXPECT_EQ(reason.key, "{clanRaid.noRaids}");
}

// However far it leads beyond a stage, and however little time lies between two of them.
TEST_F(ClanEventsTest, TheStrongestArmyCountsWholeAlsoForTheServer) {
    struct Army : IClanRaidArmy {
        SingleCurrencyInstance StartPrice() const override { return {Currency::Gems, 0}; }
        int PlayerPower() const override { return power; }
        int power = 0;
    } army;
    constexpr int Many = 5000;
    // Adds up 5000 of each kind of troops at their highest level, whose settings stand at
    // MaxLevel() - 1, so the test follows the configuration when it gets stronger troops.
    for (const RaidTroopsConfig* troops : Assets::Get().FindAll<RaidTroopsConfig>())
        army.power += Many * troops->GetSettings(troops->MaxLevel() - 1).power;
    Found("Wolves");
    for (int i = 0; i < ClanRaidController::Get()->MaxSendCount(); ++i)
        EXPECT_TRUE(ClanRaidController::Get()->TrySendOnRaid(army));
    EXPECT_FALSE(ClanRaidController::Get()->TrySendOnRaid(army));
    Wait(Clan().Sync());
    const RaidClanEvent& raid = *ClanRaidController::Get()->TryGetRaidClanEvent();
    EXPECT_EQ(raid.LocalValue(), ClanRaidController::Get()->MaxSendCount() * army.power);
    // Nobody else has joined the clan, so the server's total must equal the player's own; a limit
    // that cut off a part of so strong an army would make them differ.
    EXPECT_EQ(raid.ClanValue().Get(), raid.LocalValue().Get());
}

TEST_F(ClanEventsTest, AStageIsPaidOnceAlsoInAYoungerClanAndNoArmyGoesWhenAllIsOver) {
    struct Army : IClanRaidArmy {
        SingleCurrencyInstance StartPrice() const override { return {Currency::Gems, 10}; }
        int PlayerPower() const override { return 1'000'000; }
    } army;
    const auto raidAt = [](int points) {
        return ClanEventData{.eventId = 100'001,
                             .type = EClanEventType::Clan,
                             .timeToEnd = 1000,
                             .counter = "raid_counter",
                             .clanValue = points,
                             .totalTime = 2000};
    };
    Found("Wolves");
    Events().ApplyServerResponse({raidAt(450'000)});
    ClanRaidController& raids = *ClanRaidController::Get();
    // All stages up to 450,000 points have to be claimed first, which leaves 500,000 as the next
    // target.
    RaidClanEvent& raid = *raids.TryGetRaidClanEvent();
    while (raid.HasRewards()) raid.ClaimReward();
    ASSERT_EQ(raid.GetNextPointsTarget(), 500'000);
    // A clan with only 10 points takes the place of the former total. The target stays at 500,000,
    // so the stages that were paid are not offered a second time.
    Events().ApplyServerResponse({raidAt(10)});
    EXPECT_EQ(raid.GetNextPointsTarget(), 500'000);

    // It ends while the army is being chosen.
    Events().ApplyServerResponse({});
    const BigNumber gems = Data(Currency::Gems)->Amount();
    const int turns = raids.RaidSendCount();
    // The raid is gone, so the attempt must fail before anything is taken: the price of 10 gems
    // stays with the player, and no turn is used up.
    EXPECT_FALSE(raids.TrySendOnRaid(army));
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems);
    EXPECT_EQ(raids.RaidSendCount(), turns);
}

TEST_F(ClansTest, PointsForTheClanCountOnceThoughAnswersAreLost) {
    Found("Wolves");
    const auto spend = [this] {
        Data(Currency::Gems)->Add(40);
        Data(Currency::Gems)->Spend(40, CurrencySpendContext::Ignore());
        Wait(Clan().Sync());
    };
    // The first report does not reach the server and has to be sent again. The second, below,
    // reaches it and only the answer is spoilt, so sending it again must not count. Both times 40
    // gems were spent, which makes 80.
    server.On("clanPointsAdd").Next(Treatment::NoConnection);
    spend();
    server.On("clanPointsAdd").Next(Treatment::BadDigest);
    spend();
    Wait(Clan().Sync());
    Wait(Clan().Sync());
    EXPECT_EQ(Clan().AllPoints(), 80);
}

// ---- raids ----

TEST_F(ClanHelpTest, AClanSpeedsUpRaidsAndTroopsAndCountsThem) {
    RaidMechanic& raids = *RaidMechanic::Get();
    raids.Activate(true);
    Found("Wolves");
    Invite();
    Data(Currency::Oil)->Add(1000);
    TroopsProduction& bikes = *raids.GetProduction(TroopsType::Moto);
    bikes.SetTroopsSelected(10);
    ASSERT_TRUE(bikes.TryStartProduction());
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Policegirl, Heroes::Cook})
        ServicesRegistry::Get<ICardCollection>()->GetCard(id)->UnlockAndSetLevel(1);
    Data(Currency::ArmyMoto)->Add(100);
    Data(ToResource(SupplyId::Oil))->Add(1000);
    const auto longest = [&] { return std::ranges::max(raids.ActiveRaids(), {}, &RaidInstance::Duration); };
    // Moves up through the tiers until some raid takes at least half an hour, or no higher tier is
    // left. A shorter raid would leave too little time to see the help, and would give no points
    // in the clash at the end.
    while (longest()->Duration() < TimeSpan::FromMinutes(30) && !raids.TierInfo()->isFinal) {
        raids.TryUpgradeTier();
        raids.ForceRefresh();
    }
    const auto kept = longest();
    RaidInstance& raid = *kept;
    for (int i = 0; i < 3; ++i) raid.SetHero(i, raid.SuggestedHeroes(i, false).at(0));
    raid.PlayerArmy().SetAmount(TroopsType::Moto, 50);
    ASSERT_TRUE(raid.TryStartRaid());

    const TimeSpan troopsLeft = bikes.FinishTimer()->TimeLeft(), raidLeft = raid.FinishTimer()->TimeLeft();
    ASSERT_GE(raid.Duration(), TimeSpan::FromMinutes(30));
    const MySupportRequest troops = SupportFor(bikes);
    const MySupportRequest fight = SupportFor(raid);
    for (const MySupportRequest& request : {troops, fight}) {
        (void)Support().AskSupportFor(request);  // a double click
        // The first call's task is dropped without waiting for it. The second, made right after,
        // must still succeed and leave the request in progress.
        ASSERT_TRUE(Wait(Support().AskSupportFor(request), 1));
        EXPECT_EQ(Support().IsCanAskSupport(request), SupportStatusType::InProgress);
    }
    HelpFromFriend();
    Pass(65);
    // The test itself lets little more than a minute go by between the two readings, so a
    // difference of over five minutes can come only from help.
    EXPECT_LT(bikes.FinishTimer()->TimeLeft(), troopsLeft - TimeSpan::FromMinutes(5));
    EXPECT_LT(raid.FinishTimer()->TimeLeft(), raidLeft - TimeSpan::FromMinutes(5));
    EXPECT_EQ(Support().IsCanAskSupport(fight), SupportStatusType::None) << "it can be asked for again";

    Events().ApplyServerResponse(
        {{.eventId = 5, .timeToEnd = 100000, .counter = "clash_raids_counter", .totalTime = 200000}});
    const GenericClanEvent& clash = *Events().TryGetClanClashEvent();

    // Both are brought to their end only after the clash has begun, since it counts what is
    // claimed while it runs.
    bikes.FastForwardSeconds(1000);
    raid.FastForwardSeconds(1000000);
    Pass(1);
    ASSERT_TRUE(bikes.TryClaim());
    EXPECT_EQ(clash.LocalValue(), 10);
    // Read before the claim. Ten bikes gave 10 points, and a raid gives one for each full half
    // hour: 45 minutes would give 1, and 60 would give 2.
    const int minutes = raid.Template().durationInMinutes;
    raid.Claim();
    EXPECT_EQ(clash.LocalValue(), 10 + minutes / 30);
}

// ---- chat ----

TEST_F(ClansTest, TheChatTellsWhoAndWhen) {
    Found("Wolves");
    Invite();
    // The leading "simple;" marks the kind of message. The same mark inside the text is taken out
    // as well, which leaves the two spaces in "One  thing" below.
    ASSERT_TRUE(Wait(other->SendMessage(Clan().Id(), "simple;One simple; thing"), 1).isValid);
    server.On("wallMessageAdd").Next(Treatment::BadDigest);
    // The server has stored this message, but its answer is spoilt, so the player sends it again.
    // The chat must show it once, with its signs and markup unchanged.
    EXPECT_FALSE(Wait(Chat().SendSimpleMessage("a&b=<i>c</i>"), 1).isValid);
    EXPECT_TRUE(Wait(Chat().SendSimpleMessage("a&b=<i>c</i>"), 1).isValid);
    // A pause of more than a quarter of an hour, after which the chat puts in another line with
    // the time.
    host.Sleep(1000);
    Pass(10);  // the game is loaded anew
    ASSERT_TRUE(Wait(other->SendMessage(Clan().Id(), "simple;Bye"), 1).isValid);
    ASSERT_TRUE(Wait(other->ClanUserDelete(Clan().Id(), Wait(other->Sync(1, 0, 0, 0), 1).data.uid), 1).isValid);
    EXPECT_TRUE(Wait(Chat().LoadMessages(), 1));
    const auto says = [](ChatMessageKind kind, const std::string& text) {
        return std::ranges::any_of(Chat().Messages(),
                                   [&](const auto& message) { return message.kind == kind && message.Text == text; });
    };
    EXPECT_EQ(Chat().Messages()[0].kind, ChatMessageKind::ShortTime);
    EXPECT_FALSE(says(ChatMessageKind::Join, "Friend <b>")) << "he has left since";
    EXPECT_TRUE(says(ChatMessageKind::Others, "One  thing"));
    EXPECT_EQ(std::ranges::count(Chat().Messages(), "a&b=<i>c</i>", &ChatMessage::Text), 1)
        << "though the first answer was lost";
    EXPECT_TRUE(says(ChatMessageKind::Leave, "Friend <b>")) << "without the time behind it";
    // The first time line opens the chat, and at least one more has to follow the pause.
    EXPECT_GE(std::ranges::count(Chat().Messages(), ChatMessageKind::ShortTime, &ChatMessage::kind), 2)
        << "after a pause";
    EXPECT_TRUE(Chat().HasNewMessages());
    Chat().SeeLastMessages();
    EXPECT_FALSE(Chat().HasNewMessages());
    server.On("wallMessageList").Next(Treatment::HttpError);
    EXPECT_FALSE(Wait(Chat().LoadMessages(), 1));
    // A failed load empties the list instead of keeping the old messages, so callers must not rely
    // on what was there before.
    EXPECT_TRUE(Chat().Messages().empty());
}

}  // namespace
}  // namespace dawn

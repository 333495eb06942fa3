/*
 * Ends, freezes, damages and restarts a simulated program, and checks that gems, goods, timers and
 * owed income outlive it. `Restart` is the hinge: alone it acts as a power cut, after `Quit` or
 * `Leave` as an orderly end, and after `host.reset()` it counts the clock from zero. Tests that
 * need a special device, network or sign-in do its steps by hand between `Prepare` and
 * `App::Initialize`. Saves and the cloud copy are files which tests delete, swap or spoil to
 * choose what the next start finds. RandomPlayer finally mixes such accidents. Gem figures rest on
 * a new game having 50.
 */
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/net/HttpDate.h"
#include "engine/random/Random.h"
#include "engine/services/Ads.h"
#include "engine/system/Files.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/saves/AllSavesController.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/app/tests/AppTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/Chests.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityScreenIds.h"
#include "game/events/BaseEventController.h"
#include "game/events/EventStore.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/modules/Places.h"
#include "game/modules/StorageModules.h"
#include "game/modules/WorkModule.h"
#include "game/resources/CurrencyInstance.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Happiness.h"

namespace dawn {
namespace {

// In seconds, like the times given to Restart, Sleep and Pass.
constexpr double Hour = 3600;

// What a player has must still be there, whatever happens to the program.
struct LossTest : AppTest {
    // The program begins anew, at the same clock.
    void Restart(double away = 0, double clockIsAhead = 0) {
        // The old clock has to be read before Prepare sets up the host anew. Without a host there
        // is no time to carry over, and `away` alone is the new time.
        const double now = (host ? RealTime::Now() : 0) + away;
        Prepare();
        host->Sleep(now);
        if (clockIsAhead > 0) {
            // Wraps the clock the device already has, so it goes on running and is merely shifted.
            // This must happen before the program starts and reads it.
            host->device.utcTime = [then = host->device.utcTime, clockIsAhead] {
                return then() + TimeSpan::FromSeconds(clockIsAhead);
            };
        }
        App::Initialize({.skipTutorials = true});
        host->Pass(10);
    }
    static BigNumber Amount(Currency currency) { return Data(currency)->Amount(); }
    static BigNumber Gems() { return Amount(Currency::Gems); }
    // The reference belongs to the city loaded now. After a Restart it has to be asked for again.
    static ModuleController& Module(RefContext place) { return *ICenter::Current()->FindModule(place); }
    static void SendEverybodyToWork() {
        auto& scrapyard = dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1));
        // Goes on until nobody more can be assigned, either for want of people or of places.
        while (AgentsController::Current()->TryToAssignTo(scrapyard)) {}
    }
    void TakeWhatIsOwed() {
        // A failed ASSERT leaves this helper but not the test that called it, so the test's own
        // checks still run.
        ASSERT_TRUE(UiManager::Get().IsShowing(Screens::WelcomeBack));
        ASSERT_TRUE(TapOn("continueButton"));
        host->Pass(1.1);
    }
    // The program ends, and with it all that it still writes.
    void Leave() {
        Application::Get().Quit();
        // What is read is thrown away. The call is made so that the cloud copy is settled before a
        // test touches its file.
        std::ignore = host->outside.gameServices.Read("PGSAutosave");
    }
};

TEST_F(LossTest, APowerCutTakesNothingThatWasEarnedOrPaid) {
    Restart();
    host->Pass(20);
    SingleCurrencyInstance(Currency::Gems, 7).Grant(CurrencyAddContext::QuestReward("any"));
    // Just over a second is what the program gets to save something earned or paid. The Restart
    // that follows has no Quit before it, so nothing can be written on the way out.
    host->Pass(1.1);
    Restart();
    EXPECT_EQ(Gems(), 57);
    host->Pass(20);
    EXPECT_TRUE(SingleCurrencyInstance(Currency::Gems, 10).TrySpend(CurrencySpendContext::Ignore()));
    host->Pass(1.1);
    Restart();
    // 50 at the start, 7 earned and 10 paid make 47.
    EXPECT_EQ(Gems(), 47);
    BattlerMode& battles = *BattlerMode::Get();
    const int battle = battles.Index();
    battles.CompleteBattle(true);
    host->Pass(1.1);
    Restart();
    EXPECT_EQ(BattlerMode::Get()->Index(), battle + 1);
}

// What comes by itself is saved once a minute, which is enough.
TEST_F(LossTest, WhatComesByItselfIsAMinuteOldAtMost) {
    Restart();
    SendEverybodyToWork();
    host->Pass(30);
    int saves = 0;
    Message::Receive<BeforeSaveMessage>().Subscribe(Lifetime::Forever(), [&] { ++saves; });
    const BigNumber before = Amount(Currency::CenterResource1);
    host->Pass(300);
    // Five minutes with a save in each give about five; twelve leaves room for others but would
    // catch saving every few seconds.
    EXPECT_LT(saves, 12);
    const BigNumber made = Amount(Currency::CenterResource1) - before;
    Restart();
    // At worst the last of five minutes is missing, which leaves 0.8 of what was made. The rest
    // down to 0.7 is tolerance.
    EXPECT_GT((Amount(Currency::CenterResource1) - before).AsFloat(), made.AsFloat() * 0.7f);
}

TEST_F(LossTest, WhoLeavesGoesOnElsewhereWithAllThatHeHad) {
    Restart();
    host->Pass(60);
    // Losing the focus must be as good as quitting, since the player may go on elsewhere without
    // closing the game. The second round builds on the first: 57 gems, then 64.
    for (const bool closes : {false, true}) {
        Data(Currency::Gems)->Add(7);
        if (closes) Application::Get().Quit();
        else Application::Get().SetFocus(false);
        const BigNumber gems = Gems();
        host.reset();  // all is written
        // With the local saves gone, the gems can come back only from the cloud.
        std::filesystem::remove_all(Saves());
        Restart();
        EXPECT_EQ(Gems(), gems);
    }
}

// On another machine, whose game has begun without it.
TEST_F(LossTest, AnAccountThatComesLateBringsItsGame) {
    Restart();
    host->Pass(60);
    Data(Currency::Gems)->Add(7);
    Leave();
    // The sign-in succeeds just after ten seconds in three rounds and after fifteen in the last,
    // when a new game is already running. Each round ends with Leave, so the next one again finds
    // the account's game in the cloud.
    for (const double seconds : {10.05, 10.2, 10.5, 15.0}) {
        // Kept before the host goes, because this test rebuilds it by hand: the sign-in must be
        // delayed before the program starts.
        const double now = RealTime::Now();
        host.reset();
        std::filesystem::remove_all(Saves());
        Prepare();
        host->Sleep(now);
        host->outside.gameServices.signingIn.Always(true, seconds);
        App::Initialize({.skipTutorials = true});
        host->Pass(40);
        EXPECT_EQ(Gems(), 57) << seconds;
        Leave();
    }
}

// The game has stayed open here, behind another window.
TEST_F(LossTest, WhatWasPlayedElsewhereWaitsForTheNextStartAndWhatWasPlayedHereIsKept) {
    // The target is removed first, so no file from an earlier state stays among the copied ones.
    const auto copy = [](const std::string& from, const std::string& to) {
        std::filesystem::remove_all(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
    };
    Restart();
    host->Pass(60);
    Leave();
    // The shorter game, with 50 gems, is set aside here. The longer one, with 57, becomes
    // "elsewhere" below.
    copy(Saves(), folder + "/here");
    Restart();
    host->Pass(100);
    Data(Currency::Gems)->Add(7);
    Leave();
    const std::string cloud = folder + "/services/cloud";
    copy(cloud, folder + "/elsewhere");

    // Back to the short game, and without a cloud save, so that this machine starts with 50 gems
    // and knows nothing of the longer game.
    copy(folder + "/here", Saves());
    std::filesystem::remove(cloud + "/PGSAutosave");
    Restart();
    Data(Currency::Gems)->Add(1);
    Application::Get().SetFocus(false);
    host->Pass(5);
    // This machine's own cloud save has to be done before the folder is replaced, or it could land
    // on top of the other game.
    std::ignore = host->outside.gameServices.Read("PGSAutosave");
    copy(folder + "/elsewhere", cloud);
    Application::Get().SetFocus(true);
    host->Pass(15);
    // 50 and the one added here. The longer game in the cloud must not replace a game that is
    // being played.
    EXPECT_EQ(Gems(), 51);

    Leave();
    Restart();
    EXPECT_EQ(Gems(), 57);
    // One more start shows that the replaced game is still kept, and kept once.
    Restart();
    const auto kept = ServicesRegistry::Get<AllSavesController>()->ManualSaves();
    ASSERT_EQ(kept.size(), 1u);
    Cycle().HotLoadGame(kept[0]->Path());
    host->Pass(10);
    // The kept save is the one played here, with its 51 gems, not a copy of the winner.
    EXPECT_EQ(Gems(), 51);
}

TEST_F(LossTest, MachinesThatTakeTurnsKeepOnlyTheLastGamesThatTheCloudHasReplaced) {
    Restart();
    for (int turn = 1; turn <= 7; ++turn) {
        Data(Currency::Gems)->Add(1);
        Leave();
        // The state this machine had when it was left. It is put back below, after the same
        // program has played on and saved a longer game in the name of the other machine.
        const std::string here = *ReadFile(Saves() + "autosave.sve");
        host->Pass(5);
        Cycle().TrySaveNow();  // the other one has played on
        host.reset();
        ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", here));
        // The host is gone, so the clock starts from zero plus this value. Growing values of 100,
        // 200 and so on keep each turn later than the one before.
        Restart(turn * 100);
        const auto kept = ServicesRegistry::Get<AllSavesController>()->ManualSaves();
        // Turn 3 has three kept games, turn 7 still five. The newest stands in front, so it is the
        // oldest that are dropped.
        ASSERT_EQ(std::ssize(kept), std::min(turn, 5));
        EXPECT_EQ(ReadFile(kept.front()->Path()), here);
    }
}

TEST_F(LossTest, WhatIsOwedForAnAbsenceIsKeptUntilItIsPaid) {
    Restart();
    SendEverybodyToWork();
    host->Pass(60);
    Application::Get().Quit();
    const BigNumber before = Amount(Currency::CenterResource1);
    // The absence is noticed at this start, but the player leaves without collecting. The debt has
    // to outlive both the Quit and the start after it.
    Restart(4 * Hour);
    Application::Get().Quit();  // without a tap
    Restart(30);                // and a power cut
    TakeWhatIsOwed();
    const float earned = (Amount(Currency::CenterResource1) - before).AsFloat();
    EXPECT_GT(earned, 100);
    Application::Get().Quit();
    const float then = Amount(Currency::CenterResource1).AsFloat();
    Restart(30);
    // Half a minute of new work may add a little, but a second payment for the four hours would be
    // far above a tenth.
    EXPECT_LT(Amount(Currency::CenterResource1).AsFloat() - then, earned / 10) << "paid once";

    // Two absences of which nobody saw the first are two.
    Restart(4 * Hour);
    Restart(4 * Hour);
    const auto& offline = *ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>();
    // Each absence is cut to the limit by itself and then added. Cutting the sum instead would
    // give one limit, not two.
    EXPECT_NEAR(offline.OfflineTime(), 2 * offline.OfflineLimit(), 1);
}

TEST_F(LossTest, WhoLeavesTheWelcomeWithoutATapIsStillToldHowLongHeWasAway) {
    Restart();
    host->Pass(60);
    Restart(10 * 24 * Hour);
    Restart(30);
    // A function, because each Restart makes a new controller and an old pointer would be of no
    // use.
    const auto offline = [] {
        return ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>();
    };
    // Two different times: how long he was away is told in full, while what is paid stops at the
    // limit. The tolerances cover the short second absence and the starts.
    EXPECT_NEAR(offline()->AwayTime(), 10 * 24 * Hour, 200);
    EXPECT_NEAR(offline()->OfflineTime(), offline()->OfflineLimit(), 60);
    TakeWhatIsOwed();
    Restart(30);
    // Once he has collected, the ten days are settled and the count begins again.
    EXPECT_LT(offline()->AwayTime(), 100);
}

TEST_F(LossTest, APowerCutOnTheWayToAnEventCostsNothingThere) {
    Restart();
    VirodaMode::Get()->CheatLoadCenter(1);
    host->Pass(10);
    // Looked up on each use, since the controllers do not outlive a Restart.
    const auto fair = [] { return BaseEventController::Find(EventID::First); };
    fair()->ApplyStatus(EventStatus::ReadyToStart);
    Cycle().TryCreateAutoSave();
    host->Pass(2);
    int cutShort = 0;
    // The cut comes at once, and after 20 and 50 milliseconds, to hit the loading at different
    // points.
    for (const double seconds : {0.0, 0.02, 0.05}) {
        EventsMode::Get()->LoadEvent(fair()->Index());
        host->Pass(seconds);
        cutShort += Instance().SessionState() == SessionState::Loading;
        Restart();
    }
    // Proves that at least one cut fell into the loading; otherwise the test would show nothing
    // about it.
    EXPECT_GT(cutShort, 0);
    EventsMode::Get()->LoadEvent(fair()->Index());
    host->Pass(10);
    ASSERT_EQ(BaseEventController::Current(), fair());
    // The broken journeys must have used up neither the free chips nor the time of the event.
    EXPECT_GT(fair()->StoreController()->GetInfo(EventOfferType::FreeChips).limit, 0);
    EXPECT_GT(fair()->TimeLeft().TotalHours(), 47);
}

TEST_F(LossTest, AGameBehindAnotherWindowIsPlayed) {
    Restart();
    const int sessions = Instance().SessionsCount();
    Application::Get().SetFocus(false);
    host->Pass(150);
    Data(Currency::CenterResource1)->Add(1000);
    Application::Get().SetFocus(true);
    host->Pass(5);
    EXPECT_GE(Amount(Currency::CenterResource1), 1000);
    // The same count means that the game went on, and was not begun again after 150 seconds behind
    // another window.
    EXPECT_EQ(Instance().SessionsCount(), sessions);
}

TEST_F(LossTest, AMachineThatSleepsWithTheGameInFrontIsAnAbsence) {
    Restart();
    SendEverybodyToWork();
    host->Pass(60);
    const BigNumber before = Amount(Currency::CenterResource1);
    // Earned right before the sleep, with no time in between for an ordinary save.
    Data(Currency::Gems)->Add(7);
    const TimeSpan played = Instance().TotalTimePlayed();
    host->Sleep(4 * Hour);
    host->Pass(10);
    EXPECT_EQ(Gems(), 57) << "of the last second";
    // The ten seconds after waking may count as played, the four hours may not.
    EXPECT_LT((Instance().TotalTimePlayed() - played).TotalSeconds(), 20) << "nobody plays in his sleep";
    TakeWhatIsOwed();
    EXPECT_GT((Amount(Currency::CenterResource1) - before).AsFloat(), 100);
}

TEST_F(LossTest, TheLongestGameWinsWhateverItIsCalled) {
    Restart();
    Cycle().TryCreateAutoSave(true);
    host->Pass(2);
    // The older game, with 50 gems. It goes back into the cloud later, as a rival that can be read
    // but is shorter.
    const std::string old = *ReadFile(folder + "/services/cloud/PGSAutosave");
    Data(Currency::Gems)->Add(7);
    Application::Get().Quit();
    Restart();  // makes the backup
    host->Pass(1);
    Application::Get().Quit();
    host.reset();
    std::string save = *ReadFile(Saves() + "autosave.sve");
    // One bit in the middle, so the length stays right and the damage shows only in the content.
    save[save.size() / 2] ^= 1;
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
    ASSERT_TRUE(ReplaceFile(folder + "/services/cloud/PGSAutosave", old));
    Restart();
    // Of the three saves the local one is damaged and the cloud has 50 gems, so 57 can come only
    // from the backup.
    EXPECT_EQ(Gems(), 57);
    Restart();
    EXPECT_EQ(Gems(), 57) << "nor is the backup replaced by an older game";
}

TEST_F(LossTest, TheCloudHasAllThatWasBoughtAtOnce) {
    Restart();
    // Each write to the cloud takes two seconds, while the five saves below come within half a
    // second, so the later ones arrive during the first write.
    host->outside.gameServices.writing.Always(true, 2);
    for (int i = 0; i < 5; ++i) {
        Data(Currency::Gems)->Add(1);
        Cycle().TryCreateAutoSave(true);
        host->Pass(0.1);
    }
    // Five writes in a row would need ten seconds. Six are enough for the one under way and
    // another with the newest state.
    host->Pass(6);
    std::filesystem::remove_all(Saves());
    Restart();
    EXPECT_EQ(Gems(), 55);
}

TEST_F(LossTest, AWatchedVideoIsPaidAlsoWhenTheGameIsLoadedAnew) {
    Restart();
    auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    chests.Open(*chests.Settings().GetFreeChest(), ChestSource::store);
    // Counted before the video, so that the end can show exactly one chest fewer.
    const int left = chests.AdsChestsAvailable();
    UiManager::Get().ShowUiElement(Screens::Store);
    host->Pass(1);
    ASSERT_TRUE(TapOn("adsButton"));
    host->Pass(40);  // it has been watched, and the chest waits for a tap
    host->Sleep(Hour);
    host->Pass(10);
    // The controller is fetched again, because `chests` belongs to the game as it was before the
    // long sleep.
    EXPECT_EQ(ServicesRegistry::Get<ChestMechanicController>()->AdsChestsAvailable(), left - 1);
}

TEST_F(LossTest, AClockThatWasAheadMakesNoTimerLonger) {
    // The building is begun while the clock is a year ahead. An end stored by that clock would lie
    // a year away once the clock is right.
    Restart(0, 365 * 24 * Hour);
    Data(Currency::CenterResource1)->Add(1000);
    ModuleController& greenhouse = Module(Places::Module_Food);
    ASSERT_EQ(greenhouse.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    const TimeSpan whole = greenhouse.ConstructionTimer()->TimeLeft();
    Application::Get().Quit();
    Restart();
    const auto timer = Module(Places::Module_Food).ConstructionTimer();
    ASSERT_TRUE(timer);
    EXPECT_LE(timer->TimeLeft(), whole);
    // Not longer than promised also means done by then: after the whole time the greenhouse must
    // stand.
    host->Pass(whole.TotalSeconds());
    EXPECT_TRUE(Module(Places::Module_Food).IsBuilt());
}

TEST_F(LossTest, WithoutANetworkTimeGoesBackOnlyFromFarAhead) {
    // One run of a minute with a given error of the clock. The device is the source of time and
    // each https request fails, so the program has nothing but this clock and its own save to go
    // by. Returns the time it believes in at the end.
    const auto restart = [this](double clockIsAhead) {
        Prepare();
        host->device.isTimeSource = true;
        host->device.utcTime = [clockIsAhead] {
            return DateTime(2025, 6, 2) + TimeSpan::FromSeconds(RealTime::Now() + clockIsAhead);
        };
        host->outside.http.Serve("https://", [](const HttpRequest&) { return Timed{HttpResponse::NoConnection()}; });
        App::Initialize({.skipTutorials = true});
        host->Pass(60);
        EXPECT_EQ(Cycle().GameCycleState(), GameCycleState::SessionActive);
        Application::Get().Quit();
        return ServerTimeController::Now();
    };
    const DateTime before = restart(10 * Hour);
    // The clock is now ten hours behind the first run. That is a small step back, so the time must
    // not follow it.
    EXPECT_GT(restart(0), before);
    // 20 hours ahead is ten more than in the first run; nine leaves an hour of tolerance.
    EXPECT_GT(restart(20 * Hour), before + TimeSpan::FromHours(9));
    restart(365 * 24 * Hour);
    // 30 hours ahead is 20 hours after the first run, and so within a day of it. The year in
    // between must have been given up.
    EXPECT_LT(restart(30 * Hour), before + TimeSpan::FromDays(1)) << "a clock that is right again counts";
}

TEST_F(LossTest, ATimeThatComesLateStillPaysForTheAbsence) {
    Restart();
    Application::Get().Quit();
    const DateTime left = ServerTimeController::Now();
    Prepare();
    host->device.isTimeSource = true;
    // Stands still at the moment of leaving, so by this clock there was no absence at all.
    host->device.utcTime = [left] { return left; };  // a clock that has lost its battery
    host->outside.http.Serve("https://", [left](const HttpRequest&) {
        // The answer, eight hours later than the device says, takes five seconds, so the game may
        // start before it knows.
        return Timed{HttpResponse{.headers = {{"Date", ToHttpDate(left + TimeSpan::FromHours(8))}}}, 5};
    });
    bool hasWelcome = false;
    App::Initialize({.skipTutorials = true});
    // Looks every half second for 30 seconds, because the moment at which the welcome appears is
    // not known beforehand.
    for (int i = 0; i < 60; ++i) {
        host->Pass(0.5);
        hasWelcome |= UiManager::Get().IsShowing(Screens::WelcomeBack);
    }
    EXPECT_TRUE(hasWelcome);
    EXPECT_GE(ServerTimeController::Now(), left + TimeSpan::FromHours(8));
}

TEST_F(LossTest, AFeatureThatFailsBeforeASaveStopsNoSaving) {
    Restart();
    // The exception is thrown out of the message that comes before each save, the last one at Quit
    // included. The gems must be written all the same.
    Message::Receive<BeforeSaveMessage>().Subscribe(Lifetime::Forever(), [] { throw FormatError("broken"); });
    Data(Currency::Gems)->Add(7);
    Application::Get().Quit();
    Restart();
    EXPECT_EQ(Gems(), 57);
}

TEST_F(LossTest, ThePlayerHearsThatNothingCanBeSaved) {
    Restart();
    std::filesystem::remove_all(Saves());
    // With a file in its place the folder cannot be made, so writing fails on whatever system the
    // test runs.
    ASSERT_TRUE(ReplaceFile(folder + "/Saves", "a file where a folder should be"));
    Cycle().TryCreateAutoSave();
    host->Pass(0.1);
    // Waits for the writing, so that its failure is known; the time after that lets the message
    // reach the screen.
    ServicesRegistry::Get<AllSavesController>()->FinishWriting();
    host->Pass(0.5);
    const std::vector<std::string> texts = Screen::Get().Texts();
    EXPECT_TRUE(
        std::ranges::any_of(texts, [](const std::string& text) { return text.find("can't be saved") != text.npos; }));
}

TEST_F(LossTest, WhoLeftForACityThatIsNotThereStaysInTheLastOne) {
    Restart();
    const int last = VirodaMode::Get()->RealCitiesAmount() - 1;
    VirodaMode::Get()->CheatLoadCenter(last);
    host->Pass(5);
    VirodaMode::Get()->CompleteCurrentCenter();  // does nothing
    VirodaMode::Get()->CurrentCenter()->SetCompleted();
    Data(Currency::Gems)->Add(7);
    host->Pass(1);
    Lifetime quitting;
    // The index is changed right before writing, so it gets into the save without the running game
    // acting on it first.
    Message::Receive<BeforeSaveMessage>().Subscribe(quitting, [last] {
        VirodaMode::Get()->GetEntity().GetInstanceComponent<VirodaStatus>()->lastUnlockedCenterIndex =
            last + 1;  // as an earlier version left it
    });
    Application::Get().Quit();
    // Ends the subscription before the new start, or the saves of the next game would be changed
    // too.
    quitting.End();
    Restart();
    EXPECT_EQ(Gems(), 57);
    EXPECT_EQ(VirodaMode::Get()->CurrentCenter()->Index(), last);
    EXPECT_FALSE(VirodaMode::Get()->CurrentCenter()->IsCompleted());
}

TEST_F(LossTest, ACityIsAsHappyAsItWasLeft) {
    Restart();
    host->Pass(30);
    const std::string mood = HappyController::Current()->HappyData().Get()->Id;
    // A city in the first range would prove little, as that might also be where a fresh one
    // starts.
    ASSERT_NE(mood, HappyController::Current()->HappyRanges().front().Id);
    Application::Get().Quit();
    Prepare();
    App::Initialize({.skipTutorials = true});
    std::string atOnce;
    // Reads the mood at the moment of loading. Restart would pass ten seconds before one could
    // subscribe, and by then the mood may have changed by itself.
    Message::Receive<LoadGameModeMessage>().Subscribe(
        Lifetime::Forever(), [&] { atOnce = HappyController::Current()->HappyData().Get()->Id; });
    host->Pass(10);
    EXPECT_EQ(atOnce, mood);
}

TEST_F(LossTest, WaterRunsOnByTheMinute) {
    Restart();
    auto& well = dynamic_cast<WorkModuleController&>(Module(Places::Module_Water));
    while (AgentsController::Current()->TryToAssignTo(well)) {}
    for (const bool hasOil : {false, true}) {
        // The bool serves as the level: 0 is without a pump, 1 with one.
        Module(Places::Module_Oil).SetLevel(hasOil);
        Data(Currency::Water)
            ->Spend(Amount(Currency::Water), CurrencySpendContext::Ignore());  // there is room for more
        const float balance = WaterModuleController::Current()->WaterBalance().AsFloat();
        ASSERT_GT(balance, 0);
        Application::Get().Quit();
        Restart(Hour);
        auto* offline = ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>();
        // The balance is per minute, an hour has 60 of them, and a twelfth of that is paid for
        // absence. A balance of 24 gives 24 * 60 / 12 = 120.
        EXPECT_NEAR(offline->OfflineIncome().Find(Currency::Water)->AsFloat(), balance * 60 / 12, 1)
            << "with an oil pump: " << hasOil;
        // Collected, so that it is not still owed in the second round.
        offline->Collect();
    }
}

TEST_F(LossTest, AnAbsurdLevelHangsNothing) {
    Restart();
    ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Cook);
    dynamic_cast<CharacterCardCollectionController*>(ServicesRegistry::Get<ICardCollection>())
        ->All()
        .front()
        ->UnlockAndSetLevel(2'000'000'000);
    Application::Get().Quit();
    Restart();
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
}

// ---- anything, in any order ----

// Plays at random, and only ever earns: whatever was done to the program, the game with the most gems must go on.
struct RandomPlayer {
    LossTest& test;
    Random random;
    // What was done so far, printed with a failure so that the order can be followed.
    std::string story;
    int gems = 50;  // how many he has
    int safe = 50;  // how many no accident may take any more
    double earnedAt = 0;

    std::string PathOf(const char* name) const { return test.Saves() + name + ".sve"; }
    // The gems in a save, as the next start would find them.
    static int GemsIn(const std::string& path) {
        const auto save = SaveMeta::FromFile(path);
        const SaveMeta::Data data = save ? save->ReadSaveData() : SaveMeta::Data();
        if (!data.gameState) return 0;
        Entity* account =
            data.gameState->GetDimension(DimensionName::General).GetEntitiesByType(TypeNamed("GameInstance")).front();
        ICurrencyData* store = nullptr;
        account->GetInstanceComponent<GlobalCurrencyStatus>()->Get(Currency::Gems, store);
        return store->Amount()->AsInt();
    }
    int Saved() const {
        // Writing goes on in the background, so it has to end before the files are read. The
        // better of the two counts, as either may be the one that is left.
        ServicesRegistry::Get<AllSavesController>()->FinishWriting();
        return std::max(GemsIn(PathOf("autosave")), GemsIn(PathOf("backup")));
    }

    void Play() {
        story += " earn";
        SingleCurrencyInstance(Currency::Gems, 1).Grant(CurrencyAddContext::QuestReward("any"));
        ++gems;
        // Set before time passes, because Pass measures from here whether the gem has had time to
        // be saved.
        earnedAt = RealTime::Now();
        Pass(random.Float(0, 3));
    }
    void Pass(double seconds) {
        test.host->Pass(seconds, 0.25);
        // Earned at 10.0, a gem is still at risk at 10.9 and safe at 11.4. The limit lies a little
        // above the second or so that a save takes, since time moves in quarters here.
        if (RealTime::Now() - earnedAt > 1.3) safe = gems;
    }
    void LookElsewhere() {
        story += " away";
        Application::Get().SetFocus(false);
        // Losing the focus saves at once, without the usual wait. A gem earned while away is at
        // risk again until its time has passed.
        safe = gems;
        if (random.Int(0, 2)) Play();
        Application::Get().SetFocus(true);
    }
    void Sleep() {
        // Naps stay at 100 seconds or less and long sleeps begin at 130, so that a case is clearly
        // one or the other. After a long one everything earned must be safe. The welcome is
        // sometimes left without a tap on purpose.
        const bool isLong = random.Int(0, 4) == 0;
        story += isLong ? " sleep" : " nap";
        test.host->Sleep(isLong ? random.Float(130, 40000) : random.Float(1, 100));
        Pass(isLong ? 3 : 0.25);
        if (isLong) safe = gems;
        if (isLong && random.Int(0, 2)) TapOn("continueButton");
    }
    void Damage(const char* name) {
        const std::optional<std::string> whole = ReadFile(PathOf(name));
        if (!whole) return;
        std::string damaged = *whole;
        // Relies on Int leaving out its upper bound, as `at` is used as an index. The three kinds
        // of damage are a flipped bit, a file cut short, and zeros from some point to the end.
        const auto at = static_cast<size_t>(random.Int(0, static_cast<int>(damaged.size())));
        switch (random.Int(0, 3)) {
            case 0: damaged[at] ^= static_cast<char>(1 << random.Int(0, 8)); break;
            case 1: damaged.resize(at); break;
            case 2: std::fill(damaged.begin() + static_cast<ptrdiff_t>(at), damaged.end(), '\0'); break;
        }
        // Zeros over zeros change nothing, and then there is nothing to write.
        if (damaged != *whole) ASSERT_TRUE(ReplaceFile(PathOf(name), damaged));
    }
    // Ends the program like a power cut, perhaps with a part of the disk.
    void Die() {
        story += " die";
        // Checked before any harm is done, as this is about what the program itself has saved.
        EXPECT_GE(Saved(), safe) << story;
        const int harm = random.Int(0, 4);
        // At most one of the two files is harmed, the autosave more often, so that the other can
        // take over.
        if (harm > 0) Damage(harm == 1 ? "backup" : "autosave");
        // Read again after the damage. If neither file could be read, a new game with its 50 gems
        // is the least to expect.
        const int left = std::max(Saved(), 50);
        test.host->outside.gameServices.signingIn.Always(false);
        test.Restart(random.Float(0, 1000));
        // A gem that was not yet safe may be gone, so both counts begin again from what the game
        // has now.
        gems = safe = Data(Currency::Gems)->Amount()->AsInt();
        EXPECT_GE(gems, left) << story;
    }
};

// --gtest_random_seed=2 plays others.
TEST_F(LossTest, NothingIsLostWhateverHappensInWhateverOrder) {
    Restart();
    // The same seed gives the same sequences, so a failure can be played again.
    RandomPlayer player{*this, Random(static_cast<uint64_t>(testing::UnitTest::GetInstance()->random_seed()))};
    // Stops at the first failure, because the counts are no longer right after it and the rest
    // would fail in its wake.
    for (int sequence = 0; sequence < 200 && !HasFailure(); ++sequence) {
        player.story = "sequence " + std::to_string(sequence) + ":";
        for (int step = player.random.Int(1, 4); step > 0; --step) {
            player.Play();
            if (player.random.Int(0, 3) == 0) player.LookElsewhere();
            if (player.random.Int(0, 4) == 0) player.Sleep();
        }
        // The running game must match exactly, while the files may lag behind by what was earned a
        // moment ago.
        EXPECT_EQ(Gems(), player.gems) << player.story;
        EXPECT_GE(player.Saved(), player.safe) << player.story;
        if (player.random.Int(0, 12) == 0) player.Die();
    }
}

}  // namespace
}  // namespace dawn

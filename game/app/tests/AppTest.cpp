/*
 * Plays whole games from start to quit to test starting, saving, loading and recovering. Start
 * brings up a game on the files in the test's folder, so several calls in a row act like one
 * player coming back. SessionsCount is the main witness: it goes up by one when a save is
 * continued and is 1 in a new game. Tests that must interfere before the game loads call Prepare
 * and App::Initialize themselves and then let time pass. Files are damaged or removed between two
 * starts, mostly after Quit or host.reset, when nothing is still being written over them.
 */
#include "game/app/tests/AppTest.h"

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/content/Loads.h"
#include "engine/random/Random.h"
#include "engine/system/Files.h"
#include "framework/saves/AllSavesController.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/Taps.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/autopilot/VarnhollowAutopilot.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/resources/CurrencyProviders.h"
#include "game/resources/ResourceSkin.h"
#include "game/survivors/AgentsController.h"

namespace dawn {
namespace {

// Whatever a game left behind in the program would change the next one.
TEST_F(AppTest, OneSeedPlaysOneGame) {
    std::string saved[2];
    for (std::string& save : saved) {
        Prepare();
        App::Initialize({.skipTutorials = true});
        VarnhollowAutopilot player(*Assets::Get().Find<AutopilotConfig>("PatientPlayer"));
        player.Start();
        // Eight minutes in steps of a tenth of a second, which makes 4800 frames. The step has to
        // be the same in both runs.
        host->Pass(8 * 60, 0.1);
        player.Stop();
        Application::Get().Quit();
        save = ReadFile(Saves() + "autosave.sve").value();
        // The host goes first, then its folder, so the second game finds neither memory nor files
        // of the first.
        host.reset();
        std::filesystem::remove_all(folder);
    }
    // Compared inside EXPECT_TRUE, so a failure prints the two sizes and not the contents of both
    // saves.
    EXPECT_TRUE(saved[0] == saved[1]) << saved[0].size() << " and " << saved[1].size() << " bytes";
}

// A city that waits for its people is held by that wait. What it has registered, the next game would find.
TEST_F(AppTest, NothingIsLeftOfACityThatLoadedWhenItsGameEnded) {
    // The people of the city registered last, or null while there are none.
    const auto people = [] { return ServicesRegistry::Get<AgentsController>(); };
    for (const bool isVisit : {true, false}) {
        for (const bool isAsleep : {true, false}) {
            SCOPED_TRACE(std::string(isVisit ? "back from a visit, " : "an event, ") + (isAsleep ? "asleep" : "quits"));
            Prepare();
            App::Initialize({.skipTutorials = true});
            host->Pass(10, 0.1);
            // Both cities are visited beforehand, so that the later LoadCenter(1) is a return to a
            // known one.
            VirodaMode::Get()->CheatLoadCenter(1);
            host->Pass(5, 0.1);
            if (isVisit) VirodaMode::Get()->LoadCenter(0);
            host->Pass(5, 0.1);
            // Kept to tell the old city's people from those of the city that is about to load.
            const AgentsController* left = people();
            // Loads now take two frames, which opens a gap between a city's registration and the
            // end of its loading. The test has to stop within that gap.
            Loads::Get().ScriptOthers({.frames = 2});
            if (isVisit) VirodaMode::Get()->LoadCenter(1);
            else EventsMode::Get()->CheatLoadEvent(0);
            // Goes on frame by frame until new people are registered, and gives up after 100
            // frames.
            for (int frame = 0; frame < 100 && (!people() || people() == left); ++frame) host->Pass(0.1, 0.1);
            ASSERT_TRUE(people() && people() != left && RunningGame::Get().isLoading);

            // A weak pointer, as a shared one would itself keep the city alive and spoil the check
            // at the end.
            const std::weak_ptr<IEntityController> city = people()->weak_from_this();
            if (isAsleep) {
                // Longer than the 120 seconds of a short absence, so the game is loaded anew while
                // the city is still on its way.
                host->Sleep(1000);
                host->Pass(20, 0.1);
                EXPECT_EQ(Instance().SessionState(), SessionState::WelcomeBack);
            } else {
                host.reset();
            }
            EXPECT_TRUE(city.expired());
        }
    }
}

TEST_F(AppTest, StartsInTheFirstCityAndGoesOnFromThereNextTime) {
    std::vector<std::string> errors;
    // Collects errors during the start alone. The old reader is put back afterwards, as this one
    // refers to a local list.
    const LogReader before = SetLogReader([&](LogLevel level, const std::string& text) {
        if (level == LogLevel::Error) errors.push_back(text);
    });
    Start();
    SetLogReader(before);
    EXPECT_TRUE(errors.empty()) << testing::PrintToString(errors);
    // Every step of the loading bar in order, including its one fall from 0.75 back to 0.15. A
    // start-up step that is added, dropped or moved changes this list.
    EXPECT_EQ(bar, (std::vector{0.f, 0.15f, 0.2f, 0.5f, 0.55f, 0.75f, 0.15f, 0.9f, 0.93f, 0.95f, 0.99f}));
    EXPECT_FALSE(LoadingScreen::Get().IsShown());
    EXPECT_EQ(Cycle().GameCycleState(), GameCycleState::SessionActive);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    EXPECT_EQ(Instance().SessionsCount(), 1);
    EXPECT_EQ(VirodaMode::Get()->CurrentCenter()->Index(), 0);
    ASSERT_EQ(ServicesRegistry::Get<ICardCollection>()->UnlockedCards(), 1);
    // Changes the cards before quitting; the 2 unlocked cards after the next start show that the
    // change was saved.
    ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Cook)->StarLevelUp();
    Application::Get().Quit();

    Start();
    EXPECT_EQ(Instance().SessionsCount(), 2);
    EXPECT_GT(Instance().TotalTimePlayed().TotalSeconds(), 15);
    EXPECT_EQ(ServicesRegistry::Get<ICardCollection>()->UnlockedCards(), 2);
    // Saves are written in the background, so the backup may not be on the disk before this
    // returns.
    ServicesRegistry::Get<AllSavesController>()->FinishWriting();
    EXPECT_TRUE(FileExists(Saves() + "backup.sve"));
}

TEST_F(AppTest, TheAccountKeepsItsCurrencies) {
    Start();
    EXPECT_EQ(Data(Currency::Gems)->Amount(), 50);
    Data(Currency::Gems)->Add(7);
    Application::Get().Quit();
    Start();
    // The 50 from the beginning and the 7 added before quitting.
    EXPECT_EQ(Data(Currency::Gems)->Amount(), 57);
    EXPECT_EQ(Skin(Currency::Gems)->Name(), "Gems");
}

TEST_F(AppTest, AnalyticsKnowThePlayer) {
    Start();
    Message::Publish(AnalyticsEvent("dinner", {{"meals", 3}}));
    std::string line = host->outside.events.Lines().back();
    // Relies on the order in which FillInGlobalParameters adds its values. A new parameter between
    // these would break the text looked for, here and in the next check.
    EXPECT_NE(line.find("first dinner center_current=1 center_max=1 hard_balance=50 missions_completed=0 "),
              std::string::npos)
        << line;
    EXPECT_NE(line.find("hero_count=1 af_id="), std::string::npos) << line;
    EXPECT_NE(line.find(" meals=3"), std::string::npos) << line;
}

TEST_F(AppTest, AShortAbsenceChangesNothingAndALongOneLoadsTheSave) {
    Start();
    int returns = 0;
    Cycle().OnApplicationReturn().Subscribe(Lifetime::Forever(), [&] { ++returns; });
    // Exactly 120 seconds still count as short: the game goes on and a return is announced.
    LeaveFor(120);
    EXPECT_EQ(returns, 1);
    EXPECT_EQ(Instance().SessionsCount(), 1);
    // One second more and the save is loaded. That makes a new session, and no return is
    // announced.
    LeaveFor(121);
    EXPECT_EQ(returns, 1);
    EXPECT_EQ(Instance().SessionsCount(), 2);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);

    // Holds for the next return. After it an hour away loads nothing, while the loop below causes
    // a load again.
    Cycle().DontLoadOnFocus();
    LeaveFor(3600);
    EXPECT_EQ(Instance().SessionsCount(), 2);

    // Leaving again while the game still loads starts no second one.
    for (int i = 0; i < 3; ++i) {
        Application::Get().SetFocus(false);
        host->Sleep(121);
        Application::Get().SetFocus(true);
        // Too short for the game to finish loading, so the next absence falls into the middle of
        // it.
        host->Pass(0.1);
    }
    host->Pass(5);
    // Three long absences, yet one more session: 2 becomes 3.
    EXPECT_EQ(Instance().SessionsCount(), 3);
}

TEST_F(AppTest, DamagedSavesAreReplacedByTheNextBestAndKeptAside) {
    // Two starts, so that there is a backup beside the autosave.
    Start();
    Start();
    ASSERT_EQ(Instance().SessionsCount(), 2);
    host.reset();
    // Cuts the file to that length, as a write that broke off would.
    auto damage = [&](const char* name, size_t length) { std::filesystem::resize_file(Saves() + name, length); };
    auto kept = [&] {
        return std::ranges::count_if(ListFiles(Saves()),
                                     [](auto& path) { return path.find(".unreadable") != path.npos; });
    };
    // The description is whole, the game behind it is not.
    damage("autosave.sve", std::filesystem::file_size(Saves() + "autosave.sve") - 20);
    Start();
    // The next best save had 2 sessions as well, so nothing is lost but what came after it.
    EXPECT_EQ(Instance().SessionsCount(), 3);
    EXPECT_EQ(kept(), 1);

    host.reset();
    damage("autosave.sve", 5);
    damage("backup.sve", 0);
    // The copy in the cloud has to go too, or the game would go on from there and not begin anew.
    std::filesystem::remove(folder + "/services/cloud/PGSAutosave");
    Start();
    EXPECT_EQ(Instance().SessionsCount(), 1);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    // Counts all files put aside since the test began, so the one from above is still among them.
    EXPECT_EQ(kept(), 2);
    Start();
    EXPECT_EQ(Instance().SessionsCount(), 2);
    EXPECT_EQ(kept(), 3);
}

constexpr size_t checksum = 12;  // at the end of a save

// Whatever stands in the file: the reason is told, or something is read.
TEST_F(AppTest, ASaveDamagedAnywhereDoesNoHarm) {
    Start();
    Application::Get().Quit();
    std::string whole = *ReadFile(Saves() + "autosave.sve");
    // Takes the checksum off. Each damaged version below gets a valid new one, so that the damage
    // reaches the code that reads the contents and isn't stopped before it.
    whole.resize(whole.size() - checksum);
    // Tries about 50 places in a save of any size. With 10000 bytes the step is 201. Four bytes
    // are left at the end for the replacement below.
    for (size_t at = 0; at + 4 < whole.size(); at += 1 + whole.size() / 50) {
        const auto cut = SaveMeta::FromCloud(SaveMeta::WithChecksum(whole.substr(0, at)));
        EXPECT_TRUE(!cut || cut->ReadSaveData().error) << at;
        // Read as a 32-bit count with the low byte first, these are -1 (or the largest unsigned
        // number) and 2147483647. Both are far more than the file could hold.
        for (const char* count : {"\xFF\xFF\xFF\xFF", "\xFF\xFF\xFF\x7F"}) {
            const auto damaged =
                SaveMeta::FromCloud(SaveMeta::WithChecksum(std::string(whole).replace(at, 4, count, 4)));
            // The result doesn't matter. Reading has to come to an end without a crash or an
            // endless demand for memory.
            if (damaged) (void)damaged->ReadSaveData();
        }
    }
}

// Where a save says which version wrote it.
size_t VersionIn(const std::string& save) { return save.find("\x8f\x13") + 2; }

TEST_F(AppTest, ASingleWrongBitIsNoticed) {
    Start();
    Start();
    ASSERT_EQ(Instance().SessionsCount(), 2);
    // One round damages the middle of the save, the other its version, where a wrong bit could be
    // taken for a save of another version.
    for (const bool isInVersion : {false, true}) {
        Application::Get().Quit();
        const int sessions = Instance().SessionsCount();
        std::string save = *ReadFile(Saves() + "autosave.sve");
        // Flips the lowest bit and leaves the checksum as it was, so the two no longer match.
        save[isInVersion ? VersionIn(save) : save.size() / 2] ^= 1;
        ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
        Start();
        EXPECT_EQ(Instance().SessionsCount(), sessions + 1) << "goes on from the backup";
        // Saves put aside are numbered on, so the second round finds its file under 2. The
        // contents must be the damaged bytes, unchanged.
        EXPECT_EQ(*ReadFile(Saves() + "autosave.sve.unreadable-" + (isInVersion ? "2" : "1")), save);
        // Starts once more, so the next round again has both an autosave and a backup.
        Start();
    }
}

TEST_F(AppTest, BesideASaveOfANewerVersionThePlayerCanGoOnWithAnOlderOne) {
    Start();
    Start();
    Application::Get().Quit();
    std::string save = *ReadFile(Saves() + "autosave.sve");
    save.resize(save.size() - checksum);
    save[VersionIn(save)] = 9;
    // With a matching checksum the save counts as whole, so the version is the one thing that
    // speaks against it.
    save = SaveMeta::WithChecksum(save);
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
    Start();
    // A newer save isn't damaged, so it stays in its place until the player decides.
    EXPECT_EQ(*ReadFile(Saves() + "autosave.sve"), save);
    ASSERT_TRUE(TapOn("olderSaveButton"));
    host->Pass(10);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    // The older save had 2 sessions and goes on with its third.
    EXPECT_EQ(Instance().SessionsCount(), 3);
    // After the player's choice the newer save is moved aside and not thrown away.
    EXPECT_EQ(*ReadFile(Saves() + "autosave.sve.unreadable-1"), save);
}

TEST_F(AppTest, ASaveThatEndsInZerosIsNotWhole) {
    Start();
    Application::Get().Quit();
    host.reset();  // all is written
    std::string save = *ReadFile(Saves() + "autosave.sve");
    // The last 2000 bytes take in the checksum as well, which is all zeros now.
    std::fill(save.end() - 2000, save.end(), '\0');
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
    std::filesystem::remove(folder + "/services/cloud/PGSAutosave");
    Start();
    // There was one start, so no backup, and the cloud's copy is gone: a new game is all that
    // remains.
    EXPECT_EQ(Instance().SessionsCount(), 1);
    EXPECT_EQ(*ReadFile(Saves() + "autosave.sve.unreadable-1"), save);
}

// A later version may have fewer cities.
TEST_F(AppTest, APlayerWhoseCityIsGoneGoesOnInTheLastOne) {
    Start();
    Application::Get().Quit();
    std::string save = *ReadFile(Saves() + "autosave.sve");
    save.resize(save.size() - checksum);
    // Given with its length, as the text contains zeros and would otherwise end after two bytes.
    const size_t status = save.find(std::string("\x15\x52\0\0\0\0", 6));  // VirodaStatus
    ASSERT_NE(status, save.npos);
    save[status + 6] = 99;
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", SaveMeta::WithChecksum(save)));
    Start();
    // The save itself is kept and continued; just the city is replaced.
    EXPECT_EQ(Instance().SessionsCount(), 2);
    // Indices count from 0: with 5 cities the last one has index 4.
    EXPECT_EQ(VirodaMode::Get()->CurrentCenter()->Index(), VirodaMode::Get()->RealCitiesAmount() - 1);
}

// Nobody knows why: perhaps it is the save after all.
TEST_F(AppTest, AGameThatDoesNotComeUpTwiceGivesWayToTheNextSave) {
    Start();
    Start();
    Application::Get().Quit();
    // Done by hand in place of Start, because the subscription below must be there before the game
    // loads.
    Prepare();
    App::Initialize();
    // The first failure leads to a second try with the same save, and the second one puts that
    // save aside. The third load finds the counter at 0 and works.
    int failures = 2;
    Message::Receive<LoadGameModeMessage>().Subscribe(Lifetime::Forever(), [&] {
        if (failures-- > 0) throw FormatError("broken");
    });
    host->Pass(10);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    // Goes on from the backup, which also had 2 sessions.
    EXPECT_EQ(Instance().SessionsCount(), 3);
    EXPECT_TRUE(FileExists(Saves() + "autosave.sve.unreadable-1"));
}

TEST_F(AppTest, AStepOfStartUpThatFailsCanBeTriedAgain) {
    Prepare();
    App::Initialize();
    Lifetime broken;
    // Each message published from now on throws, so the first start-up step that publishes one
    // fails.
    ServicesRegistry::Get<MessageService>()->OnMessagePublished().Subscribe(broken,
                                                                            [] { throw FormatError("broken"); });
    host->Pass(10);
    EXPECT_FALSE(App::IsInitialized());
    // Ends the subscription, so the same step can succeed when it is tried again.
    broken.End();
    ASSERT_TRUE(TapOn("retryButton"));
    host->Pass(10);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
}

TEST_F(AppTest, ALongerGameInTheCloudGoesOnHere) {
    Start();
    host->Pass(100);
    // The argument sends this save to the cloud at once, without waiting for a later occasion.
    Cycle().TryCreateAutoSave(true);
    host->Pass(1);
    host.reset();  // all is written
    // With the local saves gone, the second session can have come from the cloud alone.
    std::filesystem::remove_all(Saves());
    Start();
    EXPECT_EQ(Instance().SessionsCount(), 2);
    EXPECT_GT(Instance().TotalTimePlayed().TotalSeconds(), 100);
}

// Whatever the cloud has, and however long that was played.
TEST_F(AppTest, TheGameThatThePlayerChoseGoesOn) {
    const auto saveInCloud = [&] {
        Cycle().TryCreateAutoSave(true);
        host->Pass(1);
    };
    Start();
    // Made right after the start, so it holds a game of well under a minute, to be told later from
    // the long one.
    Cycle().CreateManualSave();
    const std::string old = ServicesRegistry::Get<AllSavesController>()->ManualSaves().at(0)->Path();
    host->Pass(100);
    saveInCloud();
    // At this point the cloud still has the game that ran for over 100 seconds.
    Cycle().NewGame(false);
    host->Pass(10);
    Start();
    // The longer game in the cloud must not push out the new one that the player asked for.
    EXPECT_LT(Instance().TotalTimePlayed().TotalSeconds(), 60);
    saveInCloud();
    std::filesystem::remove(Saves() + "autosave.sve");
    std::filesystem::remove(Saves() + "backup.sve");
    Start();
    // The new game had session 1, the start after it 2, and this one, loaded from the cloud, 3.
    EXPECT_EQ(Instance().SessionsCount(), 3) << "the cloud has the new game";

    host->Pass(100);
    saveInCloud();
    // The same question with an old save: the cloud is over 100 seconds ahead, and the player's
    // choice must still win.
    Cycle().HotLoadGame(old);
    host->Pass(10);
    Start();
    EXPECT_LT(Instance().TotalTimePlayed().TotalSeconds(), 60);
}

TEST_F(AppTest, ADamagedCopyInTheCloudIsReplaced) {
    Start();
    host->Pass(100);
    const auto saveInCloud = [&] {
        Cycle().TryCreateAutoSave(true);
        host->Pass(1);
    };
    const auto loseSaves = [&] {
        host.reset();  // which may still write one
        std::filesystem::remove_all(Saves());
    };
    saveInCloud();
    loseSaves();
    std::string path;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().filename() == "PGSAutosave") path = entry.path();
    }
    std::string copy = *ReadFile(path);
    // One wrong bit in the middle is enough to make the copy unusable.
    copy[copy.size() / 2] ^= 1;
    ASSERT_TRUE(ReplaceFile(path, copy));
    // In the first round the copy is damaged, so a new game begins with session 1 and is saved
    // over it. The second round finds that good copy and goes on with session 2.
    for (const int sessions : {1, 2}) {
        Start();
        EXPECT_EQ(Instance().SessionsCount(), sessions);
        saveInCloud();
        loseSaves();
    }
}

TEST_F(AppTest, AFullDiskStopsNobody) {
    // No folder can be made where a file of that name stands, so nothing can be written there.
    ASSERT_TRUE(ReplaceFile(folder + "/Saves", "a file where a folder should be"));
    Start();
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    // The failure is reported to the caller and not thrown.
    EXPECT_FALSE(ServicesRegistry::Get<AllSavesController>()->CreateManualSave());
}

// What cannot be loaded now may be there later, and the save is as good as it was.
TEST_F(AppTest, WhoCannotLoadTriesAgain) {
    Start();
    Application::Get().Quit();
    Prepare();
    // Makes the first city's scene fail to load, while the save itself is in order.
    Loads::Get().Script("Center1", {.fails = true});
    App::Initialize();
    host->Pass(10);
    // The player waits on the loading screen with a button to retry. He isn't given another save.
    EXPECT_TRUE(LoadingScreen::Get().IsShown());
    Loads::Get().Script("Center1", {});
    ASSERT_TRUE(TapOn("retryButton"));
    host->Pass(10);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    // The second session shows that the same save was continued and not replaced by a new game.
    EXPECT_EQ(Instance().SessionsCount(), 2);
}

TEST_F(AppTest, WithoutANetworkNobodyKnowsTheTime) {
    Prepare();
    bool isConnected = false;
    // Answers every https request. The time is taken from the Date header of the answer, so
    // without a connection there is none.
    host->outside.http.Serve("https://", [&](const HttpRequest&) {
        if (!isConnected) return Timed{HttpResponse::NoConnection()};
        return Timed{HttpResponse{.headers = {{"Date", "Fri, 07 Mar 2025 12:00:00 GMT"}}}};
    });
    App::Initialize();
    host->Pass(60);
    // Even after a minute the bar stands at the step that waits for the time.
    EXPECT_EQ(bar.back(), 0.5f);
    isConnected = true;
    ASSERT_TRUE(TapOn("retryButton"));
    host->Pass(10);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
}

TEST_F(AppTest, ThePlayerMovesOnToTheNextCity) {
    Start();
    VirodaMode& mode = *VirodaMode::Get();
    mode.LoadCenter(1);
    // The second call comes before the first city has loaded and is ignored, so the player ends up
    // in city 1.
    mode.LoadCenter(0);  // not while it is on the way
    host->Pass(1);
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    EXPECT_EQ(mode.CurrentCenter()->Index(), 1);
    mode.LoadCenter(0);
    host->Pass(1);
    EXPECT_EQ(mode.CurrentCenter()->Index(), 0);
    mode.CompleteCurrentCenter();
    mode.LoadCenter(1);
    host->Pass(1);
    EXPECT_EQ(mode.CurrentCenter()->Index(), 1);
    EXPECT_EQ(Dimension::Current()->Name(), RealmDimension(1));
    // The old city's scene must be gone; a fourth one here would mean that it was left loaded.
    EXPECT_EQ(World::Get().Scenes().size(), 3u) << "the lasting ones and the city's";
    // Quits while visiting city 0, to show that the next start doesn't go by where the player was
    // last.
    mode.LoadCenter(0);
    host->Pass(1);
    Application::Get().Quit();
    Start();
    EXPECT_EQ(VirodaMode::Get()->CurrentCenter()->Index(), 1) << "games begin in the last city";
}

}  // namespace
}  // namespace dawn

/*
 * Puts the machine to sleep at awkward moments and checks that the next game comes up whole, with
 * the absence, purchases and rewards counted once. Sleeper does the sleeping and waits until the
 * old game has ended and a new one is shown. SleepyWalkTest uses it on each screen the walk meets
 * for the first time, SleepTest at chosen moments of loads, travel, drags and requests. As a sleep
 * replaces the running game, the tests mostly look services up again afterwards instead of keeping
 * pointers.
 */
#include "engine/camera/Camera.h"
#include "engine/content/Loads.h"
#include "framework/saves/AllSavesController.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/Screens.h"
#include "game/app/tests/WalkTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/chests/Chests.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityScreenIds.h"
#include "game/city/RoadChaseContext.h"
#include "game/city/WallDefenceContext.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanScreenIds.h"
#include "game/loading/LoadingScreen.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/minigames/road/RoadChaseBehaviour.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/EventsMode.h"
#include "game/modules/Places.h"
#include "game/offers/OfferScreenIds.h"
#include "game/purchases/GamePurchases.h"
#include "game/purchases/PurchaseConfigs.h"
#include "game/quests/QuestScreenIds.h"
#include "game/racing/RacingEvent.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/server/ServerUserController.h"
#include "game/truck/TravelTruck.h"
#include "player/paint/ScreenPainter.h"

namespace dawn {
namespace {

constexpr double Hour = 3600, OneFrame = 1.0 / 60, Slow = Frame::LongestStep;

// Looked up at each call, so that after a sleep it is the account of the new game.
IGameInstance& Account() { return *ServicesRegistry::Get<IGameInstance>(); }

// Whatever is still drawn of the old game must be there, so these have pictures.
struct Sleeper {
    explicit Sleeper(Host& host) : host(host) {
        Application::Get().windowSize = Vector2{135, 274};
        Camera::SetPhotographer({});  // the city in the window of each welcome would take most of the time
    }

    // Until the next game is shown.
    void Sleep(double seconds) {
        // Taken before the sleep: afterwards RunningGame::Get() may already answer with the next
        // game, and the end of the old one could not be seen.
        const CancellationToken old(RunningGame::Get().life);
        host.Sleep(seconds);
        for (int frame = 0; frame < 2000; ++frame) {
            // Three short frames, then the longest ones. The first four are drawn, as the change
            // from the old game to the new falls into them or soon after.
            host.Pass(frame < 3 ? OneFrame : Slow, Slow);
            if (frame < 4) painter.Draw();
            // No condition is enough alone. Just after waking, the loading screen may not be up
            // yet while the old game still runs, which would look like a finished return.
            if (old.IsCancelled() && !LoadingScreen::Get().IsShown() && !RunningGame::Get().life.HasEnded()) return;
        }
        ADD_FAILURE() << "the game does not come back";
    }

    Host& host;
    ScreenPainter painter;
};

// The curious player again. His machine sleeps whenever he sees a screen for the first time.
class SleepyWalkTest : public WalkTest {
protected:
    SleepyWalkTest() { frame = Slow; }

    // Sleeps if any open element is new, then brings the walk back to where it was. Waking must
    // lead to the city, with either its controls or the welcome on show.
    void Look() override {
        bool isNew = false;
        // The insertion runs for each open element, even after a new one is found, so that several
        // which open together cost one sleep.
        for (const auto& element : ui.ActiveElements()) isNew |= sleptOn.insert(NameOf(*element)).second;
        if (!isNew) return;
        for (const auto& element : ui.ActiveElements()) FindBackTo(NameOf(*element));
        sleeper.Sleep(121);
        host.Pass(1, frame);
        if (!IsHome() || !(ui.IsShowing(Screens::GameView) || ui.IsShowing(Screens::WelcomeBack)))
            Report("he does not wake in his city");
        // The game has woken in the city, so the start of this walk is played again before the
        // walk goes on.
        goThere();
        host.Pass(2, frame);
    }
    // To where no button leads today.
    void WalkFrom(std::function<void()> start) {
        goThere = std::move(start);
        goThere();
        host.Pass(2, frame);
        Walk();
    }
    void WalkFrom(UiElementType screen, Value context = {}) {
        // Captures by value, because the lambda stays in goThere after this call has returned.
        WalkFrom([=, this] { ui.ShowUiElement(screen, context, {.force = true}); });
    }

    Sleeper sleeper{host};
    // Kept through all walks of one test, so a screen met again from another start is not slept on
    // twice.
    std::set<std::string> sleptOn;
    std::function<void()> goThere = [] {};
};

TEST_P(SleepyWalkTest, TheMachineMaySleepOnEachScreen) {
    Begin(GetParam());
    Walk();
    for (const UiElementType screen :
         {Screens::WelcomeClansScreen, Screens::EventGamblingScreen, Screens::WallDefenceStarterScreen})
        WalkFrom(screen);
    // The answer comes with time, so it is read after the pause. At least one clan must be found,
    // or at(0) throws. Joining comes before the screen of one's own clan is walked.
    const auto clans = ClanController::Get()->SearchClans("", EClanSearchOption::ShowAvailable);
    Pass(3);
    (void)ClanController::Get()->JoinClan(clans.Result().data.at(0).clanId);
    Pass(5);
    WalkFrom(Screens::MyClanInfoScreen);
    WalkFrom(Screens::DailyQuestsScreen, 0);
    WalkFrom(Screens::WallDefenceScreen, WallDefenceScreenContext{});
    WalkFrom(Screens::RoadChaseScreen, RoadChaseScreenContext{nullptr, true, true});
    RacingEventController::Current()->ForceStart(0);
    // An empty start replaces the last one; otherwise each sleep would open the road chase screen
    // again.
    WalkFrom([] {});
    for (const bool isWon : {false, true}) {
        Game::LoadGameMode(*BattlerMode::Get());
        host.Pass(2, frame);
        BattlerMode::Get()->CompleteBattle(isWon);
        WalkFrom([] {});
    }
    for (const EventID event : {EventID::Ranch, EventID::Bullet, EventID::Roguelite})
        WalkFrom([event] { EventsMode::Get()->CheatLoadEvent(static_cast<int>(event)); });
    EXPECT_EQ(mistakes, std::set<std::string>());
    // Proof that the walks got far: a walk that stops early makes no mistakes either.
    for (const char* far : {"BattlerHubScreen", "BattlerViewScreen", "MergeTwoScreen", "MapScreen", "CardInfoScreen"})
        EXPECT_TRUE(sleptOn.contains(far)) << "he has not come to " << far;
}

INSTANTIATE_TEST_SUITE_P(All, SleepyWalkTest, testing::Values(Stage{"ThirdMonth", 4, "FourthCity", 0.7f, "en"}),
                         [](const auto& info) { return std::string(info.param.name); });

// ---- in the middle of something ----

class SleepTest : public CityTest {
protected:
    static int Gems() { return Data(Currency::Gems)->Amount()->AsInt(); }
    static CenterOfflineController& Offline() {
        return *ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>();
    }
    // Needs the welcome on show and leaves the city with its controls. A failed ASSERT returns
    // from here alone, so a caller that must stop as well wraps the call in
    // ASSERT_NO_FATAL_FAILURE.
    void GoOn() {
        ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
        host.Pass(0.6, 0.1);
        ASSERT_TRUE(TapOn("continueButton"));
        host.Pass(2, Slow);
        ASSERT_TRUE(ui.IsShowing(Screens::GameView));
    }

    Sleeper sleeper{host};
};

TEST_F(SleepTest, AtEachMomentOfALoadTheAbsenceIsPaidOnceAndNothingIsLost) {
    const std::pair<const char*, std::function<void()>> loads[] = {
        {"to a battle", [] { Game::LoadGameMode(*BattlerMode::Get()); }},
        {"to the city", [] { Game::LoadGameMode(*VirodaMode::Get()); }},
        {"the whole game", [] { ServicesRegistry::Get<IGameCycle>()->Continue(); }},
    };
    // Stretches the loads over several frames, so that there are moments between their beginning
    // and end to sleep in.
    Loads::Get().ScriptOthers({.frames = 3});
    for (const auto& [name, load] : loads) {
        // Starts the same load again and again and lets it run 0, 1, 2 and more frames before the
        // sleep, until the loading screen is gone by then. That ends the round without a sleep.
        for (int frames = 0;; ++frames) {
            SCOPED_TRACE(Format("{0}, after {1} frames", name, frames));
            // A gem given just before the load must still be there after the sleep, though the
            // load was cut off.
            Give(Currency::Gems, 1);
            const int gems = Gems();
            const TimeSpan played = Account().TotalTimePlayed();
            load();
            host.Pass(frames * Slow, Slow);
            if (!LoadingScreen::Get().IsShown()) {
                // At least frames 0 to 3 must have been slept in, or the load was too quick to
                // test anything.
                EXPECT_GT(frames, 3);
                break;
            }
            sleeper.Sleep(Hour);
            EXPECT_EQ(Gems(), gems);
            // The hour counts as absence and not as time played; 30 seconds allow for the frames
            // around it.
            EXPECT_NEAR(Offline().AwayTime(), Hour, 30);
            EXPECT_LT((Account().TotalTimePlayed() - played).TotalSeconds(), 30);
            ASSERT_NO_FATAL_FAILURE(GoOn());
        }
        host.Pass(1, 0.1);
    }
}

// At each moment of the way: during the fire show, just before the chase, in it, and just after it.
TEST_F(SleepTest, OnTheWayToTheNextCity) {
    Give(Currency::Gears, 1000);
    // Upgrades until the truck takes no more, which the way to the next city needs.
    while (CenterTravelTruckController::Current()->TryUpgrade()) {}
    auto& saves = *ServicesRegistry::Get<AllSavesController>();
    ASSERT_TRUE(saves.CreateManualSave());
    for (const double moment : {4.0, 14.5, 16.0, 19.25}) {
        SCOPED_TRACE(moment);
        // Each moment begins from the same save, so one journey does not change the next.
        ServicesRegistry::Get<IGameCycle>()->HotLoadGame(saves.ManualSaves().at(0)->Path());
        host.Pass(5, Slow);
        if (ui.IsShowing(Screens::WelcomeBack)) GoOn();
        ui.HideUiElement(Screens::ChestOpenScreen);  // there was one among the truck's rewards
        Pass(1);
        Tap("TravelTruckButton");
        ASSERT_TRUE(TapOn("nextCenterButton"));
        Pass(1);
        Tap("continueButton");
        for (double passed = 0; passed < moment; passed += Slow) {
            host.Pass(Slow, Slow);
            auto* chase = ServicesRegistry::Get<RoadChaseBehaviour>();
            // Reached in the last round alone, as the other moments end before 18 seconds. The
            // chase is skipped by its button or, where that can't be tapped, finished directly, so
            // that the sleep falls just after it.
            if (passed > 18 && chase && !TapOn("skipButton")) chase->FinishGame();
        }
        sleeper.Sleep(121);
        host.Pass(2, Slow);
        if (ui.IsShowing(Screens::WelcomeBack)) GoOn();
        // Wherever the journey was cut off, he arrives once: in the next city, with free hands.
        EXPECT_EQ(ICenter::Current()->Index(), 1);
        EXPECT_TRUE(ui.IsShowing(Screens::GameView));
        EXPECT_FALSE(ui.IsLocked() || ServicesRegistry::Get<InputController>()->RestrictedMode());
    }
}

// The controls of the city are loaded for the first time then.
TEST_F(SleepTest, JustAfterTheWelcome) {
    Handle<UIElementBase> controls = ui.GetActiveUiElement(Screens::GameView);
    sleeper.Sleep(Hour);
    // Destroying the controls forces the game to load them again once the welcome is closed. The
    // handle was taken before the sleep, so this relies on the element living through it.
    Destroy(&controls->Owner());
    Pass(1);
    Loads::Get().ScriptOthers({.frames = 20});
    ASSERT_TRUE(TapOn("continueButton"));
    Pass(0.05);
    // Makes sure that the second sleep really falls into the loading, which 20 frames make long
    // enough to catch.
    ASSERT_TRUE(ui.IsPreparingElement());
    sleeper.Sleep(Hour);
    // The interrupted loading must not bring up the controls beside the new welcome.
    EXPECT_FALSE(ui.IsShowing(Screens::GameView));
    Loads::Get().ScriptOthers({});
    GoOn();
}

TEST_F(SleepTest, WithAThingOfTheMergeBoardInHand) {
    Module(Places::Module_Main).SetLevel(2);
    Pass(1);
    Tap("MergeTrailer");
    Pass(1);
    const Vector2 thing = MiddleOf(*Find("tile 2,4"));
    Input::Get().PointerDown(thing);
    Pass(0.1);
    Input::Get().PointerMove(thing + Vector2{20, 0});
    Pass(0.1);
    // The host is used directly, since the Sleeper would wait until the new game is shown. Here
    // the finger is lifted one frame after waking, in the middle of the change.
    host.Sleep(Hour);
    Pass(OneFrame);
    Input::Get().PointerUp(thing);
    Pass(5);
    GoOn();
}

TEST_F(SleepTest, AStoryThatWaitedForItsTurnIsToldAfterTheWelcome) {
    const auto tutorial = [] { return ServicesRegistry::Get<Tutorial>(); };
    // Marks the scenario as triggered without starting it, which is the state of one that waits
    // for its turn.
    tutorial()
        ->CreateScenarioEntity(ICenter::Current()->CenterEntity().GetDimension(),
                               Assets::Get().Find<EntityBuilder>("TheCamel")->Id())
        ->GetOrAddComponent<ScenarioStatusComponent>()
        .status = ScenarioStatus::Triggered;
    sleeper.Sleep(Hour);
    // Under the welcome it must still wait; it begins when GoOn has closed it.
    EXPECT_FALSE(tutorial()->IsAnyScenarioActive());
    GoOn();
    EXPECT_TRUE(tutorial()->IsAnyScenarioActive());
}

TEST_F(SleepTest, AVideoIsPaidOnce) {
    const auto chests = [] { return ServicesRegistry::Get<ChestMechanicController>(); };
    chests()->Open(*chests()->Settings().GetFreeChest(), ChestSource::store);
    // Counted after the free chest is opened, so that the difference at the end comes from the
    // video alone.
    const int left = chests()->AdsChestsAvailable();
    Open(Screens::Store);
    Pass();
    ASSERT_TRUE(TapOn("adsButton"));
    Pass(0.7);
    sleeper.Sleep(121);
    Pass(3);
    // One less exactly: the video cut off by the sleep is neither lost nor counted twice.
    EXPECT_EQ(chests()->AdsChestsAvailable(), left - 1);
}

TEST_F(SleepTest, APurchaseComesOnceWheneverTheStoreAnswers) {
    auto& pack = *InAppStore::Get()->FindProduct<GemsPurchaseConfig>();
    for (const double answer : {0.0, 0.1, 0.5, 5.0}) {
        // The sum is worked out before buying, from what the pack holds now. It is read anew in
        // each round, as the gems of the round before have been added.
        const int gems = Gems() + pack.ContentNow().amount;
        host.outside.store.buying.Next(std::nullopt, answer);
        InAppStore::Get()->InitiatePurchase(pack, "test");
        sleeper.Sleep(121);
        // Eight seconds outlast the slowest answer of five, so even that one has come before the
        // gems are counted.
        host.Pass(8, 0.1);
        EXPECT_EQ(Gems(), gems) << answer;
    }
}

TEST_F(SleepTest, TheServerAnswersNoGameThatWasLeft) {
    Pass(5);
    // A first request that is answered in peace shows that the server works, so the invalid result
    // below can be put down to the sleep.
    const auto before = ServerUserController::Get()->Sync();
    Pass(2);
    ASSERT_TRUE(before.Result().isValid);
    const auto asked = ServerUserController::Get()->Sync();
    sleeper.Sleep(121);
    Pass(2);
    // The request belongs to the game that slept, and its answer must not pass as valid in the
    // next one.
    EXPECT_FALSE(asked.Result().isValid);
}

}  // namespace
}  // namespace dawn

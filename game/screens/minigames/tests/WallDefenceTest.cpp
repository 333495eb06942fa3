/*
 * Plays the wall defence in a running city and checks the game itself, its guns, waves and
 * enemies, as well as what the city keeps of it. Play opens the screen with callbacks that count
 * in won and lost, and Enemy adds a single opponent to the running scene. Other tests go through
 * WallDefenceService or the starter screen, where a reward is at stake. Several put the program to
 * sleep or load a save in the middle, to see that rewards are paid once and an undecided game
 * costs nothing.
 */
#include "engine/audio/AudioSource.h"
#include "engine/frame/Seen.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/camera/CameraController.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/saves/AllSavesController.h"
#include "game/account/AccountScreenIds.h"
#include "game/app/tests/CityTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CenterController.h"
#include "game/city/WallDefenceContext.h"
#include "game/events/EventScreenIds.h"
#include "game/events/FtueEvent.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/minigames/wall/Buffs.h"
#include "game/minigames/wall/MineField.h"
#include "game/minigames/wall/WallDefenceBehaviour.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

class WallDefenceTest : public CityTest {
protected:
    // The counters go up when the screen has been left, not when the game is decided. The result
    // is null if no game came up, so tests assert on it first.
    WallDefenceBehaviour* Play(bool isImmortal = false, bool canExit = true) {
        WallDefenceScreenContext context{[this] { ++won; }, [this] { ++lost; }, isImmortal, canExit};
        Open(Screens::WallDefenceScreen, context);
        return WallDefenceBehaviour::Current();
    }
    // The city's camera is off while the scene of a game is shown.
    bool SeesCity() const { return ServicesRegistry::Get<ICameraController>()->Camera().IsActiveAndEnabled(); }
    // Counts the lines of the event log that hold the name right after the word first. It looks
    // for a part of the line, so a name that begins a longer one would count that too.
    int Told(const std::string& event) const {
        return static_cast<int>(std::ranges::count_if(host.outside.events.Lines(), [&](const std::string& line) {
            return line.find(" first " + event) != line.npos;
        }));
    }
    WallDefenceEnemyBehaviour& Enemy(const char* source, Vector3 place) {
        SceneObject& made = Assets::Get().Find<Template>(source)->Instantiate(
            &WallDefenceBehaviour::Current()->Owner(), [&](SceneObject& object) {
                object.SetPosition(WallDefenceBehaviour::Current()->Owner().Position() + place);
                // Half a turn about the upright axis. Enemies come in from greater z and walk
                // towards smaller z.
                object.SetRotation(Quaternion::Euler({0, 180, 0}));
            });
        return *made.Get<WallDefenceEnemyBehaviour>();
    }

    int won = 0, lost = 0;
};

TEST_F(WallDefenceTest, AGoodPlayerHoldsTheFirstWall) {
    WallDefenceBehaviour* game = Play();
    ASSERT_TRUE(game);
    EXPECT_FALSE(SeesCity());
    game->PlayAutomatically();
    for (int i = 0; i < 150 && !game->HasFinished(); ++i) Pass(1);
    // HasFinished is true after a loss as well, so the health has to show that the wall was held.
    EXPECT_GT(game->hero->CurrentHealth(), 0);
    EXPECT_EQ(won, 0) << "it is told when the player is back";
    // The finished panel needs a moment before its button can be tapped.
    Pass(2);
    Tap("continueButton");
    Pass(1);
    EXPECT_TRUE(SeesCity());
    EXPECT_FALSE(WallDefenceBehaviour::Current());
    EXPECT_EQ(won, 1);
    EXPECT_EQ(lost, 0);
    EXPECT_EQ(Told("wall_game_start"), 1);
    EXPECT_EQ(Told("wall_game_finish"), 1);
}

TEST_F(WallDefenceTest, AGoodPlayerHoldsEachWallWithinThreeEvenings) {
    for (const char* who : {"WallEvening", "WallStampede", "WallLongNight"}) {
        bool isHeld = false;
        // A good player may lose an evening, so each set of waves gets up to three tries and one
        // success is enough.
        for (int evening = 0; evening < 3 && !isHeld; ++evening) {
            WallDefenceBehaviour* game = Play();
            ASSERT_TRUE(game);
            // Replaces the waves that the screen has started with the ones under test.
            game->spawnBehaviour->StartSpawning(*Assets::Get().Find<WavesConfig>(who));
            game->PlayAutomatically();
            for (int i = 0; i < 400 && !game->HasFinished(); ++i) Pass(1);
            isHeld = game->hero->CurrentHealth() > 0;
            Pass(8);  // people cheer, or the wall falls
            Tap("continueButton");
            Pass(1);
        }
        EXPECT_TRUE(isHeld) << who;
    }
}

TEST_F(WallDefenceTest, AGameEndsOnce) {
    WallDefenceBehaviour* game = Play();
    ASSERT_TRUE(game);
    // The first blow ends the game. The buff lifts the health above 0 again, so the third line
    // makes it run out a second time, and that must neither finish nor log the game anew.
    game->hero->TakeDamage(1000, 0, DamageSource::MeleeHit);
    game->hero->ApplyBuff(BuffType::RestoreHealth, 30);  // from a barrel that a late bullet has hit
    game->hero->TakeDamage(1000, 0, DamageSource::Shot);
    Pass(5);
    EXPECT_EQ(Told("wall_game_finish"), 1);
    EXPECT_TRUE(CanRead(LocalizableText{"{wall.lost}"}.Localize()));
    Tap("continueButton");
    Pass(1);
    EXPECT_EQ(lost, 1);
}

TEST_F(WallDefenceTest, WhoDoesNothingLosesUnlessHeIsImmortal) {
    WallDefenceBehaviour* game = Play(true, false);
    ASSERT_TRUE(game);
    ServicesRegistry::Get<InputController>();
    Input::Get().KeyDown(Key::Escape);
    // For an immortal hero the screen sets off his mines and fills his health in the next frame,
    // which is why time has to pass before the checks.
    game->hero->TakeDamage(1000, 0, DamageSource::MeleeHit);
    Pass(1);
    EXPECT_FALSE(game->HasFinished());
    EXPECT_EQ(game->hero->skill->UsedCount(), 1) << "his mines help him";
    EXPECT_EQ(game->hero->HealthPercent(), 100) << "an empty bar would be the end";
    EXPECT_TRUE(ui.IsShowing(Screens::WallDefenceScreen)) << "and nobody leaves before the end";
}

TEST_F(WallDefenceTest, WhoCannotLeaveAndDoesNothingIsHelpedToTheEnd) {
    WallDefenceBehaviour* game = Play(true, false);
    ASSERT_TRUE(game);
    EXPECT_EQ(game->hero->HealthPercent(), 100);
    // Nobody calls PlayAutomatically here. The screen does so itself for an immortal player, and
    // that alone has to win the game.
    for (int i = 0; i < 240 && !game->HasFinished(); ++i) Pass(1);
    Pass(2);
    Tap("continueButton");
    Pass(1);
    EXPECT_EQ(won, 1);
}

TEST_F(WallDefenceTest, LeavingWhileTheSceneIsLoadedStartsNothing) {
    ui.ShowUiElement(Screens::WallDefenceScreen, WallDefenceScreenContext{{}, [this] { ++lost; }});
    // Too short for the scene to be there, so Play is still waiting in ShowScene when the screen
    // is hidden.
    Pass(0.05);
    ui.HideUiElement(Screens::WallDefenceScreen);
    Pass(2);
    EXPECT_EQ(Told("wall_game_start"), 0);
    EXPECT_TRUE(SeesCity());
    // No game has begun, but a showing that ends without a victory is still told as lost.
    EXPECT_EQ(lost, 1);
}

TEST_F(WallDefenceTest, ABarrelGivesWhatIsInItOnce) {
    WallDefenceBehaviour* game = Play();
    ASSERT_TRUE(game);
    WallDefenceEnemyBehaviour& barrel = Enemy("WallBarrel", {5, 0, 12});
    // The first shot opens the barrel. The other two hit one that has already given what it had.
    for (int i = 0; i < 3; ++i) barrel.TakeDamage(100, 0, DamageSource::Shot);
    EXPECT_EQ(Told("barrel_power_up"), 1);
    WallDefenceEnemyBehaviour& blown = Enemy("WallBarrel", {5, 0, 12});
    // The count stays at 1 because this barrel, broken by an explosion, gives nothing.
    blown.TakeDamage(100, 0, DamageSource::Explosion);
    EXPECT_EQ(Told("barrel_power_up"), 1) << "mines waste it";
}

TEST_F(WallDefenceTest, EnemiesWalkUpToTheWallAndBeatAtIt) {
    WallDefenceBehaviour* game = Play(true);
    ASSERT_TRUE(game);
    // With the spawner off and the gun silent, nobody else joins and the raider isn't shot on his
    // way.
    game->spawnBehaviour->Owner().SetActive(false);
    game->hero->gun->StopShooting();
    WallDefenceEnemyBehaviour& raider = Enemy("WallRaider", {4, 0, 8});
    const float before = raider.Owner().Position().z;
    Pass(1);
    // One second has passed, so the way he went can be compared with his speed directly.
    EXPECT_NEAR(before - raider.Owner().Position().z, raider.config->speed, 0.2f);
    Pass(5);
    // Six seconds after he was set down at a distance of 8 he has reached the wall and taken up
    // his attack.
    EXPECT_EQ(raider.State(), EnemyState::Attacking);
    EXPECT_GT(game->hero->HitsTaken(), 0);
    raider.TakeDamage(1, 1, DamageSource::Shot);
    EXPECT_EQ(raider.State(), EnemyState::Stunned);
    Pass(3);
    EXPECT_EQ(raider.State(), EnemyState::Attacking) << "it comes back";
}

TEST_F(WallDefenceTest, ItIsTheSameGameHoweverSlowTheMachineIs) {
    WallDefenceBehaviour* game = Play(true);
    ASSERT_TRUE(game);
    game->spawnBehaviour->Owner().SetActive(false);
    // Removes those who came before the spawner was switched off, as they would catch bullets
    // meant for the boss.
    for (auto* first : game->Owner().GetAllHereAndBelow<WallDefenceEnemyBehaviour>()) Destroy(&first->Owner());
    for (const int rate : {60, 15, 6}) {
        // The same seconds are cut into frames of 1/60, 1/15 or 1/6 of a second, and the results
        // must agree within the tolerances.
        const auto pass = [&](double seconds) { host.Pass(seconds, 1.0 / rate); };
        game->hero->gun->StopShooting();
        WallDefenceEnemyBehaviour& boss = Enemy("WallBoss", {0, 0, 16});
        pass(1);
        game->hero->gun->RestartShooting();
        pass(4);
        game->hero->gun->StopShooting();
        // Bullets that are still in the air get time to arrive before the damage is counted.
        pass(1);
        // A plain bullet takes 1, so four seconds of shooting cost the boss four times the shots
        // per second. The tolerance leaves room for one shot more or less at the edges.
        EXPECT_NEAR(boss.MaxHealth() - boss.CurrentHealth(), 4 * game->hero->gun->AttackSpeed(), 1.1f) << rate;
        Destroy(&boss.Owner());

        // A light hit doesn't throw him out of the reach of the wall.
        WallDefenceEnemyBehaviour& runner = Enemy("WallRunner", {5, 0, 8});
        // Waits up to five seconds for the runner to reach the wall, so that the hit below meets
        // him while he attacks.
        for (int i = 0; i < 100 && runner.State() != EnemyState::Attacking; ++i) pass(0.05);
        const float wall = runner.Owner().Position().z;
        runner.TakeDamage(0.5f, 0.02f, DamageSource::Shot);
        pass(2);
        EXPECT_EQ(runner.State(), EnemyState::Attacking) << rate;
        EXPECT_NEAR(runner.Owner().Position().z, wall, 0.2f) << rate;
        Destroy(&runner.Owner());
    }
}

TEST_F(WallDefenceTest, TheDeadDoNotShoot) {
    WallDefenceBehaviour* game = Play(true);
    ASSERT_TRUE(game);
    game->spawnBehaviour->Owner().SetActive(false);
    game->hero->gun->StopShooting();
    // He dies before any time has passed, so nothing he may have planned can go off in the five
    // seconds that follow.
    Enemy("WallGunner", {0, 0, 12}).TakeDamage(100, 0, DamageSource::Shot);
    Pass(5);
    EXPECT_EQ(game->hero->HitsTaken(), 0);
}

TEST_F(WallDefenceTest, WavesComeByTheirTimetable) {
    WaveSettings wave;
    wave.duration = 10;
    wave.enemies = {{Assets::Get().Find<Template>("WallRaider"), 3},
                    {Assets::Get().Find<Template>("WallGate"), 1, SpawnPositionType::Center}};
    std::vector<float> delays;
    for (const SpawnInfo& info : wave.GenerateSpawnSequence(20, 1)) delays.push_back(info.delay);
    // Three raiders and a gate make four, so they share the 10 seconds at steps of 2.5, beginning
    // at 20. Nobody comes at 30, where the wave is over.
    EXPECT_EQ(delays, (std::vector<float>{20, 22.5f, 25, 27.5f}));
}

TEST_F(WallDefenceTest, GunsGetBetterAndWorse) {
    struct Case {
        BuffType type;
        float value, attackSpeed, damage;
    };
    WallDefenceBehaviour* game = Play(true);
    ASSERT_TRUE(game);
    GunBehaviour& gun = *game->hero->gun;
    const float rate = gun.AttackSpeed();
    // The value is a percentage: 50 makes the rate one and a half times what it was.
    gun.ApplyBuff(BuffType::AttackSpeed, 50);
    EXPECT_FLOAT_EQ(gun.AttackSpeed(), rate * 1.5f);
    gun.ApplyBuff(BuffType::DamageAdd, 4);
    // A plain bullet takes 1, and the buff adds 4.
    EXPECT_FLOAT_EQ(gun.BulletDamage(), 5);
    // Taking 90 percent from 5 would leave 0.5, so the lower bound of 1 comes into play.
    gun.ApplyBuff(BuffType::DamageMult, -90);
    EXPECT_FLOAT_EQ(gun.BulletDamage(), 1) << "never below its least";
    // The sign is part of the id, and 0 gets a plus.
    EXPECT_EQ((BuffInfo{BuffType::BulletSpeed, 0}).Id(), "BulletSpeed+0");
    EXPECT_EQ((BuffInfo{BuffType::AttackSpeed, -5}).Id(), "AttackSpeed-5");
}

TEST_F(WallDefenceTest, AVictoryIsPaidOnceAlsoWhenTheProgramEndsBeforeThePlayerIsBack) {
    auto* service = WallDefenceService::Get();
    const BigNumber before = Data(Currency::Gems)->Amount();
    service->Begin();
    // The victory is recorded, but OnGameWon isn't called, just as when the program ends while the
    // result is still on the screen. Loading has to pay the reward then.
    service->OnFinish(60, {.scenario = service->GetRandomWavesConfig(), .isWon = true});
    host.Sleep(130);  // the game is loaded anew
    Pass(15);
    EXPECT_EQ(Data(Currency::Gems)->Amount(), before + 15);
    EXPECT_FALSE(WallDefenceService::Get()->IsAvailable());
    // Just over four hours, in frames of one second, until the wall is available again.
    host.Pass(241 * 60, 1);
    EXPECT_TRUE(WallDefenceService::Get()->IsAvailable()) << "and then somebody else comes";
}

TEST_F(WallDefenceTest, WhoeverComesMeanwhileDoesNotLeaveWithTheOthers) {
    // Lets the current timer run out at once, so that the next ones arrive.
    const auto letOthersCome = [] { WallDefenceService::Get()->Timer().Get()->FastForward(); };
    auto* service = WallDefenceService::Get();
    service->Begin();
    letOthersCome();
    // This loss belongs to those who were there at Begin. Others have come since, so the wall
    // stays available; the second loss, with no change in between, makes it unavailable.
    service->OnGameLost();
    EXPECT_TRUE(service->IsAvailable());
    service->Begin();
    service->OnGameLost();
    EXPECT_FALSE(service->IsAvailable());

    letOthersCome();
    const BigNumber before = Data(Currency::Gems)->Amount();
    service->Begin();
    service->OnFinish(60, {.scenario = service->GetRandomWavesConfig(), .isWon = true});
    // Longer than the wait for the next ones, so somebody new is there on the return. The old
    // victory must still be paid, and mustn't send the new ones away.
    host.Sleep(5 * 3600);  // he quits on the picture of his victory
    Pass(15);
    Tap("continueButton");
    Pass(2);
    EXPECT_EQ(Data(Currency::Gems)->Amount(), before + 15);
    EXPECT_TRUE(WallDefenceService::Get()->IsAvailable());
}

TEST_F(WallDefenceTest, ItWaitsWhileNobodyCanSeeItAndTheCityGoesOn) {
    WallDefenceBehaviour* game = Play();
    ASSERT_TRUE(game);
    Enemy("WallRaider", {4, 0, 8});
    Pass(8);
    const int hits = game->hero->HitsTaken();
    EXPECT_GT(hits, 0);
    const auto& clock = *IntradayTimeController::Current();
    const TimeSpan before = clock.CenterTimeOfDay();
    SetSeen(false);
    // The game stands still for 200 seconds while the clock of the city moves on. A chase in a
    // completed city stops the time scale for everything instead.
    host.Pass(200, 1.0 / 6);
    EXPECT_EQ(game->hero->HitsTaken(), hits);
    EXPECT_NE(clock.CenterTimeOfDay(), before);
    SetSeen(true);
    Pass(8);
    EXPECT_GT(game->hero->HitsTaken(), hits);
}

TEST_F(WallDefenceTest, TheChestAfterTheSearchComesOnceAlsoWhenTheProgramEndsAtTheWall) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(15);
    host.Sleep(25 * 3600);  // the search is over
    Pass(15);
    Tap("continueButton");
    EXPECT_EQ(CenterFtueEventController::Current()->Reward().Type(), ChestType::Rare) << "he has not found them";
    Open(Screens::FTUEEventScreen, {}, {.force = true});
    Tap("goButton");
    for (int i = 0; i < 300 && !Find("continueButton"); ++i) Pass(1);
    Pass(2);
    // The game is decided, but the player hasn't left the screen, and only his return completes
    // the event.
    EXPECT_FALSE(CenterFtueEventController::Current()->Completed());

    ServicesRegistry::Get<IGameCycle>()->CreateManualSave();  // as a program that ends now leaves it
    const auto chests = [] {
        auto& status = ServicesRegistry::Get<ChestMechanicController>()->GetEntity().GetOrAddComponent<ChestsStatus>();
        return status.GetStatistic(ChestType::Rare).chestsOpened;
    };
    const int before = chests();
    // Loads the state saved at the wall, as if the program had ended there. The chest must come
    // from loading alone.
    ServicesRegistry::Get<IGameCycle>()->HotLoadGame(
        ServicesRegistry::Get<AllSavesController>()->ManualSaves().at(0)->Path());
    Pass(20);
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    EXPECT_TRUE(CenterFtueEventController::Current()->Completed());
    // Another start must not give the chest again, so the count is compared after it.
    Restart();
    EXPECT_EQ(chests(), before + 1);
}

TEST_F(WallDefenceTest, ItIsPlayedForItsRewardFromTheWatchtower) {
    const BigNumber before = Data(Currency::Gems)->Amount();
    Open(Screens::WallDefenceStarterScreen);
    Tap("goButton");
    Pass(1);
    WallDefenceBehaviour* game = WallDefenceBehaviour::Current();
    ASSERT_TRUE(game);
    EXPECT_FALSE(ui.IsShowing(Screens::WallDefenceStarterScreen));
    // Ends the game as won without playing it, so the test gets straight to the panel and the
    // reward.
    game->FinishGame(true);
    Pass(2);
    EXPECT_TRUE(CanRead("15")) << "what it has brought";
    auto* crowd = Find("finishedPanel")->Get<AudioSource>();
    EXPECT_TRUE(crowd->IsPlaying());
    Tap("continueButton");
    // Checked with no further time passing, since hiding the panel has to stop the sound at once.
    EXPECT_FALSE(crowd->IsPlaying()) << "nobody cheers in the dark";
    Pass(1);
    EXPECT_EQ(Data(Currency::Gems)->Amount(), before + 15);
    Open(Screens::WallDefenceStarterScreen);
    // The service has nobody at the wall after the victory, so the starter screen shows its other
    // skin, where this button can't be found.
    EXPECT_FALSE(Find("goButton")) << "nobody is there for now";
}

TEST_F(WallDefenceTest, WhoeverHasSomethingToSayFirstOnlyDelaysIt) {
    Open(Screens::WallDefenceStarterScreen);
    // With its high priority this screen gets ahead of the game. The game's own request is
    // persistent, so it is kept until Settings has closed.
    ui.ShowUiElement(Screens::Settings, {}, {.persistent = true, .priority = 100});
    Tap("goButton");
    Pass(1);
    ASSERT_TRUE(ui.IsShowing(Screens::Settings));
    Tap("close");
    Pass(1);
    EXPECT_TRUE(WallDefenceBehaviour::Current());
}

TEST_F(WallDefenceTest, AGameThatIsPutAwayCostsNothingAndTheCityGoesOn) {
    const BigNumber before = Data(Currency::Gems)->Amount();
    Open(Screens::WallDefenceStarterScreen);
    Tap("goButton");
    Pass(1);
    ASSERT_TRUE(WallDefenceBehaviour::Current());
    Application::Get().SetFocus(false);
    Pass(5);
    Application::Get().SetFocus(true);
    Pass(1);
    EXPECT_TRUE(WallDefenceBehaviour::Current()) << "behind another window it is played on";
    Application::Get().SetFocus(false);
    // The running game ends in mid-play here. OnLeft then tells neither a victory nor a loss,
    // which is why the wall is still available below.
    host.Sleep(130);  // the game is loaded anew
    Application::Get().SetFocus(true);
    Pass(15);
    EXPECT_FALSE(WallDefenceBehaviour::Current());
    EXPECT_TRUE(SeesCity());
    // The game may have changed the music, so the city has to get its own back even when nobody
    // left in the usual way.
    EXPECT_EQ(ServicesRegistry::Get<BackgroundMusicController>()->Type(), MusicType::Main);
    EXPECT_TRUE(WallDefenceService::Get()->IsAvailable());
    EXPECT_EQ(Data(Currency::Gems)->Amount(), before);
}

TEST_F(WallDefenceTest, OlderSavesKnowOnlyHowManyGamesThereWere) {
    WallDefenceStatus old;
    // The length is given because the bytes contain zeros, at which a plain C string would end.
    const std::string bytes("\x07\0\0\0", 4);
    SaveStream::Read(bytes, 1899, [&](SaveStream& s) { old.Save(s); });
    EXPECT_EQ(old.sessionCount, 7);
    // Nothing in these bytes speaks of availability, so it has to come out as true without being
    // read.
    EXPECT_TRUE(old.isAvailable);
}

}  // namespace dawn

/*
 * Drives road chases in a running city and looks at what comes of them: the index in the finish
 * message, whether the chase is gone, and what the truck or an enemy has lost. The fixture listens
 * for the message from its constructor on and collects the indices. A chase that ran to its end,
 * won or lost, gives 0, and one closed from outside gives -1. Drive opens the screen and skips the
 * opening, Enemy sets down a single opponent, and the tests then let time pass in steps.
 */
#include "engine/frame/Seen.h"
#include "framework/camera/CameraController.h"
#include "framework/ui/Screens.h"
#include "game/app/tests/CityTest.h"
#include "game/city/CenterController.h"
#include "game/city/CityScreenIds.h"
#include "game/city/RoadChaseContext.h"
#include "game/minigames/road/Collisions.h"
#include "game/minigames/road/RoadChaseBehaviour.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

class RoadChaseTest : public CityTest {
protected:
    RoadChaseTest() {
        Message::Receive<RoadChaseFinishedMessage>().Subscribe(
            life, [this](const RoadChaseFinishedMessage& end) { ends.push_back(end.index); });
    }
    // Opens the chase for center 1, gives the scene four seconds to come up and skips what is said
    // at the start. The result is null if no chase is there, so tests assert on it before they use
    // it.
    RoadChaseBehaviour* Drive(bool isImmortal, bool canExit) {
        auto* next = dynamic_cast<CenterController*>(VirodaMode::Get()->GetCenter(1));
        Open(Screens::RoadChaseScreen, RoadChaseScreenContext{next, isImmortal, canExit});
        Pass(4);
        Tap("skipButton");
        return RoadChaseBehaviour::Current();
    }
    // The place counts from the origin of the chase, not of the world. The enemy's own position
    // becomes its target, so that it isn't sent elsewhere.
    RoadChaseEnemyBehaviour& Enemy(const char* source, Vector3 place) {
        SceneObject& made = Assets::Get().Find<Template>(source)->Instantiate(
            &RoadChaseBehaviour::Current()->Owner(), [&](SceneObject& object) {
                object.SetPosition(RoadChaseBehaviour::Current()->Owner().Position() + place);
            });
        auto& enemy = *made.Get<RoadChaseEnemyBehaviour>();
        enemy.SetTargetPosition(made.Position());
        return enemy;
    }

    Lifetime life;
    // One entry for each message, so a comparison with a list of one also shows that the end
    // wasn't told twice.
    std::vector<int> ends;
};

TEST_F(RoadChaseTest, AGoodDriverGetsThroughAndTheCityGoesOn) {
    RoadChaseBehaviour* run = Drive(false, true);
    ASSERT_TRUE(run);
    float left = 0;
    run->truck->CurrentHealth().Subscribe(life, [&](float now) { left = now; });
    run->PlayAutomatically();
    for (int i = 0; i < 240 && ends.empty(); ++i) Pass(1);
    // Gives the screen time to leave and the city its camera back.
    Pass(1);
    // A lost truck ends with index 0 too, so only the health shows that he got through.
    EXPECT_GT(left, 0);
    EXPECT_EQ(ends, std::vector<int>{0});
    EXPECT_FALSE(RoadChaseBehaviour::Current());
    EXPECT_TRUE(ServicesRegistry::Get<ICameraController>()->Camera().IsActiveAndEnabled());
}

// The finger moves as the hint shows it, and doesn't go any higher.
TEST_F(RoadChaseTest, WhoOnlySteersAsideGetsThroughToo) {
    auto* later = dynamic_cast<CenterController*>(VirodaMode::Get()->GetCenter(3));
    Open(Screens::RoadChaseScreen, RoadChaseScreenContext{later, true, false});
    Pass(4);
    const Vector2 size = Application::Get().windowSize;
    const auto place = [&](int i) {
        // Goes from the right edge to the left and back in 40 steps: the factor is 1 at step 0,
        // 0.5 at 10, 0 at 20 and 0.5 again at 30. With 0.1 seconds a step that takes four seconds.
        return Vector2{size.x * std::abs(static_cast<float>(i % 40) / 20 - 1), size.y * 0.3f};
    };
    Input::Get().PointerDown(place(10));
    for (int i = 10; i < 1200 && ends.empty(); ++i) {
        Input::Get().PointerMove(place(i));
        Pass(0.1);
    }
    EXPECT_EQ(ends, std::vector<int>{0});
}

// The frame after a sleep is so long that every timer is due in it.
TEST_F(RoadChaseTest, TheMachineMaySleepWhileTheTruckDrivesByItself) {
    ASSERT_TRUE(Drive(true, false));
    Pass(10);
    host.Sleep(130);
    host.Pass(5, Frame::LongestStep);
    EXPECT_FALSE(RoadChaseBehaviour::Current());
    EXPECT_TRUE(ui.IsShowing(Screens::GameView));
}

TEST_F(RoadChaseTest, TheWayToTheNextCityWaitsWhileNobodyCanSeeIt) {
    // The chase holds time back only if the current city is completed. Without this line it would
    // go on unseen.
    VirodaMode::Get()->GetCenter(0)->SetCompleted();
    const RoadChaseBehaviour* run = Drive(true, false);
    ASSERT_TRUE(run);
    Pass(15);
    const float health = run->truck->CurrentHealth();
    SetSeen(false);
    // Ten minutes are far more than the 240 seconds a chase gets below, so an unchanged run with
    // unchanged health means that time stood still.
    host.Pass(600, 1.0 / 6);
    ASSERT_EQ(RoadChaseBehaviour::Current(), run);
    EXPECT_EQ(run->truck->CurrentHealth(), health);
    SetSeen(true);
    for (int i = 0; i < 240 && ends.empty(); ++i) Pass(1);
    EXPECT_EQ(ends, std::vector<int>{0});
    // The chase is over, and with its showing went the subscription that stops time. Being unseen
    // must leave the scale at 1 now.
    SetSeen(false);
    Pass(1);
    EXPECT_EQ(Frame::Get().TimeScale(), 1) << "all else goes on";
}

TEST_F(RoadChaseTest, ATruckThatIsLostEndsTheChaseOnce) {
    RoadChaseBehaviour* run = Drive(false, true);
    ASSERT_TRUE(run);
    // Whichever blow is the deadly one, those after it must not finish the chase again.
    run->truck->TakeDamage(60, 0, DamageSource::Shot);
    run->truck->TakeDamage(60, 0, DamageSource::Shot);
    run->truck->TakeDamage(60, 0, DamageSource::Shot);
    Pass(2);
    EXPECT_EQ(ends, std::vector<int>{0});
    EXPECT_FALSE(RoadChaseBehaviour::Current());
}

TEST_F(RoadChaseTest, WhoeverWaitsForItHearsOfItsEndInAnyCase) {
    ASSERT_TRUE(Drive(true, false));
    // The back button does nothing here, since this chase was opened without leave to exit.
    Input::Get().KeyDown(Key::Escape);
    Pass(1);
    EXPECT_TRUE(ui.IsShowing(Screens::RoadChaseScreen));
    // Closed from outside, the run publishes no result of its own, so OnLeft has to send the -1.
    ui.HideUiElement(Screens::RoadChaseScreen);
    Pass(2);
    EXPECT_EQ(ends, std::vector<int>{-1});
}

TEST_F(RoadChaseTest, WhereNobodyComesTheRoadIsFree) {
    RoadChaseBehaviour* run = Drive(true, false);
    ASSERT_TRUE(run);
    // An empty set of enemies takes the place of the real waves. With nobody to wait for, the
    // chase must end by itself.
    run->spawnBehaviour->StartSpawning(EnemiesConfig());
    Pass(10);
    EXPECT_EQ(ends, std::vector<int>{0});
}

TEST_F(RoadChaseTest, RammingHurtsByTheChangeOfSpeed) {
    VehicleCollisionSettingsConfig settings;
    settings.damagePerVelocityUnit = 3;
    Body other;
    other.mass = 500;
    // An impulse of 5000 on a mass of 500 changes the speed by 10, and 3 points for each unit make
    // 30.
    EXPECT_FLOAT_EQ(settings.CalculateDamageFromCollision({.other = &other, .impulse = {0, 0, 5000}}), 30);
}

TEST_F(RoadChaseTest, WhoDiesInTheFrameOfHisNextShotDoesNotShoot) {
    RoadChaseBehaviour* run = Drive(true, false);
    ASSERT_TRUE(run);
    RoadChaseEnemyBehaviour& buggy = Enemy("RoadBuggy", {0, 0, 12});
    Pass(0.1);
    float left = 0;
    run->truck->CurrentHealth().Subscribe(life, [&](float now) { left = now; });
    const float before = left;
    // The blow is meant for the very frame of the shot. The 2.1 seconds below reach just past it,
    // and the truck must not have lost anything.
    Frame::Get().After(life, 2, [&buggy] { buggy.TakeDamage(1e6f, 0, DamageSource::Explosion); });
    buggy.AttackPlayer();
    Pass(2.1);
    EXPECT_EQ(left, before);
}

TEST_F(RoadChaseTest, TheRoadsideWearsOutWhoeverIsPushedThere) {
    RoadChaseBehaviour* run = Drive(true, false);
    ASSERT_TRUE(run);
    RoadChaseEnemyBehaviour& buggy = Enemy("RoadBuggy", {11, 0, 12});
    Pass(1);
    const float left = buggy.CurrentHealth() / buggy.MaxHealth();
    // The two bounds show a gradual loss: after a second more than 30 percent is gone, but more
    // than 20 percent is left.
    EXPECT_LT(left, 0.7f);
    EXPECT_GT(left, 0.2f);
    // The buggy is destroyed during the next seconds. A handle can be asked about that, while the
    // reference would dangle.
    const Handle<RoadChaseEnemyBehaviour> handle(&buggy);
    Pass(3);
    EXPECT_FALSE(handle) << "only a wreck is left";
}

}  // namespace dawn

/*
 * Checks the travel truck: what its levels cost, how its model grows, when a level pays its reward
 * and how the finished truck takes the player to the next city. The first two tests need no
 * running city and ask the controller and the model directly. The others start with ten gears, the
 * price of the first level. Buying a level and getting its reward are separate steps, and several
 * tests put something between them: a closed window, a restart, a continued game.
 */
#include <ranges>

#include "engine/audio/AudioSource.h"
#include "engine/frame/Application.h"
#include "engine/scene/World.h"
#include "framework/camera/CameraController.h"
#include "framework/input/InputController.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/Screens.h"
#include "game/app/tests/CityTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CityScreenIds.h"
#include "game/effects/ResourceEffects.h"
#include "game/minigames/road/RoadChaseBehaviour.h"
#include "game/quests/QuestsController.h"
#include "game/screens/truck/TravelTruckScreen.h"
#include "game/survivors/AgentsController.h"
#include "game/truck/CompletedShow.h"
#include "game/truck/TruckInScene.h"
#include "game/truck/TruckScreenIds.h"

namespace dawn {

class TruckTest : public CityTest {
protected:
    // Just enough for one level: after BuyALevel nothing is left, and a test that wants a second
    // one has to add gears itself.
    TruckTest() { Data(Currency::Gears)->Add(10); }

    static CenterTravelTruckController& Truck() { return *CenterTravelTruckController::Current(); }
    static BigNumber Gems() { return Data(Currency::Gems)->Amount(); }
    static void Claim(int quests) {
        // Any quest will do, and a claimed one must make room for another. A failed ASSERT leaves
        // only this function, so the calling test would go on.
        for (int i = 0; i < quests; ++i) {
            const auto quest = QuestsController::Current()->Quests().GetQuest([](const Quest&) { return true; });
            ASSERT_TRUE(quest);
            quest->ForceComplete();
            quest->Claim();
        }
    }
    // Leaves the truck's window open and the reward unpaid; the tests then differ in how they go
    // on from there.
    void BuyALevel() {
        Tap("TravelTruckButton");
        Pass(1);
        Tap("upgradeButton");
        ASSERT_EQ(Truck().Level(), 1);
        ASSERT_EQ(Gems(), before) << "the player is still looking at the new part";
    }

    // Initialized after the base class is ready and before any level is bought, so rewards are
    // measured against it.
    const BigNumber before = Gems();
};

TEST(TruckCostsTest, LevelsCostAsMuchAsTheQuestsBring) {
    // A city's levels cost as many gears as it has quests, at most ten each, and the last one
    // takes the rest: 25 quests make 10 + 10 + 5.
    const std::pair<int, std::vector<int>> cities[] = {{7, {7}}, {10, {10}}, {25, {10, 10, 5}}, {30, {10, 10, 10}}};
    for (const auto& [quests, costs] : cities) {
        for (size_t i = 0; i < costs.size(); ++i) {
            EXPECT_EQ(CenterTravelTruckController::UpgradeCost(static_cast<int>(i), quests), costs[i]) << quests;
        }
    }
}

// The camera flies to where it is.
TEST(TruckModelTest, EveryLevelBringsSomethingWhereThePlayerLooks) {
    TruckModel model;
    Mesh before = model.Build();
    // The loop ends with the level at MaxLevel + 1, and the check after it needs that: one level
    // beyond the last must build as many triangles as the last.
    for (model.level = 2; model.level <= TruckModel::MaxLevel; ++model.level) {
        const Mesh now = model.Build();
        const Vector3 news = TruckModel::PlaceOfNews(model.level);
        // A triangle is new if the previous mesh has none with the same corners and color, so a
        // repainted part counts too. Going backwards changes nothing in the result, only where the
        // search begins.
        EXPECT_TRUE(std::ranges::any_of(now.triangles | std::views::reverse,
                                        [&](const Mesh::Triangle& triangle) {
                                            // The first corner stands for the whole triangle.
                                            return Distance(triangle.corners[0], news) < 2.5f &&
                                                   std::ranges::none_of(
                                                       before.triangles,
                                                       [&](const Mesh::Triangle& old) {
                                                           return old.corners == triangle.corners &&
                                                                  old.color == triangle.color;
                                                       });
                                        }))
            << "level " << model.level;
        before = now;
    }
    // The last city's truck grows on as long as there are quests.
    EXPECT_EQ(model.Build().triangles.size(), before.triangles.size());
}

// Each city says what it looks like at first: that follows from the number of quests in those before it.
TEST_F(TruckTest, ItGrowsOnFromCityToCity) {
    // Holds the look expected at the start of the next city. Without the levels bought there, the
    // visual level is what a city starts with; adding its MaxLevel gives the start of the
    // following one. A city that starts at 4 and has 3 levels lets the next begin at 7, or one
    // off.
    int look = Truck().VisualLevel();
    for (int city = 0; city < VirodaMode::Get()->RealCitiesAmount(); ++city) {
        VirodaMode::Get()->CheatLoadCenter(city);
        Pass(10);
        const int first = Truck().VisualLevel() - Truck().Level();
        EXPECT_NEAR(first, look, 1) << "in city " << city + 1;
        look = first + Truck().MaxLevel();
    }
    EXPECT_LE(look, TruckModel::MaxLevel) << "its last levels show nothing";
}

TEST_F(TruckTest, ALevelPaysWhenThePlayerHasSeenIt) {
    BuyALevel();
    EXPECT_EQ(Data(Currency::Gears)->Amount(), 0);
    // No gears are left, so this tap buys nothing. It ends the look at the new part, and the
    // reward follows within four seconds.
    Tap("upgradeButton");
    Pass(4);
    EXPECT_EQ(Gems(), before + 30);
    EXPECT_EQ(Text("progressText"), "1/4");
    // Hiding the window also pays a reward that is still owed, so here it must find none.
    ui.HideUiElement(Screens::TravelTruckScreen);
    Pass(4);
    EXPECT_EQ(Gems(), before + 30) << "only once";
    EXPECT_TRUE(ServicesRegistry::Get<ICameraController>()->Camera().IsActiveAndEnabled());
}

TEST_F(TruckTest, AChestOwedWhenTheGameWasClosedOpensInTheNextOne) {
    ASSERT_TRUE(Truck().TryUpgrade());
    // Settles the first level. The second is left without this call, so the game is saved while
    // its reward is still owed.
    Truck().OnAfterUpgrade();
    Data(Currency::Gears)->Add(10);
    ASSERT_TRUE(Truck().TryUpgrade());  // its reward is a chest
    ASSERT_TRUE(ServicesRegistry::Get<IGameCycle>()->TrySaveNow());
    Restart();
    Pass(10);
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
}

TEST_F(TruckTest, TheCameraComesToItFromTheRoad) {
    Tap("TravelTruckButton");
    Pass(2);
    auto* yard = World::Get().Find<CenterTravelTruckPreviewBehaviour>();
    ASSERT_TRUE(yard);
    const auto* camera = yard->Owner().GetHereOrBelow<Camera>();
    EXPECT_FLOAT_EQ(camera->orthographicSize, yard->defaultSnapshot->fieldOfView);
    // No time passes before the next check, so it sees the beginning of the flight; the check
    // above saw its end, two seconds after the tap.
    yard->Activate(Truck());
    EXPECT_FLOAT_EQ(camera->orthographicSize, yard->startSnapshot->fieldOfView);
}

TEST_F(TruckTest, WhoDoesNotWaitLosesNoReward) {
    BuyALevel();
    // The reward has to be paid by the hiding itself, as no time passes before the check.
    ui.HideUiElement(Screens::TravelTruckScreen);
    EXPECT_EQ(Gems(), before + 30);
}

TEST_F(TruckTest, ItsEngineRunsAsLongAsOneLooksAtIt) {
    Tap("TravelTruckButton");
    Pass(2);
    const auto& screen = *ui.GetActiveUiElement<TravelTruckScreen>();
    const auto* engine = screen.Owner().Get<AudioSource>();
    EXPECT_FALSE(engine && engine->IsPlaying()) << "it has none yet";
    // Enough gears to reach the level from which the engine is heard. Should gears or levels run
    // out earlier, the ASSERT ends the loop.
    Data(Currency::Gears)->Add(100);
    while (Truck().VisualLevel() < screen.truckEngineSoundStartVisualLevel) ASSERT_TRUE(Truck().TryUpgrade());
    Pass(20);
    // Looked up again, because the first search may have found no source at all.
    engine = screen.Owner().Get<AudioSource>();
    ASSERT_TRUE(engine && engine->IsPlaying());
    ui.HideUiElement(Screens::TravelTruckScreen);
    Pass(1);
    EXPECT_FALSE(engine->IsPlaying());
}

TEST_F(TruckTest, ASaveHasTheRewardOfItsLevel) {
    BuyALevel();
    // The reward is still owed at this point and must be there when the city has been loaded
    // again.
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(10);
    EXPECT_EQ(Gems(), before + 30);
}

TEST_F(TruckTest, AllQuestsTogetherPayForAllLevels) {
    auto& truck = Truck();
    // Entering the city anew brings the gears into line with the claimed quests. None is claimed
    // yet, so the fixture's ten are taken away.
    truck.Deactivate();
    truck.Activate();
    EXPECT_EQ(Data(Currency::Gears)->Amount(), 0) << "that no quest has brought";
    Claim(QuestsController::Current()->Quests().Total());
    EXPECT_TRUE(truck.CanUpgradeToLevel(truck.MaxLevel()));
    while (!truck.IsFinalLevel()) {
        ASSERT_TRUE(truck.CanUpgrade());
        truck.TryUpgrade();
        // Entering between two levels must neither take gears nor bring any: the sum has to come
        // out at exactly zero after the last level.
        truck.Deactivate();  // the city is left and entered again
        truck.Activate();
    }
    EXPECT_FALSE(truck.CanUpgrade());
    EXPECT_EQ(Data(Currency::Gears)->Amount(), 0);
}

TEST_F(TruckTest, AFinishedTruckLeavesForTheNextCity) {
    Data(Currency::Gears)->Add(1000);
    while (!Truck().IsFinalLevel()) ASSERT_TRUE(Truck().TryUpgrade());
    // Kept for the very end, where the truck of the next city has to look the same.
    const int look = Truck().VisualLevel();
    Tap("TravelTruckButton");
    ui.HideUiElement(Screens::ChestOpenScreen);  // there was one among the rewards
    Tap("nextCenterButton");
    ASSERT_TRUE(ui.IsShowing(Screens::CenterCompleted));
    Tap("continueButton");
    Pass(4);
    // Spectators are recognized by the priority of their current task, not by its type.
    int watching = 0;
    for (const auto& agent : AgentsController::Current()->Agents())
        watching += agent->Brain().CurrentTaskPriority() == GoToFireShowTask::PRIORITY;
    EXPECT_GE(watching, 3) << "all who were there";
    // Losing the focus and getting it back in the middle of the show must not give the controls
    // back to the player.
    Application::Get().SetFocus(false);
    Application::Get().SetFocus(true);
    Pass(1.5);
    EXPECT_TRUE(ServicesRegistry::Get<InputController>()->RestrictedMode()) << "also for who looked elsewhere";
    EXPECT_FALSE(ui.IsShowing(Screens::GameView));
    // The waits from here on follow the course of the show: the curtain is checked five seconds
    // after the focus came back, the map two seconds later. Whoever changes the length of a part
    // has to move these checks along.
    Pass(3.5);
    const auto* curtain = EffectsManager::Get().OverlayEffectsRoot()->GetHereOrBelow<FadeOutEffectHandler>();
    ASSERT_NE(curtain, nullptr);
    EXPECT_GT(curtain->target->color.a, 0.4f) << "it gets dark";
    Pass(2);
    EXPECT_TRUE(ui.IsShowing(Screens::MapScreen));
    Pass(8);
    EXPECT_FALSE(ui.IsShowing(Screens::MapScreen));
    ASSERT_TRUE(ui.IsShowing(Screens::RoadChaseScreen));
    // The chase is ended by hand, so that the journey goes on to the map and the new city.
    Tap("skipButton");
    ServicesRegistry::Get<RoadChaseBehaviour>()->FinishGame();
    Pass(2);
    EXPECT_TRUE(ui.IsShowing(Screens::MapScreen));
    Pass(15);
    // Cities count from 0, so this is the second. It is an ASSERT because the checks below mean
    // nothing in the old city.
    ASSERT_EQ(ICenter::Current()->Index(), 1);
    EXPECT_TRUE(ui.IsShowing(Screens::GameView));
    EXPECT_FALSE(ServicesRegistry::Get<InputController>()->RestrictedMode());
    EXPECT_EQ(Truck().VisualLevel(), look) << "it goes on where it was";
}

}  // namespace dawn

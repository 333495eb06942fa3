/*
 * Checks what the player sees and hears of the city: badges and signs, the generator, sparks,
 * gates, music and camera. A test changes a controller, a currency or the zoom, or plays the
 * player's input, and then reads the result from the scene objects. Pass lets time run where
 * something fades, moves or expires; where it is left out, the display has to follow the change at
 * once.
 */
#include "engine/canvas/Canvas.h"
#include "engine/graphics/ParticleSystem.h"
#include "framework/audio/AudioService.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/camera/CameraController.h"
#include "framework/presentation/EffectsManager.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/effects/city/ModuleBadges.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/Places.h"
#include "game/modules/TemporaryEffects.h"
#include "game/quests/QuestScreenIds.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

class CityEffectsTest : public CityTest {
protected:
    // A finger moves over the city, and stays there for as long as the test likes.
    static constexpr Vector2 Ground{540, 1300};
    // The finger stays down until LetGo, which lifts it where this move ended. The pause keeps
    // press and move apart in time.
    void Swipe() {
        Input::Get().PointerDown(Ground);
        Pass(0.1);
        Input::Get().PointerMove(Ground + Vector2{60, 0});
    }
    void LetGo() { Input::Get().PointerUp(Ground + Vector2{60, 0}); }

    // Badges are told apart by place alone: the roof is projected to the screen and the nearest
    // badge is taken. The camera must therefore stand still during the call. Some badge is
    // returned even if the module has none of its own, so the caller has to know that there is
    // one.
    ModuleInfoEffectHandler& BadgeOf(RefContext place) {
        // The one that hangs where the module's roof is seen.
        const auto* camera = ServicesRegistry::Get<ICameraController>();
        const Vector2 roof = camera->Camera().WorldToScreen(Module(place).InScene()->Roof().Position()).XY();
        Pass(0.1);
        // Brings the badges to their current places before the distances are measured.
        Screen::Get().UpdateLayout();
        const auto all =
            EffectsManager::Get().ScreenSpaceEffectsRoot()->GetAllHereAndBelow<ModuleInfoEffectHandler>(true);
        return **std::ranges::min_element(all, {}, [&](ModuleInfoEffectHandler* badge) {
            return Distance(Screen::Get().ToPixel(badge->Owner().Position().XY()), roof);
        });
    }
    // Joins the names of all active icons, so comparing the result with one name also proves that
    // the other two are hidden.
    static std::string SignOf(const ModuleInfoEffectHandler& badge) {
        std::string signs;
        for (const auto& sign : {badge.upgradeIcon, badge.newIcon, badge.managerIcon}) {
            if (sign->IsActive()) signs += sign->Name();
        }
        return signs;
    }
};

TEST_F(CityEffectsTest, BadgesShowWhileThePlayerMovesOverTheCityAndAMomentLonger) {
    const ModuleInfoEffectHandler& badge = BadgeOf(Places::Module_Room_1);
    EXPECT_EQ(badge.text->Text(), "lvl 1");
    EXPECT_EQ(badge.canvasGroup->alpha, 0);
    Swipe();
    Pass(0.6);
    EXPECT_EQ(badge.canvasGroup->alpha, 1);
    LetGo();
    // Counted from the release, the badge is still fully visible after 1.9 seconds and has to be
    // gone after 2.6.
    Pass(1.9);
    EXPECT_EQ(badge.canvasGroup->alpha, 1);
    Pass(0.7);
    EXPECT_EQ(badge.canvasGroup->alpha, 0);

    Tap("Dormitory");
    Swipe();
    Pass(0.6);
    EXPECT_EQ(badge.canvasGroup->alpha, 0) << "he looks at one module, not at the city";
}

TEST_F(CityEffectsTest, ABadgeFollowsItsModule) {
    ModuleController& greenhouse = Module(Places::Module_Food);
    const ModuleInfoEffectHandler& badge = BadgeOf(Places::Module_Food);
    EXPECT_FALSE(badge.canvas->IsActive()) << "there is nothing yet";

    Give(Currency::CenterResource1, 1000);
    ASSERT_EQ(greenhouse.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    // Stopping halfway gives a known progress of 0.5. The second half gets one second more, so
    // that the end is surely passed.
    const float half = greenhouse.ConstructionTime() / 2;
    Pass(half);
    EXPECT_TRUE(badge.constructionProgress->Owner().IsActive());
    EXPECT_NEAR(badge.constructionProgress->Shown(), 0.5f, 0.05f);
    EXPECT_NE(badge.constructionTimeLeft->Text(), "");
    Pass(half + 1);
    EXPECT_TRUE(badge.canvas->IsActive());
    EXPECT_FALSE(badge.constructionProgress->Owner().IsActive());
    EXPECT_EQ(SignOf(badge), "New");

    // What the player can do next counts more than what is new.
    ModulePropertyController& first = *greenhouse.Property0();
    while (!first.IsCappedLevel()) first.Upgrade();
    // The property is at its cap, and with the currency gone the next level cannot be paid, so New
    // stays. Granting exactly the construction cost is enough to replace it with Upgrade.
    Data(Currency::CenterResource1)->Spend(Data(Currency::CenterResource1)->Amount(), CurrencySpendContext::Ignore());
    EXPECT_EQ(SignOf(badge), "New");
    greenhouse.ConstructionCost().Grant();
    EXPECT_EQ(SignOf(badge), "Upgrade");
}

TEST_F(CityEffectsTest, TheGeneratorWarnsWhenItsWaterRunsOut) {
    auto* warning =
        EffectsManager::Get().ScreenSpaceEffectsRoot()->GetHereOrBelow<MainModuleWarningEffectHandler>(true);
    MainModuleController::Current()->SetActive(true);
    // Read after the generator is switched on, and used as the unit for the stock: 100 minutes of
    // water give no warning, 3 minutes do.
    const BigNumber perMinute = MainModuleController::Current()->ConsumptionPerMinute()[0].amount;
    ICurrencyData& water = *Data(Currency::Water);
    water.Add(perMinute * 100);
    EXPECT_FALSE(warning->canvas->IsActive());
    // Spends all but three minutes' worth. At 2 a minute and 200 in stock, 194 would go and 6
    // remain, which the sign must show as 3 min.
    water.Spend(water.Amount() - perMinute * 3, CurrencySpendContext::Ignore());
    EXPECT_TRUE(warning->canvas->IsActive());
    EXPECT_EQ(warning->timeLeft->Text(), "3 min");
}

TEST_F(CityEffectsTest, TheCanteenTellsWhatThereIsToEat) {
    auto* sign = EffectsManager::Get().ScreenSpaceEffectsRoot()->GetHereOrBelow<CanteenStockEffectHandler>(true);
    ASSERT_TRUE(sign);
    EXPECT_FALSE(sign->canvas->IsActive());
    auto& canteen = dynamic_cast<CanteenModuleController&>(Module(Places::Module_Canteen));
    canteen.SetLevel(1);
    Give(Currency::CenterFood, 100);
    EXPECT_TRUE(sign->canvas->IsActive());
    // Called directly, so the test need not wait for the canteen's own production.
    canteen.ProduceResources();
    EXPECT_EQ(sign->food->Text(), Data(Currency::CenterFood)->Amount()->ToString());
    EXPECT_EQ(sign->dinners->Text(), ToText(canteen.DinnersReady().Get()));
    // Without this, a text of 0 beside a count of 0 would satisfy the line above.
    EXPECT_NE(sign->dinners->Text(), "0");
}

TEST_F(CityEffectsTest, TheCitySeesWhetherItsGeneratorRuns) {
    MainModuleController& generator = *MainModuleController::Current();
    SceneObject& inScene = generator.InScene()->Owner();
    const SceneObject &basin = *inScene.FindBelow("Cooling"), &fan = *inScene.FindBelow("Fan");
    const auto there = [&] { return basin.Get<Renderer>()->Number("_Dissolve"); };
    // Measures how far the tip of the forward direction moves, which is 0 for a fan at rest. The
    // time is kept short so that a full turn is not taken for standing still. A distance of 0.1 is
    // a turn of nearly 6 degrees.
    const auto turnsBy = [&](double seconds) {
        const Vector3 before = fan.Forward();
        Pass(seconds);
        return Distance(before, fan.Forward());
    };
    EXPECT_EQ(there(), 1);
    EXPECT_EQ(turnsBy(0.1), 0);

    generator.SetActive(true);
    // The value drops from 1 to 0 at the moment of switching on and comes to rest at 0.5 within
    // three seconds, so both moments are checked.
    EXPECT_EQ(there(), 0);
    Pass(3);
    EXPECT_EQ(there(), 0.5f);
    EXPECT_FLOAT_EQ(basin.LocalPosition().y, 0.55f);
    EXPECT_GT(turnsBy(0.1), 0.1f);
    EXPECT_TRUE(inScene.FindBelow("Smoke")->Get<ParticleSystem>()->IsPlaying());
    EXPECT_TRUE(inScene.FindBelow("Hum")->Get<AudioSource>()->IsPlaying());
    generator.SetLevel(9);
    Pass(2);
    // Level 9 has to stop at the last height instead of reading beyond the list.
    EXPECT_FLOAT_EQ(basin.LocalPosition().y, 0.85f) << "more than there are heights";

    generator.SetActive(false);
    Pass(3);
    EXPECT_EQ(there(), 1);
    // The level is still 9 here, so the basin sinks because the generator is off.
    EXPECT_FLOAT_EQ(basin.LocalPosition().y, 0.2f);
    EXPECT_EQ(turnsBy(0.1), 0);
    EXPECT_FALSE(inScene.FindBelow("Smoke")->Get<ParticleSystem>()->IsPlaying());
    EXPECT_FALSE(inScene.FindBelow("Hum")->Get<AudioSource>()->IsPlaying());
}

TEST_F(CityEffectsTest, AModuleStandsInSparksAsLongAsASkillActsOnIt) {
    // The zero vector stands for no sparks. This works because the building is not near the
    // origin; otherwise the distance check below would pass without them.
    const auto sparks = [] {
        const SceneObject* buff = EffectsManager::Get().WorldRoot()->FindBelow("ModuleBuff");
        return buff ? buff->Position() : Vector3{};
    };
    auto& effects = *ServicesRegistry::Get<CenterTemporaryEffectsController>();
    effects.CreateEffect(Heroes::Cook, Places::Module_Room_1, BoostedProperty::ProductionSpeed, 0.5f, 30);
    const Vector3 building = Module(Places::Module_Room_1).InScene()->Owner().Position();
    EXPECT_LT(Distance(sparks(), building), 5);
    // The effect lasts 30 seconds, and the other five leave time for the sparks to vanish.
    Pass(35);
    EXPECT_EQ(sparks(), Vector3{});
}

TEST_F(CityEffectsTest, EquipmentLightsUpWhenItIsImproved) {
    const auto shown = [] { return EffectsManager::Get().WorldRoot()->FindBelow("EquipmentImproved") != nullptr; };
    ModulePropertyController& property = *Module(Places::Module_Resource_1).Property0();
    const Renderer& bench = *property.GetUpgradingObject(2)->GetHereOrBelow<Renderer>();
    EXPECT_FALSE(shown());
    property.Upgrade();
    EXPECT_TRUE(shown());
    EXPECT_GT(bench.Number("_Brightness"), 0.5f);
    // The flash is short: the effect must be gone and the bench back at brightness 0 after a
    // second and a half.
    Pass(1.5);
    EXPECT_FALSE(shown());
    EXPECT_EQ(bench.Number("_Brightness"), 0);
}

TEST_F(CityEffectsTest, GatesOpenForSurvivors) {
    for (const auto& [name, leaf, angle] : {std::tuple{"SouthGate", "LeftLeaf", 100.0f}, {"WestGate", "Boom", 82.0f}}) {
        SceneObject& gate = *ICenter::Current()->CenterObject()->FindBelow(name);
        // A closed leaf has no local rotation, so its angle to the identity is how far it is open.
        // The capture copies leaf, since not every compiler lets a lambda capture a structured
        // binding directly.
        const auto opened = [&, leaf = leaf] { return Angle(gate.FindChild(leaf)->LocalRotation(), Quaternion()); };
        EXPECT_EQ(opened(), 0) << name;
        SceneObject& survivor = *AgentsController::Current()->Agents()[0]->GameObject();
        // The survivor is put right at the gate, so the test does not depend on where agents
        // choose to walk.
        survivor.SetPosition(gate.Position());
        Pass(1);
        EXPECT_NEAR(opened(), angle, 1) << name;
        survivor.SetPosition({});
        // Waits up to 20 seconds and stops as soon as the gate is closed. The check after the loop
        // decides.
        for (int i = 0; i < 20 && opened() > 0; ++i) Pass(1);  // others may come through too
        EXPECT_EQ(opened(), 0) << name;
    }
}

TEST_F(CityEffectsTest, TheMusicFollowsThePlayer) {
    // The layers are known by their order on the audio object, so adding or moving a source there
    // changes what 3 and 4 mean.
    const auto layers = World::Get().Find<AudioService>()->Owner().GetAll<AudioSource>();
    const AudioSource &city = *layers[3], &wasteland = *layers[4];
    StartBackgroundMusic(true)->Enter(*std::make_shared<SequenceSSM>());
    auto& zoom = ServicesRegistry::Get<ICameraController>()->Zoom();
    zoom.SetZoom(30);
    const float near = wasteland.volume;
    zoom.SetZoom(90);
    // No time passes between the two zooms, so the volume has to follow the camera directly and
    // not through a fade.
    EXPECT_LT(near, wasteland.volume);
    Pass(3);
    // Taken after three seconds, when the fade is over. The last check expects exactly this volume
    // again.
    const float loud = city.volume;
    Open(Screens::Quests);
    Pass(3);
    EXPECT_LT(city.volume, loud / 2);
    Tap("close");
    Pass(3);
    EXPECT_EQ(city.volume, loud);
}

TEST_F(CityEffectsTest, TheCameraIsAsNearAsBeforeWhenAModuleIsLeft) {
    auto& zoom = ServicesRegistry::Get<ICameraController>()->Zoom();
    // The list is built once, before the loop, so its first value is the zoom the city starts
    // with. With 70 as a second value, going back to one fixed zoom would not pass.
    for (const float players : {zoom.CurrentZoom(), 70.0f}) {
        zoom.SetZoom(players);
        Tap("Dormitory");
        Pass(1);
        // The module must really have drawn the camera nearer, or there would be nothing to
        // restore.
        EXPECT_LT(zoom.CurrentZoom(), players);
        Tap("close");
        Pass(1);
        EXPECT_NEAR(zoom.CurrentZoom(), players, 0.01f);
    }
}

TEST_F(CityEffectsTest, TheCityRestsBehindAScreenThatCoversIt) {
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    // The store covers the whole city, so its camera is switched off and must be on again once the
    // store is closed. The quests leave part of the city visible and must not touch it.
    Open(Screens::Store);
    Pass(0.5);
    EXPECT_FALSE(camera->Camera().IsEnabled());
    Tap("close");
    EXPECT_TRUE(camera->Camera().IsEnabled());
    Open(Screens::Quests);
    Pass(0.5);
    EXPECT_TRUE(camera->Camera().IsEnabled()) << "a window shows what is around it";
}

}  // namespace dawn

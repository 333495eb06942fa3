/*
 * Plays the tutorial as the player meets it, by tapping, waiting and reading what the guide says.
 * TutorialTest goes through the story of a newcomer, where each tap relies on the state the ones
 * before it have left. GuideTest writes small scenarios of its own and so tries one rule of the
 * guide at a time: who goes first, how long words stay, what hides them and what brings them back.
 * A last test interrupts every kind of scenario step that can be made and checks that the player
 * gets the game back.
 */
#include "engine/canvas/Widgets.h"
#include "framework/camera/CameraController.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/scenarios/Dialogue.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/Screens.h"
#include "game/account/AccountScreenIds.h"
#include "game/app/tests/CityTest.h"
#include "game/city/CityEvents.h"
#include "game/city/CityScreenIds.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/StoryTutorials.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// Each entry is a name with its number; MORE_NAMES makes it available as a member of Tutorials, as
// the test of the storm uses it.
#define TUTORIAL_TEST_TUTORIALS(X) X(C1_StartSandstorm, 2)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, TUTORIAL_TEST_TUTORIALS)

// A newcomer.
class TutorialTest : public CityTest {
protected:
    TutorialTest() : CityTest({}) {}

    static bool Knows(AuxiliaryTutorialType type) { return ServicesRegistry::Get<Tutorial>()->IsCompleted(type); }
    void ReadThreePhrases() {
        ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
        // Three taps have to finish the dialogue: with a fourth phrase it would still be showing,
        // and the check below would fail.
        for (int i = 0; i < 3; ++i) Tap("phrases");
        ASSERT_FALSE(ui.IsShowing(Screens::Dialogue));
    }
};

TEST_F(TutorialTest, LeadsThroughTheFirstMinutes) {
    ReadThreePhrases();
    Pass(3);
    EXPECT_FALSE(ui.IsShowing(Screens::IntroScreen)) << "the curtains are open";
    EXPECT_TRUE(Knows(Tutorials::C1_Main));
    ASSERT_TRUE(ui.IsShowing(Screens::TutorialMessageScreen));
    std::string shown = Text("text");
    // Tells whether the words have changed since the last call. exchange hands back the old words
    // and stores the new ones, and the comparison reads them only after that. Since a call moves
    // the mark, asking twice about one step would give false the second time.
    auto hasGoneOn = [&] { return std::exchange(shown, Text("text")) != shown; };

    Tap("Generator");
    Tap("activeToggle");
    EXPECT_TRUE(hasGoneOn());
    Pass(1);
    EXPECT_TRUE(Find("close")->FindChild("pointer")) << "the next thing is done elsewhere";
    Tap("close");
    Tap("Well");
    Pass(1);
    EXPECT_FALSE(Find("assignButton")->FindChild("pointer")) << "that is another building";
    Tap("close");
    Tap("Scrapyard");
    Pass(1);
    EXPECT_TRUE(Find("assignButton")->FindChild("pointer"));
    Tap("assignButton");
    // One worker is not enough here; the guide goes on with the second.
    EXPECT_FALSE(hasGoneOn());
    Tap("assignButton");
    EXPECT_TRUE(hasGoneOn());
    EXPECT_EQ(AgentsController::Current()->Count(), 3);
    Tap("close");
    Pass(1);
    // Another dialogue of three phrases, at the end of which a fourth survivor is there.
    ReadThreePhrases();
    EXPECT_EQ(AgentsController::Current()->Count(), 4) << "somebody new has come";
    Pass(1);
    EXPECT_FALSE(Find("storeButton")) << "there is enough to see without it";
    Tap("Well");
    Pass(1);
    EXPECT_TRUE(Find("assignButton")->FindChild("pointer")) << "the generator drinks";
    Tap("assignButton");
    EXPECT_TRUE(hasGoneOn());
    Tap("close");
    Pass(1);
    Tap("questsButton");
    Pass(1);
    EXPECT_TRUE(Find("claimButton")->FindChild("pointer"));
    Tap("claimButton");
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen)) << "it would lie over the quests";
    Tap("close");
    Pass(1);
    // Compared with the words seen after the Well got its worker, as nobody has asked in between.
    EXPECT_TRUE(hasGoneOn());
    Tap("Greenhouse");
    // Building the Greenhouse completes the first steps, and the guide falls silent.
    Tap("buildButton");
    EXPECT_TRUE(Knows(Tutorials::C1_End));
    EXPECT_FALSE(Find("storeButton")) << "it opens when Daisy has her name";
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    EXPECT_TRUE(IsTold("tutorial_step")) << "how far he got";
}

TEST_F(TutorialTest, WhoHasOtherPlansIsLeftAloneAndStillFindsTheWay) {
    Tap("skipButton");
    Pass(4);
    const std::string first = Text("text");
    Tap("questsButton");
    EXPECT_TRUE(ui.IsShowing(Screens::Quests));
    Tap("close");
    Tap("Canteen");
    EXPECT_TRUE(ui.IsShowing(Screens::ModuleScreen_NotBuilt));
    // Five minutes in another window: the guide keeps quiet all that time and does not count the
    // step as done. A second after the window closes the same words are back.
    Pass(5 * 60);
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    Tap("close");
    Pass(1);
    EXPECT_EQ(Text("text"), first) << "the town still can't do without it";
}

TEST_F(TutorialTest, WhatIsPointedAtStaysInSight) {
    Tap("skipButton");
    Pass(4);
    const auto& camera = *ServicesRegistry::Get<ICameraController>();
    const SceneObject& generator = MainModuleController::Current()->InScene()->Owner();
    // Where the generator is on the screen, in the units of the widgets' rectangles. The layout is
    // updated first, so that the box is measured where it really lies.
    const auto place = [&] {
        Screen::Get().UpdateLayout();
        return Screen::Get().FromPixel(camera.Camera().WorldToScreen(generator.Position()).XY());
    };
    // In view of the camera is not enough: the guide's box must not cover it either.
    const auto isSeen = [&] {
        return camera.PositionIsVisible(generator.Position()) && !Find("box")->Rect()->WorldRect().Contains(place());
    };
    Tap("OilPump");
    ASSERT_TRUE(ui.IsShowing(Screens::ModuleScreen_NotBuilt));
    Tap("close");
    Pass(4);
    EXPECT_TRUE(isSeen());
    // The guide's words lie on the place, and then the player has lost it.
    auto& movement = camera.Movement();
    // Focusing on a point brings it to the middle of the screen and shifts everything else by as
    // much. With the generator at (100, 50) and the box at (0, -300), the way is (100, 350), and
    // the shift takes the generator to (0, -300), right under the box.
    const Vector2 way = place() - Find("box")->Rect()->WorldRect().Center();
    movement.FocusOnWorldPoint(*camera.Camera().GroundPoint(Screen::Get().ToPixel(way)));
    Pass(1.5);
    EXPECT_TRUE(isSeen());
    // Zoomed in at once, and then moved 90 units aside, so that the generator is surely out of
    // view.
    camera.Zoom().SetZoomDurationBased(25, 0);
    movement.FocusOnWorldPoint(movement.Owner().Position() + Vector3{90, 0, 0});
    Pass(2);
    EXPECT_FALSE(isSeen()) << "he may look around";
    // Ten seconds after the player moved away the camera has come back; after two it had not. A
    // place covered by the box was cleared sooner, within 1.5 seconds.
    Pass(8);
    EXPECT_TRUE(isSeen());
}

TEST_F(TutorialTest, TimeWaitsWhileSomebodySpeaks) {
    const IntradayTimeController& clock = *IntradayTimeController::Current();
    const DateTime before = clock.CenterDateTime();
    Pass(50);
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    EXPECT_EQ(clock.CenterDateTime(), before);
    // The dialogue is still open after 110 seconds, yet the clock runs again. It is held for a
    // limited time, which ends somewhere between 50 and 110 seconds.
    Pass(60);
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    EXPECT_GT(clock.CenterDateTime(), before) << "nobody works for hours in one afternoon";
    Tap("skipButton");
    Pass(10);
    EXPECT_GT(clock.CenterDateTime(), before);
}

TEST_F(TutorialTest, WhoMakesTheGameNeedNotHearItAgain) {
    auto& tutorial = *ServicesRegistry::Get<Tutorial>();
    // Destroying a scenario counts as having completed it, which is what lets the story go on.
    tutorial.ForceDestroyActiveScenarios();  // the welcome
    EXPECT_TRUE(Knows(Tutorials::C1_Main));
    // Gives the first steps time to begin; the second call can only end what is active by then.
    Pass(3);
    tutorial.ForceDestroyActiveScenarios();  // the first steps
    EXPECT_TRUE(Knows(Tutorials::C1_End));
    EXPECT_FALSE(tutorial.IsActivationRestricted());
    Pass(1);
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    Tap("questsButton");
    EXPECT_TRUE(ui.IsShowing(Screens::Quests));
}

TEST_F(TutorialTest, WhoLeavesInTheMiddleFindsAnOpenCity) {
    Application::Get().SetFocus(false);
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(15);
    // The welcome may or may not be there again after the return; both are fine as long as the
    // city opens.
    if (ui.IsShowing(Screens::Dialogue)) Tap("skipButton");
    Pass(4);
    EXPECT_FALSE(ui.IsShowing(Screens::IntroScreen));
    Tap("questsButton");
    EXPECT_TRUE(ui.IsShowing(Screens::Quests));
}

TEST_F(TutorialTest, TheStormOfTheStoryBlowsOver) {
    Tap("skipButton");
    Pass(3);
    auto& storm = *ServicesRegistry::Get<SandStormMechanicController>();
    storm.StartEvent();
    Dimension& dimension = ServicesRegistry::Get<Tutorial>()->GetEntity().GetDimension();
    Tutorial::MarkOneShotTutorialAsCompleted(dimension, std::array{Tutorials::C1_StartSandstorm});
    // From here the storm has to last longer than 60 seconds and be over after 75.
    Pass(60);
    EXPECT_TRUE(storm.IsActive());
    Pass(15);
    EXPECT_FALSE(storm.IsActive());
}

// Puts scenarios into the running game that were never in its assets, most of them with a single
// step of the guide.
class GuideTest : public CityTest {
protected:
    // The first argument is the name of the blueprint as well as the message, so it has to be one
    // word and differ within a test. The trigger goes into the text as it is and brings its own
    // quotes or braces.
    void Tell(const std::string& what, const std::string& trigger, const std::string& more = "") {
        auto& tutorial = *ServicesRegistry::Get<Tutorial>();
        // What is passed as more follows right after the closing quote of the message. It
        // therefore begins with a comma, and may even close the step and open another, whose end
        // is then the brace written here.
        Assets::Get().AddText(what, "{ EntityBuilder: { " + what + R"(: { components: [
            { class: "TypeComponent", alias: "Scenario" },
            { class: "ScenarioStepsComponent", info: { type: "None", restrictOtherScenarios: false },
              triggers: [)" + trigger + R"(], steps: [{ class: "GuideStep", patience: 10, message: "{new} )" +
                                        what + "\"" + more + " }] }] } } }");
        Entity* entity = tutorial.CreateScenarioEntity(tutorial.GetEntity().GetDimension(),
                                                       Assets::Get().Find<EntityBuilder>(what)->Id());
        (void)entity->MainController()->Initialize();
        // Lets an instant trigger fire and the words appear. This second already counts against
        // the patience of 10.
        Pass(1);
    }
};

TEST_F(GuideTest, OneThingIsExplainedAtATime) {
    Tell("Lost", R"("InstantTrigger")", ", found: true");
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen)) << "there is nothing to show";
    Tell("Later", R"({ class: "LullTrigger", seconds: 30 })");
    Tell("Trucks", R"("InstantTrigger")");
    EXPECT_EQ(Text("text"), "Trucks");
    Tell("Heroes", R"("InstantTrigger")");
    EXPECT_EQ(Text("text"), "Heroes");
    // With the second inside Tell, these ten use up the patience of Heroes. Trucks was interrupted
    // after about a second and now starts over with its full patience, which the next ten seconds
    // use up.
    Pass(10);
    EXPECT_EQ(Text("text"), "Trucks") << "nobody has had the time to read that";
    Pass(10);
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    // A LullTrigger waits for quiet, so Later comes when nothing else has been said for its 30
    // seconds.
    Pass(30);
    EXPECT_EQ(Text("text"), "Later");
}

TEST_F(GuideTest, WhatIsNotThereYetIsToldLaterAndHoldsNobodyUp) {
    Tell("Notes", R"("InstantTrigger")", R"(, controls: ["boardButton"])");
    // Notes looks for a button that does not exist yet. While it waits, others may speak, and its
    // waiting does not disturb the lull that Trucks needs.
    Tell("Trucks", R"({ class: "LullTrigger", seconds: 5 })");
    Pass(6);
    EXPECT_EQ(Text("text"), "Trucks");
    Pass(20);
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    // As soon as the button is there, Notes finds it and is told.
    Widgets::TextButton("boardButton", ui.GetActiveUiElement(Screens::GameView)->Owner(), "Button");
    Pass(1);
    EXPECT_EQ(Text("text"), "Notes");
}

TEST_F(GuideTest, WhatWasCutShortBeginsAgainAlsoWhenOnlyItsLastHintWasLeft) {
    auto& cycle = *ServicesRegistry::Get<IGameCycle>();
    Tell("Trucks", R"("InstantTrigger")");
    // Eight of the ten seconds have passed with the one inside Tell, so the save catches the step
    // unfinished.
    Pass(7);
    cycle.TrySaveNow();
    // Comes after the explicit save, so that Continue goes back to exactly that state and writes
    // no later one.
    cycle.ForbidSave();  // the program is gone
    cycle.Continue();
    Pass(8);
    EXPECT_EQ(Text("text"), "Trucks");
    // Now the words have had their full time, and the next start must not repeat them.
    Pass(10);
    cycle.Continue();
    Pass(8);
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen)) << "he has heard it out";
}

TEST_F(GuideTest, WhatTheTownHasToSayWaitsUntilNoWindowLiesOverIt) {
    Tell("BreezeNews", R"("InstantTrigger")");
    Pass(1);
    Open(Screens::Settings);
    // Twice the patience of the step. Time under a window does not count, or the words would be
    // gone when it closes.
    Pass(20);
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    ui.HideUiElement(Screens::Settings);
    Pass(1);
    EXPECT_EQ(Text("text"), "BreezeNews");

    // He has opened one just before it begins.
    Tell("FirstNews", R"("InstantTrigger")", R"(, until: { class: "WaitTrigger", time: 3 } },
        { class: "GuideStep", patience: 10, message: "{new} LaterNews", screen: "GameView")");
    // FirstNews ends by its own trigger after three seconds, so the turn of LaterNews comes while
    // the window is open. It must not spend its patience there, although 15 seconds are more than
    // its 10.
    Open(Screens::Settings);
    Pass(15);
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    ui.HideUiElement(Screens::Settings);
    Pass(1);
    EXPECT_EQ(Text("text"), "LaterNews");
}

TEST_F(GuideTest, AControlOfThatNameOnAnotherScreenIsNotMeant) {
    // Puts a button of the same name on the given screen and returns its object, so that a test
    // can look for the pointer on it.
    const auto addStore = [this](UiElementType screen) -> SceneObject& {
        return Widgets::TextButton("counterButton", ui.GetActiveUiElement(screen)->Owner()).Owner();
    };
    addStore(Screens::GameView);
    Tell("Chest", R"("InstantTrigger")", R"(, screen: "GameView", controls: ["counterButton"])");
    EXPECT_EQ(Text("text"), "Chest");
    ui.ShowUiElement(Screens::Settings);
    Pass(1);
    const SceneObject& other = addStore(Screens::Settings);
    // Longer than the patience of 10: the step neither points at the wrong button nor runs out
    // while its own screen is covered.
    Pass(12);
    EXPECT_FALSE(other.FindChild("pointer"));
    EXPECT_FALSE(ui.IsShowing(Screens::TutorialMessageScreen));
    ui.HideUiElement(Screens::Settings);
    Pass(1);
    EXPECT_EQ(Text("text"), "Chest") << "he had no time to go there";
}

TEST_F(GuideTest, WhoeverADialogueLedAwayIsLedBack) {
    auto& camera = ServicesRegistry::Get<ICameraController>()->Movement();
    Tell("Thirst", R"("InstantTrigger")", R"(, module: "Module_Water")");
    // The step names a module, and during the second inside Tell the camera has gone there. This
    // is the place to come back to.
    const Vector3 tower = camera.Owner().Position();
    const Task<> heard = PerformDialogue(Assets::Get().Find<Dialogue>("FirstEveningDialogue"));
    Pass(1);
    // The camera leaves while the dialogue is running, so the guide has to bring it back
    // afterwards.
    camera.FocusOnWorldPoint(tower + Vector3{30, 0, 0});
    Tap("skipButton");
    Pass(2);
    EXPECT_LT(Distance(camera.Owner().Position(), tower), 1);
    // The same move without a dialogue is the player's own, and the guide leaves it alone.
    camera.FocusOnWorldPoint(tower + Vector3{30, 0, 0});
    Pass(2);
    EXPECT_GT(Distance(camera.Owner().Position(), tower), 10) << "now he goes where he likes";
}

// Any step, without what it needs.
struct BareStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(name); }
    void PerformState(IStackStateMachine& machine) override {
        // Makes the named step with none of its fields set and puts it in its own place. The name
        // has to belong to a registered ScenarioStep that can be made; the test below makes sure
        // of that before writing it.
        machine.ReplaceState(std::dynamic_pointer_cast<ScenarioStep>(Types::Get().Find(name)->make()));
    }
    std::string name;
};

// Whatever a scenario is doing, cutting it short leaves the game to the player.
TEST_F(CityTest, AScenarioCanBeCutShortInEveryStep) {
    auto& tutorial = *ServicesRegistry::Get<Tutorial>();
    int steps = 0, waiting = 0;
    // Has to be registered before the first scenario is read, since their texts name this class.
    Types::Get().Add<BareStep>();
    for (const auto& type : Types::Get().All()) {
        // Leaves out BareStep itself, types that can't be made and all that are no steps.
        if (type->name == "BareStep" || !type->make || !As<ScenarioStep>(type->make().get())) continue;
        const std::string name = "CutShortIn" + std::to_string(++steps);
        Assets::Get().AddText(name, "{ EntityBuilder: { " + name + R"(: { components: [
            { class: "TypeComponent", alias: "Scenario" },
            { class: "ScenarioStepsComponent", info: { type: "C5_Prophet", restrictOtherScenarios: false },
              triggers: ["InstantTrigger"], steps: [{ class: "BareStep", name: ")" +
                                        type->name + R"(" }] }] } } })");
        const int blueprint = Assets::Get().Find<EntityBuilder>(name)->Id();
        // Each step is cut short twice: right after its start and half a second into it.
        for (double after : {0.0, 0.5}) {
            Entity* entity = tutorial.CreateScenarioEntity(tutorial.GetEntity().GetDimension(), blueprint);
            // A step may finish by itself within that time and take the scenario with it. The
            // handle then tests false, and there is nothing left to disable.
            const Handle<MainController> scenario = entity->MainController();
            (void)scenario->Initialize();
            Pass(after);
            // Counts the scenarios that were really running when they were cut short.
            waiting += tutorial.IsAnyScenarioActive();
            if (scenario) scenario->Disable();
            Pass(1);
            // Whoever plays one of these is left to it.
            for (auto game : {Screens::RoadChaseScreen, Screens::WallDefenceScreen, Screens::MapScreen})
                ui.HideUiElement(game);
            Pass(0.1);
            EXPECT_FALSE(tutorial.IsAnyScenarioActive()) << type->name;
            // Equality works both ways: the one step meant to disable input must have done so, and
            // no other may. The mode is then reset, so that the next run starts clean; saving is
            // treated likewise below.
            EXPECT_EQ(ServicesRegistry::Get<InputController>()->RestrictedMode(), type->name == "DisableInput")
                << type->name;
            ServicesRegistry::Get<InputController>()->SwitchToRegular();
            EXPECT_EQ(ServicesRegistry::Get<IGameCycle>()->IsSaveForbidden(), type->name == "ForbidSaveStep")
                << type->name;
            ServicesRegistry::Get<IGameCycle>()->AllowSave();
            // What a step has opened is the player's to close.
            EXPECT_TRUE(!ui.LockedOrPreparing() || type->name.find("Show") != std::string::npos ||
                        type->name == "StartRacingEventStep")
                << type->name;
            for (int i = 0; i < 2; ++i, Pass(0.1))
                ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});  // one may lead to another
        }
        log.Take();  // some miss their fields
    }
    // Both limits guard against a test that passes because it found no steps, or because all had
    // ended before they were interrupted.
    EXPECT_GT(steps, 20);
    EXPECT_GT(waiting, 20);
}

}  // namespace dawn

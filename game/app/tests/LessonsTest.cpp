/*
 * Plays the tutorial's lessons with players who quit, look away or come late, and checks that each
 * lesson still ends, gives its gift as often as it should and lets go of the town. The fixture
 * starts a lesson in one of two ways: Await leaves it waiting for its own trigger, and Tell sets
 * it going at once. Both work in the current city or event, so a test goes there first. Restart
 * then stands for quitting and coming back, and the list of completed lessons and the status on
 * each scenario decide what happens next.
 */
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/scenarios/GiftStep.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "game/app/tests/CityTest.h"
#include "game/clans/ClanController.h"
#include "game/drifters/DrifterScreenIds.h"
#include "game/events/BaseEventController.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/quests/QuestsController.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidScreenIds.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/survivors/AgentsController.h"
#include "game/truck/TravelTruck.h"

// The game's own lessons, met by players who don't do as they are expected to.
namespace dawn {
namespace {

Tutorial& Lessons() { return *ServicesRegistry::Get<Tutorial>(); }
// The result of the parse is used without a check, so the name has to be one that the enum has.
AuxiliaryTutorialType Lesson(const char* name) { return *ParseEnum<AuxiliaryTutorialType>(name); }
bool Knows(const char* name) { return Lessons().IsCompleted(Lesson(name)); }

// The inherited constructors are what lets NewcomersLessonsTest start with other options.
class LessonsTest : public CityTest {
protected:
    using CityTest::CityTest;
    LessonsTest() = default;
    // Takes the number as players count, from 1, while the mode counts from 0: city 3 is center 2.
    void GoToCity(int number) {
        VirodaMode::Get()->CheatLoadCenter(number - 1);
        Pass(10);
    }
    // Begins a lesson as the only one that the player hasn't had yet.
    Entity& Await(const char* blueprint, const char* type) {
        // Forgotten before the scenario is created, so that it doesn't count as completed when it
        // is initialized.
        std::erase(Lessons().GetEntity().GetOrAddComponent<TutorialStatusComponent>().completed, Lesson(type));
        // It is created in the dimension of the current center, so a change of city has to come
        // before this call.
        Entity* lesson = Lessons().CreateScenarioEntity(ICenter::Current()->CenterEntity().GetDimension(),
                                                        Assets::Get().Find<EntityBuilder>(blueprint)->Id());
        (void)lesson->MainController()->Initialize();
        return *lesson;
    }
    // Begins it at once, whatever it waits for, also where the player has had it.
    void Tell(const char* blueprint) {
        const EntityBuilder* config = Assets::Get().Find<EntityBuilder>(blueprint);
        // The type of the lesson comes from its blueprint, so unlike Await this needs no second
        // name.
        std::erase(Lessons().GetEntity().GetOrAddComponent<TutorialStatusComponent>().completed,
                   config->GetComponent<ScenarioStepsComponent>()->info.type);
        Entity* moment = ICenter::Current()->CenterEntity().GetDimension().CreateEntity(config);
        // Set before Initialize, which then finds the scenario triggered and has no reason to
        // wait.
        moment->GetOrAddComponent<ScenarioStatusComponent>().status = ScenarioStatus::Triggered;
        (void)moment->MainController()->Initialize();
    }
    static int Amount(Currency currency) { return Data(currency)->Amount().Get().AsInt(); }
};

TEST_F(LessonsTest, TheBagHasOneGiftAndALookIntoItIsEnough) {
    GoToCity(2);
    Module(Places::Module_Main).SetLevel(2);
    const int before = Amount(Currency::WaterSkipSmall);
    Await("TheBag", "C2_Inventory");
    // The lesson is met three times, the last two after a restart in its middle. Each time the
    // count must be one above what it was before the first, so the gift doesn't come again with a
    // restart.
    for (int start = 0; start < 3; ++start) {
        if (start > 0) Restart();
        // Its trigger may take a while, so this waits up to 90 seconds and stops as soon as the
        // lesson runs.
        for (int second = 0; second < 90 && !Lessons().IsScenarioRunning(Lesson("C2_Inventory")); ++second) Pass(1);
        ASSERT_TRUE(Lessons().IsScenarioRunning(Lesson("C2_Inventory"))) << start;
        EXPECT_EQ(Amount(Currency::WaterSkipSmall), before + 1) << start;
    }
    Tap("tabs[4]");
    Pass(1);
    ASSERT_TRUE(CanRead(LocalizableText{"{guide.waterBox}"}.Localize()));
    ui.HideUiElement(Screens::InventoryScreen);
    Pass(1);
    EXPECT_TRUE(Knows("C2_Inventory")) << "its last hint doesn't wait for him to come back";
}

// Those don't tell of gifts, only of how far a lesson was.
TEST_F(LessonsTest, InOlderSavesTheBagHasOneGiftToo) {
    GoToCity(2);
    Module(Places::Module_Main).SetLevel(2);
    for (const auto& [status, gifts] :
         {std::pair{ScenarioStatus::InProgress, 0}, {ScenarioStatus::WaitForTrigger, 1}}) {
        const int before = Amount(Currency::WaterSkipSmall);
        // Writes the state as an old save would hold it. A lesson in progress counts as having
        // given its box, so none is added, while one still waiting for its trigger gives 1.
        Await("TheBag", "C2_Inventory").GetOrAddComponent<ScenarioStatusComponent>().status = status;
        // The first restart loads the old state, and the second loads what the game has made of
        // it. Neither may add a box.
        Restart();
        Restart();
        for (int second = 0; second < 150 && !Knows("C2_Inventory"); ++second) Pass(1);
        EXPECT_TRUE(Knows("C2_Inventory"));
        EXPECT_EQ(Amount(Currency::WaterSkipSmall), before + gifts);
    }
}

TEST_F(LessonsTest, TroopsAreTaughtAfterTheFirstRaidAndTheirQuestComesAtOnce) {
    GoToCity(3);
    RaidMechanic::Get()->Activate(true);
    Give(Currency::ArmyMoto, 8);
    Await("RaidTroops", "C3_RaidTroops");
    // The lesson is there but no raid has been won, so coming back must not start the talk.
    Restart();
    EXPECT_FALSE(ui.IsShowing(Screens::Dialogue)) << "nobody has gone yet";

    // He has sent them, quit on the map, and they have won meanwhile.
    RaidMechanic::Get()->GetEntity().GetOrAddComponent<RaidMechanicStatus>().raids.at(0)->status = RaidStatus::Victory;
    Restart();
    // Looks the quest up by name at each call, as the quests are loaded anew by a restart.
    const auto hasQuest = [] {
        return QuestsController::Current()->Quests().GetQuest(
                   [](const Quest& one) { return one.Info().Name() == "C3_FirstTroops"; }) != nullptr;
    };
    // Read before the talk is skipped, because its end is what adds the quest.
    const int total = QuestsController::Current()->Quests().Total();
    EXPECT_FALSE(hasQuest());
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    Tap("skipButton");
    Pass(3);
    EXPECT_TRUE(Knows("C3_RaidTroops"));
    EXPECT_TRUE(hasQuest());
    EXPECT_EQ(QuestsController::Current()->Quests().Total(), total + 1);
    Restart();
    // Coming back once more adds no second quest: the total stays one above the earlier one.
    EXPECT_EQ(QuestsController::Current()->Quests().Total(), total + 1);
}

TEST_F(LessonsTest, TheArenaOpensInAShortVisitAndNobodyBuysThereBefore) {
    GoToCity(2);
    Await("ArenaInvites", "C2_ArenaTicket");
    Give(Currency::ArenaTickets, 1000);
    // Lets the autopilot try the store up to 60 times and tells whether any ticket was spent. The
    // name is part of the loop's condition, so the other states are never performed. It creates
    // the states anew each time, so the second call doesn't depend on the first.
    const auto buy = [] {
        for (const auto& action : Assets::Get().Find<AutopilotConfig>("PatientPlayer")->CreateStates()) {
            for (int tick = 0; action->Name() == "BuyFromArenaStore" && tick < 60; ++tick) action->Perform();
        }
        return Amount(Currency::ArenaTickets) < 1000;
    };
    // A thousand tickets are at hand, so it isn't for want of them that nothing is bought.
    EXPECT_FALSE(buy());
    // Battle and main building are both brought far enough, and the restart makes the next 70
    // seconds a visit of their own.
    BattlerMode::Get()->SetCurrentBattleIndex(5);
    Module(Places::Module_Main).SetLevel(5);
    Restart();
    Pass(70);
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    EXPECT_TRUE(buy());
}

// Nobody works, eats or drinks meanwhile.
TEST_F(LessonsTest, NoMomentHoldsTheTownForLongerThanAMinute) {
    // In the second row the talk is over by itself once a window has covered it, so no scenario
    // may be active at the end. In the others something is still to be told, and only the hold on
    // the town has to end.
    const struct {
        int city;
        const char* moment;
        bool isCovered;           // by a window, or else a talk is left open
        bool waitsForHim = true;  // there is still something to tell
    } all[] = {{1, "CinemaPremiere", false},
               {2, "ThreeAtThePump", true, false},
               {2, "TooMuchSun", true},
               {2, "WhereTheSeaWas", false},
               {5, "OnTheAir", false}};
    for (const auto& [city, moment, isCovered, waitsForHim] : all) {
        GoToCity(city);
        if (city == 2) Module(Places::Module_Hospital).SetLevel(1);
        // Waits up to a minute for three people, since a moment needs somebody to take part and
        // the check below needs somebody to be held.
        for (int i = 0; i < 60 && AgentsController::Current()->Count() < 3; ++i) Pass(1);
        // A moment can hold the town in two ways, by stopping the clock of the day or by keeping
        // somebody from starting tasks. Either one counts.
        const auto isHeld = [] {
            return IntradayTimeController::Current()->IsPaused() ||
                   std::ranges::any_of(AgentsController::Current()->Agents().Items(),
                                       [](const auto& one) { return one->Brain().ForbidStartingTasks(); });
        };
        Tell(moment);
        Pass(1);
        if (isCovered) Open(Screens::Store);
        // Checked first, as otherwise the release below would prove nothing.
        EXPECT_TRUE(isHeld()) << moment;
        // Together with the second before it this is 66 seconds, just over the minute that a
        // moment may last.
        Pass(65);
        EXPECT_FALSE(isHeld()) << moment;
        EXPECT_EQ(Lessons().IsAnyScenarioActive(), waitsForHim) << moment;
        // Closes the talk or the store that was left open, so the next row starts from the plain
        // game view.
        ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
        Pass(40);  // the next one waits for its end
    }
}

// An upgrade that runs opens over those who live there.
TEST_F(LessonsTest, PeopleAreSpokenOfWhenTheyCanBeSeen) {
    // With a construction running, a tap on the dormitory opens the screen of an unfinished
    // module, which covers the people the lesson speaks of.
    ConstructionController::Get().StartConstruction(Module(Places::Module_Room_1));
    Tell("AGlassOfWater");
    Pass(1);
    Tap("Dormitory");
    // The lesson has already begun, so for 12 seconds it has to hold its line back. Once the
    // window is closed, the line comes within a second.
    for (int second = 0; second < 12; ++second) {
        ASSERT_TRUE(ui.IsShowing(Screens::ModuleScreen_NotBuilt));
        EXPECT_FALSE(CanRead(LocalizableText{"{guide.thirsty}"}.Localize())) << second;
        Pass(1);
    }
    ui.HideUiElement(Screens::ModuleScreen_NotBuilt);
    Pass(1);
    EXPECT_TRUE(CanRead(LocalizableText{"{guide.thirsty}"}.Localize()));
}

TEST_F(LessonsTest, WhatIsTaughtInABattleWaitsForOneAlsoAtHome) {
    // The player has come far enough in his battles but stands in the city, so neither lesson may
    // count as learned.
    BattlerMode::Get()->SetCurrentBattleIndex(4);
    for (const auto& [lesson, type] :
         {std::pair{"FasterBattles", "B2_TimeScale"}, {"BattlesByThemselves", "B5_AutoSkills"}}) {
        Await(lesson, type);
        Pass(1);
        EXPECT_FALSE(Knows(type)) << lesson;
    }
}

TEST_F(LessonsTest, TheRocketIsTalkedOfWhereItStands) {
    // The mode takes an index, which is looked up from the event's ID.
    EventsMode::Get()->CheatLoadEvent(BaseEventController::Find(EventID::Bullet)->Index());
    Pass(10);
    Tell("TheRocket");
    Pass(8);
    EXPECT_TRUE(CanRead(LocalizableText{"{rocket.1}"}.Localize()));
}

TEST_F(LessonsTest, AfterALookAtTheRaidsTheTownIsHisAgain) {
    GoToCity(3);
    Tell("RaidWelcome");
    Pass(2);
    Tap("skipButton");
    // Skipping the talk leads on to the raids screen with its hint. Closing that screen must end
    // the restriction, though nothing else was tapped there.
    Pass(2);
    ASSERT_TRUE(ui.IsShowing(Screens::RaidsScreen));
    ASSERT_TRUE(CanRead(LocalizableText{"{guide.raids}"}.Localize()));
    ui.HideUiElement(Screens::RaidsScreen);
    Pass(1);
    EXPECT_FALSE(Lessons().IsActivationRestricted());
}

TEST_F(LessonsTest, WhoeverQuitsBeforeAgathasPresentMeetsHerAgain) {
    Await("ArcheologistComes", "C1_ArcheologistDrifter");
    Module(Places::Module_Canteen).SetLevel(1);
    CenterTravelTruckController& truck = *CenterTravelTruckController::Current();
    // Exactly the cost of the next upgrade, so TryUpgrade can succeed once.
    Give(Currency::Gears, truck.NextUpgradeCost());
    ASSERT_TRUE(truck.TryUpgrade());
    // Called by hand, since the test upgrades the truck without its screen.
    truck.OnAfterUpgrade();
    const int before = Amount(Currency::Gems);
    // On the first visit he quits with the present still in the popup, so the talk and the popup
    // both have to come again. On the second he stays and takes it.
    for (int visit = 0; visit < 2; ++visit) {
        Pass(3);
        ASSERT_TRUE(ui.IsShowing(Screens::Dialogue)) << visit;
        Tap("skipButton");
        Pass(1);
        ASSERT_TRUE(ui.IsShowing(Screens::DrifterPopup)) << visit;
        if (visit == 0) Restart();
    }
    Tap("takeButton");
    Restart();
    // After the present is taken she doesn't return, and the gems have grown by 20 once, not once
    // for each visit.
    EXPECT_FALSE(ui.IsShowing(Screens::Dialogue));
    EXPECT_EQ(Amount(Currency::Gems), before + 20);
}

TEST_F(LessonsTest, ALessonThatComesWithEachRunHasAKeyForWhoeverLacksOne) {
    auto& run = *RogueliteEventController::Get();
    // The second round goes back to the city and starts the run again, so the gift is tested as
    // one for each run and not one for each player.
    for (int times = 0; times < 2; ++times) {
        GoToCity(3);
        run.ApplyStatus(EventStatus::ReadyToStart);
        run.SetDifficulty(0);
        EventsMode::Get()->LoadEvent(run.Index());
        Pass(10);
        // Spends all the chips, so the 1 found below can only have come from the lesson.
        Data(Currency::EventChipResource)->Spend(Amount(Currency::EventChipResource), {});
        Tell("ChestFromTheBottom");
        Pass(2);
        ASSERT_TRUE(Lessons().IsScenarioRunning(Lesson("Roguelite_Skills")));
        EXPECT_EQ(Amount(Currency::EventChipResource), 1) << times;
    }
}

// Cities that he visits begin anew, with all that is told more than once.
TEST_F(LessonsTest, WhateverGivesSomethingOnceIsToldOnce) {
    int count = 0;
    for (const EntityBuilder* config : Assets::Get().FindAll<EntityBuilder>()) {
        const auto* lesson = config->GetComponent<ScenarioStepsComponent>();
        // Only lessons with at least one gift step matter here. The rest are skipped, as are
        // blueprints without any steps.
        if (!lesson || !std::ranges::any_of(lesson->steps, [](auto& step) { return As<GiftStep>(step.get()); }))
            continue;
        EXPECT_TRUE(lesson->info.oneShot) << config->Name();
        ++count;
    }
    // Without this the test would also pass if no gift were found at all.
    EXPECT_GE(count, 3);
}

class NewcomersLessonsTest : public LessonsTest {
protected:
    // Starts with default options, where a talk is already open at the beginning, so the test
    // first has to skip it.
    NewcomersLessonsTest() : LessonsTest(App::Options{}) {}
};

// Speedy waits for that lesson.
TEST_F(NewcomersLessonsTest, WhoeverHasJoinedAClanKnowsOfClans) {
    Tap("skipButton");
    Pass(4);
    GoToCity(3);
    EXPECT_FALSE(Knows("Clans_Intro"));
    const auto founded = ClanController::Get()->CreateClan("Wolves", "Fox|Red", "Come in.", 1);
    // The clan is founded in the background, so time has to pass before the result is read.
    Pass(6);
    ASSERT_TRUE(founded.Result().isValid);
    EXPECT_TRUE(Knows("Clans_Intro"));

    // Older saves have members who don't.
    std::erase(Lessons().GetEntity().GetOrAddComponent<TutorialStatusComponent>().completed, Lesson("Clans_Intro"));
    // The membership is still there, and from it alone the lesson must be marked as known again.
    Restart();
    EXPECT_TRUE(Knows("Clans_Intro"));
}

}  // namespace
}  // namespace dawn

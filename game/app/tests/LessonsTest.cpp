#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "game/app/tests/CityTest.h"
#include "game/clans/ClanController.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Places.h"
#include "game/quests/QuestsController.h"
#include "game/raids/RaidMechanic.h"
#include "game/resources/ResourceScreenIds.h"

// The game's own lessons, met by players who don't do as they are expected to.
namespace dawn {
namespace {

Tutorial& Lessons() { return *ServicesRegistry::Get<Tutorial>(); }
AuxiliaryTutorialType Lesson(const char* name) { return *ParseEnum<AuxiliaryTutorialType>(name); }
bool Knows(const char* name) { return Lessons().IsCompleted(Lesson(name)); }

class LessonsTest : public CityTest {
protected:
    using CityTest::CityTest;
    LessonsTest() = default;
    void GoToCity(int number) {
        VirodaMode::Get()->CheatLoadCenter(number - 1);
        Pass(10);
    }
    // Begins a lesson as the only one that the player hasn't had yet.
    Entity& Await(const char* blueprint, const char* type) {
        std::erase(Lessons().GetEntity().GetOrAddComponent<TutorialStatusComponent>().completed, Lesson(type));
        Entity* lesson = Lessons().CreateScenarioEntity(ICenter::Current()->CenterEntity().GetDimension(),
                                                        Assets::Get().Find<EntityBuilder>(blueprint)->Id());
        (void)lesson->MainController()->Initialize();
        return *lesson;
    }
    static int Amount(Currency currency) { return Data(currency)->Amount().Get().AsInt(); }
};

TEST_F(LessonsTest, TheBagHasOneGiftAndALookIntoItIsEnough) {
    GoToCity(2);
    Module(Places::Module_Main).SetLevel(2);
    const int before = Amount(Currency::WaterSkipSmall);
    Await("TheBag", "C2_Inventory");
    for (int start = 0; start < 3; ++start) {
        if (start > 0) Restart();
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
        Await("TheBag", "C2_Inventory").GetOrAddComponent<ScenarioStatusComponent>().status = status;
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
    Restart();
    EXPECT_FALSE(ui.IsShowing(Screens::Dialogue)) << "nobody has gone yet";

    // He has sent them, quit on the map, and they have won meanwhile.
    RaidMechanic::Get()->GetEntity().GetOrAddComponent<RaidMechanicStatus>().raids.at(0)->status = RaidStatus::Victory;
    Restart();
    const auto hasQuest = [] {
        return QuestsController::Current()->Quests().GetQuest(
                   [](const Quest& one) { return one.Info().Name() == "C3_FirstTroops"; }) != nullptr;
    };
    const int total = QuestsController::Current()->Quests().Total();
    EXPECT_FALSE(hasQuest());
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    Tap("skipButton");
    Pass(3);
    EXPECT_TRUE(Knows("C3_RaidTroops"));
    EXPECT_TRUE(hasQuest());
    EXPECT_EQ(QuestsController::Current()->Quests().Total(), total + 1);
    Restart();
    EXPECT_EQ(QuestsController::Current()->Quests().Total(), total + 1);
}

TEST_F(LessonsTest, TheArenaOpensInAShortVisitAndNobodyBuysThereBefore) {
    GoToCity(2);
    Await("ArenaInvites", "C2_ArenaTicket");
    Give(Currency::ArenaTickets, 1000);
    const auto buy = [] {
        for (const auto& action : Assets::Get().Find<AutopilotConfig>("PatientPlayer")->CreateStates()) {
            for (int tick = 0; action->Name() == "BuyFromArenaStore" && tick < 60; ++tick) action->Perform();
        }
        return Amount(Currency::ArenaTickets) < 1000;
    };
    EXPECT_FALSE(buy());
    BattlerMode::Get()->SetCurrentBattleIndex(5);
    Module(Places::Module_Main).SetLevel(5);
    Restart();
    Pass(70);
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    EXPECT_TRUE(buy());
}

class NewcomersLessonsTest : public LessonsTest {
protected:
    NewcomersLessonsTest() : LessonsTest(App::Options{}) {}
};

// Speedy waits for that lesson.
TEST_F(NewcomersLessonsTest, WhoeverHasJoinedAClanKnowsOfClans) {
    Tap("skipButton");
    Pass(4);
    GoToCity(3);
    EXPECT_FALSE(Knows("Clans_Intro"));
    const auto founded = ClanController::Get()->CreateClan("Wolves", "Fox|Red", "Come in.", 1);
    Pass(6);
    ASSERT_TRUE(founded.Result().isValid);
    EXPECT_TRUE(Knows("Clans_Intro"));

    // Older saves have members who don't.
    std::erase(Lessons().GetEntity().GetOrAddComponent<TutorialStatusComponent>().completed, Lesson("Clans_Intro"));
    Restart();
    EXPECT_TRUE(Knows("Clans_Intro"));
}

}  // namespace
}  // namespace dawn

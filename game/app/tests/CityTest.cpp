/*
 * Plays the first city through what the player sees: quests and their claims, news, complaints,
 * tabs, and the return after an absence. Most tests change the game through its controllers or
 * messages, then find objects on the screen by name and read their texts or tap them. Time has to
 * pass between a change and what is read wherever a screen needs it to follow. The test of the
 * schedule's dial needs no game and calls its function directly.
 */
#include "game/app/tests/CityTest.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "game/account/AccountScreenIds.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CityScreenIds.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/screens/city/GameView.h"
#include "game/screens/city/ScheduleScreen.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"
#include "game/truck/TruckScreenIds.h"

namespace dawn {

// A name and its number, in the form that MORE_NAMES takes. It gives the test of the tabs a
// tutorial whose completion it can announce.
#define CITY_TEST_TUTORIALS(X) X(C2_BeforeFirstBattle, 67)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, CITY_TEST_TUTORIALS)

// The first city, as players see it.
class FirstCityTest : public CityTest {
protected:
    // The quests on the screen, in the order in which a newcomer does them.
    std::string Shown() {
        std::string shown;
        Quests except;
        for (int slot = 0; slot < 3; ++slot) {
            // What was found for one slot is excluded for the next, so no quest is listed twice. A
            // slot without a quest adds null to the exceptions and is written as "-".
            except.push_back(QuestsController::Current()->Quests().GetMostPriorityQuest(slot, except));
            shown += (except.back() ? except.back()->Info().Name() : "-") + " ";
        }
        return shown;
    }
    // Lets people come until all beds are taken: then nobody is in the news.
    void WaitUntilAllBedsAreTaken() {
        const AgentsController& agents = *AgentsController::Current();
        while (agents.Count() < agents.MaxAgents()) Pass(1);
        // Opening the view anew empties the column of news, so what the arrivals have put there
        // doesn't disturb the counts that follow.
        Open(Screens::GameView);
    }
};

TEST_F(FirstCityTest, AQuestIsClaimedAndMakesRoomForTheNext) {
    // The greenhouse gets its level before the quests are opened, so the quest to build it can be
    // claimed at once.
    Module(Places::Module_Food).SetLevel(1);
    Open(Screens::Quests);
    EXPECT_EQ(Text("questsProgressValues"), "0/40");
    EXPECT_EQ(Text("description"), "Build: Greenhouse");
    const BigNumber before = Data(Currency::CenterResource1)->Amount();
    // The button is kept by pointer, because the second click below has to reach this very one and
    // not the button of the next quest.
    SceneObject* claim = Find("claimButton");
    const Vector3 next = Find("questPanels[1]")->Position();
    Tap("claimButton");
    EXPECT_EQ(Find("questPanels[1]")->Position(), next) << "it stays under the finger";
    claim->Get<Button>()->Click();  // once more, while it goes away
    // Two clicks, one reward: the resource grows by 150 and the progress by one.
    EXPECT_EQ((Data(Currency::CenterResource1)->Amount() - before).AsInt(), 150);
    EXPECT_EQ(Text("questsProgressValues"), "1/40");
    Pass(2);
    // Opening the screen again, even while it is open, must not change which quests fill the three
    // slots.
    const std::string now = Shown();
    ui.HideUiElement(Screens::Quests);
    Open(Screens::Quests);
    Open(Screens::Quests);  // once more while it is open
    EXPECT_EQ(Shown(), now);
    EXPECT_NE(Find("questPanels[2]"), nullptr);
}

TEST_F(FirstCityTest, TheLastClaimIsAnnouncedAlsoWhenTheScreenClosesAtOnce) {
    QuestSystem& quests = QuestsController::Current()->Quests();
    int announcements = 0;
    Message::Receive<AllQuestCompleted>().Subscribe(Lifetime::Forever(), [&] { ++announcements; });
    // Stops one short of the total: of 40 quests, 39 are claimed here. The last is completed below
    // but left for the player to claim on the screen.
    while (quests.Completed() < quests.Total() - 1) {
        const auto next = quests.GetQuest([](const Quest&) { return true; });
        next->ForceComplete();
        next->Claim();
    }
    quests.GetQuest([](const Quest&) { return true; })->ForceComplete();
    // One popup can follow another, so time passes and everything is closed several times over
    // before the quests are opened.
    for (int popup = 0; popup < 10; ++popup) {  // rewards and their heroes, and what the player thinks of the game
        Pass();
        ui.HideAllElements();
    }
    Open(Screens::Quests);
    Tap("claimButton");
    // The announcement waits while the screen is open. Closing it must send the message at once,
    // so no time passes before the next check.
    EXPECT_EQ(announcements, 0);
    ui.HideUiElement(Screens::Quests);
    EXPECT_EQ(announcements, 1);
    Pass();
    ui.HideUiElement(Screens::ChestOpenScreen);  // the reward for all of them
    Open(Screens::Quests);
    Pass(2);
    // Opening the screen of finished quests again doesn't repeat the announcement.
    EXPECT_EQ(announcements, 1);
    EXPECT_NE(Find("questsCompletedState"), nullptr);
}

TEST_F(FirstCityTest, WhoClaimsTheLastQuestOverTheCitySeesThatItIsDone) {
    QuestSystem& quests = QuestsController::Current()->Quests();
    while (quests.Completed() < quests.Total() - 1) {
        const auto next = quests.GetQuest([](const Quest&) { return true; });
        next->ForceComplete();
        next->Claim();
    }
    quests.GetQuest([](const Quest&) { return true; })->ForceComplete();
    for (int popup = 0; popup < 10; ++popup) {
        Pass();
        // Windows are closed here, not all elements, because the claim button tapped below belongs
        // to the view over the city.
        CloseWindows();
    }
    // A badge that doesn't exist counts as one that isn't calling.
    const auto isCalling = [this] {
        const SceneObject* badge = Find("questsButton")->FindBelow("badge");
        return badge && badge->IsActive();
    };
    // The badge is quiet while the last quest waits to be claimed over the city, and calls once
    // that has been done.
    EXPECT_FALSE(isCalling());
    Tap("claimButton");
    Pass();
    ui.HideUiElement(Screens::ChestOpenScreen);  // the reward for all of them
    Pass(1);
    EXPECT_TRUE(isCalling());
}

TEST_F(FirstCityTest, NewsStandInAColumnAndTheRestWaits) {
    WaitUntilAllBedsAreTaken();
    auto news = [this] {
        int shown = 0;
        // The comparison adds 1 for a panel that is found, so the sum is the number of the three
        // places in use.
        for (int i = 0; i < 3; ++i) shown += Find("panels[" + std::to_string(i) + "]") != nullptr;
        return shown;
    };
    // Four messages for three places: the fourth has to wait.
    for (int i = 0; i < 4; ++i) Message::Publish(ConstructionFinishedMessage{&Module(Places::Module_Food)});
    EXPECT_EQ(news(), 3);
    // By now the first three are gone and the fourth has not come up yet; it takes the next pause
    // to appear.
    Pass(4.6);
    EXPECT_EQ(news(), 0);
    Pass(1);
    EXPECT_EQ(news(), 1);
    Open(Screens::GameView);  // anew, while it is open
    // What was on the screen is dropped with the old view. The next message makes the count 1, so
    // nothing old comes back with it.
    EXPECT_EQ(news(), 0);
    Message::Publish(ConstructionFinishedMessage{&Module(Places::Module_Food)});
    EXPECT_EQ(news(), 1);
}

TEST_F(FirstCityTest, SurvivorsAreInTheNewsByTheirTrade) {
    WaitUntilAllBedsAreTaken();
    AgentsController& agents = *AgentsController::Current();
    agents.TryToAssignTo(dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1)));
    // Both are taken before either goes, because a place in the list may belong to somebody else
    // once one has left.
    const auto scrapper = agents.Agents()[0], idler = agents.Agents()[1];
    ASSERT_TRUE(scrapper->CurrentWork());
    agents.FleeAgent(*scrapper);
    agents.KillAgent(*idler);
    // The one with work is named by trade, the one without is simply a neighbour.
    EXPECT_EQ(Find("panels[0]")->FindBelow("text")->Get<Label>()->Text(), "Scrappers: somebody had enough and left");
    EXPECT_EQ(Find("panels[1]")->FindBelow("text")->Get<Label>()->Text(), "A neighbour: we have lost one of us");
}

TEST_F(FirstCityTest, TheGameViewTellsWhatSurvivorsLack) {
    auto complains = [this](int need) { return Find("complaints[" + std::to_string(need) + "]") != nullptr; };
    auto setFood = [this](float value) {
        // AddToStat adds to a stat and doesn't set it. For 60 the two steps are -140 and +60: with
        // a floor at zero that leaves 60, whatever the stat was before.
        for (const auto& agent : AgentsController::Current()->Agents()) agent->AddToStat(StatType::Food, value - 200);
        for (const auto& agent : AgentsController::Current()->Agents()) agent->AddToStat(StatType::Food, value);
        Pass(2.1);
    };
    setFood(100);
    EXPECT_FALSE(complains(1));
    for (int i = 0; i < 20 && !complains(1); ++i) setFood(60);  // not everybody says so at once
    EXPECT_TRUE(complains(1));
    EXPECT_EQ(Find("heatstrokePanel"), nullptr);

    EXPECT_GT(Find("heatFrame")->Get<EdgeGlow>()->strength, 0.5f);  // the generator stands still
    // The generator needs water to run, so the water comes before it is switched on. Once it runs,
    // the glow of heat has to fade to nothing.
    Give(Currency::Water, 50);
    MainModuleController::Current()->SetActive(true);
    Pass(5);
    EXPECT_EQ(Find("heatFrame")->Get<EdgeGlow>()->strength, 0);
    EXPECT_FALSE(complains(0));
    Tap("agentsPanel");
    EXPECT_TRUE(ui.IsShowing(Screens::StatInfo));
}

TEST_F(FirstCityTest, EverythingOverTheCityLeadsSomewhere) {
    for (const auto& [control, screen] : std::initializer_list<std::pair<const char*, UiElementType>>{
             {"agentsPanel", Screens::StatInfo},
             {"timePanel", Screens::Schedule},
             {"questsButton", Screens::Quests},
             {"temperaturePanel", Screens::MainModule_Built},
             {"waterPanel", Screens::ModuleScreen_Built},
             {"scheduleButton", Screens::Schedule},
             {"productionButton", Screens::Production},
             {"settingsButton", Screens::Settings},
             {"TravelTruckButton", Screens::TravelTruckScreen}}) {
        Tap(control);
        EXPECT_TRUE(ui.IsShowing(screen)) << control;
        // The screen is closed before the next control is tried, or it could cover that control
        // and take its tap.
        ui.HideUiElement(screen);
        Pass(1);
    }
}

TEST(ScheduleDialTest, APhaseLightsItsHoursAlsoAcrossMidnight) {
    auto hours = [](IntradayTime start, IntradayTime finish) {
        const std::array<bool, 24> lit = HoursOf({{start, finish}});
        std::string all;
        // Hours are written from 0 upwards, not in the order of the phase, so one that crosses
        // midnight shows its end first.
        for (size_t hour = 0; hour < lit.size(); ++hour) all += lit[hour] ? std::to_string(hour) + " " : "";
        return all;
    };
    // One minute decides about the first hour: a start at 8:19 still lights 8, a start at 8:20
    // begins with 9. The hour of the finish is lit even when it ends at its very beginning, as
    // with 11:00 here.
    EXPECT_EQ(hours({8, 19}, {11, 0}), "8 9 10 11 ");
    EXPECT_EQ(hours({8, 20}, {11, 0}), "9 10 11 ");
    EXPECT_EQ(hours({22, 0}, {0, 0}), "0 22 23 ");
    EXPECT_EQ(hours({22, 0}, {3, 0}), "0 1 2 3 22 23 ");
}

// An empty screen, enough for a tab to open and close. The battle gets a type of its own, so the
// two can be registered side by side.
struct SomeMap : UIElement<> {
    void OnShow() override {}
};
struct SomeBattle : SomeMap {};

TEST_F(FirstCityTest, TabsFollowWhatIsOpen) {
    AddScreen<SomeMap>(Types::Get(), Screens::MapScreen);
    AddScreen<SomeBattle>(Types::Get(), Screens::BattleMapScreen);
    Open(Screens::GameView);
    auto selected = [this] {
        std::string tabs;
        for (const auto& tab : ui.GetActiveUiElement<GameView>()->tabsPanel->tabs) {
            // Index 2 of the skin is how a selected tab looks, so this lists the tabs that are
            // drawn as selected.
            if (tab->skin->Index() == 2) tabs += NameOf(tab->type) + " ";
        }
        return tabs;
    };
    EXPECT_EQ(selected(), "GameView ");
    const auto& tabs = ui.GetActiveUiElement<GameView>()->tabsPanel->tabs;
    EXPECT_FALSE(tabs[1]->IsUnlocked());
    // Tab 1 is locked until this message arrives; the click on it further down depends on that.
    Message::Publish(
        ScenarioCompletedMessage{{.type = Tutorials::C2_BeforeFirstBattle}});  // somebody to fight with has come
    tabs[3]->Unlock();                                                         // there is more than one city to see
    tabs[3]->button->Click();
    Pass();
    EXPECT_EQ(selected(), "MapScreen ");
    tabs[1]->button->Click();
    Pass();
    EXPECT_EQ(selected(), "BattleMapScreen ");
    EXPECT_FALSE(ui.IsShowing(Screens::MapScreen));
    // With no other screen left over the city, the selection must return to the city's own tab.
    ui.HideUiElement(Screens::BattleMapScreen);
    EXPECT_EQ(selected(), "GameView ");
}

// Also where a window has come up to the tabs.
TEST_F(FirstCityTest, EachTabLeadsToEachOther) {
    // One upright window and one wide one, since tabs and windows are placed by its size. Time
    // passes after the change, before the positions of the tabs are read.
    for (const Vector2 size : {Vector2{540, 1100}, {1920, 1080}}) {
        Application::Get().windowSize = size;
        Pass();
        const auto& tabs = ui.GetActiveUiElement<GameView>()->tabsPanel->tabs;
        for (const auto& tab : tabs) tab->Unlock();
        Pass();
        for (const auto& from : tabs) {
            for (const auto& to : tabs) {
                // The pairs include a tab with itself, so a second tap on an open tab must leave
                // its screen open.
                for (const auto& tab : {from, to}) {
                    // A tap at the tab's place on the screen, not a click on its button: a window
                    // that covers the tabs would catch it, and the test would fail.
                    Input::Get().Tap(Screen::Get().ToPixel(tab->Owner().MakeRect().WorldRect().Center()));
                    Pass(1);
                    EXPECT_TRUE(ui.IsShowing(tab->type))
                        << NameOf(tab->type) << " after " << NameOf(from->type) << ", " << size.x;
                }
            }
        }
        // Back to the city, because the next round asks the active GameView for its tabs.
        Input::Get().Tap(Screen::Get().ToPixel(tabs[2]->Owner().MakeRect().WorldRect().Center()));
        Pass(1);
    }
}

TEST_F(FirstCityTest, WhoComesBackIsPaidOnceAndSeesHisCity) {
    Data(Currency::Water)->Add(50);
    // With the generator running, the hour away costs water, which gives the report something to
    // show and to take.
    ServicesRegistry::Get<MainModuleController>()->SetActive(true);
    Pass(1);
    const BigNumber before = Data(Currency::Water)->Amount();
    Application::Get().SetFocus(false);
    host.Sleep(3600);
    Application::Get().SetFocus(true);
    Pass(6);
    EXPECT_FALSE(ui.IsShowing(Screens::GameView));
    // Kept by pointer so that it can still be clicked after Escape has begun to close the report.
    // Continuing twice must take the water once.
    SceneObject* button = Find("continueButton");
    ASSERT_NE(button, nullptr);
    EXPECT_NE(Text("offlineTimeDescription").find("1h"), std::string::npos) << Text("offlineTimeDescription");
    // The text carries its minus sign, so this is the change in water and can be compared with the
    // difference below as it is.
    const int used = std::stoi(Text("negativeValue"));
    EXPECT_LT(used, 0);
    Input::Get().KeyDown(Key::Escape);  // the same as to continue
    Pass(0.1);
    button->Get<Button>()->Click();
    Pass(1);
    EXPECT_TRUE(ui.IsShowing(Screens::GameView));
    // The tolerance of 8 allows for the water burnt while the test goes on; the loss taken twice
    // would be the full amount off.
    EXPECT_NEAR((Data(Currency::Water)->Amount() - before).AsInt(), used, 8);  // the generator runs on
}

TEST_F(FirstCityTest, WhoIsAwayInTheMiddleOfSomethingFindsHisCity) {
    Give(Currency::CenterResource1, 1000);
    Module(Places::Module_Food).SetLevel(1);
    // Sends somebody to the greenhouse, starts the canteen and opens the canteen again, so the
    // player leaves with a building under way and its window open.
    for (const char* name : {"Greenhouse", "assignButton", "close", "Canteen", "buildButton", "Canteen"}) Tap(name);
    EXPECT_NE(Find("speedUpButton"), nullptr);
    Application::Get().SetFocus(false);
    host.Sleep(3600);
    Application::Get().SetFocus(true);
    Pass(6);
    Tap("continueButton");
    Pass(1);
    EXPECT_TRUE(ui.IsShowing(Screens::GameView));
    // The hour away was enough to finish the canteen, and that must not be lost with the window.
    EXPECT_EQ(Module(Places::Module_Canteen).Level(), 1);
}

TEST_F(FirstCityTest, QuestsLeadToWhereTheyAreDone) {
    const auto wayOf = [this](const char* name) -> std::string {
        const auto quest = QuestsController::Current()->Quests().GetQuest(
            [&](const Quest& each) { return each.Info().Name() == name; });
        // A quest may have no action to help with it, and then its way is "nowhere". Otherwise the
        // way is the name on the opened screen, followed by the object that holds the pointer if
        // there is one: "Sawmill" alone means that nothing is pointed at.
        const Callback<void()> go = quest->Info().HelperAction();
        if (!go) return "nowhere";
        go();
        Pass(1);
        const SceneObject* pointer = Find("pointer");
        const std::string way = Text("nameText") + (pointer ? ": " + pointer->Parent()->Name() : "");
        // Leaves the view over the city alone on the screen, so the next quest starts from the
        // same place.
        ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
        return way;
    };
    EXPECT_EQ(wayOf("C1_Greenhouse"), "Greenhouse: buildButton");
    EXPECT_EQ(wayOf("C1_Workbench"), "Scrapyard: upgradeButton");
    EXPECT_EQ(wayOf("C1_FirstScrappers"), "Scrapyard: assignButton");
    EXPECT_EQ(wayOf("C1_Generator2"), "Generator: moduleUpgrade");
    EXPECT_EQ(wayOf("C1_Neighbours"), "Dormitory 1: upgradeButton");
    EXPECT_EQ(wayOf("C1_Drinks"), "Dormitory 1: dorm");
    EXPECT_EQ(wayOf("C1_Tables"), "Canteen: buildButton");  // it has none yet
    EXPECT_EQ(wayOf("C1_Planks"), "Sawmill");
    EXPECT_EQ(wayOf("C1_FirstDinners"), "nowhere");
}

TEST_F(FirstCityTest, QuestsCountSurvivorsAndTheirDrinks) {
    const auto find = [](const char* name) {
        return QuestsController::Current()->Quests().GetQuest(
            [&](const Quest& each) { return each.Info().Name() == name; });
    };
    // The quests are activated first, so that they are counting when people leave and drink.
    find("C1_Neighbours")->Activate();
    find("C1_Drinks")->Activate();
    AgentsController& agents = *AgentsController::Current();
    EXPECT_EQ(find("C1_Neighbours")->CurrentValue()->AsInt(), agents.Count());
    agents.FleeAgent(*agents.Agents()[0]);
    // The count follows the people who are here now, so it falls when one flees.
    EXPECT_EQ(find("C1_Neighbours")->CurrentValue()->AsInt(), agents.Count());
    agents.Hydration()->TryHydrate(*agents.Agents()[0], HydrationPlacement::RoomerPanel);
    EXPECT_EQ(find("C1_Drinks")->CurrentValue()->AsInt(), 1);
}

}  // namespace dawn

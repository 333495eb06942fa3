/*
 * Tries the developer's tools on a running game: starting from a preset, the sandbox for figures,
 * moving the clock, saves made by hand, overlapping windows and the report of what has happened.
 * Where a tool has a screen, the test forces it open, lets some time pass so that its widgets are
 * there, and taps them by name as a person would. The outcome is then read from the game itself or
 * from the file that the tool has written.
 */
#include "engine/system/Files.h"
#include "framework/saves/AllSavesController.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "game/ads/RewardedAds.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/city/CityScreenIds.h"
#include "game/developer/GameReport.h"
#include "game/developer/LaunchPresets.h"
#include "game/drifters/Drifters.h"
#include "game/modes/BattlerMode.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/offers/CumulativeAds.h"
#include "game/quests/StoryTutorials.h"
#include "game/screens/developer/DeveloperScreen.h"
#include "game/screens/developer/SandboxScreen.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// Adds nothing to CityTest; it only gives these tests a name of their own to be run by.
class DeveloperTest : public CityTest {};

TEST_F(DeveloperTest, APresetBeginsInTheMiddle) {
    // There has to be an autosave before the launch, as the test wants to see it set aside under
    // another name and not lost.
    ASSERT_TRUE(ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave());
    Assets::Get().Find<LaunchConfig>("FromCity3")->Launch();
    Pass(40);
    EXPECT_TRUE(FileExists(Device::Get().dataFolder + "/Saves/autosave.sve.replaced-1"));
    ASSERT_TRUE(ICenter::Current());
    EXPECT_EQ(ICenter::Current()->Number(), 3);
    EXPECT_EQ(BattlerMode::Get()->BattleIndex().Get(), 19);
    EXPECT_TRUE(ServicesRegistry::Get<Tutorial>()->IsCompleted(Tutorials::C2_FtueEvent))
        << "what was to be learnt before";
    EXPECT_EQ(ServicesRegistry::Get<CharacterCardCollectionController>()->GetCard(Heroes::Cook)->Level(), 15);
}

TEST_F(DeveloperTest, AFigureIsPutWhereTheGroundIsTapped) {
    ui.ShowUiElement(UiElementInfo::Of<SandboxScreen>(), {}, {.force = true});
    Pass(1);
    EXPECT_EQ(Text("selectedAgentName"), "Click on agent...");
    Tap("createButton");
    // The tap on the ground ends the placing: the button offers to create again, and the new
    // figure is already the selected one.
    Input::Get().Tap({540, 1800});
    Pass(1);
    EXPECT_EQ(Text("createButton"), "Create");
    EXPECT_NE(Text("selectedAgentName"), "Click on agent...");
    Tap("equipButton");
    Tap("playButton");
    std::string log;
    // Listens only while the button is tapped, so that the text holds what was printed and little
    // else. The reader refers to the local string and must be replaced before that goes.
    LogReader before = SetLogReader([&log](LogLevel, const std::string& text) { log += text; });
    Tap("printButton");
    SetLogReader(std::move(before));
    EXPECT_NE(log.find(R"("engineComponent":"FigureModel","data":{)"), log.npos) << log << " can be put into content";
}

TEST_F(DeveloperTest, AHeroStrikesWhomeverTheDeveloperPointsAt) {
    ui.ShowUiElement(UiElementInfo::Of<SandboxScreen>(), {}, {.force = true});
    Pass(1);
    auto& screen = *As<SandboxScreen>(ui.GetActiveUiElement(UiElementType::Unknown));
    SandboxFightingTargetPanel& panel = *screen.fightingPanel;
    // Puts a figure into the scene by the name of its picture, without the sandbox's own button,
    // so that the test holds both figures and can hand them to the panel.
    const auto place = [](const char* look, float x) -> FigureModel& {
        SceneObject& object = SceneObject::Create(look);
        object.SetPosition({x, 0, 0});
        return object.Add<FigureModel>([&](FigureModel& model) { model.picture = Assets::Get().Find<Sprite>(look); });
    };
    FigureModel &hero = place("WrenchgirlFigure", 0), &camel = place("ClownDrifterFigure", 3);
    // The panel first wants a hero. A drifter is turned down at this point and the hint stays as
    // it was.
    panel.OnSelected(camel);
    EXPECT_EQ(Text("tooltip"), "Click on agent...") << "no hero";
    panel.OnSelected(hero);
    EXPECT_NE(Text("tooltip"), "Click on agent...");
    Tap("select");
    EXPECT_EQ(Text("tooltip"), "Click on target...");
    // The same figure that was turned down before is accepted now, because "select" has made the
    // panel wait for a target.
    panel.OnSelected(camel);
    EXPECT_EQ(Text("tooltip"), "Target is set!");
    Pass(10);
    EXPECT_FALSE(hero.IsEnabled()) << "his fighting figure stands in for him";
    // Closing the sandbox has to bring back the hero's own figure, which was switched off for the
    // fight.
    ui.HideAllElements();
    Pass(1);
    EXPECT_TRUE(hero.IsEnabled());
}

TEST_F(DeveloperTest, TheClockOnlyGoesForward) {
    const DateTime sunday(2025, 6, 22, 10);
    // Days count from Sunday as 0, and it is Sunday, 10:00. Noon is 2 hours ahead.
    EXPECT_EQ(CalculateTimeShift(sunday, 0, TimeSpan::FromHours(12)), TimeSpan::FromHours(2));
    // 9:00 has passed by an hour, so the next Sunday is meant: 168 - 1 = 167 hours, never -1.
    EXPECT_EQ(CalculateTimeShift(sunday, 0, TimeSpan::FromHours(9)), TimeSpan::FromHours(7 * 24 - 1));
    // Saturday's midnight is 6 days after today's, of which 10 hours are gone: 144 - 10 = 134.
    EXPECT_EQ(CalculateTimeShift(sunday, 6, TimeSpan()), TimeSpan::FromHours(6 * 24 - 10));
}

// Buildings, stores and whoever waits for something see the new time.
TEST_F(DeveloperTest, SkippedTimeCountsAsAnAbsence) {
    // A built module with someone at work in it, so that there is something to earn during the
    // absence.
    Module(Places::Module_Resource_1).SetLevel(1);
    AgentsController::Current()->TryToAssignTo(dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1)));
    Give(Currency::CenterResource1, 1000);
    Module(Places::Module_Canteen).TryStartConstruction();
    ASSERT_TRUE(Module(Places::Module_Canteen).IsConstructing());
    const DateTime before = TimeSystem::Get().DateTimeNow();
    // Noted after the construction has been paid for; otherwise the price would hide part of what
    // the absence brings in.
    const BigNumber scrap = Data(Currency::CenterResource1)->Amount();
    SkipGameTime(TimeSpan::FromHours(5));
    Pass(20);
    EXPECT_GE(TimeSystem::Get().DateTimeNow() - before, TimeSpan::FromHours(5));
    EXPECT_TRUE(Module(Places::Module_Canteen).IsBuilt());
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    Tap("continueButton");
    // Compared only after the welcome has been closed with its button.
    EXPECT_GT(Data(Currency::CenterResource1)->Amount().Get(), scrap);
    Restart();
    EXPECT_GE(TimeSystem::Get().DateTimeNow() - before, TimeSpan::FromHours(5)) << "it is kept with the game";
}

TEST_F(DeveloperTest, AGameIsKeptAndComesBack) {
    auto& saves = *ServicesRegistry::Get<AllSavesController>();
    Give(Currency::Gems, 7);
    // The amount that the save has to bring back. The 100 gems given after saving must be gone
    // once it is loaded.
    const BigNumber gems = Data(Currency::Gems)->Amount();
    ui.ShowUiElement(UiElementInfo::Of<DeveloperScreen>(), {}, {.force = true});
    Pass(1);
    Tap("Save");
    ASSERT_EQ(saves.ManualSaves().size(), 1u);
    EXPECT_TRUE(As<DeveloperScreen>(ui.GetActiveUiElement(UiElementType::Unknown))) << "it stays for the next action";
    Give(Currency::Gems, 100);
    Pass(1);
    // A save is listed under its own name, and tapping that loads it.
    Tap(saves.ManualSaves().front()->SaveName());
    Pass(20);
    EXPECT_EQ(Data(Currency::Gems)->Amount().Get(), gems);
}

TEST_F(DeveloperTest, TheToolsMakeWayForWhatTheyHaveDone) {
    ui.ShowUiElement(UiElementInfo::Of<DeveloperScreen>(), {}, {.force = true});
    Pass(1);
    Tap("Sandbox");
    // Unlike saving, which leaves the tools open, this has to close them: the sandbox itself must
    // be the active element.
    EXPECT_TRUE(As<SandboxScreen>(ui.GetActiveUiElement(UiElementType::Unknown)));
}

TEST_F(DeveloperTest, TheWindowUnderThePointerComesToTheFront) {
    ui.ShowUiElement(UiElementInfo::Of<DeveloperScreen>(), {}, {.force = true});
    Pass(1);
    const auto* screen = As<DeveloperScreen>(ui.GetActiveUiElement(UiElementType::Unknown));
    ASSERT_TRUE(screen);
    const SceneObject &heroes = screen->windows->heroSelector->Owner(), &time = screen->windows->timeSkip->Owner();
    const Placed behind = PlaceOf(heroes);
    // A point near the lower right corner of the heroes' window, where the window for the time
    // covers it. Whichever window is found there is the one in front.
    const Vector2 shared = behind.At({behind.rect.Right() - 20, behind.rect.y + 20});
    const auto isInFront = [&](const SceneObject& window) {
        const SceneObject* found = Screen::Get().Find(Screen::Get().ToPixel(shared));
        return found && found->IsBelow(window);
    };
    EXPECT_TRUE(isInFront(time));
    // The opposite corner, upper left, where the heroes' window is free and can be hit.
    Input::Get().Tap(Screen::Get().ToPixel(behind.At({behind.rect.x + 20, behind.rect.Top() - 20})));
    Pass(1);
    EXPECT_TRUE(isInFront(heroes));
}

TEST_F(DeveloperTest, TheReportHasALineForEachThing) {
    GameReport& report = GameReport::Get();
    report.SetActive(true);
    Message::Publish(DrifterInteractionAnalyticsMessage(DrifterId::Clown, 1, true, false));
    Give(Currency::CenterResource1, 1000);
    Module(Places::Module_Food).TryStartConstruction();
    Module(Places::Module_Resource_1).SetLevel(1);
    AgentsController::Current()->TryToAssignTo(dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1)));
    report.SetActive(false);
    // Sent once the report is switched off, so it must not add a line.
    Message::Publish(DrifterInteractionAnalyticsMessage(DrifterId::Clown, 1, false, false));
    const std::string file = ReadFile(report.Path()).value_or("");
    // The heading and three events: the drifter, the construction and the worker. A fifth line
    // would mean that the last message was written as well.
    EXPECT_EQ(std::ranges::count(file, '\n'), 4) << file;
    EXPECT_EQ(file.find("Seconds Played;Session Number;Event;Context;Water;Oil;CenterResource1;"), 0u);
    // The seconds played come before the first semicolon and are left out, as they vary. In the
    // first line the water column follows the context: 120, with nothing added and nothing taken.
    for (const char* line :
         {";1;wanderer_interaction;Clown/exchange;120,00/+0,00/–0,00;", ";module_create;", ";module_workers;"}) {
        EXPECT_NE(file.find(line), std::string::npos) << file;
    }
}

TEST_F(DeveloperTest, SeveralVideosBringSomethingMore) {
    auto& videos = *CumulativeAdsController::Get();
    const int gems = Data(Currency::Gems)->Amount()->AsInt();
    for (int i = 0; i < 12; ++i) {
        Message::Publish(AdRewardMessage{AdSource::FreeChest, true});
        // The fourth video, at i = 3, brings 5 gems, and the eight after it bring no more.
        EXPECT_EQ(Data(Currency::Gems)->Amount()->AsInt() - gems, i < 3 ? 0 : 5) << i;
    }
    // Twelve were reported, but the count stops at 8. Once the timer has run out it begins at 0
    // again.
    EXPECT_EQ(videos.Data()->adsWatched, 8);
    videos.Data()->timer->FastForward();
    EXPECT_EQ(videos.Data()->adsWatched, 0);
}

}  // namespace dawn

/*
 * Plays through the end of a city and the later visits to it, and checks what is paid, what starts
 * anew and where the game resumes. The helpers finish the truck or the quests, then GoTo moves
 * between cities, whose index starts at 0. The farthest city reached is kept by the game, so the
 * order of the moves matters: going to a lower index afterwards is a visit. Controllers and quests
 * belong to the current city and are looked up again after each move.
 */
#include "engine/system/Files.h"
#include "framework/core/TypeAlias.h"
#include "game/app/tests/AppTest.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CenterController.h"
#include "game/city/CityScreenIds.h"
#include "game/city/Supplies.h"
#include "game/merge/ClientOrders.h"
#include "game/narrative/NarrativeModule.h"
#include "game/quests/CityQuests.h"
#include "game/quests/QuestsController.h"
#include "game/truck/TravelTruck.h"

namespace dawn {
namespace {

VirodaMode& Cities() { return *VirodaMode::Get(); }
QuestSystem& CityQuests() { return QuestsController::Current()->Quests(); }
BigNumber Gems() { return Data(Currency::Gems)->Amount(); }

// Gives null if the current city has no such quest now, which the tests use to see that one is
// gone.
std::shared_ptr<Quest> QuestNamed(const std::string& name) {
    return CityQuests().GetQuest([&](const Quest& each) { return each.Info().Name() == name; });
}

// Does all that the player is told of.
void DoAllQuests() {
    // Quests from a hidden list are the surprises, which the player is not told of, so they stay
    // open when the others are done.
    const auto isTold = [](const Quest& each) { return !dynamic_cast<const HiddenListQuestProvider*>(&each.Parent()); };
    // Asks for one quest at a time, since claiming it can change the list and bring the next. The
    // loop ends because a claimed quest is no longer found.
    while (const auto quest = CityQuests().GetQuest(isTold)) {
        quest->ForceComplete();
        quest->Claim();
    }
}

class FinishedCitiesTest : public CityTest {
protected:
    void GoTo(int city) {
        Cities().CheatLoadCenter(city);
        Pass(10);
        ASSERT_EQ(ICenter::Current()->Index(), city);
    }
    // Upgrades until TryUpgrade refuses, then opens the truck's window and clears the chests in
    // front of it. Callers rely on that window being open afterwards, as they look for
    // nextCenterButton in it.
    void FinishTheTruck() {
        Give(Currency::Gears, 1000);
        while (CenterTravelTruckController::Current()->TryUpgrade()) {}
        Tap("TravelTruckButton");
        Pass(2);
        // Another chest may follow the one that was closed, so time has to pass before looking
        // again.
        while (ui.IsShowing(Screens::ChestOpenScreen)) {
            ui.HideUiElement(Screens::ChestOpenScreen);
            Pass(2);
        }
    }
};

TEST_F(FinishedCitiesTest, TheirTruckGoesNowhere) {
    FinishTheTruck();
    ASSERT_TRUE(Find("nextCenterButton"));
    // Going to 3 first makes it the farthest city, which turns the return to 0 into a visit.
    GoTo(3);
    GoTo(0);
    EXPECT_FALSE(Find("readyState")) << "nothing waits there";
    Tap("TravelTruckButton");
    Pass(2);
    EXPECT_TRUE(CanRead("only visiting"));
    EXPECT_FALSE(Find("nextCenterButton"));
    // On a visit this must have no effect: no closing window appears, and the restart leads to
    // city 3 and not to the one visited.
    Cities().CompleteCurrentCenter();
    Pass();
    EXPECT_FALSE(ui.IsShowing(Screens::CenterCompleted));
    Restart();
    EXPECT_EQ(ICenter::Current()->Index(), 3);
}

TEST_F(FinishedCitiesTest, AVisitorKeepsWhatHeHasReachedAndGetsNoMore) {
    // Joins the names found, in the order of this list and each with a space behind it. The
    // expected strings must keep that order and the last space.
    const auto buttons = [this] {
        std::string there;
        for (const std::string name : {"ClansGameViewPanel", "managementButton", "MergeLeaderboardButton"})
            there += Find(name) ? name + " " : "";
        return there;
    };
    EXPECT_EQ(buttons(), "");
    EXPECT_FALSE(ClientOrdersModel::AreClientsThere());
    const std::pair<int, const char*> cases[] = {{1, "managementButton MergeLeaderboardButton "},
                                                 {2, "ClansGameViewPanel managementButton MergeLeaderboardButton "}};
    // The cases go upwards because progress is not taken back: had city 2 been reached first, the
    // buttons expected for 1 would no longer fit.
    for (const auto& [farthest, expected] : cases) {
        // With 2 as the farthest, the cities 2, 1 and 0 are entered in turn, and the buttons must
        // be the same in each.
        for (int city = farthest; city >= 0; --city) {
            GoTo(city);
            EXPECT_EQ(buttons(), expected) << "in " << city << " of " << farthest;
            EXPECT_TRUE(ClientOrdersModel::AreClientsThere());
        }
    }
}

TEST_F(FinishedCitiesTest, WhoSleepsOnTheLastWindowHasHisSurprisesAndRestedHeroes) {
    CharacterCard& cook = FindHero(Heroes::Cook);
    cook.UnlockAndSetLevel(1);
    FinishTheTruck();
    // Starts the cooldown that must be gone in the next city.
    cook.UseSkill();
    // Finished but not claimed, so the ten gems below can come only from leaving the city.
    QuestNamed("H1_Soup")->ForceComplete();
    const BigNumber before = Gems();
    Tap("nextCenterButton");
    ASSERT_TRUE(ui.IsShowing(Screens::CenterCompleted));
    // Nobody taps the window's button. The time asleep has to be enough to take the game on to
    // city 1.
    host.Sleep(125);
    Pass(20);
    ASSERT_EQ(ICenter::Current()->Index(), 1);
    EXPECT_EQ(Gems(), before + 10);
    EXPECT_FALSE(FindHero(Heroes::Cook).VirodaSkillCooldownTimer().Get());
    // Going back twice shows that a surprise paid on leaving stays away on later visits as well.
    for (int visit = 0; visit < 2; ++visit) {
        GoTo(0);
        EXPECT_FALSE(QuestNamed("H1_Soup"));
        GoTo(1);
    }
}

TEST_F(FinishedCitiesTest, EachVisitBeginsAnewAlsoForWhoQuitOnTheWayOut) {
    DoAllQuests();
    // The first round restarts while the way out is still open, the second in the middle of a
    // visit. Both must resume in city 1.
    Cities().CompleteCurrentCenter();
    for (const char* where : {"behind the last window", "on a visit"}) {
        Restart();
        ASSERT_EQ(ICenter::Current()->Index(), 1);
        GoTo(0);
        EXPECT_TRUE(QuestNamed("C1_Greenhouse")) << where;
        EXPECT_EQ(Module(Places::Module_Main).Level(), 1) << where;
        DoAllQuests();
        // Leaves traces for the next round, which must find the main module at level 1 again and
        // the first quests open.
        Module(Places::Module_Main).SetLevel(3);
    }
}

TEST_F(FinishedCitiesTest, AChestAmongTheSurprisesKeepsNobodyFromLeaving) {
    GoTo(3);
    FinishTheTruck();
    QuestNamed("H4_Strangers")->ForceComplete();
    // Leaving pays the finished surprise, whose chest opens before the closing window may show.
    Tap("nextCenterButton");
    Pass(2);
    ASSERT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    while (ui.IsShowing(Screens::ChestOpenScreen)) {
        EXPECT_FALSE(ui.IsShowing(Screens::CenterCompleted)) << "one after the other";
        ui.HideUiElement(Screens::ChestOpenScreen);
        Pass(2);
    }
    ui.HideUiElement(Screens::NewHeroStatePanel);  // whom it may have brought
    Pass(2);
    ASSERT_TRUE(ui.IsShowing(Screens::CenterCompleted));
    Tap("continueButton");
    Pass(10);
    EXPECT_TRUE(ui.IsShowing(Screens::MapScreen));
}

TEST_F(FinishedCitiesTest, WhatThePlayerTakesAlongIsPaidOnce) {
    // Takes the story from level 0 to its end. The check of the level also proves that a visit has
    // reset the module.
    const auto tellTheStory = [] {
        auto& cinema = dynamic_cast<NarrativeModuleController&>(Module(Places::Module_Narrative_1));
        ASSERT_EQ(cinema.Level(), 0);
        while (!cinema.IsMaxLevel()) {
            cinema.OnConstructionFinished();
            cinema.ClaimRewardAndNextLevel();
        }
    };
    const BigNumber atFirst = Gems();
    tellTheStory();
    // The whole story brings 50 gems the first time, and none on the visits below.
    EXPECT_EQ(Gems(), atFirst + 50);
    DoAllQuests();
    Pass(2);
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    Restart();
    Cities().CompleteCurrentCenter();
    for (int visit = 0; visit < 2; ++visit) {
        // Passing through city 1 makes the return to 0 a new visit in both rounds.
        GoTo(1);
        GoTo(0);
        // The amounts are taken after arriving, so that only what the visit itself pays is
        // compared.
        const BigNumber gems = Gems(), wheels = Data(Currency::CardLevelResource)->Amount();
        const BigNumber scrap = Data(Currency::CenterResource1)->Amount();
        EXPECT_FALSE(CityQuests().GigaQuest().CurrentRewardInfo());
        tellTheStory();
        DoAllQuests();
        Pass(2);
        EXPECT_EQ(Gems(), gems);
        EXPECT_EQ(Data(Currency::CardLevelResource)->Amount(), wheels);
        EXPECT_FALSE(ui.IsShowing(Screens::ChestOpenScreen));
        EXPECT_GT(Data(Currency::CenterResource1)->Amount(), scrap + 1000) << "what stays there helps each time";

        const auto surprise = QuestNamed("H1_Agatha");
        // On the first visit the surprise is there and pays its ten gems. Having been claimed, it
        // must be absent on the second, where the round ends early.
        ASSERT_EQ(surprise != nullptr, visit == 0) << "one that he had not found";
        if (!surprise) continue;
        surprise->ForceComplete();
        surprise->Claim();
        EXPECT_EQ(Gems(), gems + 10);
    }
}

// Otherwise a level that was left out would never pay.
TEST_F(FinishedCitiesTest, NobodyLeavesBeforeTheEndOfAStory) {
    // Leaves out the last city, from which there is no next one to go to.
    for (int city = 0; city + 1 < Cities().RealCitiesAmount(); ++city) {
        GoTo(city);
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            if (!dynamic_cast<const NarrativeModuleController*>(module)) continue;
            // A quest must ask for the module's highest level. One that asked for less would let
            // the player finish the city's quests with part of the story untold.
            EXPECT_TRUE(CityQuests().GetQuest([&](const Quest& each) {
                const auto* info = dynamic_cast<const ModuleLevelQuestInfo*>(&each.Info());
                return info && info->Module() == module && info->requiredValue == module->MaxLevel();
            })) << module->Name();
        }
    }
}

// Written by 0.33: from the fourth city he went back to the first, and took its truck.
TEST_F(AppTest, AGameThatATruckHasSetBackGoesOnWhereItWas) {
    // The save has to be in place before Start, which loads it.
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", *ReadFile("game/app/tests/saves/SetBack.sve")));
    Start();
    ASSERT_EQ(ICenter::Current()->Index(), 3);
    EXPECT_GT(ICenter::Current()->FindModule(Places::Module_Main)->Level(), 1);
    for (int city = 0; city < 3; ++city) {
        // These cities are not the current one, so their supplies are read from their own
        // entities.
        const auto* supplies = Cities().GetCenter(city)->GetEntity().GetExistingController<SuppliesController>();
        EXPECT_TRUE(supplies->GetSupply(SupplyId::Water).IsAvailable()) << city;
    }

    // Going back to the first city must be a visit like others: what was paid stays away, while
    // its ordinary quests begin anew.
    Cities().LoadCenter(0);
    host->Pass(10);
    ASSERT_EQ(ICenter::Current()->Index(), 0);
    EXPECT_TRUE(FindOnScreen("DailyTasksPanel"));
    EXPECT_FALSE(QuestNamed("C1_Generator2")) << "its gems were paid";
    EXPECT_FALSE(QuestNamed("H1_Soup"));
    EXPECT_TRUE(QuestNamed("C1_Greenhouse"));
}

}  // namespace
}  // namespace dawn

/*
 * Tests the autopilot on two levels: single actions performed by hand in a prepared city, and the
 * whole player running with the "PatientPlayer" configuration. The action tests set up currencies
 * and modules, call Perform, and take its result as the sign of whether something was done.
 * Several compare ActionsChain::Off, where an action fails if something is missing, with
 * ActionsChain::On, where it sees to the missing thing first. The full runs let game time pass and
 * then look at quests, screens and the city's number.
 */
#include "game/autopilot/VarnhollowAutopilot.h"

#include "framework/entities/Dimension.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/Screens.h"
#include "game/app/tests/CityTest.h"
#include "game/autopilot/AutopilotActions.h"
#include "game/city/CityScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/quests/QuestsController.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// Names the value 57, which the chest test marks as completed.
#define VARNHOLLOW_AUTOPILOT_TEST_TUTORIALS(X) X(C2_AfterFirstBattle, 57)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, VARNHOLLOW_AUTOPILOT_TEST_TUTORIALS)

class AutopilotActionsTest : public CityTest {
protected:
    static WorkModuleController& Scrapyard() {
        // The cast to a reference throws if the module is of another kind, so a wrong place shows
        // up here and not in a later check.
        return dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1));
    }
};

TEST_F(AutopilotActionsTest, WhatIsMissingIsDoneFirst) {
    Give(Currency::CenterResource1, 1e6);
    Give(Currency::CenterResource2, 1e6);
    // The watchtower needs a better generator, and that better equipment.
    UpgradeModuleAction watchtower(Module(Places::Module_Watchtower), ActionsChain::On);
    ModuleController& generator = Module(Places::Module_Main);
    // Without the chain, the same upgrade is refused while the generator is too low.
    EXPECT_FALSE(UpgradeModuleAction(Module(Places::Module_Watchtower), ActionsChain::Off).Perform());
    // Each call is expected to raise the generator's equipment by one level, the first one to
    // level 2, until the generator itself can be upgraded. The ASSERT also keeps the loop from
    // running forever when an action fails.
    for (int level = 2; !generator.CanBeUpgraded(); ++level) {
        ASSERT_TRUE(watchtower.Perform());
        EXPECT_EQ(generator.Property0()->Level(), level);
    }
    // The equipment now suffices, so the same action starts the generator's own upgrade.
    EXPECT_TRUE(watchtower.Perform());
    EXPECT_TRUE(generator.IsConstructing());
    EXPECT_FALSE(watchtower.Perform()) << "it has to wait";
}

TEST_F(AutopilotActionsTest, WorkersComeFromNewBedsWhenNobodyIsFree) {
    Give(Currency::CenterResource1, 1e6);
    // Stops as soon as an assignment fails, be it for want of a place or of a free agent.
    while (AgentsController::Current()->TryToAssignTo(Scrapyard())) {}
    Scrapyard().SetLevel(2);
    while (!Scrapyard().Property0()->IsCappedLevel()) Scrapyard().Property0()->Upgrade();
    Pass(60);
    while (AgentsController::Current()->TryToAssignTo(Scrapyard())) {}
    // The well is filled as well, then upgraded until it offers a place again. What is missing
    // after that is a worker, not a place.
    auto& well = dynamic_cast<WorkModuleController&>(Module(Places::Module_Water));
    while (AgentsController::Current()->TryToAssignTo(well)) {}
    while (!well.IsAssignAvailable()) well.Property0()->Upgrade();
    // With the count at its maximum, nobody can join before there are more beds, so the chain has
    // to start building a room.
    ASSERT_EQ(AgentsController::Current()->Count(), AgentsController::Current()->MaxAgents());
    EXPECT_FALSE(AssignWorkerAction(well, ActionsChain::Off).Perform());
    EXPECT_TRUE(AssignWorkerAction(well, ActionsChain::On).Perform());
    EXPECT_TRUE(Module(Places::Module_Room_2).IsConstructing());
}

TEST_F(AutopilotActionsTest, ATicketWaitsForAConstruction) {
    // Two kinds are allowed but just the small one is given, so the action has to cope with the
    // absence of the first.
    UseInventoryItemAction tickets({Currency::ConstructionTicketsBig, Currency::ConstructionTicketsSmall});
    Give(Currency::ConstructionTicketsSmall, 1);
    // The ticket is there, but nothing is under construction yet.
    EXPECT_FALSE(tickets.Perform());
    Give(Currency::CenterResource1, 1000);
    ModuleController& greenhouse = Module(Places::Module_Food);
    ASSERT_EQ(greenhouse.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    EXPECT_TRUE(tickets.Perform());
    Pass(1);
    EXPECT_TRUE(greenhouse.IsBuilt());
    EXPECT_EQ(Data(Currency::ConstructionTicketsSmall)->Amount(), 0);
}

TEST_F(AutopilotActionsTest, WhereWaterIsShortABoxOfItIsOpened) {
    ICurrencyData& water = *Data(Currency::Water);
    water.Spend(water.Amount(), CurrencySpendContext::Ignore());
    Give(Currency::WaterSkipSmall, 2);
    HydrateAgentAction alone(ActionsChain::Off), fetching(ActionsChain::On);
    EXPECT_FALSE(alone.Perform());
    // The same object has to be called repeatedly: the first `noWaterTacts` calls fail, and the
    // next one opens a box.
    for (int i = 0; i < HydrateAgentAction::noWaterTacts; ++i) EXPECT_FALSE(fetching.Perform()) << "all of them rest";
    EXPECT_TRUE(fetching.Perform());
    EXPECT_GT(water.Amount(), 0);
    EXPECT_EQ(Data(Currency::WaterSkipSmall)->Amount(), 1);
    // With this much water the second box has to stay closed, so its amount remains 1.
    water.Add(1e9);
    EXPECT_FALSE(UseInventoryItemAction::Water().Perform()) << "it would be spilled";
    EXPECT_EQ(Data(Currency::WaterSkipSmall)->Amount(), 1);
}

TEST_F(AutopilotActionsTest, ChestsAreBoughtForHeroesThatTheCityLacks) {
    const auto state = std::dynamic_pointer_cast<ActionConfig>(Types::Get().Find("BuyChest")->make())->CreateState();
    state->Init();
    Give(Currency::Gems, 1000);
    // Read after the gift, so that gems the city started with do not matter.
    const BigNumber gems = Data(Currency::Gems)->Amount();
    EXPECT_FALSE(state->Perform()) << "not before the first battle";
    const AuxiliaryTutorialType battle[] = {Tutorials::C2_AfterFirstBattle};
    Tutorial::MarkOneShotTutorialAsCompleted(DimensionsUtility::GetDimension(DimensionName::General), battle);
    EXPECT_TRUE(state->Perform());
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems) << "the first one is free";
    // A successful call need not cost gems. Up to five are allowed, and the loop ends at the first
    // one that lowers the balance.
    for (int i = 0; i < 5 && Data(Currency::Gems)->Amount() == gems; ++i) EXPECT_TRUE(state->Perform());
    EXPECT_LT(Data(Currency::Gems)->Amount(), gems);
}

class AutopilotTest : public CityTest {
protected:
    AutopilotTest() : CityTest(App::Options{.autopilot = "PatientPlayer"}) {}
};

TEST_F(AutopilotTest, ItPlaysFromTheFirstMinuteAndComesBackAfterANight) {
    EXPECT_TRUE(IAutoPilot::IsActive());
    Pass(5 * 60);
    EXPECT_GT(QuestsController::Current()->Quests().Completed(), 3);
    // The focus goes before the host sleeps and returns after it, as when a device lies unused for
    // eight hours.
    Application::Get().SetFocus(false);
    host.Sleep(8 * 60 * 60);
    Application::Get().SetFocus(true);
    // Time for the player to get past the welcome screen by itself.
    Pass(30);
    EXPECT_FALSE(ui.IsShowing(Screens::WelcomeBack));
    EXPECT_TRUE(ui.IsShowing(Screens::GameView));
    // Counted anew, so that only quests completed after the night pass as progress.
    const int completed = QuestsController::Current()->Quests().Completed();
    Pass(5 * 60);
    EXPECT_GT(QuestsController::Current()->Quests().Completed(), completed);
}

TEST_F(AutopilotTest, WhenEverythingIsDoneItMovesOn) {
    Pass(60);
    const auto& quests = QuestsController::Current()->Quests();
    // The predicate accepts any quest, so the loop runs until none is left. It ends only because
    // claiming takes a quest out of the search.
    while (const auto next = quests.GetQuest([](const Quest&) { return true; })) {
        next->ForceComplete();
        next->Claim();
    }
    Pass(5 * 60);  // first he spends what he got
    EXPECT_EQ(ICenter::Current()->Number(), 2);
    EXPECT_GT(AgentsController::Current()->Count(), 0);
}

}  // namespace dawn

/*
 * Plays short scenario descriptions, written as relaxed JSON inside the tests, in a running test
 * city and checks what they do to the game. The fixture wraps a fragment of triggers and steps in
 * an entity builder, registers the text as an asset, lets the tutorial service make the entity and
 * initializes its scenario. Tests then let game time pass, sleep the host or restart the game, and
 * read the outcome from currencies, screens, agents or the returned handle, which turns false once
 * the scenario is over. Larger tests run tables of cases in one shared city, so their rows depend
 * on what earlier rows left behind.
 */
#include <set>

#include "engine/audio/AudioSource.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/content/FieldsJson.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/system/Hash.h"
#include "engine/templates/Template.h"
#include "framework/audio/AudioService.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/camera/CameraController.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageRouting.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/Dialogue.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/TutorialObjects.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/account/AccountScreenIds.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/city/CityEvents.h"
#include "game/city/CityScreenIds.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/offers/AdsOffers.h"
#include "game/offers/Offers.h"
#include "game/quests/Conditions.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/scenarios/GameScenarios.h"
#include "game/screens/quests/QuestsScreen.h"
#include "game/screens/totems/TotemPanels.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/Needs.h"
#include "game/survivors/VirodaAgent.h"
#include "game/totems/TotemScreenIds.h"
#include "game/totems/TotemsMechanic.h"
#include "game/totems/TotemsModuleController.h"
#include "game/truck/TravelTruck.h"
#include "game/ui/NoInternetPopup.h"

namespace dawn {

// What designers put together, played as they write it.
class ScenarioStepsTest : public CityTest {
protected:
    // None once it is over.
    Handle<Scenario> Begin(const std::string& triggers, const std::string& steps = "") {
        // The number makes the name unique within a test: the first scenario is Test1, the second
        // Test2. The same name serves as asset name, as builder key and for the lookup below, so
        // two scenarios sharing it could not be told apart.
        const std::string name = "Test" + std::to_string(++count);
        // The fragments are pasted between square brackets as they are, so a caller passes list
        // elements separated by commas, without brackets of his own. Empty steps give an empty
        // list, which is a scenario that has nothing to do after its trigger.
        Assets::Get().AddText(name, "{ EntityBuilder: { " + name + R"(: { ancestors: ["StoryMoment"], components: [{
            class: "ScenarioStepsComponent", info: { type: "None", restrictOtherScenarios: false }, triggers: [)" +
                                        triggers + "], steps: [" + steps + "] }] } } }");
        auto& tutorial = *ServicesRegistry::Get<Tutorial>();
        // The entity goes into the dimension in which the tutorial's own entity lives, and the
        // builder is found again by the name registered above, so AddText has to come first.
        Entity* entity = tutorial.CreateScenarioEntity(tutorial.GetEntity().GetDimension(),
                                                       Assets::Get().Find<EntityBuilder>(name)->Id());
        // The handle is taken before Initialize because a scenario with an instant trigger and
        // quick steps can already have run by the time that call returns. Tests use the handle as
        // a truth value for "still running", which a plain pointer could not tell them.
        const Handle<Scenario> scenario = entity->MainController<Scenario>();
        (void)scenario->Initialize();
        return scenario;
    }
    // The trigger fires at once, so what a test sees afterwards is the work of the steps alone.
    // Tests that care about waiting for a trigger use Begin.
    Handle<Scenario> Play(const std::string& steps) { return Begin(R"("InstantTrigger")", steps); }
    // Asked anew at each call, so no test holds on to a clock across a restart or a change of
    // city.
    static IntradayTimeController& Clock() { return *IntradayTimeController::Current(); }
    // GoogleTest builds a new fixture object for each test, so the numbering starts again from
    // Test1 every time.
    int count = 0;
};

// An absence counts for a scenario begun right after it, but is used up by the next start of the
// game. The status is read straight after Begin, with no time passing between, while the handle
// still has a scenario behind it.
TEST_F(ScenarioStepsTest, AnAbsenceCountsForWhatWasThereBefore) {
    // 18000 seconds are five hours, and the sleep below lasts 6 * 3600 = 21600, so the absence is
    // long enough with an hour to spare.
    const char* night = R"({ class: "WaitOfflineTrigger", offlineSeconds: 18000 })";
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    host.Sleep(6 * 3600);
    EXPECT_NE(Begin(night)->Status(), ScenarioStatus::WaitForTrigger) << "he has just come back";
    Restart();
    EXPECT_EQ(Begin(night)->Status(), ScenarioStatus::WaitForTrigger) << "he has played since then";
}

// Two identical stories compete for one morning. Both are satisfied by the absence, 8 * 3600 =
// 28800 seconds against the 25200 they ask for, and both want 40 quiet seconds, so onlyFirst has
// to decide between them.
TEST_F(ScenarioStepsTest, AMorningHasRoomForOneStoryAndForABattleBeforeIt) {
    const auto gems = [] { return Data(Currency::Gems)->Amount().Get().AsInt(); };
    const int before = gems();
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    host.Sleep(8 * 3600);
    // Both stories are begun after the sleep and before the restart, so they go through the
    // restart while still waiting. If both were told, the player would get 14 gems instead of 7.
    for (int story = 0; story < 2; ++story) {
        Begin(
            R"({ class: "WaitOfflineTrigger", offlineSeconds: 25200 },
                { class: "LullTrigger", seconds: 40, onlyFirst: true })",
            R"({ class: "GrantRewardStep", rewardInfo: ["Gems", 7], silent: true })");
    }
    Restart();
    // No time has been passed since the restart, so the 40 quiet seconds cannot be over, although
    // the absence is already long enough.
    EXPECT_EQ(gems(), before) << "he has hardly looked around";
    // 60 seconds cover the lull of 40 and leave 20 in which a second story would show itself by
    // another 7 gems.
    Pass(60);
    EXPECT_EQ(gems(), before + 7) << "the city was loaded anew, but it is the same morning, and has one story";
}

// The first half shows which seconds count towards a lull, the second that a visitor placed by a
// scenario finds his spot in the city from the first visible frame on.
TEST_F(ScenarioStepsTest, StoriesWaitForTheCityAndForWhoeverComesBackToIt) {
    const auto gems = [] { return Data(Currency::Gems)->Amount().Get().AsInt(); };
    const int before = gems();
    Open(Screens::Settings);  // nothing is told meanwhile
    Pass(60);
    // The lull asks for 50 seconds. The 60 spent under the settings screen before and the 130
    // slept below do not count towards it, or the gift would come too early for the first check.
    Begin(R"({ class: "LullTrigger", seconds: 50 })",
          R"({ class: "SpawnCustomAgentsInContextStep", infos: [["CamelRoad", "CamelVisitor"]] },
             { class: "GrantRewardStep", rewardInfo: ["Gems", 7], silent: true })");
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    host.Sleep(130);
    // 30 seconds after the return are still short of 50, and the further 40 below make 70, which
    // is enough.
    Pass(30);
    EXPECT_EQ(gems(), before) << "he has hardly looked around";
    Pass(40);
    EXPECT_EQ(gems(), before + 7);

    // One that is due when he comes home may begin in the frame in which the city is built.
    Game::LoadGameMode(*BattlerMode::Get());
    Pass(5);
    Lifetime watching;
    int seen = 0, lacking = 0;
    // The check runs at the end of each frame instead of once after loading, because a spot
    // missing for a single frame would go unnoticed otherwise. Frames in which the game view is
    // not showing are left out.
    host.frame.On(FrameStep::End).Subscribe(watching, [&] {
        if (!ui.IsShowing(Screens::GameView)) return;
        ++seen;
        // The negated result adds 1 for a frame without the spot and 0 for one with it.
        lacking += !TutorialManager::Get().Find("CamelRoad");
    });
    Game::LoadGameMode(*VirodaMode::Get());
    Pass(1);
    // Without this, the next check would also pass if the game view had not appeared at all, since
    // nothing would have been counted.
    EXPECT_GT(seen, 0);
    EXPECT_EQ(lacking, 0);
}

// A player who is never away for the 25200 seconds (seven hours) asked for still gets his story
// once a whole day has gone by since the scenario began to wait.
TEST_F(ScenarioStepsTest, ADayWithoutANightHasAMorningToo) {
    const auto gems = [] { return Data(Currency::Gems)->Amount().Get().AsInt(); };
    const int before = gems();
    // Returns the handle so that the later cases can reach the scenario's entity and change the
    // date stored on it.
    const auto await = [this] {
        return Begin(R"({ class: "WaitOfflineTrigger", offlineSeconds: 25200 })",
                     R"({ class: "GrantRewardStep", rewardInfo: ["Gems", 7], silent: true })");
    };
    await();
    // Five absences of six hours, none of them long enough alone. The totals are 6, 12, 18, 24 and
    // 30 hours, so the gift is due at 24. At 30 the amount must still be 7, because the one
    // scenario has given what it had.
    for (int hours = 6; hours <= 30; hours += 6) {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        host.Sleep(6 * 3600);
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(20);
        EXPECT_EQ(gems(), before + (hours < 24 ? 0 : 7)) << hours;
    }
    // A default date stands for a save that holds no start of the wait. The gift then comes with
    // the restart, bringing the sum to 7 + 7 = 14. GetOrAddComponent makes this work whether or
    // not the scenario has already put the component there.
    await()->GetEntity().GetOrAddComponent<DateTimeComponent>().dateTime = DateTime();
    Restart();
    EXPECT_EQ(gems(), before + 14) << "an older save doesn't say how long it has waited";
    // The start is put 40 seconds short of 24 hours ago. The day is therefore not yet full right
    // after the restart, and becomes full while the game is running, with no absence to set the
    // trigger off.
    await()->GetEntity().GetOrAddComponent<DateTimeComponent>().dateTime =
        ServerTimeController::Now() - TimeSpan::FromHours(24) + TimeSpan::FromSeconds(40);
    Restart();
    EXPECT_EQ(gems(), before + 14);
    Pass(30);
    EXPECT_EQ(gems(), before + 21) << "the day has passed while he was there";
}

// With hours given, a lull trigger also looks at how long ago the last story was told, and this
// has to survive restarts.
TEST_F(ScenarioStepsTest, WhatFillsQuietDaysWaitsForOne) {
    const auto gems = [] { return Data(Currency::Gems)->Amount().Get().AsInt(); };
    const int before = gems();
    // A scenario without steps is over at once, yet it counts as a story told. It sets the point
    // from which the 30 hours below are measured.
    Play("");
    Begin(R"({ class: "LullTrigger", seconds: 1, hours: 30 })",
          R"({ class: "GrantRewardStep", rewardInfo: ["Gems", 7], silent: true })");
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    host.Sleep(20 * 3600);
    Restart();
    // Five seconds are more than the one quiet second asked for, so what still holds the story
    // back here is the 20 hours being fewer than 30.
    Pass(5);
    EXPECT_EQ(gems(), before) << "something was told yesterday";
    // 20 + 11 = 31 hours since the last story, which passes the 30.
    host.Sleep(11 * 3600);
    Restart();
    Pass(5);
    EXPECT_EQ(gems(), before + 7);
}

// Each waits until something has happened, and not a moment longer.
TEST_F(ScenarioStepsTest, TriggersFireWhenTheirTimeHasCome) {
    const auto quests = QuestsController::Current();
    // Opens a module's screen and closes it again, which is what the dorm trigger listens for. The
    // place decides: closing the screen of Module_Resource_1 must leave the trigger waiting,
    // closing that of Module_Room_1 must fire it.
    const auto look = [this](RefContext place) {
        Open(Screens::ModuleScreen_Built, &Module(place), {.force = true});
        ui.HideUiElement(Screens::ModuleScreen_Built);
    };
    // The test runs in the first session, so of two scenarios that differ in the number alone, one
    // ends and the other goes on waiting.
    const auto today = Begin(R"({ class: "SessionNumberTrigger", sessionNumber: 1 })");
    const auto nextTime = Begin(R"({ class: "SessionNumberTrigger", sessionNumber: 2 })");
    Pass(0.2);
    EXPECT_FALSE(today);
    EXPECT_TRUE(nextTime);
    // For each trigger, "almost" does something close that must not fire it, and "now" does what
    // must. For example, 2 shards and then 1 more make the 3 asked for, and 21:00 and 22:00 lie on
    // either side of 21:30. The range from 23:00 to 6:00 runs over midnight, so its finish is
    // smaller than its start.
    const struct {
        const char* trigger;
        std::function<void()> almost, now;
    } all[] = {
        {R"({ class: "ModuleLevelTrigger", module: "Module_Food", level: 2 })",
         [&] { Module(Places::Module_Food).SetLevel(1); }, [&] { Module(Places::Module_Food).SetLevel(2); }},
        {R"({ class: "ModulePropertyLevelTrigger", module: "Module_Resource_1", level: 3 })",
         [&] { Module(Places::Module_Resource_1).Property0()->Upgrade(); },
         [&] { Module(Places::Module_Resource_1).Property0()->Upgrade(); }},
        {R"({ class: "GameTimeTrigger", time: [21, 30] })", [] { Clock().SetTime(TimeSpan(0, 21, 0, 0)); },
         [] { Clock().SetTime(TimeSpan(0, 22, 0, 0)); }},
        {R"({ class: "GameTimeRangeTrigger", startTime: [23, 0], finishTime: [6, 0] })",
         [] { Clock().SetTime(TimeSpan(0, 22, 30, 0)); }, [] { Clock().SetTime(TimeSpan(0, 23, 30, 0)); }},
        {R"({ class: "ResourceCollectedTrigger", card: "CenterResource2" })",
         [] { Give(Currency::CenterResource1, 5); }, [] { Give(Currency::CenterResource2, 5); }},
        {R"({ class: "HeroShardsCountTrigger", hero: "Cook", shardsCount: 3 })",
         [] { ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Cook)->AddShards(2, {}); },
         [] { ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Cook)->AddShards(1, {}); }},
        {R"({ class: "QuestCompletedTrigger", quest: "C1_Workbench" })",
         [&] {
             // Takes a quest with a different name, so the message is of the right kind but about
             // the wrong quest. A trigger that ignored its quest field would fire here.
             Message::Publish(QuestClaimedMessage{
                 quests->Quests().GetQuest([](const Quest& quest) { return quest.Info().Name() != "C1_Workbench"; })});
         },
         [&] {
             Message::Publish(QuestClaimedMessage{
                 quests->Quests().GetQuest([](const Quest& quest) { return quest.Info().Name() == "C1_Workbench"; })});
         }},
        {R"({ class: "WaitForShowScreenTrigger", type: "Quests" })",
         [&] {
             // A different screen is opened and closed first, to show that the trigger compares
             // the type and does not fire on whatever screen comes up.
             Open(Screens::Store);
             ui.HideUiElement(Screens::Store);
         },
         [&] { Open(Screens::Quests); }},
        {R"({ class: "QuestShownTrigger", quest: "C1_Workbench" })",
         [&] {
             // As with the claimed quest, the right message about a different quest must leave the
             // trigger waiting.
             Message::Publish(QuestShownMessage{
                 quests->Quests().GetQuest([](const Quest& quest) { return quest.Info().Name() != "C1_Workbench"; })});
         },
         [&] {
             Message::Publish(QuestShownMessage{
                 quests->Quests().GetQuest([](const Quest& quest) { return quest.Info().Name() == "C1_Workbench"; })});
         }},
        {R"("DormScreenClosedTrigger")", [&] { look(Places::Module_Resource_1); },
         [&] { look(Places::Module_Room_1); }},
        {R"({ class: "GameModeTrigger", mode: "Battler" })",
         [] { Message::Publish(LoadGameModeMessage{VirodaMode::Get(), 0}); },
         [] { Message::Publish(LoadGameModeMessage{BattlerMode::Get(), 0}); }},
    };
    // The rows share one city and run in order. The clock rows rely on this: they move from 21:00
    // to 22:00, 22:30 and 23:30, so time does not run backwards between them.
    for (const auto& one : all) {
        const auto scenario = Begin(one.trigger);
        // A scenario that is over before anything has happened would make the rest of the row
        // meaningless, so the test stops here.
        ASSERT_TRUE(scenario) << one.trigger;
        one.almost();
        // Triggers get a few frames to notice a change. The same time is allowed after "almost",
        // so a wrong trigger has as much chance to fire as the right one.
        Pass(0.2);
        EXPECT_TRUE(scenario) << one.trigger;
        one.now();
        Pass(0.2);
        EXPECT_FALSE(scenario) << one.trigger;
    }
}

// Locks on the clock, stopped agents and muted music belong to the scenario that asked for them.
// Ending or disabling it has to give them back, even if its later steps were not reached.
TEST_F(ScenarioStepsTest, TheDayStandsStillUntilTheScenarioIsOver) {
    // Starts before both lock times, so the clock still has to run up to them.
    Clock().SetTime(TimeSpan(0, 17, 0, 0));
    Play(R"({ class: "ToggleLockTimeStep", shouldLock: true, time: [18, 0] })");
    Play(R"({ class: "ToggleLockTimeStep", shouldLock: true, time: [20, 0] })");
    // Long enough for the clock to go from 17:00 to 20:00. If the first lock were still in force,
    // it would stand at 18:00 and the hour below would be wrong.
    Pass(4 * 30);
    EXPECT_TRUE(Clock().IsPaused());
    EXPECT_EQ(Clock().CenterTimeOfDay().Hours(), 20) << "the later lock takes the place of the first";
    Play(R"({ class: "ToggleLockTimeStep", shouldLock: false })");
    EXPECT_FALSE(Clock().IsPaused());

    // NeverTrigger as the last step keeps the scenario open, so that Disable meets it in the
    // middle, with both toggles in effect and no step left that would undo them.
    const auto cutShort = Play(
        R"({ class: "ToggleGameTimeStep", shouldRun: false }, { class: "ToggleAgentsBrainStep", isActive: false },
            "NeverTrigger")");
    EXPECT_TRUE(Clock().IsPaused());
    cutShort->Disable();
    EXPECT_FALSE(Clock().IsPaused());
    EXPECT_FALSE(AgentsController::Current()->Agents()[0]->Brain().ForbidStartingTasks());

    // No group is named here, and it is the music that falls silent, so that is the group the step
    // takes by default.
    const auto silence = Play(R"({ class: "FadeAudioGroupStep", mute: true, fadeTime: 0.1 }, "NeverTrigger")");
    // The fade lasts 0.1 seconds, so after 0.3 the volume has reached its end. The way back is
    // given 1.5 seconds and is checked only against a lower bound.
    Pass(0.3);
    EXPECT_EQ(AudioMixer::Get().Volume("Music"), AudioMixer::Silence);
    silence->Disable();
    Pass(1.5);
    EXPECT_GT(AudioMixer::Get().Volume("Music"), -30) << "who leaves in the middle still hears music";
}

TEST_F(ScenarioStepsTest, NobodyLeavesWhileATalkIsRead) {
    // A reference to the controller's own list, so the loop below sees survivors who arrive while
    // it waits.
    const auto& survivors = AgentsController::Current()->Agents();
    // Waits up to 60 seconds for somebody to arrive, because the lambda below reads the first
    // survivor without checking that there is one.
    for (int i = 0; i < 60 && survivors.Count() < 1; ++i) Pass(1);
    const auto stays = [&survivors] { return survivors[0]->Brain().ForbidStartingTasks(); };
    Play(
        R"({ class: "ToggleGameTimeStep", shouldRun: false }, { class: "ToggleAgentsBrainStep", isActive: false },
            { class: "ShowDialogueStep", dialogue: "TheReasonDialogue" }, "WaitForDialogueStep")");
    // The player takes 50 seconds over a phrase, 150 in all. The clock and the survivor must be
    // held the whole time, which is checked after each tap, the third included.
    for (int phrase = 0; phrase < 3; ++phrase) {
        Pass(50);
        Tap("continueButton");
        EXPECT_TRUE(stays() && Clock().IsPaused()) << phrase;
    }
    // No further tap is made. Within these 62 seconds both holds have to fall away, though the
    // scenario has no step of its own that lifts them.
    Pass(62);
    EXPECT_FALSE(stays() || Clock().IsPaused()) << "he has gone to dinner";
}

TEST_F(ScenarioStepsTest, OneTalkWaitsForTheOther) {
    // The open settings screen holds both talks back, so they are due at the same moment when it
    // closes.
    Open(Screens::Settings);
    for (const char* talk : {"OldRadioDialogue", "LeavingDawnDialogue"})
        Play(std::string(R"({ class: "ShowDialogueStep", dialogue: ")") + talk + R"(" }, "WaitForDialogueStep")");
    Pass(1);
    ui.HideUiElement(Screens::Settings);
    // A set keeps equal names once, so a size of 2 shows that two different talks were heard.
    // Which of them came first is left open.
    std::set<std::string> heard;
    for (int i = 0; i < 2; ++i) {
        Pass(1);
        // Checked with ASSERT because the next line reads the dialogue from the active screen and
        // needs one to be showing.
        ASSERT_TRUE(ui.IsShowing(Screens::Dialogue)) << i;
        heard.insert(ui.GetActiveUiElement(Screens::Dialogue)->Context().Get<Dialogue>()->Name());
        Tap("skipButton");
    }
    EXPECT_EQ(heard.size(), 2u);
    Pass(1);
    EXPECT_FALSE(ui.IsShowing(Screens::Dialogue));
}

// The flag is static and so outlives the game that changed it. A restart within the same process
// has to put it back, or the next game would stay silent about a lost connection.
TEST_F(ScenarioStepsTest, TheNextGameHearsOfALostConnectionAgain) {
    Play(R"({ class: "SetConnectionPopupAvailableStep", available: false })");
    EXPECT_FALSE(NoInternetPopup::available);
    Restart();
    EXPECT_TRUE(NoInternetPopup::available);
}

TEST_F(ScenarioStepsTest, ItGivesWhatIsMissingAndNoMore) {
    Give(Currency::CenterResource2, 30);
    // The first step tops 30 up to 100 by adding 70. The second asks for 50, which is already
    // there, and must take nothing away.
    Play(
        R"({ class: "ValidateResourceAmountStep", currency: "CenterResource2", amount: 100 },
            { class: "ValidateResourceAmountStep", currency: "CenterResource2", amount: 50 })");
    EXPECT_EQ(Data(Currency::CenterResource2)->Amount(), BigNumber(100));
    Play(R"({ class: "GrantRewardStep", rewardInfo: ["Gems", 7] }, { class: "DevToDevTutorialStep", step: 7 })");
    // 50 gems at the start of the test city and the 7 granted make 57.
    EXPECT_EQ(Data(Currency::Gems)->Amount(), BigNumber(57));
    Pass(1);
    EXPECT_TRUE(IsTold("tutorial_step"));
}

// An unfinished scenario begins again from its first step after a restart. Grants must remember
// that they were given, while a step that fills up a missing amount must look afresh each time.
TEST_F(ScenarioStepsTest, HoweverOftenItBeginsItsGiftsComeOnceAndWhatIsMissingEachTime) {
    const auto amount = [](Currency currency) { return Data(currency)->Amount().Get().AsInt(); };
    const int gems = amount(Currency::Gems);
    // The wait separates the two grants, so the first restart falls after the 7 gems and before
    // the 20. NeverTrigger keeps the scenario unfinished, which is what makes it begin again on
    // both restarts.
    Play(
        R"({ class: "GrantRewardStep", rewardInfo: ["Gems", 7] },
            { class: "WaitInRealTimeScenarioStep", realSeconds: 30 },
            { class: "ValidateResourceAmountStep", currency: "CenterResource2", amount: 100 },
            { class: "GrantRewardStep", rewardInfo: ["Gems", 20] }, "NeverTrigger")");
    Restart();
    // The first grant is passed a second time here. Were it not remembered, the sum would be 14.
    EXPECT_EQ(amount(Currency::Gems), gems + 7);
    Pass(20);
    EXPECT_EQ(amount(Currency::Gems), gems + 27) << "what he hadn't got yet still comes";
    // Takes away what the validating step had filled up, so that the second restart finds
    // something missing again.
    Data(Currency::CenterResource2)->Spend(100, CurrencySpendContext::Ignore());
    Restart();
    Pass(20);
    // Both grants have been passed again, and the sum stays 7 + 20 = 27, while the resource spent
    // above is back at 100.
    EXPECT_EQ(amount(Currency::Gems), gems + 27);
    EXPECT_EQ(amount(Currency::CenterResource2), 100);
}

// Each leaves something else than it found.
TEST_F(ScenarioStepsTest, StepsDoWhatTheySay) {
    // Places three things whose tags the steps below refer to. For the lamp, enabledWhenTutorial
    // is false, which turns the flag round: flag: true switches it off, and leaving the flag out
    // switches it on.
    Assets::Get().AddText("marks", R"({ Template: { Marks: { children: {
        Spot: { position: [-2, 0, -24], with: [{ class: "SimpleTutorialObject", tutorialObjectTag: "spot" }] },
        Sign: { position: [0, 1, -20], with: [{ class: "BubbleTutorialObject", tutorialObjectTag: "sign" }] },
        Lamp: { with: [{ class: "ToggleTutorialGameObject", tutorialObjectTag: "lamp", enabledWhenTutorial: false }] },
    } } } })");
    SceneObject& made = Assets::Get().Find<Template>("Marks")->Instantiate(ICenter::Current()->CenterObject());
    made.SetActive(true);
    const SceneObject &spot = *made.FindBelow("Spot"), &lamp = *made.FindBelow("Lamp");
    Pass(0.2);

    const auto& survivors = AgentsController::Current()->Agents();
    // Waits until the city is full, for up to 60 seconds. A newcomer arriving later would change
    // the number of survivors and spoil the row that replaces one of them.
    for (int i = 0; i < 60 && survivors.Count() < AgentsController::Current()->MaxAgents(); ++i) Pass(1);
    // Looks up the first survivor at each call, because ReplaceAgentStep puts somebody else in his
    // place. The handle below keeps the original one for comparison.
    const auto first = [&survivors]() -> VirodaAgentController& { return *survivors[0]; };
    const Handle<VirodaAgentController> eldest = survivors[0];
    const int count = survivors.Count();
    auto& camera = ServicesRegistry::Get<ICameraController>()->Movement();
    auto& cycle = *ServicesRegistry::Get<IGameCycle>();
    const DateTime now = TimeSystem::Get().DateTimeNow();
    int sweating = 0;
    Lifetime life;
    // Counts the messages by which sweaty faces are announced. The subscription lasts as long as
    // "life", that is, to the end of the test.
    Message::Receive<SweatyFaceMessage>().Subscribe(life, [&sweating] { ++sweating; });

    // A row must find its condition false, play its steps and find it true. Many rows come in
    // pairs, where the second undoes the first: the lamp goes off and on, a survivor is tired by 5
    // and rested by -1. SetCurrencyCount adds in spite of its name: 50 gems and 21 make the 71 it
    // is checked against.
    const struct {
        const char* steps;
        std::function<bool()> isDone;
        // The default is an empty lambda and not an empty function, because calling an empty
        // std::function throws.
        std::function<void()> before = [] {};
        // How long the effect may take. Rows that leave it at 0 expect it practically at once,
        // while a fade of 0.3 seconds, for instance, is given 0.5.
        double seconds = 0;
    } all[] = {
        // people
        {R"({ class: "SetAgentStatStep", stat: "Food", value: 12, shouldComplain: true })",
         [&] { return first().Stat(StatType::Food).Value() == 12.f && first().Stat(StatType::Food).IsComplaining(); }},
        {R"("DehydrateAgentsStep")", [&] { return first().Hydration().IsDehydrated(); },
         [&] { first().Hydration().SetHydrated(now, now + TimeSpan::FromHours(2), TimeSpan::FromHours(1)); }},
        {R"({ class: "SetAgentsTiredStep", infos: [[5, 0]] })", [&] { return first().IsTired().Get(); }},
        {R"({ class: "SetAgentsTiredStep", infos: [[-1, 0]] })", [&] { return !first().IsTired(); }},
        {R"({ class: "TeleportAgentsStep", infos: [["spot", 0], ["spot", 99]] })",
         [&] { return Distance(first().GameObject()->Position(), spot.Position()) < 0.1f; }},
        {R"({ class: "FocusOnAgentStep", duration: 1 })",
         [&] { return Distance(camera.Owner().Position(), first().GameObject()->Position()) < 3; },
         [&] { camera.Owner().SetPosition({20, 0, 20}); }, 0.9},
        {R"({ class: "ShowSweatyFacesStep", delays: [0, 0.1, 0.2] })", [&] { return sweating >= 2; },
         [&] { sweating = 0; }, 0.5},
        {R"({ class: "ToggleAgentsBrainStep", isActive: false },
            { class: "SetAgentsAnimationStep", infos: [["Happy", 0]] })",
         [&] { return first().Animator()->CurrentState() == NameHash("Happy"); }, [] {}, 0.3},
        {R"({ class: "ToggleAgentsBrainStep", isActive: true })",
         [&] { return !first().Brain().ForbidStartingTasks(); }},
        {R"("ReplaceAgentStep")", [&] { return survivors[0] != eldest && survivors.Count() == count; }, [] {}, 1},
        // what is seen and heard
        {R"({ class: "SetCameraAngleStep", eulers: [0, 33, 0] })",
         [&] { return std::abs(camera.Owner().LocalRotation().EulerAngles().y - 33) < 0.1f; }},
        {R"({ class: "ToggleGameObjectStep", tag: "lamp", flag: true })", [&] { return !lamp.IsActive(); }},
        {R"({ class: "ToggleGameObjectStep", tag: "lamp" })", [&] { return lamp.IsActive(); }},
        {R"({ class: "FadeAudioGroupStep", groupId: "Music", mute: true, fadeTime: 0.3 })",
         [] { return AudioMixer::Get().Volume("Music") == AudioMixer::Silence; }, [] {}, 0.5},
        {R"({ class: "FadeAudioGroupStep", groupId: "Music", fadeTime: 0.3 })",
         [] { return AudioMixer::Get().Volume("Music") > -30; }, [] {}, 0.5},
        {R"({ class: "SetBackgroundMusicStep", type: "Aggressive" })",
         [] { return ServicesRegistry::Get<BackgroundMusicController>()->Type() == MusicType::Aggressive; }},
        {R"({ class: "ShowMessageStep", message: "{guide.battle}" })",
         [&] { return ui.IsShowing(Screens::TutorialMessageScreen); }, [] {}, 0.5},
        {R"({ class: "HideUiStep", uiElementType: "TutorialMessageScreen" })",
         [&] { return !ui.IsShowing(Screens::TutorialMessageScreen); }, [] {}, 0.5},
        {R"({ class: "ShowBubbleStep", tutorialObjectTag: "sign", message: "{rocket.2}" })",
         [] { return CanRead("I can't hear a thing"); }, [] {}, 1},
        {R"({ class: "HideBubbleStep", tutorialObjectTag: "sign" })", [] { return !CanRead("I can't hear a thing"); },
         [] {}, 1},
        // the game around it
        {R"("SetTutorialBattleStep")", [] { return BattlerMode::Get()->isTutorial; }},
        {R"("SetTutorialArenaStep")", [] { return AdventureMode::Get()->isTutorial; }},
        {R"({ class: "ActivateInAppOffer", config: "pack_losers" })",
         [] { return InAppsController::Current()->GetOffer("pack_losers")->IsActive(); }},
        {R"({ class: "ToggleHeatEffectStep", isActive: false })",
         [] { return !dynamic_cast<UIElementBase*>(ServicesRegistry::Get<IHeatEffectController>())->IsShowing(); }},
        {R"({ class: "ToggleHeatEffectStep" })",
         [] { return dynamic_cast<UIElementBase*>(ServicesRegistry::Get<IHeatEffectController>())->IsShowing(); }},
        {R"("ForbidSaveStep")", [&] { return cycle.IsSaveForbidden(); }},
        {R"("AllowSaveStep")", [&] { return !cycle.IsSaveForbidden(); }},
        {R"("RunTimeStep")", [] { return TimeSystem::Get().TimeIsRunning(); }, [] { TimeSystem::Get().PauseTime(); }},
        {R"({ class: "ToggleTouchGestures", isActive: false })", [] { return !Input::Get().gestures.isOn; }},
        {R"({ class: "ToggleTouchGestures", isActive: true })", [] { return Input::Get().gestures.isOn; }},
        {R"({ class: "SetConnectionPopupAvailableStep", available: false })",
         [] { return !NoInternetPopup::available; }, [] { NoInternetPopup::available = true; }},
        {R"({ class: "SetConnectionPopupAvailableStep", available: true })", [] { return NoInternetPopup::available; }},
        {R"({ class: "ToggleAdsFeaturesActive", isActive: false })",
         [] { return !AdsOfferController::Current()->adsFeaturesActive; }},
        {R"({ class: "ToggleAdsFeaturesActive", isActive: true })",
         [] { return AdsOfferController::Current()->adsFeaturesActive.Get(); }},
        {R"("GenerateAdOfferStep")", [] { return AdsOfferController::Current()->Offer().Get() != nullptr; }},
        {R"({ class: "SetCurrencyCount", Currency: "Gems", Count: 21 })",
         [] { return Data(Currency::Gems)->Amount() >= BigNumber(71); }},
    };
    // The rows are not independent. Moving or removing one can leave the next without the state it
    // is meant to change, which the first check below then reports.
    for (const auto& one : all) {
        one.before();
        // Without this, a step that does nothing would pass whenever the city happened to be in
        // the wanted state already.
        EXPECT_FALSE(one.isDone()) << one.steps;
        Play(one.steps);
        Pass(one.seconds);
        EXPECT_TRUE(one.isDone()) << one.steps;
    }
}

// The zoom that a story gives back is the one the player chose last with the wheel. Zooms set by
// code do not count as his choice, nor does scrolling over the interface.
TEST_F(ScenarioStepsTest, TheStoryGivesThePlayerHisOwnZoomBack) {
    CameraZoomController& zoom = ServicesRegistry::Get<ICameraController>()->Zoom();
    // Sets a zoom of 25 as a story would, plays the restoring step and returns where the camera
    // has come to rest after two seconds.
    const auto afterTheStory = [&] {
        zoom.SetZoom(25);
        Play(R"("RestorePerfectZoomStep")");
        Pass(2);
        return zoom.CurrentZoom();
    };
    // The pointer has to be moved before the wheel turns, since its position decides whether the
    // city or the interface gets the scrolling. The centre of the time panel stands for the
    // interface, the point (500, 1000) for the city.
    const auto wheel = [&](float notches, bool isOverUI) {
        const Vector2 panel = Screen::Get().ToPixel(Find("timePanel")->Rect()->WorldRect().Center());
        Input::Get().PointerMove(isOverUI ? panel : Vector2{500, 1000});
        Input::Get().Wheel(notches);
        Pass(2);
        return zoom.CurrentZoom();
    };
    const float atFirst = zoom.CurrentZoom();
    // The player has not touched the wheel yet, so the zoom he started with is the one to return
    // to.
    EXPECT_FLOAT_EQ(afterTheStory(), atFirst);
    const float chosen = wheel(1, false);
    // If the wheel had changed nothing, the next check could not tell the player's choice from the
    // starting zoom.
    ASSERT_NE(chosen, atFirst);
    EXPECT_FLOAT_EQ(afterTheStory(), chosen);
    // 34 is set by code and then the wheel turns over the panel. Neither may replace the earlier
    // choice, so the result is neither 34 nor the 25 of the story.
    zoom.SetZoom(34);
    wheel(1, true);
    EXPECT_FLOAT_EQ(afterTheStory(), chosen) << "he has only scrolled a list";
    // Fifty notches push the zoom past its range into the elastic part. What is remembered must be
    // the end of the normal range, not the overshoot.
    wheel(-50, false);
    EXPECT_FLOAT_EQ(afterTheStory(), zoom.defaultZoom.y) << "where it sprang back to";
}

// What designers put on things changes for a lesson, and is as before after it.
TEST_F(ScenarioStepsTest, ThingsChangeForALesson) {
    // One thing for each kind of tutorial object, found by its tag. LessonWords and LessonSign are
    // separate templates, used as the sources of the two effects. Changed and normal values differ
    // on purpose: a height of 40 against 10, and a zoom ending at 22 inside the fence against 70
    // outside.
    Assets::Get().AddText("lesson", R"({ Template: {
        LessonWords: { with: ["OverlayEffect"], children: { Words: { with: [{ class: "Label",
            text: "Look here" }] } } },
        LessonSign: { with: ["CanvasEffect"], children: { Words: { with: [{ class: "Label", text: "Look there" }] } } },
        LessonThings: { children: {
            Panel: { size: [100, 100], with: ["Image",
                { class: "AnchoredPositionTutorialObject", tutorialObjectTag: "height", yOffsetTutorial: 40,
                    yOffsetDefault: 10 },
                { class: "SwapSpritesTutorialObject", tutorialObjectTag: "picture", picture: "Panel", tutorial: "🔔",
                    standard: "⭐" },
                { class: "SeparateCanvasTutorialObject", tutorialObjectTag: "top" },
                { class: "AllowedInputTutorialObject", tutorialObjectTag: "allowed", allowed: ["Panel"] },
                { class: "HighlightRectTutorialObject", tutorialObjectTag: "shade",
                    effectInfo: { source: "LessonWords", releaseStrategy: "Manual" } },
            ] },
            Post: { position: [6, 0, -20], with: ["AudioSource",
                { class: "ToggleTutorialObject", tutorialObjectTag: "silent", component: "Post" },
                { class: "CanvasEffectTutorialObject", tutorialObjectTag: "sign",
                    effectInfo: { source: "LessonSign", releaseStrategy: "Manual" } },
                { class: "FocusCameraTutorialObject", tutorialObjectTag: "camera", offset: [1, 0, 0] },
                { class: "ShakeCameraTutorialObject", tutorialObjectTag: "shake", shakeDuration: 0.7 },
            ] },
            Steam: { with: [{ class: "ParticleSystem", rate: 100, playsAtOnce: false },
                { class: "ActionTutorialObject", tutorialObjectTag: "steam", onEnable: [["Steam", "Play"]],
                    onDisable: [["Steam", "Stop"]] }] },
            Near: { position: [-1, 0, -21] }, Far: { position: [1, 0, -19] },
            Fence: { with: [{ class: "CameraBoundsTutorialObject", tutorialObjectTag: "fence", leftBottom: "Near",
                rightTop: "Far",
                defaultZoom: [20, 21], elasticZoom: [19, 22], defaultDefaultZoom: [20, 60],
                    defaultElasticZoom: [15, 70] }] },
            Ball: { with: [{ class: "StartTweenTutorialObject", tutorialObjectTag: "ball", tween: { steps: [
                { tweenComponent: { class: "LocalPositionTweenComponent", target: "Ball", startPosition: [0, 0, 0],
                    targetPosition: [0, 3, 0], duration: 0.1 } }] } }] },
        } },
    } })");
    SceneObject& made = Assets::Get().Find<Template>("LessonThings")->Instantiate(ICenter::Current()->CenterObject());
    made.SetActive(true);
    Pass(0.2);
    const auto thing = [&made](const char* name) -> SceneObject& { return *made.FindBelow(name); };
    auto& camera = *ServicesRegistry::Get<ICameraController>();
    auto& input = *ServicesRegistry::Get<InputController>();
    // Remembered before anything moves the camera, because the shake row measures its distance
    // from here.
    const Vector3 home = camera.Movement().Owner().Position();
    // The conditions describe the changed state alone. The loop expects it to hold while the tag
    // is enabled and to be gone after it is disabled.
    const struct {
        const char* tag;
        std::function<bool()> isChanged;
    } all[] = {
        {"height", [&] { return thing("Panel").Rect()->anchoredPosition.y == 40; }},
        {"picture", [&] { return thing("Panel").Get<Image>()->sprite->Name() == "🔔"; }},
        {"top", [&] { return thing("Panel").Get<Canvas>() != nullptr; }},
        {"allowed", [&] { return input.IsAllowed(&thing("Panel")); }},
        {"shade", [] { return CanRead("Look here"); }},
        {"silent", [&] { return !thing("Post").Get<AudioSource>()->IsEnabled(); }},
        {"sign", [] { return CanRead("Look there"); }},
        {"steam", [&] { return thing("Steam").Get<ParticleSystem>()->IsPlaying(); }},
        {"shake", [&] { return Distance(camera.Movement().Owner().Position(), home) > 0.001f; }},
        {"fence", [&] { return camera.Zoom().MaxZoom() == 22; }},
    };
    for (const auto& one : all) {
        TutorialManager::Get().Enable(one.tag);
        // The shake lasts 0.7 seconds, so it is under way at 0.2. With the 0.5 after Disable, 0.2
        // + 0.5 = 0.7, it has run its time and the camera must be home again.
        Pass(0.2);
        EXPECT_TRUE(one.isChanged()) << one.tag;
        TutorialManager::Get().Disable(one.tag);
        Pass(0.5);
        EXPECT_FALSE(one.isChanged()) << one.tag;
    }
    // The camera move and the ball's tween stand outside the loop because only their effect is
    // checked, not its undoing. Run earlier, the move could leave the camera away from home and
    // upset the shake row.
    TutorialManager::Get().Enable("camera");
    Pass(0.5);
    // The lesson's offset puts the goal one unit beside the post, well inside the allowed distance
    // of 3.
    EXPECT_LT(Distance(camera.Movement().Owner().Position(), thing("Post").Position()), 3);
    TutorialManager::Get().Disable("camera");
    TutorialManager::Get().Enable("ball");
    Pass(0.2);
    // The tween takes 0.1 seconds and has had 0.2, so the ball must rest exactly on its target
    // height.
    EXPECT_EQ(thing("Ball").LocalPosition().y, 3);
}

// Small behaviours that designers put beside them.
TEST_F(ScenarioStepsTest, DancersBellsAndPicturesHelpWithALesson) {
    // The helpers are joined by names inside the template: enabling the tag "dance" calls
    // SetBoolSequence on Row, whose helper sets the flag "battle" on both dancers, and disabling
    // it calls ResetBool.
    Assets::Get().AddText("helpers", R"({ Template: { Helpers: { children: {
        Dancer1: { with: [{ class: "Animator", controller: "Person" }] },
            Dancer2: { with: [{ class: "Animator", controller: "Person" }] },
        Row: { with: [
            { class: "TutorialAnimatorHelperBehaviour", animators: ["Dancer1", "Dancer2"], flag: "battle" },
            { class: "ActionTutorialObject", tutorialObjectTag: "dance", onEnable: [["Row", "SetBoolSequence"]],
                onDisable: [["Row", "ResetBool"]] },
        ] },
        Hand: { with: ["Image", { class: "PointerSkinSelector", image: "Hand", defaultSkin: "👇", ranchSkin: "🐴" }] },
        Layer: { with: ["Canvas", { class: "CanvasDisabler", canvas: "Layer", screen: "Quests" }], children: {
            Chime: { size: [200, 200], with: ["Image", "ObservablePointerClickWithinThresholdTrigger",
                { class: "ClickableClickInputObject", inputObjectTag: "chime", clickCount: 2 }] },
        } },
    } } } })");
    SceneObject& made = Assets::Get().Find<Template>("Helpers")->Instantiate(ICenter::Current()->CenterObject());
    made.SetActive(true);
    Pass(0.1);
    // The flag is read as a number, where 1 means set.
    const auto dances = [&made](const char* dancer) {
        return made.FindBelow(dancer)->Get<Animator>()->GetFloat(NameHash("battle")) == 1;
    };
    TutorialManager::Get().Enable("dance");
    // Checked with no time passing since Enable, which is the moment when the first dancer has
    // started and the second has not. After 0.3 seconds both must be dancing.
    EXPECT_TRUE(dances("Dancer1") && !dances("Dancer2")) << "one after the other";
    Pass(0.3);
    EXPECT_TRUE(dances("Dancer2"));
    TutorialManager::Get().Disable("dance");
    // Unlike the start, the reset is not spread out: both flags are gone in the same moment.
    EXPECT_FALSE(dances("Dancer1") || dances("Dancer2"));
    EXPECT_EQ(made.FindBelow("Hand")->Get<Image>()->sprite->Name(), "👇") << "this is no event";

    // The layer's canvas must be off as soon as the quests screen opens, and has a second to come
    // back after it is closed. Chime sits on this layer, so the taps below come after that.
    const auto* layer = made.FindBelow("Layer")->Get<Canvas>();
    Open(Screens::Quests);
    EXPECT_FALSE(layer->IsEnabled());
    ui.HideUiElement(Screens::Quests);
    Pass(1);
    EXPECT_TRUE(layer->IsEnabled());

    // The chime asks for two clicks. The first tap must leave the lesson waiting and the second
    // must end it.
    const auto lesson = Play(R"({ class: "InteractWithObject", inputObjectTag: "chime" }, "EnableInput")");
    Pass(0.2);
    Tap("Chime");
    EXPECT_TRUE(lesson);
    Tap("Chime");
    Pass(0.2);
    EXPECT_FALSE(lesson);
}

// The player sees who is meant: he stands in the open, and glows.
TEST_F(ScenarioStepsTest, WhoFallsIllForALessonIsSeen) {
    // The place beside the barrel and the hospital are looked up after this, since loading another
    // centre replaces the city they belong to. The 15 seconds let it finish loading.
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(15);
    Module(Places::Module_Hospital).SetLevel(1);
    for (int i = 0; i < 60 && AgentsController::Current()->Count() < 1; ++i) Pass(1);
    // A copy of the list, so the iterator found below stays valid whatever happens to the
    // controller's own list.
    const auto survivors = AgentsController::Current()->Agents().Items();
    const SceneObject& place = TutorialManager::Get().Find("BesideTheBarrel")->Owner();
    // With their brains stopped, the survivors do not walk about by themselves, so whoever stands
    // beside the barrel was put there by the lesson.
    for (const auto& survivor : survivors) survivor->Brain().StopBrain();
    // The first step picks the survivor, and the steps in its branch act on the one it picked.
    // NeverTrigger inside the branch keeps the lesson open, so that the outline can be seen before
    // Disable.
    const auto lesson = Play(
        R"({ class: "ForceHeatstrokeStep", canGetAgentWithHeatstroke: true, ignoreMainStoryCharacters: false,
            continueBranch: [
        "ReapplyHeatstrokeStep", { class: "TeleportContextAgentStep", positionTag: "BesideTheBarrel" },
        { class: "ToggleContextObjectOutline", outlineMaterial: "LessonOutline", active: true }, "NeverTrigger" ] })");
    Pass(0.1);
    // The test does not know whom the step picks, so it looks for the survivor standing within one
    // unit of the place.
    const auto ill = std::ranges::find_if(survivors, [&place](const auto& survivor) {
        return Distance(survivor->GameObject()->Position(), place.Position()) < 1;
    });
    // Must hold before the iterator is used, as the end of the list cannot be dereferenced.
    ASSERT_NE(ill, survivors.end());
    EXPECT_TRUE((*ill)->Heatstroke().IsHeatstroke());
    const FigureModel& figure = *(*ill)->GameObject()->GetHereOrBelow<FigureModel>();
    EXPECT_GT(figure.Number("_OutlineWidth"), 0);
    lesson->Disable();
    // No step switches the outline off, so it has to go with the lesson itself.
    EXPECT_EQ(figure.Number("_OutlineWidth"), 0);
}

// They hold a scenario up, and nothing else does.
TEST_F(ScenarioStepsTest, StepsWaitForWhatThePlayerDoes) {
    const auto& survivors = AgentsController::Current()->Agents();
    const QuestSystem& quests = QuestsController::Current()->Quests();
    // Two channels, so that a message on Horn can show that the step listens to Bell alone.
    Assets::Get().AddText("bell", "{ Channel: { Bell: {}, Horn: {} } }");
    CenterTravelTruckController& truck = *CenterTravelTruckController::Current();
    // Hands over exactly the price of the next level, so each upgrade is paid for whatever it
    // costs. A failed ASSERT leaves this lambda, not the whole test.
    const auto upgradeTruck = [&truck] {
        Give(Currency::Gears, truck.NextUpgradeCost());
        ASSERT_TRUE(truck.TryUpgrade());
        truck.OnAfterUpgrade();
    };
    const auto ring = [](const char* channel) { Assets::Get().Find<Channel>(channel)->Send(EmptyContextMessage()); };
    // Built like the table of triggers: "almost" must leave the step waiting and "now" must end
    // it. The module rows build on each other, as Module_Food goes to 1, 2 and then 3, where the 3
    // serves as the wrong module for the step that waits for the canteen.
    const struct {
        const char* step;
        std::function<void()> almost, now;
    } all[] = {
        {R"({ class: "WaitForModuleLevel", type: "Module_Food", level: 2 })",
         [] { Module(Places::Module_Food).SetLevel(1); }, [] { Module(Places::Module_Food).SetLevel(2); }},
        {R"({ class: "WaitForModuleBuilt", type: "Module_Canteen" })", [] { Module(Places::Module_Food).SetLevel(3); },
         [] { Module(Places::Module_Canteen).SetLevel(1); }},
        {R"({ class: "UpgradeTruckToMaxLevel", stepsToRepeat: ["StopFocusCamera"] })",
         [&] {
             while (truck.Level() < truck.MaxLevel() - 1) upgradeTruck();
         },
         [&] { upgradeTruck(); }},
        {R"({ class: "WaitForMessageStep", channel: "Bell" })", [&] { ring("Horn"); }, [&] { ring("Bell"); }},
        {R"("WaitForDinnerStep")",
         [&] {
             // One dinner fewer than there are survivors is not enough. The number is taken when
             // the row runs, so it fits however many live in the city.
             Module(Places::Module_Canteen).GetEntity().GetOrAddComponent<CanteenStatus>().dinnersReady =
                 survivors.Count() - 1;
         },
         [&] {
             Module(Places::Module_Canteen).GetEntity().GetOrAddComponent<CanteenStatus>().dinnersReady =
                 survivors.Count();
         }},
        {R"({ class: "QuestCompletedStep", quest: "C1_Workbench" })",
         [&] {
             // Completing a different quest must not end the step, just as with the quest
             // triggers.
             quests.GetQuest([](const Quest& one) { return one.Info().Name() != "C1_Workbench"; })->ForceComplete();
         },
         [&] {
             quests.GetQuest([](const Quest& one) { return one.Info().Name() == "C1_Workbench"; })->ForceComplete();
         }},
        {R"("WaitForNoAgentsTired")", [&] { survivors[0]->ToggleTired(-1); }, [&] { survivors[1]->ToggleTired(-1); }},
    };
    // Both are made tired before the loop, for its last row. There, waking one must leave the step
    // waiting because the other still sleeps, and -1 is the value that ends the tiredness.
    survivors[0]->ToggleTired(50);
    survivors[1]->ToggleTired(50);
    for (const auto& one : all) {
        // The trigger is instant, so a scenario that is still running after this is held up by its
        // step.
        const auto scenario = Play(one.step);
        ASSERT_TRUE(scenario) << one.step;
        one.almost();
        Pass(0.2);
        EXPECT_TRUE(scenario) << one.step;
        one.now();
        Pass(0.2);
        EXPECT_FALSE(scenario) << one.step;
    }
}

// What one step finds on a screen or in the city, the next one lets the player tap.
TEST_F(ScenarioStepsTest, StepsFindWhatThePlayerIsToTap) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(15);
    for (int i = 0; i < 60 && AgentsController::Current()->Count() < 1; ++i) Pass(1);
    // Provisions for the rows below: a water skin to be found in the inventory, water for the
    // roomer to drink, and a totem together with a built module whose slot can take it.
    Give(Currency::WaterSkipSmall, 1);
    Give(Currency::Water, 100);
    TotemsMechanic::Get()->GrantTotem(TotemsMechanic::Get()->GetExistingTotem("SunDisc")->Config(), 1);
    Module(Places::Module_Resource_1).SetLevel(1);
    // A row opens a screen, plays steps that find something on it, and taps it. The finding step
    // comes first in each list, since the steps after it work on what it has found.
    const struct {
        std::function<void()> opens;
        const char *steps, *tap;
    } all[] = {
        {[&] { Open(Screens::ModuleScreen_Built, &Module(Places::Module_Room_1)); },
         R"("FindRoomerPanel", { class: "ToggleRoomerHintStep", active: true, message: "{rocket.2}" },
             "HydrateRoomerStep",
            { class: "ToggleRoomerHintStep" })",
         "drinkButton"},
        {[&] { Open(Screens::InventoryScreen); },
         R"({ class: "FindInventoryItemStep", itemType: "WaterSkipSmall" }, "HighlightContextObject",
             "UnhighlightContextObject",
            "WaitForCurrencyConsumableItemPopup")",
         "reward"},
        {[&] {
             Open(Screens::TotemModulePopup,
                  TotemSlot{TotemsModuleController::Of(Module(Places::Module_Resource_1)), TotemType::TypeA});
         },
         R"("FindTotemPanelState", "TotemPanelButtonStep")", "TotemPanelState"},
        {[&] {
             // The same popup as in the row before, now with the general clicking step in place of
             // the one made for totem panels. Both must accept a tap on the panel that was found.
             Open(Screens::TotemModulePopup,
                  TotemSlot{TotemsModuleController::Of(Module(Places::Module_Resource_1)), TotemType::TypeA});
         },
         R"("FindTotemPanelState", "ClickOnContextObject")", "TotemPanelState"},
    };
    for (const auto& one : all) {
        // The screen has to be open before the steps are played, because they search what is
        // showing.
        one.opens();
        const auto scenario = Play(one.steps);
        Pass(1);
        // Had the scenario ended by itself, the tap would prove nothing.
        ASSERT_TRUE(scenario) << one.steps;
        Tap(one.tap);
        Pass(1);
        EXPECT_FALSE(scenario) << one.steps;
        // Puts input and screens back, so that limits set by one row do not reach the next one's
        // taps.
        Play(R"("EnableInput")");
        ui.HideAllElements();
        Pass(1);
    }

    // Gives the waiting step below the two tagged objects it names, one for the module and one for
    // the skipping.
    Assets::Get().AddText("signs", R"({ Template: { Signs: { with: [
        { class: "SimpleTutorialObject", tutorialObjectTag: "site" },
            { class: "SimpleTutorialObject", tutorialObjectTag: "hurry" },
    ] } } })");
    Assets::Get().Find<Template>("Signs")->Instantiate(ICenter::Current()->CenterObject()).SetActive(true);
    Give(Currency::ConstructionTicketsSmall, 1);
    // A building that takes long, from the moment it is begun until it stands.
    const auto building = Begin(R"({ class: "ModuleForTimeSkipTrigger", skipTime: 1 })",
                                R"("ClickOnContextModule", "EnableInput", "WaitForContextModuleScreenOpenStep",
                                   { class: "WaitForSkippableConstructingModuleBuilt", type: "Module_Canteen",
                                     moduleTutorialObjectTag: "site", skipTutorialObjectTag: "hurry" })");
    // Pays for the construction. Without enough of the resource it might not start, which the
    // ASSERT below would report.
    Give(Currency::CenterResource1, 5000);
    Module(Places::Module_Canteen).TryStartConstruction();
    ASSERT_TRUE(Module(Places::Module_Canteen).IsConstructing());
    Pass(1);
    // Answers the step that waits for a click on the module. The screen it opens is the one for
    // modules not yet built, and the scenario then goes on waiting for the canteen to stand.
    Tap("Canteen");
    EXPECT_TRUE(ui.IsShowing(Screens::ModuleScreen_NotBuilt));
    EXPECT_TRUE(building);
    // The building is finished directly, without using the skip, and this must be enough to end
    // the last step.
    Module(Places::Module_Canteen).SetLevel(1);
    Pass(1);
    EXPECT_FALSE(building);
}

// Somebody comes for a scene, walks to his place and goes again.
TEST_F(ScenarioStepsTest, PeopleComeForAScene) {
    Assets::Get().AddText("stage", R"({ Template: { Stage: { children: {
        Door: { position: [-8, 0, -24], with: [{ class: "SimpleTutorialObject", tutorialObjectTag: "door" }] },
        Table: { position: [-2, 0, -24], rotation: [0, 90, 0],
            with: [{ class: "SimpleTutorialObject", tutorialObjectTag: "table" }] },
    } } } })");
    SceneObject& made = Assets::Get().Find<Template>("Stage")->Instantiate(ICenter::Current()->CenterObject());
    made.SetActive(true);
    const Vector3 table = made.FindBelow("Table")->Position();
    Pass(0.2);
    // Guests of a scene live in a dimension of their own, so counting its entities shows them
    // coming and going without the city's survivors getting in the way.
    Dimension& stage = DimensionsUtility::GetDimension(DimensionName::GameTemp);
    const size_t before = stage.GetAllEntities().size();
    const auto scene =
        Play(R"({ class: "SpawnCustomAgentsInContextStep", infos: [["door", "HeroFigure"], ["door", "HeroFigure"]] },
        { class: "MoveAgentsStep", infos: [["table", 1], ["table", 9]], walk: true },
            { class: "WaitInRealTimeScenarioStep", realSeconds: 1 }, "RemoveCustomAgentsFromContextStep")");
    Pass(1);
    ASSERT_EQ(stage.GetAllEntities().size(), before + 2);
    // The last entity is the guest spawned second, who is the one sent to the table.
    const Handle<SceneObject> guest = stage.GetAllEntities().back()->GameObject();
    // Gives him up to 40 * 0.25 = 10 seconds. The scene is tested before the distance, because the
    // guest is removed at its end and could then no longer be asked for his position.
    for (int i = 0; i < 40 && scene && Distance(guest->Position(), table) > 0.05f; ++i) Pass(0.25);
    // A little wider than the limit of the loop, so that stopping just at 0.05 does not fail.
    EXPECT_LT(Distance(guest->Position(), table), 0.06f);
    // Covers the scene's last second of waiting and the removal of the guests.
    Pass(2);
    EXPECT_FALSE(scene);
    EXPECT_EQ(stage.GetAllEntities().size(), before);
}

// The angler stands on the quay for years. For once he comes to hear the news, and then he waits on.
TEST_F(ScenarioStepsTest, SomebodyWhoStandsInTheSceneTakesPartInAScene) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(15);
    // He is part of the city's own scene and not spawned by the test. The reference is used after
    // the scene as well, so he has to outlive it.
    SceneObject& angler = *ICenter::Current()->CenterObject()->FindBelow("Angler2");
    ServicesRegistry::Get<ICameraController>()->Movement().Owner().SetPosition(angler.Position());
    // A copy, because his position changes while he walks.
    const Vector3 home = angler.Position();
    // The spawning step is given the place where he already stands, and takes him into the scene.
    // He walks to the listening place and back before he is released, so the order of the two
    // moves decides where he ends up.
    const auto scene = Play(R"({ class: "SpawnCustomAgentsInContextStep", infos: [["AnglerStands", "QuayAngler"]] },
        { class: "MoveAgentsStep", infos: [["AnglerListens", 0]], walk: true },
        { class: "WaitInRealTimeScenarioStep", realSeconds: 1 },
        { class: "MoveAgentsStep", infos: [["AnglerStands", 0]], walk: true }, "RemoveCustomAgentsFromContextStep")");
    Pass(2);
    // His name can be read while he takes part, and must be gone again when the scene is over.
    EXPECT_TRUE(CanRead("An angler")) << "who is that?";
    float farthest = 0;
    // Runs for up to 100 * 0.25 = 25 seconds, or until the scene ends, and notes how far he has
    // been from home.
    for (int i = 0; i < 100 && scene; ++i) {
        Pass(0.25);
        farthest = std::max(farthest, Distance(angler.Position(), home));
    }
    // The last check compares his place with where he began, which an angler who had not moved
    // would pass too. This one shows that he really went.
    EXPECT_GT(farthest, 4);
    EXPECT_FALSE(scene);
    EXPECT_FALSE(CanRead("An angler"));
    EXPECT_LT(Distance(angler.Position(), home), 0.1f) << "he is still there when the scene is over";
}

// ---- dialogues ----

TEST_F(ScenarioStepsTest, ADialogueWaitsForItsTurnUnlessItIsAwaited) {
    // The same dialogue is started in three ways: as a state that waits its turn, as a task that
    // does not, and as a state whose screens are closed around it.
    const auto* dialogue = Assets::Get().Find<Dialogue>("FirstEveningDialogue");
    Open(Screens::Quests);
    // The quests screen is still open, so the state has to hold the dialogue back until it is
    // closed.
    auto state = SequenceSSM::CreateAndRun({std::make_shared<DialogueState>(dialogue)});
    Pass(1);
    EXPECT_FALSE(ui.IsShowing(Screens::Dialogue));
    ui.HideUiElement(Screens::Quests);
    Pass(1);
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    Input::Get().KeyDown(Key::Escape);
    Pass(1);
    EXPECT_TRUE(ui.IsShowing(Screens::Dialogue)) << "nobody misses it by a slip";
    // Counts as two clicks and so ends the first two sentences. The loop then ends sentences 2, 3
    // and 4, five in all, and the state must not be complete before the last tap.
    DoubleClick("continueButton");  // each click ends a sentence
    for (int phrase = 2; phrase < 5; ++phrase) {
        EXPECT_FALSE(state->IsCompleted()) << phrase;
        Tap("continueButton");
    }
    EXPECT_TRUE(state->IsCompleted());

    Open(Screens::Quests);
    // Unlike the state above, an awaited dialogue appears although the quests screen is open.
    const Task<> heard = PerformDialogue(dialogue);
    Pass(1);
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    EXPECT_FALSE(heard.IsDone());
    Tap("skipButton");
    EXPECT_TRUE(heard.IsDone());

    // Everything is closed when the player leaves. Who waits for a dialogue then must not wait for ever.
    state = SequenceSSM::CreateAndRun({std::make_shared<DialogueState>(dialogue)});
    ui.HideAllElements();
    Pass(1);
    // It ends as failed and not as completed, so whoever waits is released and can still tell that
    // the dialogue was not heard.
    EXPECT_TRUE(state->IsFailed());
}

TEST_F(ScenarioStepsTest, ConditionsAreMadeOfOthers) {
    // The class named in the text decides which condition is made, so the collections below can
    // hold conditions of different kinds, other collections among them.
    const auto isMet = [](const char* condition) {
        std::shared_ptr<ScriptableCondition> made;
        FromJson(Json::Parse(condition), made);
        return ConditionsFacade::Check(*made);
    };
    // An empty collection demands all of its members unless told otherwise, and with none there is
    // nothing that fails. An empty "Or" needs at least one that holds, and has none.
    EXPECT_TRUE(isMet(R"({ class: "ConditionCollection" })"));
    EXPECT_FALSE(isMet(R"({ class: "ConditionCollection", typeCollection: "Or" })"));
    // The test city has index 0, which is less than 1.
    EXPECT_TRUE(isMet(R"({ class: "MinCenterIndexCondition", compareType: "LessThan", centerIndex: 1 })"));
    EXPECT_TRUE(isMet(R"({ class: "AuxiliaryTutorialTypeCondition", requiredScenario: "C5_Prophet" })"))
        << "this city has no prophet";
    // The index condition holds, but the empty "Or" inside does not, and the outer collection
    // needs both.
    EXPECT_FALSE(isMet(R"({ class: "ConditionCollection", conditions: [
        { class: "MinCenterIndexCondition", compareType: "Equal", centerIndex: 0 },
            { class: "ConditionCollection", typeCollection: "Or" }] })"));
    // A kind of condition the facade does not know must raise an error. A silent true or false
    // would pass for a real answer.
    struct RainCondition : ScriptableCondition {};
    EXPECT_THROW(ConditionsFacade::Check(RainCondition()), ArgumentError);
}

}  // namespace dawn

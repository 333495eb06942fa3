/*
 * Follows races against rivals from start to prize, and across visits to other cities, restarts
 * and time away. Most of the tests force a race to start and earn points by publishing the
 * messages that quests would send, then read the player's points and place. Two tests need no
 * running race: one checks the calendar of entries, the other measures the rivals' curves straight
 * from the settings.
 */
#include "framework/scenarios/Unasked.h"
#include "framework/ui/Screens.h"
#include "framework/ui/popups/Bubble.h"
#include "game/app/tests/CalendarTest.h"
#include "game/autopilot/VarnhollowAutopilot.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Places.h"
#include "game/offers/OfferScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/racing/RacingEvent.h"
#include "game/racing/RacingScreenIds.h"

namespace dawn {

// In the second city, in a race for quests.
class RacesTest : public CalendarTest {
protected:
    // Passed to ForceStart to choose the race in which claimed quests score.
    static constexpr int Errands = 1;
    RacesTest() {
        Visit(1);
        // Windows that came up during the visit would cover those of the race.
        ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
        Pass(1);
    }
    static RacingEventController& Races() { return *RacingEventController::Current(); }
    static const RacingEventInstancePtr& Race() { return Races().Instance(); }
    static void Earn(int times) {
        // Any quest will do, as only the message counts. The quest itself is not claimed, so the
        // same one can earn again and again.
        const auto any = QuestsController::Current()->Quests().GetQuest([](const Quest&) { return true; });
        for (int i = 0; i < times; ++i) Message::Publish(QuestClaimedMessage{any});
    }
};

TEST(RaceCalendarTest, AnEntryIsOpenInEachOfItsPeriods) {
    // Open for five hours from ten o'clock on January 2, and again every seven days. The copy is
    // made first and then loses its repetition.
    RacingEventEntry weekly{.startDate = {2024, 1, 2, 10}, .duration = {.hours = 5}, .repeatInterval = {.days = 7}},
        once = weekly;
    once.repeatInterval = {};
    struct Case {
        DateTime now;
        bool weekly, once;
    };
    for (const Case& each : {
             // Both ends are excluded: closed at 10:00:00, open a second later, closed again at
             // 15:00. The weekly entry also counts periods before its start date, so December 26
             // is open for it and not for the single one.
             Case{DateTime(2024, 1, 2, 10), false, false},
             Case{DateTime(2024, 1, 2, 10, 0, 1), true, true},
             Case{DateTime(2024, 1, 2, 15), false, false},
             Case{DateTime(2024, 1, 9, 12), true, false},
             Case{DateTime(2023, 12, 26, 12), true, false},
             Case{DateTime(2024, 1, 10, 12), false, false},
         }) {
        EXPECT_EQ(weekly.IsOpen(each.now), each.weekly);
        EXPECT_EQ(once.IsOpen(each.now), each.once);
    }
}

TEST_F(RacesTest, WhoArrivesFirstWinsAndIsPaidOnce) {
    Races().ForceStart(Errands);
    ASSERT_TRUE(Race());
    const auto race = Race();
    EXPECT_EQ(race->Units().size(), 5u);
    // A claimed quest earns 20 points, so two make 40.
    Earn(2);
    EXPECT_EQ(race->Player().points->AsInt(), 40);
    EXPECT_EQ(race->Player().place, 1);
    Pass(2);
    // Five more would make 140, but the points stop at the finish, which is 60.
    Earn(5);
    EXPECT_EQ(race->Player().points->AsInt(), 60) << "nobody drives beyond the finish line";
    Pass(3);
    ui.HideUiElement(Screens::StashVirodaPopup);  // so many quests have filled it
    Pass(2);
    ASSERT_TRUE(ui.IsShowing(Screens::RacingEventFinishScreen));
    // Counted before the prize is handed over, so that the 30 gems can be told apart from what was
    // there.
    const int gems = Amount(Currency::Gems);
    // A scale of 0 keeps the rewards hidden until the first touch.
    EXPECT_EQ(Find("rewards")->LocalScale().x, 0);
    Input::Get().KeyDown(Key::Enter);
    Pass(2);
    EXPECT_EQ(Find("rewards")->LocalScale().x, 1) << "one touch shows them, the next one takes them home";
    Tap("picture");
    Pass(2);
    EXPECT_FALSE(ui.GetActiveUiElement<Bubble>()) << "also one that meets a prize";
    EXPECT_EQ(Amount(Currency::Gems) - gems, 30);
    EXPECT_FALSE(Race());
    EXPECT_TRUE(Races().IsOnCooldown());
    EXPECT_FALSE(ui.IsShowing(Screens::RacingEventScreen));
    EXPECT_TRUE(IsTold("race_finished"));
    // Ending a race that is already over must not pay a second time.
    Races().FinishEvent();
    EXPECT_EQ(Amount(Currency::Gems) - gems, 30);
}

TEST_F(RacesTest, OneFollowsTheOtherThoughTheProgramStaysOpen) {
    AllowUnasked(true);
    SetTime(DateTime(2026, 3, 3, 9));
    Visit(3);
    for (int race = 0; race < 2; ++race) {
        Pass(10);
        ASSERT_TRUE(Race()) << race;
        Races().FinishEvent();
        // Done twice with time between, so that a window which appears after the first sweep is
        // closed too.
        for (int window = 0; window < 2; ++window) {
            ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
            Pass(1);
        }
        Later(7);
    }
}

TEST_F(RacesTest, WhatIsDoneOverAgainInACompletedCityEarnsNothing) {
    Races().ForceStart(Errands);
    Earn(1);
    Visit(0);
    Earn(2);
    Message::Publish(PropertyUpgradeMessage{});
    // Neither the two quests nor the upgrade in the completed city count, so the 20 from before
    // remain.
    EXPECT_EQ(Race()->Player().points->AsInt(), 20);
    Open(Screens::RacingEventScreen, Race());
    // The gain shown on the race screen has to follow the same rule: nothing to read after the
    // completed city, and "+20" after a quest in the present one.
    EXPECT_FALSE(CanRead("+20"));
    Visit(1);
    Earn(1);
    EXPECT_EQ(Race()->Player().points->AsInt(), 40);
    Open(Screens::RacingEventScreen, Race());
    EXPECT_TRUE(CanRead("+20"));
}

TEST_F(RacesTest, AWinIsNotLostByARestart) {
    Races().ForceStart(Errands);
    // The save is made before the points are earned, so the win itself has to survive in some
    // other way than through this save.
    ServicesRegistry::Get<IGameCycle>()->TrySaveNow();
    Earn(9);  // he has arrived, and the game is closed before he is told
    ASSERT_EQ(Race()->State(), RacingEventState::WaitingForFinish);
    ComeBackAt(Now() + TimeSpan::FromMinutes(25));
    ASSERT_TRUE(Race());
    EXPECT_EQ(Race()->State(), RacingEventState::WaitingForFinish);
    EXPECT_EQ(Race()->Player().place, 1);
}

TEST_F(RacesTest, ARaceGoesOnWhileThePlayerIsAway) {
    Races().ForceStart(Errands);
    Earn(1);
    // The rival's name shows after the return that it is the same race and not a new one.
    const std::string rival = Race()->Units()[1]->Avatar().Name();
    ComeBackAt(Now() + TimeSpan::FromMinutes(10));
    ASSERT_TRUE(Race());
    EXPECT_EQ(Race()->State(), RacingEventState::Active);
    EXPECT_EQ(Race()->Player().points->AsInt(), 20);
    EXPECT_EQ(Race()->Units()[1]->Avatar().Name(), rival);
    // Five hours are enough for the race to end. The player stood still at 20 points, so somebody
    // else has to be first.
    ComeBackAt(Now() + TimeSpan::FromHours(5));
    ASSERT_TRUE(Race());
    EXPECT_EQ(Race()->State(), RacingEventState::WaitingForFinish);
    EXPECT_GT(Race()->Player().place, 1);
}

TEST_F(RacesTest, AConstructionThatEndsWhileThePlayerIsAwayEarnsItsPoints) {
    constexpr int Scaffolds = 0;
    ConstructionController::Get().StartConstruction(Module(Places::Module_Main));
    // Skips all but the last minute: with two hours left, it moves on by 1:59. The end then falls
    // within the five minutes away, after the race has begun.
    ConstructionController::Get().FastForward(
        Module(Places::Module_Main),
        Module(Places::Module_Main).ConstructionTimer()->TimeLeft() - TimeSpan::FromMinutes(1));
    Races().ForceStart(Scaffolds);
    ComeBackAt(Now() + TimeSpan::FromMinutes(5));
    ASSERT_TRUE(Race());
    EXPECT_EQ(Race()->Player().points->AsInt(), 12);
}

// He climbs the season's pass and does the seven days' quests besides.
TEST_F(RacesTest, TheAutomatedPlayerTakesPart) {
    SetTime(DateTime(2026, 3, 7, 9));
    VarnhollowAutopilot player(*Assets::Get().Find<AutopilotConfig>("PatientPlayer"));
    player.Start();
    Visit(3);
    const auto isEachTold = [this] {
        return IsTold("race_milestone_reached") && IsTold("skinable_event_gamble_game") &&
               IsTold("event7d_quest_rewards");
    };
    // Plays on only until the three events have been told, and gives up after 30 rounds.
    for (int minute = 0; minute < 30 && !isEachTold(); ++minute) host.Pass(60, 0.25);
    player.Stop();
    EXPECT_TRUE(isEachTold());
}

TEST_F(RacesTest, NoTwoRivalsHaveOneName) {
    // Names are drawn anew for each race, so one race would prove little. The set drops doubles,
    // and five names must remain for the five racers, the player included.
    for (int i = 0; i < 50; ++i) {
        Races().ForceStart(Errands);
        std::set<std::string> names;
        for (const auto& racer : Race()->Units()) names.insert(racer->Avatar().Name());
        EXPECT_EQ(names.size(), 5u);
        Races().FinishEvent();
    }
}

TEST_F(RacesTest, RivalsAreNeitherAsleepNorTooFast) {
    const auto* settings = Assets::Get().Find<EntityBuilder>("CityRaces")->GetComponent<RacingEventSettings>();
    for (const RacingEventEntry& entry : settings->entries) {
        float best = 0;
        int winners = 0;
        for (const RacingEventBotTemplate& bot : entry.bots) {
            const Curve curve = bot.CurveFor(30 * 60, entry.config->sources);
            const float target = static_cast<float>(entry.config->pointsRequired);
            best = std::max(best, curve.At(1));
            // Adds 1 for a rival who has the full points after three quarters of the time. At most
            // one per race may be that fast.
            winners += curve.At(0.75f) >= target;
            // With a target of 60, each rival must end with at least 7.5 points, and the best of
            // them with at least 30.
            EXPECT_GE(curve.At(1), target / 8) << entry.config->Name() << " " << bot.seed;
        }
        EXPECT_GE(best, static_cast<float>(entry.config->pointsRequired) * 0.5f) << entry.config->Name();
        EXPECT_LE(winners, 1) << entry.config->Name();
    }
}

}  // namespace dawn

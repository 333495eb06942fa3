/*
 * Moves the device's clock a year ahead and back between restarts, and checks that waits, resets,
 * hourly income, clan rewards and daily quests neither stick in the future nor pay twice. Most
 * tests go through StartAt, which swaps the host's time function and then restarts, so that state
 * stamped under one date is read under another. The small lambdas look their services up at every
 * call, because a restart may lie between two calls.
 */
#include "framework/scenarios/Tutorial.h"
#include "game/app/tests/CalendarTest.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/city/Supplies.h"
#include "game/clans/ClanController.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/events/BaseEventController.h"
#include "game/modes/AdventureMode.h"
#include "game/offers/CumulativeAds.h"
#include "game/raids/RaidMechanic.h"
#include "game/server/Leaderboards.h"
#include "game/sevendays/Event7D.h"

namespace dawn {
namespace {

struct WrongClockTest : CalendarTest {
    // Saves the game by the clock as it was, and loads it by this one.
    void StartAt(DateTime time) {
        // Both captures are copies, so the clock goes on running: five real seconds after the call
        // it shows `time` plus five seconds.
        host.device.utcTime = [time, since = RealTime::Now()] {
            return time + TimeSpan::FromSeconds(RealTime::Now() - since);
        };
        Restart();
    }
    // Taken once for each test, so neither moves when the clock is changed. 364 days are 52 whole
    // weeks, which keeps the weekday the same.
    const DateTime today = Now(), ahead = today + TimeSpan::FromDays(364);
};

TEST_F(WrongClockTest, NothingWaitsForTheYearThatItWasAhead) {
    StartAt(ahead);
    Visit(3);
    StartAt(ahead);
    const auto founded = ClanController::Get()->CreateClan("Wolves", "Fox|Red", "Come in.", 1);
    Pass(6);
    ASSERT_TRUE(founded.Result().isValid);
    // Stamps the component with the time of the wrong clock, which lies almost a year ahead once
    // the clock is right again.
    ServicesRegistry::Get<Tutorial>()->GetEntity().GetOrAddComponent<DateTimeComponent>().dateTime = Now();
    Event7DService::Get()->SetShow();
    StartAt(ahead);
    ASSERT_TRUE(Event7DService::Get()->IsEventRunning());

    StartAt(today);
    // Each entry holds the days still left and the most that may be left. Silence is negated, so
    // that one below zero, from a stamp in the future, exceeds the limit of 0.
    const struct {
        const char* what;
        TimeSpan left;
        double mostDays;
    } waits[] = {
        {"new camps", ServicesRegistry::Get<RaidMechanic>()->RefreshTimer().Get()->TimeLeft(), 1},
        {"another clan", ClanController::Get()->CanCreateOrJoinClanIn(), 2},
        {"the videos of a day", CumulativeAdsController::Get()->Data()->timer->TimeLeft(), 7},
        {"small talk", -ServicesRegistry::Get<Tutorial>()->Silence(), 0},
        {"the end of the seven days", Event7DService::Get()->GetTimeLeft(), 10},
    };
    for (const auto& wait : waits) EXPECT_LE(wait.left.TotalDays(), wait.mostDays) << wait.what;
    StartAt(today + TimeSpan::FromDays(1));
    EXPECT_EQ(Event7DService::Get()->GetEventDayIndex(), 1);
    EXPECT_FALSE(Event7DService::Get()->IsShowToday());
}

TEST_F(WrongClockTest, WhatComesByTheCalendarComesWhenItWasDue) {
    Visit(3);
    // The events tell only the time left, so Now() is added to get moments that can be compared
    // across restarts.
    const auto calendar = [] {
        return std::vector{AdventureMode::Get()->ResetTimer()->FinishTime(),
                           Now() + BaseEventController::Find(EventID::Ranch)->TimeLeft(),
                           Now() + BaseEventController::Find(EventID::Bullet)->TimeLeft()};
    };
    const auto due = calendar();
    for (const int days : {15, 30, 364}) {
        StartAt(today + TimeSpan::FromDays(days));
        StartAt(today);
        for (size_t i = 0; i < due.size(); ++i)
            EXPECT_NEAR((calendar()[i] - due[i]).TotalSeconds(), 0, 60) << i << " after " << days;
    }
}

TEST_F(WrongClockTest, WhatComesByTheHourComesFromTheStartAtWhichItIsRightAgain) {
    const auto ofVictories = [] {
        return BattlerMode::Get()->GetEntity().GetExistingController<BattlerOfflineController>();
    };
    const auto water = []() -> SupplyController& {
        Entity& first = VirodaMode::Get()->GetCenter(0)->GetEntity();
        SupplyController& supply = first.GetExistingController<SuppliesController>()->GetSupply(SupplyId::Water);
        // Brings the stock up to the present before anyone reads it.
        supply.UpdateCurrent();
        return supply;
    };
    Visit(1);
    BattlerMode::Get()->SetCurrentBattleIndex(1);
    StartAt(ahead);
    // Empties both stores under the wrong clock, so that what is found later has been made since.
    ofVictories()->Collect(false);
    ASSERT_GT(water().Extrude(water().limit), 0);

    StartAt(today);
    StartAt(today + TimeSpan::FromHours(1));
    // One hour after the right start there must be about 60 minutes of income, and below about one
    // hour's water.
    EXPECT_NEAR((ofVictories()->Income().Get() / ofVictories()->IncomePerMinute(1)).AsFloat(), 60, 2);
    EXPECT_NEAR((water().Current() / water().perHour).AsFloat(), 1, 0.05);
}

TEST_F(WrongClockTest, TheClansEventsOfAWeekPayOnceThoughTheWeekComesBack) {
    const auto takeAll = [] {
        GenericClanEvent& clash = *ClanEventsController::Get()->TryGetClanClashEvent();
        int taken = 0;
        for (; clash.HasRewards(); ++taken) clash.ClaimReward();
        return taken;
    };
    const auto tell = [](int week, int points) {
        ClanEventsController::Get()->ApplyServerResponse({{.eventId = week,
                                                           .type = EClanEventType::Clan,
                                                           .timeToEnd = 1000,
                                                           .counter = "gem_counter",
                                                           .clanValue = points,
                                                           .totalTime = 2000}});
    };
    tell(1, 560);
    EXPECT_EQ(takeAll(), 2);
    // Another week and a restart come between, so the claims of week 1 have to outlast both.
    tell(53, 0);
    Restart();
    tell(1, 560);
    EXPECT_EQ(takeAll(), 0);
    // Exactly the points of the next target, so one more reward is due.
    tell(1, ClanEventsController::Get()->TryGetClanClashEvent()->GetNextPointsTarget());
    EXPECT_EQ(takeAll(), 1) << "the next stage still pays";
}

TEST_F(WrongClockTest, GoingBackBringsNoNewQuestsButTheNextDayDoes) {
    const auto done = [] { return ServicesRegistry::Get<DailyQuestsService>()->Completed(); };
    Visit(2);
    StartAt(ahead);
    auto& daily = *ServicesRegistry::Get<DailyQuestsService>();
    daily.All()[0]->ForceComplete();
    daily.Claim(*daily.All()[0], nullptr);
    Pass(65);
    StartAt(today);
    ASSERT_LT(Now(), ahead);
    Pass(65);
    EXPECT_EQ(done(), 1);
    ComeBackAt(today + TimeSpan::FromDays(1));
    EXPECT_EQ(done(), 0);
}

TEST_F(WrongClockTest, TheServerAtHomeGoesByTheTimeOfTheGame) {
    auto& table = ServerUserController::Get()->MergeLeaderboard();
    const DateTime end = table.ResetTimer().Get()->FinishTime();
    // This clock stands still, three hours past the end of the table, and there is no restart. The
    // finish time must not move on with it.
    host.device.utcTime = [end] { return end + TimeSpan::FromHours(3); };
    Pass(65);
    EXPECT_NEAR((table.ResetTimer().Get()->FinishTime() - end).TotalSeconds(), 0, 5);
}

}  // namespace
}  // namespace dawn

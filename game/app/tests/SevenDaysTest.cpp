/*
 * Plays the seven-day event and checks what quests, milestones and packs give the player. The
 * fixture starts the event on 3 March at 20:00; the tests then move the clock, because days open
 * and the event closes by date. Restart() stands between an action and its check where the result
 * must survive in the save or must not be paid twice.
 */
#include "framework/scenarios/Unasked.h"
#include "game/app/tests/CalendarTest.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/Places.h"
#include "game/screens/sevendays/Event7DScreen.h"
#include "game/sevendays/Event7D.h"
#include "game/sevendays/SevenDaysScreenIds.h"

namespace dawn {

class SevenDaysTest : public CalendarTest {
protected:
    // The clock is set first, so that the event begins on 3 March and the tests can count from
    // there: 4 March is day 1 and 9 March day 6.
    SevenDaysTest() {
        SetTime(DateTime(2026, 3, 3, 20));
        Visit(1);
        Restart();
    }
    static Event7DService& Event() { return *Event7DService::Get(); }
    // Completes the first count quests of a day, counted from 0, and leaves them unclaimed. The
    // day must hold at least count quests.
    static void Finish(int day, int count = 4) {
        for (int i = 0; i < count; ++i) Event().Quests().OfDay(day)[static_cast<size_t>(i)].quest->ForceComplete();
    }
};

TEST_F(SevenDaysTest, EachDayOpensAtMidnightAndTheLastOneStays) {
    ASSERT_TRUE(Event().IsEventRunning());
    struct Case {
        DateTime now;
        int day;
    };
    // Days change at midnight and not 24 hours after the start: 23:59 on 3 March is day 0, a
    // minute later it is day 1. The index stays 6 after 9 March, though 12 March would be 9 by
    // plain counting, and an earlier clock gives 0.
    for (const Case& each : {
             Case{DateTime(2026, 3, 1), 0},  // the clock was set back
             Case{DateTime(2026, 3, 3, 23, 59), 0},
             Case{DateTime(2026, 3, 4), 1},
             Case{DateTime(2026, 3, 9), 6},
             Case{DateTime(2026, 3, 12, 23), 6},
         }) {
        SetTime(each.now);
        EXPECT_EQ(Event().GetEventDayIndex(), each.day);
    }
    Restart();
    EXPECT_TRUE(Event().IsEventRunning());
    // Passing the end date does not by itself stop the event in a running game; the Restart()
    // below does, while the one on 12 March at 23:00 left it running.
    SetTime(DateTime(2026, 3, 13));
    EXPECT_TRUE(Event().IsEventRunning()) << "nobody is thrown out while he plays";
    Restart();
    EXPECT_EQ(Event().EventStatus(), Event7DStatus::TypeStatus::Finished);
}

TEST_F(SevenDaysTest, MidnightOpensADayBeforeThePlayersEyes) {
    auto& screen = *As<Event7DScreen>(Open(Screens::Event7dScreen, {}, {.force = true}));
    const std::string left = screen.eventTimeLeftText->Text();
    const auto open = [&screen] {
        return std::ranges::count_if(screen.days->Panels(),
                                     [](const auto* day) { return day->Context().template Get<DayOfEvent>().isOpen; });
    };
    EXPECT_EQ(open(), 1);
    SetTime(DateTime(2026, 3, 4, 0, 1));
    Pass(2);
    EXPECT_EQ(open(), 2);
    EXPECT_NE(screen.eventTimeLeftText->Text(), left);
}

TEST_F(SevenDaysTest, QuestsPayAllTheyPromiseOnce) {
    Finish(0);
    Finish(1, 1);
    // The argument is the last day that counts: 0 gives the four quests of the first day, and 99,
    // beyond the last day, gives 4 + 1 = 5.
    EXPECT_EQ(Event().Quests().GetAwaitingForTheClaim(0), 4);
    EXPECT_EQ(Event().Quests().GetAwaitingForTheClaim(99), 5);
    const int nitro = Amount(Currency::NitraSkipSmall);
    const auto dinners = Event().Quests().OfDay(0)[0].quest;
    dinners->Claim();
    dinners->Claim();
    EXPECT_EQ(Amount(Currency::Event7dLike), 5);
    EXPECT_EQ(Amount(Currency::NitraSkipSmall) - nitro, 1);
    Restart();
    EXPECT_EQ(Event().Quests().OfDay(0)[0].quest->State(), QuestState::RewardTaken);
    EXPECT_EQ(Event().Quests().OfDay(0)[0].quest->CurrentValue(), BigNumber(10));

    // 5 likes from the quest and 50 more make 55, enough for two milestones. Claiming one leaves
    // the other and spends no likes, so 55 are still there after the restart.
    Data(Currency::Event7dLike)->Add(50);
    EXPECT_EQ(Event().Milestones()->UnclaimedRewards(), 2);
    Event().Milestones()->Rewards()[0]->Claim();
    EXPECT_EQ(Event().Milestones()->UnclaimedRewards(), 1);
    EXPECT_TRUE(IsTold("event7d_quest_rewards"));
    Restart();
    EXPECT_EQ(Event().Milestones()->UnclaimedRewards(), 1);
    EXPECT_EQ(Amount(Currency::Event7dLike), 55);
}

TEST_F(SevenDaysTest, AConstructionThatEndsWhileThePlayerIsAwayCountsOnce) {
    const auto counted = [] {
        const auto& quests = Event().Quests().OfDay(1);
        const auto found =
            std::ranges::find(quests, "Day2_Builders", [](auto& one) { return one.quest->Info().Name(); });
        return found->quest->CurrentValue()->AsInt();
    };
    ConstructionController::Get().StartConstruction(Module(Places::Module_Main));
    for (int visit = 0; visit < 2; ++visit) {
        // The first return finds the construction ended and counts it; the second, 12 hours later,
        // must not count it again.
        ComeBackAt(Now() + TimeSpan::FromHours(12));
        EXPECT_EQ(counted(), 1);
    }
}

TEST_F(SevenDaysTest, DevelopersCanBeginThemAnew) {
    Finish(0);
    Event().Quests().OfDay(0)[0].quest->Claim();
    Data(Currency::Event7dLike)->Add(50);
    const PackConfig& pack = *Event().PacksConfig()[0]->packs[0];
    Event().Packs().ProcessPurchase(pack);
    // Reset() has to clear the claimed quest, the bought pack and the likes, and it leaves the
    // event stopped until Run().
    Event().Reset();
    EXPECT_EQ(Event().EventStatus(), Event7DStatus::TypeStatus::None);
    Event().Run();
    ASSERT_FALSE(Event().Quests().OfDay(0).empty());
    EXPECT_NE(Event().Quests().OfDay(0)[0].quest->State(), QuestState::RewardTaken);
    EXPECT_EQ(Event().Packs().PurchasedCount(pack), 0);
    EXPECT_EQ(Amount(Currency::Event7dLike), 0);
    Data(Currency::Event7dLike)->Add(55);
    EXPECT_EQ(Event().Milestones()->UnclaimedRewards(), 2);
}

TEST_F(SevenDaysTest, WhoHasTakenEverythingIsDone) {
    for (int day = 0; day < 7; ++day) {
        Finish(day);
        for (const auto& one : std::vector(Event().Quests().OfDay(day))) one.quest->Claim();
    }
    Restart();
    ASSERT_TRUE(Event().IsEventRunning()) << "there are boxes to open";
    for (const auto& box : Event().Milestones()->Rewards()) box->Claim();
    // Read after the boxes are claimed, so that any gems paid by the end of the event itself would
    // show.
    const int gems = Amount(Currency::Gems);
    Restart();
    EXPECT_FALSE(Event().IsEventRunning());
    EXPECT_EQ(Amount(Currency::Gems), gems) << "the free packs stay on their shelf";
}

TEST_F(SevenDaysTest, WhatWasDoneIsPaidWhenTheyEnd) {
    // 20 likes, which open the first box.
    for (const auto& one : Event().Quests().OfDay(0)) one.quest->SetSavedValue(one.quest->RequiredValue());
    Event().Quests().OfDay(0)[0].quest->Claim();
    Pass(2);
    // Read after the first quest is claimed, so its reward is not in the differences; the three
    // finished but unclaimed quests are left for the end to pay.
    const int gems = Amount(Currency::Gems), nitro = Amount(Currency::NitraSkipSmall);
    host.Sleep(TimeSpan::FromDays(12).TotalSeconds());
    Pass(20);
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    EXPECT_TRUE(CanRead("first days are over"));
    EXPECT_EQ(Event().EventStatus(), Event7DStatus::TypeStatus::Finished);
    EXPECT_EQ(Amount(Currency::Gems) - gems, 5 + 5 + 10 + 20) << "he has also come on two days";
    EXPECT_EQ(Amount(Currency::NitraSkipSmall) - nitro, 1);
    Tap("continueButton");
    Restart();
    EXPECT_EQ(Amount(Currency::Gems) - gems, 40) << "once";
}

TEST_F(SevenDaysTest, APackThatWasPaidForComesAlsoAfterARestart) {
    const int gems = Amount(Currency::Gems);
    InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct("seven_days_1"));
    // No time passes between the purchase and this restart, so a delivery that is still open has
    // to be made by the next start. The second restart must not make it again.
    Restart();
    EXPECT_EQ(Amount(Currency::Gems) - gems, 120);
    EXPECT_EQ(Event().Packs().PurchasedCount(*Event().PacksConfig()[0]->packs[3]), 1);
    Restart();
    EXPECT_EQ(Amount(Currency::Gems) - gems, 120);
}

TEST_F(SevenDaysTest, EachPackKeepsItsOwnPriceWhenAVideoIsPaidOnTheWay) {
    auto& screen = *As<Event7DScreen>(Open(Screens::Event7dScreen, {}, {.force = true}));
    screen.tabs->radioButtons.at(1)->Click();
    ASSERT_EQ(screen.packs->Panels().size(), 4u);
    screen.packs->Panels()[1]->price->adsButton->button->Click();
    Pass(40);
    screen.packs->Panels()[0]->price->freeButton->Click();
    Pass();
    const auto& packs = Event().PacksConfig()[0]->packs;
    // Each panel is judged by the pack in its context and not by its place, so the check holds in
    // whatever order the panels stand after the purchases.
    for (Event7dPackPanel* panel : screen.packs->Panels()) {
        const auto* pack = panel->Context().Get<PackConfig>();
        const bool isTaken = pack == packs[0].Get() || pack == packs[1].Get();
        EXPECT_EQ(panel->progress->Text(), isTaken ? "1/1" : "0/1") << pack->Name();
        EXPECT_EQ(panel->price->priceButton->Owner().IsActive(), pack == packs[2].Get()) << pack->Name();
        EXPECT_EQ(panel->price->purchaseButton->Owner().IsActive(), pack == packs[3].Get()) << pack->Name();
    }
}

TEST_F(SevenDaysTest, TheScreenShowsWhatIsOpen) {
    AllowUnasked(true);
    ComeBackAt(DateTime(2026, 3, 4, 12));
    Pass(10);
    ASSERT_TRUE(ui.IsShowing(Screens::Event7dScreen)) << "by itself, once a day";
    EXPECT_TRUE(CanRead("/2"));
    ui.HideUiElement(Screens::Event7dScreen);
    Restart();
    EXPECT_FALSE(ui.IsShowing(Screens::Event7dScreen));
    Open(Screens::Event7dScreen);
    const int gems = Amount(Currency::Gems);
    Finish(1, 1);
    Pass();
    Tap("claimButton");
    EXPECT_EQ(Amount(Currency::Event7dLike), 5);
    EXPECT_EQ(Amount(Currency::Gems) - gems, 10);
}

}  // namespace dawn

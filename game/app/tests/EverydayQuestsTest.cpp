/*
 * Takes the daily and weekly quests through draws, midnights, restarts and the end of a season,
 * and checks what they count, pay and show. The tests move a simulated clock, let the game run
 * with Pass and look quests up by name, since a draw may or may not bring the one that is wanted.
 * DrawUntilThereIs is therefore the usual first step. A quest has to be looked up again after a
 * draw, a restart or a change of day, because the list may then hold other objects.
 */
#include <set>

#include "game/app/tests/CalendarTest.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/modes/EventsMode.h"
#include "game/modules/Places.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/seasons/BattlePass.h"

namespace dawn {
namespace {

// In the second city, on a Tuesday evening in a season.
struct EverydayQuestsTest : CalendarTest {
    // The clock is set before the visit and the restart, so that the services start up with this
    // date.
    EverydayQuestsTest() {
        SetTime(DateTime(2026, 3, 3, 20));
        Visit(1);
        Restart();
    }
    static PeriodicQuestsService& Daily() { return *ServicesRegistry::Get<DailyQuestsService>(); }
    static PeriodicQuestsService& Weekly() { return *ServicesRegistry::Get<WeeklyQuestsService>(); }
    // Searches the daily and weekly lists alike. Null means that the quest is not drawn at
    // present, which callers use as an answer and not as an error.
    static std::shared_ptr<Quest> Notice(const std::string& name) {
        for (const PeriodicQuestsService* service : AllPeriodicQuests()) {
            for (const auto& quest : service->All()) {
                if (quest->Info().Name() == name) return quest;
            }
        }
        return nullptr;
    }
    // Draws at least once, even if the quest is on the list already, so the caller gets a fresh
    // one: with draws at 0 the name is not looked up, and from 1 on it ends the loop. After 100
    // draws without it the assertion fails.
    void DrawUntilThereIs(PeriodicQuestsService& service, const std::string& name) {
        for (int draws = 0; draws == 0 || (draws < 100 && !Notice(name)); ++draws) service.ResetQuests();
        Pass();
        ASSERT_TRUE(Notice(name));
    }
    // From 3 March 20:00 the clock goes to 23:59:58, and four seconds later it is 00:00:02 on the
    // 4th. The game runs on meanwhile, so the change of day is met without a restart.
    void PlayAcrossMidnight() {
        SetTime(Now().Date() + TimeSpan::FromDays(1) - TimeSpan::FromSeconds(2));
        Pass(4);
    }
};

TEST_F(EverydayQuestsTest, EachDayOnWhichThePlayerIsThereCountsOnce) {
    DrawUntilThereIs(Weekly(), "W_Visits");
    // Gives the count of the weekly quest and that of the seven-day event side by side. Both are
    // looked up at each call, as the restart below replaces the objects.
    const auto days = [] {
        const Quest& ofSeven = *Event7DService::Get()->Quests().OfDay(5)[0].quest;
        return std::pair(Notice("W_Visits")->CurrentValue()->AsInt(), ofSeven.CurrentValue()->AsInt());
    };
    // The event's count is compared with where it stood, while the weekly quest starts at 1
    // because the day of the draw counts.
    const int before = days().second;
    EXPECT_EQ(days().first, 1);
    PlayAcrossMidnight();
    EXPECT_EQ(days(), std::pair(2, before + 1));
    Restart();
    EXPECT_EQ(days(), std::pair(2, before + 1));
    ComeBackAt(Now() + TimeSpan::FromDays(1));  // the machine sleeps across midnight
    EXPECT_EQ(days(), std::pair(3, before + 2));

    // The 9th is a Monday, so a new week begins: Monday makes 1, Saturday the 14th makes 2, and
    // Sunday, reached over midnight, makes 3. The days that were skipped add nothing.
    ComeBackAt(DateTime(2026, 3, 9, 12));
    DrawUntilThereIs(Weekly(), "W_Visits");
    ComeBackAt(DateTime(2026, 3, 14, 12));
    PlayAcrossMidnight();
    // The pointer keeps last week's quest alive over the next midnight, when a lookup by name
    // could give null or the new week's quest.
    const auto lastWeek = Notice("W_Visits");
    PlayAcrossMidnight();
    EXPECT_EQ(lastWeek->CurrentValue()->AsInt(), 3) << "Monday belongs to the next week";
}

// Whoever lists quests asks each for its way, to see whether there is one.
TEST_F(EverydayQuestsTest, OnlyWhoGoesThereIsShownTheDrinks) {
    const QuestInfo& drinks = *Assets::Get().Find<QuestInfo>("D_Drinks");
    // Fetching the action must do nothing by itself. The first check for the pointer would fail if
    // fetching it already started the guidance.
    const Callback<void()> go = drinks.HelperAction();
    Tap("Dormitory");
    Pass(1);
    EXPECT_EQ(Find("pointer"), nullptr);
    ui.HideAllElements();
    Pass(1);
    go();
    Pass(1);
    EXPECT_NE(Find("pointer"), nullptr);
}

TEST_F(EverydayQuestsTest, TheBoardListsNoTaskTwice) {
    for (int day = 0; day < 20; ++day, Daily().ResetQuests()) {
        std::set<std::string> kinds;
        // The set drops equal entries, so its size matches the list's only if no two quests share
        // a UiEntry.
        for (const auto& quest : Daily().All()) kinds.insert(quest->Info().UiEntry());
        EXPECT_EQ(kinds.size(), Daily().All().size());
        EXPECT_EQ(Daily().CurrentQuests().size(), 5u);
        EXPECT_GE(Daily().SpecialQuests().size(), 3u);
    }
}

// On a Monday, when the week's notices are drawn.
TEST_F(EverydayQuestsTest, ANoticeAsksForWhatThisPlayerCanDoInItsTime) {
    // Looks at the list at hand first and draws after each look: drawn(150) sees that list and 149
    // new ones. One draw proves nothing about a quest that is missing, hence the many.
    const auto drawn = [](int times) {
        std::set<std::string> names;
        for (int i = 0; i < times; ++i, Weekly().ResetQuests()) {
            for (const auto& quest : Weekly().All()) names.insert(quest->Info().Name());
        }
        return names;
    };
    Visit(2);
    // One second into Monday, so that the whole week still lies ahead and the quests that need
    // many days can be drawn.
    ComeBackAt(DateTime(2026, 3, 9, 0, 0, 1));
    EXPECT_EQ(Weekly().All().size(), 6u) << "one to spare";
    std::set<std::string> names = drawn(150);
    for (const char* later : {"W_Totems", "W_Runs", "W_Wrecks", "W_Chips"})
        EXPECT_FALSE(names.contains(later)) << later;
    EXPECT_TRUE(names.contains("W_Visits"));

    // The room at level 1 is what lets W_Runs be drawn, while W_Wrecks needs more progress than
    // that.
    Module(Places::Module_Room_3).SetLevel(1);
    names = drawn(150);
    EXPECT_TRUE(names.contains("W_Runs"));
    EXPECT_FALSE(names.contains("W_Wrecks")) << "he has not been through the first of the runs";

    // Saturday at 20:00 leaves 28 hours of the week, too little for quests that were possible on
    // Monday.
    SetTime(DateTime(2026, 3, 14, 20));
    names = drawn(150);
    for (const char* tooLate : {"W_Visits", "W_Runs"}) EXPECT_FALSE(names.contains(tooLate)) << tooLate;
}

// The list that he had is that of the season.
TEST_F(EverydayQuestsTest, WhatWasDoneOnTheLastDayOfASeasonIsPaid) {
    SetTime(DateTime(2026, 3, 21, 12));
    DrawUntilThereIs(Daily(), "S_Dinners");
    Notice("S_Dinners")->SetSavedValue(8);
    int paid = 0;
    Lifetime whileHeComes;
    // The subscription is tied to whileHeComes, which is declared after paid and so is destroyed
    // before the counter that the handler refers to.
    Message::Receive<QuestCompletedAnalyticMessage>().Subscribe(whileHeComes, [&paid](const auto& message) {
        paid += message.Quest->Info().Name() == "S_Dinners" && message.State == QuestState::RewardTaken;
    });
    // The season is over by now, yet the reward must still come, and the restart below must not
    // bring it a second time.
    ComeBackAt(DateTime(2026, 3, 22, 9));
    EXPECT_EQ(ISeason::Current(), SkinableEventType::None);
    EXPECT_EQ(paid, 1);
    Restart();
    EXPECT_EQ(paid, 1);
}

TEST_F(EverydayQuestsTest, ThePlayerReadsWhatNoticesOfTheSeasonHavePaidOvernight) {
    DrawUntilThereIs(Daily(), "S_Dinners");
    Notice("S_Dinners")->SetSavedValue(8);
    const BigNumber tokens = Amount(Currency::EventGamblingToken);
    // Thirteen hours from 20:00 lead to 9:00 on the next day, still within the season. The quest
    // was finished but not claimed, so the change of day has to pay its four tokens.
    host.Sleep(TimeSpan::FromHours(13).TotalSeconds());
    Pass(20);
    EXPECT_EQ(Amount(Currency::EventGamblingToken), tokens + BigNumber(4));
    EXPECT_TRUE(CanRead("Somebody has noticed"));
}

TEST_F(EverydayQuestsTest, WhoPlaysOnWhenASeasonEndsHasNoNoticesOfItAnyMore) {
    SetTime(DateTime(2026, 3, 21, 12));
    Daily().ResetQuests();
    ASSERT_FALSE(Daily().SpecialQuests().empty());
    // Unlike a return after a night away, the season ends here while the game is running, and its
    // quests must go without a restart. The five ordinary ones remain.
    PlayAcrossMidnight();
    EXPECT_EQ(ISeason::Current(), SkinableEventType::None);
    EXPECT_TRUE(Daily().SpecialQuests().empty());
    EXPECT_EQ(Daily().CurrentQuests().size(), 5u);
}

TEST_F(EverydayQuestsTest, WhoHasFinishedThePassIsNotAskedForAnotherLevel) {
    while (Notice("S_Level")) Daily().ResetQuests();  // it would pay, and bring more points
    const auto& levels = BattlePassService::Get()->Model().Get()->Levels();
    // Leaves the player one point short of the last level. If that level needed 1000 and he had
    // 200, he would get 799 and stand at 999.
    Give(Currency::BattlePassPoints, levels.back()->RequiredPoints() - 1 - Amount(Currency::BattlePassPoints));
    DrawUntilThereIs(Daily(), "S_Level");
    EXPECT_EQ(Notice("S_Level")->State(), QuestState::Active);
    Give(Currency::BattlePassPoints, 1);
    EXPECT_EQ(Notice("S_Level")->State(), QuestState::AwaitingForClaim) << "the last level is one, too";
    // With no level left to gain, a freshly drawn quest could not be finished, so it has to come
    // out ready to claim.
    DrawUntilThereIs(Daily(), "S_Level");
    EXPECT_EQ(Notice("S_Level")->State(), QuestState::AwaitingForClaim);
    Notice("S_Level")->Claim();
    Restart();
    EXPECT_EQ(Notice("S_Level")->State(), QuestState::RewardTaken);
}

TEST_F(EverydayQuestsTest, ANoticeThatIsDoneStaysSoUntilItIsDrawnAnew) {
    DrawUntilThereIs(Daily(), "D_Water");
    Notice("D_Water")->SetValue(1);
    Restart();
    EXPECT_EQ(Notice("D_Water")->State(), QuestState::AwaitingForClaim);
    // The saved progress belongs to one draw and not to the name. If it outlived the draw, the
    // restart would bring back the finished state in place of Active.
    DrawUntilThereIs(Daily(), "D_Water");
    Restart();
    EXPECT_EQ(Notice("D_Water")->State(), QuestState::Active);
}

TEST_F(EverydayQuestsTest, AQuestAboutRaidsKnowsHowFarItWasThoughRaidsWakeAfterIt) {
    Visit(2);
    const auto id = [](const char* name) { return QuestID{Assets::Get().Find<QuestInfo>(name)->Id(), 0}; };
    // Status and quest are fetched through lambdas because a restart replaces the controller that
    // holds them.
    const auto status = [] { return &QuestsController::Current()->GetEntity().GetOrAddComponent<QuestsStatus>(); };
    const auto quest = [&] {
        return QuestsController::Current()->Quests().GetQuest([&](auto& one) { return one.ID == id("C3_RaidName"); });
    };
    status()->Complete(id("C3_Raiders"));
    Restart();
    // Nothing has set a value for this quest, so the 1 must be worked out from the game's state
    // after loading.
    EXPECT_EQ(quest()->CurrentValue()->AsInt(), 1);
    status()->SetValue(id("C3_RaidName"), 2);  // all that older saves say of one that is done
    Restart();
    EXPECT_EQ(quest()->State(), QuestState::AwaitingForClaim);
}

TEST_F(EverydayQuestsTest, OnlyWhereATruckWaitsTheLastQuestSpeaksOfIt) {
    for (const bool isEvent : {false, true}) {
        if (isEvent) EventsMode::Get()->CheatLoadEvent(static_cast<int>(EventID::Ranch));
        Pass(10);
        QuestsController::Current()->Quests().CompleteAll();
        Open(Screens::Quests, {}, {.force = true});
        EXPECT_TRUE(CanRead("Every job here is done. "));
        EXPECT_EQ(CanRead("The truck is waiting"), !isEvent);
        // Closed before the next round, so that the event's check does not read the text left from
        // the city.
        ui.HideUiElement(Screens::Quests);
    }
}

}  // namespace
}  // namespace dawn

#include "engine/input/Input.h"
#include "framework/session/IGameCycle.h"
#include "game/app/tests/CityTest.h"
#include "game/events/BaseEventController.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

// In the second city, from where the ranch can be seen.
class EventsTest : public CityTest {
protected:
    EventsTest() {
        VirodaMode::Get()->CheatLoadCenter(1);
        Pass(10);
    }
    static BaseEventController& Ranch() { return *BaseEventController::Find(EventID::Ranch); }
    void WaitUntilItIsOpen() {
        if (Ranch().Status() == EventStatus::Scheduled) host.Sleep(Ranch().TimeLeft().TotalSeconds() + 1);
        Pass(1);
        ASSERT_EQ(Ranch().Status(), EventStatus::ReadyToStart);
    }
    void Enter() {
        EventsMode::Get()->LoadEvent(Ranch().Index());
        Pass(10);
        ASSERT_EQ(BaseEventController::Current(), &Ranch());
    }
    void GoHome() {
        Game::LoadGameMode(*VirodaMode::Get());
        Pass(10);
    }
    // The program ends, and is started again after that time.
    void ComeBackAfter(TimeSpan away) {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        host.Sleep(away.TotalSeconds());
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(15);
        if (ui.IsShowing(UiElementType::WelcomeBack)) Tap("continueButton");
        Pass(5);
    }
    static BigNumber Gems() { return Data(Currency::Gems)->Amount(); }
};

TEST_F(EventsTest, ItIsEarnedInItsCityAndPaidOnceAtHome) {
    WaitUntilItIsOpen();
    Enter();
    EXPECT_EQ(Ranch().Status(), EventStatus::Active);
    Give(Currency::EventCash, 6000);
    Data(Currency::EventCash)->Spend(5000, {});
    EXPECT_EQ(Ranch().MilestonesCompleted(), 2) << "what is spent was earned all the same";
    const DateTime first = Ranch().ActiveEventStartDate();
    GoHome();
    EXPECT_EQ(Ranch().Status(), EventStatus::Active);

    // Not before the next one has begun, and ended.
    ComeBackAfter(TimeSpan::FromDays(30));
    EXPECT_EQ(Ranch().Status(), EventStatus::WaitingForComplete);
    ASSERT_TRUE(ui.IsShowing(UiElementType::EventInfo));
    Input::Get().KeyDown(Key::Escape);
    Pass();
    ASSERT_TRUE(ui.IsShowing(UiElementType::EventInfo)) << "what was earned can't be waved away";

    const BigNumber gems = Gems();
    const Handle<Button> claim = Find("claimButton")->GetHereOrBelow<Button>();
    for (int taps = 0; taps < 2 && claim; ++taps) claim->Click();
    Pass();
    EXPECT_EQ((Gems() - gems).AsInt(), 20);
    EXPECT_EQ(Ranch().EventsCompleted(), 1);
    EXPECT_GT(Ranch().ActiveEventFinishDate(), first + TimeSpan::FromDays(30)) << "those in between are gone";

    ComeBackAfter(TimeSpan::FromMinutes(5));
    EXPECT_EQ((Gems() - gems).AsInt(), 20);
    EXPECT_NE(Ranch().Status(), EventStatus::WaitingForComplete);
    EXPECT_EQ(Ranch().MilestonesCompleted(), 0);
}

TEST_F(EventsTest, NobodyIsPaidForOneThatHeNeverEntered) {
    WaitUntilItIsOpen();
    const DateTime missed = Ranch().ActiveEventStartDate();
    ComeBackAfter(TimeSpan::FromDays(5));
    EXPECT_EQ(Ranch().Status(), EventStatus::Scheduled);
    EXPECT_GT(Ranch().ActiveEventStartDate(), missed);
    EXPECT_EQ(Ranch().EventsCompleted(), 0);
    EXPECT_FALSE(ui.IsShowing(UiElementType::EventInfo));
}

TEST_F(EventsTest, OneThatEndsAroundThePlayerSendsHimHome) {
    WaitUntilItIsOpen();
    Enter();
    host.Sleep(Ranch().TimeLeft().TotalSeconds() - 5);
    Pass(10);
    EXPECT_EQ(Ranch().Status(), EventStatus::WaitingForComplete);
    Tap("homeButton");
    Pass(10);
    EXPECT_EQ(BaseEventController::Current(), nullptr);
    EXPECT_TRUE(ui.IsShowing(UiElementType::EventInfo));
    ASSERT_TRUE(Ranch().Center());
    Tap("claimButton");
    EXPECT_FALSE(Ranch().Center()) << "the next one begins with a new city";
}

}  // namespace dawn

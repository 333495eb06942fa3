#pragma once

#include "framework/session/IGameCycle.h"
#include "game/app/tests/CityTest.h"
#include "game/city/CityScreenIds.h"
#include "game/events/BaseEventController.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

// The base of tests of events that have a city of their own.
class EventCityTest : public CityTest {
protected:
    void GoTo(const BaseEventController& event) {
        EventsMode::Get()->LoadEvent(event.Index());
        Pass(10);
        ASSERT_EQ(BaseEventController::Current(), &event);
    }
    void GoHome() {
        Game::LoadGameMode(*VirodaMode::Get());
        Pass(10);
    }
    // The game is loaded anew: the player is at home.
    void ComeBackAfter(TimeSpan away) {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        host.Sleep(away.TotalSeconds());
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(15);
        if (ui.IsShowing(Screens::WelcomeBack)) Tap("continueButton");
        Pass(5);
        if (!Find("NewsPopup")) return;
        Tap("okButton");  // closes what tells of other things that have ended
        Pass(2);
    }
};

}  // namespace dawn

#pragma once

#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/app/tests/CityTest.h"
#include "game/city/CityScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/purchases/GamePurchases.h"
#include "game/subscriptions/OneTimeSubscriptions.h"

namespace dawn {

// The base of tests of what depends on the date.
class CalendarTest : public CityTest {
protected:
    void Visit(int city) {
        OneTimeSubscriptionService::Get()->isNewSubscriptionAvailable = false;  // it would show itself
        VirodaMode::Get()->CheatLoadCenter(city);
        Pass(15);
        ASSERT_TRUE(ICenter::Current());
    }
    // Ends an absence of the player at that time.
    void ComeBackAt(DateTime time) {
        host.Sleep((time - Now()).TotalSeconds());
        Pass(20);
        if (ui.IsShowing(Screens::WelcomeBack)) Tap("continueButton");
        Pass(2);
    }
    // The player stays: an absence would begin the game anew.
    void Later(double hours) {
        SetTime(Now() + TimeSpan::FromHours(hours));
        Pass();
    }
    void SetTime(DateTime time) {
        host.device.utcTime = [time, since = RealTime::Now()] {
            return time + TimeSpan::FromSeconds(RealTime::Now() - since);
        };
        ServicesRegistry::Get<ServerTimeController>()->SetTime(time);
    }
    static DateTime Now() { return TimeSystem::Get().DateTimeNow(); }
    static int Amount(Currency currency) { return Data(currency)->Amount()->AsInt(); }
    void Buy(const std::string& id) {
        InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct(id), "test");
        Pass(2);
    }
};

}  // namespace dawn

/*
 * Checks which messages are scheduled on the device when the game loses focus, and that none are
 * left once it has it back. Leave plays one such absence and returns the schedule as text, so
 * tests compare whole lists or look for one line.
 */
#include "framework/session/IGameCycle.h"
#include "game/app/tests/CityTest.h"
#include "game/chests/Chests.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/notifications/LocalNotifications.h"

namespace dawn {

class NotificationsTest : public CityTest {
protected:
    // "25 09:00 ..." for each message that the device will show to somebody who leaves at that hour of the 24th.
    std::string Leave(int hour) {
        host.device.utcTime = [hour] { return DateTime(2025, 6, 24, hour); };
        // With no offset, the hour given to Leave is also the local hour that the rule about
        // nights goes by.
        host.device.timeZone = [](DateTime) { return TimeSpan(); };
        Application::Get().SetFocus(false);
        std::string all;
        for (const ScheduledNotification& message : host.outside.notifications.scheduled) {
            all += Format("{0:dd HH:mm} {1}\n", message.time, message.title);
        }
        Application::Get().SetFocus(true);
        EXPECT_TRUE(host.outside.notifications.scheduled.empty());
        return all;
    }
};

TEST_F(NotificationsTest, TheyCallThePlayerBackButNotAtNight) {
    EXPECT_EQ(Leave(14), "25 14:00 Dawn misses you\n27 14:00 Is anybody out there?\n");
    // A day after 22:00 is night, so the 25th at 22:00 becomes the 26th at 09:00; likewise the
    // 27th becomes the 28th.
    EXPECT_EQ(Leave(22), "26 09:00 Dawn misses you\n28 09:00 Is anybody out there?\n");

    ServicesRegistry::Get<IGameCycle>()->DontLoadOnFocus();
    Application::Get().SetFocus(false);
    Application::Get().SetFocus(true);
    EXPECT_EQ(Leave(14), "25 14:00 Dawn misses you\n27 14:00 Is anybody out there?\n") << "once, also after a video";

    auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    chests.Open(*chests.Settings().GetFreeChest(), ChestSource::store);
    // Eight hours after the chest was opened at 14:00, and still on the same day.
    EXPECT_NE(Leave(14).find("24 22:00 A chest is waiting"), std::string::npos);

    Tap("settingsButton");
    Tap("notificationToggle");
    EXPECT_EQ(Leave(14), "");
    EXPECT_TRUE(IsTold("notification_settings"));
}

TEST_F(NotificationsTest, ThePlaceThatHeLeftMissesHimAndAfterABattleHisHome) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(15);
    // He lives in city 1 and is visiting city 0, whose name is Dawn.
    VirodaMode::Get()->LoadCenter(0);
    Pass(15);
    EXPECT_NE(Leave(14).find("Dawn misses you"), std::string::npos);
    Game::LoadGameMode(*BattlerMode::Get());
    Pass(15);
    EXPECT_NE(Leave(14).find("Saltwind misses you"), std::string::npos);
}

}  // namespace dawn

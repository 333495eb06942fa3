#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/services/NotificationCenter.h"

struct DBusConnection;

namespace dawn {

// While the game runs behind other windows, the desktop shows its notifications when their time comes. They vanish when
// the player returns.
class DesktopNotifications {
public:
    explicit DesktopNotifications(NotificationCenterStandIn& center);

private:
    bool IsServed() const;
    void ShowDue();
    void Show(const ScheduledNotification& notification);
    void CloseAll();

    struct Closing {
        void operator()(DBusConnection* connection) const;
    };
    NotificationCenterStandIn& center;
    std::unique_ptr<DBusConnection, Closing> bus;
    std::vector<uint32_t> shown;
    Lifetime life;
};

}  // namespace dawn

#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/system/DateTime.h"
#include "engine/tasks/Script.h"

namespace dawn {

struct NotificationChannel {
    std::string id, name, description;
    int importance = 3;
};

struct ScheduledNotification {
    std::string channel, title, text, smallIcon, largeIcon;
    DateTime time;  // by the device's clock at that time
};

// Messages that the device shows by itself while the player is away.
class INotificationCenter {
public:
    virtual ~INotificationCenter() = default;
    // Whether this device can show messages.
    virtual bool IsAvailable() const = 0;
    virtual bool HasPermission() const = 0;
    // The player may answer at any time. Nobody is told.
    virtual void AskPermission() = 0;
    virtual void Register(NotificationChannel channel) = 0;
    virtual void Schedule(ScheduledNotification notification) = 0;
    // Takes back all notifications, also those that are shown already.
    virtual void CancelAll() = 0;
};

// Shows nothing: what is scheduled can be read, and shown by others when its time comes.
class NotificationCenterStandIn : public INotificationCenter {
public:
    Script<bool> asking{true};  // what the player answers
    bool isAvailable = true;
    std::map<std::string, NotificationChannel> channels;
    std::vector<ScheduledNotification> scheduled;

    bool IsAvailable() const override { return isAvailable; }
    bool HasPermission() const override { return hasPermission; }
    void AskPermission() override {
        asking.Ask(life, [this](bool isAllowed) { hasPermission = isAllowed; });
    }
    void Register(NotificationChannel channel) override { channels[channel.id] = std::move(channel); }
    void Schedule(ScheduledNotification notification) override { scheduled.push_back(std::move(notification)); }
    void CancelAll() override { scheduled.clear(); }

private:
    bool hasPermission = false;
    Lifetime life;
};

}  // namespace dawn

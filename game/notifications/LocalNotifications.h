#pragma once

#include <optional>

#include "engine/content/Asset.h"
#include "engine/services/NotificationCenter.h"
#include "framework/entities/EntityController.h"
#include "framework/localization/LocalizableText.h"

// Messages of the device that call the player back to the game. They are written when he leaves, and taken back when he
// returns.
namespace dawn {

class Types;

// Knows when there is something to say. Content names the kind:
//
//     trigger: { class: "AbsenceFromGameTrigger", numberOfHours: 24 }
class NotificationTrigger : public Object {
public:
    struct Moment {
        DateTime time;
        TokenList tokens;  // for the texts
    };
    // Gives none when there is nothing to tell.
    virtual std::optional<Moment> TryGetMessage(DateTime now) const = 0;
};

class LocalNotificationConfig : public Asset {
public:
    struct MessageVariant {
        LocalizableText title, description;
        void Describe(Fields& fields);
    };

    bool isEnable = true;
    int priority = 0;                             // of two for the same moment, the higher one is sent
    std::vector<MessageVariant> messageVariants;  // one is picked by chance
    std::shared_ptr<NotificationTrigger> trigger;

    void Describe(Fields& fields) override;
};

struct LocalNotificationsSettings : SettingsComponent {
    int startNightHour = 21, endNightHour = 9;
    std::vector<Handle<LocalNotificationConfig>> configs;

    bool IsNight(TimeSpan timeOfDay) const;
    void Describe(Fields& fields) override;
};

struct LocalNotificationsStatus : Component {
    Property<bool> isEnable{true};
    void Save(SaveStream& s) override { s(isEnable); }
};

class LocalNotificationsController : public EntityController {
public:
    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

    // Whether the player would ever see one.
    static bool IsPossible();
    bool IsEnable() const { return status->isEnable; }
    // Turns the messages on or off, as the player chooses.
    void SetEnable(bool isOn);
    void ClearAllNotifications();

private:
    void Authorize();
    void ScheduleAll() const;
    std::vector<std::pair<int, ScheduledNotification>> GetAllMessages() const;

    const LocalNotificationsSettings* settings = nullptr;
    LocalNotificationsStatus* status = nullptr;
};

void RegisterNotifications(Types& types);

}  // namespace dawn

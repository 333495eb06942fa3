/*
 * Plans the device's messages when the player leaves and cancels them when he is back. The game
 * cycle's events drive the controller: leaving runs ScheduleAll, which asks each enabled config's
 * trigger for a moment, shifts it if the player leaves at night, and keeps one message for each
 * time. Triggers only say when and with which tokens; texts, priority and night hours come from
 * the settings. The player's own switch lives in the saved status, and while it is off the
 * controller neither schedules nor cancels.
 */
#include "game/notifications/LocalNotifications.h"

#include <algorithm>

#include "engine/frame/Application.h"
#include "engine/random/Picks.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/session/IGameCycle.h"
#include "game/chests/Chests.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"

namespace dawn {

namespace {

constexpr const char* Channel = "default_channel";

INotificationCenter& DeviceCenter() { return Outside::Get().notifications; }

// Tells that the player hasn't been here for that long.
struct AbsenceFromGameTrigger : NotificationTrigger {
    void Describe(Fields& fields) override { FIELD(numberOfHours, AtLeast(1)); }
    std::optional<Moment> TryGetMessage(DateTime now) const override {
        const VirodaMode* cities = VirodaMode::Get();
        // Tries the current center first, then the home city, and at last a fixed name, so that
        // the text has a city to name in each case.
        const auto* city = As<const ICityStores>(ICenter::Current());
        if (!city && cities) city = As<const ICityStores>(&cities->Home());  // he leaves from a battle
        return Moment{now + TimeSpan::FromHours(numberOfHours), {Tokens::Center(city ? city->Name() : "Quillon")}};
    }
    int numberOfHours = 24;
};

struct FreeChestAvailableTrigger : NotificationTrigger {
    std::optional<Moment> TryGetMessage(DateTime now) const override {
        const auto* chests = ServicesRegistry::Get<ChestMechanicController>();
        const std::shared_ptr<SimpleTimer> timer = chests ? chests->ChestTimer(ChestType::Rare).Get() : nullptr;
        // Fractions are cut off, so with 0.9 seconds left this is 0 and no message is made. A
        // missing controller or timer ends the same way.
        const int seconds = timer ? static_cast<int>(timer->TimeLeft().TotalSeconds()) : 0;
        if (seconds <= 0) return std::nullopt;
        return Moment{now + TimeSpan::FromSeconds(seconds), {}};
    }
};

}  // namespace

// ---- what designers set ----

void LocalNotificationConfig::MessageVariant::Describe(Fields& fields) {
    FIELD(title, Required());
    FIELD(description, Required());
}

void LocalNotificationConfig::Describe(Fields& fields) {
    FIELDS(isEnable, priority);
    FIELD(messageVariants, AtLeast(1));
    FIELD(trigger, Required());
}

void LocalNotificationsSettings::Describe(Fields& fields) {
    FIELD(startNightHour, Between(0, 23));
    FIELD(endNightHour, Between(0, 23));
    FIELDS(configs);
}

bool LocalNotificationsSettings::IsNight(TimeSpan timeOfDay) const {
    const TimeSpan start = TimeSpan::FromHours(startNightHour), end = TimeSpan::FromHours(endNightHour);
    // A night from 21 to 9 passes midnight, so it is enough to be after the start or before the
    // end: 23:00 and 8:00 are night, 12:00 is not. A night from 1 to 6 needs both. The bounds
    // belong to the night, so 9:00 sharp still counts and 9:01 doesn't.
    return start <= end ? start <= timeOfDay && timeOfDay <= end : timeOfDay >= start || timeOfDay <= end;
}

// ---- the controller ----

void LocalNotificationsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<LocalNotificationsSettings>();
    status = &e.GetOrAddComponent<LocalNotificationsStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

Task<bool> LocalNotificationsController::Initialize(CancellationToken) {
    const auto* cycle = ServicesRegistry::Get<IGameCycle>();
    cycle->OnApplicationDisable().Subscribe(UntilDisabled(*entity), [this] { ScheduleAll(); });
    cycle->OnApplicationReturn().Subscribe(UntilDisabled(*entity), [this] { ClearAllNotifications(); });
    // The machine has slept, and the game has begun anew behind another window.
    cycle->OnSessionStart().Subscribe(UntilDisabled(*entity), [this] {
        if (!Application::Get().IsInFront()) ScheduleAll();
    });
    if (IsEnable()) Authorize();
    // Starting the game is a return as well, so messages planned during an earlier run are taken
    // back here.
    ClearAllNotifications();
    return Task<bool>::From(true);
}

bool LocalNotificationsController::IsPossible() { return DeviceCenter().IsAvailable(); }

void LocalNotificationsController::Authorize() {
    if (!DeviceCenter().HasPermission()) DeviceCenter().AskPermission();
    // Registers the channel that GetAllMessages writes into each message.
    DeviceCenter().Register({.id = Channel, .name = "Default Channel", .description = "Generic notifications"});
}

void LocalNotificationsController::SetEnable(bool isOn) {
    status->isEnable = isOn;
    // Initialize skips this when the messages are off, so turning them on may be the first time
    // that permission is asked for.
    if (isOn) Authorize();
    Message::Publish(AnalyticsEvent("notification_settings", {{"context", isOn ? "enabled" : "disabled"}}));
}

void LocalNotificationsController::ClearAllNotifications() {
    if (IsEnable()) DeviceCenter().CancelAll();
}

// He may leave twice without a return in between: through a video, or by closing a window that he has left.
void LocalNotificationsController::ScheduleAll() const {
    if (!IsEnable() || !settings) return;
    // Each call replaces the whole plan. Without this, a second one would add the same messages
    // again.
    DeviceCenter().CancelAll();
    for (const auto& [priority, message] : GetAllMessages()) DeviceCenter().Schedule(message);
}

// The number beside each message is its config's priority. It only settles conflicts within this
// list; ScheduleAll doesn't use it.
std::vector<std::pair<int, ScheduledNotification>> LocalNotificationsController::GetAllMessages() const {
    std::vector<std::pair<int, ScheduledNotification>> all;
    const DateTime now = Device::Get().LocalTime();
    for (const Handle<LocalNotificationConfig>& config : settings->configs) {
        if (!config || !config->isEnable) continue;
        const auto moment = config->trigger->TryGetMessage(now);
        if (!moment) continue;
        // Who goes to bed now is not to be woken.
        DateTime time = moment->time;
        // What counts is the hour of leaving, not that of the message. With a night that ends at
        // 9, someone leaves on Monday at 22:00. A message due in 3 hours, on Tuesday at 1:00,
        // moves to 9:00 that day. One due in 24 hours, on Tuesday at 22:00, would land at 9:00
        // before its own time, so a day is added and it comes on Wednesday at 9:00.
        if (settings->IsNight(now.TimeOfDay())) {
            time = moment->time.Date() + TimeSpan::FromHours(settings->endNightHour);
            if (time < moment->time) time += TimeSpan::FromDays(1);
        }
        // The shift to the end of the night often brings several messages to the very same time.
        // The higher priority wins, and on a tie the config that comes first in the settings
        // stays.
        const auto sameTime = std::ranges::find(all, time, [](const auto& other) { return other.second.time; });
        if (sameTime != all.end() && config->priority <= sameTime->first) continue;

        const auto variant = RandomElement(config->messageVariants);
        std::pair message{config->priority, ScheduledNotification{.channel = Channel,
                                                                  .title = variant.title.Localize(moment->tokens),
                                                                  .text = variant.description.Localize(moment->tokens),
                                                                  .smallIcon = "icon_0",
                                                                  .largeIcon = "icon_1",
                                                                  .time = time}};
        // The iterator is still valid, as nothing was added to the list since the search.
        if (sameTime != all.end()) *sameTime = std::move(message);
        else all.push_back(std::move(message));
    }
    return all;
}

void RegisterNotifications(Types& types) {
    types.Add<LocalNotificationsController>(40003);
    types.Add<LocalNotificationsSettings>(40005);
    types.Add<LocalNotificationsStatus>(40004);
    types.Add<LocalNotificationConfig>();
    types.Add<AbsenceFromGameTrigger>();
    types.Add<FreeChestAvailableTrigger>();
}

}  // namespace dawn

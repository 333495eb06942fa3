/*
 * Passes due notifications from the center to the desktop over a private D-Bus session connection.
 * The constructor finds out whether the notification service can be reached, and only then
 * subscribes to focus changes and the end of frames. At a frame's end, due entries leave
 * center.scheduled and are sent. The ids that come back gather in shown, and when the game comes
 * to the front these are closed and forgotten.
 */
#include "player/desktop/DesktopNotifications.h"

#include <dbus/dbus.h>

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/frame/Application.h"
#include "engine/system/Device.h"

namespace dawn {

namespace {

constexpr const char *Service = "org.freedesktop.Notifications", *Place = "/org/freedesktop/Notifications";
constexpr int LongestWait = 500;  // milliseconds. The game stands still meanwhile

struct Unref {
    void operator()(DBusMessage* message) const { dbus_message_unref(message); }
};
using BusMessage = std::unique_ptr<DBusMessage, Unref>;

BusMessage Question(const char* method) {
    return BusMessage(dbus_message_new_method_call(Service, Place, Service, method));
}

// None when nobody answers in time.
BusMessage Ask(DBusConnection& bus, const BusMessage& question) {
    return BusMessage(dbus_connection_send_with_reply_and_block(&bus, question.get(), LongestWait, nullptr));
}

// Gives an empty list when there is no answer or it holds no array of strings, so callers that
// look for a word simply don't find it.
std::vector<std::string> Texts(const BusMessage& answer) {
    char** texts = nullptr;
    int count = 0;
    if (!answer || !dbus_message_get_args(answer.get(), nullptr, DBUS_TYPE_ARRAY, DBUS_TYPE_STRING, &texts, &count,
                                          DBUS_TYPE_INVALID))
        return {};
    std::vector<std::string> all(texts, texts + count);
    // The vector has its own copies by now; the array belongs to libdbus's allocator and must go
    // back through it.
    dbus_free_string_array(texts);
    return all;
}

// Goes through the original characters once, so an added & is not escaped again: "A < B" becomes
// "A &lt; B".
std::string WithoutMarkup(const std::string& text) {
    std::string safe;
    for (const char c : text) {
        if (c == '&') safe += "&amp;";
        else if (c == '<') safe += "&lt;";
        else if (c == '>') safe += "&gt;";
        else safe += c;
    }
    return safe;
}

}  // namespace

// libdbus wants a private connection closed before its last reference goes.
void DesktopNotifications::Closing::operator()(DBusConnection* connection) const {
    dbus_connection_close(connection);
    dbus_connection_unref(connection);
}

DesktopNotifications::DesktopNotifications(NotificationCenterStandIn& center)
    : center(center), bus(dbus_bus_get_private(DBUS_BUS_SESSION, nullptr)) {
    // Otherwise libdbus ends the whole program when the session bus goes away.
    if (bus) dbus_connection_set_exit_on_disconnect(bus.get(), false);
    center.isAvailable = IsServed();
    // Without subscriptions the methods below never run, so they may use bus without a test for
    // null.
    if (!center.isAvailable) return;
    Application::Get().FocusChanges().Subscribe(life, [this](bool isInFront) {
        if (isInFront) CloseAll();
    });
    Frame::Get().On(FrameStep::End).Subscribe(life, [this] { ShowDue(); });
}

// Some desktops start the service when it is first needed.
bool DesktopNotifications::IsServed() const {
    if (!bus) return false;
    if (dbus_bus_name_has_owner(bus.get(), Service, nullptr)) return true;
    // This goes to the bus itself, as the service isn't running yet.
    const BusMessage question(
        dbus_message_new_method_call(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, DBUS_INTERFACE_DBUS, "ListActivatableNames"));
    return std::ranges::count(Texts(Ask(*bus, question)), Service) > 0;
}

void DesktopNotifications::ShowDue() {
    // While the game is in front nothing is taken out, so what falls due then stays in the list.
    if (center.scheduled.empty() || Application::Get().IsInFront()) return;
    const DateTime now = Device::Get().LocalTime();
    std::vector<ScheduledNotification> due;
    // Entries leave the list before they are sent, so each is tried once, even if the desktop
    // doesn't answer.
    std::erase_if(center.scheduled, [&](const ScheduledNotification& one) {
        if (one.time > now) return false;
        due.push_back(one);
        return true;
    });
    for (const ScheduledNotification& one : due) Show(one);
}

void DesktopNotifications::Show(const ScheduledNotification& notification) {
    // Only a desktop that reads markup gets escaped text; another would show "&amp;" literally.
    const bool hasMarkup = std::ranges::count(Texts(Ask(*bus, Question("GetCapabilities"))), "body-markup") > 0;
    const std::string body = hasMarkup ? WithoutMarkup(notification.text) : notification.text;
    const char *program = "Dawn", *icon = "", *title = notification.title.c_str(), *text = body.c_str();
    const char** actions = nullptr;
    const dbus_uint32_t replaced = 0;
    const dbus_int32_t usualTime = -1;
    const BusMessage question = Question("Notify");
    dbus_message_append_args(question.get(), DBUS_TYPE_STRING, &program, DBUS_TYPE_UINT32, &replaced, DBUS_TYPE_STRING,
                             &icon, DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &text, DBUS_TYPE_ARRAY,
                             DBUS_TYPE_STRING, &actions, 0, DBUS_TYPE_INVALID);
    // The hints are an empty dictionary, which dbus_message_append_args can't write. They must
    // stand between the actions and the time.
    DBusMessageIter end, hints;
    dbus_message_iter_init_append(question.get(), &end);
    dbus_message_iter_open_container(&end, DBUS_TYPE_ARRAY, "{sv}", &hints);
    dbus_message_iter_close_container(&end, &hints);
    dbus_message_iter_append_basic(&end, DBUS_TYPE_INT32, &usualTime);

    const BusMessage answer = Ask(*bus, question);
    dbus_uint32_t id = 0;
    // Without an id, CloseAll can't take the notification back.
    if (answer && dbus_message_get_args(answer.get(), nullptr, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID))
        shown.push_back(id);
    else LogWarning("The desktop has not answered whether it shows a notification");
}

void DesktopNotifications::CloseAll() {
    for (const dbus_uint32_t id : std::exchange(shown, {})) {
        const BusMessage order = Question("CloseNotification");
        dbus_message_append_args(order.get(), DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
        dbus_message_set_no_reply(order.get(), true);
        dbus_connection_send(bus.get(), order.get(), nullptr);
    }
    // Sending only queues the orders; this writes them out now.
    dbus_connection_flush(bus.get());
}

}  // namespace dawn

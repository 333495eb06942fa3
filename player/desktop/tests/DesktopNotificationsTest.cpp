/*
 * Tests desktop notifications against a private D-Bus daemon, on which Desktop plays the
 * notification service. Its constructor starts the daemon and points the session address to it, so
 * a Desktop must exist before DesktopNotifications connects. After Serve, a thread answers calls
 * and notes them in a text that the test takes with Told; a mutex guards that text.
 */
#include "player/desktop/DesktopNotifications.h"

#include <dbus/dbus.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <thread>

#include "engine/frame/Application.h"
#include "engine/host/Host.h"

namespace dawn {

namespace {

// A desktop of its own: a message bus, and on it somebody who notes what he should show.
class Desktop {
public:
    Desktop() {
        std::array<char, 512> line{};
        // Without what is installed on this machine, which the bus would start when asked for it.
        const std::string settings = testing::TempDir() + "bus.conf";
        std::ofstream(settings) << "<busconfig><type>session</type><listen>unix:tmpdir=/tmp</listen>"
                                   "<policy context=\"default\"><allow send_destination=\"*\" eavesdrop=\"true\"/>"
                                   "<allow eavesdrop=\"true\"/><allow own=\"*\"/></policy></busconfig>";
        // With --fork the command ends once the daemon runs, so pclose doesn't wait for it. It
        // prints its address on the first line and its process number on the second.
        const std::string start = "dbus-daemon --fork --print-address=1 --print-pid=1 --config-file=" + settings;
        FILE* daemon = popen(start.c_str(), "r");
        if (daemon && std::fgets(line.data(), line.size(), daemon)) address = line.data();
        if (daemon && std::fgets(line.data(), line.size(), daemon)) process = std::atoi(line.data());
        if (daemon) pclose(daemon);
        while (!address.empty() && address.back() == '\n') address.pop_back();
        // libdbus finds the session bus through this variable, so it has to be set before the
        // tested code connects.
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
        dbus_threads_init_default();
        // A private connection, apart from the one that the tested code gets in this process, and
        // one that may be closed here.
        bus = dbus_connection_open_private(address.c_str(), nullptr);
        if (!bus) return;
        dbus_bus_register(bus, nullptr);
        dbus_connection_set_exit_on_disconnect(bus, false);
    }
    // The thread uses the connection, so it is joined first; it notices isOver after about 10
    // milliseconds. The daemon is no longer a child of popen and is ended by its number.
    ~Desktop() {
        isOver = true;
        if (serving.joinable()) serving.join();
        if (bus) {
            dbus_connection_close(bus);
            dbus_connection_unref(bus);
        }
        if (process > 0) kill(process, SIGTERM);
    }
    bool IsThere() const { return bus; }
    // Separate from the constructor, so that a test can also see a bus without this service. The
    // name is taken before the thread starts, and is there when Serve returns.
    void Serve() {
        dbus_bus_request_name(bus, "org.freedesktop.Notifications", 0, nullptr);
        serving = std::thread([this] {
            while (!isOver) {
                // This only moves bytes and waits at most 10 milliseconds; the messages are then
                // taken from the queue, and each is released here.
                dbus_connection_read_write(bus, 10);
                while (DBusMessage* message = dbus_connection_pop_message(bus)) {
                    Answer(message);
                    dbus_message_unref(message);
                }
            }
        });
    }
    // When all that was sent has been read.
    std::string Told() {
        // Waits without the lock, or the thread couldn't note anything meanwhile.
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        const std::lock_guard lock(mutex);
        // Emptied as it is read, so that each call tells what is new since the last.
        return std::exchange(told, "");
    }

private:
    // Runs on the serving thread. Signals and replies expect no answer and are passed over.
    void Answer(DBusMessage* message) {
        if (dbus_message_get_type(message) != DBUS_MESSAGE_TYPE_METHOD_CALL) return;
        DBusMessage* answer = dbus_message_new_method_return(message);
        const std::string method = dbus_message_get_member(message);
        const std::lock_guard lock(mutex);
        if (method == "GetCapabilities") {
            // Since markup is announced, the text has to arrive escaped.
            const std::array<const char*, 2> all{"body", "body-markup"};
            const char* const* list = all.data();
            dbus_message_append_args(answer, DBUS_TYPE_ARRAY, DBUS_TYPE_STRING, &list, 2, DBUS_TYPE_INVALID);
        } else if (method == "Notify") {
            const char *program = "", *icon = "", *title = "", *text = "";
            dbus_uint32_t replaced = 0;
            // A fixed number, by which the test recognises the notification when it is closed.
            const dbus_uint32_t id = 7;
            // Reads the first five arguments. The strings belong to the message and are copied
            // into the note before it is released.
            dbus_message_get_args(message, nullptr, DBUS_TYPE_STRING, &program, DBUS_TYPE_UINT32, &replaced,
                                  DBUS_TYPE_STRING, &icon, DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &text,
                                  DBUS_TYPE_INVALID);
            // The signature shows that the remaining arguments have the right types, though their
            // values aren't read.
            told += std::string(dbus_message_get_signature(message)) + " " + title + ": " + text;
            dbus_message_append_args(answer, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
        } else {
            dbus_uint32_t id = 0;
            dbus_message_get_args(message, nullptr, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
            told += method + " " + std::to_string(id);
        }
        dbus_connection_send(bus, answer, nullptr);
        dbus_connection_flush(bus);
        dbus_message_unref(answer);
    }

    std::string address, told;
    pid_t process = 0;
    DBusConnection* bus = nullptr;
    std::atomic<bool> isOver = false;
    std::mutex mutex;
    std::thread serving;
};

}  // namespace

TEST(DesktopNotifications, AreShownInTimeToThoseWhoAreElsewhere) {
    Desktop desktop;
    ASSERT_TRUE(desktop.IsThere());
    Host host({.dataFolder = testing::TempDir() + "notifications", .seed = 1});
    NotificationCenterStandIn& center = host.outside.notifications;
    { const DesktopNotifications unserved(center); }
    // The bus runs, but nobody has taken the service's name yet.
    EXPECT_FALSE(center.isAvailable);

    desktop.Serve();
    const DesktopNotifications notifications(center);
    ASSERT_TRUE(center.isAvailable);
    const DateTime now = Device::Get().LocalTime();
    // Due after 60 seconds, with characters that markup would misread. The other one is due in a
    // day, far beyond the 181 seconds that pass here.
    center.Schedule({.title = "Soup", .text = "Bread & <b>", .time = now + TimeSpan::FromSeconds(60)});
    center.Schedule({.title = "Later", .text = "", .time = now + TimeSpan::FromDays(1)});
    host.Pass(90);
    EXPECT_EQ(desktop.Told(), "") << "he sees the game";
    Application::Get().SetFocus(false);
    host.Pass(1);
    EXPECT_EQ(desktop.Told(), "susssasa{sv}i Soup: Bread &amp; &lt;b&gt;");
    host.Pass(90);
    EXPECT_EQ(desktop.Told(), "") << "once";
    Application::Get().SetFocus(true);
    // Coming back to the game takes the notification away, by the number that Answer gave it.
    EXPECT_EQ(desktop.Told(), "CloseNotification 7");
}

}  // namespace dawn

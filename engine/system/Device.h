#pragma once

#include <functional>
#include <string>

#include "engine/system/DateTime.h"
#include "engine/system/SettingsStore.h"
#include "engine/text/Culture.h"

namespace dawn {

// The machine that the game runs on, as far as the game asks. The program makes one at its start, a test makes its own.
// All of them begin alike: it is noon of a day in 2025, in English, and links open nothing. FollowSystem turns that
// into the real machine; a test sets what it needs:
//
//     Device device(folder);
//     device.utcTime = [] { return DateTime(2025, 3, 7, 22, 0); };
class Device {
public:
    explicit Device(std::string dataFolder);
    ~Device();
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    static Device& Get();

    // Takes time, zone, language and culture from the system, and opens links in its browser.
    void FollowSystem();

    // The device's own clock, which players set as they like: good for what they read, not for the game's rules.
    DateTime LocalTime() const { return ToLocal(utcTime()); }
    DateTime ToLocal(DateTime utc) const { return utc + timeZone(utc); }
    std::function<DateTime()> utcTime;
    // Whether the game may go by that clock where no public source of the time can be reached.
    bool isTimeSource = false;
    std::function<TimeSpan(DateTime utc)> timeZone;  // what its zone is ahead of UTC at that time

    const std::string dataFolder;  // for saves and everything else that the game keeps; ends without a slash
    SettingsStore settings;

    std::string language = "en";  // two letters
    Culture culture;

    std::function<void(const std::string& link)> openLink;
    std::function<void(const std::string& text)> copyToClipboard;

    // The program says these of itself.
    std::string version = "0.0.0";
    std::string packageId = "example.dawn";

private:
    Device* previous;
};

}  // namespace dawn

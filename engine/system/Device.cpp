#include "engine/system/Device.h"

#include <spawn.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <cctype>
#include <cstdlib>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace dawn {

namespace {

Device* current = nullptr;

std::string SystemLanguage() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        std::string locale = std::getenv(name) ? std::getenv(name) : "";  // such as ru_RU.UTF-8
        if (locale.empty()) continue;
        bool named = locale.size() >= 2 && std::isalpha(locale[0]) && std::isalpha(locale[1]) &&
                     (locale.size() == 2 || !std::isalpha(locale[2]));
        return named ? locale.substr(0, 2) : "en";
    }
    return "en";
}

TimeSpan SystemTimeZone(DateTime utc) {
    time_t seconds = utc.UnixSeconds();
    tm local{};
    localtime_r(&seconds, &local);
    return TimeSpan(0, 0, 0, static_cast<int>(local.tm_gmtoff));
}

// The link is one argument of the program that opens it; no shell reads it. That program is a grandchild, so that
// nobody has to wait for its end.
void OpenInBrowser(std::string link) {
    // Only phones open links of their store. The same page is on the web.
    constexpr std::string_view Store = "market://";
    if (link.starts_with(Store)) link.replace(0, Store.size(), "https://play.google.com/store/apps/");
    pid_t child = fork();
    if (child == 0) {
        pid_t browser;
        char* arguments[] = {const_cast<char*>("xdg-open"), const_cast<char*>(link.c_str()), nullptr};
        _exit(posix_spawnp(&browser, arguments[0], nullptr, nullptr, arguments, environ));
    }
    int failure = 1;
    if (child > 0) waitpid(child, &failure, 0);
    if (failure) LogWarning("can't open the link " + link);
}

}  // namespace

Device::Device(std::string folder)
    : utcTime([] { return DateTime(2025, 6, 2, 12); }),
      timeZone([](DateTime) { return TimeSpan(); }),
      dataFolder(std::move(folder)),
      settings(dataFolder + "/settings.txt"),
      openLink([](const std::string& link) { LogMessage("link: " + link); }),
      copyToClipboard([](const std::string& text) { LogMessage("clipboard: " + text); }),
      previous(std::exchange(current, this)) {}

Device::~Device() { current = previous; }

Device& Device::Get() {
    if (!current) throw InvalidOperation("there is no device");
    return *current;
}

void Device::FollowSystem() {
    utcTime = [] {
        timespec now;
        clock_gettime(CLOCK_REALTIME, &now);
        return DateTime::FromUnixSeconds(now.tv_sec) + TimeSpan(now.tv_nsec / 100);
    };
    isTimeSource = true;
    timeZone = SystemTimeZone;
    language = SystemLanguage();
    culture = Culture::OfSystem();
    openLink = OpenInBrowser;
}

}  // namespace dawn

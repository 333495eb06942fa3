#include "engine/services/Analytics.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "engine/system/Files.h"

namespace dawn {

void EventLog::WriteTo(std::string path, bool goesOn) {
    file = std::move(path);
    if (!goesOn) DeleteFile(file);
}

void EventLog::Add(std::string_view service, std::string_view event, const EventValues& values) {
    // Compared with the names of values, exactly: SetUserId passes its id as "user", so the log
    // shows user=***.
    static constexpr std::array<std::string_view, 4> personal{"email", "discord", "user", "custom_device_id"};
    char time[32];
    std::snprintf(time, sizeof time, "%.2f ", RealTime::Now() - start);
    std::string line = std::string(time).append(service).append(" ").append(event);
    for (const auto& [name, value] : values) {
        bool isPersonal = std::ranges::count(personal, name) > 0;
        line.append(" ").append(name).append("=").append(isPersonal ? "***" : value.Write());
    }
    // An empty name stops the writing until the next WriteTo, while the lines in memory go on.
    if (!file.empty() && !AppendLine(file, line)) file.clear();  // complained about once
    lines.push_back(std::move(line));
    if (lines.size() > 1000) lines.pop_front();
}

Task<bool> AnalyticsStandIn::Start(std::string) {
    bool isAvailable = co_await starting.AskInTime(false);
    if (isAvailable) pushToken.Ask(life, [this](const std::string& token) { pushTokens.Emit(token); });
    co_return isAvailable;
}

void AnalyticsStandIn::SetUserId(const std::string& id) { log.Add(name, "set user id", {{"user", id}}); }

void AnalyticsStandIn::SetUserProperty(const std::string& property, const std::string& value) {
    log.Add(name, "set property", {{property, value}});
}

void AnalyticsStandIn::Send(const std::string& event, const EventValues& values) { log.Add(name, event, values); }

}  // namespace dawn

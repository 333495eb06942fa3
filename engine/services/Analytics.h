#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/Json.h"
#include "engine/frame/Frame.h"
#include "engine/tasks/Script.h"

// Services that are told what players do.
namespace dawn {

// Numbers, bools and texts by name, in the order in which they were added. A name may come twice.
using EventValues = std::vector<std::pair<std::string, Json>>;

class IAnalyticsSink {
public:
    virtual ~IAnalyticsSink() = default;
    // Tells whether the service can be used. The task always ends.
    virtual Task<bool> Start(std::string key) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    // Payments, tutorial steps and errors come this way, too, for which a real service has calls of its own.
    virtual void Send(const std::string& event, const EventValues& values) = 0;
    // Tells where push messages reach this device, whenever that changes.
    virtual Stream<std::string> PushTokens() const = 0;
};

// Everything that was sent to such services, one line each, for people to read:
//
//     12.35 first level_up level=3 hero="Anna" email=***
//
// What tells who the player is stays out of it.
class EventLog {
public:
    // From now on every line also goes into this file, which begins anew unless it is to go on.
    void WriteTo(std::string path, bool goesOn = false);
    void Add(std::string_view service, std::string_view event, const EventValues& values = {});
    // The last thousand lines.
    const std::deque<std::string>& Lines() const { return lines; }

private:
    std::deque<std::string> lines;
    std::string file;
    double start = RealTime::Now();
};

class AnalyticsStandIn : public IAnalyticsSink {
public:
    AnalyticsStandIn(std::string name, EventLog& log) : name(std::move(name)), log(log) {}

    Script<bool> starting{true};
    Script<std::string> pushToken{"stand-in"};

    Task<bool> Start(std::string key) override;
    void SetUserId(const std::string& id) override;
    void SetUserProperty(const std::string& property, const std::string& value) override;
    void Send(const std::string& event, const EventValues& values) override;
    Stream<std::string> PushTokens() const override { return pushTokens.Stream(); }

private:
    std::string name;
    EventLog& log;
    Subject<std::string> pushTokens;
    Lifetime life;
};

}  // namespace dawn

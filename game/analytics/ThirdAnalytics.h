#pragma once

#include "engine/services/Analytics.h"

namespace dawn {

// A service that takes each event as one JSON text. The game has no account there, so it tells it nothing by itself:
//
//     third.report = [](const std::string& event, const std::string& json) { ... };
//     AnalyticsService::Get().Add(third, userId);
class ThirdAnalytics : public IAnalyticsSink {
public:
    Callback<void(const std::string& event, const std::string& json)> report;

    Task<bool> Start(std::string) override { return Task<bool>::From(static_cast<bool>(report)); }
    void SetUserId(const std::string&) override {}
    void SetUserProperty(const std::string&, const std::string&) override {}
    void Send(const std::string& event, const EventValues& values) override {
        Json json = Json::Object();
        for (const auto& [name, value] : values) json.Set(name, value);  // the last one of a name counts
        if (report) report(event, json.Write());
    }
    Stream<std::string> PushTokens() const override { return tokens.Stream(); }

private:
    Subject<std::string> tokens;  // never sends any
};

}  // namespace dawn

#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Object.h"
#include "engine/content/Json.h"

// What analytics want to know is published as a message like any other, and the hub hands it on (AnalyticsService.h):
//
//     struct ArenaLeftMessage : IEverywhereAnalyticsMessage {
//         int level;
//         std::string Id() const override { return "arena_leave"; }
//         void FillInParameters(EventParameters& parameters) const override { parameters.Add("level", level); }
//     };
//     Message::Publish(ArenaLeftMessage(3));
namespace dawn {

// The parameters of one event, in their order.
class EventParameters {
public:
    // A number, a bool or a text. An empty text is left out.
    void Add(std::string_view name, Json value);
    const std::vector<std::pair<std::string, Json>>& Values() const { return values; }

private:
    std::vector<std::pair<std::string, Json>> values;
};

class IAnalyticsMessage : public Object {};

// One event of an analytics service.
class IProjectAnalyticsMessage : public IAnalyticsMessage {
public:
    virtual std::string Id() const = 0;
    // Whether what is known of the player at that moment goes first.
    virtual bool AppendGlobalParameters() const { return true; }
    virtual void FillInParameters(EventParameters& parameters) const {}
};

// For all services.
class IEverywhereAnalyticsMessage : public IProjectAnalyticsMessage {};

}  // namespace dawn

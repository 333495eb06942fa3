#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Object.h"
#include "engine/content/Json.h"

// What analytics want to know is published as a message like any other, and AnalyticsService hands it on:
//
//     Message::Publish(AnalyticsEvent("battle_started", {{"level", level}, {"is_new_build", heroesChanged}}));
//
// An event that others listen to as well gets a class of its own.
namespace dawn {

// The parameters of one event, in their order.
class EventParameters {
public:
    EventParameters() = default;
    EventParameters(std::initializer_list<std::pair<const char*, Json>> all) {
        for (const auto& [name, value] : all) Add(name, value);
    }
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

// A message that goes to all analytics services.
class IEverywhereAnalyticsMessage : public IProjectAnalyticsMessage {};

// An event whose values are known when it is made.
class AnalyticsEvent : public IEverywhereAnalyticsMessage {
public:
    explicit AnalyticsEvent(std::string id, EventParameters parameters = {})
        : id(std::move(id)), parameters(std::move(parameters)) {}
    std::string Id() const override { return id; }
    void FillInParameters(EventParameters& all) const override {
        for (const auto& [name, value] : parameters.Values()) all.Add(name, value);
    }

private:
    std::string id;
    EventParameters parameters;
};

}  // namespace dawn

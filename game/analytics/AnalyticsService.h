#pragma once

#include "engine/reactive/Property.h"
#include "engine/tasks/Task.h"
#include "framework/core/MessageService.h"
#include "game/analytics/AnalyticsMessages.h"

namespace dawn {

class IAnalyticsSink;

// An event that only the first service is told.
struct FirstAnalyticsEvent : AnalyticsEvent {
    using AnalyticsEvent::AnalyticsEvent;
};

// Hands events to the analytics services, each as soon as that service is ready. Nobody else talks to them.
class AnalyticsService {
public:
    static AnalyticsService& Get();  // of the running game

    // Begins to listen to the messages that are published.
    void Initialize(const MessageService& messages);
    // Brings up the services that can be used; they follow the player's id from then on. One that never answers holds
    // up nobody for long.
    Task<> Start(const Property<std::string>& userId);
    // Adds a service that is ready. It follows the player's id until the next start.
    void Add(IAnalyticsSink& service, const Property<std::string>& userId);

    // How far a newcomer has got: the first service has a funnel of its own for that.
    void SendTutorialStep(int number) const;

    // What is known of the player, such as his city and balance. It goes first in most events.
    void SetGlobalParameters(Callback<void(EventParameters&)> fillIn) { globalParameters = std::move(fillIn); }

private:
    void Send(const IProjectAnalyticsMessage& message) const;

    std::vector<IAnalyticsSink*> services;
    Callback<void(EventParameters&)> globalParameters;
    Lifetime listening, running;
};

}  // namespace dawn

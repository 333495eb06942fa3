/*
 * Passes published messages on to the analytics services that have started. Initialize subscribes
 * to the messages, and Start fills the list of services that Send goes through. A message first
 * visits the bindings, which may turn it into events, and is then sent itself if it is an event.
 * Events that come while the list is empty are dropped, not queued.
 */
#include "game/analytics/AnalyticsService.h"

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/services/Analytics.h"
#include "engine/services/Outside.h"
#include "game/analytics/AnalyticsBindings.h"

namespace dawn {

AnalyticsService& AnalyticsService::Get() { return Frame::Get().Own<AnalyticsService>(); }

void AnalyticsService::Initialize(const MessageService& messages) {
    // Ends the earlier subscription; otherwise a second call would send each event twice.
    listening.Renew();
    const auto* table = Assets::Get().Find<AnalyticsMessagesBindings>("AnalyticsMessagesBindings");
    messages.OnMessagePublished().Subscribe(listening, [this, table](const AnyMessage& message) {
        if (table)
            std::ranges::for_each(table->bindings, [&message](const auto& handler) { handler->Handle(message); });
        if (const auto* event = message.As<IProjectAnalyticsMessage>()) Send(*event);
    });
}

Task<> AnalyticsService::Start(const Property<std::string>& userId) {
    // Ends the subscriptions to the user id that an earlier start made, before the services are
    // added again.
    running.Renew();
    services.clear();
    Outside& outside = Outside::Get();
    // Both are called before either is awaited. The first is still added after the second has
    // answered, so events in between reach the second alone.
    const Task<bool> second = outside.secondAnalytics.Start(""), first = outside.firstAnalytics.Start("");
    if (co_await second) Add(outside.secondAnalytics, userId);
    if (co_await first) Add(outside.firstAnalytics, userId);
}

void AnalyticsService::Add(IAnalyticsSink& service, const Property<std::string>& userId) {
    // Just a pointer is kept, here and in the subscription, so the service must outlive both.
    services.push_back(&service);
    userId.Subscribe(running, [&service](const std::string& id) {
        if (!id.empty()) service.SetUserId(id);
    });
}

void AnalyticsService::Send(const IProjectAnalyticsMessage& message) const {
    if (services.empty()) return;
    EventParameters parameters;
    // The values known of the player go in before those of the event. A name used by both appears
    // twice.
    if (globalParameters && message.AppendGlobalParameters()) globalParameters(parameters);
    message.FillInParameters(parameters);
    const Outside& outside = Outside::Get();
    EventValues asTexts = parameters.Values();  // the second service knows no truth values
    for (auto& [name, value] : asTexts) {
        // On a copy, so true becomes the text "true" for the second service and stays a bool for
        // the first.
        if (value.GetKind() == Json::Kind::Bool) value = value.Write();
    }
    const bool isForFirst = dynamic_cast<const FirstAnalyticsEvent*>(&message) != nullptr;
    for (IAnalyticsSink* service : services) {
        if (isForFirst && service != &outside.firstAnalytics) continue;
        service->Send(message.Id(), service == &outside.secondAnalytics ? asTexts : parameters.Values());
    }
}

void AnalyticsService::SendTutorialStep(int number) const {
    IAnalyticsSink* first = &Outside::Get().firstAnalytics;
    // Goes past Send, so no global parameters are added. Nothing happens until the first service
    // is in the list.
    if (std::ranges::find(services, first) != services.end()) first->Send("tutorial", {{"step", number}});
}

void AnalyticsMessagesBindings::Describe(Fields& fields) { FIELDS(bindings); }

void RegisterAnalytics(Types& types) { types.Add<AnalyticsMessagesBindings>(); }

}  // namespace dawn

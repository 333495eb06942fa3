/*
 * Builds events about arenas, cities, server time and time played. Most of it just fills in an
 * AnalyticsEvent for others to publish, but two places also call the attribution service directly:
 * the constructor of CenterUnlockedAnalyticsMessage and SendTotalTimePlayed.
 */
#include "game/analytics/ShellEvents.h"

#include "engine/services/Attribution.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "engine/text/Format.h"
#include "framework/core/MessageService.h"
#include "framework/time/ServerTimeController.h"

namespace dawn {

namespace {

// The texts are sent as the event's reason, so an edit here changes what analytics receive.
std::string NameOf(ArenaStageFinishedContext result) {
    switch (result) {
        case ArenaStageFinishedContext::Won: return "win";
        case ArenaStageFinishedContext::Lost: return "loose";
        case ArenaStageFinishedContext::Quit: return "quit";
    }
    // Reached by a number cast to the enum that matches none of its values.
    return "unknown";
}

// This event comes before anything is known of the player.
struct TimeFetchAnalyticsMessage : AnalyticsEvent {
    // The dawn:: is needed because the NameOf above, which takes an arena result, hides the outer
    // one here.
    explicit TimeFetchAnalyticsMessage(const TimeFetchResult& result)
        : AnalyticsEvent("server_time_fetch", {{"server_type", dawn::NameOf(result.syncSource)},
                                               {"server", result.httpTimeResponse.server},
                                               {"error", result.httpTimeResponse.error},
                                               {"seconds_taken", result.SecondsTaken()}}) {}
    bool AppendGlobalParameters() const override { return false; }
};

}  // namespace

ArenaStageFinishedAnalyticsMessage::ArenaStageFinishedAnalyticsMessage(int level, ArenaStageFinishedContext result)
    : AnalyticsEvent("arena_level_finish", {{"level", level}, {"reason", NameOf(result)}}), result(result) {}

CenterUnlockedAnalyticsMessage::CenterUnlockedAnalyticsMessage(int centerNumber)
    : AnalyticsEvent("location_opened", {{"location", centerNumber}}) {
    // Sent on construction, not on publishing, so make this message once for each unlock. Center 3
    // goes out as the text "3" here and as a number in the event.
    Outside::Get().attribution.Send("af_level_achieved", {{"af_level", std::to_string(centerNumber)}});
}

StackState LogTimeFetchToAnalytics() {
    return [] {
        auto* time = ServicesRegistry::Get<ServerTimeController>();
        // Without a time controller the step passes and nothing is published.
        if (time) Message::Publish(TimeFetchAnalyticsMessage(time->FetchResult()));
    };
}

void SendTotalTimePlayed(TimeSpan totalTimePlayed) {
    SettingsStore& settings = Device::Get().settings;
    for (int minutes : {20, 40, 60}) {
        std::string event = Format("af_total_time_{0}", minutes);
        // The event's name is also the key of its flag in the device's settings. At 45 minutes
        // with no flags set, 20 and 40 are sent and 60 is skipped; a call at 61 minutes then sends
        // just 60.
        if (totalTimePlayed < TimeSpan::FromMinutes(minutes) || settings.Get(event, 0) == 1) continue;
        Outside::Get().attribution.Send(event, {});
        Message::Publish(AnalyticsEvent(event));
        // Stored after sending, so a program that stops in between sends the event again instead
        // of losing it.
        settings.Set(event, 1);
    }
}

}  // namespace dawn

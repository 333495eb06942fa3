/*
 * Defines the messages by which events tell the rest of the game what happened. Plain structs
 * carry just the facts for listeners such as quests and offers. Those built on AnalyticsEvent hand
 * a name and parameters to that base when they are constructed, and those with ReportId and
 * ReportContext give a short text for game reports. Values are taken at construction, so a message
 * describes that moment even if the state changes afterwards.
 */
#pragma once

#include "game/analytics/AnalyticsMessages.h"
#include "game/analytics/ReportMessages.h"
#include "game/numbers/BigNumber.h"
#include "game/resources/EventID.h"

// What timed events tell.
namespace dawn {

// The player can enter it from now on.
struct EventStartTimerMessage {
    EventID eventID;
};
// The player has entered the event's city.
struct EventRelocationMessage {
    EventID eventID;
};
// Chips are paid for one game of chance.
struct EventChipsSpentMessage {
    // The amount, not a count of games: quests take this number as progress, so 10 chips on one
    // game bring them 10.
    int chips;
    EventID eventID;
};

// A hand was played, and its screen has shown all of it.
struct BlackjackFinished {};

struct BlackjackResultAnalyticsMessage : AnalyticsEvent {
    BlackjackResultAnalyticsMessage(int bid, int chipsLeft, const std::string& reward, bool luck)
        : AnalyticsEvent("gamble_game", {{"bid", bid}, {"bank", chipsLeft}, {"reward", reward}, {"luck", luck}}) {}
};
// Shares its id with the analytics event above but gives a text instead of parameters: a bid of 5
// with the reward "x" becomes "5/x".
struct BlackjackGameReportMessage : IAnalyticsMessage, IGameReportMessage {
    BlackjackGameReportMessage(int chipsBid, std::string reward) : chipsBid(chipsBid), reward(std::move(reward)) {}
    std::string ReportId() const override { return "gamble_game"; }
    std::string ReportContext() const override { return std::to_string(chipsBid) + "/" + reward; }
    const int chipsBid;
    const std::string reward;
};
// A luck text without content is sent as "empty", so the parameter always has a value.
struct RouletteResultAnalyticsMessage : AnalyticsEvent {
    RouletteResultAnalyticsMessage(int bid, int chipsLeft, const std::string& reward, const std::string& luck)
        : AnalyticsEvent(
              "bullet_gamble_game",
              {{"bid", bid}, {"bank", chipsLeft}, {"reward", reward}, {"luck", luck.empty() ? "empty" : luck}}) {}
};

// The player has reached so many milestones by now.
struct EventMilestoneReachedMessage : AnalyticsEvent {
    // The running total goes out as reward_taken, and quests compare it with the count they hold.
    // The event and the index are left out of the parameters and stay as fields for listeners in
    // the game.
    EventMilestoneReachedMessage(EventID eventID, int index, int milestone, int hoursLeft)
        : AnalyticsEvent("event_progress", {{"reward_taken", milestone}, {"time_left", hoursLeft}}),
          eventID(eventID),
          index(index),
          milestone(milestone),
          hoursLeft(hoursLeft) {}
    const EventID eventID;
    const int index, milestone, hoursLeft;
};

struct EventSkillUpgradeMessage : AnalyticsEvent, IGameReportMessage {
    EventSkillUpgradeMessage(const std::string& name, int level, int skillResBank)
        : AnalyticsEvent("skill_upgrade", {{"name", name}, {"level", level}, {"skill_res_bank", skillResBank}}),
          name(name),
          level(level) {}
    std::string ReportId() const override { return "skill_upgrade"; }
    std::string ReportContext() const override { return name + "/" + std::to_string(level); }
    const std::string name;
    const int level;
};

struct Event1StoreRewardTakenMessage : AnalyticsEvent {
    explicit Event1StoreRewardTakenMessage(const std::string& id) : AnalyticsEvent("ranch_store", {{"name", id}}) {}
};

// The progress is split into two numbers: base 1.5 with grade 2 is sent as 1.5 and power 6. Both
// public constructors delegate to the private one, so the event's name in analytics stands in one
// place.
struct EventFinishedMessage : AnalyticsEvent {
    EventFinishedMessage(int place, BigNumber progress, EventID event)
        : EventFinishedMessage({{"place", place},
                                {"progress_decimals", progress.base},
                                {"progress_power", progress.grade * 3},
                                {"event_id", NameOf(event)}}) {}
    // A run tells its difficulty too.
    EventFinishedMessage(BigNumber progress, EventID event, int rogueliteLevel)
        : EventFinishedMessage({{"place", 0},
                                {"progress_decimals", progress.base},
                                {"progress_power", progress.grade * 3},
                                {"event_id", NameOf(event)},
                                {"roguelite_level", rogueliteLevel}}) {}

private:
    explicit EventFinishedMessage(EventParameters parameters)
        : AnalyticsEvent("event_finished", std::move(parameters)) {}
};

// How far the player is, for those who compare.
struct EventProgressMessage : IAnalyticsMessage, IGameReportMessage {
    EventProgressMessage(int secondsSinceStart, BigNumber collected)
        : secondsSinceStart(secondsSinceStart), score(collected.ToEFormat()) {}
    std::string ReportId() const override { return "event_progress_ghost"; }
    std::string ReportContext() const override { return std::to_string(secondsSinceStart) + "/" + score; }
    const int secondsSinceStart;
    const std::string score;
};

}  // namespace dawn

#pragma once

#include <array>

#include "gameserver/Community.h"

// What each clan does together from Monday to Monday: a clash, another one each week, and the raid.
namespace dawn::gameserver {

// What is counted, and about how much of it a neighbour does in a day. Where armies grow from week to week, neighbours
// follow whoever leads: each does about that share of what the busiest player has done.
struct Counter {
    const char* name;
    int32_t perDay;
    int64_t inBestHour;  // that a player can do
    double following = 0;
};
struct WeeklyEvent {
    int32_t id;
    Counter counter;
};
using WeeklyEvents = std::array<WeeklyEvent, 2>;

WeeklyEvents EventsOf(const Community& community, int32_t week);
int32_t ProgressOf(const Clan& clan, const Member& member, const WeeklyEvent& event, UnixTime now);
// What a member is told of an event.
ClanEventData AboutEvent(const Clan& clan, const std::string& uid, const WeeklyEvent& event, UnixTime now);
// What neighbours have done this week stays with the clan when one of them leaves: the others count on it.
void KeepProgress(const Community& community, Clan& clan, UnixTime now);
// Tells a member who took part in this week what the clan has reached in it, so that his game pays him.
void TellProgress(Community& community, const Clan& clan, const Account& member, UnixTime now);
// Tells it to all members of all clans.
void EndClanWeek(Community& community);

// What the clan has reached in the last week in which this member took part, as long as his game hasn't heard of a
// newer one. With his first question since then he may tell of more than the server knows: its host was away, or it was
// the last minute. That counts, too, and is told to the others.
std::vector<ClanEventData> ResultsFor(Community& community, const Clan& clan, const std::string& uid,
                                      const std::vector<RunningClanEventData>& reported);

}  // namespace dawn::gameserver

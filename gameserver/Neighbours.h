#pragma once

#include "gameserver/Community.h"

// Players that live on the server by themselves, so that nobody is alone there. Who they are and what they reach
// follows from their number; only what they do in clans is remembered.
namespace dawn::gameserver::neighbours {

constexpr int32_t Count = 1000;
constexpr int32_t LastCity = 5;  // where any of them live

Person Get(int32_t number);
// -1 for who is none.
int32_t NumberOf(const std::string& uid);
// Whether a name looks like that of one of them: see LookOf.
bool HaveName(const std::string& look);

double WeeklyMerges(int32_t number, int32_t week);
// How much they do for their clan: 0.4 to 1.6, 1 being usual.
double Zeal(int32_t number);
int32_t PointsPerDay(int32_t number);

void FoundClans(Community& community, UnixTime now);
// Does what is due in a clan by now. Nobody sees it before somebody asks.
void Live(Community& community, const Clan& clan, UnixTime now);

// What players do sets the neighbours going.
void Welcome(Community& community, Clan& clan, const std::string& name, UnixTime now);
void Reply(Community& community, Clan& clan, UnixTime now);
void ThinkOfHelping(Community& community, Clan& clan, int32_t request, UnixTime now);
void Thank(Community& community, Clan& clan, const std::string& uid, const std::string& name, UnixTime now);

}  // namespace dawn::gameserver::neighbours

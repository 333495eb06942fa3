#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/random/Random.h"
#include "gameserver/protocol/Records.h"

namespace dawn::gameserver {

// Seconds since 1970, UTC.
using UnixTime = int64_t;
constexpr UnixTime Minute = 60, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day;

// Weeks begin on Monday at midnight.
int32_t WeekOf(UnixTime time);
UnixTime StartOfWeek(int32_t week);

struct Person {
    std::string uid, name;
    int32_t avatar = 0;
    int32_t level = 1;  // the last city reached
};

// Somebody who plays. All others are Neighbours.
struct Account : Person {
    int32_t merges = 0;               // of all time
    int32_t mergesBefore = 0;         // of all time, when the week began
    std::vector<ActionData> actions;  // to be done by the game at its next sync
    void Describe(Fields& fields);

    int32_t WeeklyPoints() const { return merges - mergesBefore; }
};

struct Member {
    std::string uid;
    UnixTime joined = 0;
    int32_t points = 0;
    void Describe(Fields& fields);
};

struct Message {
    int32_t id = 0;
    UnixTime time = 0;
    std::string uid, text;  // without uid: a note of the clan itself
    void Describe(Fields& fields);
};

// What a player reported for a clan event.
struct Progress {
    int32_t event = 0;
    std::string uid;
    int32_t count = 0;
    void Describe(Fields& fields);
};

struct Clan {
    std::string id, name, icon, description, news, leader;
    int32_t recruitmentLevel = 1;  // the city that members must have reached
    std::vector<Member> members;
    std::vector<Message> wall;  // oldest first
    std::vector<Progress> progress;
    void Describe(Fields& fields);

    Member* Find(const std::string& uid);
};

struct HelpRequest {
    int32_t id = 0;
    std::string uid;
    int32_t type = 0, object = 0;
    UnixTime time = 0, end = 0;
    std::string description;
    void Describe(Fields& fields);
};

// What neighbours are about to do.
#define DEEDS(X) X(Say, 0) X(Chat, 1) X(Join, 2) X(Help, 3) X(AskForHelp, 4)
NAMED_ENUM(Deed, int32_t, DEEDS)

struct Plan {
    UnixTime time = 0;
    Deed deed = Deed::Say;
    std::string clan;
    std::string uid;      // who; anyone if empty
    std::string text;     // to say
    int32_t request = 0;  // to help with
    void Describe(Fields& fields);
};

// All that the server remembers.
struct Community {
    std::vector<Account> accounts;
    std::vector<Clan> clans;
    std::vector<HelpRequest> requests;
    std::vector<Plan> plans;
    int32_t week = 0;  // that the leaderboard is in
    int32_t lastId = 0;
    void Describe(Fields& fields);

    Random random;                     // for what neighbours do
    std::vector<std::string> clashes;  // that run in turn
    std::vector<HelpRequest> pleas;    // what neighbours ask help with

    int32_t NewId() { return ++lastId; }

    // The account of a device, which is made when there is none. Its id follows from the device's: a game that knows it
    // still fits when the server's data were lost.
    Account& AccountOf(const std::string& udid);
    Account* FindAccount(const std::string& uid);
    Person Who(const std::string& uid);
    Clan* FindClan(const std::string& id);
    Clan* ClanOf(const std::string& uid);

    void Write(Clan& clan, UnixTime now, const std::string& uid, std::string text);
    void Join(Clan& clan, UnixTime now, const std::string& uid);
    // A clan without members is gone.
    void Leave(Clan& clan, UnixTime now, const std::string& uid);
    // Closes the request, if it is still open. A player who asked is told at the next sync.
    void Help(int32_t request, const std::string& helper, UnixTime now);
};

constexpr size_t LargestClan = 10;
constexpr int32_t ClosedClan = 1000;  // a recruitment level that nobody reaches

}  // namespace dawn::gameserver

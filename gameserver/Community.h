#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/random/Random.h"
#include "gameserver/Database.h"
#include "gameserver/WeeklyTable.h"
#include "gameserver/protocol/Records.h"

namespace dawn {
class Json;
}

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
    std::string look;                 // of the name: see LookOf
    std::string key;                  // which his questions are signed with
    std::string device;               // a digest of the secret behind the key: older servers kept that
    UnixTime since = 0;               // when he registered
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
    std::string report;  // the last one that is counted in them
    void Describe(Fields& fields);

    int32_t PointsAt(UnixTime now) const;
};

// What a player reported for a clan event. Without uid: what neighbours had done when the last of them left.
struct Progress {
    int32_t event = 0;
    std::string uid;
    int32_t count = 0;
    bool stayed = false;  // to the end of the week: its result is his, too
    bool operator==(const Progress&) const = default;
    void Describe(Fields& fields);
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
    std::string uid;      // who; anyone if empty
    std::string text;     // to say
    int32_t request = 0;  // to help with
    void Describe(Fields& fields);
};

struct Clan {
    std::string id, name, look, icon, description, news, leader;
    std::string language;          // of the player who founded it, by two letters
    int32_t recruitmentLevel = 1;  // the city that members must have reached
    std::vector<Member> members;
    std::vector<Progress> progress;
    std::vector<HelpRequest> requests;
    std::vector<Plan> plans;
    std::vector<std::string> expelled;
    int32_t pointsKept = 0;  // of those who have left
    void Describe(Fields& fields);

    // What searches and ranks look at, for all clans at once. It follows from the rest.
    std::string searchedName{};
    int64_t pointsOfPlayers = 0, neighboursPerDay = 0, neighboursSince = 0;
    void Derive();

    const Member* Find(const std::string& uid) const;
    Member* Find(const std::string& uid) { return const_cast<Member*>(std::as_const(*this).Find(uid)); }
    int32_t PointsAt(UnixTime now) const;
};

// A line on a clan's wall.
struct Message {
    int32_t id = 0;
    std::string clan;
    UnixTime time = 0;
    std::string uid, text;  // without uid: a note of the clan itself
    std::string about;      // who has come or gone
    std::string sending;    // which the game repeats when it sends the line again
    void Describe(Fields& fields);
};

struct State {
    int32_t id = 1;    // there is one
    int32_t week = 0;  // that the leaderboard is in
    int32_t lastId = 0;
    int32_t paid = 0;  // the last week that brought places
    int32_t port = 0;  // where others find this server
    void Describe(Fields& fields);
};

// Gives the same for two names that people read as one, whatever letters they are written in.
std::string LookOf(const std::string& name);
// Keeps a sum of what players report within the whole numbers of the protocol.
int32_t Limited(int64_t points);
// Gives the most that somebody can have done by now who does that much in his best hour.
int32_t Possible(int64_t perHour, UnixTime since, UnixTime now);

constexpr const char* MergeLeaderboard = "coll_items";

// All that the server remembers. Rows are read as they are, and changed by Change(row); what a request has changed is
// kept by one Save, whole or not at all.
class Community {
public:
    explicit Community(const Database& database);
    // When this raises, only what the database holds is true: make a new one.
    void Save();
    // Takes everything from the file in which older servers kept it.
    void TakeOver(const Json& file);

    Table<Account, &Account::uid> accounts;
    Table<Clan, &Clan::id> clans;
    Table<Message, &Message::id> messages;

    const State& Now() const { return states.begin()->second; }
    State& ChangeState() { return states.Change(Now()); }
    int32_t NewId() { return ++ChangeState().lastId; }
    // Gives an id that no other server has either.
    std::string NewActionId() { return std::to_string(NewId()) + NewGuid(); }

    // None for a key whose owner never registered.
    const Account* AccountOf(const std::string& key) const;
    // Makes the account of a new player, for a key that has none.
    Account& Register(const std::string& key, const std::string& name, UnixTime now);
    // Gives an old player the key that follows from his secret: the oldest servers remembered only his id.
    void Recognise(const std::string& secret);
    // Whether anybody but that player is called so.
    bool HasName(const std::string& name, const std::string& exceptOf) const;
    // Sets how many he has made in all, and his place in the week. His game says that `earlier` of them are of other
    // weeks: he may have made those on another server.
    void CountMerges(Account& account, int32_t merges, int32_t earlier, UnixTime now);
    // Gives his game something to do, at its next sync.
    void Send(const Account& to, const char* action, const Json& data);
    Person Who(const std::string& uid) const;

    Clan& Found(Clan clan);
    const Clan* ClanOf(const std::string& uid) const;
    bool HasClanName(const std::string& name, const std::string& exceptOf) const;
    void Rename(Clan& clan, const std::string& name);
    void Join(Clan& clan, UnixTime now, const std::string& uid);
    // He stays out until the leader lets him in again.
    void Expel(Clan& clan, UnixTime now, const std::string& uid);
    // A clan without members is gone. `note` is said behind his name.
    void Leave(Clan& clan, UnixTime now, const std::string& uid, const std::string& note = "");
    // Closes the request, if it is still open. A player who asked is told at the next sync.
    void Help(Clan& clan, int32_t request, const std::string& helper, UnixTime now);

    // Of the notes about one player, the last one stays.
    void Write(const Clan& clan, UnixTime now, const std::string& uid, std::string text, const std::string& about = "",
               const std::string& sending = "");
    // When he last left it, as far as that is known. Whom the leader sends away has not left.
    UnixTime LeftAt(const Clan& clan, const std::string& uid) const;
    // The messages on a clan's wall, the oldest first.
    const std::deque<const Message*>& Wall(const Clan& clan) const;

    // Ends the week of the leaderboards when it is over, and announces the places.
    void TurnWeek(UnixTime now);

    WeeklyTable merges;
    Random random;                     // for what neighbours do
    std::vector<std::string> clashes;  // what clans compete in, one after the other
    std::vector<HelpRequest> pleas;    // what neighbours ask help with

private:
    template <class T>
    using ByText = std::unordered_map<std::string, T>;
    void Index(const Account& account);
    void Index(const Clan& clan);
    void LimitMoments(UnixTime now);

    const Database& database;
    Table<State, &State::id> states;
    ByText<std::string> keys, names;        // to the player
    ByText<std::string> clanNames, clanOf;  // to the clan
    ByText<std::deque<const Message*>> walls;
    UnixTime lastAsked = INT64_MAX;  // nobody knows what the clock said before this start
};

constexpr size_t LargestClan = 10;
constexpr int32_t ClosedClan = 1000;  // a recruitment level that nobody reaches

}  // namespace dawn::gameserver

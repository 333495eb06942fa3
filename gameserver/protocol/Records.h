#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Enums.h"

// What the game and its server tell each other. The names of the fields are the names on the wire.
namespace dawn {

class Fields;

#define CLAN_STATUSES(X) X(NotInClan, 0) X(InClan, 1) X(WaitResponse, 2)
NAMED_ENUM(EClanStatus, int32_t, CLAN_STATUSES)

#define CLAN_REASONS(X) X(None, 0) X(ClanDelete, 1) X(RequestWasRejected, 2)
NAMED_ENUM(EReasonCode, int32_t, CLAN_REASONS)

#define CLAN_REMOVED(X) X(Removed, 0) X(NotRemoved, 1)
NAMED_ENUM(EClanRemoved, int32_t, CLAN_REMOVED)

#define CLAN_SEARCH_OPTIONS(X) X(ShowAvailable, 0) X(ShowAll, 1)
NAMED_ENUM(EClanSearchOption, int32_t, CLAN_SEARCH_OPTIONS)

#define CLAN_SEARCH_SORTS(X) X(None, 0)
NAMED_ENUM(EClanSearchSort, int32_t, CLAN_SEARCH_SORTS)

#define CLAN_INVITED(X) X(NotInvited, 0) X(Invited, 1)
NAMED_ENUM(EClanInvited, int32_t, CLAN_INVITED)

#define CLAN_EVENT_TYPES(X) X(Personal, 0) X(Clan, 1)
NAMED_ENUM(EClanEventType, int32_t, CLAN_EVENT_TYPES)

#define CLAN_EVENT_ACTIVITIES(X) X(Disable, 0) X(Enable, 1)
NAMED_ENUM(EClanEventActivity, int32_t, CLAN_EVENT_ACTIVITIES)

// What a member asks the clan to speed up.
#define SUPPORT_TYPES(X) X(None, 0) X(BoostConstruction, 1) X(BoostCreateRaidArmy, 2) X(BoostRaid, 3)
NAMED_ENUM(TypeSupport, int32_t, SUPPORT_TYPES)

// What the server refuses with. The game has a text for each in its content.
#define SERVER_ERRORS(X)                                                                                       \
    X(None, 0) X(BadRequest, 1) X(NickInUse, 1001) X(UnknownPlayer, 1002) X(ClanNameInUse, 9001) \
    X(NotInThatClan, 9002) \
    X(AlreadyInClan, 9003) X(OnlyForLeader, 9004) X(CityTooLow, 9005) X(ClanClosed, 9006) X(RequestGone, 9007) \
    X(ClanFull, 9010) X(MembersRemain, 9012) X(TooFast, 9013)
NAMED_ENUM(ServerError, int32_t, SERVER_ERRORS)

// ---- account and leaderboards ----

struct RegisterResponse {
    std::string uid, companyName;
    void Describe(Fields& fields);
};

// Something the server wants done on the player's device. `data` is the JSON text of a record that `action` tells.
// The server tells it again and again until a sync names its `id` among those that are done.
struct ActionData {
    std::string action, data, id;
    void Describe(Fields& fields);
};

struct SyncResponse {
    std::string uid;
    std::vector<ActionData> actions;
    void Describe(Fields& fields);
};

struct LeaderboardRewardActionData {
    std::string leaderboardId;
    int32_t place = 0;
    int32_t week = 0;    // older servers don't tell
    int32_t before = 0;  // never told: the place that the game has paid for already in that week
    bool operator==(const LeaderboardRewardActionData&) const = default;
    void Describe(Fields& fields);
};

struct ClanSupportActionData {
    std::string supporterId, supporterName;
    int32_t helpType = 0, objectId = 0, requestId = 0;
    void Describe(Fields& fields);
};

// The leader has sent the player away.
struct ClanExpelledActionData {
    std::string clanId, name, icon;
    void Describe(Fields& fields);
};
// The player leads the clan from now on.
struct ClanLeaderActionData {
    std::string name, icon;
    void Describe(Fields& fields);
};

struct LeaderboardStatusResponse {
    int32_t pos = 0;
    int64_t resetTime = 0;  // seconds until the week ends
    int32_t value = 0;
    void Describe(Fields& fields);
};

struct LeaderboardUserData {
    std::string uid, companyName;
    int32_t level = 0, avatarId = 0, value = 0, pos = 0;
    void Describe(Fields& fields);
};

struct LeaderboardClanData {
    std::string clanId, name, icon, leaderName;
    int32_t maxClanSize = 0, usersCount = 0, value = 0, pos = 0;
    void Describe(Fields& fields);
    // "#{place} {name} v:{points}", for logs.
    std::string ToString() const;
};

// ---- clans ----

struct ClanStatusResponse {
    EClanStatus status = EClanStatus::NotInClan;
    EReasonCode reasonCode = EReasonCode::None;
    std::string clanId, leaderId, clanUserId, clanName;
    void Describe(Fields& fields);
};

struct ShortClanUserData {
    std::string uid, companyName;
    int32_t clanPoints = 0;
    void Describe(Fields& fields);
};

// What several answers begin with.
struct ClanSummary {
    std::string clanId, leaderId, name, icon, description;
    int32_t rating = 0, points = 0;
    void Describe(Fields& fields);
};

struct ClanCreateResponse : ClanSummary {
    std::string news;
    int32_t recruitment_level = 0;
    std::vector<ShortClanUserData> users;
    void Describe(Fields& fields);
};

struct ClanUpdateResponse : ClanCreateResponse {
    std::string clanUserId;
    void Describe(Fields& fields);
};

struct ClanSearchResponse : ClanSummary {
    int32_t userCount = 0, maxClanSize = 0;
    std::string clanLeaderName;
    int32_t recruitment_level = 0, avatarId = 0;
    void Describe(Fields& fields);
};

struct ClanInfoUserData {
    std::string uid, companyName;
    int32_t clanPoints = 0, avatarId = 0, exp = 0, level = 0, allClanPoints = 0;
    void Describe(Fields& fields);
};

struct ClanInfoResponse : ClanSummary {
    std::string news;
    int32_t maxClanSize = 0, requestsCount = 0;
    EClanInvited invited = EClanInvited::NotInvited;
    int32_t recruitment_level = 0;
    std::string clanUserId;
    std::vector<ClanInfoUserData> users;
    void Describe(Fields& fields);
};

struct ClanUserDeleteResponse {
    EClanRemoved clanRemoved = EClanRemoved::NotRemoved;
    void Describe(Fields& fields);
};

struct EmptyResponse {
    void Describe(Fields&) {}
};

// ---- chat and help ----

struct ChatMessageData {
    std::string id;
    int32_t dtime = 0;   // its age in seconds
    std::string userid;  // empty: the clan's own notes
    std::string username, text;
    int32_t avatarId = 0, timestamp = 0;
    void Describe(Fields& fields);
    // "id:{} | userid:{} name:{}, timestamp:{} dtime:{}", for logs.
    std::string ToString() const;
};

struct SupportRequestResponse {
    std::string helpId;
    void Describe(Fields& fields);
};

struct SupportRequestData {
    std::string help_id, to_user_id, to_user_nick;
    int32_t to_user_avatar = 0, help_type = 0, object_id = 0;
    std::string ctime, description;
    void Describe(Fields& fields);
};

struct SupportToMemberResponse {
    std::string helpActId;
    void Describe(Fields& fields);
};

// ---- clan events ----

struct ClanEventData {
    int32_t eventId = 0;
    EClanEventType type = EClanEventType::Personal;
    int32_t timeToEnd = 0;  // seconds; below 1 it is over
    std::string counter;    // what is counted
    int32_t targetValue = 0, clanValue = 0, playerValue = 0, totalTime = 0, points = 0, resourcePoints = 0;
    EClanEventActivity active = EClanEventActivity::Disable;
    int32_t ftime = 0, nextEventTime = 0;
    void Describe(Fields& fields);
};

// Sent by the game: what its player did for an event.
struct RunningClanEventData {
    int32_t eventId = 0;
    std::string counter;
    int32_t count = 0, factoryCount = 0;
    void Describe(Fields& fields);
};

struct ClanEventsResponse {
    std::vector<ClanEventData> events;
    void Describe(Fields& fields);
};

struct ClanEventsProgressResponse {
    std::vector<int32_t> currentEvents, closedEvents;
    void Describe(Fields& fields);
};

struct UserProgressData {
    std::string id;
    int32_t val = 0;
    void Describe(Fields& fields);
};

struct ClanEventInfoResponse {
    std::vector<UserProgressData> userProgress;
    ClanEventData event;
    void Describe(Fields& fields);
};

struct ClanPointsAddResponse {
    int32_t playerAllTimeClanPoints = 0;
    void Describe(Fields& fields);
};

}  // namespace dawn

/*
 * Tells a Fields visitor which members of a record take part when it is written or read, so that
 * both directions share one list. Each Describe hands its members over by name through FIELDS, and
 * those names are also the ones on the wire. Records that extend another call the base's Describe
 * first and then add their own members. The two ToString methods make short lines for logs and
 * have no part in the exchange.
 */
#include "gameserver/protocol/Records.h"

#include "engine/base/Fields.h"

namespace dawn {

void RegisterResponse::Describe(Fields& fields) { FIELDS(uid, companyName); }

void ActionData::Describe(Fields& fields) { FIELDS(action, data, id); }

void SyncResponse::Describe(Fields& fields) { FIELDS(uid, actions); }

// `before` is left out here on purpose: listing it would put the game's own bookkeeping on the
// wire.
void LeaderboardRewardActionData::Describe(Fields& fields) { FIELDS(leaderboardId, place, week); }

void ClanExpelledActionData::Describe(Fields& fields) { FIELDS(clanId, name, icon); }
void ClanLeaderActionData::Describe(Fields& fields) { FIELDS(name, icon); }
void ClanSupportActionData::Describe(Fields& fields) {
    FIELDS(supporterId, supporterName, helpType, objectId, requestId);
}

void LeaderboardStatusResponse::Describe(Fields& fields) { FIELDS(pos, resetTime, value); }

void LeaderboardUserData::Describe(Fields& fields) { FIELDS(uid, companyName, level, avatarId, value, pos); }

void LeaderboardClanData::Describe(Fields& fields) {
    FIELDS(clanId, name, icon, leaderName, maxClanSize, usersCount, value, pos);
}
// With pos 3, name Wolves and value 120 this gives "#3 Wolves v:120".
std::string LeaderboardClanData::ToString() const {
    return "#" + std::to_string(pos) + " " + name + " v:" + std::to_string(value);
}

void ClanStatusResponse::Describe(Fields& fields) {
    FIELDS(status, reasonCode, clanId, leaderId, clanUserId, clanName);
}

void ShortClanUserData::Describe(Fields& fields) { FIELDS(uid, companyName, clanPoints); }

void ClanSummary::Describe(Fields& fields) { FIELDS(clanId, leaderId, name, icon, description, rating, points); }

void ClanCreateResponse::Describe(Fields& fields) {
    // Describe is not virtual, and the one here hides the base's. The qualified name is needed: a
    // plain Describe(fields) would call itself without end.
    ClanSummary::Describe(fields);
    FIELDS(news, recruitment_level, users);
}

void ClanUpdateResponse::Describe(Fields& fields) {
    // Goes through two levels: seven members of ClanSummary, three of ClanCreateResponse, then
    // clanUserId, eleven in all.
    ClanCreateResponse::Describe(fields);
    FIELDS(clanUserId);
}

void ClanSearchResponse::Describe(Fields& fields) {
    ClanSummary::Describe(fields);
    FIELDS(userCount, maxClanSize, clanLeaderName, recruitment_level, avatarId);
}

void ClanInfoUserData::Describe(Fields& fields) {
    FIELDS(uid, companyName, clanPoints, avatarId, exp, level, allClanPoints);
}

void ClanInfoResponse::Describe(Fields& fields) {
    ClanSummary::Describe(fields);
    FIELDS(news, maxClanSize, requestsCount, invited, recruitment_level, clanUserId, users);
}

void ClanUserDeleteResponse::Describe(Fields& fields) { FIELDS(clanRemoved); }

void ChatMessageData::Describe(Fields& fields) { FIELDS(id, dtime, userid, username, text, avatarId, timestamp); }
// The text of the message is left out of the log line. Both numbers are printed as they came, with
// no conversion to a date.
std::string ChatMessageData::ToString() const {
    return "id:" + id + " | userid:" + userid + " name:" + username + ", timestamp:" + std::to_string(timestamp) +
           " dtime:" + std::to_string(dtime);
}

void SupportRequestResponse::Describe(Fields& fields) { FIELDS(helpId); }

void SupportRequestData::Describe(Fields& fields) {
    FIELDS(help_id, to_user_id, to_user_nick, to_user_avatar, help_type, object_id, ctime, description);
}

void SupportToMemberResponse::Describe(Fields& fields) { FIELDS(helpActId); }

void ClanEventData::Describe(Fields& fields) {
    FIELDS(eventId, type, timeToEnd, counter, targetValue, clanValue, playerValue, totalTime, points, resourcePoints,
           active, ftime, nextEventTime);
}

void RunningClanEventData::Describe(Fields& fields) { FIELDS(eventId, counter, count, factoryCount); }

void ClanEventsResponse::Describe(Fields& fields) { FIELDS(events); }

void ClanEventsProgressResponse::Describe(Fields& fields) { FIELDS(currentEvents, closedEvents); }

void UserProgressData::Describe(Fields& fields) { FIELDS(id, val); }

void ClanEventInfoResponse::Describe(Fields& fields) { FIELDS(userProgress, event); }

void ClanPointsAddResponse::Describe(Fields& fields) { FIELDS(playerAllTimeClanPoints); }

}  // namespace dawn

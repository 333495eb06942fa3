#include "gameserver/protocol/Records.h"

#include "engine/base/Fields.h"

namespace dawn {

void RegisterResponse::Describe(Fields& fields) {
    fields.Add("uid", uid);
    fields.Add("companyName", companyName);
}

void ActionData::Describe(Fields& fields) {
    fields.Add("action", action);
    fields.Add("data", data);
}

void SyncResponse::Describe(Fields& fields) {
    fields.Add("uid", uid);
    fields.Add("actions", actions);
}

void LeaderboardRewardActionData::Describe(Fields& fields) {
    fields.Add("leaderboardId", leaderboardId);
    fields.Add("place", place);
}

void ClanSupportActionData::Describe(Fields& fields) {
    fields.Add("supporterId", supporterId);
    fields.Add("supporterName", supporterName);
    fields.Add("helpType", helpType);
    fields.Add("objectId", objectId);
    fields.Add("requestId", requestId);
}

void LeaderboardStatusResponse::Describe(Fields& fields) {
    fields.Add("pos", pos);
    fields.Add("resetTime", resetTime);
    fields.Add("value", value);
}

void LeaderboardUserData::Describe(Fields& fields) {
    fields.Add("uid", uid);
    fields.Add("companyName", companyName);
    fields.Add("level", level);
    fields.Add("avatarId", avatarId);
    fields.Add("value", value);
    fields.Add("pos", pos);
}

void LeaderboardClanData::Describe(Fields& fields) {
    fields.Add("clanId", clanId);
    fields.Add("name", name);
    fields.Add("icon", icon);
    fields.Add("leaderName", leaderName);
    fields.Add("maxClanSize", maxClanSize);
    fields.Add("usersCount", usersCount);
    fields.Add("value", value);
    fields.Add("pos", pos);
}
std::string LeaderboardClanData::ToString() const {
    return "#" + std::to_string(pos) + " " + name + " v:" + std::to_string(value);
}

void ClanStatusResponse::Describe(Fields& fields) {
    fields.Add("status", status);
    fields.Add("reasonCode", reasonCode);
    fields.Add("clanId", clanId);
    fields.Add("leaderId", leaderId);
    fields.Add("clanUserId", clanUserId);
    fields.Add("clanName", clanName);
}

void ShortClanUserData::Describe(Fields& fields) {
    fields.Add("uid", uid);
    fields.Add("companyName", companyName);
    fields.Add("clanPoints", clanPoints);
}

void ClanSummary::Describe(Fields& fields) {
    fields.Add("clanId", clanId);
    fields.Add("leaderId", leaderId);
    fields.Add("name", name);
    fields.Add("icon", icon);
    fields.Add("description", description);
    fields.Add("rating", rating);
    fields.Add("points", points);
}

void ClanCreateResponse::Describe(Fields& fields) {
    ClanSummary::Describe(fields);
    fields.Add("news", news);
    fields.Add("recruitment_level", recruitment_level);
    fields.Add("users", users);
}

void ClanUpdateResponse::Describe(Fields& fields) {
    ClanCreateResponse::Describe(fields);
    fields.Add("clanUserId", clanUserId);
}

void ClanSearchResponse::Describe(Fields& fields) {
    ClanSummary::Describe(fields);
    fields.Add("userCount", userCount);
    fields.Add("maxClanSize", maxClanSize);
    fields.Add("clanLeaderName", clanLeaderName);
    fields.Add("recruitment_level", recruitment_level);
    fields.Add("avatarId", avatarId);
}

void ClanInfoUserData::Describe(Fields& fields) {
    fields.Add("uid", uid);
    fields.Add("companyName", companyName);
    fields.Add("clanPoints", clanPoints);
    fields.Add("avatarId", avatarId);
    fields.Add("exp", exp);
    fields.Add("level", level);
    fields.Add("allClanPoints", allClanPoints);
}

void ClanInfoResponse::Describe(Fields& fields) {
    ClanSummary::Describe(fields);
    fields.Add("news", news);
    fields.Add("maxClanSize", maxClanSize);
    fields.Add("requestsCount", requestsCount);
    fields.Add("invited", invited);
    fields.Add("recruitment_level", recruitment_level);
    fields.Add("clanUserId", clanUserId);
    fields.Add("users", users);
}

void ClanUserDeleteResponse::Describe(Fields& fields) { fields.Add("clanRemoved", clanRemoved); }

void ChatMessageData::Describe(Fields& fields) {
    fields.Add("id", id);
    fields.Add("dtime", dtime);
    fields.Add("userid", userid);
    fields.Add("username", username);
    fields.Add("text", text);
    fields.Add("avatarId", avatarId);
    fields.Add("timestamp", timestamp);
}
std::string ChatMessageData::ToString() const {
    return "id:" + id + " | userid:" + userid + " name:" + username + ", timestamp:" + std::to_string(timestamp) +
           " dtime:" + std::to_string(dtime);
}

void SupportRequestResponse::Describe(Fields& fields) { fields.Add("helpId", helpId); }

void SupportRequestData::Describe(Fields& fields) {
    fields.Add("help_id", help_id);
    fields.Add("to_user_id", to_user_id);
    fields.Add("to_user_nick", to_user_nick);
    fields.Add("to_user_avatar", to_user_avatar);
    fields.Add("help_type", help_type);
    fields.Add("object_id", object_id);
    fields.Add("ctime", ctime);
    fields.Add("description", description);
}

void SupportToMemberResponse::Describe(Fields& fields) { fields.Add("helpActId", helpActId); }

void ClanEventData::Describe(Fields& fields) {
    fields.Add("eventId", eventId);
    fields.Add("type", type);
    fields.Add("timeToEnd", timeToEnd);
    fields.Add("counter", counter);
    fields.Add("targetValue", targetValue);
    fields.Add("clanValue", clanValue);
    fields.Add("playerValue", playerValue);
    fields.Add("totalTime", totalTime);
    fields.Add("points", points);
    fields.Add("resourcePoints", resourcePoints);
    fields.Add("active", active);
    fields.Add("ftime", ftime);
    fields.Add("nextEventTime", nextEventTime);
}

void RunningClanEventData::Describe(Fields& fields) {
    fields.Add("eventId", eventId);
    fields.Add("counter", counter);
    fields.Add("count", count);
    fields.Add("factoryCount", factoryCount);
}

void ClanEventsResponse::Describe(Fields& fields) { fields.Add("events", events); }

void ClanEventsProgressResponse::Describe(Fields& fields) {
    fields.Add("currentEvents", currentEvents);
    fields.Add("closedEvents", closedEvents);
}

void UserProgressData::Describe(Fields& fields) {
    fields.Add("id", id);
    fields.Add("val", val);
}

void ClanEventInfoResponse::Describe(Fields& fields) {
    fields.Add("userProgress", userProgress);
    fields.Add("event", event);
}

void ClanPointsAddResponse::Describe(Fields& fields) { fields.Add("playerAllTimeClanPoints", playerAllTimeClanPoints); }

}  // namespace dawn

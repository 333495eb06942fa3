#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Json.h"
#include "engine/random/Random.h"
#include "engine/tasks/Task.h"
#include "game/server/ResponseData.h"
#include "gameserver/protocol/Asker.h"
#include "gameserver/protocol/Records.h"

namespace dawn {

class IServerSettingsConfig {
public:
    virtual ~IServerSettingsConfig() = default;
    virtual std::string Path() const = 0;
    // Signs questions and answers; the server has the same.
    virtual std::string Salt() const = 0;
    // Tells a server of our own that the player whose device has that secret is about to ask.
    virtual void Expect(const std::string& udid) const {}
};

struct ServerRequestData {
    int32_t rand = 0;  // the answer repeats it
    std::string url;
};

// Asks the game server. Each question is signed, and an answer counts only if it is signed too and repeats the
// question's number. Any number of questions may be open at once; none is repeated. Whatever a server says is cut to
// what ServerLimits allow.
class ServerUser : public std::enable_shared_from_this<ServerUser> {
public:
    ServerUser(const std::string& udid, std::string version, const IServerSettingsConfig& settings);

    // The name by which the server knows the player. The id that his device keeps is a secret, and never sent.
    const std::string& UserID() const { return asker.Id(); }

    // Signs an action with its values, such as "action=clanInfo&clanId=c3".
    ServerRequestData RequestData(const std::string& action);
    // Reads an answer. It is valid only when it is one to this request.
    ResponseData<Json> GenerateResponse(const ServerRequestData& request, std::string_view body);

protected:
    template <class T>
    Task<ResponseData<T>> ProcessAction(std::string action, CancellationToken cancel = {});
    // Gives an action's id as it is told again: with the mark of this server.
    std::string MarkedId(std::string id) const;

private:
    Task<ResponseData<Json>> ProcessRequest(std::string action, CancellationToken cancel);
    // Logs a line, once.
    void Warn(const std::string& line);

    const std::string version, path, salt;
    Asker asker;
    Random randGenerator;
    std::vector<std::string> warnings;
};

// What a player did for his clan, and with what.
struct SyncPointData {
    int32_t Points = 0;
    std::string Source;
    std::string Id;  // no other report has it
};

// All that the game asks its server. The methods check nothing and remember nothing.
class QuillonServerUser : public ServerUser {
public:
    using ServerUser::ServerUser;
    template <class T>
    using Response = Task<ResponseData<T>>;

    // ---- account and leaderboards ----

    Response<RegisterResponse> Register(const std::string& userName, int avatarIndex);
    // `done` has the ids of all actions that the server may forget.
    Response<SyncResponse> Sync(int virodaCenterNumber, int points, int gems, int spentOnInApps,
                                std::vector<std::string> done = {}, int pointsOfEarlierWeeks = 0);
    Response<LeaderboardStatusResponse> LeaderboardPlace(const std::string& leaderboardID);
    Response<std::vector<LeaderboardUserData>> LeaderboardUsers(const std::string& leaderboardID, int fromPlace,
                                                                int usersAmount, CancellationToken cancel = {});
    Response<std::vector<LeaderboardClanData>> LeaderboardClans(const std::string& leaderboardID, int fromPlace,
                                                                int usersAmount, CancellationToken cancel = {});

    // ---- clans ----

    Response<ClanStatusResponse> ClanStatus();
    Response<ClanCreateResponse> ClanCreate(const std::string& name, const std::string& icon,
                                            const std::string& description, int recruitmentLevel);
    Response<ClanUpdateResponse> ClanUpdateInfo(const std::string& clanId, const std::string& name,
                                                const std::string& icon, const std::string& description,
                                                int recruitmentLevel, const std::string& news);
    Response<std::vector<ClanSearchResponse>> SearchClans(const std::string& searchQuery, EClanSearchOption option,
                                                          EClanSearchSort sort);
    Response<ClanInfoResponse> ClanInfo(const std::string& clanId);
    Response<ClanUserDeleteResponse> ClanUserDelete(const std::string& clanId, const std::string& uid);
    // Lets somebody who was sent away join again.
    Response<EmptyResponse> ClanInvite(const std::string& clanId, const std::string& uid);
    Response<EmptyResponse> ClanJoinRequest(const std::string& clanId);
    Response<EmptyResponse> ClanMakeNewLeader(const std::string& clanId, const std::string& newLeaderId);

    // ---- chat and help ----

    // `sending` is any text of its own: the same one for a line that is sent again.
    Response<EmptyResponse> SendMessage(const std::string& clanId, const std::string& text,
                                        const std::string& sending = "", CancellationToken cancel = {});
    // `timestamp` is the time of the oldest message wanted, in seconds since 1970.
    Response<std::vector<ChatMessageData>> GetMessages(const std::string& clanId, int64_t timestamp,
                                                       CancellationToken cancel = {});
    Response<SupportRequestResponse> SendSupportRequest(TypeSupport helpType, int objectId, int lifeTimeSeconds,
                                                        const std::string& description, CancellationToken cancel = {});
    Response<std::vector<SupportRequestData>> GeSupportRequests(CancellationToken cancel = {});
    Response<SupportToMemberResponse> SupportToMember(const std::string& helpId, CancellationToken cancel = {});

    // ---- clan events ----

    Response<ClanEventsResponse> ClanEvents(const std::string& clanId, const std::string& clanUserId,
                                            const std::vector<RunningClanEventData>& events);
    Response<ClanEventsProgressResponse> ClanEventsProgress(const std::string& clanId, const std::string& clanUserId,
                                                            const std::vector<RunningClanEventData>& events);
    Response<ClanEventInfoResponse> ClanEventInfo(int eventId);
    Response<ClanPointsAddResponse> ClanPointsAdd(const SyncPointData& data);
};

}  // namespace dawn

/*
 * Turns each thing the game asks of its server into a signed request, and the reply into a typed
 * result or an error code. The public methods at the end only write an action's text and hand it
 * to ProcessAction. That one awaits ProcessRequest, which sends the question and has
 * GenerateResponse check the reply, and then converts the data; exceptions end there. All requests
 * of one user share the asker, which builds the urls and may learn from a reply that a question
 * has to be put anew.
 */
#include "game/server/ServerUser.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/FieldsJson.h"
#include "engine/net/LocalHttp.h"
#include "engine/services/Outside.h"
#include "engine/system/Encoding.h"
#include "engine/system/Hash.h"
#include "engine/text/Format.h"
#include "framework/core/StringExtensions.h"
#include "framework/localization/Localization.h"
#include "framework/session/RunningGame.h"
#include "game/server/ServerLimits.h"

namespace dawn {

namespace {

// The outer object of each answer. `data` stays untyped here, so that one envelope fits all
// actions; ProcessAction converts it afterwards.
struct Envelope {
    int32_t error = 0;
    std::string msg;
    int32_t rand = 0;
    Json data;
    void Describe(Fields& fields) { FIELDS(error, msg, rand, data); }
};

// Finds the piece of that name, up to the next `=`: "hash=5d4&json={...}". The last one counts.
std::string_view PieceOf(std::string_view body, std::string_view name) {
    std::string_view found;
    while (!body.empty()) {
        std::string_view piece = SubstringBefore(body, '&');
        // Drops the piece together with its `&`. The last piece has none behind it, and without
        // the min the view would be shortened by more than it has.
        body.remove_prefix(std::min(piece.size() + 1, body.size()));
        const size_t end = piece.find('=');
        if (end == piece.npos || piece.substr(0, end) != name) continue;
        piece.remove_prefix(end + 1);
        // The value ends at a further `=`, just as the piece ended at `&`. A JSON text that held
        // either one raw would arrive here shortened, and its hash would no longer fit.
        found = SubstringBefore(piece, '=');
    }
    return found;
}

}  // namespace

// `salt` in asker(udid, salt) is the member, not a parameter. It is ready by then only because the
// class declares it before `asker`; members are initialized in the order of their declaration.
ServerUser::ServerUser(const std::string& udid, std::string version, const IServerSettingsConfig& settings)
    : version(std::move(version)), path(settings.Path()), salt(settings.Salt()), asker(udid, salt) {}

// Draws a new number for each question. It is returned beside the url because GenerateResponse
// needs it to tell this question's answer from that to another.
ServerRequestData ServerUser::RequestData(const std::string& action) {
    const int32_t rand = randGenerator.Int(0, INT32_MAX);
    return {rand, asker.Question(path, version, rand, action)};
}

// The checks go from cheap to costly, and the order matters: the hash is compared over the text
// exactly as it came, then the values are counted, and only then is it parsed. Parsing may raise;
// ProcessAction catches that.
ResponseData<Json> ServerUser::GenerateResponse(const ServerRequestData& request, std::string_view body) {
    const std::string json(PieceOf(body, "json"));
    if (Md5(json + salt) != PieceOf(body, "hash")) return ResponseData<Json>::Error(ERROR_CODE_INVALID_RESPONSE);
    if (HasTooManyValues(json)) {
        Warn("The game server says more than anybody could read. The answer is left out.");
        // This is invalid with code 0, unlike a wrong hash or number: the answer was signed
        // properly, it is just too big to read.
        return ResponseData<Json>{};
    }
    auto envelope = FromJson<Envelope>(Json::Parse(json));
    // A properly signed answer to another question ends here, for instance one with 17 where this
    // request drew 42.
    if (envelope.rand != request.rand) return ResponseData<Json>::Error(ERROR_CODE_INVALID_RESPONSE);
    // A message alone also makes the answer an error, even when the code is 0. The message itself
    // isn't passed on, so the caller then sees an invalid answer with code 0.
    if (envelope.error != 0 || !envelope.msg.empty()) return ResponseData<Json>::Error(envelope.error);
    bool isCut = false;
    // Cut before the conversion to a type, so that ProcessAction builds its lists and texts from
    // the limited data only.
    Json data = WithinLimits(envelope.data, isCut);
    if (isCut) Warn("The game server says more than any game could ask for. The rest is left out.");
    return ResponseData<Json>::Valid(std::move(data));
}

// Compares whole lines, so a line with a changing part, such as an id, would be logged each time
// and make the list grow. The lines given to it here are all fixed.
void ServerUser::Warn(const std::string& line) {
    if (std::ranges::count(warnings, line)) return;
    warnings.push_back(line);
    LogWarning(line);
}

std::string ServerUser::MarkedId(std::string id) const {
    std::erase_if(id, [](char each) { return each == ',' || each == '@'; });  // or it would be several
    // An empty id stays empty. With the mark added it would look like a real one. Otherwise "a,b"
    // becomes "ab" and the mark, which Sync can join with commas again.
    return id.empty() ? "" : id + asker.Mark();
}

Task<ResponseData<Json>> ServerUser::ProcessRequest(std::string action, CancellationToken cancel) {
    // A game that was left saves nothing any more, so it neither asks nor hears.
    const CancellationToken game(RunningGame::Get().life);
    // Raises before anything is sent. The same check follows each wait, since the game may be left
    // while an answer is under way.
    game.ThrowIfCancelled();
    ServerRequestData request = RequestData(action);
    // Holds `request` by reference, so a second call sends the url that was assigned in between,
    // not the first one.
    const auto send = [&] {
        return Outside::Get().http.Send({.url = request.url, .sizeLimit = LongestAnswer}, cancel);
    };
    HttpResponse response = co_await send();
    game.ThrowIfCancelled();
    // When the asker has learnt something from the reply, the question is built anew, with a new
    // number, and sent once more. The second reply replaces the first in all that follows, and
    // isn't given to Learn, so this cannot go round in circles.
    if (asker.Learn(response)) {
        request = RequestData(action);
        response = co_await send();
        game.ThrowIfCancelled();
    } else if (response.status == Turn::IsTaken) {
        // Only logs. The reply still runs through the checks below, which decide what the caller
        // gets.
        Warn("Another game server answers than before. Whoever wants to play on that one starts the game anew.");
    }
    // Has to come before the general check for failure, which would turn a missing connection into
    // code 0.
    if (response.outcome == HttpOutcome::NoConnection) co_return ResponseData<Json>::Error(ERROR_CODE_NO_INTERNET);
    if (response.outcome != HttpOutcome::Success) {
        // Status 200 with a failed outcome means that the server did reply but its body could not
        // be taken in full. Other failures pass without a line in the log.
        if (response.status == 200) Warn("An answer of the game server is too long, or broken off.");
        co_return ResponseData<Json>{};
    }
    ResponseData<Json> answer = GenerateResponse(request, response.body);
    // What GenerateResponse has already refused goes back at once, without the warning below. All
    // else, errors told by the server included, counts only if the asker also recognizes the reply
    // as one to this url.
    if (answer.errorCode == ERROR_CODE_INVALID_RESPONSE || asker.IsAnswer(response, request.url)) co_return answer;
    Warn("Somebody else answers for the game server.");
    co_return ResponseData<Json>::Error(ERROR_CODE_INVALID_RESPONSE);
}

// Turns whatever ProcessRequest gives or raises into a ResponseData, so callers need no try. The
// template is defined in this file and not in the header, so a request with a new response type
// has to be written here too.
template <class T>
Task<ResponseData<T>> ServerUser::ProcessAction(std::string action, CancellationToken cancel) {
    try {
        // The action is taken by value because this coroutine lives on after its caller has
        // returned. The public methods copy their reference parameters into that text before the
        // first wait, so those needn't outlive the call.
        const ResponseData<Json> response = co_await ProcessRequest(std::move(action), cancel);
        // The code goes on unchanged, while the data is a fresh, empty T.
        if (!response.isValid) co_return ResponseData<T>::Error(response.errorCode);
        co_return ResponseData<T>::Valid(FromJson<T>(response.data));
    } catch (const std::exception&) {
        // Cancelled, or an answer that cannot be read.
        co_return ResponseData<T>{};
    }
}

namespace {

// Writes an action's text. Ids are encoded like all other texts: they come from other players' records.
class Action {
public:
    // The action's name and the field names are written as they are, without encoding, so they
    // must be plain literals as in the calls below.
    explicit Action(const char* name) : text(std::string("action=") + name) {}
    // With("clanId", "c3") appends "&clanId=c3". Encoding the value keeps an `&` or `=` in a
    // player's text from starting another field.
    Action& With(const char* name, std::string_view value) {
        text += std::string("&") + name + "=" + FormEncode(value);
        return *this;
    }
    Action& With(const char* name, int64_t value) { return With(name, std::to_string(value)); }
    template <class T>
        requires std::is_enum_v<T>
    Action& With(const char* name, T value) {
        // Enums travel as their numbers, so changing the order of their values changes what the
        // server is told.
        return With(name, static_cast<int64_t>(value));
    }
    // Lets a finished chain be passed straight to ProcessAction, which takes a string. It gives a
    // copy, so the temporary Action may end with the statement.
    operator std::string() const { return text; }

private:
    std::string text;
};

}  // namespace

// ---- account and leaderboards ----

Task<ResponseData<RegisterResponse>> QuillonServerUser::Register(const std::string& userName, int avatarIndex) {
    return ProcessAction<RegisterResponse>(
        Action("register").With("companyName", userName).With("avatarId", avatarIndex));
}

// Unlike its neighbours this is a coroutine itself, because it changes the answer before giving it
// back. `done` is taken by value and therefore lives in the coroutine.
Task<ResponseData<SyncResponse>> QuillonServerUser::Sync(int virodaCenterNumber, int points, int gems,
                                                         int spentOnInApps, std::vector<std::string> done,
                                                         int pointsOfEarlierWeeks) {
    std::string ids;
    // Joins the ids with commas: "a" and "b" give "a,b", and no ids give an empty value, which is
    // sent all the same.
    for (const std::string& id : done) ids += (ids.empty() ? "" : ",") + id;
    // Both point counts go out one higher than they are: 0 is sent as 1. They are widened to 64
    // bits before the addition, so 2147483647 becomes 2147483648 instead of overflowing an int.
    auto response = co_await ProcessAction<SyncResponse>(Action("sync")
                                                             .With("exp", 0)
                                                             .With("level", virodaCenterNumber)
                                                             .With("collItemsGot", int64_t{points} + 1)
                                                             .With("money", gems)
                                                             .With("payments", spentOnInApps)
                                                             .With("done", ids)
                                                             .With("collItemsBefore", int64_t{pointsOfEarlierWeeks} + 1)
                                                             .With("lang", Localization::Get().Language().Get()));
    // Marks the ids before anybody sees them, so that callers remember them, and give them back in
    // `done`, in this form only. After an error the data is a default one.
    for (ActionData& action : response.data.actions) action.id = MarkedId(std::move(action.id));
    co_return response;
}

Task<ResponseData<LeaderboardStatusResponse>> QuillonServerUser::LeaderboardPlace(const std::string& leaderboardID) {
    return ProcessAction<LeaderboardStatusResponse>(
        Action("leaderboardWeeklyUserRank").With("leaderboardId", leaderboardID));
}

// Builds the question for one page of a table; players and clans differ only in the action's name.
// The place and the amount go out unchecked, but an answer's list is cut to 250 entries, so asking
// for 300 brings 250 at most.
static Action PageOf(const char* action, const std::string& leaderboardID, int fromPlace, int amount) {
    return Action(action).With("leaderboardId", leaderboardID).With("pos", fromPlace).With("num", amount);
}

Task<ResponseData<std::vector<LeaderboardUserData>>> QuillonServerUser::LeaderboardUsers(
    const std::string& leaderboardID, int fromPlace, int usersAmount, CancellationToken cancel) {
    return ProcessAction<std::vector<LeaderboardUserData>>(
        PageOf("leaderboardWeekly", leaderboardID, fromPlace, usersAmount), cancel);
}

Task<ResponseData<std::vector<LeaderboardClanData>>> QuillonServerUser::LeaderboardClans(
    const std::string& leaderboardID, int fromPlace, int usersAmount, CancellationToken cancel) {
    return ProcessAction<std::vector<LeaderboardClanData>>(PageOf("leaderboard", leaderboardID, fromPlace, usersAmount),
                                                           cancel);
}

// ---- clans ----

Task<ResponseData<ClanStatusResponse>> QuillonServerUser::ClanStatus() {
    return ProcessAction<ClanStatusResponse>(Action("clanStatus"));
}

Task<ResponseData<ClanCreateResponse>> QuillonServerUser::ClanCreate(const std::string& name, const std::string& icon,
                                                                     const std::string& description,
                                                                     int recruitmentLevel) {
    return ProcessAction<ClanCreateResponse>(Action("clanCreate")
                                                 .With("name", name)
                                                 .With("icon", icon)
                                                 .With("recruitment_level", recruitmentLevel)
                                                 .With("description", description)
                                                 .With("lang", Localization::Get().Language().Get()));
}

// Sends all values each time, even empty ones, and nothing tells the server which of them changed.
// The language goes along in ClanCreate only.
Task<ResponseData<ClanUpdateResponse>> QuillonServerUser::ClanUpdateInfo(
    const std::string& clanId, const std::string& name, const std::string& icon, const std::string& description,
    int recruitmentLevel, const std::string& news) {
    return ProcessAction<ClanUpdateResponse>(Action("clanUpdateInfo")
                                                 .With("clanId", clanId)
                                                 .With("recruitment_level", recruitmentLevel)
                                                 .With("name", name)
                                                 .With("icon", icon)
                                                 .With("description", description)
                                                 .With("news", news));
}

// Both enums go out as numbers, the option under the name "showAll".
Task<ResponseData<std::vector<ClanSearchResponse>>> QuillonServerUser::SearchClans(const std::string& searchQuery,
                                                                                   EClanSearchOption option,
                                                                                   EClanSearchSort sort) {
    return ProcessAction<std::vector<ClanSearchResponse>>(
        Action("clanSearch").With("query", searchQuery).With("showAll", option).With("sortType", sort));
}

Task<ResponseData<ClanInfoResponse>> QuillonServerUser::ClanInfo(const std::string& clanId) {
    return ProcessAction<ClanInfoResponse>(Action("clanInfo").With("clanId", clanId));
}

// `uid` is the member to remove, not the player who asks. ClanInvite and ClanMakeNewLeader name
// the other player in the same way.
Task<ResponseData<ClanUserDeleteResponse>> QuillonServerUser::ClanUserDelete(const std::string& clanId,
                                                                             const std::string& uid) {
    return ProcessAction<ClanUserDeleteResponse>(Action("clanUserDelete").With("clanId", clanId).With("uid", uid));
}

Task<ResponseData<EmptyResponse>> QuillonServerUser::ClanInvite(const std::string& clanId, const std::string& uid) {
    return ProcessAction<EmptyResponse>(Action("clanInvite").With("clanId", clanId).With("uid", uid));
}

Task<ResponseData<EmptyResponse>> QuillonServerUser::ClanJoinRequest(const std::string& clanId) {
    return ProcessAction<EmptyResponse>(Action("clanRequestAdd").With("clanId", clanId));
}

Task<ResponseData<EmptyResponse>> QuillonServerUser::ClanMakeNewLeader(const std::string& clanId,
                                                                       const std::string& newLeaderId) {
    return ProcessAction<EmptyResponse>(Action("clanNewLead").With("clanId", clanId).With("uid", newLeaderId));
}

// ---- chat and help ----

Task<ResponseData<EmptyResponse>> QuillonServerUser::SendMessage(const std::string& clanId, const std::string& text,
                                                                 const std::string& sending, CancellationToken cancel) {
    // `sending` is written even when it is empty. The text goes out in full length: the limits cut
    // only what comes back.
    return ProcessAction<EmptyResponse>(
        Action("wallMessageAdd").With("clanId", clanId).With("text", text).With("sending", sending), cancel);
}

// If more than 250 messages come back, the first 250 in the server's order are kept.
Task<ResponseData<std::vector<ChatMessageData>>> QuillonServerUser::GetMessages(const std::string& clanId,
                                                                                int64_t timestamp,
                                                                                CancellationToken cancel) {
    return ProcessAction<std::vector<ChatMessageData>>(
        Action("wallMessageList").With("clanId", clanId).With("format", "json").With("timestamp", timestamp), cancel);
}

Task<ResponseData<SupportRequestResponse>> QuillonServerUser::SendSupportRequest(TypeSupport helpType, int objectId,
                                                                                 int lifeTimeSeconds,
                                                                                 const std::string& description,
                                                                                 CancellationToken cancel) {
    // The field is called "udid", but it carries UserID(), the public name. The device's own id
    // must not be put here, as it is a secret. The same holds for the two methods below.
    return ProcessAction<SupportRequestResponse>(Action("helpRequest")
                                                     .With("udid", UserID())
                                                     .With("helpType", helpType)
                                                     .With("objectId", objectId)
                                                     .With("lifetime", lifeTimeSeconds)
                                                     .With("description", description),
                                                 cancel);
}

Task<ResponseData<std::vector<SupportRequestData>>> QuillonServerUser::GeSupportRequests(CancellationToken cancel) {
    return ProcessAction<std::vector<SupportRequestData>>(Action("helpList").With("udid", UserID()), cancel);
}

Task<ResponseData<SupportToMemberResponse>> QuillonServerUser::SupportToMember(const std::string& helpId,
                                                                               CancellationToken cancel) {
    return ProcessAction<SupportToMemberResponse>(Action("helpAct").With("udid", UserID()).With("helpId", helpId),
                                                  cancel);
}

// ---- clan events ----

static Action EventsOf(const char* action, const std::string& clanId, const std::string& clanUserId,
                       const std::vector<RunningClanEventData>& events) {
    // The whole list travels as one value: it is written as JSON first and then encoded by With,
    // so the signs within the JSON cannot break up the question.
    return Action(action).With("clanId", clanId).With("clanUserId", clanUserId).With("events", ToJson(events).Write());
}

Task<ResponseData<ClanEventsResponse>> QuillonServerUser::ClanEvents(const std::string& clanId,
                                                                     const std::string& clanUserId,
                                                                     const std::vector<RunningClanEventData>& events) {
    return ProcessAction<ClanEventsResponse>(EventsOf("clanEvents", clanId, clanUserId, events));
}

// Sends the same values as ClanEvents; the action's name and the type of the answer make the
// difference.
Task<ResponseData<ClanEventsProgressResponse>> QuillonServerUser::ClanEventsProgress(
    const std::string& clanId, const std::string& clanUserId, const std::vector<RunningClanEventData>& events) {
    return ProcessAction<ClanEventsProgressResponse>(EventsOf("clanEventsProgress", clanId, clanUserId, events));
}

Task<ResponseData<ClanEventInfoResponse>> QuillonServerUser::ClanEventInfo(int eventId) {
    return ProcessAction<ClanEventInfoResponse>(Action("clanEventInfo").With("eventId", eventId));
}

// Sends the Id as the caller made it, under "report". Nothing here creates one or checks that it
// is new.
Task<ResponseData<ClanPointsAddResponse>> QuillonServerUser::ClanPointsAdd(const SyncPointData& data) {
    return ProcessAction<ClanPointsAddResponse>(
        Action("clanPointsAdd").With("points", data.Points).With("source", data.Source).With("report", data.Id));
}

}  // namespace dawn

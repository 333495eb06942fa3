#include "gameserver/Actions.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <map>

#include "engine/content/FieldsJson.h"
#include "engine/text/Text.h"
#include "gameserver/Neighbours.h"

namespace dawn::gameserver {

const std::string& Call::Text(std::string_view name) const {
    static const std::string none;
    auto found = std::ranges::find(form, name, [](const auto& entry) { return std::string_view(entry.first); });
    return found == form.end() ? none : found->second;
}

int32_t Call::Whole(std::string_view name) const {
    const std::string& text = Text(name);
    int32_t value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

namespace {

void Require(bool condition, ServerError otherwise) {
    if (!condition) throw Refused{otherwise};
}

// Sums of what players report stay whole numbers of the protocol.
int32_t Limited(int64_t points) { return static_cast<int32_t>(std::clamp<int64_t>(points, 0, INT32_MAX)); }

// ---- account and leaderboards ----

constexpr const char* MergeLeaderboard = "coll_items";

struct Rank {
    Person person;
    int32_t points;
};

// Everybody but one, best first. The game puts its own player into the list.
std::vector<Rank> Ranking(const Community& community, const std::string& without, double part) {
    std::vector<Rank> ranks;
    for (const Account& account : community.accounts) {
        if (account.uid != without) ranks.push_back({account, account.WeeklyPoints()});
    }
    for (int32_t number = 0; number < neighbours::Count; ++number) {
        ranks.push_back({neighbours::Get(number), neighbours::WeeklyPoints(number, community.week, part)});
    }
    std::ranges::stable_sort(ranks, std::greater(), &Rank::points);
    return ranks;
}

int32_t PlaceOf(const Community& community, const Account& account, double part) {
    std::vector<Rank> others = Ranking(community, account.uid, part);
    return 1 + static_cast<int32_t>(std::ranges::count_if(
                   others, [&](const Rank& other) { return other.points > account.WeeklyPoints(); }));
}

double PartOfWeek(const Community& community, UnixTime now) {
    return std::max(static_cast<double>(now - StartOfWeek(community.week)) / Week, 0.0);
}

// The rows that a page asks for: `num` of them, the first being that at place `pos`.
template <class T>
std::vector<T> Page(const Call& call, std::vector<T> rows) {
    int32_t size = static_cast<int32_t>(rows.size());
    int32_t from = std::clamp(call.Whole("pos"), 1, size + 1) - 1;
    int32_t count = std::clamp(call.Whole("num"), 0, size - from);
    for (int32_t i = 0; i < size; ++i) rows[i].pos = i + 1;
    return {rows.begin() + from, rows.begin() + from + count};
}

Json Register(Call& call) {
    const std::string& name = call.Text("companyName");
    Require(!name.empty(), ServerError::BadRequest);
    bool isTaken = neighbours::HasName(name) || std::ranges::any_of(call.community.accounts, [&](const Account& other) {
                       return other.name == name && other.uid != call.me.uid;
                   });
    Require(!isTaken, ServerError::NickInUse);
    call.me.name = name;
    call.me.avatar = call.Whole("avatarId");
    return ToJson(RegisterResponse{.uid = call.me.uid, .companyName = name});
}

Json Sync(Call& call) {
    Account& me = call.me;
    int32_t merges = std::max(call.Whole("collItemsGot"), 0);
    // The first time, or after the player went back to an older game: counted from here.
    if (me.merges == 0 || merges < me.mergesBefore) me.mergesBefore = merges;
    me.merges = merges;
    me.level = std::max(call.Whole("level"), 1);
    return ToJson(SyncResponse{.uid = me.uid, .actions = std::exchange(me.actions, {})});
}

Json LeaderboardWeeklyUserRank(Call& call) {
    Require(call.Text("leaderboardId") == MergeLeaderboard, ServerError::BadRequest);
    return ToJson(
        LeaderboardStatusResponse{.pos = PlaceOf(call.community, call.me, PartOfWeek(call.community, call.now)),
                                  .resetTime = StartOfWeek(call.community.week + 1) - call.now,
                                  .value = call.me.WeeklyPoints()});
}

Json LeaderboardWeekly(Call& call) {
    Require(call.Text("leaderboardId") == MergeLeaderboard, ServerError::BadRequest);
    std::vector<LeaderboardUserData> rows;
    for (const auto& [person, points] : Ranking(call.community, call.me.uid, PartOfWeek(call.community, call.now))) {
        rows.push_back({.uid = person.uid,
                        .companyName = person.name,
                        .level = person.level,
                        .avatarId = person.avatar,
                        .value = points});
    }
    return ToJson(Page(call, std::move(rows)));
}

// ---- clans ----

int32_t PointsOf(const Member& member, UnixTime now) {
    int32_t number = neighbours::NumberOf(member.uid);
    if (number < 0) return member.points;
    return Limited(
        static_cast<int64_t>(neighbours::Zeal(number) * 50 * static_cast<double>(now - member.joined) / Day));
}

int32_t PointsOf(const Clan& clan, UnixTime now) {
    int64_t points = 0;
    for (const Member& member : clan.members) points += PointsOf(member, now);
    return Limited(points);
}

// Best first.
std::vector<Clan*> ClansByPoints(const Call& call) {
    std::vector<std::pair<int32_t, Clan*>> clans;
    for (Clan& clan : call.community.clans) clans.emplace_back(PointsOf(clan, call.now), &clan);
    std::ranges::stable_sort(clans, std::greater(), &std::pair<int32_t, Clan*>::first);
    std::vector<Clan*> sorted;
    for (const auto& [points, clan] : clans) sorted.push_back(clan);
    return sorted;
}

int32_t RankOf(const Call& call, const Clan& clan) {
    const int32_t points = PointsOf(clan, call.now);
    return 1 + static_cast<int32_t>(std::ranges::count_if(
                   call.community.clans, [&](const Clan& other) { return PointsOf(other, call.now) > points; }));
}

Clan& MyClan(const Call& call) {
    Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan && clan->id == call.Text("clanId"), ServerError::NotInThatClan);
    return *clan;
}

Clan& ClanThatILead(const Call& call) {
    Clan& clan = MyClan(call);
    Require(clan.leader == call.me.uid, ServerError::OnlyForLeader);
    return clan;
}

// What all answers tell of a clan.
template <class Response>
Response About(const Call& call, const Clan& clan) {
    Response response;
    response.clanId = clan.id;
    response.leaderId = clan.leader;
    response.name = clan.name;
    response.icon = clan.icon;
    response.description = clan.description;
    response.rating = RankOf(call, clan);
    response.points = PointsOf(clan, call.now);
    response.recruitment_level = clan.recruitmentLevel;
    return response;
}

template <class Response>
Response AboutWithMembers(const Call& call, const Clan& clan) {
    auto response = About<Response>(call, clan);
    response.news = clan.news;
    for (const Member& member : clan.members) {
        response.users.push_back({.uid = member.uid,
                                  .companyName = call.community.Who(member.uid).name,
                                  .clanPoints = PointsOf(member, call.now)});
    }
    return response;
}

// Takes what the leader has written, unless another clan has the name.
void TakeDescription(const Call& call, Clan& clan) {
    const std::string& name = call.Text("name");
    Require(!name.empty(), ServerError::BadRequest);
    bool isTaken = std::ranges::any_of(call.community.clans,
                                       [&](const Clan& other) { return other.name == name && other.id != clan.id; });
    Require(!isTaken, ServerError::ClanNameInUse);
    clan.name = name;
    clan.icon = call.Text("icon");
    clan.description = call.Text("description");
    clan.recruitmentLevel = call.Whole("recruitment_level");
}

Json Leaderboard(Call& call) {
    Require(call.Text("leaderboardId") == "clanpoints", ServerError::BadRequest);
    std::vector<LeaderboardClanData> rows;
    const Clan* mine = call.community.ClanOf(call.me.uid);
    for (const Clan* clan : ClansByPoints(call)) {
        if (clan == mine) continue;
        rows.push_back({.clanId = clan->id,
                        .name = clan->name,
                        .icon = clan->icon,
                        .leaderName = call.community.Who(clan->leader).name,
                        .maxClanSize = LargestClan,
                        .usersCount = static_cast<int32_t>(clan->members.size()),
                        .value = PointsOf(*clan, call.now)});
    }
    return ToJson(Page(call, std::move(rows)));
}

Json ClanStatus(Call& call) {
    const Clan* clan = call.community.ClanOf(call.me.uid);
    if (!clan) return ToJson(ClanStatusResponse{});
    return ToJson(ClanStatusResponse{.status = EClanStatus::InClan,
                                     .clanId = clan->id,
                                     .leaderId = clan->leader,
                                     .clanUserId = call.me.uid,
                                     .clanName = clan->name});
}

Json ClanCreate(Call& call) {
    Require(!call.community.ClanOf(call.me.uid), ServerError::AlreadyInClan);
    Clan founded{.leader = call.me.uid};
    TakeDescription(call, founded);
    founded.id = "c" + std::to_string(call.community.NewId());
    Clan& clan = call.community.clans.emplace_back(std::move(founded));
    clan.members.push_back({.uid = call.me.uid, .joined = call.now});
    call.community.Write(clan, call.now, "", "clan_create");
    neighbours::Welcome(call.community, clan, call.me.name, call.now);
    return ToJson(AboutWithMembers<ClanCreateResponse>(call, clan));
}

Json ClanUpdateInfo(Call& call) {
    Clan& clan = ClanThatILead(call);
    TakeDescription(call, clan);
    clan.news = call.Text("news");
    auto response = AboutWithMembers<ClanUpdateResponse>(call, clan);
    response.clanUserId = call.me.uid;
    return ToJson(response);
}

ServerError WhyNotJoin(const Call& call, const Clan& clan) {
    if (clan.members.size() >= LargestClan) return ServerError::ClanFull;
    if (clan.recruitmentLevel >= ClosedClan) return ServerError::ClanClosed;
    return call.me.level < clan.recruitmentLevel ? ServerError::CityTooLow : ServerError::None;
}

Json ClanSearch(Call& call) {
    bool showAll = call.Whole("showAll") == static_cast<int32_t>(EClanSearchOption::ShowAll);
    std::string query = ToLower(call.Text("query"));
    std::vector<ClanSearchResponse> found;
    for (const Clan* clan : ClansByPoints(call)) {
        if (ToLower(clan->name).find(query) == std::string::npos) continue;
        if (!showAll && WhyNotJoin(call, *clan) != ServerError::None) continue;
        auto& response = found.emplace_back(About<ClanSearchResponse>(call, *clan));
        Person leader = call.community.Who(clan->leader);
        response.userCount = static_cast<int32_t>(clan->members.size());
        response.maxClanSize = LargestClan;
        response.clanLeaderName = leader.name;
        response.avatarId = leader.avatar;
    }
    return ToJson(found);
}

Json ClanInfo(Call& call) {
    const Clan* clan = call.community.FindClan(call.Text("clanId"));
    Require(clan, ServerError::NotInThatClan);
    auto response = AboutWithMembers<ClanInfoResponse>(call, *clan);
    response.maxClanSize = LargestClan;
    if (call.community.ClanOf(call.me.uid) == clan) response.clanUserId = call.me.uid;
    for (ClanInfoUserData& user : response.users) {
        Person person = call.community.Who(user.uid);
        user.avatarId = person.avatar;
        user.level = person.level;
        user.allClanPoints = user.clanPoints;
    }
    return ToJson(response);
}

Json ClanRequestAdd(Call& call) {
    Require(!call.community.ClanOf(call.me.uid), ServerError::AlreadyInClan);
    Clan* clan = call.community.FindClan(call.Text("clanId"));
    Require(clan, ServerError::NotInThatClan);
    ServerError reason = WhyNotJoin(call, *clan);
    Require(reason == ServerError::None, reason);
    call.community.Join(*clan, call.now, call.me.uid);
    neighbours::Welcome(call.community, *clan, call.me.name, call.now);
    return ToJson(EmptyResponse{});
}

Json ClanUserDelete(Call& call) {
    const std::string& uid = call.Text("uid");
    bool isMe = uid == call.me.uid;
    Clan& clan = isMe ? MyClan(call) : ClanThatILead(call);
    bool isLast = clan.members.size() == 1;
    Require(clan.Find(uid), ServerError::NotInThatClan);
    Require(!isMe || clan.leader != uid || isLast, ServerError::MembersRemain);
    call.community.Leave(clan, call.now, uid);
    return ToJson(ClanUserDeleteResponse{.clanRemoved = isLast ? EClanRemoved::Removed : EClanRemoved::NotRemoved});
}

Json ClanNewLead(Call& call) {
    Clan& clan = ClanThatILead(call);
    const std::string& uid = call.Text("uid");
    Require(clan.Find(uid), ServerError::NotInThatClan);
    clan.leader = uid;
    call.community.Write(clan, call.now, "", "leader_changed;" + call.community.Who(uid).name);
    return ToJson(EmptyResponse{});
}

// ---- chat and help ----

Json WallMessageAdd(Call& call) {
    Clan& clan = MyClan(call);
    call.community.Write(clan, call.now, call.me.uid, call.Text("text"));
    neighbours::Reply(call.community, clan, call.now);
    return ToJson(EmptyResponse{});
}

Json WallMessageList(Call& call) {
    std::vector<ChatMessageData> messages;
    const Clan* clan = call.community.ClanOf(call.me.uid);
    if (!clan || clan->id != call.Text("clanId")) return ToJson(messages);  // the game also asks without a clan
    UnixTime oldest = std::atoll(call.Text("timestamp").c_str());
    for (const Message& message : clan->wall) {
        if (message.time < oldest) continue;
        Person writer = message.uid.empty() ? Person{} : call.community.Who(message.uid);
        messages.push_back({.id = std::to_string(message.id),
                            .dtime = static_cast<int32_t>(std::max<UnixTime>(call.now - message.time, 0)),
                            .userid = message.uid,
                            .username = writer.name,
                            .text = message.text,
                            .avatarId = writer.avatar,
                            .timestamp = static_cast<int32_t>(message.time)});
    }
    return ToJson(messages);
}

Json AskForHelp(Call& call) {
    Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan, ServerError::NotInThatClan);
    HelpRequest request{.id = call.community.NewId(),
                        .uid = call.me.uid,
                        .type = call.Whole("helpType"),
                        .object = call.Whole("objectId"),
                        .time = call.now,
                        .end = call.now + std::max(call.Whole("lifetime"), 0),
                        .description = call.Text("description")};
    call.community.requests.push_back(request);
    neighbours::ThinkOfHelping(call.community, *clan, request.id, call.now);
    return ToJson(SupportRequestResponse{.helpId = std::to_string(request.id)});
}

// Open requests of the others in my clan.
std::vector<HelpRequest> RequestsForMe(const Call& call) {
    std::vector<HelpRequest> found;
    Clan* clan = call.community.ClanOf(call.me.uid);
    for (const HelpRequest& request : call.community.requests) {
        if (clan && request.uid != call.me.uid && clan->Find(request.uid)) found.push_back(request);
    }
    return found;
}

Json HelpList(Call& call) {
    std::vector<SupportRequestData> list;
    for (const HelpRequest& request : RequestsForMe(call)) {
        Person person = call.community.Who(request.uid);
        list.push_back({.help_id = std::to_string(request.id),
                        .to_user_id = person.uid,
                        .to_user_nick = person.name,
                        .to_user_avatar = person.avatar,
                        .help_type = request.type,
                        .object_id = request.object,
                        .ctime = std::to_string(request.time),
                        .description = request.description});
    }
    return ToJson(list);
}

Json HelpAct(Call& call) {
    std::vector<HelpRequest> requests = RequestsForMe(call);
    auto request = std::ranges::find(requests, call.Whole("helpId"), &HelpRequest::id);
    Require(request != requests.end(), ServerError::RequestGone);
    call.community.Help(request->id, call.me.uid, call.now);
    neighbours::Thank(call.community, *call.community.ClanOf(call.me.uid), request->uid, call.me.name, call.now);
    return ToJson(SupportToMemberResponse{.helpActId = std::to_string(call.community.NewId())});
}

// ---- clan events ----

// What is counted, and about how much of it a neighbour does in a day.
struct Counter {
    const char* name;
    int32_t perDay;
};
// One of these a week, in turn, and the raid always.
constexpr std::array<Counter, 5> clashes{{{"merger_counter", 60},
                                          {"gem_counter", 25},
                                          {"gambling_counter", 40},
                                          {"consumables_counter", 10},
                                          {"clash_raids_counter", 15}}};
constexpr Counter raid{"raid_counter", 900};

struct Event {
    int32_t id;
    Counter counter;
};
std::array<Event, 2> RunningEvents(const Call& call) {
    std::vector<Counter> known;
    for (const Counter& clash : clashes) {
        const auto& wanted = call.community.clashes;
        if (wanted.empty() || std::ranges::count(wanted, clash.name)) known.push_back(clash);
    }
    int32_t week = call.community.week;
    const Counter& clash = known.empty() ? clashes[0] : known[static_cast<size_t>(week) % known.size()];
    return {{{week * 2, clash}, {week * 2 + 1, raid}}};
}

int32_t ProgressOf(const Call& call, const Clan& clan, const Member& member, const Event& event) {
    int32_t number = neighbours::NumberOf(member.uid);
    if (number >= 0) {
        UnixTime since = std::max(member.joined, StartOfWeek(call.community.week));
        return Limited(static_cast<int64_t>(neighbours::Zeal(number) * event.counter.perDay *
                                            static_cast<double>(call.now - since) / Day));
    }
    for (const Progress& progress : clan.progress) {
        if (progress.event == event.id && progress.uid == member.uid) return progress.count;
    }
    return 0;
}

ClanEventData AboutEvent(const Call& call, Clan& clan, const Event& event) {
    int32_t left = static_cast<int32_t>(StartOfWeek(call.community.week + 1) - call.now);
    ClanEventData data{.eventId = event.id,
                       .type = EClanEventType::Clan,
                       .timeToEnd = left,
                       .counter = event.counter.name,
                       .playerValue = ProgressOf(call, clan, *clan.Find(call.me.uid), event),
                       .totalTime = Week,
                       .active = EClanEventActivity::Enable,
                       .nextEventTime = left};
    int64_t total = 0;
    for (const Member& member : clan.members) total += ProgressOf(call, clan, member, event);
    data.clanValue = Limited(total);
    return data;
}

std::vector<RunningClanEventData> ReportedEvents(const Call& call) {
    std::vector<RunningClanEventData> events;
    if (call.Text("events").empty()) return events;
    for (const Json& event : Json::Parse(call.Text("events"))) events.push_back(FromJson<RunningClanEventData>(event));
    return events;
}

Json ClanEvents(Call& call) {
    Clan& clan = MyClan(call);
    std::array<Event, 2> running = RunningEvents(call);
    std::erase_if(clan.progress, [&](const Progress& old) { return old.event < running[0].id; });
    for (const RunningClanEventData& event : ReportedEvents(call)) {
        if (std::ranges::find(running, event.eventId, &Event::id) == running.end()) continue;
        auto known = std::ranges::find_if(clan.progress, [&](const Progress& progress) {
            return progress.event == event.eventId && progress.uid == call.me.uid;
        });
        if (known != clan.progress.end()) known->count = std::max(known->count, event.count);
        else clan.progress.push_back({event.eventId, call.me.uid, std::max(event.count, 0)});
    }
    ClanEventsResponse response;
    for (const Event& event : running) response.events.push_back(AboutEvent(call, clan, event));
    return ToJson(response);
}

Json ClanEventsProgress(Call& call) {
    MyClan(call);
    ClanEventsProgressResponse response;
    for (const Event& event : RunningEvents(call)) response.currentEvents.push_back(event.id);
    for (const RunningClanEventData& event : ReportedEvents(call)) {
        if (!std::ranges::count(response.currentEvents, event.eventId)) response.closedEvents.push_back(event.eventId);
    }
    return ToJson(response);
}

Json ClanEventInfo(Call& call) {
    Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan, ServerError::NotInThatClan);
    std::array<Event, 2> running = RunningEvents(call);
    auto event = std::ranges::find(running, call.Whole("eventId"), &Event::id);
    Require(event != running.end(), ServerError::BadRequest);
    ClanEventInfoResponse response{.event = AboutEvent(call, *clan, *event)};
    for (const Member& member : clan->members) {
        response.userProgress.push_back({.id = member.uid, .val = ProgressOf(call, *clan, member, *event)});
    }
    return ToJson(response);
}

Json ClanPointsAdd(Call& call) {
    Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan, ServerError::NotInThatClan);
    Member& me = *clan->Find(call.me.uid);
    me.points = Limited(int64_t{me.points} + std::max(call.Whole("points"), 0));
    return ToJson(ClanPointsAddResponse{.playerAllTimeClanPoints = me.points});
}

const std::map<std::string, Json (*)(Call&), std::less<>> actions{
    {"register", Register},
    {"sync", Sync},
    {"leaderboardWeeklyUserRank", LeaderboardWeeklyUserRank},
    {"leaderboardWeekly", LeaderboardWeekly},
    {"leaderboard", Leaderboard},
    {"clanStatus", ClanStatus},
    {"clanCreate", ClanCreate},
    {"clanUpdateInfo", ClanUpdateInfo},
    {"clanSearch", ClanSearch},
    {"clanInfo", ClanInfo},
    {"clanUserDelete", ClanUserDelete},
    {"clanRequestAdd", ClanRequestAdd},
    {"clanNewLead", ClanNewLead},
    {"wallMessageAdd", WallMessageAdd},
    {"wallMessageList", WallMessageList},
    {"clanEvents", ClanEvents},
    {"clanEventsProgress", ClanEventsProgress},
    {"clanEventInfo", ClanEventInfo},
    {"clanPointsAdd", ClanPointsAdd},
    {"helpRequest", AskForHelp},
    {"helpList", HelpList},
    {"helpAct", HelpAct},
};

}  // namespace

Json Answer(Call call) {
    auto action = actions.find(call.Text("action"));
    Require(action != actions.end(), ServerError::BadRequest);
    return action->second(call);
}

void TurnWeek(Community& community, UnixTime now) {
    int32_t week = WeekOf(now);
    if (week == community.week) return;
    bool isOver = week > community.week;  // or else the device's clock was ahead
    for (Account& account : community.accounts) {
        if (!isOver || account.WeeklyPoints() <= 0) continue;
        LeaderboardRewardActionData reward{.leaderboardId = MergeLeaderboard, .place = PlaceOf(community, account, 1)};
        account.actions.push_back({.action = "rewardLeaderboard", .data = ToJson(reward).Write()});
    }
    for (Account& account : community.accounts) account.mergesBefore = account.merges;
    community.week = week;
}

}  // namespace dawn::gameserver

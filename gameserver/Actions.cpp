#include "gameserver/Actions.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <map>

#include "engine/content/FieldsJson.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "engine/text/VisibleLine.h"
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

static void Require(bool condition, ServerError otherwise) {
    if (!condition) throw Refused{otherwise};
}

std::string Call::Line(std::string_view name, const TextRule& rule) const {
    const std::string& text = Text(name);
    // Whoever sends so much has no game that counts letters.
    Require(text.size() <= 4 * static_cast<size_t>(rule.longest) + 100, ServerError::BadRequest);
    std::string line = VisibleLine(text);
    Require(TextLength(line) <= static_cast<size_t>(rule.longest), ServerError::BadRequest);
    Require(rule.pattern.empty() || Matches(line, rule.pattern), ServerError::BadRequest);
    return line;
}

namespace {

// ---- account and leaderboards ----

double PartOfWeek(const Call& call) {
    return std::max(static_cast<double>(call.now - StartOfWeek(call.community.Now().week)) / Week, 0.0);
}

constexpr int32_t LongestPage = 250;

Json Register(Call& call) {
    static const TextRule playerName{20};
    const std::string name = call.Line("companyName", playerName);
    Require(!name.empty(), ServerError::BadRequest);
    Require(!call.community.HasName(name, call.me.uid), ServerError::NickInUse);
    Account& me = call.community.Register(call.key, name, call.now);
    me.avatar = call.Whole("avatarId");
    return ToJson(RegisterResponse{.uid = me.uid, .companyName = name});
}

// They stay until the game has done them. An older one never says so, and is told once.
std::vector<ActionData> TakeActions(const Call& call, Account& me) {
    if (!call.Has("done")) return std::exchange(me.actions, {});
    std::erase_if(me.actions, [&](const ActionData& action) {
        return !action.id.empty() && call.Text("done").find(action.id) != std::string::npos;
    });
    for (ActionData& action : me.actions) {
        if (action.id.empty()) action.id = call.community.NewActionId();  // kept by an older server
    }
    return me.actions;
}

Json Sync(Call& call) {
    const int32_t merges = std::max(call.Whole("collItemsGot"), 0), level = std::max(call.Whole("level"), 1);
    const int32_t earlier = call.Has("collItemsBefore") ? call.Whole("collItemsBefore") : 0;
    SyncResponse response{.uid = call.me.uid};
    if (merges != call.me.merges || earlier > call.me.mergesBefore || level != call.me.level ||
        !call.me.actions.empty()) {
        Account& me = call.community.accounts.Change(call.me);
        call.community.CountMerges(me, merges, earlier, call.now);
        me.level = level;
        response.actions = TakeActions(call, me);
    }
    return ToJson(response);
}

Json LeaderboardWeeklyUserRank(Call& call) {
    Require(call.Text("leaderboardId") == MergeLeaderboard, ServerError::BadRequest);
    const int32_t points = call.me.WeeklyPoints();
    return ToJson(LeaderboardStatusResponse{.pos = call.community.merges.PlaceFor(points, PartOfWeek(call)),
                                            .resetTime = StartOfWeek(call.community.Now().week + 1) - call.now,
                                            .value = points});
}

Json LeaderboardWeekly(Call& call) {
    Require(call.Text("leaderboardId") == MergeLeaderboard, ServerError::BadRequest);
    std::vector<LeaderboardUserData> rows;
    for (const auto& [uid, points, place] :
         call.community.merges.Page({call.me.uid, call.me.WeeklyPoints()}, call.Whole("pos"),
                                    std::min(call.Whole("num"), LongestPage), PartOfWeek(call))) {
        const Person person = call.community.Who(uid);
        rows.push_back({.uid = uid,
                        .companyName = person.name,
                        .level = person.level,
                        .avatarId = person.avatar,
                        .value = points,
                        .pos = place});
    }
    return ToJson(rows);
}

// ---- clans ----

int32_t PointsOf(const Member& member, UnixTime now) {
    const int32_t number = neighbours::NumberOf(member.uid);
    return number < 0 ? member.points : Limited(neighbours::PointsPerDay(number) * (now - member.joined) / Day);
}

// The best of those that `isWanted`, first the very best.
template <class Condition>
std::vector<std::pair<int32_t, const Clan*>> BestClans(const Call& call, size_t count, Condition isWanted) {
    std::vector<std::pair<int32_t, const Clan*>> clans;
    for (const auto& [id, clan] : call.community.clans) {
        if (isWanted(clan)) clans.emplace_back(clan.PointsAt(call.now), &clan);
    }
    count = std::min(count, clans.size());
    std::ranges::partial_sort(clans, clans.begin() + static_cast<ptrdiff_t>(count), [](const auto& a, const auto& b) {
        return a.first != b.first ? a.first > b.first : a.second->id < b.second->id;
    });
    clans.resize(count);
    return clans;
}

// For the rank of one clan or many.
class Ranks {
public:
    explicit Ranks(const Call& call) {
        for (const auto& [id, clan] : call.community.clans) points.push_back(clan.PointsAt(call.now));
        std::ranges::sort(points, std::greater());
    }
    int32_t Of(int32_t clanPoints) const {
        return 1 + static_cast<int32_t>(std::ranges::lower_bound(points, clanPoints, std::greater()) - points.begin());
    }

private:
    std::vector<int32_t> points;  // the best first
};

const Clan& MyClan(const Call& call) {
    const Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan && clan->id == call.Text("clanId"), ServerError::NotInThatClan);
    return *clan;
}

const Clan& ClanThatILead(const Call& call) {
    const Clan& clan = MyClan(call);
    Require(clan.leader == call.me.uid, ServerError::OnlyForLeader);
    return clan;
}

// What all answers tell of a clan.
template <class Response>
Response About(const Call& call, const Clan& clan, const Ranks& ranks) {
    Response response;
    response.clanId = clan.id;
    response.leaderId = clan.leader;
    response.name = clan.name;
    response.icon = clan.icon;
    response.description = clan.description;
    response.points = clan.PointsAt(call.now);
    response.rating = ranks.Of(response.points);
    response.recruitment_level = clan.recruitmentLevel;
    return response;
}

template <class Response>
Response AboutWithMembers(const Call& call, const Clan& clan) {
    auto response = About<Response>(call, clan, Ranks(call));
    response.news = clan.news;
    for (const Member& member : clan.members) {
        response.users.push_back({.uid = member.uid,
                                  .companyName = call.community.Who(member.uid).name,
                                  .clanPoints = PointsOf(member, call.now)});
    }
    return response;
}

// What the leader has written, as far as it is allowed and no other clan is called so.
Clan Described(const Call& call, const std::string& id) {
    static const TextRule banner{40};
    Clan clan{.id = id,
              .name = call.Line("name", call.rules.clanName),
              .icon = call.Line("icon", banner),
              .description = call.Line("description", call.rules.clanDescription),
              .recruitmentLevel = call.Whole("recruitment_level")};
    Require(!clan.name.empty(), ServerError::BadRequest);
    Require(!call.community.HasClanName(clan.name, id), ServerError::ClanNameInUse);
    return clan;
}

Json Leaderboard(Call& call) {
    Require(call.Text("leaderboardId") == "clanpoints", ServerError::BadRequest);
    const Clan* mine = call.community.ClanOf(call.me.uid);
    const int32_t from = std::max(call.Whole("pos"), 1) - 1, count = std::clamp(call.Whole("num"), 0, LongestPage);
    const auto clans = BestClans(call, static_cast<size_t>(from) + static_cast<size_t>(count),
                                 [&](const Clan& clan) { return &clan != mine; });
    std::vector<LeaderboardClanData> rows;
    for (size_t i = static_cast<size_t>(from); i < clans.size(); ++i) {
        const auto& [points, clan] = clans[i];
        rows.push_back({.clanId = clan->id,
                        .name = clan->name,
                        .icon = clan->icon,
                        .leaderName = call.community.Who(clan->leader).name,
                        .maxClanSize = LargestClan,
                        .usersCount = static_cast<int32_t>(clan->members.size()),
                        .value = points,
                        .pos = static_cast<int32_t>(i) + 1});
    }
    return ToJson(rows);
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
    Clan founded = Described(call, "");
    founded.id = "c" + std::to_string(call.community.NewId());
    founded.leader = call.me.uid;
    founded.members.push_back({.uid = call.me.uid, .joined = call.now});
    Clan& clan = call.community.Found(std::move(founded));
    call.community.Write(clan, call.now, "", "clan_create");
    neighbours::Welcome(call.community, clan, call.me.name, call.now);
    return ToJson(AboutWithMembers<ClanCreateResponse>(call, clan));
}

Json ClanUpdateInfo(Call& call) {
    const Clan& mine = ClanThatILead(call);
    Clan described = Described(call, mine.id);
    std::string news = call.Line("news", call.rules.clanNews);
    Clan& clan = call.community.clans.Change(mine);
    call.community.Rename(clan, described.name);
    clan.icon = std::move(described.icon);
    clan.description = std::move(described.description);
    clan.recruitmentLevel = described.recruitmentLevel;
    clan.news = std::move(news);
    auto response = AboutWithMembers<ClanUpdateResponse>(call, clan);
    response.clanUserId = call.me.uid;
    return ToJson(response);
}

ServerError WhyNotJoin(const Call& call, const Clan& clan) {
    if (call.community.LeftAt(clan, call.me.uid) > call.now - Minute) return ServerError::TooFast;
    if (clan.members.size() >= LargestClan) return ServerError::ClanFull;
    if (clan.recruitmentLevel >= ClosedClan || std::ranges::count(clan.expelled, call.me.uid))
        return ServerError::ClanClosed;
    return call.me.level < clan.recruitmentLevel ? ServerError::CityTooLow : ServerError::None;
}

Json ClanSearch(Call& call) {
    constexpr size_t mostFound = 100;
    const bool showAll = call.Whole("showAll") == static_cast<int32_t>(EClanSearchOption::ShowAll);
    const std::string query = ToLower(call.Text("query").substr(0, 100));
    const Ranks ranks(call);
    std::vector<ClanSearchResponse> found;
    for (const auto& [points, clan] : BestClans(call, mostFound, [&](const Clan& each) {
             return each.searchedName.find(query) != std::string::npos &&
                    (showAll || WhyNotJoin(call, each) == ServerError::None);
         })) {
        auto& response = found.emplace_back(About<ClanSearchResponse>(call, *clan, ranks));
        const Person leader = call.community.Who(clan->leader);
        response.userCount = static_cast<int32_t>(clan->members.size());
        response.maxClanSize = LargestClan;
        response.clanLeaderName = leader.name;
        response.avatarId = leader.avatar;
    }
    return ToJson(found);
}

Json ClanInfo(Call& call) {
    const Clan* clan = call.community.clans.Find(call.Text("clanId"));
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
    const Clan* found = call.community.clans.Find(call.Text("clanId"));
    Require(found, ServerError::NotInThatClan);
    const ServerError reason = WhyNotJoin(call, *found);
    Require(reason == ServerError::None, reason);
    Clan& clan = call.community.clans.Change(*found);
    call.community.Join(clan, call.now, call.me.uid);
    neighbours::Welcome(call.community, clan, call.me.name, call.now);
    return ToJson(EmptyResponse{});
}

Json ClanUserDelete(Call& call) {
    const std::string& uid = call.Text("uid");
    bool isMe = uid == call.me.uid;
    const Clan& clan = isMe ? MyClan(call) : ClanThatILead(call);
    bool isLast = clan.members.size() == 1;
    Require(clan.Find(uid), ServerError::NotInThatClan);
    Require(!isMe || clan.leader != uid || isLast, ServerError::MembersRemain);
    Clan& left = call.community.clans.Change(clan);
    if (isMe) call.community.Leave(left, call.now, uid);
    else call.community.Expel(left, call.now, uid);
    return ToJson(ClanUserDeleteResponse{.clanRemoved = isLast ? EClanRemoved::Removed : EClanRemoved::NotRemoved});
}

Json ClanInvite(Call& call) {
    std::erase(call.community.clans.Change(ClanThatILead(call)).expelled, call.Text("uid"));
    return ToJson(EmptyResponse{});
}

Json ClanNewLead(Call& call) {
    const Clan& clan = ClanThatILead(call);
    const std::string& uid = call.Text("uid");
    Require(clan.Find(uid), ServerError::NotInThatClan);
    call.community.clans.Change(clan).leader = uid;
    call.community.Write(clan, call.now, "", "leader_changed;" + call.community.Who(uid).name);
    return ToJson(EmptyResponse{});
}

// ---- chat and help ----

Json WallMessageAdd(Call& call) {
    static const std::string said = "simple;";  // the game marks what players say
    constexpr int mostInMinute = 6;
    const Clan& clan = MyClan(call);
    Require(std::ranges::count_if(call.community.Wall(clan),
                                  [&](const Message* line) {
                                      return line->uid == call.me.uid && line->time > call.now - Minute;
                                  }) < mostInMinute,
            ServerError::TooFast);
    TextRule rule = call.rules.chatLine;
    rule.longest += static_cast<int32_t>(said.size());
    if (!rule.pattern.empty()) rule.pattern = said + rule.pattern;
    std::string line = call.Line("text", rule);
    Require(line.starts_with(said) && line.size() > said.size(), ServerError::BadRequest);
    call.community.Write(clan, call.now, call.me.uid, std::move(line));
    neighbours::Reply(call.community, call.community.clans.Change(clan), call.now);
    return ToJson(EmptyResponse{});
}

Json WallMessageList(Call& call) {
    std::vector<ChatMessageData> messages;
    const Clan* clan = call.community.ClanOf(call.me.uid);
    if (!clan || clan->id != call.Text("clanId")) return ToJson(messages);  // the game also asks without a clan
    UnixTime oldest = std::atoll(call.Text("timestamp").c_str());
    for (const Message* message : call.community.Wall(*clan)) {
        if (message->time < oldest) continue;
        const Person writer = message->uid.empty() ? Person{} : call.community.Who(message->uid);
        std::string text = message->text;
        // Whom the leader has let in again is one who has left.
        const std::string expelled = ";" + message->about;
        if (!message->about.empty() && text.ends_with(expelled) && !std::ranges::count(clan->expelled, message->about))
            text.resize(text.size() - expelled.size());
        messages.push_back({.id = std::to_string(message->id),
                            .dtime = static_cast<int32_t>(std::max<UnixTime>(call.now - message->time, 0)),
                            .userid = message->uid,
                            .username = writer.name,
                            .text = std::move(text),
                            .avatarId = writer.avatar,
                            .timestamp = static_cast<int32_t>(message->time)});
    }
    return ToJson(messages);
}

Json AskForHelp(Call& call) {
    constexpr int32_t longestDescription = 500;
    constexpr UnixTime longestLife = Week;
    const Clan* mine = call.community.ClanOf(call.me.uid);
    Require(mine, ServerError::NotInThatClan);
    HelpRequest request{.uid = call.me.uid,
                        .type = call.Whole("helpType"),
                        .object = call.Whole("objectId"),
                        .time = call.now,
                        .end = call.now + std::clamp<UnixTime>(call.Whole("lifetime"), 0, longestLife),
                        .description = call.Line("description", {longestDescription})};
    // Whoever asks again has not heard the answer.
    const auto open = std::ranges::find_if(mine->requests, [&](const HelpRequest& one) {
        return one.uid == request.uid && one.type == request.type && one.object == request.object &&
               one.description == request.description && one.end > call.now;
    });
    if (open != mine->requests.end()) return ToJson(SupportRequestResponse{.helpId = std::to_string(open->id)});
    Require(std::ranges::count(mine->requests, call.me.uid, &HelpRequest::uid) < 10, ServerError::BadRequest);
    request.id = call.community.NewId();
    Clan& clan = call.community.clans.Change(*mine);
    clan.requests.push_back(request);
    neighbours::ThinkOfHelping(call.community, clan, request.id, call.now);
    return ToJson(SupportRequestResponse{.helpId = std::to_string(request.id)});
}

// Open requests of the others in my clan.
std::vector<HelpRequest> RequestsForMe(const Call& call) {
    std::vector<HelpRequest> found;
    const Clan* clan = call.community.ClanOf(call.me.uid);
    if (!clan) return found;
    std::ranges::copy_if(clan->requests, std::back_inserter(found),
                         [&](const HelpRequest& request) { return request.uid != call.me.uid; });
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
    Clan& clan = call.community.clans.Change(*call.community.ClanOf(call.me.uid));
    call.community.Help(clan, request->id, call.me.uid, call.now);
    neighbours::Thank(call.community, clan, request->uid, call.me.name, call.now);
    return ToJson(SupportToMemberResponse{.helpActId = std::to_string(call.community.NewId())});
}

// ---- clan events ----

// What is counted, and about how much of it a neighbour does in a day. Where armies grow from week to week, neighbours
// follow whoever leads: each does about that share of what the busiest player has done.
struct Counter {
    const char* name;
    int32_t perDay;
    int64_t inBestHour;  // that a player can do
    double following = 0;
};
// One of these a week, in turn, and the raid always.
constexpr std::array<Counter, 5> clashes{{{"merger_counter", 60, 10'000},
                                          {"gem_counter", 25, 50'000},
                                          {"gambling_counter", 40, 10'000},
                                          {"consumables_counter", 10, 5'000},
                                          {"clash_raids_counter", 15, 1'000}}};
constexpr Counter raid{"raid_counter", 900, 1'000'000, 0.15};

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
    int32_t week = call.community.Now().week;
    const Counter& clash = known.empty() ? clashes[0] : known[static_cast<size_t>(week) % known.size()];
    return {{{week * 2, clash}, {week * 2 + 1, raid}}};
}

int32_t ProgressOf(const Call& call, const Clan& clan, const Member& member, const Event& event) {
    int32_t number = neighbours::NumberOf(member.uid);
    if (number >= 0) {
        UnixTime since = std::max(member.joined, StartOfWeek(call.community.Now().week));
        double done = event.counter.perDay * static_cast<double>(call.now - since) / Day;
        for (const Progress& progress : clan.progress) {
            if (progress.event == event.id) done = std::max(done, event.counter.following * progress.count);
        }
        return Limited(static_cast<int64_t>(neighbours::Zeal(number) * done));
    }
    for (const Progress& progress : clan.progress) {
        if (progress.event == event.id && progress.uid == member.uid) return progress.count;
    }
    return 0;
}

ClanEventData AboutEvent(const Call& call, const Clan& clan, const Event& event) {
    int32_t left = static_cast<int32_t>(StartOfWeek(call.community.Now().week + 1) - call.now);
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

// What counts was done in this week and in this clan.
UnixTime SinceWhen(const Call& call, const Clan& clan) {
    return std::max(clan.Find(call.me.uid)->joined, StartOfWeek(call.community.Now().week));
}

std::vector<RunningClanEventData> ReportedEvents(const Call& call) {
    std::vector<RunningClanEventData> events;
    if (call.Text("events").empty()) return events;
    for (const Json& event : Json::Parse(call.Text("events"))) events.push_back(FromJson<RunningClanEventData>(event));
    return events;
}

Json ClanEvents(Call& call) {
    const Clan& clan = MyClan(call);
    const std::array<Event, 2> running = RunningEvents(call);
    std::vector<Progress> progress = clan.progress;
    std::erase_if(progress, [&](const Progress& old) { return old.event < running[0].id; });
    for (const RunningClanEventData& event : ReportedEvents(call)) {
        const auto reported = std::ranges::find(running, event.eventId, &Event::id);
        if (reported == running.end()) continue;
        auto known = std::ranges::find_if(
            progress, [&](const Progress& each) { return each.event == event.eventId && each.uid == call.me.uid; });
        if (known == progress.end()) known = progress.insert(known, {event.eventId, call.me.uid, 0});
        const int32_t possible = Possible(reported->counter.inBestHour, SinceWhen(call, clan), call.now);
        known->count = std::max(known->count, std::min(event.count, possible));
    }
    if (progress != clan.progress) call.community.clans.Change(clan).progress = std::move(progress);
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
    const Clan* clan = call.community.ClanOf(call.me.uid);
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
    const Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan, ServerError::NotInThatClan);
    constexpr int64_t inBestHour = 100'000;
    const std::string& report = call.Text("report");
    Require(report.size() < 100, ServerError::BadRequest);
    Member& me = *call.community.clans.Change(*clan).Find(call.me.uid);
    if (!report.empty() && std::exchange(me.report, report) == report)
        return ToJson(ClanPointsAddResponse{.playerAllTimeClanPoints = me.points});
    const int32_t possible = std::max(me.points, Possible(inBestHour, me.joined, call.now));
    me.points = std::min(Limited(int64_t{me.points} + std::max(call.Whole("points"), 0)), possible);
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
    {"clanInvite", ClanInvite},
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
    const auto action = actions.find(call.Text("action"));
    Require(action != actions.end(), ServerError::BadRequest);
    Require(!call.me.uid.empty() || action->second == Register, ServerError::UnknownPlayer);
    if (const Clan* clan = call.community.ClanOf(call.me.uid)) neighbours::Live(call.community, *clan, call.now);
    return action->second(call);
}

}  // namespace dawn::gameserver

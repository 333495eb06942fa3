/*
 * Answers the game's requests. Answer, at the end, finds the form's "action" in a table and runs
 * the matching handler, which reads its other fields through Text, Whole and Line and returns
 * Json. A request that can't be met leaves a handler as a thrown Refused with its ServerError, and
 * handlers make these checks before they change an account or a clan. What players share lives in
 * call.community: it is mostly read through const references, and Change gives the writable
 * account or clan. A lost answer makes the game send a request twice, so several handlers
 * recognise the repeat and answer again without doing the work again.
 */
#include "gameserver/Actions.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <map>

#include "engine/content/FieldsJson.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "engine/text/VisibleLine.h"
#include "gameserver/ClanWeek.h"
#include "gameserver/Neighbours.h"

namespace dawn::gameserver {

// The first entry of that name wins. A missing field gives the same empty string as one sent
// empty, so whoever must tell them apart asks Has. The reference points into the form and lasts
// only as long as the call does.
const std::string& Call::Text(std::string_view name) const {
    static const std::string none;
    auto found = std::ranges::find(form, name, [](const auto& entry) { return std::string_view(entry.first); });
    return found == form.end() ? none : found->second;
}

// from_chars leaves the 0 in place when the field is missing, isn't a number or doesn't fit into
// 32 bits. "12abc" gives 12, but " 5" and "+5" give 0. Negative numbers come through, so callers
// limit the range themselves.
int32_t Call::Whole(std::string_view name) const {
    const std::string& text = Text(name);
    int32_t value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

// The condition is worked out before the call, so a pointer has to be tested within it, as in
// `clan && clan->id == ...`. After it returns, the code below may rely on the condition.
static void Require(bool condition, ServerError otherwise) {
    if (!condition) throw Refused{otherwise};
}

// Too long a text is refused and not cut. The first limit counts raw bytes, 260 for a rule of 40,
// before any work is spent on the text; the second counts the letters of the cleaned line. An
// empty line passes a rule without a pattern, so callers that need some text check for it.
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
    // Half a week after its start this is 0.5. The week comes from the community and the time from
    // the call, so the difference could be negative, and the floor of 0 catches that.
    return std::max(static_cast<double>(call.now - StartOfWeek(call.community.Now().week)) / Week, 0.0);
}

// Both leaderboards cut the wanted number of rows to this.
constexpr int32_t LongestPage = 250;

// The only handler that Answer lets run for a player without a uid. It therefore works with the
// account that community.Register returns, and takes the uid for the answer from there.
Json Register(Call& call) {
    constexpr int32_t longest = 20;  // as the game counts: an emoji is one character, and not two
    // Line allows 40, since one visible character may count as two there. The real limit is the
    // next check: a name that VisibleLine would change under the limit of 20 is refused, not
    // stored in a shorter form.
    const std::string name = call.Line("companyName", {2 * longest});
    Require(!name.empty() && name == VisibleLine(name, longest), ServerError::BadRequest);
    Require(!call.community.HasName(name, call.me.uid), ServerError::NickInUse);
    Account& me = call.community.Register(call.key, name, call.now);
    me.avatar = call.Whole("avatarId");
    return ToJson(RegisterResponse{.uid = me.uid, .companyName = name});
}

// They stay until the game has done them. An older one never says so, and is told once.
std::vector<ActionData> TakeActions(const Call& call, Account& me) {
    // Without the field the whole list is handed over and emptied, so each action is told once.
    // With it, an action is repeated at every sync until its id comes back.
    if (!call.Has("done")) return std::exchange(me.actions, {});
    // The commas around both sides make only whole ids match: "a1" is not found in ",a12,".
    const std::string done = "," + call.Text("done") + ",";
    const auto isDone = [&](const std::string& id) { return done.find("," + id + ",") != std::string::npos; };
    // The test for an empty id matters: an empty "done" becomes ",,", in which an action without
    // an id would be found and lost before the game could confirm it.
    std::erase_if(me.actions, [&](const ActionData& action) {
        // Older games don't say who has told them.
        return !action.id.empty() && (isDone(action.id + call.mark) || isDone(action.id));
    });
    // Ids are given after the removal, so the game hears a new id at least once before it can
    // confirm it. Without an id an action would stay in the list through every confirmation.
    for (ActionData& action : me.actions) {
        if (action.id.empty()) action.id = call.community.NewActionId();  // kept by an older server
    }
    return me.actions;
}

// What the game of this player speaks, by two letters. Older ones don't tell.
std::string LanguageOf(const Call& call) { return call.Text("lang").substr(0, 2); }

Json Sync(Call& call) {
    // Missing or negative numbers become 0 merges and level 1, so no account falls below that.
    const int32_t merges = std::max(call.Whole("collItemsGot"), 0), level = std::max(call.Whole("level"), 1);
    const int32_t earlier = call.Has("collItemsBefore") ? call.Whole("collItemsBefore") : 0;
    SyncResponse response{.uid = call.me.uid};
    // The account is changed only if there is something to write: another merge count, a higher
    // earlier count, another level or waiting actions. A game that repeats the same numbers gets
    // an answer without actions.
    if (merges != call.me.merges || earlier > call.me.mergesBefore || level != call.me.level ||
        !call.me.actions.empty()) {
        Account& me = call.community.accounts.Change(call.me);
        call.community.CountMerges(me, merges, earlier, call.now);
        me.level = level;
        response.actions = TakeActions(call, me);
    }
    // Fills in the language of a clan that has none yet, from its leader's game. Once set it
    // stays, even if the leader later plays in another language or somebody else leads.
    const Clan* mine = call.community.ClanOf(call.me.uid);
    if (mine && mine->leader == call.me.uid && mine->language.empty() && !LanguageOf(call).empty())
        call.community.clans.Change(*mine).language = LanguageOf(call);
    return ToJson(response);
}

// The place is worked out for the player's points and the part of the week gone by. resetTime is
// the time left until the next week starts, not a point in time.
Json LeaderboardWeeklyUserRank(Call& call) {
    Require(call.Text("leaderboardId") == MergeLeaderboard, ServerError::BadRequest);
    const int32_t points = call.me.WeeklyPoints();
    return ToJson(LeaderboardStatusResponse{.pos = call.community.merges.PlaceFor(points, PartOfWeek(call)),
                                            .resetTime = StartOfWeek(call.community.Now().week + 1) - call.now,
                                            .value = points});
}

// The player's own uid and points go into Page along with the wanted position. Points and places
// are taken over from Page as they are; only name, level and avatar are looked up here for each
// row.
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

// The best of those that `isWanted`, first the very best.
template <class Condition>
std::vector<std::pair<int32_t, const Clan*>> BestClans(const Call& call, size_t count, Condition isWanted) {
    // The points are worked out once per clan and kept beside it, so the sorting compares fixed
    // numbers. The pointers lead into community.clans and must not be kept across a change to it.
    std::vector<std::pair<int32_t, const Clan*>> clans;
    for (const auto& [id, clan] : call.community.clans) {
        if (isWanted(clan)) clans.emplace_back(clan.PointsAt(call.now), &clan);
    }
    // The count is cut first, because partial_sort must not be given a middle beyond the end. Only
    // the first `count` places are put in order, and the unsorted rest is dropped.
    count = std::min(count, clans.size());
    // Equal points are ordered by id, so that two requests for different pages agree on the order.
    // Ids are compared as text: "c10" comes before "c9".
    std::ranges::partial_sort(clans, clans.begin() + static_cast<ptrdiff_t>(count), [](const auto& a, const auto& b) {
        return a.first != b.first ? a.first > b.first : a.second->id < b.second->id;
    });
    clans.resize(count);
    return clans;
}

// For the rank of one clan or many.
class Ranks {
public:
    // Goes through all clans once, so build one object and ask it for many ranks, as ClanSearch
    // does.
    explicit Ranks(const Call& call) {
        for (const auto& [id, clan] : call.community.clans) points.push_back(clan.PointsAt(call.now));
        std::ranges::sort(points, std::greater());
    }
    // Counts the clans with more points, and equal ones share a place. With 90, 70, 70 and 50 in
    // the list, 70 is second, and both 60 and 50 are fourth.
    int32_t Of(int32_t clanPoints) const {
        return 1 + static_cast<int32_t>(std::ranges::lower_bound(points, clanPoints, std::greater()) - points.begin());
    }

private:
    std::vector<int32_t> points;  // the best first
};

// The clan has to be the player's own and also the one his game names, so a game that still thinks
// of a former clan is refused. The result always exists, and callers need no check for null.
const Clan& MyClan(const Call& call) {
    const Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan && clan->id == call.Text("clanId"), ServerError::NotInThatClan);
    return *clan;
}

// Membership is checked first: a leader who names another clan hears NotInThatClan, not
// OnlyForLeader.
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
    // To someone expelled the clan looks closed, which agrees with WhyNotJoin, where he gets
    // ClanClosed.
    const bool isExpelled = std::ranges::count(clan.expelled, call.me.uid) > 0;
    response.recruitment_level = isExpelled ? ClosedClan : clan.recruitmentLevel;
    return response;
}

template <class Response>
Response AboutWithMembers(const Call& call, const Clan& clan) {
    // Builds the ranks of all clans for this one answer, so it is meant for single clans and not
    // for lists.
    auto response = About<Response>(call, clan, Ranks(call));
    response.news = clan.news;
    for (const Member& member : clan.members) {
        response.users.push_back({.uid = member.uid,
                                  .companyName = call.community.Who(member.uid).name,
                                  .clanPoints = member.PointsAt(call.now)});
    }
    return response;
}

// What the leader has written, as far as it is allowed and no other clan is called so.
Clan Described(const Call& call, const std::string& id) {
    static const TextRule banner{40};
    // The result carries only what the leader may write, without members, points or leader.
    // ClanUpdateInfo copies it field by field for that reason; putting it in place of the old clan
    // would lose the rest. The id is empty for a clan not yet founded.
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
    // The game counts places from 1, and a missing or negative position means the first.
    const int32_t from = std::max(call.Whole("pos"), 1) - 1, count = std::clamp(call.Whole("num"), 0, LongestPage);
    // For pos 11 and num 10 the best 20 are fetched, and those at 10 to 19 are told as places 11
    // to 20. A page past the end is empty. The player's own clan is left out before counting, so
    // the places number the others only. Both numbers are widened before they are added, so a huge
    // pos can't overflow.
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
    // Having no clan is an ordinary answer here and not a refusal.
    if (!clan) return ToJson(ClanStatusResponse{});
    return ToJson(ClanStatusResponse{.status = EClanStatus::InClan,
                                     .clanId = clan->id,
                                     .leaderId = clan->leader,
                                     .clanUserId = call.me.uid,
                                     .clanName = clan->name});
}

Json ClanCreate(Call& call) {
    const Clan* mine = call.community.ClanOf(call.me.uid);
    // Whoever founds it again has not heard the answer.
    if (mine && mine->leader == call.me.uid && mine->name == call.Line("name", call.rules.clanName))
        return ToJson(AboutWithMembers<ClanCreateResponse>(call, *mine));
    Require(!mine, ServerError::AlreadyInClan);
    // No id exists yet, hence the empty one. A new id is drawn only after all checks have passed,
    // so a refused request uses none up.
    Clan founded = Described(call, "");
    founded.id = "c" + std::to_string(call.community.NewId());
    founded.leader = call.me.uid;
    founded.language = LanguageOf(call);
    // The founder needs his own entry: SinceWhen and ClanPointsAdd rely on finding the player
    // among the members of his clan.
    founded.members.push_back({.uid = call.me.uid, .joined = call.now});
    Clan& clan = call.community.Found(std::move(founded));
    call.community.Write(clan, call.now, "", "clan_create");
    neighbours::Welcome(call.community, clan, call.me.name, call.now);
    return ToJson(AboutWithMembers<ClanCreateResponse>(call, clan));
}

Json ClanUpdateInfo(Call& call) {
    const Clan& mine = ClanThatILead(call);
    // Everything is read and checked before Change, so a bad news line doesn't leave a clan that
    // is half updated.
    Clan described = Described(call, mine.id);
    std::string news = call.Line("news", call.rules.clanNews);
    Clan& clan = call.community.clans.Change(mine);
    // A plain assignment of the name would leave look and searchedName, by which ClanSearch finds
    // the clan, as they were.
    call.community.Rename(clan, described.name);
    clan.icon = std::move(described.icon);
    clan.description = std::move(described.description);
    clan.recruitmentLevel = described.recruitmentLevel;
    clan.news = std::move(news);
    auto response = AboutWithMembers<ClanUpdateResponse>(call, clan);
    response.clanUserId = call.me.uid;
    return ToJson(response);
}

// Only the first reason is told, so the order of the checks decides what the player reads. Below
// ClosedClan the recruitment level is the lowest player level let in: if it is 20, level 19 gets
// CityTooLow and level 20 may join. None means that nothing stands in the way.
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
    const std::string name = call.Text("query").substr(0, 100), query = ToLower(name), look = LookOf(name);
    const Ranks ranks(call);
    // An empty query is contained in every name, so it lists all the clans he could join. A clan
    // whose look equals that of the query is found even if he can't join it.
    const auto find = [&](bool alsoClosed) {
        return BestClans(call, mostFound, [&](const Clan& each) {
            // Who knows its name looks for that clan, and not for any that is open.
            return each.look == look || (each.searchedName.find(query) != std::string::npos &&
                                         (alsoClosed || WhyNotJoin(call, each) == ServerError::None));
        });
    };
    auto clans = find(showAll);
    if (clans.empty() && !query.empty()) clans = find(true);  // he sees why he can't join
    std::vector<ClanSearchResponse> found;
    for (const auto& [points, clan] : clans) {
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
    // Any clan can be looked at here, so this field is filled only if it is the player's own.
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
    const Clan* mine = call.community.ClanOf(call.me.uid);
    if (mine && mine->id == call.Text("clanId")) return ToJson(EmptyResponse{});  // he has not heard the answer
    Require(!mine, ServerError::AlreadyInClan);
    const Clan* found = call.community.clans.Find(call.Text("clanId"));
    Require(found, ServerError::NotInThatClan);
    // A request is granted at once if WhyNotJoin finds nothing against it; no leader has to agree.
    const ServerError reason = WhyNotJoin(call, *found);
    Require(reason == ServerError::None, reason);
    Clan& clan = call.community.clans.Change(*found);
    call.community.Join(clan, call.now, call.me.uid);
    neighbours::Welcome(call.community, clan, call.me.name, call.now);
    return ToJson(EmptyResponse{});
}

Json ClanUserDelete(Call& call) {
    // This refers to the form and not to the member's entry, so it stays valid when that entry
    // goes.
    const std::string& uid = call.Text("uid");
    bool isMe = uid == call.me.uid;
    // To go oneself takes membership only; to send away somebody else takes leadership.
    const Clan& clan = isMe ? MyClan(call) : ClanThatILead(call);
    // Must be read before Leave, which may end the clan, since the answer needs it afterwards. It
    // implies isMe: the only member is the leader, and any other uid fails the next check.
    bool isLast = clan.members.size() == 1;
    Require(clan.Find(uid), ServerError::NotInThatClan);
    // A leader with members left has to hand over through ClanNewLead before he can go.
    Require(!isMe || clan.leader != uid || isLast, ServerError::MembersRemain);
    Clan& left = call.community.clans.Change(clan);
    if (isMe) call.community.Leave(left, call.now, uid);
    else call.community.Expel(left, call.now, uid);
    return ToJson(ClanUserDeleteResponse{.clanRemoved = isLast ? EClanRemoved::Removed : EClanRemoved::NotRemoved});
}

Json ClanInvite(Call& call) {
    // Inviting means taking the player off the list of the expelled, so that WhyNotJoin no longer
    // stops him for it. He isn't told, and a uid that isn't on the list changes nothing.
    std::erase(call.community.clans.Change(ClanThatILead(call)).expelled, call.Text("uid"));
    return ToJson(EmptyResponse{});
}

Json ClanNewLead(Call& call) {
    const Clan& clan = ClanThatILead(call);
    const std::string& uid = call.Text("uid");
    Require(clan.Find(uid), ServerError::NotInThatClan);
    call.community.clans.Change(clan).leader = uid;
    call.community.Write(clan, call.now, "", "leader_changed;" + call.community.Who(uid).name);
    const Account* leader = call.community.accounts.Find(uid);
    // A member without an account gets no action, and neither does a leader who names himself.
    if (leader && uid != call.me.uid)
        call.community.Send(*leader, "clanLeader", ToJson(ClanLeaderActionData{clan.name, clan.icon}));
    return ToJson(EmptyResponse{});
}

// ---- chat and help ----

Json WallMessageAdd(Call& call) {
    static const std::string said = "simple;";  // the game marks what players say
    constexpr int mostInMinute = 6;
    const Clan& clan = MyClan(call);
    // The text is checked together with its mark, so this copy of the rule makes room for it: 100
    // letters would become 107, and the pattern expects the mark in front.
    TextRule rule = call.rules.chatLine;
    rule.longest += static_cast<int32_t>(said.size());
    if (!rule.pattern.empty()) rule.pattern = said + rule.pattern;
    std::string line = call.Line("text", rule);
    // A mark with nothing after it is an empty message.
    Require(line.starts_with(said) && line.size() > said.size(), ServerError::BadRequest);
    const std::string& sending = call.Text("sending");
    Require(sending.size() < 100, ServerError::BadRequest);
    int inMinute = 0;
    // The repeat is looked for before the limit is applied, so a line sent again is answered as
    // done even when the player has used up his minute.
    for (const Message* mine : call.community.Wall(clan)) {
        if (mine->uid != call.me.uid) continue;
        // Whoever sends a line again has not heard the answer.
        if (!sending.empty() && mine->sending == sending && mine->text == line) return ToJson(EmptyResponse{});
        // Adds 1 for each of his lines younger than a minute. With six of them the next one is
        // refused.
        inMinute += mine->time > call.now - Minute;
    }
    Require(inMinute < mostInMinute, ServerError::TooFast);
    call.community.Write(clan, call.now, call.me.uid, std::move(line), "", sending);
    // Comes after Write, so that the player's line is already on the wall.
    neighbours::Reply(call.community, call.community.clans.Change(clan), call.now);
    return ToJson(EmptyResponse{});
}

Json WallMessageList(Call& call) {
    std::vector<ChatMessageData> messages;
    const Clan* clan = call.community.ClanOf(call.me.uid);
    if (!clan || clan->id != call.Text("clanId")) return ToJson(messages);  // the game also asks without a clan
    // Missing or unreadable gives 0, and with it the whole wall. A message of exactly this time is
    // sent again.
    UnixTime oldest = std::atoll(call.Text("timestamp").c_str());
    for (const Message* message : call.community.Wall(*clan)) {
        if (message->time < oldest) continue;
        // No uid means that the server wrote the message, such as "leader_changed;", and there is
        // nobody to look up.
        const Person writer = message->uid.empty() ? Person{} : call.community.Who(message->uid);
        std::string text = message->text;
        // Whom the leader has let in again is one who has left.
        const std::string expelled = ";" + message->about;
        // For a text "gone;u7" about "u7", the ending ";u7" is shown only while u7 is on the list
        // of the expelled. The stored message stays as it is, since only the copy is cut.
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
    // The lifetime is held between nothing and a week, so neither a negative nor a huge number
    // gets into the end time.
    HelpRequest request{.uid = call.me.uid,
                        .type = call.Whole("helpType"),
                        .object = call.Whole("objectId"),
                        .time = call.now,
                        .end = call.now + std::clamp<UnixTime>(call.Whole("lifetime"), 0, longestLife),
                        .description = call.Line("description", {longestDescription})};
    // Whoever asks again has not heard the answer.
    const auto open = std::ranges::find_if(mine->requests, [&](const HelpRequest& one) {
        // A request that has ended doesn't count as a repeat, so the same wish can be asked again
        // later.
        return one.uid == request.uid && one.type == request.type && one.object == request.object &&
               one.description == request.description && one.end > call.now;
    });
    if (open != mine->requests.end()) return ToJson(SupportRequestResponse{.helpId = std::to_string(open->id)});
    // Counts every request of the player still in the list, ended or not. The eleventh is refused,
    // but a repeat has been answered before this.
    Require(std::ranges::count(mine->requests, call.me.uid, &HelpRequest::uid) < 10, ServerError::BadRequest);
    request.id = call.community.NewId();
    Clan& clan = call.community.clans.Change(*mine);
    clan.requests.push_back(request);
    neighbours::ThinkOfHelping(call.community, clan, request.id, call.now);
    return ToJson(SupportRequestResponse{.helpId = std::to_string(request.id)});
}

// Open requests of the others in my clan.
std::vector<HelpRequest> RequestsForMe(const Call& call) {
    // These are copies, so HelpAct can still read its request after Help has been given the clan
    // to change.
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
    // The search covers the requests of others only, so nobody can help himself. Without a clan
    // the list is empty and this ends in RequestGone, which is why ClanOf needs no check below.
    auto request = std::ranges::find(requests, call.Whole("helpId"), &HelpRequest::id);
    Require(request != requests.end(), ServerError::RequestGone);
    Clan& clan = call.community.clans.Change(*call.community.ClanOf(call.me.uid));
    call.community.Help(clan, request->id, call.me.uid, call.now);
    neighbours::Thank(call.community, clan, request->uid, call.me.name, call.now);
    return ToJson(SupportToMemberResponse{.helpActId = std::to_string(call.community.NewId())});
}

// ---- clan events ----

WeeklyEvents RunningEvents(const Call& call) { return EventsOf(call.community, call.community.Now().week); }

// What counts was done in this week and in this clan.
UnixTime SinceWhen(const Call& call, const Clan& clan) {
    // For a member who joined on the third day of the week, only the time from then on counts. The
    // player must be a member of this clan.
    return std::max(clan.Find(call.me.uid)->joined, StartOfWeek(call.community.Now().week));
}

std::vector<RunningClanEventData> ReportedEvents(const Call& call) {
    std::vector<RunningClanEventData> events;
    // An absent list is no error, but the parser must not be given an empty text.
    if (call.Text("events").empty()) return events;
    for (const Json& event : Json::Parse(call.Text("events"))) events.push_back(FromJson<RunningClanEventData>(event));
    return events;
}

// Whoever asks takes part, and is paid at the end.
Json ClanEvents(Call& call) {
    const Clan& clan = MyClan(call);
    const WeeklyEvents running = RunningEvents(call);
    const std::vector<RunningClanEventData> reported = ReportedEvents(call);
    // Taken before the old progress is dropped and the new counts go in below.
    const std::vector<ClanEventData> results = ResultsFor(call.community, clan, call.me.uid, reported);
    // All work is done on a copy, and the clan is changed only if the copy differs in the end.
    std::vector<Progress> progress = clan.progress;
    constexpr int32_t weeksKept = 4;  // a host may be away for so long
    // In week 30 everything from week 26 on stays. This relies on event ids that grow from week to
    // week, with the lowest of a week first.
    const int32_t oldest = EventsOf(call.community, call.community.Now().week - weeksKept)[0].id;
    std::erase_if(progress, [&](const Progress& old) { return old.event < oldest; });
    for (const WeeklyEvent& event : running) {
        auto known = std::ranges::find_if(
            progress, [&](const Progress& each) { return each.event == event.id && each.uid == call.me.uid; });
        // An entry with 0 is made even if nothing was reported, and that is how a player takes
        // part. insert may move the list, so its result replaces the iterator.
        if (known == progress.end()) known = progress.insert(known, {event.id, call.me.uid, 0});
        const int32_t possible = Possible(event.counter.inBestHour, SinceWhen(call, clan), call.now);
        for (const RunningClanEventData& report : reported) {
            // The count never falls and a report can't lift it above what was possible. With 40
            // known, 90 reported and 70 possible it becomes 70, and a later report of 30 leaves it
            // there.
            if (report.eventId == event.id) known->count = std::max(known->count, std::min(report.count, possible));
        }
    }
    if (progress != clan.progress) call.community.clans.Change(clan).progress = std::move(progress);
    ClanEventsResponse response;
    for (const WeeklyEvent& event : running) response.events.push_back(AboutEvent(clan, call.me.uid, event, call.now));
    response.events.insert(response.events.end(), results.begin(), results.end());
    return ToJson(response);
}

Json ClanEventsProgress(Call& call) {
    // Called only for its refusal; the clan itself isn't needed.
    MyClan(call);
    ClanEventsProgressResponse response;
    for (const WeeklyEvent& event : RunningEvents(call)) response.currentEvents.push_back(event.id);
    // Whatever the game still reports but isn't running this week is told as closed, so it can ask
    // for the results.
    for (const RunningClanEventData& event : ReportedEvents(call)) {
        if (!std::ranges::count(response.currentEvents, event.eventId)) response.closedEvents.push_back(event.eventId);
    }
    return ToJson(response);
}

Json ClanEventInfo(Call& call) {
    const Clan* clan = call.community.ClanOf(call.me.uid);
    Require(clan, ServerError::NotInThatClan);
    const WeeklyEvents running = RunningEvents(call);
    // Only events of the current week can be looked at; an id of an earlier one is a bad request.
    const auto event = std::ranges::find(running, call.Whole("eventId"), &WeeklyEvent::id);
    Require(event != running.end(), ServerError::BadRequest);
    ClanEventInfoResponse response{.event = AboutEvent(*clan, call.me.uid, *event, call.now)};
    for (const Member& member : clan->members) {
        response.userProgress.push_back({.id = member.uid, .val = ProgressOf(*clan, member, *event, call.now)});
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
    // Remembers the new report and compares the one before in a single step. If they are equal,
    // the points are already counted and only the total is told. Just the last report is kept, and
    // points sent without one are always counted.
    if (!report.empty() && std::exchange(me.report, report) == report)
        return ToJson(ClanPointsAddResponse{.playerAllTimeClanPoints = me.points});
    // The limit never lies below what the member already has, so it can stop a gain but not take
    // points away.
    const int32_t possible = std::max(me.points, Possible(inBestHour, me.joined, call.now));
    // Added in 64 bits, as two large 32-bit numbers could overflow, and negative points count as
    // 0. With 900 points, 500 sent and 1200 possible, the result is 1200.
    me.points = std::min(Limited(int64_t{me.points} + std::max(call.Whole("points"), 0)), possible);
    return ToJson(ClanPointsAddResponse{.playerAllTimeClanPoints = me.points});
}

// The keys are the exact words the game sends, and some differ from the function, as "helpRequest"
// does from AskForHelp. A new handler can't be reached until it has an entry here.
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

// The call is held by value, so references that handlers get from Text stay valid until the answer
// is made. Refused isn't caught here and goes on to the caller.
Json Answer(Call call) {
    const auto action = actions.find(call.Text("action"));
    Require(action != actions.end(), ServerError::BadRequest);
    Require(!call.me.uid.empty() || action->second == Register, ServerError::UnknownPlayer);
    // The neighbours get their turn before the handler runs, so its answer can already show what
    // they did. They may change the clan, so handlers look it up anew.
    if (const Clan* clan = call.community.ClanOf(call.me.uid)) neighbours::Live(call.community, *clan, call.now);
    return action->second(call);
}

}  // namespace dawn::gameserver

/*
 * Keeps players, clans, messages and the server's state in database tables, and beside them
 * indexes in memory: who has which key or name, who is in which clan, and what stands on each
 * wall. The constructor builds the indexes from the tables; after that, each method that changes
 * an indexed value must change its index as well. Changes gather in the tables until Save writes
 * them in one transaction. TurnWeek moves the stored week on, and hands out results and prizes
 * before the counts start anew.
 */
#include "gameserver/Community.h"

#include <unicode/uspoof.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/FieldsJson.h"
#include "engine/system/Hash.h"
#include "engine/system/Signature.h"
#include "engine/text/Text.h"
#include "gameserver/ClanWeek.h"
#include "gameserver/Neighbours.h"

namespace dawn::gameserver {

// An entry may still come with a device and no key. GiveKey turns the one into the other.
void Account::Describe(Fields& fields) {
    FIELDS(uid, key, device, since, name, look, avatar, level, merges, mergesBefore, actions);
}

void Member::Describe(Fields& fields) { FIELDS(uid, joined, points, report); }

void Progress::Describe(Fields& fields) { FIELDS(event, uid, count, stayed); }

void HelpRequest::Describe(Fields& fields) { FIELDS(id, uid, type, object, time, end, description); }

void Plan::Describe(Fields& fields) { FIELDS(time, deed, uid, text, request); }

// What Derive works out, such as searchedName and pointsOfPlayers, is left out here, since it
// follows from these fields.
void Clan::Describe(Fields& fields) {
    FIELDS(id, name, look, icon, description, news, leader, language, recruitmentLevel, members, progress, requests,
           plans, expelled, pointsKept);
}

void Message::Describe(Fields& fields) { FIELDS(id, clan, time, uid, text, about, sending); }

void State::Describe(Fields& fields) { FIELDS(id, week, lastId, paid, port); }

// 1 January 1970 was a Thursday, so the first Monday came 4 days later, and week 0 begins there.
// Day 11 gives (11 - 4) / 7 = 1.
int32_t WeekOf(UnixTime time) { return static_cast<int32_t>((time - 4 * Day) / Week); }
UnixTime StartOfWeek(int32_t week) { return week * Week + 4 * Day; }

// Points are summed in 64 bits and cut here: -5 becomes 0, and 3'000'000'000 becomes
// 2'147'483'647.
int32_t Limited(int64_t points) { return static_cast<int32_t>(std::clamp<int64_t>(points, 0, INT32_MAX)); }

// An hour that has begun counts whole: 90 minutes at 10'000 an hour allow 20'000. If now lies
// before since, one hour is still granted.
int32_t Possible(int64_t perHour, UnixTime since, UnixTime now) {
    return Limited(perHour * (1 + std::max<UnixTime>(now - since, 0) / Hour));
}

std::string LookOf(const std::string& name) {
    static USpoofChecker* const checker = [] {
        UErrorCode error = U_ZERO_ERROR;
        return uspoof_open(&error);
    }();
    // Once as it is, for a large I is a small l, and once more in small letters.
    std::string look = name;
    for (int i = 0; i < 2; ++i) {
        const std::u16string text = ToUtf16(i == 0 ? look : ToLower(look));
        // A skeleton can be longer than its text. If it outgrows even this, ICU reports an error,
        // and the name in small letters has to do.
        std::u16string like(text.size() * 4 + 16, u' ');
        UErrorCode error = U_ZERO_ERROR;
        const int32_t length = uspoof_getSkeleton(checker, 0, text.data(), static_cast<int32_t>(text.size()),
                                                  like.data(), static_cast<int32_t>(like.size()), &error);
        if (U_FAILURE(error)) return ToLower(name);
        look = FromUtf16(std::u16string_view(like).substr(0, static_cast<size_t>(length)));
    }
    return ReplaceAll(look, "i", "l");
}

// ---- clans ----

int32_t Member::PointsAt(UnixTime now) const {
    // A neighbour's points are not stored but follow from his time in the clan: at 200 a day, 36
    // hours make 300.
    const int32_t number = neighbours::NumberOf(uid);
    return number < 0 ? points : Limited(neighbours::PointsPerDay(number) * (now - joined) / Day);
}

// The pointer leads into members, so it holds only until that list changes.
const Member* Clan::Find(const std::string& uid) const {
    const auto found = std::ranges::find(members, uid, &Member::uid);
    return found == members.end() ? nullptr : &*found;
}

// Prepares PointsAt so that it needn't go through the members. The sum of perDay * (now - joined)
// equals now * (sum of perDay) - (sum of perDay * joined), and these two sums don't depend on now.
// Two neighbours with 100 a day who joined on days 2 and 5 have 200 * 10 - 700 = 1'300 on day 10,
// which is 800 + 500. The values hold until members, their points or pointsKept change.
void Clan::Derive() {
    searchedName = ToLower(name);
    pointsOfPlayers = pointsKept;
    neighboursPerDay = neighboursSince = 0;
    for (const Member& member : members) {
        const int32_t number = neighbours::NumberOf(member.uid);
        if (number < 0) {
            pointsOfPlayers += member.points;
        } else {
            neighboursPerDay += neighbours::PointsPerDay(number);
            neighboursSince += neighbours::PointsPerDay(number) * member.joined;
        }
    }
}

int32_t Clan::PointsAt(UnixTime now) const {
    return Limited(pointsOfPlayers + (neighboursPerDay * now - neighboursSince) / Day);
}

// ---- what is kept ----

static void GiveKey(Account& account) {
    // The exchange empties device, so that only the public key stays in the account.
    if (!account.device.empty()) account.key = SigningKey(std::exchange(account.device, {})).Public();
}

Community::Community(const Database& database)
    : accounts(database, "accounts"),
      clans(database, "clans"),
      messages(database, "messages"),
      database(database),
      states(database, "state") {
    // A new database gets its one state here, before Now() is asked for the week.
    if (states.Count() == 0) states.Add({});
    merges.Begin(Now().week);
    for (const auto& [uid, account] : accounts) {
        // The key must be there before Index, which enters the account under it.
        if (!account.device.empty()) GiveKey(accounts.Change(account));
        Index(account);
    }
    for (const auto& [id, clan] : clans) Index(clan);
    // Walls point to the messages in the table. Whoever removes a message must take it off its
    // wall, too.
    for (const auto& [id, message] : messages) walls[message.clan].push_back(&message);
}

// An account without a key can't be found by one until Recognise gives it one. The week must have
// begun in merges before this adds to it.
void Community::Index(const Account& account) {
    if (!account.key.empty()) keys[account.key] = account.uid;
    names[account.look] = account.uid;
    merges.Add(account.uid, account.WeeklyPoints());
}

void Community::Index(const Clan& clan) {
    clanNames[clan.look] = clan.id;
    for (const Member& member : clan.members) clanOf[member.uid] = clan.id;
}

void Community::Save() {
    if (!accounts.HasChanges() && !clans.HasChanges() && !messages.HasChanges() && !states.HasChanges()) return;
    // All tables are written in one transaction, so that a clan and the accounts of its members
    // can't be stored in different states. IMMEDIATE takes the write lock at the start and not at
    // the first write.
    database.Run("BEGIN IMMEDIATE");
    try {
        accounts.Write();
        clans.Write();
        messages.Write();
        states.Write();
        database.Run("COMMIT");
    } catch (const Error&) {
        // The tables are rolled back together, and then the error that stopped the writing goes on
        // to the caller.
        Guarded("the server's data", [this] { database.Run("ROLLBACK"); });
        throw;
    }
}

// The order matters: requests are given to the clan of the player who asked, and plans to the clan
// they name, so the clans must be there first. A request of someone without a clan, or a plan for
// an unknown one, is dropped.
void Community::TakeOver(const Json& file) {
    const auto each = [](const Json& list, auto take) {
        // Each entry has a Guarded call of its own, instead of one around the whole list.
        for (const Json& json : list) Guarded("the server's data so far", [&] { take(json); });
    };
    State& state = ChangeState();
    Guarded("the server's data so far", [&] { FromJson(file, state); });
    each(file["accounts"], [&](const Json& json) {
        Account& account = accounts.Add(FromJson<Account>(json));
        // Worked out anew from the name, as Index enters the account under it.
        account.look = LookOf(account.name);
        GiveKey(account);
        Index(account);
    });
    each(file["clans"], [&](const Json& json) {
        const Clan& clan = Found(FromJson<Clan>(json));
        each(json["wall"], [&](const Json& line) {
            auto message = FromJson<Message>(line);
            // The message belongs to the clan whose wall it came with, whatever it says itself.
            message.clan = clan.id;
            walls[clan.id].push_back(&messages.Add(std::move(message)));
        });
    });
    each(file["requests"], [&](const Json& json) {
        auto request = FromJson<HelpRequest>(json);
        if (const Clan* clan = ClanOf(request.uid)) clans.Change(*clan).requests.push_back(std::move(request));
    });
    each(file["plans"], [&](const Json& json) {
        if (const Clan* clan = clans.Find(json["clan"].AsText())) {
            clans.Change(*clan).plans.push_back(FromJson<Plan>(json));
        }
    });
}

// ---- players ----

template <class T>
static void GiveName(std::unordered_map<std::string, std::string>& owners, T& owner, const std::string& id,
                     const std::string& name) {
    // Must run while owner.look is still the old one. That entry goes only if it is his, for
    // somebody else may have the same look by now. Whether the new name is free is not checked:
    // HasName and HasClanName tell that beforehand.
    const auto old = owners.find(owner.look);
    if (old != owners.end() && old->second == id) owners.erase(old);
    owner.name = name;
    owner.look = LookOf(name);
    owners[owner.look] = id;
}

const Account* Community::AccountOf(const std::string& key) const {
    const auto known = keys.find(key);
    return known == keys.end() ? nullptr : accounts.Find(known->second);
}

// Finds an account whose uid was made from this secret, and gives it the key that belongs to the
// secret, so that AccountOf finds it from now on. An account that has a key already is left alone.
void Community::Recognise(const std::string& secret) {
    const Account* old = accounts.Find("p" + Md5(secret).substr(0, 12));
    if (!old || !old->key.empty()) return;
    Account& account = accounts.Change(*old);
    account.key = SigningKey(Sha256(secret)).Public();
    keys[account.key] = account.uid;
}

// Serves for renaming, too: with a known key only the name changes. A new player enters merges
// with 0 points, which CountMerges later takes out again before it adds his new ones.
Account& Community::Register(const std::string& key, const std::string& name, UnixTime now) {
    const Account* account = AccountOf(key);
    if (!account) {
        Account added;
        added.uid = "p" + std::to_string(NewId());
        added.key = key;
        added.since = now;
        account = &accounts.Add(std::move(added));
        keys[key] = account->uid;
        merges.Add(account->uid, 0);
    }
    Account& registered = accounts.Change(*account);
    GiveName(names, registered, registered.uid, name);
    return registered;
}

// A name of a neighbour is taken for everybody. His own look doesn't stand in a player's way, so
// "Bill" may become "BILL".
bool Community::HasName(const std::string& name, const std::string& exceptOf) const {
    const std::string look = LookOf(name);
    const auto owner = names.find(look);
    return neighbours::HaveName(look) || (owner != names.end() && owner->second != exceptOf);
}

// Takes the game's total and what it had before this week. For a first report with count 5'000 and
// earlier 4'000, mergesBefore becomes 4'000; with earlier 0 it becomes 5'000, and nothing counts
// for this week yet.
void Community::CountMerges(Account& account, int32_t count, int32_t earlier, UnixTime now) {
    constexpr int64_t inBestHour = 10'000;
    // The old points must be taken out before merges and mergesBefore change, since WeeklyPoints
    // would no longer give them afterwards.
    merges.Remove(account.uid, account.WeeklyPoints());
    // The first time, or after the player went back to an older game: counted from here, unless his game knows better.
    if (account.merges == 0 || count < account.mergesBefore) account.mergesBefore = earlier > 1 ? 0 : count;
    // The game can raise the starting point, but not lower it, nor lift it above its own total.
    account.mergesBefore = std::max(account.mergesBefore, std::min(earlier, count));
    const UnixTime since = std::max(account.since, StartOfWeek(Now().week));
    // Three and a half hours into the week, 4 * 10'000 are possible, so with mergesBefore at 4'000
    // the total is cut at 44'000. The sum is made in 64 bits, as both parts may be near the limit.
    account.merges = std::min(count, Limited(int64_t{account.mergesBefore} + Possible(inBestHour, since, now)));
    merges.Add(account.uid, account.WeeklyPoints());
}

void Community::Send(const Account& to, const char* action, const Json& data) {
    constexpr size_t most = 200;  // for who never comes back
    auto& actions = accounts.Change(to).actions;
    actions.push_back({.action = action, .data = data.Write(), .id = NewActionId()});
    // The 201st action pushes out the oldest one.
    if (actions.size() > most) actions.erase(actions.begin());
}

// For a uid that belongs to nobody, a person with nothing but this uid comes back, so callers
// needn't check.
Person Community::Who(const std::string& uid) const {
    if (const int32_t number = neighbours::NumberOf(uid); number >= 0) {
        Person neighbour = neighbours::Get(number);
        // Those who founded a clan for people of later cities live there themselves.
        const Clan* clan = ClanOf(uid);
        // The level rises to what the clan asks of its members, but doesn't fall below the
        // neighbour's own or pass LastCity.
        if (clan && neighbours::NumberOf(clan->leader) >= 0)
            neighbour.level = std::clamp(clan->recruitmentLevel, neighbour.level, neighbours::LastCity);
        return neighbour;
    }
    if (const Account* account = accounts.Find(uid)) return *account;
    return {.uid = uid};
}

// What a clock has told that was ahead has happened by now.
void Community::LimitMoments(UnixTime now) {
    for (const auto& [uid, account] : accounts) {
        if (account.since > now) accounts.Change(account).since = now;
    }
    for (const auto& [id, message] : messages) {
        if (message.time > now) messages.Change(message).time = now;
    }
    for (const auto& [id, seen] : clans) {
        const auto isAhead = [now](UnixTime time) { return time > now; };
        // Looks before it calls Change, so that clans with nothing ahead are not written again.
        if (std::ranges::none_of(seen.members, isAhead, &Member::joined) &&
            std::ranges::none_of(seen.requests, isAhead, &HelpRequest::time))
            continue;
        Clan& clan = clans.Change(seen);
        for (Member& member : clan.members) member.joined = std::min(member.joined, now);
        for (HelpRequest& request : clan.requests) {
            // The end moves along, so the request lasts as long as before: from 1000 to 1600 with
            // now at 900 becomes 900 to 1500.
            if (request.time > now) request.end -= std::exchange(request.time, now) - now;
        }
    }
}

// Does nothing as long as the week is the stored one. If several weeks have passed, only the
// stored one is ended, and the new one follows at once.
void Community::TurnWeek(UnixTime now) {
    // Compares with the time of the call before: a smaller one means that the clock was set back.
    if (now < std::exchange(lastAsked, now)) LimitMoments(now);
    const int32_t week = WeekOf(now);
    if (week == Now().week) return;
    // A week that has begun is not taken back for some hours: the one before would end twice.
    if (week < Now().week && StartOfWeek(Now().week) - now <= Day) return;
    // Must come before the stored week changes, because the events are worked out from it.
    if (week > Now().week) EndClanWeek(*this);
    // Or else the device's clock was ahead, or has been set back since.
    const bool isOver = week > Now().week && Now().week > Now().paid;
    ChangeState().paid = isOver ? Now().week : std::min(Now().paid, week);
    for (const auto& [uid, old] : accounts) {
        if (old.WeeklyPoints() == 0) continue;
        Account& account = accounts.Change(old);
        if (isOver && account.WeeklyPoints() > 0) {
            const LeaderboardRewardActionData reward{.leaderboardId = MergeLeaderboard,
                                                     .place = merges.PlaceFor(account.WeeklyPoints(), 1),
                                                     .week = Now().week};
            Send(account, "rewardLeaderboard", ToJson(reward));
        }
    }
    ChangeState().week = week;
    merges.Begin(week);
    for (const auto& [uid, account] : accounts) {
        // The new week starts from the total reached so far, which brings the weekly points to 0,
        // as they are added to merges below.
        if (account.WeeklyPoints() != 0) accounts.Change(account).mergesBefore = account.merges;
        merges.Add(uid, 0);
    }
}

// ---- clans ----

Clan& Community::Found(Clan clan) {
    // Index enters the clan under its look, so that must be set first.
    clan.look = LookOf(clan.name);
    Clan& added = clans.Add(std::move(clan));
    Index(added);
    return added;
}

const Clan* Community::ClanOf(const std::string& uid) const {
    const auto found = clanOf.find(uid);
    return found == clanOf.end() ? nullptr : clans.Find(found->second);
}

bool Community::HasClanName(const std::string& name, const std::string& exceptOf) const {
    const auto owner = clanNames.find(LookOf(name));
    return owner != clanNames.end() && owner->second != exceptOf;
}

void Community::Rename(Clan& clan, const std::string& name) { GiveName(clanNames, clan, clan.id, name); }

const std::deque<const Message*>& Community::Wall(const Clan& clan) const {
    // A wall that doesn't exist yet is answered with this one, as a reference to something lasting
    // is needed and a const method can't add to walls.
    static const std::deque<const Message*> empty;
    const auto found = walls.find(clan.id);
    return found == walls.end() ? empty : found->second;
}

// A message about somebody replaces the last one about him: the note that he left takes the place
// of the one that he joined. LeftAt relies on there being one at most. Ordinary lines have no
// about and replace nothing.
void Community::Write(const Clan& clan, UnixTime now, const std::string& uid, std::string text,
                      const std::string& about, const std::string& sending) {
    auto& wall = walls[clan.id];
    const auto last = about.empty() ? wall.end() : std::ranges::find(wall, about, &Message::about);
    if (last != wall.end()) {
        messages.Remove((*last)->id);
        wall.erase(last);
    }
    wall.push_back(&messages.Add({.id = NewId(),
                                  .clan = clan.id,
                                  .time = now,
                                  .uid = uid,
                                  .text = std::move(text),
                                  .about = about,
                                  .sending = sending}));
    if (wall.size() <= 200) return;
    // Whoever writes most pushes out himself, and nobody else.
    ByText<int> lines;
    // Notes that the server writes have an empty uid and count together as one writer. If one uid
    // has 120 of 201 lines, the oldest of these goes.
    for (const Message* message : wall) ++lines[message->uid];
    const auto most = std::ranges::max_element(lines, {}, [](const auto& each) { return each.second; });
    const auto oldest = std::ranges::find(wall, most->first, &Message::uid);
    messages.Remove((*oldest)->id);
    wall.erase(oldest);
}

// Gives 0 if there is no note about him or if he was expelled: only then does the text end with
// his uid, as Expel has Leave add it after the time. For a member the note is that of his joining,
// so this is meant for those outside.
UnixTime Community::LeftAt(const Clan& clan, const std::string& uid) const {
    const auto& wall = Wall(clan);
    const auto note = std::ranges::find(wall, uid, &Message::about);
    return note == wall.end() || (*note)->text.ends_with(uid) ? 0 : (*note)->time;
}

// Doesn't take him out of another clan: he must have left that before, or he would stand in two,
// with clanOf knowing only the new one.
void Community::Join(Clan& clan, UnixTime now, const std::string& uid) {
    clan.members.push_back({.uid = uid, .joined = now});
    clanOf[uid] = clan.id;
    Write(clan, now, "", "user_join_clan;" + Who(uid).name, uid);
}

void Community::Expel(Clan& clan, UnixTime now, const std::string& uid) {
    constexpr size_t most = 1000;
    clan.expelled.push_back(uid);
    if (clan.expelled.size() > most) clan.expelled.erase(clan.expelled.begin());
    // A copy, since uid may refer to the entry in members that Leave erases.
    const std::string expelled = clan.expelled.back();
    const Account* account = accounts.Find(expelled);
    // His progress is queued before the news that he is out, and his game gets them in this order.
    // A neighbour has no account and is told neither.
    if (account) TellProgress(*this, clan, *account, now);
    Leave(clan, now, expelled, ";" + expelled);
    if (account) Send(*account, "clanExpelled", ToJson(ClanExpelledActionData{clan.id, clan.name, clan.icon}));
}

void Community::Leave(Clan& clan, UnixTime now, const std::string& leaving, const std::string& note) {
    const std::string uid = leaving;  // it may stand in the clan itself
    // What he did stays with those who did it with him. A player who comes back goes on from there.
    if (neighbours::NumberOf(uid) >= 0) KeepProgress(*this, clan, now);
    // His points go over to the clan before he is erased, so its total doesn't fall. For a
    // neighbour they are fixed at what he has now.
    if (const Member* member = clan.Find(uid))
        clan.pointsKept = Limited(int64_t{clan.pointsKept} + member->PointsAt(now));
    std::erase_if(clan.members, [&](const Member& member) { return member.uid == uid; });
    std::erase_if(clan.requests, [&](const HelpRequest& request) { return request.uid == uid; });
    clanOf.erase(uid);
    if (!clan.members.empty()) {
        // The note is empty for whoever goes by himself, and ";" with the uid for whoever is
        // expelled. LeftAt tells them apart by that.
        return Write(clan, now, "", "user_unjoin_clan;" + Who(uid).name + ";" + std::to_string(now) + note, uid);
    }
    // With the last member the clan goes, too. Its messages are removed while the wall still lists
    // them, and the clan itself comes last, as the steps before need its id and look.
    for (const Message* message : Wall(clan)) messages.Remove(message->id);
    walls.erase(clan.id);
    const auto owner = clanNames.find(clan.look);
    if (owner != clanNames.end() && owner->second == clan.id) clanNames.erase(owner);
    clans.Remove(clan.id);
}

// A request is met once: the first helper takes it off the list, and a later one finds nothing.
// One that has run out is left as it is.
void Community::Help(Clan& clan, int32_t id, const std::string& helper, UnixTime now) {
    const auto found = std::ranges::find(clan.requests, id, &HelpRequest::id);
    if (found == clan.requests.end() || found->end <= now) return;
    // Moved out first, because erase destroys the entry and the message below still needs it.
    const HelpRequest request = std::move(*found);
    clan.requests.erase(found);
    const Account* asking = accounts.Find(request.uid);
    // Without an account nobody can be told, but the request is met all the same.
    if (!asking) return;
    const ClanSupportActionData help{.supporterId = helper,
                                     .supporterName = Who(helper).name,
                                     .helpType = request.type,
                                     .objectId = request.object,
                                     .requestId = request.id};
    Send(*asking, "clanSupport", ToJson(help));
}

}  // namespace dawn::gameserver

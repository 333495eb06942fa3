/*
 * Runs the two events that a clan shares each week; their ids are made from the week's number and
 * lead back to it. What players did is stored in clan.progress, while what neighbours did is
 * worked out from the time they have been there, with a sum of theirs kept under an empty uid.
 * AboutEvent joins both into what a game is told. At the turn of the week EndClanWeek fixes these
 * numbers and sends them, so it must run before community.Now().week moves on. ResultsFor answers
 * games that ask later, and may still raise a player's count.
 */
#include "gameserver/ClanWeek.h"

#include <algorithm>

#include "engine/content/FieldsJson.h"
#include "gameserver/Neighbours.h"

namespace dawn::gameserver {

// One of these a week, in turn, and the raid always.
static constexpr std::array<Counter, 5> clashes{{{"merger_counter", 60, 10'000},
                                                 {"gem_counter", 25, 50'000},
                                                 {"gambling_counter", 40, 10'000},
                                                 {"consumables_counter", 10, 5'000},
                                                 {"clash_raids_counter", 15, 1'000}}};
// Both of a day's armies may come at once, and count whole.
static constexpr Counter raid{"raid_counter", 900, 100'000'000, 0.15};

// The clash is picked by remainder, in the order of the table and not in that of
// community.clashes. With all five allowed, week 7 gives 7 % 5 = 2: gambling_counter with id 14,
// and the raid with id 15. If none of the wanted names is known, the first clash stands in, which
// also keeps the remainder from dividing by zero.
WeeklyEvents EventsOf(const Community& community, int32_t week) {
    std::vector<Counter> known;
    for (const Counter& clash : clashes) {
        const auto& wanted = community.clashes;
        if (wanted.empty() || std::ranges::count(wanted, clash.name)) known.push_back(clash);
    }
    const Counter& clash = known.empty() ? clashes[0] : known[static_cast<size_t>(week) % known.size()];
    return {{{week * 2, clash}, {week * 2 + 1, raid}}};
}
static int32_t WeekOfEvent(int32_t id) { return id / 2; }

// A player's count is looked up, and is 0 without an entry. A neighbour's grows from the moment he
// joined or the week began, whichever is later: at 60 a day, half a day gives 30 before Zeal is
// applied.
int32_t ProgressOf(const Clan& clan, const Member& member, const WeeklyEvent& event, UnixTime now) {
    const int32_t number = neighbours::NumberOf(member.uid);
    if (number >= 0) {
        const UnixTime since = std::max(member.joined, StartOfWeek(WeekOfEvent(event.id)));
        if (since > now) return 0;  // the week was over when he came
        double done = event.counter.perDay * static_cast<double>(now - since) / Day;
        for (const Progress& progress : clan.progress) {
            // The entry without a uid is the neighbours' own sum and must not be followed, or it
            // would feed on itself. With following at 0.15, a player's 10'000 lift a neighbour
            // from 900 to 1'500.
            if (progress.event == event.id && !progress.uid.empty())
                done = std::max(done, event.counter.following * progress.count);
        }
        return Limited(static_cast<int64_t>(neighbours::Zeal(number) * done));
    }
    for (const Progress& progress : clan.progress) {
        if (progress.event == event.id && progress.uid == member.uid) return progress.count;
    }
    return 0;
}

// What neighbours have done together doesn't fall when one of them leaves. Who comes then makes up for that first.
static int64_t ProgressOfNeighbours(const Clan& clan, const WeeklyEvent& event, UnixTime now) {
    // If 500 are kept and the members of now have 400 together, the result stays 500 until their
    // own sum passes it.
    int64_t done = 0;
    for (const Member& member : clan.members) {
        if (neighbours::NumberOf(member.uid) >= 0) done += ProgressOf(clan, member, event, now);
    }
    for (const Progress& kept : clan.progress) {
        if (kept.event == event.id && kept.uid.empty()) done = std::max<int64_t>(done, kept.count);
    }
    return done;
}

ClanEventData AboutEvent(const Clan& clan, const std::string& uid, const WeeklyEvent& event, UnixTime now) {
    // This is 0 when asked for the very end of the week, as EndClanWeek does.
    const int32_t left = static_cast<int32_t>(StartOfWeek(WeekOfEvent(event.id) + 1) - now);
    ClanEventData data{.eventId = event.id,
                       .type = EClanEventType::Clan,
                       .timeToEnd = left,
                       .counter = event.counter.name,
                       .playerValue = ProgressOf(clan, {.uid = uid}, event, now),
                       .totalTime = Week,
                       .active = EClanEventActivity::Enable,
                       .nextEventTime = left};
    int64_t total = ProgressOfNeighbours(clan, event, now);
    // Entries outlast membership, so what a player did still counts after he has left.
    for (const Progress& progress : clan.progress) {
        if (progress.event == event.id && !progress.uid.empty()) total += progress.count;
    }
    data.clanValue = Limited(total);
    return data;
}

// Must run while a neighbour who leaves is still a member, since only members are summed. The new
// sum is taken before the old entry goes, because that entry is its lower bound.
static void KeepProgress(Clan& clan, const WeeklyEvent& event, UnixTime now) {
    const Progress kept{event.id, "", Limited(ProgressOfNeighbours(clan, event, now))};
    std::erase_if(clan.progress, [&](const Progress& old) { return old.event == event.id && old.uid.empty(); });
    clan.progress.push_back(kept);
}

// The events are those of the stored week and not of now: at the end of a week, now already lies
// in the next one.
void KeepProgress(const Community& community, Clan& clan, UnixTime now) {
    for (const WeeklyEvent& event : EventsOf(community, community.Now().week)) KeepProgress(clan, event, now);
}

// The result refers to both arguments, so it must be used while they live.
static auto IsOf(const WeeklyEvent& event, const std::string& uid) {
    return [&](const Progress& each) { return each.event == event.id && each.uid == uid; };
}

void TellProgress(Community& community, const Clan& clan, const Account& member, UnixTime now) {
    for (const WeeklyEvent& event : EventsOf(community, community.Now().week)) {
        if (std::ranges::any_of(clan.progress, IsOf(event, member.uid)))
            community.Send(member, "clanEventOver", ToJson(AboutEvent(clan, member.uid, event, now)));
    }
}

// Tells all who were there to the end, wherever they are now. What one of them has not heard yet gives way to it: so
// many things may wait for him, and prizes are among them.
static void TellResult(Community& community, const Clan& clan, const WeeklyEvent& event) {
    for (const Progress& each : clan.progress) {
        const Account* account = each.stayed ? community.accounts.Find(each.uid) : nullptr;
        if (each.event != event.id || !account) continue;
        const ClanEventData result = AboutEvent(clan, each.uid, event, StartOfWeek(WeekOfEvent(event.id) + 1));
        // Only results of the same event with an equal or lower clan value go. One with a higher
        // value stays in the queue.
        std::erase_if(community.accounts.Change(*account).actions, [&](const ActionData& waiting) {
            if (waiting.action != "clanEventOver") return false;
            const auto older = FromJson<ClanEventData>(Json::Parse(waiting.data));
            return older.eventId == event.id && older.clanValue <= result.clanValue;
        });
        community.Send(*account, "clanEventOver", ToJson(result));
    }
}

void EndClanWeek(Community& community) {
    const int32_t week = community.Now().week;
    const UnixTime end = StartOfWeek(week + 1);
    for (const auto& [id, clan] : community.clans) {
        const auto isOver = [week](const Progress& each) { return WeekOfEvent(each.event) == week; };
        if (std::ranges::none_of(clan.progress, isOver)) continue;
        neighbours::Live(community, clan, end);
        Clan& ended = community.clans.Change(clan);
        // The sum is fixed for the end of the week, however late this runs.
        KeepProgress(community, ended, end);
        for (Progress& each : ended.progress) {
            // TellResult goes by this mark, so it must be set first. Whoever has left keeps his
            // entry, but is not told.
            if (isOver(each)) each.stayed = clan.Find(each.uid) != nullptr;
        }
        for (const WeeklyEvent& event : EventsOf(community, week)) TellResult(community, clan, event);
    }
}

// The uid must be that of a member of the clan.
std::vector<ClanEventData> ResultsFor(Community& community, const Clan& clan, const std::string& uid,
                                      const std::vector<RunningClanEventData>& reported) {
    std::vector<ClanEventData> results;
    const int32_t now = community.Now().week;
    const auto isNow = [now](const RunningClanEventData& report) { return WeekOfEvent(report.eventId) == now; };
    if (std::ranges::any_of(reported, isNow)) return results;  // his game has heard of this week, and so of all others
    // Without an earlier entry this stays 0, a week in January 1970, and the check of begin and
    // end below returns nothing to whoever joined after it.
    int32_t last = 0;
    bool isFirst = true;
    for (const Progress& his : clan.progress) {
        if (his.uid != uid) continue;
        const int32_t week = WeekOfEvent(his.event);
        // With an entry in the running week this is not his first question since, and his report
        // can't raise the old count any more.
        if (week == now) isFirst = false;
        if (week < now) last = std::max(last, week);
    }
    const UnixTime begin = std::max(clan.Find(uid)->joined, StartOfWeek(last)), end = StartOfWeek(last + 1);
    if (begin >= end) return results;  // he has come since, and did it for others
    for (const WeeklyEvent& event : EventsOf(community, last)) {
        const auto report = std::ranges::find(reported, event.id, &RunningClanEventData::eventId);
        const auto his = std::ranges::find_if(clan.progress, IsOf(event, uid));
        if (report == reported.end() || his == clan.progress.end()) continue;
        // A report counts up to what was possible while he was a member: for gems, a full week
        // allows 50'000 * (1 + 168) = 8'450'000.
        const int32_t count = std::min(report->count, Possible(event.counter.inBestHour, begin, end));
        if (isFirst && count > his->count) {
            Clan& changed = community.clans.Change(clan);
            std::ranges::find_if(changed.progress, IsOf(event, uid))->count = count;
            // This must be the variant for one event, as the other one takes the running week.
            // Where neighbours follow the busiest player, the raised count can raise their sum
            // too.
            KeepProgress(changed, event, end);
            TellResult(community, clan, event);
        }
        results.push_back(AboutEvent(clan, uid, event, end));
    }
    return results;
}

}  // namespace dawn::gameserver

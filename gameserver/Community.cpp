#include "gameserver/Community.h"

#include <algorithm>

#include "engine/content/FieldsJson.h"
#include "engine/system/Hash.h"
#include "gameserver/Neighbours.h"

namespace dawn::gameserver {

void Account::Describe(Fields& fields) { FIELDS(uid, name, avatar, level, merges, mergesBefore, actions); }

void Member::Describe(Fields& fields) { FIELDS(uid, joined, points); }

void Message::Describe(Fields& fields) { FIELDS(id, time, uid, text); }

void Progress::Describe(Fields& fields) { FIELDS(event, uid, count); }

void Clan::Describe(Fields& fields) {
    FIELDS(id, name, icon, description, news, leader, recruitmentLevel, members, wall, progress);
}

void HelpRequest::Describe(Fields& fields) { FIELDS(id, uid, type, object, time, end, description); }

void Plan::Describe(Fields& fields) { FIELDS(time, deed, clan, uid, text, request); }

void Community::Describe(Fields& fields) { FIELDS(accounts, clans, requests, plans, week, lastId); }

int32_t WeekOf(UnixTime time) { return static_cast<int32_t>((time - 4 * Day) / Week); }
UnixTime StartOfWeek(int32_t week) { return week * Week + 4 * Day; }

Member* Clan::Find(const std::string& uid) {
    auto found = std::ranges::find(members, uid, &Member::uid);
    return found == members.end() ? nullptr : &*found;
}

Account& Community::AccountOf(const std::string& udid) {
    std::string uid = "p" + Md5(udid).substr(0, 12);
    if (Account* known = FindAccount(uid)) return *known;
    Account& account = accounts.emplace_back();
    account.uid = uid;
    account.name = "Survivor " + uid.substr(1, 5);
    return account;
}

Account* Community::FindAccount(const std::string& uid) {
    auto found = std::ranges::find(accounts, uid, &Account::uid);
    return found == accounts.end() ? nullptr : &*found;
}

Person Community::Who(const std::string& uid) {
    if (int32_t number = neighbours::NumberOf(uid); number >= 0) return neighbours::Get(number);
    Account* account = FindAccount(uid);
    return account ? *account : Person{.uid = uid};
}

Clan* Community::FindClan(const std::string& id) {
    auto found = std::ranges::find(clans, id, &Clan::id);
    return found == clans.end() ? nullptr : &*found;
}

Clan* Community::ClanOf(const std::string& uid) {
    auto found = std::ranges::find_if(clans, [&](Clan& clan) { return clan.Find(uid) != nullptr; });
    return found == clans.end() ? nullptr : &*found;
}

void Community::Write(Clan& clan, UnixTime now, const std::string& uid, std::string text) {
    clan.wall.push_back({.id = NewId(), .time = now, .uid = uid, .text = std::move(text)});
    if (clan.wall.size() > 200) clan.wall.erase(clan.wall.begin());
}

void Community::Join(Clan& clan, UnixTime now, const std::string& uid) {
    clan.members.push_back({.uid = uid, .joined = now});
    Write(clan, now, "", "user_join_clan;" + Who(uid).name);
}

void Community::Leave(Clan& clan, UnixTime now, const std::string& uid) {
    std::erase_if(clan.members, [&](const Member& member) { return member.uid == uid; });
    std::erase_if(clan.progress, [&](const Progress& progress) { return progress.uid == uid; });
    std::erase_if(requests, [&](const HelpRequest& request) { return request.uid == uid; });
    Write(clan, now, "", "user_unjoin_clan;" + Who(uid).name + ";" + std::to_string(now));
    if (clan.members.empty()) std::erase_if(clans, [id = clan.id](const Clan& other) { return other.id == id; });
}

void Community::Help(int32_t id, const std::string& helper, UnixTime now) {
    auto found = std::ranges::find(requests, id, &HelpRequest::id);
    if (found == requests.end() || found->end <= now) return;
    HelpRequest request = std::move(*found);
    requests.erase(found);
    Account* asking = FindAccount(request.uid);
    if (!asking) return;
    ClanSupportActionData help{.supporterId = helper,
                               .supporterName = Who(helper).name,
                               .helpType = request.type,
                               .objectId = request.object,
                               .requestId = request.id};
    asking->actions.push_back({.action = "clanSupport", .data = ToJson(help).Write()});
}

}  // namespace dawn::gameserver

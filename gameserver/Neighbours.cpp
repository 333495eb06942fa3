/*
 * Makes up a thousand neighbours, the clans they found and what they do there. Who somebody is
 * gets worked out from a number, while deeds go through the plans that each clan keeps. Welcome,
 * Reply, ThinkOfHelping and Thank only add plans with a time; Live carries out those that have
 * come due, earliest first, through Do, which may add the next ones. So nothing here runs by
 * itself: a clan catches up when Live is called for it. Deeds that repeat go on only while the
 * clan has a player.
 */
#include "gameserver/Neighbours.h"

#include <algorithm>
#include <array>
#include <ranges>
#include <set>
#include <string_view>

namespace dawn::gameserver::neighbours {

namespace {

// Women and men by turns.
constexpr std::array<std::string_view, 40> names{
    "Anna",   "Boris",  "Clara", "Denis",  "Emma",  "Felix", "Greta", "Hugo",  "Irina", "Jonas",
    "Kira",   "Lukas",  "Marta", "Nikita", "Olga",  "Pavel", "Ruth",  "Roman", "Sofia", "Timur",
    "Ulyana", "Viktor", "Wanda", "Xander", "Zoe",   "Yuri",  "Bella", "Artem", "Dasha", "Cyril",
    "Fiona",  "Egor",   "Helga", "Gleb",   "Julia", "Ivan",  "Lena",  "Kolya", "Nora",  "Max"};
// Get pairs each of these with all 40 first names, which makes the 1000 of Count. The space in
// front belongs to the surname, so the first 40 neighbours have none. Clans hold neighbours by id,
// so another order or length here would rename people who are already in them.
constexpr std::array<std::string_view, 25> titles{
    "",       " Copper", " Dusty", " Lucky",  " Rusty",  " Sunny", " Swift", " Gears",  " Dune",
    " Ash",   " Bolt",   " Sand",  " Cactus", " Kettle", " North", " Lamp",  " Pepper", " Crow",
    " Radio", " Salt",   " Jr",    " Two",    " Anchor", " Thorn", " Wick"};

// Portraits are women and men by turns as well. The last one is neither.
constexpr int32_t Masked = 11;

struct ClanIdea {
    std::string_view name, icon, description;
    int32_t recruitmentLevel;
};
// MakeClan sets no language, so TalkOf goes by these names: a Cyrillic one makes the clan speak
// Russian.
constexpr std::array<ClanIdea, 24> clanIdeas{{
    {"Morning Water", "Drop|Blue", "Everyone is welcome. We share tips and help with every building.", 1},
    {"Dune Walkers", "Wolf|Sand", "Calm people who play every day.", 1},
    {"Ночная смена", "Moon|Black", "Не спим, пока гудит генератор. Чай есть.", 1},
    {"Rust and Roses", "Rose|Red", "New here? So were we. Ask anything.", 1},
    {"Long Road", "Wheel|Grey", "Raids every evening.", 3},
    {"Green Valley", "Leaf|Green", "First the kitchen, then the army.", 1},
    {"Старое радио", "Radio|Brown", "Хорошая компания и плохие шутки.", 1},
    {"Old Radio", "Radio|Teal", "Good company and bad jokes.", 1},
    {"Iron Kettle", "Kettle|Grey", "Help comes with tea.", 2},
    {"Sand Foxes", "Fox|Orange", "Quick, clever and a little hungry.", 1},
    {"Тёплый гараж", "Gear|Orange", "Чиним всё, кроме характера.", 1},
    {"Lighthouse", "Tower|White", "We look after each other.", 1},
    {"Last Garden", "Tree|Green", "Slow and steady.", 4},
    {"Storm Riders", "Bolt|Violet", "For those who like to win.", 5},
    {"Ржавые якоря", "Anchor|Blue", "Моря нет, а команда осталась.", 2},
    {"Copper Sky", "Sun|Orange", "Help first, questions later.", 1},
    {"Quiet Corner", "Cat|White", "No rush. Come in.", 1},
    {"Wild Engines", "Gear|Red", "Trucks, bikes and more trucks.", 3},
    {"Кактус и Ко", "Cactus|Green", "Колючие снаружи, добрые внутри.", 1},
    {"Second Dawn", "Sun|Yellow", "We begin again, together.", 1},
    {"Snail Racing Club", "Snail|Teal", "We always arrive.", 1},
    {"Два ведра воды", "Drop|Sand", "Одно себе, другое соседу.", 1},
    {"The Goat Decides", "Goat|Brown", "Nobody else wanted to.", 2},
    {"Night Market", "Lantern|Violet", "We trade stories for bolts.", 1},
}};
// All other clans are made of these.
constexpr std::array<std::string_view, 12> firstWords{"Dusty", "Copper",   "Silent",  "Crooked",
                                                      "Lucky", "Salty",    "Patched", "Northern",
                                                      "Burnt", "Borrowed", "Humble",  "Wandering"};
constexpr std::array<std::string_view, 8> lastWords{"Caravan",  "Wells", "Kettles",   "Riders",
                                                    "Lanterns", "Crows", "Mechanics", "Neighbours"};
constexpr std::array<std::string_view, 12> icons{"Crow",    "Wheel", "Hammer", "Star", "Wolf",   "Scorpion",
                                                 "Lantern", "Gear",  "Cactus", "Fox",  "Anchor", "Kettle"};
constexpr std::array<std::string_view, 12> colors{"Blue",  "Sand",   "Red",   "Black",  "Grey",   "Green",
                                                  "Brown", "Orange", "White", "Yellow", "Violet", "Teal"};
constexpr std::array<std::string_view, 8> mottoes{"We play in the evenings and help at noon.",
                                                  "Two rules: say hello, and share the water.",
                                                  "Most of us have jobs. All of us have trucks.",
                                                  "Small clan, big teapot.",
                                                  "Come as you are. Bring a wrench.",
                                                  "We lost the map, so we ask each other.",
                                                  "Nobody is late here.",
                                                  "Help is free. Advice, too, sadly."};

constexpr size_t MostPlans = 20;  // of a clan: who is talked at all the time answers now and then

// So far apart are the members of a clan, that they have not all one surname.
constexpr int32_t Stride = 377;

// 24 written out above and 12 * 8 = 96 pairs of words make 120.
constexpr size_t CountOfClans = clanIdeas.size() + firstWords.size() * lastWords.size();

// The sizes are fixed, so a list with fewer texts still compiles, but its last entries are empty
// and would be said like the others.
struct Talk {
    std::array<std::string_view, 12> smallTalk;
    std::array<std::string_view, 8> replies;
    std::string_view hello, welcome, thanks;  // the last two before a name
};
constexpr Talk english{{"Greetings from the dunes!", "My generator ran all night. Finally.", "Who needs help today?",
                        "That sandstorm cost me half a day.", "The new truck is worth every bolt.",
                        "Does anyone else run out of water at noon?", "One more level and I move to the next city.",
                        "My cook put sand into the soup. On purpose, he says.", "Nice work in the clash, everybody!",
                        "I hired two more cooks. Best idea this week.", "Somebody left a very good wrench at my place.",
                        "Whoever goes to bed last keeps the lights on."},
                       {"Ha, same here.", "Good idea!", "Well done!", "I will try that.", "Sounds good to me.",
                        "Thanks for that.", "Agreed.", "Good luck!"},
                       "Hello everybody!",
                       "Welcome, ",
                       "Thank you, "};
constexpr Talk russian{
    {"Привет с дюн!", "Генератор гудел всю ночь. Наконец-то.", "Кому сегодня помочь?", "Песчаная буря съела полдня.",
     "Новый грузовик стоит каждого болта.", "У вас тоже вода кончается к полудню?", "Ещё уровень, и переезжаю.",
     "Повар насыпал в суп песка. Говорит, для вкуса.", "Отлично сыграли, соседи!",
     "На кухне теперь два повара. Лучшая мысль за неделю.", "Кто-то забыл у меня очень хороший ключ.",
     "Кто ложится последним, свет не гасит."},
    {"Ха, и у меня так же.", "Хорошая мысль!", "Молодец!", "Попробую.", "Я за.", "Спасибо за совет.", "Точно.",
     "Удачи!"},
    "Всем привет!",
    "Добро пожаловать, ",
    "Спасибо, "};

// A clan speaks as its founder does. Where that is not known, it speaks as it is called.
const Talk& TalkOf(const Clan& clan) {
    // In UTF-8 the letters U+0400 to U+04FF begin with a byte from D0 to D3, which the mask turns
    // into D0. It also drops the sign bits that a signed char brings along.
    const auto isCyrillic = [](char byte) { return (byte & 0xFC) == 0xD0; };  // the first byte of such a letter
    const bool isRussian = clan.language.empty() ? std::ranges::any_of(clan.name, isCyrillic) : clan.language == "ru";
    return isRussian ? russian : english;
}

// A fixed number from 0 to below 1: what neighbour `who` is like in `what`.
double Trait(int32_t who, int32_t what) {
    // Unsigned arithmetic wraps around, so the result is the same on every device. Each `what`
    // stands for one trait and must not serve for another, or the two would go together. Other
    // constants would change everybody at once.
    uint32_t x = static_cast<uint32_t>(who) * 2654435761u + static_cast<uint32_t>(what) * 2246822519u + 374761393u;
    x = (x ^ (x >> 15)) * 2246822519u;
    x = (x ^ (x >> 13)) * 3266489917u;
    return (x ^ (x >> 16)) / 4294967296.0;
}

std::vector<std::string> NeighboursIn(const Clan& clan) {
    std::vector<std::string> found;
    for (const Member& member : clan.members) {
        if (NumberOf(member.uid) >= 0) found.push_back(member.uid);
    }
    return found;
}
bool HasPlayers(const Clan& clan) { return NeighboursIn(clan).size() < clan.members.size(); }

template <size_t N>
std::string AnyOf(Community& community, const std::array<std::string_view, N>& texts) {
    // N is the count of texts, so Int must leave out its upper bound, as wherever an index is
    // drawn here.
    return std::string(texts[community.random.Int(0, N)]);
}

// What can still be read on the wall is not said again, as long as there is something else.
std::string SmallTalk(Community& community, const Clan& clan) {
    const auto& talk = TalkOf(clan).smallTalk;
    const auto& wall = community.Wall(clan);
    const size_t first = static_cast<size_t>(community.random.Int(0, static_cast<int>(talk.size())));
    for (size_t i = 0; i < talk.size(); ++i) {
        std::string text = "simple;" + std::string(talk[(first + i) % talk.size()]);
        // The last 11 messages can hold at most 11 of the 12 texts, so one is left to say. They
        // are compared with "simple;" in front, as Do hands them to Write.
        const auto lately = wall | std::views::reverse | std::views::take(talk.size() - 1);
        if (std::ranges::none_of(lately, [&](const Message* said) { return said->text == text; })) return text;
    }
    return "simple;" + std::string(talk[first]);
}

void PlanFor(Clan& clan, UnixTime time, Plan plan) {
    // Where the list is full the plan is dropped, and the caller isn't told.
    if (clan.plans.size() >= MostPlans) return;
    plan.time = time;
    clan.plans.push_back(std::move(plan));
}
// Between so long from now and twice that.
UnixTime Soon(Community& community, UnixTime now, UnixTime wait) {
    return now + wait + community.random.Int(0, static_cast<int>(wait));
}

void AskForHelp(Community& community, Clan& clan, const std::string& uid, UnixTime now) {
    if (community.pleas.empty()) return;
    HelpRequest request = community.pleas[community.random.Int(0, static_cast<int>(community.pleas.size()))];
    request.id = community.NewId();
    request.uid = uid;
    request.time = now;
    // A neighbour asks again after 3 to 6 hours, so an old request can still be open beside a new
    // one.
    request.end = now + 4 * Hour;
    clan.requests.push_back(std::move(request));
}

// Whoever is free: most have a clan.
void Join(Community& community, Clan& clan, UnixTime now) {
    // Goes through all neighbours once from a random one, so somebody is found if anybody fits.
    // Their levels end at LastCity, 5, so a clan that asks for more gets nobody.
    const int32_t first = community.random.Int(0, Count);
    for (int32_t i = 0; i < Count; ++i) {
        Person newcomer = Get((first + i) % Count);
        if (newcomer.level < clan.recruitmentLevel || community.ClanOf(newcomer.uid)) continue;
        community.Join(clan, now, newcomer.uid);
        PlanFor(clan, now + Minute, {.deed = Deed::Say, .uid = newcomer.uid, .text = std::string(TalkOf(clan).hello)});
        return;
    }
}

// Until a neighbour does the same of their own accord again.
UnixTime PauseAfter(Deed deed) {
    // More than 0 also marks the deeds that repeat, which Do plans anew and Welcome takes out. Say
    // and Help happen once.
    switch (deed) {
        case Deed::Join: return Hour;
        case Deed::AskForHelp: return 3 * Hour;
        case Deed::Chat: return 4 * Hour;
        default: return 0;
    }
}

// Everything is dated by plan.time and not by the present, so a clan that nobody looked at for a
// day gets its messages at the hours when they would have been said.
void Do(Community& community, Clan& clan, const Plan& plan) {
    std::vector<std::string> here = NeighboursIn(clan);
    std::string uid = plan.uid;
    if (uid.empty() && !here.empty()) uid = here[community.random.Int(0, static_cast<int>(here.size()))];
    // The uid may also be that of a neighbour who has left since, or empty where the clan has
    // none. Then nothing is said or done.
    const bool isHere = NumberOf(uid) >= 0 && clan.Find(uid);  // players speak for themselves

    if (plan.deed == Deed::Join) {
        // One chair stays free after the newcomer, so nobody who comes this way fills the clan and
        // makes WhoGetsUp send somebody off.
        if (here.size() < 6 && clan.members.size() + 1 < LargestClan) Join(community, clan, plan.time);
    } else if (isHere) {
        if (plan.deed == Deed::Say) community.Write(clan, plan.time, uid, "simple;" + plan.text);
        if (plan.deed == Deed::Chat) community.Write(clan, plan.time, uid, SmallTalk(community, clan));
        if (plan.deed == Deed::Help) community.Help(clan, plan.request, uid, plan.time);
        if (plan.deed == Deed::AskForHelp) AskForHelp(community, clan, uid, plan.time);
    }
    // Nobody acts where no player sees it.
    UnixTime pause = PauseAfter(plan.deed);
    // Planned again even if nothing came of it this time. Once the last player has gone the chain
    // ends, and Welcome has to start it anew.
    if (pause > 0 && HasPlayers(clan)) PlanFor(clan, Soon(community, plan.time, pause), {.deed = plan.deed});
}

}  // namespace

Person Get(int32_t number) {
    // The number must be from 0 to 999, or the surname lies outside its list. 377 gives the name
    // 377 % 40 = 17 and the surname 377 / 40 = 9: Roman Ash.
    size_t name = static_cast<size_t>(number) % names.size(), title = static_cast<size_t>(number) / names.size();
    // Portraits other than Masked are 0 to 9, even for women and odd for men. That fits the names
    // because there are 40 of them: with an even count, a number and the index of its name are odd
    // together.
    return {.uid = "n" + std::to_string(number),
            .name = std::string(names[name]) + std::string(titles[title]),
            .avatar = Trait(number, 7) < 0.08 ? Masked : static_cast<int32_t>(Trait(number, 1) * 5) * 2 + number % 2,
            .level = 1 + static_cast<int32_t>(Trait(number, 2) * LastCity)};
}

int32_t NumberOf(const std::string& uid) {
    // At most four digits are read, so the number can't overflow. "n1000" is well formed but gives
    // -1, for the last neighbour is n999.
    if (uid.size() < 2 || uid.size() > 5 || uid[0] != 'n') return -1;
    int32_t number = 0;
    for (char digit : uid.substr(1)) {
        if (digit < '0' || digit > '9') return -1;
        number = number * 10 + (digit - '0');
    }
    return number < Count ? number : -1;
}

bool HaveName(const std::string& look) {
    // Made once, at the first call, and kept. First names and surnames go through LookOf apart, so
    // `look` must have the same form to be found.
    static const auto looks = [] {
        std::set<std::string> all;
        for (std::string_view title : titles) {
            for (std::string_view name : names) all.insert(LookOf(std::string(name)) + LookOf(std::string(title)));
        }
        return all;
    }();
    return looks.contains(look);
}

double WeeklyMerges(int32_t number, int32_t week) {
    // A few do a lot and many a little; who leads changes somewhat from week to week.
    double effort = 0.6 * Trait(number, 3) + 0.4 * Trait(number, 100 + week);
    // The cube sets them apart: an effort of 0.9 gives about 2114 merges, one of 0.5 only 362.
    return 2900 * effort * effort * effort;
}

// A trait stays below 1, so PointsPerDay gives from 38 to 151.
double Zeal(int32_t number) { return 0.4 + 1.2 * Trait(number, 4); }
// So many that a busy player leads his clan past all others in about two months.
int32_t PointsPerDay(int32_t number) { return static_cast<int32_t>(95 * Zeal(number)); }

static Clan MakeClan(size_t i) {
    if (i < clanIdeas.size()) {
        const ClanIdea& idea = clanIdeas[i];
        return {.name = std::string(idea.name),
                .icon = std::string(idea.icon),
                .description = std::string(idea.description),
                .recruitmentLevel = idea.recruitmentLevel};
    }
    const int32_t who = static_cast<int32_t>(i);
    // Each pair of words comes up once. Clan 37 has 37 - 24 = 13, so 13 % 12 = 1 is Copper and 13
    // / 12 = 1 is Wells.
    const size_t words = i - clanIdeas.size();
    const auto any = [who](const auto& list, int32_t what) {
        return std::string(list[static_cast<size_t>(Trait(who, what) * static_cast<double>(list.size()))]);
    };
    return {.name = std::string(firstWords[words % firstWords.size()]) + " " +
                    std::string(lastWords[words / firstWords.size()]),
            .icon = any(icons, 8) + "|" + any(colors, 9),
            .description = any(mottoes, 10),
            .recruitmentLevel = Trait(who, 11) < 0.7 ? 1 : 1 + static_cast<int32_t>(Trait(who, 12) * 5)};
}

// Members, names and lines come out the same each time; only ids and times depend on the call.
void FoundClans(Community& community, UnixTime now) {
    int32_t next = 0;
    for (size_t i = 0; i < CountOfClans; ++i) {
        Clan clan = MakeClan(i);
        clan.id = "c" + std::to_string(community.NewId());
        int32_t size = 4 + static_cast<int32_t>(Trait(static_cast<int32_t>(i), 5) * 7);
        // `next` runs on from clan to clan. 377 and 1000 have no common factor, so the first 1000
        // steps meet everybody once: 0, 377, 754, 131 and so on. At about seven to a clan some 840
        // find a place, and the others are left for Join.
        for (int32_t k = 0; k < size; ++k, ++next) {
            UnixTime joined = now - static_cast<UnixTime>((10 + Trait(next, 6) * 50) * Day);
            clan.members.push_back({.uid = Get(next * Stride % Count).uid, .joined = joined});
        }
        clan.leader = clan.members.front().uid;
        // What was said before anybody came to read it.
        for (int32_t k = 0; k < 6; ++k) {
            const Talk& talk = TalkOf(clan);
            const auto& who = clan.members[static_cast<size_t>(k) % clan.members.size()].uid;
            // 7 and 12 have no common factor, so the six lines of a clan differ: the first clan
            // says 0, 7, 2, 9, 4 and 11. The oldest is 30 hours old, the newest 5.
            const size_t what = (i * 5 + static_cast<size_t>(k) * 7) % talk.smallTalk.size();
            community.Write(clan, now - (6 - k) * 5 * Hour, who, "simple;" + std::string(talk.smallTalk[what]));
        }
        community.Found(std::move(clan));
    }
}

// Who gives his chair to the next friend of those who founded the clan: the last who came. None while one is free.
static const Member* WhoGetsUp(const Clan& clan) {
    // In a clan that a neighbour leads nobody gets up, however full it is.
    if (clan.members.size() < LargestClan || NumberOf(clan.leader) >= 0) return nullptr;
    const Member* last = nullptr;
    for (const Member& member : clan.members) {
        if (NumberOf(member.uid) >= 0 && (!last || member.joined >= last->joined)) last = &member;
    }
    return last;
}

void Live(Community& community, const Clan& seen, UnixTime now) {
    // The longest wait made here is twice the 4 hours of a chat, so a plan more than a day ahead
    // comes from a clock that has been set back since.
    const auto isDue = [now](const Plan& plan) { return plan.time <= now || plan.time > now + Day; };
    const auto isOver = [now](const HelpRequest& request) { return request.end <= now; };
    if (std::ranges::none_of(seen.plans, isDue) && std::ranges::none_of(seen.requests, isOver) && !WhoGetsUp(seen))
        return;
    Clan& clan = community.clans.Change(seen);
    // The device's clock may have been ahead when they were made.
    for (Plan& plan : clan.plans) plan.time = std::min(plan.time, now + Day);
    for (;;) {
        // Looked for anew each time, for Do adds plans, and those that are due by now are done in
        // this loop too. It ends because a repeated deed waits at least an hour.
        const auto next = std::ranges::min_element(clan.plans, {}, &Plan::time);
        if (next == clan.plans.end() || next->time > now) break;
        // Taken out before Do, which adds to the same list: that may move its elements, and the
        // place is free again for the next plan.
        const Plan plan = std::move(*next);
        clan.plans.erase(next);
        Do(community, clan, plan);
    }
    // Comes after the plans, since one that was caught up on may have made a request that has
    // already run out.
    std::erase_if(clan.requests, isOver);
    if (const Member* leaving = WhoGetsUp(clan)) community.Leave(clan, now, leaving->uid);
}

void Welcome(Community& community, Clan& clan, const std::string& name, UnixTime now) {
    // Without this, each newcomer would start another set of repeating deeds beside the old one.
    // Words and help that are already planned stay.
    std::erase_if(clan.plans, [](const Plan& plan) { return PauseAfter(plan.deed) > 0; });
    // Without a uid Do picks the speaker when the time comes. In a clan that has no neighbours yet
    // the greeting is lost, and the Join after it can bring the first one.
    PlanFor(clan, now + 20, {.deed = Deed::Say, .text = std::string(TalkOf(clan).welcome) + name + "!"});
    PlanFor(clan, now + 2 * Minute, {.deed = Deed::Join});
    PlanFor(clan, now + 5 * Minute, {.deed = Deed::AskForHelp});
    PlanFor(clan, now + 30 * Minute, {.deed = Deed::Chat});
}

void Reply(Community& community, Clan& clan, UnixTime now) {
    PlanFor(clan, Soon(community, now, 20), {.deed = Deed::Say, .text = AnyOf(community, TalkOf(clan).replies)});
}

void ThinkOfHelping(Community& community, Clan& clan, int32_t request, UnixTime now) {
    // Only the number of the request is kept, for the request itself may be gone by then.
    PlanFor(clan, Soon(community, now, Minute), {.deed = Deed::Help, .request = request});
}

void Thank(Community& community, Clan& clan, const std::string& uid, const std::string& name, UnixTime now) {
    // Here the speaker is fixed. If it is a player, or a neighbour who has left by then, Do says
    // nothing.
    PlanFor(clan, Soon(community, now, 20),
            {.deed = Deed::Say, .uid = uid, .text = std::string(TalkOf(clan).thanks) + name + "!"});
}

}  // namespace dawn::gameserver::neighbours

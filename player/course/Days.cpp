#include "player/course/Days.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/OrderedMap.h"
#include "engine/content/Assets.h"
#include "engine/text/Format.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "game/analytics/ShellEvents.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanRaid.h"
#include "game/events/EventMessages.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/MainModule.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Production.h"
#include "game/quests/QuestsController.h"
#include "game/racing/RacingEvent.h"
#include "game/raids/RaidMechanic.h"
#include "game/resources/CurrencyProviders.h"
#include "game/resources/PriceItem.h"
#include "game/server/Leaderboards.h"
#include "game/server/ServerUserController.h"
#include "game/survivors/AgentsController.h"
#include "player/course/Visitor.h"
#include "player/course/Wants.h"

namespace dawn {

namespace {

constexpr int DaysWithoutProgress = 6;  // so long nobody goes on playing; in the first city not even one

constexpr Currency Goods[] = {Currency::CenterResource1, Currency::CenterResource2, Currency::CenterResource3};

class Days {
public:
    Days(int days, const Habit& habit, const std::string& dataFolder, std::optional<uint64_t> seed, double after,
         const std::string& events)
        : habit(habit),
          lived(static_cast<int>(after / Day)),
          days(lived + days),
          player(dataFolder, seed, events),
          lastProgress(lived) {
        if (habit.quitsInLessons) player.QuitInLessons();
    }

    bool Play() {
        std::puts(
            "day  played  city quests people levels bought  heroes  battles events    gems  savings         tanks, min "
            "  short of        longest at        had to choose                            goods an hour");
        if (lived == 0) {
            for (const auto& [hour, minutes] : habit.firstDay) Come(hour * Hour, minutes);
            PrintNews(1);
        }
        for (int day = lived + 1; day <= days && !isStuck; ++day) {
            const bool isWeekend = day % 7 >= 5;
            // Never at the same minute, or it would be the same hour in the city each time.
            const double today = day * Day + day * 5 % 12 * Minute;
            for (const auto& [hour, minutes] : isWeekend ? habit.weekend : habit.weekday)
                Come(today + hour * Hour, minutes);
            PrintNews(day + 1);
            if (day % 7 == 0 || day == days) PrintRow(day);
            if (day % 7 == 0) EndTheWeekOfRaids();
            if (day - lastProgress > (seen.city > 1 ? DaysWithoutProgress : 0)) isStuck = true;
        }
        std::printf("He came to the cities on these days:%s\n", arrivals.c_str());
        std::printf("After these visits the generator was off, of how many:%s\n",
                    TellOf(&InCity::withoutPower).c_str());
        std::printf("These days brought nothing new:%s\n", daysWithoutNews.c_str());
        std::printf("So many levels he bought on each day:%s\n", boughtByDay.c_str());
        std::puts("His places in races, and points:");
        for (const auto& [kind, places] : races) std::printf("  %s%s\n", kind.c_str(), places.c_str());
        std::printf("His places among the week's masters of merging, and points:%s\n", merging.c_str());
        std::printf("What his armies did in the clan's raids, of what all did:%s\n", clanRaids.c_str());
        std::printf(
            "His raids, week after week, as tier:number, and the power in thousands sent, met, and at "
            "home:%s\n",
            raids.c_str());
        std::printf("What he did in the clans' clashes, of what his clan did, and its place:%s\n", clashes.c_str());
        std::printf("Stages of the arena that he won until he lost one:%s\n", arena.c_str());
        PrintDeeds();
        if (isStuck) player.Visit(Minute, [] { return !IsAtHome() || (TellWhatWaits(), false); });
        if (player.LoggedErrors() > 0) std::printf("The game logged %d errors.\n", player.LoggedErrors());
        return !isStuck && player.LoggedErrors() == 0;
    }

private:
    struct InCity {
        int visits = 0, withoutPower = 0;
    };
    struct Choices {
        int visits = 0, hard = 0;
        OrderedMap<std::string, int> over;
    };
    struct Deed {
        int times = 0, gems = 0;
        float mostHours = 0;
        std::string when;
    };

    void Come(double at, double minutes) {
        if (at > player.Now()) player.StayAway(at - player.Now());
        player.Visit(minutes * Minute, [this] { return Watch(), true; });
        visiting.Renew();
        InCity& city = cities[seen.city];
        ++city.visits, city.withoutPower += !hasPower;
    }

    // Not in a battle, and not at an event.
    static bool IsAtHome() { return ICenter::Current() && !ICenter::Current()->EventId(); }

    void BeginToCount() {
        Message::Receive<EventMilestoneReachedMessage>().Subscribe(visiting, [this] { ++milestones; });
        Message::Receive<ArenaStageFinishedAnalyticsMessage>().Subscribe(visiting, [this](const auto& stage) {
            if (stage.result == ArenaStageFinishedContext::Won) ++stagesWon;
            if (stage.result == ArenaStageFinishedContext::Lost) arena += Format(" {0}", std::exchange(stagesWon, 0));
        });
        Message::Receive<RaidInteractionAnalyticsMessage>().Subscribe(visiting, [this](const auto& raid) {
            if (raid.status != RaidStatus::InProgress) return;
            ++raided.raids;
            raided.tier = raid.raidLevel, raided.sent += raid.playerArmy, raided.met += raid.enemyArmy;
        });
        Message::Receive<RacingEventFinishedMessage>().Subscribe(
            visiting, [this](const RacingEventFinishedMessage& race) {
                races[race.instance->Config().Name()] +=
                    Format(" {0}({1})", race.PlayerPlace(), race.instance->Player().points.Get());
            });
        Message::Receive<AutopilotActedMessage>().Subscribe(visiting, [this](const auto& acted) {
            ++deeds[acted.what].times;
            if (seen.city >= 3) deeds[acted.what].gems += std::exchange(gems, 0);
            Deed& deed = deeds[acted.what];
            Remember(deed, std::exchange(hours, 0.0f), hoursOf);
        });
        for (const Currency goods : Goods) {
            if (!Data(goods)) continue;
            Data(goods)->OnValueChangedByDelta().Subscribe(visiting, [this, goods](BigNumber delta) {
                if (!IsAtHome() || HoursOf(goods, delta) <= hours) return;
                hours = HoursOf(goods, delta);
                hoursOf = Skin(goods)->Name();
            });
        }
        Data(Currency::Gems)->OnValueChangedByDelta().Subscribe(visiting, [this](BigNumber delta) {
            gems += delta.AsInt();
        });
        for (const auto& state : Assets::Get().Find<AutopilotConfig>("PatientPlayer")->CreateStates())
            deeds[state->Name()];
    }

    void Remember(Deed& deed, float count, const std::string& goods) {
        if (count <= std::max(deed.mostHours, 0.05f)) return;
        deed.mostHours = count;
        deed.when = Format("{0} on day {1}", goods, static_cast<int>(player.Now() / Day) + 1);
    }

    // Whether he can have all that he would like, now that he has come.
    void CountTheChoices() {
        const std::vector<Currency> contested = Wants().Contested();
        ++choices.visits, choices.hard += !contested.empty();
        for (const Currency each : contested) ++choices.over[Skin(each)->Name()];
    }

    // What has come in while he was away, unless he has moved meanwhile.
    void CountTheAbsence() {
        Deed& absence = deeds["(an absence)"];
        ++absence.times;
        if (ICenter::Current()->Number() != seen.city) return;
        for (const auto& [goods, amount] : had) {
            if (Data(goods)) Remember(absence, HoursOf(goods, AmountOf(goods) - amount), Skin(goods)->Name());
        }
    }
    static BigNumber AmountOf(Currency goods) { return Data(goods) ? Data(goods)->Amount().Get() : BigNumber::Zero; }

    void PrintDeeds() {
        std::puts(
            "What he did, how often, the gems that it brought or cost him from the third city on, and the most goods");
        std::puts("that it gave at once, in hours of what the city makes:");
        for (const auto& [what, deed] : deeds)
            std::printf("  %-22s %6d %7d %7.1f %s\n", what.c_str(), deed.times, deed.gems, deed.mostHours,
                        deed.when.c_str());
    }

    void Watch() {
        const bool hasJustCome = visiting.IsIdle();
        if (hasJustCome) BeginToCount();
        if (!IsAtHome()) return;
        if (hasJustCome) CountTheAbsence(), CountTheChoices();
        hasPower = MainModuleController::Current()->Active();
        CountTheWeek();
        CountTheTroops();
        const int city = ICenter::Current()->Number(), levels = SumOfLevels();
        const QuestSystem& list = QuestsController::Current()->Quests();
        if (city != seen.city) {
            lastLevels = levels;
            mostMade.Clear();
            arrivals += Format(" {0:0.0}", player.Now() / Day);
        }
        const int progress = city * 1000 + list.Completed();
        // In the first cities there is always something to buy, also for somebody who will never get out.
        if (progress > lastQuests || (city > 3 && levels > lastLevels))
            lastProgress = static_cast<int>(player.Now() / Day);
        lastQuests = std::max(lastQuests, progress);
        const int fresh = std::max(0, levels - std::exchange(lastLevels, levels));
        bought += fresh, boughtToday += fresh;
        SeeWhatIsMade();
        had.Clear();
        for (const Currency each : Goods) {
            if (mostMade.Find(each)) had.Set(each, AmountOf(each));
        }
        CountWhatIsMissing();
        CountWhatHeIsAt();
        auto& heroes = *ServicesRegistry::Get<CharacterCardCollectionController>();
        seen = {city,
                list.Completed(),
                list.Total(),
                AgentsController::Current()->Count(),
                levels,
                heroes.UnlockedCards(),
                heroes.AverageLevel(),
                BattlerMode::Get()->Index(),
                Data(Currency::Gems)->DisplayedValue(),
                Savings(),
                Tanks(),
                Made()};
    }

    // Told when the next week has begun.
    void CountTheWeek() {
        ClanEventsController* events = ClanEventsController::Get();
        if (const GenericClanEvent* clash = events ? events->TryGetClanClashEvent() : nullptr) {
            if (clash->EventId != week.clash && week.clash > 0) clashes += week.result;
            week.clash = clash->EventId;
            week.result = Format(" {0}/{1}({2})", clash->LocalValue().Get(), clash->GetLocalClanValue(),
                                 ClanController::Get()->GetClanAsData().pos);
        }
        const auto& masters = ServerUserController::Get()->MergeLeaderboard();
        if (masters.IsReady()) {
            const int points = masters.LocalPoints()->AsInt();
            if (points < week.merges) merging += Format(" {0}({1})", week.place, week.merges);
            week.merges = points, week.place = masters.Player().place;
        }
        ClanRaidController* raids = ClanRaidController::Get();
        if (const RaidClanEvent* raid = raids ? raids->TryGetRaidClanEvent() : nullptr) {
            if (raid->EventId != week.raid && week.ofClan > 0) clanRaids += Format(" {0}/{1}", week.own, week.ofClan);
            week.raid = raid->EventId, week.own = raid->LocalValue(), week.ofClan = raid->GetLocalClanValue();
        }
    }

    void CountTheTroops() {
        raided.atHome = 0;
        for (TroopsType type : AllTroopsTypes) {
            if (const TroopsProduction* troops = RaidMechanic::Get()->GetProduction(type))
                raided.atHome += troops->RawPower(AvailableTroops(type));
        }
    }
    void EndTheWeekOfRaids() {
        if (raided.raids > 0)
            raids += Format(" {0}:{1}({2} {3} {4})", raided.tier, raided.raids, raided.sent / 1000, raided.met / 1000,
                            raided.atHome / 1000);
        raided = {};
    }

    // What the next level of some equipment can't be paid with, each time he looks.
    void CountWhatIsMissing() {
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            for (const auto& property : module->Properties()) {
                if (!module->IsBuilt() || !property->CanUpgrade()) continue;
                const SingleCurrencyInstance cost = property->UpgradeCost();
                if (!Data(cost.type)->CanSpend(cost.amount)) ++missing[Skin(cost.type)->Name()];
            }
        }
    }

    // At the best time of the day: by night, a sleeping city makes nothing.
    float HoursOf(Currency goods, BigNumber amount) const {
        const BigNumber* perMinute = mostMade.Find(goods);
        return perMinute ? (amount / (*perMinute * 60)).AsFloat() : 0;
    }
    void SeeWhatIsMade() {
        for (const ProductionResource* made : ProductionController::Current()->GetAvailableResources()) {
            const BigNumber* most = mostMade.Find(made->Currency());
            if (made->Production() > (most ? *most : BigNumber::Zero))
                mostMade.Set(made->Currency(), made->Production());
        }
    }

    // What he has most of, in hours of what the city makes while he is there. A day brings two or three.
    std::string Savings() const {
        std::string most = "nothing";
        float hours = 0;
        for (const ProductionResource* resource : ProductionController::Current()->GetAvailableResources()) {
            const float saved = HoursOf(resource->Currency(), resource->Current());
            if (saved > hours) hours = saved, most = Format("{0:0}h {1}", hours, resource->Name());
        }
        return most;
    }

    std::string Made() const {
        std::string all;
        for (const Currency goods : Goods) {
            if (const BigNumber* perMinute = mostMade.Find(goods)) all += " " + (*perMinute * 60).ToString();
        }
        return all;
    }

    // How many minutes it takes to fill what has a limit. Below a quarter of an hour, nothing can be saved in it.
    static std::string Tanks() {
        std::string all;
        for (const Currency kept : {Currency::Water, Currency::Oil}) {
            const ProductionResource* made = ProductionController::Current()->TryGetResource(kept);
            const BigNumber room = Data(kept)->Amount() + Data(kept)->CanBeAdded(BigNumber(1e30));
            all += made && made->Production() > 0 ? Format(" {0:0}", (room / made->Production()).AsFloat()) : " -";
        }
        return all;
    }

    void CountWhatHeIsAt() {
        for (int slot = 0; slot < QuestSystem::MaxActiveQuests; ++slot) {
            if (const auto quest = QuestsController::Current()->Quests().GetMostPriorityQuest(slot))
                ++quests[quest->Info().Name()];
        }
    }

    static std::string MostOf(OrderedMap<std::string, int>& counted) {
        std::string most = "nothing";
        int times = 0;
        for (const auto& [name, count] : counted) {
            if (count > times) most = name, times = count;
        }
        counted.Clear();
        return most;
    }

    // After the first fortnight, a day without anything new is nothing to worry about.
    void PrintNews(int day) {
        std::string all;
        for (const auto& [time, what] : player.WhatWasNew().Take()) all += (all.empty() ? "" : ", ") + what;
        if (all.empty()) daysWithoutNews += Format(" {0}", day);
        boughtByDay += Format(" {0}", std::exchange(boughtToday, 0));
        if (!all.empty() || day <= 14)
            std::printf("      day %d brought %s\n", day, all.empty() ? "nothing new" : all.c_str());
        std::fflush(stdout);
    }

    void PrintRow(int day) {
        std::printf("%3d %6.1fh %5d %3d/%-3d %5d %6d %6d %3d x %-3d %5d %6d %7s  %-15s %-12s %-15s %-17s %-40s%s\n",
                    day, player.Played() / Hour, seen.city, seen.quests, seen.allQuests, seen.people, seen.levels,
                    std::exchange(bought, 0), seen.heroes, seen.heroLevel, seen.battles, std::exchange(milestones, 0),
                    seen.gems.c_str(), seen.savings.c_str(), seen.tanks.c_str(), MostOf(missing).c_str(),
                    MostOf(quests).c_str(), TellTheChoices().c_str(), seen.made.c_str());
        std::fflush(stdout);
    }

    // Tells at how many visits he had to choose, of how many, and over what.
    std::string TellTheChoices() {
        const Choices week = std::exchange(choices, {});
        std::string over;
        for (const auto& [name, visits] : week.over) over += Format(" {0} {1}", name, visits);
        return Format("{0}/{1}{2}", week.hard, week.visits, over);
    }

    std::string TellOf(int InCity::* number) const {
        std::string all;
        for (const auto& [city, counted] : cities)
            all += Format(" {0} of {1} in city {2},", counted.*number, counted.visits, city);
        return all;
    }

    static void TellWhatWaits() {
        std::puts("Nothing goes on any more. He wants to do this:");
        std::vector<std::shared_ptr<Quest>> shown;
        for (int slot = 0; slot < QuestSystem::MaxActiveQuests; ++slot) {
            const auto quest = QuestsController::Current()->Quests().GetMostPriorityQuest(slot, shown);
            if (!quest) continue;
            std::printf("  %s, %s of %s\n", quest->Info().Name().c_str(),
                        quest->CurrentValue().Get().ToString().c_str(), quest->RequiredValue().ToString().c_str());
            shown.push_back(quest);
        }
        QuestsController::Current()->Quests().GetQuest([&shown](const Quest& quest) {
            if (quest.State() == QuestState::Active &&
                std::ranges::find(shown, &quest, &std::shared_ptr<Quest>::get) == shown.end())
                std::printf("  and unseen %s, %s of %s\n", quest.Info().Name().c_str(),
                            quest.CurrentValue().Get().ToString().c_str(), quest.RequiredValue().ToString().c_str());
            return false;
        });
        std::puts("and the modules have come to these levels:");
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            std::printf("  %s %d of %d", module->Name().c_str(), module->Level().Get(), module->MaxLevel());
            for (const auto& property : module->Properties())
                std::printf(", %d of %d", property->Level().Get(), property->LevelCap());
            if (!module->IsMaxLevel() && module->CanStartConstruction(false)) {
                const CurrencyInstance cost = module->ConstructionCost();
                for (const auto& part : cost.Currencies()) {
                    const auto* thing = dynamic_cast<const PriceItem*>(part.get());
                    if (!part->CanSpend())
                        std::printf(", needs %s",
                                    thing ? thing->Skin()->Name().c_str() : Skin(part->type)->Name().c_str());
                }
            }
            std::puts("");
        }
    }

    struct Seen {
        int city = 0, quests = 0, allQuests = 0, people = 0, levels = 0, heroes = 0, heroLevel = 0, battles = 0;
        std::string gems, savings, tanks, made;
    };
    struct Week {
        int merges = 0, place = 0, raid = 0, own = 0, ofClan = 0, clash = 0;
        std::string result;
    };
    struct Raided {
        int tier = 0, raids = 0, sent = 0, met = 0, atHome = 0;
    };
    const Habit& habit;
    const int lived, days;  // before he came, and in all
    Visitor player;
    Raided raided;
    Week week;
    Seen seen;
    OrderedMap<int, InCity> cities;
    Choices choices;  // of this week
    bool hasPower = true;
    std::string daysWithoutNews, boughtByDay;
    OrderedMap<std::string, int> missing, quests;
    OrderedMap<Currency, BigNumber> mostMade;  // in a minute, in this city
    OrderedMap<Currency, BigNumber> had;       // when he was last seen
    OrderedMap<std::string, Deed> deeds;
    int gems = 0;  // since his last deed
    float hours = 0;
    std::string hoursOf;
    OrderedMap<std::string, std::string> races;
    std::string arrivals, merging, raids, clanRaids, clashes, arena;
    int stagesWon = 0;
    Lifetime visiting;
    int milestones = 0;  // of events, since the last row
    int lastLevels = 0, bought = 0, boughtToday = 0, lastQuests = 0, lastProgress;
    bool isStuck = false;
};

}  // namespace

bool PlayDays(int days, const Habit& habit, const std::string& dataFolder, std::optional<uint64_t> seed, double after,
              const std::string& events) {
    return Days(days, habit, dataFolder, seed, after, events).Play();
}

}  // namespace dawn

/*
 * Plays a game with an automated player, quits it, starts it again at the same time and compares
 * what the player would see. Figures takes one look at the running game and stores it as named
 * numbers, each with the distance it may move by itself. RestartTest keeps the clock going across
 * restarts, takes the first look once no timer is about to end, and the second in the same city or
 * event. The second look is then checked against the first by name, and each visit goes on from
 * the save of the last.
 */
#include <cstdlib>
#include <map>

#include "engine/content/Assets.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "game/app/tests/AppTest.h"
#include "game/autopilot/VarnhollowAutopilot.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/chests/Chests.h"
#include "game/clans/ClanController.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/events/BaseEventController.h"
#include "game/events/FtueEvent.h"
#include "game/merge/MergeTwoService.h"
#include "game/minigames/wall/WallDefenceService.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleProperty.h"
#include "game/quests/CityQuests.h"
#include "game/quests/QuestsController.h"
#include "game/racing/RacingEvent.h"
#include "game/raids/RaidMechanic.h"
#include "game/seasons/SkinableEvent.h"
#include "game/sevendays/Event7D.h"

namespace dawn {
namespace {

// The quests, amounts and timers that the player sees where he is, by name.
class Figures {
public:
    static constexpr double Moment = 30;  // seconds in which the game goes on between two looks, at most

    Figures() {
        AddQuests();
        AddAmounts();
        AddTimers();
    }

    // More may have begun since: quests that waited to be seen.
    void ExpectKeptIn(const Figures& later) const {
        for (const auto& [name, figure] : all) {
            const auto found = later.all.find(name);
            if (found == later.all.end()) ADD_FAILURE() << name << " is gone, and was " << figure.value;
            else if (!figure.CanBecome(found->second.value))
                ADD_FAILURE() << name << " is " << found->second.value << ", and was " << figure.value;
        }
    }
    // Nothing is about to end by itself.
    bool AreSteady() const { return areSteady; }

private:
    // A value of 100 with a drift of 30 accepts 70 to 130 in the later look. With mayBeHelped the
    // lower end falls away, so help may shorten a work by any length, but 131 is still too much.
    struct Figure {
        double value, drift;       // how far it may go by itself in a moment
        bool mayBeHelped = false;  // by the clan, which the game hears of at its start

        bool CanBecome(double later) const { return later <= value + drift && (mayBeHelped || later >= value - drift); }
    };
    // A name that comes twice keeps the later figure, so names must tell things apart, by an index
    // where needed.
    void Add(const std::string& name, double value, double drift = 0) { all[name] = {value, drift}; }
    // Income and expenses are added, not set off against each other, since within the moment
    // either may act alone: 2 and 0.5 a second allow (2 + 0.5) * 30 = 75 each way, and food 87.
    static double Drift(Currency currency) {
        const CurrencyIncomeInfo flow = Income(currency);
        const double onTheStove = currency == Currency::CenterFood ? 12 : 0;  // cooks begin their dinners anew
        return (flow.maxIncome + flow.expences).AsFloat() * Moment + onTheStove;
    }

    void AddQuest(const Quest& quest) {
        const QuestInfo& info = quest.Info();
        const std::string name = Format("quest {0} {1}", info.Name(), quest.ID.index);
        const bool isPaid = quest.State() == QuestState::RewardTaken;
        if (quest.State() == QuestState::None) return;
        double drift = 0;
        // Only an active quest still moves. In the other states the drift stays 0 and the value
        // must come back exactly.
        if (quest.State() == QuestState::Active) {
            if (const auto* amount = dynamic_cast<const AmountQuestInfo*>(&info))
                drift = Drift(amount->requirement.type);
            if (dynamic_cast<const SpendOilQuestInfo*>(&info)) drift = Drift(Currency::Oil);
            if (dynamic_cast<const DinnerQuestInfo*>(&info)) drift = 2;
            if (info.UiEntry() == "EnterEventQuestInfo") drift = 1;
        }
        Add(name, quest.CurrentValue()->AsFloat(), drift);
        Add(name + " asks for", quest.RequiredValue().AsFloat());
        Add(name + " is paid", isPaid);
        // Stands only while the reward waits, so a quest that was done must still be waiting
        // later, while one that gets done between the looks just adds a name that nobody compares.
        if (quest.State() == QuestState::AwaitingForClaim) Add(name + " is done", true);
    }
    void AddQuests() {
        // The search is told that no quest is the right one, which leads it through all of them.
        QuestsController::Current()->Quests().GetQuest([this](const Quest& quest) {
            AddQuest(quest);
            return false;
        });
        Add("quests of the city", QuestsController::Current()->Quests().Completed());
        for (const PeriodicQuestsService* service : AllPeriodicQuests()) {
            for (const auto& quest : service->All()) AddQuest(*quest);
            Add(Format("boxes for {0}", NameOf(service->QuestCurrency())), service->UnclaimedRewards());
            AddTimer(Format("notices for {0}", NameOf(service->QuestCurrency())), service->TimerUntilReset());
        }
        const Event7DService& week = *Event7DService::Get();
        Quests ofWeek;
        for (int day = 0; day < week.GetRewardDaysCount(); ++day) {
            for (const auto& one : week.Quests().OfDay(day)) ofWeek.push_back(one.quest);
        }
        const auto isOpen = [](const auto& quest) { return quest->State() == QuestState::Active; };
        if (week.GetTimeLeft().TotalSeconds() < Moment || std::ranges::none_of(ofWeek, isOpen)) return;  // they end
        for (const auto& quest : ofWeek) AddQuest(*quest);
    }

    void AddAmounts() {
        for (const Currency currency : ValuesOf<Currency>()) {
            const bool isOfHome = IsWaterOrOil(currency) || currency == Currency::MergeTwoEnergy;
            if (isOfHome && BaseEventController::Current()) continue;  // his own city catches up on the way back
            if (const ICurrencyData* store = Data(currency))
                Add(std::string(NameOf(currency)), store->Amount()->AsFloat(), Drift(currency));
        }
        Add("battles", BattlerMode::Get()->Index());
        for (const auto& hero : ServicesRegistry::Get<ICardCollection>()->All()) {
            const std::string name(NameOf(hero->ID()));
            Add(name + " level", hero->Level());
            Add(name + " stars", hero->StarLevel());
            Add(name + " shards", hero->Shards());
            AddTimer(name, hero->VirodaSkillCooldownTimer().Get());
        }
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            const std::string name(NameOf(module->RefContext()));
            Add(name, module->Level());
            AddWork(name, module->ConstructionTimer());
            for (int i = 0; const auto& property : module->Properties())
                Add(Format("{0} equipment {1}", name, i++), property->Level());
        }
    }

    // A timer that is missing or not running leaves no figure, so one that starts between the
    // looks is no failure.
    void AddTimer(const std::string& name, const std::shared_ptr<const ITimer>& timer) {
        if (timer && timer->IsActive()) AddTimer(name, timer->TimeLeft());
    }
    // Looks the timer up again because AddTimer may have added none; the prefix must be the same
    // in both.
    void AddWork(const std::string& name, const std::shared_ptr<const ITimer>& timer) {
        AddTimer(name, timer);
        if (const auto added = all.find("timer of " + name); added != all.end())
            added->second.mayBeHelped = ClanController::Get()->InClan();
    }
    void AddTimer(const std::string& name, TimeSpan left) {
        if (left <= TimeSpan()) return;
        // One short timer makes the whole look unsteady: 25 seconds left is too little, while 600
        // is fine and may read 570 to 630 later.
        areSteady &= left.TotalSeconds() > Moment;
        Add("timer of " + name, left.TotalSeconds(), Moment);
    }
    void AddTimers() {
        const auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
        AddTimer("the free chest", chests.ChestTimer(ChestType::Rare).Get());
        AddTimer("the chest of totems", chests.ChestTimer(ChestType::TotemRare).Get());
        AddTimer("the wall", WallDefenceService::Get()->Timer().Get());
        AddTimer("the arena", AdventureMode::Get()->ResetTimer());
        AddTimer("the season", ServicesRegistry::Get<SkinableEventService>()->CurrentEventTimer());
        for (const BaseEventController* event : BaseEventController::All()) {
            Add(event->Name(), static_cast<int>(event->Status().Get()));
            AddTimer(event->Name(), event->TimeLeft());
        }
        if (const auto* search = CenterFtueEventController::Current()) AddTimer("the search", search->Timer().Get());
        // Energy belongs to the home city and is left out at an event, as its amount is in
        // AddAmounts.
        if (const auto* merge = MergeTwoService::Get(); merge && merge->Energy() && !BaseEventController::Current())
            AddTimer("energy", merge->Energy()->TimeLeft());
        if (const auto* races = RacingEventController::Current(); races && races->Instance().Get())
            AddTimer("the race", races->Instance().Get()->Timer());
        const RaidMechanic* raids = RaidMechanic::Get();
        // Leaves the function, so timers that have nothing to do with raids belong above it.
        if (!raids || !raids->IsActive()) return;
        AddTimer("new camps", raids->RefreshTimer().Get());
        for (int i = 0; const auto& raid : raids->ActiveRaids()) AddWork(Format("raid {0}", i++), raid->FinishTimer());
        for (const TroopsType type : AllTroopsTypes) {
            if (const TroopsProduction* yard = raids->GetProduction(type))
                AddWork(Format("troops {0}", NameOf(type)), yard->FinishTimer());
        }
    }

    std::map<std::string, Figure> all;
    bool areSteady = true;
};

// save is null for a new game, and day is how many days pass before the first visit.
struct Stage {
    const char* name;
    const char* save;
    int day;
};

// The automated player comes for some minutes, quits, and looks again. For a long run:
//
//     DAWN_VISITS=100 build/release/game_app_tests --gtest_filter='*RestartTest*'
struct RestartTest : AppTest, testing::WithParamInterface<Stage> {
    // The time is read before Prepare and slept through on the host afterwards, so the app starts
    // where the last run's clock stood, plus `away` seconds. A run that ended at 86650 and 18000
    // away start the next at 104650.
    void StartAfter(double away) {
        const double now = (host ? RealTime::Now() : 0) + away;
        Prepare();
        host->Sleep(now);
        App::Initialize();
    }
    // The service is asked for first, so that Instance() is not reached before there is one.
    static bool IsInCity() {
        return ServicesRegistry::Get<IGameInstance>() && Instance().SessionState() == SessionState::InGame &&
               ICenter::Current();
    }
    // Gives up after 6000 steps of 0.1 seconds, 600 in all. The ASSERT ends only this function, so
    // callers wrap it in ASSERT_NO_FATAL_FAILURE to stop as well.
    void PassUntil(const std::function<bool()>& isThere) {
        for (int frame = 0; frame < 6000 && !isThere(); ++frame) host->Pass(0.1, 0.1);
        ASSERT_TRUE(isThere());
    }
};

TEST_P(RestartTest, WhatAPlayedGameShowsIsTheSameWhenItIsLoadedAgain) {
    if (GetParam().save) ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", *ReadFile(GetParam().save)));
    const char* visits = std::getenv("DAWN_VISITS");
    for (int visit = 0; visit < (visits ? std::atoi(visits) : 2); ++visit) {
        SCOPED_TRACE(Format("visit {0}", visit));
        StartAfter(visit == 0 ? GetParam().day * 86400 : 5 * 3600);
        {
            VarnhollowAutopilot player(*Assets::Get().Find<AutopilotConfig>("PatientPlayer"));
            player.Start();
            // The length differs by visit so that the game is left at other moments: 150 seconds,
            // then 247, and for visit 5 it is 150 + 485 % 400 = 235.
            host->Pass(150 + visit * 97 % 400, 0.1);
            ASSERT_NO_FATAL_FAILURE(PassUntil([] { return IsInCity() && Figures().AreSteady(); }));
        }
        SCOPED_TRACE(ICenter::Current()->EventId() ? "at an event"
                                                   : Format("in city {0}", ICenter::Current()->Number()));
        // Taken after the player is gone, for nothing may act between this look and Quit.
        const Figures before;
        const BaseEventController* event = BaseEventController::Current();
        const int eventIndex = event ? event->Index() : -1;
        Application::Get().Quit();

        StartAfter(0);
        ASSERT_NO_FATAL_FAILURE(PassUntil(IsInCity));
        host->Pass(1);
        // An event has its own center and amounts, so the second look is taken there too.
        if (eventIndex >= 0) {
            EventsMode::Get()->LoadEvent(eventIndex);
            ASSERT_NO_FATAL_FAILURE(PassUntil([] { return BaseEventController::Current() && IsInCity(); }));
        }
        before.ExpectKeptIn(Figures());
        Application::Get().Quit();
    }
}

INSTANTIATE_TEST_SUITE_P(Stages, RestartTest,
                         testing::Values(Stage{"NewGame", nullptr, 0},
                                         Stage{"RaidAndBattles", "game/app/tests/saves/RaidAndBattles.sve", 1},
                                         Stage{"ThirdMonth", "benchmarks/ThirdMonth.sve", 92}),
                         [](const auto& stage) { return stage.param.name; });

}  // namespace
}  // namespace dawn

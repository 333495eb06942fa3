/*
 * Watches countdowns on the screen run out and checks what stands there afterwards: a new
 * countdown or none. Each row of the tables says how to start one, where its timer is and how to
 * open the screen that shows it; LookAtItsEnd then moves the clock to a few seconds before the
 * end, reads the text, lets the rest pass and reads it again. All rows share one game and one
 * clock, so whatever a row leaves behind, the time included, is what the next one finds. Their
 * order is therefore part of the test.
 */
#include <regex>

#include "engine/canvas/Canvas.h"
#include "engine/content/Assets.h"
#include "framework/ui/Screens.h"
#include "framework/ui/values/TimerText.h"
#include "game/app/tests/CalendarTest.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/chests/Chests.h"
#include "game/clans/ClanRaid.h"
#include "game/clans/ClanScreenIds.h"
#include "game/clans/ClanSupport.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/events/EventScreenIds.h"
#include "game/events/EventStore.h"
#include "game/events/FtueEvent.h"
#include "game/merge/MergeScreenIds.h"
#include "game/merge/MergeTwoService.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/minigames/wall/WallDefenceService.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/offers/AdsOffers.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/CumulativeAds.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/offers/OfferScreenIds.h"
#include "game/offers/Offers.h"
#include "game/offers/StashViroda.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/racing/RacingEvent.h"
#include "game/racing/RacingScreenIds.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidScreenIds.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/screens/raids/RaidScreens.h"
#include "game/screens/store/ChainOfOffersScreens.h"
#include "game/screens/store/ChestPanels.h"
#include "game/seasons/SeasonScreenIds.h"
#include "game/seasons/SkinableEvent.h"
#include "game/server/Leaderboards.h"
#include "game/sevendays/SevenDaysScreenIds.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"

namespace dawn {
namespace {

using TimerPtr = std::shared_ptr<const ITimer>;

// What the player sees when it has run out: the next one, or nothing of it any more.
enum class Then { Next, Gone };

// The timer is a function and not a value, because `begin` may replace the timer and it has to be
// asked for afterwards. Without `open` the city's own view is looked at; without `begin` the
// countdown has to be running already.
struct Countdown {
    const char* what;
    std::string text;  // its widget, or what that stands in
    std::function<TimerPtr()> timer;
    std::function<void()> open = {}, begin = {};  // over the city, and by itself
    Then then = Then::Next;
};

// In the second city, in a clan, on a day in a season.
struct CountdownsTest : CalendarTest {
    CountdownsTest() {
        SetTime(DateTime(2026, 3, 3, 9));
        // Cities are counted from 0 here, so 1 is the second.
        Visit(1);
        (void)ClanController::Get()->CreateClan("Hermits", "Fox|Red", "Alone.",
                                                ClanController::ClanClosedRecruitmentLevel);
        // A raid takes a hero for each of its three places from those suggested, so three are
        // unlocked for it.
        for (CardID id : {Heroes::Wrenchgirl, Heroes::Policegirl, Heroes::Cook})
            ServicesRegistry::Get<ICardCollection>()->GetCard(id)->UnlockAndSetLevel(1);
        Pass(6);
    }
    void See(UiElementType type, const Value& context = {}) { Open(type, context, {.force = true}); }
    // Gives a function for a row of the table instead of opening at once. The type and the context
    // are copied into it, as it is called long after this returns. Within the fixture its name
    // hides the class Screen, which therefore has to be written as dawn::Screen.
    auto Screen(UiElementType type, const Value& context = {}) {
        return [=, this] { See(type, context); };
    }
    void GoTo(EventID event) {
        EventsMode::Get()->CheatLoadEvent(static_cast<int>(event));
        Pass(10);
    }
    void GoHome() {
        Game::LoadGameMode(*VirodaMode::Get());
        Pass(10);
    }
    // A TimerText goes first, since a button or panel may have other labels with its name or
    // price. Without any label the text is empty, which counts as showing no countdown.
    static std::string TextOf(const SceneObject& widget) {
        const Label* label = widget.GetHereOrBelow<TimerText>();
        if (!label) label = widget.GetHereOrBelow<Label>();
        return label ? label->Text() : "";
    }
    static bool Says(const std::string& text, const char* pattern) {
        return std::regex_search(text, std::regex(pattern));
    }
    // Many rows look for a widget called "timer", so a screen left open by the row before could be
    // read in place of the right one.
    void LeaveNothingOpen() {
        ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
        Pass(1);
    }

    // One countdown from its start to what follows. An ASSERT that fails leaves only this method,
    // so the other rows are still looked at, and the trace tells which row it was.
    void LookAtItsEnd(const Countdown& each) {
        SCOPED_TRACE(each.what);
        LeaveNothingOpen();
        if (each.begin) each.begin();
        // Taken after `begin` and before the clock is moved, since the finishing time of this very
        // timer is what the clock is set by.
        const TimerPtr before = each.timer();
        ASSERT_TRUE(before && before->IsActive());
        // Six seconds are enough to open the screen and still find some left on it.
        SetTime(before->FinishTime() - TimeSpan::FromSeconds(6));
        Pass();
        LeaveNothingOpen();
        // Both branches have to be of one type, hence the cast to void.
        each.open ? each.open() : (void)Open(Screens::GameView);
        const Handle<SceneObject> widget = Find(each.text);
        ASSERT_TRUE(widget);
        // Seconds must be left and be written as such: "5s", "4.2s" and "1m 5s" pass, "0s" and
        // "0.5s" don't. The group in front keeps the pattern from beginning in the middle of a
        // number.
        EXPECT_TRUE(Says(TextOf(*widget), "(^|[^0-9.])[1-9][0-9.]*s")) << TextOf(*widget);
        Pass(15);  // the server tells of a new week some seconds later
        // Looks at all texts on the screen, not just at the widget, for a countdown that has
        // stopped at nothing. "0s" is caught, "10s" isn't, since there a digit stands before the
        // zero.
        for (const std::string& text : dawn::Screen::Get().Texts()) EXPECT_FALSE(Says(text, "(^|[^0-9.])0s")) << text;
        // The widget may have gone with its screen in the meantime, so the handle is tested again.
        // Gone or switched off, it counts as an empty text.
        const std::string now = widget && widget->IsActive() ? TextOf(*widget) : "";
        // A digit followed by a unit, as in "6d 23h", is a countdown. Next demands one and Gone
        // forbids it, so for Gone the widget may stay if it says something else.
        EXPECT_EQ(Says(now, "[0-9](d|h|m|s)"), each.then == Then::Next) << now;
    }
};

// These are functions because the rows start things anew: each call asks the controller for what
// is there now, where a kept reference could be to the one before.
RacingEventInstancePtr Race() { return RacingEventController::Current()->Instance(); }
std::shared_ptr<ChainOfferInstance> Chain() {
    return ChainOfOffersController::Current()->MainOfferScope()->Instances()[0];
}
VirodaAgentController& FirstSurvivor() { return *AgentsController::Current()->Agents()[0]; }
TroopsProduction& Yard() { return *RaidMechanic::Get()->GetProduction(TroopsType::Moto); }
RaidInstance& Camp() { return *RaidMechanic::Get()->ActiveRaids().at(0); }
// Null when the clan has no such event; LookAtItsEnd then reports the row instead of reading a
// timer that isn't there.
TimerPtr OfClan(ClanEventType type) {
    const GenericClanEvent* event = ClanEventsController::Get()->TryGetClanEventForType(type);
    return event ? event->LastTime().Get() : nullptr;
}

TEST_F(CountdownsTest, WhoLooksAtOneToItsEndSeesWhatFollows) {
    auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    StoreChestConfig& free = *chests.Settings().GetFreeChest();
    auto& run = *RogueliteEventController::Get();
    const auto pack = [] { return InAppsController::Current()->GetOffer("pack_first_road"); };

    // The functions called of... only read a timer, while those from `race` on start something.
    // Several rows share them, because one countdown is often shown both on a screen and over the
    // city.
    const auto ofRace = [] { return Race() ? Race()->Timer() : nullptr; };
    const auto ofTraining = [] { return Yard().FinishTimer(); };
    const auto ofFreeChest = [&] { return chests.ChestTimer(ChestType::Rare).Get(); };
    const auto ofGems = [] { return GemsBonusOfferController::Get()->Timer(); };
    const auto ofPig = [] { return StashVirodaController::Current()->DeathTimer(); };
    const auto ofChain = [] { return Chain()->Timer(); };
    const auto ofPack = [&] { return pack()->Timer(); };
    const auto ofMerges = [] { return ServerUserController::Get()->MergeLeaderboard().ResetTimer().Get(); };
    const auto ofSeason = [] { return SkinableEventService::Get()->CurrentEventTimer(); };
    const auto ofRun = [&] { return run.Timer(); };
    const auto ofChips = [] { return ServicesRegistry::Get<EventStoreController>()->FreeChipsTimer().Get(); };

    // Three rows call this, so the race of the row before is finished before another is forced to
    // start.
    const auto race = [] {
        RacingEventController::Current()->FinishEvent();
        RacingEventController::Current()->ForceStart(1);
    };
    // What the row before has trained is claimed first; the first time there may be nothing, so
    // the result is ignored. The cost is asked for once the number of troops is set, and just that
    // much is given.
    const auto train = [] {
        (void)Yard().TryClaim();
        Yard().SetTroopsSelected(1);
        Data(Yard().ProductionCost().type)->Add(Yard().ProductionCost().amount);
        EXPECT_TRUE(Yard().TryStartProduction());
    };
    // Troops and oil are given beforehand so that the start can't fail for want of them. The
    // suggestions are asked for again at each place, after the places before it have been filled.
    const auto send = [] {
        Give(Currency::ArmyMoto, 50);
        Data(ToResource(SupplyId::Oil))->Add(500);
        for (int i = 0; i < 3; ++i) Camp().SetHero(i, Camp().SuggestedHeroes(i, false).at(0));
        Camp().SetTroops(Camp().RecommendedTroops());
        EXPECT_TRUE(Camp().TryStartRaid());
    };
    const auto offerGems = [] {
        GemsBonusOfferController::Get()->TryStartOffer(*Assets::Get().Find<GemsBonusOfferConfig>("GemsRainbow"), true);
    };
    // Any quest will do, so the condition accepts whichever is offered. None is really claimed:
    // only the message is published, 400 times for the same quest.
    const auto fillPig = [] {
        StashVirodaController::Current()->TryStartOffer(*Assets::Get().Find<StashVirodaConfig>("QuestPiggy"), true);
        const auto any = QuestsController::Current()->Quests().GetQuest([](const Quest&) { return true; });
        for (int i = 0; i < 400; ++i) Message::Publish(QuestClaimedMessage{any});
    };
    // Used by two rows, so the chain that has run out in the first is reset before it starts
    // again.
    const auto offerChain = [] {
        Chain()->Reset();
        Chain()->TryStart();
    };
    const auto openFree = [&] { chests.Open(free, ChestSource::store); };
    const auto showFree = [&] {
        ShowAllAbout(free);
        Pass();
    };
    const auto goDown = [&] {
        run.ApplyStatus(EventStatus::ReadyToStart);
        run.SetDifficulty(0);
        GoTo(EventID::Roguelite);
    };

    // Searched for now and read much later, in the row about another clan, which needs the answer
    // to have come with at least one clan in it.
    const auto others = ClanController::Get()->SearchClans("morning", EClanSearchOption::ShowAll);
    Pass(2);

    using enum Then;
    // These two belong to the city that the constructor went to and have to come before the next
    // visit. The type of the list is spelled out because bare braces wouldn't tell the loop what
    // its rows are.
    for (const Countdown& each : std::initializer_list<Countdown>{
             {"a search",
              "timer",
              [] { return CenterFtueEventController::Current()->Timer().Get(); },
              Screen(Screens::FTUEEventScreen),
              {},
              Gone},
             {"water for a video", "adsPanel", [] { return AdsOfferController::Current()->Timer(); },
              [&] {
                  Open(Screens::GameView);
                  // Other panels may stand in front, so the arrow is tapped until this one is
                  // found, three times at most.
                  for (int others = 0; others < 3 && !Find("adsPanel"); ++others) Tap("arrowRight");
              },
              [] {
                  // All the water is spent before the offer for it is generated.
                  Data(Currency::Water)->Spend(Data(Currency::Water)->Amount(), {});
                  AdsOfferController::Current()->GenerateWaterOffer();
              },
              Gone},
         }) {
        LookAtItsEnd(each);
    }
    Visit(3);
    // The short ones come first. Each row moves the clock to the end of its own timer, so a row of
    // a week put at the top would carry the clock past the shorter countdowns that no `begin`
    // starts again.
    for (const Countdown& each : std::initializer_list<Countdown>{
             // Some hours at most.
             {"a race begins", "timer", ofRace, [&] { See(Screens::RacingEventStartScreen, Race()); }, race, Gone},
             {"a race", "timer", ofRace, [&] { See(Screens::RacingEventScreen, Race()); }, race, Gone},
             {"a race, over the city", "RacingEventGameViewPanel", ofRace, {}, race, Gone},
             {"a drink", "hydrationTimer", [] { return FirstSurvivor().Hydration().HydrationTimer(); },
              [&] { See(Screens::ModuleScreen_Built, &Module(Places::Module_Room_1)); },
              [] { HydrationMechanic::Current()->TryHydrate(FirstSurvivor(), HydrationPlacement::RoomerPanel, true); },
              Gone},
             {"training, in the bar", "timer", ofTraining, Screen(Screens::BarScreen), train, Gone},
             {"training", "progressTimer", ofTraining, Screen(Screens::RaidTroopsScreen, TroopsType::Moto), train,
              Gone},
             {"a raid", "progressTimer", [] { return Camp().FinishTimer(); },
              [&] {
                  OpenRaid(Camp().shared_from_this());
                  Pass();
              },
              send, Gone},
             {"a free chest", "timerLeft", ofFreeChest, Screen(Screens::Store),
              [=] {
                  openFree();
                  openFree();
              },
              Gone},
             {"a free chest, all about it", "timerLeft", ofFreeChest, showFree, openFree, Gone},
             // Days.
             {"another clan",
              "clanJoinTimer",
              [&] {
                  // Here only the time left is known, so a timer is made of it: with 20 hours left
                  // at 9:00 it finishes at 5:00 the next day. That holds because it is asked for
                  // once, before the clock is moved.
                  const TimeSpan wait = ClanController::Get()->CanCreateOrJoinClanIn();
                  return std::make_shared<SimpleTimer>(Now(), Now() + wait);
              },
              [&] {
                  See(Screens::ClanInfoScreen, others.Result().data.at(0).clanId);
                  Pass(1);
              },
              {},
              Gone},
             {"camps", "refreshTimerText", [] { return RaidMechanic::Get()->RefreshTimer().Get(); },
              Screen(Screens::RaidsScreen)},
             {"a wall", "timer", [] { return WallDefenceService::Get()->Timer().Get(); },
              Screen(Screens::WallDefenceStarterScreen), [] { WallDefenceService::Get()->OnGameLost(); }},
             {"the store for merging", "timer", [] { return MergeTwoService::Get()->Level().Store().RefreshTimer(); },
              [&] {
                  // Gets there as the player does, by two taps; the pause lets the first screen
                  // open before its button is looked for.
                  for (const char* way : {"MergeTrailer", "storeButton"}) {
                      Tap(way);
                      Pass(1);
                  }
              }},
             {"a clan's raids, on the map", "clanRaid", [] { return ClanRaidController::Get()->ResetTimer().Get(); },
              Screen(Screens::MapScreen)},
             {"a clan's raids", "timerText", [] { return ClanRaidController::Get()->ResetTimer().Get(); },
              Screen(Screens::ClanRaidEventScreen)},
             {"a clan's help", "timerText", [] { return ClanSupportController::Get()->Timer().Get(); },
              Screen(Screens::ClanSupportScreen)},
             {"quests of the day", "timer", [] { return AllPeriodicQuests()[0]->TimerUntilReset(); },
              Screen(Screens::DailyQuestsScreen, 0)},
             {"the arena", "arenaTimer", [] { return AdventureMode::Get()->ResetTimer(); },
              Screen(Screens::BattleMapScreen)},
             {"more gems", "timer", ofGems, Screen(Screens::GemsBonusOfferPopup), offerGems, Gone},
             {"more gems, over the city", "GemsBonusOfferViewPanel", ofGems, {}, offerGems, Gone},
             {"a chain", "timer", ofChain,
              [&] { See(Screens::ChainOfOffersPopup, ChainOfOffersPopupParams{Chain(), "test"}); }, offerChain, Gone},
             {"a chain, over the city", "ChainOfOffersViewPanel", ofChain, {}, offerChain, Gone},
             {"a pack", "timer", ofPack, [&] { See(Screens::InAppOfferPopup, pack()); },
              [&] { pack()->TryStart(Now()); }, Gone},
             // Weeks.
             {"a season", "timerText", ofSeason, Screen(Screens::SkinableEventScreen), {}, Gone},
             {"seven days", "eventTimeLeftText",
              [&] { return std::make_shared<SimpleTimer>(Now(), Now() + Event7DService::Get()->GetTimeLeft()); },
              Screen(Screens::Event7dScreen),
              [] {
                  // The rows before have moved the clock on by days, so the seven days are started
                  // afresh.
                  Event7DService::Get()->Reset();
                  Event7DService::Get()->Run();
              },
              Gone},
             {"videos", "cumulativeAdsPanel", [] { return CumulativeAdsController::Get()->Data()->timer; }, showFree},
             {"quests of the week", "timer", [] { return AllPeriodicQuests()[1]->TimerUntilReset(); },
              Screen(Screens::DailyQuestsScreen, 1)},
             {"the arena's store", "timerText", [] { return ArenaStoreController::Get()->Timer(); },
              Screen(Screens::ArenaStoreScreen)},
             {"mergers", "timerText", ofMerges, Screen(Screens::MergeLeaderboardScreen)},
             {"mergers, over the city", "MergeLeaderboardButton", ofMerges},
             {"a clash", "timeLeftText", [] { return OfClan(ClanEventType::ClashEvent); },
              Screen(Screens::MembersLeaderboardScreen)},
             {"a clash, of the clan", "timeLeftText", [] { return OfClan(ClanEventType::ClashEvent); },
              Screen(Screens::MyClanInfoScreen)},
             {"the clan's raid", "timeLeftText", [] { return OfClan(ClanEventType::RaidEvent); },
              Screen(Screens::ClanRaidEventScreen)},
             {"a pig", "timerText", ofPig, Screen(Screens::StashVirodaPopup), fillPig, Gone},
             {"a pig, over the city", "StashVirodaViewPanel", ofPig, {}, fillPig, Gone},
             // Elsewhere.
             {"free chips", "timerLeft", ofChips, Screen(Screens::Store),
              [&] {
                  // This leaves the game in an event and not in the city, so rows that need the
                  // city may not simply follow.
                  GoTo(EventID::Ranch);
                  for (const auto offer : {EventOfferType::FreeChips, EventOfferType::AdsChips})
                      ServicesRegistry::Get<EventStoreController>()->OnPurchased(offer);
              },
              Gone},
             {"a run, where it goes on", "timeLeft", ofRun, Screen(Screens::RogueliteMilestonesScreen), goDown, Gone},
             {"a raft", "finalRewardProgressPanel", [&] { return run.FinalReward().CurrentReward()->claimTimer; },
              Screen(Screens::RogueliteMapScreen),
              [&] {
                  // Goes on from the row before: its run has run out of time, and what it has
                  // reached is claimed here after leaving it. The next row claims the final
                  // rewards in turn, so these three must stay together and in this order.
                  GoHome();
                  run.ClaimReached();
              },
              Gone},
             {"the next run", "startFooter", ofRun, Screen(Screens::RogueliteMapScreen),
              [&] { run.ClaimFinalRewards(0); }, Gone},
             {"a season, over the city",
              "SkinableEventButton",
              ofSeason,
              {},
              [&] {
                  // An earlier row has already seen the constructor's season end, so this goes on
                  // to another one and starts the game again in it. It leaps over months, which is
                  // why it is the last.
                  SetTime(DateTime(2027, 1, 2));
                  Restart();
              },
              Gone},
         }) {
        LookAtItsEnd(each);
    }
}

}  // namespace
}  // namespace dawn

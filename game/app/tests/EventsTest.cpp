/*
 * Takes city events through their whole run: scheduled, open, entered, over, paid for, and
 * scheduled anew. The usual route is that OpenForGood puts the fair behind the player and waits
 * for the ranch, Enter and GoHome load the cities, and ComeBackAfter saves, lets time pass and
 * loads the game again. Balances and dates are copied before a step and compared after it. The
 * storehouse and the piggy bank are those of the current city, so they are asked for while the
 * event's city is loaded. Statuses that would take long to reach are set directly with
 * ApplyStatus.
 */
#include "engine/audio/AudioSource.h"
#include "engine/content/Assets.h"
#include "engine/input/Input.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/purchases/InAppStore.h"
#include "framework/scenarios/Unasked.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/values/UIHelper.h"
#include "game/app/tests/EventCityTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/chests/Chests.h"
#include "game/city/AbsenceNews.h"
#include "game/city/CenterOfflineController.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/events/ChipGames.h"
#include "game/events/EventOffers.h"
#include "game/events/EventScreenIds.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/events/Leaderboard.h"
#include "game/events/Storehouse.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/offers/OfferScreenIds.h"
#include "game/offers/StashViroda.h"
#include "game/purchases/GamePurchases.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/events/EventOffersPanels.h"
#include "game/screens/events/EventProgress.h"
#include "game/survivors/AgentsController.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckScreenIds.h"

namespace dawn {

// In the fourth city, from where all of them can be seen.
class EventsTest : public EventCityTest {
protected:
    EventsTest() {
        VirodaMode::Get()->CheatLoadCenter(3);
        Pass(10);
    }
    // Looks the event up at each call, so a test that reloads the game in between does not hold on
    // to a controller from before.
    static BaseEventController& Ranch() { return *BaseEventController::Find(EventID::Ranch); }
    void WaitUntilItIsOpen() {
        // One second more than the time left, so that the start has surely passed when the game is
        // back. The ASSERT below, when it fails, leaves just this helper.
        if (Ranch().Status() == EventStatus::Scheduled) ComeBackAfter(Ranch().TimeLeft() + TimeSpan::FromSeconds(1));
        ASSERT_EQ(Ranch().Status(), EventStatus::ReadyToStart);
    }
    // Goes to the ranch's first day, with the fair behind the player.
    void OpenForGood() {
        BaseEventController::Find(EventID::First)->ApplyStatus(EventStatus::Finished);
        WaitUntilItIsOpen();
        Module(Places::Module_Resource_3).SetLevel(1);
    }
    void Enter() { GoTo(Ranch()); }
    static BigNumber Gems() { return Data(Currency::Gems)->Amount(); }
};

TEST_F(EventsTest, TheAutomatedPlayerLooksAfterHisOwnCityBeforeAndAfterIt) {
    OpenForGood();
    const auto visits =
        std::dynamic_pointer_cast<ActionConfig>(Types::Get().Find("VisitEvents")->make())->CreateState();
    // Performs the action every four seconds until the player is where he is wanted. The 100 ticks
    // are a way out if he doesn't go, and would fail the checks below: 46 ticks are about 184
    // seconds.
    const auto ticksUntil = [&](bool isThere) {
        int ticks = 0;
        for (; Game::IsIn<EventsMode>() != isThere && ticks < 100; ++ticks) {
            visits->Perform();
            Pass(4);
        }
        return ticks;
    };
    EXPECT_NEAR(ticksUntil(true), 46, 3);
    EXPECT_NEAR(ticksUntil(false), 46, 3);
}

TEST_F(EventsTest, ACowIsHeardFromWhereItGrazes) {
    OpenForGood();
    Enter();
    const auto& voice = *ICenter::Current()->CenterObject()->FindBelow("Cow2")->Get<AudioSource>();
    int calls = 0;
    // 600 looks, 0.2 seconds apart, cover two minutes. IsPlaying adds 1 for each look at which it
    // sounds, so less than 300 means less than half the time.
    for (int i = 0; i < 600; ++i) {
        Pass(0.2);
        calls += voice.IsPlaying();
    }
    EXPECT_GT(calls, 0);
    EXPECT_LT(calls, 300) << "now and then";
}

TEST_F(EventsTest, ItIsEarnedInItsCityAndPaidOnceAtHome) {
    OpenForGood();
    Enter();
    EXPECT_EQ(Ranch().Status(), EventStatus::Active);
    Give(Currency::EventCash, 3500);
    Data(Currency::EventCash)->Spend(3000, {});
    EXPECT_EQ(Ranch().MilestonesCompleted(), 3) << "what is spent was earned all the same";
    Open(Screens::EventMilestonesPopup, Ranch().Index());
    // Index 1 is the milestone that pays books. It is claimed twice, and three books in all show
    // that the second claim paid nothing.
    const BigNumber books = Data(Currency::EventSkillResource)->Amount();
    Ranch().MilestoneControllers()[1]->Claim();
    Ranch().MilestoneControllers()[1]->Claim();
    EXPECT_EQ((Data(Currency::EventSkillResource)->Amount().Get() - books).AsInt(), 3);
    ui.HideUiElement(Screens::EventMilestonesPopup);
    // Copied now, because after the long absence the controller speaks of a later round.
    const DateTime first = Ranch().ActiveEventStartDate();
    GoHome();
    EXPECT_EQ(Ranch().Status(), EventStatus::Active);
    Open(Screens::EventInfo, EventInfoScreenArgs{Ranch().Index()});
    EXPECT_EQ(Text("currentProgressItem"), "3") << "where he is among the milestones";
    EXPECT_EQ(Text("offlineTimeDescription"), "") << "he has just left";
    ui.HideUiElement(Screens::EventInfo);

    // Not before the next one has begun, and ended.
    ComeBackAfter(TimeSpan::FromDays(30));
    EXPECT_EQ(Ranch().Status(), EventStatus::WaitingForComplete);
    ASSERT_TRUE(ui.IsShowing(Screens::EventInfo));
    Input::Get().KeyDown(Key::Escape);
    Pass();
    ASSERT_TRUE(ui.IsShowing(Screens::EventInfo)) << "what was earned can't be waved away";

    const BigNumber gems = Gems();
    int paid = 10;  // for a milestone, and for his place
    for (const RewardInfo& reward : Ranch().RewardsOfPlace(Ranch().PlayerPlace()))
        paid += reward.GetCurrencyValue(Currency::Gems).AsInt();
    // The button may disappear with the first click, so the handle is tested before the second. If
    // it is still there, that click must pay nothing more.
    const Handle<Button> claim = Find("claimButton")->GetHereOrBelow<Button>();
    for (int taps = 0; taps < 2 && claim; ++taps) claim->Click();
    Pass();
    EXPECT_EQ((Gems() - gems).AsInt(), paid);
    EXPECT_EQ(Ranch().EventsCompleted(), 1);
    EXPECT_EQ(Ranch().MilestonesCompleted(), 0) << "the next one begins at nothing";
    EXPECT_GT(Ranch().ActiveEventFinishDate(), first + TimeSpan::FromDays(30)) << "those in between are gone";

    ComeBackAfter(TimeSpan::FromMinutes(5));
    EXPECT_EQ((Gems() - gems).AsInt(), paid);
    EXPECT_NE(Ranch().Status(), EventStatus::WaitingForComplete);
    EXPECT_EQ(Ranch().MilestonesCompleted(), 0);
    WaitUntilItIsOpen();
    Enter();
    Give(Currency::EventCash, 3500);
    EXPECT_TRUE(Ranch().MilestoneControllers()[1]->CanClaim()) << "the next one pays anew";
}

TEST_F(EventsTest, MilestonesAreTakenAtHomeUnlessTheyPayWhatOnlyTheEventKnows) {
    OpenForGood();
    Enter();
    Give(Currency::EventCash, 3500);
    GoHome();
    Open(Screens::EventMilestonesPopup, Ranch().Index());
    const BigNumber gems = Gems();
    // Takes whatever can be claimed here, three taps at most. Ten gems are paid, while the
    // milestone with books shows a note instead of a button.
    for (int taps = 0; taps < 3 && Find("claimButton"); ++taps) Tap("claimButton");
    EXPECT_EQ((Gems() - gems).AsInt(), 10);
    EXPECT_FALSE(Find("claimButton"));
    EXPECT_TRUE(CanRead("Claim it at the event"));
    ui.HideUiElement(Screens::EventMilestonesPopup);

    const MilestoneController& books = *Ranch().MilestoneControllers()[1];
    // Bullet's city has the same currency for books. The existence of that currency is therefore
    // not enough; the current event must be the milestone's own.
    EventsMode::Get()->CheatLoadEvent(BaseEventController::Find(EventID::Bullet)->Index());
    Pass(10);
    ASSERT_TRUE(Data(Currency::EventSkillResource));
    EXPECT_FALSE(books.CanClaim()) << "these are another event's books";
    GoHome();
    Enter();
    EXPECT_TRUE(books.CanClaim());
}

TEST_F(EventsTest, WhoeverChoosesSomethingOnTheWelcomeHearsOfItsEndAfterwards) {
    OpenForGood();
    Enter();
    GoHome();
    // Time passes without a reload here, unlike in ComeBackAfter, which would tap the welcome away
    // before anything could be chosen on it.
    host.Sleep(TimeSpan::FromDays(10).TotalSeconds());
    Pass(20);
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    Tap("WorthDoingPanel");
    Pass(5);
    EXPECT_TRUE(ui.IsLocked());
    EXPECT_FALSE(ui.IsShowing(Screens::EventInfo)) << "beside what he has chosen";
    Input::Get().KeyDown(Key::Escape);
    Pass(5);
    EXPECT_TRUE(ui.IsShowing(Screens::EventInfo));
}

TEST_F(EventsTest, WhoeverComesBackToAChestOpensItBeforeHeHearsOfItsEnd) {
    OpenForGood();
    Enter();
    GoHome();
    Lifetime life;
    const auto chest = Assets::Get().Find<ChestConfig>("RareChest")->CreateReward(1, false);
    // Both lambdas hold the same chest: it is claimed as soon as the welcome's message arrives,
    // and opened when its news is taken.
    Message::Receive<WelcomeBackMessage>().Subscribe(life, [chest](const WelcomeBackMessage& message) {
        chest->Claim(CurrencyAddContext("test"));
        message.news.push_back({.what = "A present", .take = [chest] { chest->OnAfterClaimed(); }});
    });
    host.Sleep(TimeSpan::FromDays(10).TotalSeconds());
    Pass(20);
    Tap("continueButton");
    Pass(5);
    ASSERT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    EXPECT_FALSE(ui.IsShowing(Screens::EventInfo));
    ui.HideUiElement(Screens::ChestOpenScreen);
    Pass(5);
    EXPECT_TRUE(ui.IsShowing(Screens::EventInfo));
}

TEST_F(EventsTest, OneThatIsOverSellsNothingAndLeadsHome) {
    OpenForGood();
    Enter();
    Give(Currency::Gems, 100);
    Open(Screens::StoreCurrencyPopup, EventOfferType::Chips1);
    const BigNumber gems = Gems();
    // Ends the event under an open shop window, so the tap meets a button that was put there while
    // the event was running.
    Ranch().ApplyStatus(EventStatus::WaitingForComplete);
    Tap("priceButton");
    EXPECT_EQ(Gems(), gems);
    Pass(2);
    Input::Get().KeyDown(Key::Escape);
    Pass(10);
    EXPECT_FALSE(Game::IsIn<EventsMode>());
}

TEST_F(EventsTest, ItsGamePaysByWhatItsCityEarns) {
    OpenForGood();
    Enter();
    // A reference whose value is asked again after the upgrades. It must rise with what the city
    // earns, from 4000 to more than 5000.
    const auto& prize = ServicesRegistry::Get<EventBlackjackController>()->Combinations()[3].reward;
    EXPECT_EQ(prize.GetValue().amount, 4000) << "a poor one has it from the barn";
    Give(Currency::EventCash, BigNumber(1, 9));
    Give(Currency::EventLevelResource, BigNumber(1, 9));
    for (int i = 0; i < 30; ++i) {
        StorehouseModuleController::Current()->Gates()[0]->Upgrade();
        for (const auto& part : Module(Places::Module_Resource_1).Properties()) part->TryUpgrade();
    }
    auto& hall = dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1));
    while (hall.IsAssignAvailable() && AgentsController::Current()->TryToAssignTo(hall)) {}
    Pass(20);
    EXPECT_GT(prize.GetValue().amount, 5000);
    EXPECT_EQ(PrizeNow(prize, 3)->Amount(), (prize.GetValue().amount * 3).ToString()) << "as the window says";
}

TEST_F(EventsTest, APackOfItsChipsThatIsPaidForLateWaitsForIt) {
    OpenForGood();
    Enter();
    // The store answers after five seconds, and GoHome alone lets ten pass, so the payment arrives
    // when the ranch's city is no longer loaded.
    host.outside.store.buying.Next(std::nullopt, 5);
    InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct("event_chips_ranch"));
    GoHome();
    Pass(10);
    // At home there is nowhere to put the chips. The purchase stays open and is settled on the
    // next visit.
    EXPECT_TRUE(InAppStore::Get()->IsPurchaseOpen("event_chips_ranch"));
    Enter();
    Pass(3);
    EXPECT_FALSE(InAppStore::Get()->IsPurchaseOpen("event_chips_ranch"));
    EXPECT_GE(Data(Currency::EventChipResource)->Amount(), BigNumber(250));
}

TEST_F(EventsTest, ItsButtonsOpenTheirScreensOnEachVisit) {
    OpenForGood();
    for (int visit = 1; visit <= 2; ++visit) {
        Enter();
        Tap("EventStoreButton");
        ASSERT_TRUE(ui.IsShowing(Screens::Store)) << visit;
        ui.HideUiElement(Screens::Store);
        GoHome();
    }
}

TEST_F(EventsTest, ItsCityCallsForWhoeverWasAwayForLong) {
    OpenForGood();
    Enter();
    GoHome();
    host.Sleep(9 * 3600);
    Pass(20);
    EXPECT_FALSE(ui.IsShowing(Screens::EventInfo)) << "first he hears how his own city fared";
    Event7DService::Get()->SetShow();  // it would come first
    AllowUnasked(true);
    Tap("continueButton");
    Pass(5);
    // Nine hours don't end the event, so what is shown here is a call to come back and not a final
    // account.
    ASSERT_EQ(Ranch().Status(), EventStatus::Active);
    EXPECT_TRUE(ui.IsShowing(Screens::EventInfo));
}

TEST_F(EventsTest, TrucksSellWhatTheCityMakes) {
    OpenForGood();
    Enter();
    StorehouseModuleController& storehouse = *StorehouseModuleController::Current();
    Give(Currency::CenterResource1, 70);
    Pass(10);
    EXPECT_EQ(Data(Currency::CenterResource1)->Amount()->AsInt(), 70) << "the gate is closed";
    storehouse.Gates()[0]->Upgrade();
    // Taken after the upgrade, so the gate's price does not count. From here 70 goods bring 70
    // cash.
    const BigNumber before = Data(Currency::EventCash)->Amount();
    Pass(60);
    EXPECT_EQ(Data(Currency::CenterResource1)->Amount()->AsInt(), 0);
    EXPECT_EQ((Data(Currency::EventCash)->Amount().Get() - before).AsInt(), 70);
}

TEST_F(EventsTest, AHandIsPaidWhenItIsSeenOrTheScreenIsClosed) {
    OpenForGood();
    Enter();
    // Puts the shown amounts of four currencies into one string, so a prize in any of them is
    // noticed without knowing which hand came.
    const auto worth = [] {
        std::string all;
        for (Currency one : {Currency::EventCash, Currency::EventLevelResource, Currency::EventSkillResource,
                             Currency::EventChipResource})
            all += Data(one)->DisplayedValue() + " ";
        return all;
    };
    Open(Screens::EventBlackjackScreen);
    Tap("priceButton");
    // Taken after the price is paid, so a later difference is the prize and not the stake.
    const std::string closed = worth();
    Pass(1);
    EXPECT_EQ(worth(), closed) << "the cards lie face down";
    ui.HideUiElement(Screens::EventBlackjackScreen);
    Pass(0.1);
    const std::string paid = worth();
    EXPECT_NE(paid, closed);
    Pass(5);
    EXPECT_EQ(worth(), paid);

    Open(Screens::EventBlackjackScreen);
    Give(Currency::EventChipResource, 100);
    Tap("priceButton");
    const std::string second = worth();
    Tap("skipButton");
    Pass(3);
    EXPECT_NE(worth(), second) << "whoever is in a hurry sees the rest three times as fast";
}

TEST_F(EventsTest, ItsPiggyBankIsFedByGamesAndDiesWithIt) {
    OpenForGood();
    Enter();
    auto& stash = *StashVirodaController::Current();
    ASSERT_TRUE(stash.CurrentOffer());
    Give(Currency::EventChipResource, 1000);
    auto play = [] { SingleCurrencyInstance(Currency::EventChipResource, 10).TrySpend(EventGambling(EventID::Ranch)); };
    for (int games = 0; games < 39; ++games) play();
    // 39 games bring 312, eight each. The 40th makes 320, and the 41st would make 328 but adds
    // nothing: the bank is full, and by then its timer runs.
    EXPECT_EQ(stash.AmountOfResources(), 312);
    EXPECT_FALSE(stash.DeathTimer());
    for (int games = 0; games < 2; ++games) play();
    EXPECT_EQ(stash.AmountOfResources(), 320);
    ASSERT_TRUE(stash.DeathTimer());
    EXPECT_NEAR(stash.DeathTimer()->TimeLeft().TotalSeconds(), Ranch().TimeLeft().TotalSeconds(), 2);
    GoHome();
    EXPECT_NE(StashVirodaController::Current(), &stash);
}

TEST_F(EventsTest, RivalsAreTheSameAfterARestart) {
    OpenForGood();
    Enter();
    Give(Currency::EventCash, 400);
    const auto table = [] {
        std::string names;
        LeaderboardController& rivals = *Ranch().Leaderboard();
        // Brings the rivals' points up to the present moment before they are listed. The player is
        // left out of the text.
        rivals.RecalculateUnitProgress();
        for (const EventRankedUnit* unit : rivals.SortedUnits())
            names += unit->IsPlayer() ? "" : unit->Avatar().Name() + unit->points->ToString() + " ";
        return names;
    };
    GoHome();
    const std::string before = table();
    // Two empty tables would be equal as well, so the text must first be shown to have something
    // in it.
    EXPECT_GT(before.size(), 500u);
    std::set<std::string> names;
    for (const EventRankedUnit* unit : Ranch().Leaderboard()->SortedUnits())
        EXPECT_TRUE(names.insert(unit->Avatar().Name()).second) << unit->Avatar().Name();
    // A single second, as rivals gain points with time and a longer absence would change the table
    // by itself.
    ComeBackAfter(TimeSpan::FromSeconds(1));
    EXPECT_EQ(table(), before);
}

TEST_F(EventsTest, OneSeesHowRivalsWentByInTheMeantime) {
    OpenForGood();
    Enter();
    Tap("leaderboardInfo");
    EXPECT_FALSE(ui.IsShowing(Screens::EventProgressPopup)) << "not before the first milestone";
    Give(Currency::EventCash, 1000);
    GoHome();
    ComeBackAfter(TimeSpan::FromDays(2));
    Enter();
    // The text looks like #100, so its first character is dropped before the number is read.
    const auto place = [this] {
        return std::stoi(ui.GetActiveUiElement<EventProgressPopup>()->leaderboardTab->playerPlace->Text().substr(1));
    };
    Open(Screens::EventProgressPopup, ProgressPopupData{0, ProgressPopupOpenPlace::AfterStartGame}, {.force = true});
    const int last = place(), now = Ranch().PlayerPlace();
    // The window starts at the place last seen and counts to the present one. A gap of more than
    // ten leaves room for a value in between after one second; a higher number is a worse place.
    ASSERT_LT(last + 10, now);
    Pass(1);
    const std::string time = ui.GetActiveUiElement<EventProgressPopup>()->timer->timeText->Text();
    EXPECT_TRUE(time.starts_with("Ends in")) << time;
    EXPECT_GT(place(), last);
    EXPECT_LT(place(), now);
    Pass(2.5f);
    EXPECT_EQ(place(), now);

    ServicesRegistry::Get<PersonalAccountController>()->SetName("Marmot", true);
    Pass();
    EXPECT_TRUE(CanRead("Marmot"));
    EXPECT_EQ(place(), now);
}

TEST_F(EventsTest, FreeChipsComeBackEachDay) {
    OpenForGood();
    Enter();
    EventStoreController& store = *ServicesRegistry::Get<EventStoreController>();
    const int limit = store.GetInfo(EventOfferType::FreeChips).limit;
    EXPECT_FALSE(store.IsAdsRequired(EventOfferType::FreeChips));
    // The first is free, the next asks for a video, and after both nothing is left for the day.
    store.OnPurchased(EventOfferType::FreeChips);
    EXPECT_TRUE(store.IsAdsRequired(EventOfferType::FreeChips)) << "one more for a video";
    store.OnPurchased(EventOfferType::AdsChips);
    EXPECT_FALSE(store.IsAvailable(EventOfferType::FreeChips));
    // Not long after the moment at which whole days are left.
    ComeBackAfter(TimeSpan::FromSeconds(std::fmod(Ranch().TimeLeft().TotalSeconds(), 86400) + 0.001));
    // With 2 days and 3 hours left, the remainder of a day is 3 hours: after that absence 2 days
    // remain, less a thousandth of a second. The store is fetched anew, as the reference above
    // dates from before the reload.
    EXPECT_EQ(Ranch().StoreController()->GetInfo(EventOfferType::FreeChips).limit, limit);
    EXPECT_TRUE(Ranch().StoreController()->IsAvailable(EventOfferType::FreeChips));
}

TEST_F(EventsTest, ItsShopAsksBeforeAnythingIsBought) {
    OpenForGood();
    Enter();
    Give(Currency::Gems, 1000);
    auto& store = *Ranch().StoreController();
    for (EventOfferType type : {EventOfferType::FreeChips, EventOfferType::Chips1}) {
        const BigNumber gems = Gems(), chips = Data(Currency::EventChipResource)->Amount();
        const int cost = store.GetConfig(type)->cost;
        Open(Screens::StoreCurrencyPopup, type, {.force = true});
        EXPECT_EQ(Data(Currency::EventChipResource)->Amount(), chips);
        Tap(cost == 0 ? "freeButton" : "priceButton");
        EXPECT_FALSE(ui.IsShowing(Screens::StoreCurrencyPopup));
        EXPECT_GT(Data(Currency::EventChipResource)->Amount(), chips);
        EXPECT_EQ(Gems(), gems - cost);
    }
}

TEST_F(EventsTest, TwoThatEndedMeanwhileAreBothPaid) {
    OpenForGood();
    BaseEventController::Find(EventID::Bullet)->ApplyStatus(EventStatus::ReadyToStart);
    for (EventID id : {EventID::Ranch, EventID::Bullet}) {
        GoTo(*BaseEventController::Find(id));
        Give(Currency::EventCash, 3500);
        GoHome();
    }
    ComeBackAfter(TimeSpan::FromDays(30));
    // The two come one after the other, in whichever order: the sum of both counts goes up by one
    // per round.
    for (int paid = 1; paid <= 2; ++paid) {
        ASSERT_TRUE(ui.IsShowing(Screens::EventInfo)) << paid;
        const BigNumber gems = Gems();
        Tap("claimButton");
        EXPECT_GT(Gems(), gems);
        EXPECT_EQ(Ranch().EventsCompleted() + BaseEventController::Find(EventID::Bullet)->EventsCompleted(), paid);
        Input::Get().KeyDown(Key::Escape);
        Pass(2);
    }
    EXPECT_FALSE(ui.IsShowing(Screens::EventInfo));
}

TEST_F(EventsTest, AClockThatWasFarAheadHidesNoEvent) {
    const auto setClock = [this](double daysAhead) {
        // A function rather than a fixed moment, so the clock runs on. daysAhead is captured by
        // value because the function outlives this call.
        host.device.utcTime = [daysAhead] {
            return DateTime(2026, 3, 2, 12) + TimeSpan::FromDays(daysAhead) + TimeSpan::FromSeconds(RealTime::Now());
        };
        ServicesRegistry::Get<ServerTimeController>()->SetTime(host.device.utcTime());
        ComeBackAfter(TimeSpan::FromSeconds(1));
    };
    OpenForGood();
    setClock(400);
    ASSERT_GT(Ranch().ActiveEventFinishDate(), DateTime(2027, 1, 1));
    // Back at the true time, a schedule made 400 days ahead must not stand: the next start has to
    // lie within three weeks.
    setClock(0);
    EXPECT_LT(Ranch().ActiveEventStartDate(), DateTime(2026, 3, 20));
}

TEST_F(EventsTest, NobodyIsPaidForOneThatHeNeverEntered) {
    WaitUntilItIsOpen();
    const DateTime missed = Ranch().ActiveEventStartDate();
    ComeBackAfter(TimeSpan::FromDays(5));
    // From ReadyToStart back to Scheduled, with no payment in between: without a visit there is
    // nothing to complete.
    EXPECT_EQ(Ranch().Status(), EventStatus::Scheduled);
    EXPECT_GT(Ranch().ActiveEventStartDate(), missed);
    EXPECT_EQ(Ranch().EventsCompleted(), 0);
    EXPECT_FALSE(ui.IsShowing(Screens::EventInfo));
}

TEST_F(EventsTest, OneThatEndsAroundThePlayerSendsHimHome) {
    OpenForGood();
    Enter();
    // Coming back and entering take part of this last minute, so the 60 seconds below surely reach
    // the end while he is in the city.
    ComeBackAfter(Ranch().TimeLeft() - TimeSpan::FromSeconds(60));
    Enter();
    Pass(60);
    EXPECT_EQ(Ranch().Status(), EventStatus::WaitingForComplete);
    Tap("homeButton");
    Pass(10);
    EXPECT_EQ(BaseEventController::Current(), nullptr);
    EXPECT_TRUE(ui.IsShowing(Screens::EventInfo));
    // The city is kept until the payment is taken and is dropped by the claim itself.
    ASSERT_TRUE(Ranch().Center());
    Tap("claimButton");
    EXPECT_FALSE(Ranch().Center()) << "the next one begins with a new city";
}

TEST_F(EventsTest, WhatItsCityEarnedBeforeTheEndCountsAlsoForWhoeverTakesItLater) {
    OpenForGood();
    Enter();
    auto& hall = dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1));
    while (hall.IsAssignAvailable() && AgentsController::Current()->TryToAssignTo(hall)) {}
    // Without an open gate the goods would not become cash while he is away.
    StorehouseModuleController::Current()->Gates()[0]->Upgrade();
    GoHome();
    ComeBackAfter(Ranch().TimeLeft() - TimeSpan::FromSeconds(60));
    Enter();
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    const auto* offline = Ranch().Center()->GetEntity().GetExistingController<CenterOfflineController>();
    // What was earned so far plus what the absence brought but has not been taken yet. The ASSERT
    // makes sure that the second part is more than zero.
    const BigNumber earned = Ranch().EventProgress().Get() + offline->OfflineIncome().GetOr(Currency::EventCash, {});
    ASSERT_GT(earned, Ranch().EventProgress().Get());
    Pass(60);
    ASSERT_EQ(Ranch().Status(), EventStatus::WaitingForComplete);
    // The end comes while the welcome is still open and counts the untaken income. Continue and
    // going home must not add it again.
    EXPECT_EQ(Ranch().EventProgress().Get(), earned);
    Tap("continueButton");
    Pass(2);
    GoHome();
    EXPECT_EQ(Ranch().EventProgress().Get(), earned) << "it counts once";
}

TEST_F(EventsTest, TheFairComesOnceAndWaitsForThePlayer) {
    // The return type is spelled out because plain auto would drop the reference. Looking the fair
    // up each time keeps it right across the reloads.
    const auto fair = []() -> BaseEventController& { return *BaseEventController::Find(EventID::First); };
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(10);
    EXPECT_EQ(fair().Status(), EventStatus::None);
    // The main module brings the fair onto the schedule, and the truck's upgrade, paid with the
    // gears, opens it.
    Module(Places::Module_Main).SetLevel(3);
    EXPECT_EQ(fair().Status(), EventStatus::Scheduled);
    Give(Currency::Gears, 100);
    CenterTravelTruckController::Current()->TryUpgrade();
    EXPECT_EQ(fair().Status(), EventStatus::ReadyToStart);
    ComeBackAfter(TimeSpan::FromDays(3));
    EXPECT_EQ(fair().Status(), EventStatus::ReadyToStart) << "its time begins with the first visit";
    EventsMode::Get()->LoadEvent(fair().Index());
    Pass(10);
    EXPECT_EQ(fair().Status(), EventStatus::Active);
    fair().StoreController()->OnPurchased(EventOfferType::FreeChips);
    const int chips = fair().StoreController()->GetInfo(EventOfferType::FreeChips).limit;
    GoHome();
    ComeBackAfter(TimeSpan::FromHours(24));
    EXPECT_GT(fair().StoreController()->GetInfo(EventOfferType::FreeChips).limit, chips) << "they come back each day";
    ComeBackAfter(TimeSpan::FromDays(3));
    Tap("claimButton");
    EXPECT_EQ(fair().Status(), EventStatus::Finished);
    // Finished is the last state for the fair, whereas the ranch goes back to Scheduled.
    ComeBackAfter(TimeSpan::FromDays(10));
    EXPECT_EQ(fair().Status(), EventStatus::Finished);
}

TEST_F(EventsTest, WhoMovesOnEarlyIsMeasuredByWhatRivalsHaveAtTheFairsEnd) {
    BaseEventController& fair = *BaseEventController::Find(EventID::First);
    fair.ApplyStatus(EventStatus::ReadyToStart);
    GoTo(fair);
    EXPECT_EQ(Text("position"), "#100") << "from the first moment on";
    Give(Currency::EventCash, 100);
    EXPECT_LT(fair.PlayerPlace(), 10) << "they have only just come, too";
    GoHome();
    // Completing the city ends the fair before its time. His 100 cash, enough for the first ten a
    // moment ago, is now set against what rivals would have at the planned end.
    Message::Publish(CenterCompletingMessage{});
    EXPECT_EQ(fair.Status(), EventStatus::WaitingForComplete);
    EXPECT_GT(fair.PlayerPlace(), 50) << "looking in is not winning";
}

TEST_F(EventsTest, WhoMovesOnHearsFirstThatTheFairStaysBehind) {
    BaseEventController::Find(EventID::First)->ApplyStatus(EventStatus::ReadyToStart);
    GoTo(*BaseEventController::Find(EventID::First));
    GoHome();
    Give(Currency::Gears, 1000);
    while (CenterTravelTruckController::Current()->TryUpgrade()) {}
    Open(Screens::TravelTruckScreen);
    Pass(2);
    while (ui.IsShowing(Screens::ChestOpenScreen)) {  // there are some among the truck's rewards
        ui.HideUiElement(Screens::ChestOpenScreen);
        Pass(2);
    }
    // Cancel comes first, and the next round begins by checking that it completed nothing; confirm
    // then does.
    for (const char* answer : {"cancelButton", "confirmButton"}) {
        EXPECT_FALSE(ICenter::Current()->IsCompleted());
        Tap("nextCenterButton");
        Pass();
        // The remaining time is part of the text, so letting much more of it pass above would
        // change what has to be read here.
        ASSERT_TRUE(CanRead("The Salt Fair has 1d 23h to go"));
        Tap(answer);
        Pass();
    }
    EXPECT_TRUE(ICenter::Current()->IsCompleted());
}

TEST_F(EventsTest, WhatDoublesAnEventIsBoughtForThatEventOnly) {
    OpenForGood();
    EventStoreController& store = *Ranch().StoreController();
    EventX2OfferConfig& offer = *store.X2Offer();
    // Walks through the states by hand. A refused purchase returns false; of the three states
    // tried here the active one accepts it, and once.
    Ranch().ApplyStatus(EventStatus::Scheduled);
    EXPECT_FALSE(offer.TryApplyPurchase()) << "nothing to double: it waits";
    Ranch().ApplyStatus(EventStatus::ReadyToStart);
    EXPECT_FALSE(offer.TryApplyPurchase()) << "he may never go there";
    Enter();
    const BigNumber price = StorehouseModuleController::Current()->Gates()[0]->Price();
    EXPECT_TRUE(offer.TryApplyPurchase());
    EXPECT_EQ(StorehouseModuleController::Current()->Gates()[0]->Price(), price * 2);
    EXPECT_FALSE(offer.TryApplyPurchase()) << "twice is no more than once";
    GoHome();
    Ranch().InterruptEvent(true);
    EXPECT_FALSE(store.HasEventOffer());
}

TEST_F(EventsTest, WhoAnswersAfterItsEndWhetherHeWantsToPayPaysNothing) {
    // The store now asks before it charges, which leaves a moment between the order and the answer
    // for the event to end.
    host.outside.store.askPlayer = AskToBuy;
    OpenForGood();
    Enter();
    const EventStoreController& store = *Ranch().StoreController();
    // The first round shows that the same steps do buy while the event runs; in the second it ends
    // before the answer.
    for (const bool isOver : {false, true}) {
        EXPECT_FALSE(store.HasEventOffer());
        InAppStore::Get()->InitiatePurchase(*store.X2Offer());
        Pass();
        if (isOver) Ranch().ApplyStatus(EventStatus::WaitingForComplete);
        Tap("confirmButton");
        Pass(2);
        EXPECT_FALSE(InAppStore::Get()->IsPurchaseOpen(store.X2Offer()->ProductId()));
        EXPECT_EQ(store.HasEventOffer(), !isOver);
        Ranch().StoreController()->OnEventFinished();
    }
}

TEST_F(EventsTest, WhatDoublesAnEventSaysHowLongItIsSoldBeforeItIsOfferedUnasked) {
    OpenForGood();
    Enter();
    Open(Screens::EventX2OfferPopup);
    // No time passes after opening, so the timer must already be filled in and the two texts can
    // be compared exactly.
    EXPECT_EQ(ui.GetActiveUiElement<EventOfferPopup>()->offerPanel->timer->Text(),
              UIHelper::FormatTime(Ranch().TimeLeft(), true));
}

TEST_F(EventsTest, WhatWasPaidForTheFairInItsLastMomentServesTheNextEvent) {
    OpenForGood();
    InAppPurchaseConfig &twice = *InAppStore::Get()->FindProduct("event_x2_fair"),
                        &chips = *InAppStore::Get()->FindProduct("event_chips_fair");
    // The fair is finished and its products have no event to serve. At home they are refused;
    // inside the ranch's city the same two apply to the ranch.
    EXPECT_FALSE(twice.TryApplyPurchase());
    EXPECT_FALSE(chips.TryApplyPurchase());
    Enter();
    EXPECT_TRUE(twice.TryApplyPurchase());
    EXPECT_TRUE(Ranch().StoreController()->HasEventOffer());
    EXPECT_TRUE(chips.TryApplyPurchase());
    EXPECT_GE(Data(Currency::EventChipResource)->Amount(), BigNumber(1000));
}

TEST_F(EventsTest, WhoLacksBooksSeesThePackThatHasSome) {
    OpenForGood();
    Enter();
    Open(Screens::EventSkills);
    Tap("openButton");
    Pass(2);
    ASSERT_TRUE(ui.IsShowing(Screens::InAppOfferPopup));
    const BigNumber books = Data(Currency::EventSkillResource)->Amount();
    Tap("purchaseButton");
    Pass(3);
    EXPECT_EQ((Data(Currency::EventSkillResource)->Amount().Get() - books).AsInt(), 20);
    EXPECT_FALSE(ui.IsShowing(Screens::InAppOfferPopup));
    EXPECT_FALSE(Find("openButton")) << "it was sold once";
}

// Owns a quest and does nothing, so the quests below can count without a service behind them.
struct Nobody : IQuestParent, IQuestClaimer {
    std::string ParentId() const override { return "nobody"; }
    void OnQuestStateChanged(Quest&) override {}
    int Completed() const override { return 0; }
    int AwaitingForClaim() const override { return 0; }
    void Claim(Quest&, SceneObject*) override {}
};

TEST_F(EventsTest, QuestsAboutTheDayCountWhatWasPaid) {
    Nobody nobody;
    QuestsStatus status;
    const auto begin = [&](const char* name) {
        auto quest =
            std::make_shared<Quest>(*Assets::Get().Find<QuestInfo>(name), 0, Quest::Owner{status, nobody, nobody});
        quest->Activate();
        return quest;
    };
    // Both are activated before the day's quests are claimed, so that they see each claim. They
    // are declared after nobody, to which their owner refers, and so are destroyed first.
    const auto some = begin("W_Everyday"), whole = begin("W_NothingLeft");
    const Quests day = ServicesRegistry::Get<DailyQuestsService>()->All();
    ASSERT_GE(day.size(), 2u);
    for (const auto& quest : day) {
        quest->ForceComplete();
        // Completing is not counted; the claim is. This also holds before the last claim, so whole
        // stays at 0 until nothing is left.
        EXPECT_EQ(whole->CurrentValue().Get(), BigNumber(0));
        quest->Claim();
    }
    EXPECT_EQ(some->CurrentValue().Get(), BigNumber(static_cast<int>(day.size())));
    EXPECT_EQ(whole->CurrentValue().Get(), BigNumber(1));
}

}  // namespace dawn

/*
 * Tests what the game sells and when it shows it: timed packs, chains, the piggy bank, gems, boxes
 * of supplies, subscriptions and water for a video. The fixture settles the player in a later city
 * and gives short steps to start an offer, claim quests and read balances. Tests then combine
 * three ways of moving on: Pass runs the game, Later and SetTime move the calendar, and Restart
 * loads the game again. Payments go through a simulated store that can hold back its answer, so
 * that an offer may end between paying and receiving.
 */
#include "engine/content/FieldsJson.h"
#include "engine/text/Text.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/Unasked.h"
#include "game/account/GameInstanceController.h"
#include "game/app/tests/CalendarTest.h"
#include "game/cards/CardInfo.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CityScreenIds.h"
#include "game/events/EventMessages.h"
#include "game/ministore/MiniStore.h"
#include "game/ministore/MiniStoreScreenIds.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/offers/AdsOffers.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/offers/OfferScreenIds.h"
#include "game/offers/OfferTriggers.h"
#include "game/offers/StashViroda.h"
#include "game/purchases/PurchaseStatistics.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/quests/StoryTutorials.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/rewards/TimeSkips.h"
#include "game/screens/store/AdsOfferScreens.h"
#include "game/screens/store/ChainOfOffersScreens.h"
#include "game/screens/store/OfferPanels.h"
#include "game/screens/store/StoreScreen.h"
#include "game/sevendays/Event7D.h"
#include "game/subscriptions/OneTimeSubscriptions.h"
#include "game/subscriptions/SubscriptionScreenIds.h"
#include "game/subscriptions/Subscriptions.h"
#include "game/survivors/AgentsController.h"
#include "game/truck/TravelTruck.h"
#include "game/ui/PriceButton.h"

namespace dawn {

// In the second city, where offers begin, on its third day.
class OffersTest : public CalendarTest {
protected:
    // The visit comes before the level, which has to be set in the city the player is in. Level 3
    // matters: with the main module at level 1 no offer begins here.
    OffersTest() {
        AllowUnasked(true);
        Visit(1);
        Module(Places::Module_Main).SetLevel(3);
    }
    // Looks the offer up by its id at each call, so tests can go on using it after a Restart.
    InAppsController::Offer Offer(const char* id) { return InAppsController::Current()->GetOffer(id); }
    void Begin(const char* id) {
        // Whether it started is not checked here, because some tests begin an offer that must
        // refuse. They look at IsActive afterwards.
        Offer(id)->TryStart(Now());
        Pass(1);
    }
    void ClaimQuests(int count) {
        // Which quest it is does not matter, so the predicate accepts whichever comes. No quest is
        // really finished: the message is published as often as asked, and listeners count it each
        // time.
        const auto any = QuestsController::Current()->Quests().GetQuest([](const Quest&) { return true; });
        for (int i = 0; i < count; ++i) Message::Publish(QuestClaimedMessage{any});
    }
    static int Gems() { return Data(Currency::Gems)->Amount()->AsInt(); }
    static BigNumber Amount(Currency currency) { return Data(currency)->Amount(); }
    bool IsOpen(UiElementType type) { return ui.IsShowing(type); }
    void LetSomebodyWork(RefContext where = Places::Module_Resource_1) {
        auto& hall = dynamic_cast<WorkModuleController&>(Module(where));
        hall.SetLevel(1);
        // ASSERT leaves just this helper when it fails, not the test that called it; the failure
        // is recorded all the same.
        ASSERT_TRUE(AgentsController::Current()->TryToAssignTo(hall));
    }
};

// ---- offers ----

TEST_F(OffersTest, TheDayOfArrivalBelongsToTheTown) {
    Give(Currency::Gems, 100);
    // Plays through three occasions for an offer, a claimed quest, an empty purse and a full one,
    // and then counts what is running: lists by their length, piggy bank and gems bonus as one
    // each.
    const auto play = [this] {
        ClaimQuests(1);
        Data(Currency::Gems)->TrySpend(Gems(), {});
        Give(Currency::Gems, 100);
        const auto& offers = *InAppsController::Current();
        return offers.StoreOffers().Count() + offers.CarouselOffers().Count() +
               (StashVirodaController::Current()->CurrentOffer() != nullptr) +
               (GemsBonusOfferController::Get()->CurrentOffer().Get() != nullptr);
    };
    Module(Places::Module_Main).SetLevel(1);
    EXPECT_EQ(play(), 0);
    Module(Places::Module_Main).SetLevel(3);
    EXPECT_GT(play(), 0);
}

TEST_F(OffersTest, AnOfferWaitsForAQuietMomentAndIsBoughtOnce) {
    Open(Screens::Quests);
    Begin("pack_first_road");
    EXPECT_FALSE(IsOpen(Screens::InAppOfferPopup)) << "the player is busy";
    ui.HideUiElement(Screens::Quests);
    // Three seconds of quiet are too few and the four after them complete the wait, so the popup
    // comes somewhere between the third and the seventh second.
    Pass(3);
    EXPECT_FALSE(IsOpen(Screens::InAppOfferPopup)) << "he has hardly seen his town";
    Pass(4);
    ASSERT_TRUE(IsOpen(Screens::InAppOfferPopup));
    EXPECT_TRUE(CanRead("$1.99"));

    const int gems = Gems();
    Tap("purchaseButton");
    Pass(3);
    EXPECT_EQ(Gems() - gems, 300);
    EXPECT_FALSE(IsOpen(Screens::InAppOfferPopup));
    EXPECT_TRUE(InAppsController::Current()->CarouselOffers().IsEmpty());
    EXPECT_TRUE(IsTold("offer_inapped"));
    // That it was bought must survive loading: beginning it again leaves it inactive.
    Restart();
    Begin("pack_first_road");
    EXPECT_FALSE(Offer("pack_first_road")->IsActive());
    EXPECT_TRUE(Offer("pack_first_road")->EverPurchased());
}

TEST_F(OffersTest, TheSameOfferDoesNotComeTwiceInARow) {
    // Waits longer than the quiet time that a popup needs, notes whether one came, and closes it,
    // so that the next round starts with a free screen.
    const auto comes = [this] {
        Pass(10);
        const bool isOpen = IsOpen(Screens::InAppOfferPopup);
        ui.HideUiElement(Screens::InAppOfferPopup);
        Pass(1);
        return isOpen;
    };
    Begin("pack_first_road");
    EXPECT_TRUE(comes());
    Restart();
    EXPECT_FALSE(comes());
    Restart();
    // A second pack is shown in between. After that the next load may show a popup again, which
    // the load just before did not.
    Begin("pack_guitarist");
    EXPECT_TRUE(comes());
    Restart();
    EXPECT_TRUE(comes()) << "another one was seen since";
}

TEST_F(OffersTest, TheCarouselOpensAtTheChosenOfferAndPagesThroughTheOthers) {
    for (const char* id : {"pack_first_road", "pack_nitro", "pack_losers"}) Begin(id);
    Open(Screens::OfferCarousel, Offer("pack_first_road"), {.force = true});  // the last one to end
    // All pages exist side by side, so the one being looked at is found by its place: its centre
    // lies within the visible frame. If none does, the empty string makes the comparison fail. The
    // return type is written out because the two returns would not agree on one.
    const auto seen = [this]() -> std::string {
        const Rect view = Find("offersLayout pages")->Rect()->WorldRect();
        for (auto* page : Find("offersLayout pages")->GetAllHereAndBelow<InAppOfferPanel>()) {
            if (view.Contains(page->Owner().Rect()->WorldRect().Center()))
                return page->Context().Get<IOfferInstance>()->ID();
        }
        return {};
    };
    EXPECT_EQ(seen(), "pack_first_road");
    Tap("backArrow");
    Pass(1);
    EXPECT_EQ(seen(), "pack_nitro");
}

TEST_F(OffersTest, AnOfferThatEndedWhileItsPopupWaitedIsNotShown) {
    Open(Screens::Quests);
    Begin("pack_first_road");
    // 49 hours are more than this pack lasts, and the quest window has kept its popup waiting all
    // that time.
    Later(49);
    ui.HideUiElement(Screens::Quests);
    // The same seven seconds that bring the popup of a running offer, so its absence is not due to
    // impatience.
    Pass(7);
    EXPECT_FALSE(IsOpen(Screens::InAppOfferPopup));
    EXPECT_TRUE(Offer("pack_first_road")->EverFinished());
}

TEST_F(OffersTest, OneThatRanOutWhileTheGameWasClosedIsOver) {
    Begin("pack_doctor");
    const DateTime end = Offer("pack_doctor")->Timer()->FinishTime();
    // Saved by hand before the sleep, so that the loaded game knows the offer as running and has
    // to find out itself that it has ended. Sleep takes seconds: 100 hours here.
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    host.Sleep(100 * 3600);
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
    EXPECT_TRUE(Offer("pack_doctor")->EverFinished());
    EXPECT_FALSE(Offer("pack_doctor")->EverPurchased());
    // The end stays the planned one and is not moved to the moment when the game noticed it.
    EXPECT_EQ(Offer("pack_doctor")->FinishTime(), end);
    EXPECT_TRUE(InAppsController::Current()->StoreOffers().IsEmpty());
}

TEST_F(OffersTest, APackWithAHeroWhoHasJoinedBringsHisShards) {
    CharacterCard& doctor = *ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::GasDoctor);
    // Lets the hero join before the pack is bought, so that the pack cannot bring him a second
    // time and gives shards in his place.
    doctor.StarLevelUp();
    Begin("pack_doctor");
    EXPECT_TRUE(Offer("pack_doctor")->IsActive());
    const int shards = doctor.Shards();
    Buy("pack_doctor");
    EXPECT_GT(doctor.Shards(), shards);
}
TEST_F(OffersTest, WhoComesWithAPackWasBought) {
    Begin("pack_doctor");
    Buy("pack_doctor");
    EXPECT_TRUE(ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::GasDoctor)->IsUnlocked());
    EXPECT_TRUE(Offer("pack_doctor")->EverPurchased());
}

TEST_F(OffersTest, SomeOffersOnlyWaitInTheirPlaces) {
    Begin("pack_builders");
    Pass(20);
    // The pack runs and is for sale in the store; what is missing is the popup, although twenty
    // seconds have passed.
    EXPECT_TRUE(InAppsController::Current()->StoreOffers().Contains(Offer("pack_builders")));
    EXPECT_FALSE(IsOpen(Screens::InAppOfferPopup));
    // The counter-check: another pack begun under the same conditions does open by itself.
    Begin("pack_first_road");
    Pass(20);
    EXPECT_TRUE(CanRead("$1.99")) << "the player was free all the time";
}

TEST_F(OffersTest, WhoLetsTheFirstPackGoFindsItOnceMore) {
    Begin("pack_first_road");
    const auto comeBack = [this](int hours) {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        host.Sleep(hours * 3600);
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(20);
    };
    // After 50 hours the first pack is gone, but its successor does not come at once. It is there
    // after 20 more, 70 in all.
    comeBack(50);
    EXPECT_FALSE(Offer("pack_suitcase")->IsActive());
    comeBack(20);
    EXPECT_TRUE(Offer("pack_suitcase")->IsActive());
}

TEST_F(OffersTest, ARepeatedOfferIsSoldOutUntilItsNextPeriod) {
    SetTime(DateTime(2025, 3, 15, 10, 30));
    Begin("pack_month");
    // The time left is counted in whole hours from the start: from the 15th at 10:30 that is 16
    // days and 13 hours, or 397 hours, which ends at 23:30. The half hour up to midnight is
    // dropped.
    EXPECT_EQ(Offer("pack_month")->FinishTime(), DateTime(2025, 3, 31, 23, 30));
    Buy("pack_month");
    EXPECT_FALSE(InAppsController::Current()->StoreOffers().Contains(Offer("pack_month")));
    // The March period ended at 23:30 and April has not begun. The offer starts anew here with one
    // piece for sale, and its end must still lie ahead although less than a whole hour of the
    // month is left.
    SetTime(DateTime(2025, 3, 31, 23, 45));  // less than an hour before the day that ends it
    Restart();
    EXPECT_EQ(Offer("pack_month")->LimitLeft(), 1);
    EXPECT_TRUE(InAppsController::Current()->StoreOffers().Contains(Offer("pack_month")));
    EXPECT_GT(Offer("pack_month")->FinishTime(), Now());
    Buy("pack_month");
    Restart();
    // Two hours into April nothing is left, because the piece sold at 23:45 counts for the new
    // period. Otherwise one could buy twice within a few hours.
    SetTime(DateTime(2025, 4, 1, 2));
    Pass(2);
    EXPECT_EQ(Offer("pack_month")->LimitLeft(), 0) << "that was April's";
}

TEST_F(OffersTest, OneThatIsSoldOutIsNotShownUntilItsNextPeriodBegins) {
    Begin("pack_nitro");
    ui.HideUiElement(Screens::InAppOfferPopup);
    // The pack may be bought twice in a period, so two purchases bring the limit to 0.
    Buy("pack_nitro");
    Buy("pack_nitro");
    ASSERT_EQ(Offer("pack_nitro")->LimitLeft(), 0);
    Later(5);
    // This message is what normally calls the pack. While it is sold out, the call must neither
    // start it nor open its popup.
    Message::Publish(NotEnoughNitroMessage{});
    Pass(2);
    EXPECT_FALSE(IsOpen(Screens::InAppOfferPopup));
    EXPECT_FALSE(Offer("pack_nitro")->IsActive());

    // 29 hours after the purchases the same call works again, with the full limit of two.
    Later(24);
    Message::Publish(NotEnoughNitroMessage{});
    Pass(2);
    EXPECT_TRUE(Offer("pack_nitro")->IsActive());
    EXPECT_EQ(Offer("pack_nitro")->LimitLeft(), 2);
}

TEST_F(OffersTest, OffersEndOnTheDayThatDesignersMean) {
    struct Case {
        const char* written;
        DateTime now;
        int hours;
    };
    // The reader chooses the concrete class by the field named class and fills a shared pointer,
    // so the text is wrapped in a small type with a single field of that kind.
    auto make = [](const std::string& written) {
        struct Holder {
            std::shared_ptr<OfferCompletion> completion;
            void Describe(Fields& fields) { FIELDS(completion); }
        };
        return FromJson<Holder>(Json::Parse("{completion: " + written + "}")).completion;
    };
    for (const Case& each : {
             // The 29th of February becomes the 28th in 2025, and the 31st becomes the 30th in
             // April. Half an hour before the day still counts as 1 and not 0. From Monday 15:40
             // to Wednesday are 32 hours and 20 minutes, rounded up to 33. On the Wednesday itself
             // the next one is meant: 158 hours and 50 minutes, so 159.
             Case{"{class: 'DateCompletion', month: 3, day: 1}", DateTime(2025, 2, 28, 12), 12},
             Case{"{class: 'DateCompletion', month: 2, day: 29}", DateTime(2025, 2, 27), 24},
             Case{"{class: 'DayInMonthCompletion', day: 1}", DateTime(2025, 2, 15), 14 * 24},
             Case{"{class: 'DayInMonthCompletion', day: 31}", DateTime(2025, 4, 29), 24},
             Case{"{class: 'DayInMonthCompletion', day: 1}", DateTime(2025, 12, 31, 23, 30), 1},
             Case{"{class: 'DayOfWeekCompletion', day: 3}", DateTime(2025, 3, 3, 15, 40), 33},
             Case{"{class: 'DayOfWeekCompletion', day: 3}", DateTime(2025, 3, 5, 9, 10), 159},
         }) {
        std::string written = each.written;
        // Single quotes keep the table readable; the parser gets double ones.
        std::ranges::replace(written, '\'', '"');
        SetTime(each.now);
        EXPECT_EQ(make(written)->GetDurationInHours(), each.hours) << each.written;
    }
}

TEST_F(OffersTest, ConditionsCountDaysAndMoney) {
    // Takes its text by value, since the quotes are replaced in place before it is parsed.
    auto isTrue = [](std::string written) {
        std::ranges::replace(written, '\'', '"');
        struct Holder {
            std::shared_ptr<OfferTriggerCondition> condition;
            void Describe(Fields& fields) { FIELDS(condition); }
        };
        return FromJson<Holder>(Json::Parse("{condition: " + written + "}")).condition->IsTrue();
    };
    EXPECT_FALSE(isTrue("{class: 'offers.InAppPaidDaysAgoCondition', compare: 2, daysAgo: 0}"))
        << "nothing was ever paid";
    EXPECT_TRUE(isTrue("{class: 'offers.PlayerHasPaidRangeCondition', payRange: 0}"));
    // Late in the evening on purpose: at 01:00 on the 2nd only 50 hours have gone by, but the date
    // has changed three times.
    SetTime(DateTime(2025, 3, 30, 23));
    Buy("gems_pouch");
    SetTime(DateTime(2025, 4, 2, 1));
    EXPECT_TRUE(isTrue("{class: 'offers.InAppPaidDaysAgoCondition', compare: 5, daysAgo: 3}"));
    EXPECT_TRUE(isTrue("{class: 'offers.PlayerHasPaidRangeCondition', payRange: 1}")) << "499 cents";
    // Both ranges run across the turn of the year, so their start is later in the calendar than
    // their end. The 2nd of April lies within the one up to the 10th of April, and outside the one
    // that ends on the 10th of January.
    EXPECT_TRUE(
        isTrue("{class: 'offers.ScheduleCondition', startDate: {day: 20, month: 12}, finalDate: {day: 10, month: 4}}"));
    EXPECT_FALSE(
        isTrue("{class: 'offers.ScheduleCondition', startDate: {day: 20, month: 12}, finalDate: {day: 10, month: 1}}"));
    // The condition counts cities from 1, so its number 2 is the city with index 1 in which the
    // fixture lives.
    const char* isInLaterCity = "{class: 'offers.TargetCityCondition', centerNumber: 2, passAfter: true}";
    EXPECT_TRUE(isTrue(isInLaterCity));
    // Each pair is judged on the 2nd of April 2025, after one purchase of 4.99. The average is
    // therefore above 4 and below 500. In a range of days the first one is not included: on the
    // 2nd, 1 to 3 holds and 2 to 3 does not.
    const struct {
        const char *yes, *no;
    } all[] = {
        {"class: 'offers.CompareDateCondition', date: {day: 1, month: 4, year: 2025}",
         "class: 'offers.CompareDateCondition', date: {day: 3, month: 4, year: 2025}"},
        {"class: 'offers.CompareDateCondition', compareType: 'Equals', date: {day: 2, month: 4, year: 2025}",
         "class: 'offers.CompareDateCondition', compareType: 'Equals', date: {day: 2, month: 4, year: 2024}"},
        {"class: 'offers.CompareDayInMonthCondition', compareType: 'Range', startDay: 1, finishDay: 3",
         "class: 'offers.CompareDayInMonthCondition', compareType: 'Range', startDay: 2, finishDay: 3"},
        {"class: 'offers.InAppPurchasesCountCondition', value: 1",
         "class: 'offers.InAppPurchasesCountCondition', value: 2"},
        {"class: 'offers.InAppAveragePerPurchaseCondition', value: 4",
         "class: 'offers.InAppAveragePerPurchaseCondition', value: 500"},
        {"class: 'offers.ResourceCompareCondition', value: 1000000",
         "class: 'offers.ResourceCompareCondition', value: 1"},
        {"class: 'offers.HeroStatsCompareCondition', cardID: 'Cook', value: 0",
         "class: 'offers.HeroStatsCompareCondition', cardID: 'Cook', value: 99"},
        {"class: 'offers.CurrentBattleMissionCondition', stage: 0",
         "class: 'offers.CurrentBattleMissionCondition', stage: 50"},
        {"class: 'offers.PlayerDoesntHaveOffersCondition', offerLink: 'pack_nitro'",
         "class: 'offers.ScenarioPassedCondition', scenario: 'C3_EventCliked'"},
        {"class: 'offers.GroupCondition'", "class: 'offers.OfferResultCondition', limitedOffer: 'pack_nitro'"},
    };
    for (const auto& [yes, no] : all) {
        EXPECT_TRUE(isTrue("{" + std::string(yes) + "}")) << yes;
        EXPECT_FALSE(isTrue("{" + std::string(no) + "}")) << no;
    }
    // Both parts must hold: the 2nd of April 2025 is a Wednesday, day 3, and the city is the
    // second one.
    EXPECT_TRUE(
        isTrue("{class: 'offers.GroupCondition', conditions: [{class: 'offers.DayOfWeekCondition', day: 3}, "
               "{class: 'offers.TargetCityCondition', centerNumber: 2}]}"));
    // The condition goes by the city where the player is now, not by the farthest one he has
    // reached.
    VirodaMode::Get()->LoadCenter(0);
    Pass(10);
    EXPECT_FALSE(isTrue(isInLaterCity)) << "on a visit";
}

// What they call for is there at once, and nothing else calls.
TEST_F(OffersTest, TriggersTellOfWhatHappens) {
    const auto& cards = *ServicesRegistry::Get<ICardCollection>();
    CharacterCard &cook = *cards.GetCard(Heroes::Cook), &sergeant = *cards.GetCard(Heroes::Policegirl);
    // The trigger goes by the closing of a module's window, so the window is opened and hidden
    // again at once.
    const auto seen = [this](RefContext place) {
        Open(Screens::ModuleScreen_Built, &Module(place), {.force = true});
        ui.HideUiElement(Screens::ModuleScreen_Built);
        Pass(1);
    };
    // Gems to spend and two buildings to look at are prepared first, because the actions in the
    // table rely on them.
    Give(Currency::Gems, 100);
    Module(Places::Module_Canteen).SetLevel(1);
    Module(Places::Module_Resource_1).SetLevel(1);
    // Each entry pairs a trigger with a similar action that must leave it silent and with the one
    // that must call it exactly once. For the interval the numbers add up: a delay of 2 and an
    // interval of 5 make 7, so 6 seconds bring no call and 8 bring one.
    const struct {
        std::string trigger;
        std::function<void()> other, now;
    } all[] = {
        {"{class: 'offers.CurrencyUsedTrigger', currency: 'Gems'}", [] { Give(Currency::Gems, 5); },
         [] { Data(Currency::Gems)->TrySpend(5, {}); }},
        {"{class: 'offers.HeroStatsTrigger', cardID: 'Cook', minLevel: 0, maxShards: 100000, starLevel: " +
             std::to_string(cook.StarLevel()) + "}",
         [&] { Message::Publish(LevelUpMessage{&sergeant}); }, [&] { Message::Publish(LevelUpMessage{&cook}); }},
        {"{class: 'offers.ModuleScreenWithHeroClosedTrigger', cards: ['Cook']}",
         [&] { seen(Places::Module_Resource_1); }, [&] { seen(Places::Module_Canteen); }},
        {"{class: 'offers.NotEnoughStarLevelResourceTrigger'}", [] { Message::Publish(NotEnoughNitroMessage{}); },
         [] { Message::Publish(NotEnoughStarLevelResourceMessage{}); }},
        {"{class: 'offers.ScenarioCompleteTrigger', scenario: 'C3_EventCliked'}",
         [] { Message::Publish(ScenarioCompletedMessage{ScenarioInfo::OneShot(Tutorials::C1_Main), {}}); },
         [] {
             // The scenario is read from its name, in the same spelling as in the trigger's text
             // above.
             AuxiliaryTutorialType type{};
             FromJson(Json::Parse("\"C3_EventCliked\""), type);
             Message::Publish(ScenarioCompletedMessage{ScenarioInfo::OneShot(type), {}});
         }},
        {"{class: 'offers.EventStartTimerTrigger', eventID: 'Bullet'}",
         [] { Message::Publish(EventStartTimerMessage{EventID::Ranch}); },
         [] { Message::Publish(EventStartTimerMessage{EventID::Bullet}); }},
        {"{class: 'offers.MainModuleTrigger', value: false}", [] { Message::Publish(MainModuleAnalyticMessage(true)); },
         [] { Message::Publish(MainModuleAnalyticMessage(false)); }},
        {"{class: 'offers.PhaseFinishedTrigger', useConditions: true, conditions: [{class: "
         "'offers.MainModuleCondition'}]}",
         [] { Message::Publish(PhaseFinishedMessage{PhaseType::Sleep}); },
         [] {
             // Switched on before the message goes out, because the condition attached to this
             // trigger asks about the main module when the phase ends.
             MainModuleController::Current()->SetActive(true);
             Message::Publish(PhaseFinishedMessage{PhaseType::Work});
         }},
        {"{class: 'offers.IntervalAutoTrigger', value: 5, delay: 2}", [this] { Pass(6); }, [this] { Pass(8); }},
        {"{class: 'offers.TimeSkipBoughtAtMiniStoreTrigger'}",
         [] { Message::Publish(TimeSkipAnalyticMessage("used", 60, "")); },
         [] { Message::Publish(TimeSkipBoughtAtMiniStoreMessage{}); }},
        {"{class: 'offers.TimeSkipUsedTrigger'}", [] { Message::Publish(TimeSkipAnalyticMessage("shown", 60, "")); },
         [] { Message::Publish(TimeSkipAnalyticMessage("used", 60, "")); }},
    };
    // Builds a fresh trigger for each count and listens just while the action runs. The lifetime
    // ends with the function, and before the trigger does, so no subscription is left to count for
    // the next case.
    const auto calls = [](std::string written, const std::function<void()>& action) {
        std::ranges::replace(written, '\'', '"');
        const auto trigger = FromJson<ComplexTrigger>(Json::Parse("{triggers: [" + written + "]}"));
        int count = 0;
        Lifetime life;
        trigger.Trigger().Subscribe(life, [&count] { ++count; });
        action();
        return count;
    };
    for (const auto& one : all) {
        EXPECT_EQ(calls(one.trigger, one.other), 0) << one.trigger;
        EXPECT_EQ(calls(one.trigger, one.now), 1) << one.trigger;
    }

    // With nothing happening, a group is decided by its members: one that is still pending keeps
    // it silent, while an empty group calls at once.
    EXPECT_EQ(calls("{class: 'offers.GroupTrigger', triggers: [{class: 'offers.InGameTrigger'}]}", [] {}), 0)
        << "it waits for all of them to be over";
    EXPECT_EQ(calls("{class: 'offers.GroupTrigger'}", [] {}), 1);
    // No test city has the number 9, so this condition fails. It makes the difference between the
    // two lines below visible: it blocks the call when conditions are switched on and is ignored
    // when they are not.
    const std::string never = "conditions: [{class: 'offers.TargetCityCondition', centerNumber: 9}]}";
    EXPECT_EQ(calls("{class: 'offers.GroupTrigger', useConditions: true, " + never, [] {}), 0);
    EXPECT_EQ(calls("{class: 'offers.GroupTrigger', " + never, [] {}), 1) << "they are not in use";

    // In the foundry the hero's level opens places to work.
    Visit(2);
    Module(Places::Module_Resource_1).SetLevel(6);
    for (int i = 0; i < 30; ++i) Module(Places::Module_Resource_1).Property0()->Upgrade();  // which brings a third kiln
    Pass(1);
    Module(Places::Module_Canteen).SetLevel(1);
    const char* locked = "{class: 'offers.ModuleLockedSlotTrigger', cards: ['Cook', 'Welder']}";
    // The canteen is looked at first as the counterpart: the same trigger stays silent there and
    // calls for the building with the third kiln.
    EXPECT_EQ(calls(locked, [&] { seen(Places::Module_Canteen); }), 0);
    EXPECT_EQ(calls(locked, [&] { seen(Places::Module_Resource_1); }), 1);
}

TEST_F(OffersTest, ALevelCallsAtEachLoadThatFindsIt) {
    struct Holder {
        std::shared_ptr<OfferTrigger> trigger;
        void Describe(Fields& fields) { FIELDS(trigger); }
    };
    const auto holder = FromJson<Holder>(Json::Parse(
        R"({trigger: {class: "offers.ModuleLevelTrigger", requiredBuiltModule: "Module_Main", targetLevel: 4}})"));
    // The pack's own triggers are replaced in its configuration. That is done once before the
    // loop, and the change has to outlast the restarts in it.
    Offer("pack_builders")->Config().triggers.triggers = {holder.trigger};
    // Level 4 comes twice on purpose: the second time nothing has grown, and loading alone must
    // call again. The levels below and above it must not.
    for (const int level : {3, 4, 4, 5}) {
        Module(Places::Module_Main).SetLevel(level);
        Restart();
        EXPECT_EQ(Offer("pack_builders")->IsActive(), level == 4) << level;
        // Lets the pack run out before the next round. Otherwise the second 4 would prove nothing,
        // and at 5 it might still be running.
        Later(13);
    }
}

// ---- chains ----

TEST_F(OffersTest, HungerCallsOnceEachTimeItComes) {
    const auto feed = [this](float value) {
        for (const auto& agent : AgentsController::Current()->Agents()) agent->Stat(StatType::Food).Set(value);
        Pass(1);
    };
    // Everybody starts well above 50, so that subscribing does not already find them hungry.
    feed(90);
    struct Holder {
        std::shared_ptr<OfferTrigger> trigger;
        void Describe(Fields& fields) { FIELDS(trigger); }
    };
    const auto holder = FromJson<Holder>(
        Json::Parse(R"({trigger: {class: "offers.AgentsStatTrigger", stat: "Food", amount: 50, compare: "Less"}})"));
    Lifetime following;
    int times = 0;
    holder.trigger->Trigger().Subscribe(following, [&times] { ++times; });
    EXPECT_EQ(times, 0);
    // 40 falls below 50 and calls; 30 is the same hunger and does not; 60 ends it; 45 is a new one
    // and calls again. That makes two.
    for (float food : {40, 30, 60, 45}) feed(food);
    EXPECT_EQ(times, 2);
}

TEST_F(OffersTest, EachLaterCityHasAChainThatOpensOnce) {
    // Gives the name of the running chain, or an empty string if there is none, so that both cases
    // can be compared in the same way.
    const auto running = [] {
        const auto chain = ChainOfOffersController::Current()->MainOfferScope()->activeOffer.Get();
        return chain ? chain->Config().Name() : "";
    };
    for (const auto& [city, chain] : {std::pair{1, "HarbourLine"}, {2, "FurnaceLine"}, {3, "AntennaLine"}}) {
        Visit(city);
        EXPECT_EQ(running(), "") << "on the first day";
        // The chain needs a town that has come some way: main module at 5 and the truck improved
        // twice. It is then found running after the next load.
        Module(Places::Module_Main).SetLevel(5);
        Give(Currency::Gears, 1000);
        for (int i = 0; i < 2; ++i) ASSERT_TRUE(CenterTravelTruckController::Current()->TryUpgrade());
        Restart();
        EXPECT_EQ(running(), chain);
        // After 73 hours the chain is over, and a further load with the same town must not begin
        // it again.
        Later(73);
        Restart();
        EXPECT_EQ(running(), "");
    }
}

TEST_F(OffersTest, AChainIsBoughtBlockByBlock) {
    auto& scope = *ChainOfOffersController::Current()->MainOfferScope();
    ASSERT_TRUE(scope.Instances()[0]->TryStart());
    EXPECT_FALSE(scope.Instances()[1]->TryStart()) << "one at a time";
    // The same quiet time as for other popups, after which the chain opens its own.
    Pass(7);
    ASSERT_TRUE(IsOpen(Screens::ChainOfOffersPopup)) << "by itself, the first time";
    const int gems = Gems();
    Tap("freeButton");
    EXPECT_EQ(Gems() - gems, 15);
    Tap("freeButton");
    // The second tap hit a button that was already leaving, so the free block was taken once and
    // the index stands at 1, not 2.
    EXPECT_EQ(scope.activeOffer->get()->CurrentBlockIndex(), 1) << "it is on its way out";
    Pass(3);
    // A block for a video takes two taps, one before and one after the forty seconds. Then the
    // index moves on to 2.
    Tap("adsButton");
    Pass(40);
    Tap("adsButton");
    EXPECT_EQ(scope.activeOffer->get()->CurrentBlockIndex(), 2);
    Pass(3);
    Tap("purchaseButton");
    Pass(2);
    // 15 from the free block and 120 from the paid one; the block with the video added no gems.
    EXPECT_EQ(Gems() - gems, 135);
    EXPECT_EQ(Text("progressText"), "1/3");
    EXPECT_TRUE(IsTold("chain_offer_bought"));

    // What the chain itself gives is announced first, and then seen.
    const int all = scope.activeOffer->get()->Config().NumberOfAdditionalRewards();
    while (scope.activeOffer->get()->AdditionalRewardProgress() < all) scope.activeOffer->get()->TryBuy();
    Pass(2);
    EXPECT_TRUE(ui.IsShowing<ChainOfOffersRewardPopup>());
    EXPECT_FALSE(IsOpen(Screens::ChestOpenScreen));
    Tap("close");
    Pass(2);
    EXPECT_TRUE(IsOpen(Screens::ChestOpenScreen));
}

TEST_F(OffersTest, OneProductMayStandForTwoStepsOfAChain) {
    const auto chain = ChainOfOffersController::Current()->MainOfferScope()->Instances()[0];
    auto& blocks = const_cast<ChainOfOffersConfig&>(chain->Config()).rewards;
    // Blocks 2 and 6 now share one product, so the name of the product alone no longer tells which
    // step was paid. The chain is reset afterwards and starts with the changed blocks.
    blocks[6].price = blocks[2].price;
    chain->Reset();
    chain->TryStart();
    struct Case {
        int at, gems, next;
    };
    // At 2 and at 6 the product fits the current block, which pays and moves on. At 4 it fits
    // neither: the payment is honoured with the 120 gems of block 2, which lies behind, and the
    // chain stays at 4.
    for (const Case& each : {Case{2, 120, 3}, Case{4, 120, 4} /* paid late */, Case{6, 500, 7}}) {
        while (chain->CurrentBlockIndex() < each.at) chain->TryBuy();
        const int gems = Gems();
        InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct("harbour_line_1"));
        Pass(5);
        EXPECT_EQ(Gems() - gems, each.gems) << each.at;
        EXPECT_EQ(chain->CurrentBlockIndex(), each.next);
    }
}

TEST_F(OffersTest, AChainThatIsPaidLateDoesNotEndTheNextOne) {
    auto& scope = *ChainOfOffersController::Current()->MainOfferScope();
    const auto first = scope.Instances()[0], second = scope.Instances()[1];
    first->TryStart();
    // Goes past block 6, whose product is paid once more below, so that the late payment meets a
    // block that has been taken already.
    for (int block = 0; block < 7; ++block) first->TryBuy();
    Pass();
    // Holds the store's answer to the next purchase back for 200 seconds. Moving the date does not
    // use up this time; the Pass of 210 below does.
    host.outside.store.buying.Next(std::nullopt, 200);
    InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct("harbour_line_2"));
    Later(73);
    ASSERT_FALSE(first->IsActive());
    ASSERT_TRUE(second->TryStart());
    const int gems = Gems();
    Pass(210);
    EXPECT_EQ(Gems() - gems, 500) << "that block, though it was bought before";
    // The money belonged to the first chain, so the second one must neither end nor lose its place
    // as the active one.
    EXPECT_EQ(scope.activeOffer.Get(), second);
}

TEST_F(OffersTest, WhoPaysAsTheChainRunsOutGetsWhatStandsFreeBehindItOnce) {
    // A function instead of a pointer, because the game is loaded again several times below and
    // the chain has to be fetched anew.
    const auto chain = [] { return ChainOfOffersController::Current()->MainOfferScope()->Instances()[0]; };
    chain()->TryStart();
    while (chain()->CurrentBlockIndex() < 6) chain()->TryBuy();
    Pass();
    const int gems = Gems();
    const BigNumber keys = Amount(Currency::KeyChestEpic);
    // The answer comes a minute later. By then the chain has run out and the game has been loaded
    // again, so the payment has to find its block in a chain that is no longer active.
    host.outside.store.buying.Next(std::nullopt, 60);
    InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct("harbour_line_2"));
    Later(73);
    Restart();
    EXPECT_FALSE(chain()->IsActive());
    // Nothing may be given before the money has arrived, not even the free key that stands behind
    // the paid block.
    EXPECT_EQ(Amount(Currency::KeyChestEpic), keys);
    Pass(60);
    // The second round comes after another load: gems and key must still be there once, and not be
    // paid out again.
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(Gems() - gems, 500);
        EXPECT_EQ(Amount(Currency::KeyChestEpic), keys + 1);
        Restart();
    }
}

TEST_F(OffersTest, WhatComesOnceAMonthIsSoldOnceAMonth) {
    SetTime(DateTime(2025, 3, 10, 10, 30));
    Begin("pack_month");
    Buy("pack_month");
    const auto left = [this] { return Offer("pack_month")->LimitLeft(); };
    EXPECT_EQ(left(), 0);
    // Two hours before the month ends it is still sold out, and two hours into April one piece is
    // for sale.
    SetTime(DateTime(2025, 3, 31, 22));
    Pass(2);
    EXPECT_EQ(left(), 0);
    SetTime(DateTime(2025, 4, 1, 2));
    Pass(2);
    EXPECT_EQ(left(), 1);
    Buy("pack_month");
    SetTime(DateTime(2025, 4, 30, 22));
    Pass(2);
    EXPECT_EQ(left(), 0);
    // The whole of May goes by in his absence. The offer must not catch up on it, but run to the
    // end of the month in which he returns.
    ComeBackAt(DateTime(2025, 6, 12, 9));
    EXPECT_EQ(Offer("pack_month")->FinishTime().Date(), DateTime(2025, 6, 30));
}

// ---- the piggy bank ----

TEST_F(OffersTest, APiggyBankThatHoldsMoreThanItMayEndsAllTheSame) {
    // The first message only starts the piggy bank and each later one puts in 20, so 19 x 20 = 380
    // are in it.
    ClaimQuests(20);
    auto* piggy = const_cast<StashVirodaConfig*>(StashVirodaController::Current()->CurrentOffer());
    ASSERT_TRUE(piggy);
    // Lowered after it was filled, so 380 stand against a maximum of 100. The object is shared
    // configuration, and the cast serves to change it in place.
    piggy->maxThresholdForPurchase = 100;  // as after an update
    Restart();
    ASSERT_TRUE(StashVirodaController::Current()->CurrentOffer());
    // The length is in hours, and a tenth of an hour more takes it safely past the end.
    Later(piggy->durationTimeInHours + 0.1);
    Pass(2);
    EXPECT_FALSE(StashVirodaController::Current()->CurrentOffer());
}

TEST_F(OffersTest, ThePiggyBankIsSoldWithAllThatIsInIt) {
    ClaimQuests(1);
    auto& stash = *StashVirodaController::Current();
    ASSERT_TRUE(stash.CurrentOffer());
    // 14 more at 20 each make the 280 that the popup shows; the first quest merely began the
    // offer.
    ClaimQuests(14);
    Pass(7);
    ASSERT_TRUE(IsOpen(Screens::StashVirodaPopup)) << "by itself, once it is worth a look";
    EXPECT_EQ(Text("currentAmount"), "280");
    Tap("purchaseButton");
    Pass(2);
    // The tap on the price changed nothing: neither was the content handed out nor was the bank
    // emptied.
    EXPECT_EQ(stash.AmountOfResources(), 280) << "not yet for sale";
    // 280 and another 600 would be 880, but the bank holds no more than 600.
    ClaimQuests(30);
    EXPECT_EQ(stash.AmountOfResources(), 600);
    Pass();
    const int gems = Gems();
    Tap("purchaseButton");
    Pass(2);
    EXPECT_EQ(Gems() - gems, 600);
    EXPECT_FALSE(stash.CurrentOffer());
}

TEST_F(OffersTest, QuestsOfACompletedCityFeedNoPiggyBank) {
    // One quest to begin it and two that pay in: 40.
    ClaimQuests(3);
    const int home = ICenter::Current()->Index();
    // The visit to the first city comes first and leaves the 40 as they are; back at home the next
    // quest brings 60. So the message itself is not enough, and the city in which it is claimed
    // decides.
    for (const auto& [city, amount] : {std::pair(0, 40), std::pair(home, 60)}) {
        VirodaMode::Get()->LoadCenter(city);
        Pass(10);
        ClaimQuests(1);
        EXPECT_EQ(StashVirodaController::Current()->AmountOfResources(), amount) << city;
    }
}

TEST_F(OffersTest, WhoPaysForAFullPiggyBankInItsLastMinuteGetsIt) {
    ClaimQuests(40);
    auto& stash = *StashVirodaController::Current();
    // The store answers after 30 seconds, while the date moves just past the 72 hours that the
    // bank lasts. It must hold its 600 until the payment is settled.
    host.outside.store.buying.Next(std::nullopt, 30);
    InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct("quest_piggy"));
    const int gems = Gems();
    Later(72.001);
    Pass(40);
    EXPECT_EQ(Gems() - gems, 600);
    // The bank has to count as finished as well, and not remain open because its end came during a
    // payment.
    EXPECT_TRUE(stash.OfferIsComplete(*Assets::Get().Find<StashVirodaConfig>("QuestPiggy"), true));
}

TEST_F(OffersTest, AnEmptyPiggyBankTakesNoMoney) {
    ClaimQuests(40);
    Later(73);
    auto& stash = *StashVirodaController::Current();
    ASSERT_FALSE(stash.CurrentOffer()) << "it did not wait";
    // A new bank needs a pause after the last one; these hours let it pass, so that the next quest
    // can begin one.
    Later(49);
    // One quest begins it and one pays in, so there are 20 gems in it, too few to be sold.
    ClaimQuests(2);
    ASSERT_TRUE(stash.CurrentOffer());
    const int gems = Gems();
    Buy("quest_piggy");
    EXPECT_FALSE(InAppStore::Get()->IsPurchaseOpen("quest_piggy"));
    // 20 more quests make 20 + 400 = 420, and now the same purchase goes through.
    ClaimQuests(20);
    Buy("quest_piggy");
    EXPECT_GE(Gems() - gems, 300) << "once it is worth the money";
}

TEST_F(OffersTest, TheStoreOpensOnTheFirstOfferAndListsTheOthers) {
    Begin("pack_month");
    Begin("pack_first_road");
    Open(Screens::Store);
    const auto& store = *ui.GetActiveUiElement<StoreScreen>();
    const auto& offers = InAppsController::Current()->StoreOffers();
    ASSERT_EQ(offers.Count(), 2);
    EXPECT_EQ(Text("title"), offers[0]->Config().title.Localize());
    // The first offer fills the large panel at the top, so the list beside it holds the one that
    // remains and does not repeat the first.
    const auto* others = store.Owner().GetHereOrBelow<InAppOffersCollection>();
    ASSERT_EQ(others->content->Panels().size(), 1);
    EXPECT_EQ(others->content->Panels()[0]->title->Text(), offers[1]->Config().title.Localize());

    // In a wide window it stands beside the shelves, and chests come first there.
    EXPECT_EQ(store.tabs->CurrentSelected(), 0);
    const Vector2 phone = Application::Get().windowSize;
    // In the narrow layout the offers have tab 0 and the chests tab 1; in the wide one the chests
    // move up to 0. Their label is kept to recognise them by.
    const std::string chests = store.tabs->radioButtons[1]->label->Text();
    Application::Get().windowSize = Vector2{1920, 1080};
    Pass(1);
    EXPECT_EQ(store.tabs->radioButtons[0]->label->Text(), ReplaceAll(chests, "\n", " "));
    // Chosen in the wide layout, so that turning back to the narrow one has a place to preserve.
    ui.GetActiveUiElement<StoreScreen>()->ScrollToTab(StoreTab::Gems);
    Application::Get().windowSize = phone;
    Pass(1);
    EXPECT_EQ(store.tabs->radioButtons[1]->label->Text(), chests);
    // The offers come before the tabs of the enumeration, which shifts each of those by one.
    EXPECT_EQ(store.tabs->CurrentSelected(), static_cast<int>(StoreTab::Gems) + 1) << "he stays where he was";
    const auto& shelves = *ui.GetActiveUiElement<StoreScreen>()->Owner().GetHereOrBelow<ScrollView>(true);
    // The selected tab alone does not show where the shelves stand. If scrolling to the gems once
    // more hardly moves them, they were there already.
    const float seen = shelves.NormalizedPosition().y;
    ui.GetActiveUiElement<StoreScreen>()->ScrollToTab(StoreTab::Gems);
    EXPECT_NEAR(seen, shelves.NormalizedPosition().y, 0.01f);
}

// ---- gems ----

TEST_F(OffersTest, APackOfGemsHoldsWhatItSays) {
    const int gems = Gems();
    Open(Screens::Store, StoreTab::Gems);
    EXPECT_TRUE(CanRead("+80 the first time"));
    const auto& tabs = *ui.GetActiveUiElement<StoreScreen>()->tabs;
    EXPECT_EQ(tabs.CurrentSelected(), static_cast<int>(StoreTab::Gems) + 1);
    EXPECT_FALSE(tabs.radioButtons[static_cast<size_t>(StoreTab::Resources) + 1]->Owner().IsActiveSelf())
        << "only events sell those";
    // Started directly, so that the test does not depend on what would call this bonus. While it
    // runs, the pack shows 200 and not its bonus for the first purchase.
    GemsBonusOfferController::Get()->TryStartOffer(*Assets::Get().Find<GemsBonusOfferConfig>("GemsRainbow"), true);
    Pass(1);
    EXPECT_TRUE(CanRead("200")) << "the first purchase has no bonus of its own meanwhile";
    Buy("gems_handful");
    EXPECT_EQ(Gems() - gems, 200);
    // After a day the bonus has ended. The first purchase was made under it and has not used up
    // the pack's own bonus, which is offered again.
    Later(25);
    EXPECT_TRUE(CanRead("+80 the first time"));
    Buy("gems_handful");
    // 200 from before, then the pack's own 80 and the 80 for the first time: 360.
    EXPECT_EQ(Gems() - gems, 360);
    EXPECT_TRUE(IsTold("store_window"));
}

TEST_F(OffersTest, BoxesOfSuppliesAreSoldByTheDozen) {
    // Gives just the difference, so that the balance is exactly 250 whatever the player had.
    Give(Currency::Gems, 250 - Gems());
    Open(Screens::TimeSkipPopup, TimeSkipType::TimeSkip1);
    EXPECT_EQ(Text("amountText"), "1 / 2");
    Tap("plusButton");
    // One tap too many: the number stays at 2, because a third box would cost more than he has.
    Tap("plusButton");
    EXPECT_EQ(Text("amountText"), "2 / 2");
    Tap("buyButton");
    // Two boxes at 90 make 180, which leaves 70. That no longer pays for one, so the window opens
    // at 0 the next time.
    EXPECT_EQ(Gems(), 70);
    EXPECT_EQ(ServicesRegistry::Get<TimeSkipController>()->Count(TimeSkipType::TimeSkip1), 2);
    Open(Screens::TimeSkipPopup, TimeSkipType::TimeSkip1);
    EXPECT_EQ(Text("amountText"), "0");
    Tap("moreGemsButton");
    Tap("storeButton");
    Pass(2);
    EXPECT_TRUE(IsOpen(Screens::Store));
}

TEST_F(OffersTest, WhoBuysBoxesSeesHisGemsAndHasTheBoxesInHisBag) {
    // Somebody has to work, for what a box holds follows from what the town produces; without
    // workers the comparison of scrap would have nothing to go by.
    LetSomebodyWork();
    Give(Currency::Gems, 250 - Gems());
    const BigNumber scrap = Amount(Currency::CenterResource1);
    Open(Screens::TimeSkipPopup, TimeSkipType::TimeSkip1, {.force = true});
    Pass(1);
    ASSERT_TRUE(IsOpen(Screens::Wallet));
    EXPECT_EQ(Find("gems")->GetHereOrBelow<Label>(true)->Text(), "250");
    Tap("buyButton");
    Pass(1);
    EXPECT_FALSE(IsOpen(Screens::Wallet));
    const auto& skips = *ServicesRegistry::Get<TimeSkipController>();
    EXPECT_EQ(skips.Count(TimeSkipType::TimeSkip1), 1);
    // The box went into the bag unopened. Work goes on meanwhile and scrap may grow, so the check
    // is that it grew by less than a box contains.
    EXPECT_LT(Amount(Currency::CenterResource1), scrap + skips.MadeIn(TimeSkipType::TimeSkip1, 1)[0].amount);
}

TEST_F(OffersTest, WhatOneReadsOfABoxFollowsTheTownsMood) {
    LetSomebodyWork();
    AgentsController& people = *AgentsController::Current();
    // The mood is set to one end before the popup opens and to the other while it is open, so the
    // label has to follow by itself.
    people.Calm(1);
    Pass(5);
    Open(Screens::MiniInventoryPopup, MiniInventoryResourceInfo{Currency::CenterResource1, 0}, {.force = true});
    const std::string atFirst = Text("rewardText");
    people.Calm(-1);
    Pass(5);
    const auto inIt = MiniInventoryController::Get()->GetOffers(Currency::CenterResource1).products[0].reward.amount;
    EXPECT_EQ(Text("rewardText"), "+" + inIt.ToStatFormat());
    EXPECT_NE(Text("rewardText"), atFirst);
}

TEST_F(OffersTest, TheFirstBoxOfTheSmallStoreIsOpenedAtOnce) {
    LetSomebodyWork();
    // A second building at work makes the box hold a second resource, and that is the one measured
    // below.
    LetSomebodyWork(Places::Module_Resource_2);
    const BigNumber before = Amount(Currency::CenterResource2);
    Give(Currency::Gems, 100);
    // One more than he has: the popup opens for a lack, and closes once the purchase has covered
    // it.
    const BigNumber required = Amount(Currency::CenterResource1) + 1;
    Open(Screens::MiniInventoryPopup, MiniInventoryResourceInfo{Currency::CenterResource1, required}, {.force = true});
    auto& store = *MiniInventoryController::Get();
    store.SetReward(store.GetOffers(Currency::CenterResource1).products[1]);
    store.Buy();
    Pass(1);
    EXPECT_FALSE(IsOpen(Screens::MiniInventoryPopup));
    EXPECT_GT(Amount(Currency::CenterResource2), before + 10) << "all that is in it";
    // What was opened at once must not lie in the bag as well, or it could be used twice.
    EXPECT_EQ(ServicesRegistry::Get<TimeSkipController>()->Count(TimeSkipType::TimeSkip0), 0);
}

// ---- subscriptions ----

TEST_F(OffersTest, AOneTimeSubscriptionRunsItsDaysAndTheNextOneWaits) {
    // A leap year: 15 days from the 20th of February lead over the 29th to the 6th of March, where
    // an ordinary year would give the 7th.
    SetTime(DateTime(2024, 2, 20, 12));
    auto& service = *OneTimeSubscriptionService::Get();
    const auto& terms = *ServicesRegistry::Get<IAdditionalBuilders>();
    EXPECT_EQ(terms.AdditionalBuilders(), 0);
    const int gems = Gems();
    Buy("night_shift");
    EXPECT_EQ(Gems() - gems, 200);
    EXPECT_EQ(terms.AdditionalBuilders(), 1);
    EXPECT_EQ(service.ExpirationTimer()->FinishTime().Date(), DateTime(2024, 3, 6)) << "over the 29th";

    // Claimed twice in a row, and 60 gems come once on top of the 200 from the purchase.
    service.TryClaimDailyReward();
    service.TryClaimDailyReward();
    EXPECT_EQ(Gems() - gems, 260) << "once a day";
    // Twelve hours after the purchase but on the next date. Days go by the calendar here, not by
    // spans of 24 hours.
    SetTime(DateTime(2024, 2, 21, 0, 1));
    Pass(1);
    EXPECT_TRUE(service.CanClaimDailyReward());

    // Bought while the first is running. It stays open in the store and gives no builder yet, so
    // its days are not used up beside the others.
    Buy("road_crew");
    EXPECT_TRUE(InAppStore::Get()->IsPurchaseOpen("road_crew"));
    Restart();
    EXPECT_EQ(ServicesRegistry::Get<IAdditionalBuilders>()->AdditionalBuilders(), 1);
    // One minute after the first has ended the second takes over, with its two builders and its
    // own 15 days, to the 21st.
    SetTime(DateTime(2024, 3, 6, 12, 1));
    Pass(5);
    EXPECT_EQ(ServicesRegistry::Get<IAdditionalBuilders>()->AdditionalBuilders(), 2) << "the one that waited";
    EXPECT_EQ(OneTimeSubscriptionService::Get()->ExpirationTimer()->FinishTime().Date(), DateTime(2024, 3, 21));
}

// Whoever pays for fifteen days gets fifteen, however often he comes.
TEST_F(OffersTest, AOneTimeSubscriptionPaysAllItsDays) {
    DateTime start(2025, 2, 1, 12);
    int keys = 0;
    // The same 15 days with no visit, one, and five. The sum at the end has to be the same,
    // whatever was claimed on the way.
    for (const int visits : {0, 1, 5}) {
        SetTime(start);
        Event7DService::Get()->Reset();  // they would pay gems for his visits too
        Pass(2);
        Buy("golden_wrench");
        const int gems = Gems();
        for (int visit = 1; visit <= visits; ++visit) {
            SetTime(start + TimeSpan(visit * 2, 0, 0, 0));
            OneTimeSubscriptionService::Get()->TryClaimDailyReward();
            // Visits are two days apart and the day of purchase counts: on day 2 three keys are
            // there, on day 4 five.
            EXPECT_EQ(Amount(Currency::KeyChestLegendary), keys + visit * 2 + 1) << "the days between, too";
        }
        // One minute after the end. The load that follows has to pay all that was not claimed: 15
        // keys, and 3000 gems, which is 200 a day.
        SetTime(start + TimeSpan(15, 0, 1, 0));
        Pass(2);
        Restart();
        keys += 15;
        EXPECT_EQ(Gems() - gems, 3000) << visits;
        EXPECT_EQ(Amount(Currency::KeyChestLegendary), keys) << visits;
        // 20 days on, so five days lie between two subscriptions and none has to wait for the
        // last.
        start += TimeSpan::FromDays(20);
    }
}

TEST_F(OffersTest, ItsHoursCountForAnAbsenceInWhichItEnds) {
    SetTime(DateTime(2025, 2, 1, 12));
    Buy("golden_wrench");
    const auto limit = [] {
        return ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>()->OfflineLimitHours();
    };
    const float with = limit();
    // 20 days away with a subscription of 15, so it ends during the absence.
    host.Sleep(TimeSpan::FromDays(20).TotalSeconds());
    Pass(20);
    ASSERT_TRUE(IsOpen(Screens::WelcomeBack));
    // While the greeting is open, the longer limit still holds, since it is needed to reckon the
    // absence. It falls by the 8 hours once he goes on.
    EXPECT_EQ(limit(), with);
    Tap("continueButton");
    EXPECT_EQ(with - limit(), 8);
}

// Where two give the same, the greater one counts, and whoever pays for both is told so before.
TEST_F(OffersTest, SubscriptionsSayWhatThePlayerHasAlready) {
    using enum Gain::Share;
    // Asks the product anew each time, because the answer depends on what the player owns at that
    // moment.
    const auto brings = [](const char* id) { return InAppStore::Get()->FindProduct(id)->Brings().HowMuch(); };
    SetTime(DateTime(2025, 2, 1, 12));
    EXPECT_EQ(brings("no_ads_month"), All);
    EXPECT_EQ(brings("city_plus"), All);
    Buy("night_shift");
    EXPECT_EQ(brings("no_ads_month"), Nothing);
    EXPECT_EQ(brings("city_plus"), Part) << "two hours and a builder";
    // The 15 days from the 1st at noon ended on the 16th, so the next one is bought with nothing
    // else running.
    SetTime(DateTime(2025, 2, 17));
    Pass(2);
    Buy("golden_wrench");
    EXPECT_EQ(brings("city_plus"), Part) << "for later";
    // The wrench was bought on the 17th of February and ended on the 4th of March, a day ago.
    SetTime(DateTime(2025, 3, 5));
    Pass(2);
    EXPECT_EQ(brings("no_ads_month"), All) << "it has ended";
    Buy("city_plus");
    EXPECT_EQ(brings("city_plus"), Nothing);
    EXPECT_EQ(brings("night_shift"), Part);
    Open(Screens::OneTimeSubscriptionScreen, {}, {.force = true});
    EXPECT_TRUE(CanRead("All else comes on top")) << "said before the price";
}

TEST_F(OffersTest, WhoeverPaysWhileABonusEndsGetsWhatHeWasShown) {
    auto& bonus = *GemsBonusOfferController::Get();
    ASSERT_TRUE(bonus.TryStartOffer(*bonus.CheatOffer(), true));
    auto& pack = *InAppStore::Get()->FindProduct<GemsPurchaseConfig>();
    // Read while the bonus is running: this is the number that the player agreed to pay for.
    const int shown = pack.ContentNow().amount, gems = Gems();
    host.outside.store.buying.Next(std::nullopt, 30);
    InAppStore::Get()->InitiatePurchase(pack);
    // Just past the bonus's 24 hours with the payment still on its way. The 40 seconds of Pass
    // outlast the store's 30.
    Later(24.001);
    Pass(40);
    EXPECT_EQ(Gems() - gems, shown);
    EXPECT_FALSE(bonus.CurrentOffer().Get()) << "and then it ends";
}

TEST_F(OffersTest, ABonusThatEndsWhileSomebodyPaysEndsAlsoAfterARestart) {
    auto& bonus = *GemsBonusOfferController::Get();
    ASSERT_TRUE(bonus.TryStartOffer(*bonus.CheatOffer(), true));
    host.outside.store.buying.Next(std::nullopt, 30);
    InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct<GemsPurchaseConfig>());
    Later(24.001);
    // The bonus has run out and waits for the payment. The load comes exactly then, and the loaded
    // game must still bring it to its end.
    Pass(2);
    Restart();
    Pass(40);
    EXPECT_FALSE(GemsBonusOfferController::Get()->CurrentOffer().Get());
}

TEST_F(OffersTest, AClockSetBackMakesNoSubscriptionLonger) {
    SetTime(DateTime(2025, 6, 1, 12));
    Buy("night_shift");
    // Five months back. Measured from there, the end on the 16th of June would be 166 days away,
    // which the limit of 15 has to prevent.
    SetTime(DateTime(2025, 1, 1));
    Restart();
    EXPECT_TRUE(OneTimeSubscriptionService::ActiveConfig());
    EXPECT_LE(OneTimeSubscriptionService::Get()->ExpirationTimer()->TimeLeft().TotalDays(), 15);
}

TEST_F(OffersTest, ASubscriptionPaysEachOfItsDaysOnceHoweverTheClockIsSet) {
    const DateTime today = Now(), ahead = today + TimeSpan::FromDays(365);
    // Loads the game at the given time and returns how many days were owed. The number is read
    // before the claim, which settles them.
    const auto takenAt = [this](DateTime time) {
        SetTime(time);
        Restart();
        const int days = OneTimeSubscriptionService::Get()->DaysOwed();
        OneTimeSubscriptionService::Get()->TryClaimDailyReward();
        return days;
    };
    // Buys with the clock a year ahead and takes what is due there. Back at the present nothing
    // may be owed, since those days were paid; three days later it is three.
    takenAt(ahead);
    Buy("night_shift");
    takenAt(ahead);
    EXPECT_EQ(takenAt(today), 0);
    EXPECT_EQ(takenAt(today + TimeSpan::FromDays(3)), 3);
    takenAt(ahead);  // it is over, and pays the rest
    // The subscription has ended and been paid in full at the later date, so returning to an
    // earlier one must not open further days.
    EXPECT_EQ(takenAt(today + TimeSpan::FromDays(4)), 0);
    EXPECT_EQ(takenAt(today + TimeSpan::FromDays(6)), 0);
}

TEST_F(OffersTest, AMonthlySubscriptionEndsWhenTheStoreSaysSo) {
    const auto& ads = *ServicesRegistry::Get<IAdsController>();
    Buy("no_ads_week");
    EXPECT_TRUE(ads.NoAdsStatus());
    const int gems = Gems();
    Buy("gems_plus");
    EXPECT_EQ(Gems() - gems, 4900) << "with the thanks";
    // Two days on, a little less than five days of the week are left, and the label names whole
    // days: 4.
    Later(48);
    Open(Screens::Store, StoreTab::Gems);
    EXPECT_TRUE(CanRead("Yours. For sale again in 4d")) << "the week";
    EXPECT_TRUE(CanRead("Yours. For sale again in 27d"));
    Restart();
    // The game asks the store about running subscriptions when it loads; finding them there must
    // not pay their gems again.
    EXPECT_EQ(Gems() - gems, 4900);
    EXPECT_TRUE(ServicesRegistry::Get<IAdsController>()->NoAdsStatus());
    // The end comes from the store and not from the game's own clock, so the advertisements return
    // with the load after it.
    host.outside.store.EndSubscription("no_ads_week");
    Restart();
    EXPECT_FALSE(ServicesRegistry::Get<IAdsController>()->NoAdsStatus());
    EXPECT_EQ(Gems() - gems, 4900) << "once";
    host.outside.store.EndSubscription("gems_plus");
    Restart();
    Open(Screens::Store, StoreTab::Gems);
    EXPECT_FALSE(CanRead("3,100")) << "nor are they promised again";
}

TEST_F(OffersTest, ASubscriptionThatEndsBeforeThePlayersEyesIsForSaleAgain) {
    Buy("no_ads_week");
    // 0.01 hours are 36 seconds. The store window opens with that much left, and the minute below
    // passes the end before the player's eyes.
    Later(7 * 24 - 0.01);
    Open(Screens::Store, StoreTab::Gems);
    EXPECT_TRUE(CanRead("Yours. For sale again in"));
    Pass(60);
    EXPECT_FALSE(CanRead("Yours. For sale again in"));
    EXPECT_FALSE(ServicesRegistry::Get<IAdsController>()->NoAdsStatus());
    // From here on the store asks before it sells, so the purchase needs the tap on the confirm
    // button.
    host.outside.store.askPlayer = AskToBuy;
    Buy("no_ads_week");
    Pass(5);
    Tap("confirmButton");
    Pass(2);
    EXPECT_TRUE(CanRead("Yours. For sale again in 6d"));
}

// ---- water for a video ----

TEST_F(OffersTest, WaterIsGivenForAVideo) {
    // Emptied first, so that the water measured at the end comes from the offer.
    Data(Currency::Water)->Spend(Amount(Currency::Water), {});
    AdsOfferController::Current()->GenerateWaterOffer();
    Pass(1);
    Tap("adsPanel");
    Pass(70);
    Tap("adsButton");
    Pass(40);
    Tap("adsButton");
    EXPECT_GT(Amount(Currency::Water), 20);
    EXPECT_TRUE(IsTold("ads_checked"));
    // One video, one gift: the offer is gone once it has been taken.
    EXPECT_EQ(AdsOfferController::Current()->Offer().Get(), nullptr);
}

TEST_F(OffersTest, AnOfferMayDoWithoutItsVideo) {
    const int gems = Gems();
    const std::shared_ptr<AdsOffer> gift =
        std::make_shared<ResourceAdsOffer>(SingleCurrencyInstance(Currency::Gems, 7), true);
    ui.ShowUiElement(UiElementInfo::Of<AdsOfferPopup>(), gift, {.force = true});
    Pass(1);
    Tap("adsButton");
    EXPECT_EQ(Gems() - gems, 7);
}

}  // namespace dawn

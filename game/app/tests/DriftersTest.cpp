/*
 * Plays a city through its visiting drifters and checks when they come, how long they stay, what
 * an exchange costs and what it brings. The fixture unlocks them and loads a city; a test then
 * usually gives modules and currencies with BuildHalls, lets a drifter appear, and trades through
 * the popup's buttons or straight through the exchange object. OnCenterUnload ends a visit, after
 * which the same drifter can be brought again. Payments are checked by comparing Amount before and
 * after, so a snapshot has to be taken before the step that pays.
 */
#include "engine/content/Assets.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "game/app/tests/CityTest.h"
#include "game/drifters/Bargains.h"
#include "game/drifters/DrifterCenter.h"
#include "game/drifters/DrifterQuests.h"
#include "game/drifters/DrifterScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Places.h"
#include "game/screens/drifters/DrifterScreens.h"
#include "game/screens/drifters/DriftersCarousel.h"
#include "game/subscriptions/OneTimeSubscriptions.h"
#include "game/ui/PriceButton.h"

namespace dawn {

#define TRADERS_OF_TESTS(X) X(DowserTwin, 2) X(Sheikh, 3) X(Speedy, 4) X(Rusty, 21)
MORE_NAMES(DrifterId, Traders, TRADERS_OF_TESTS)

// In the second city. By day, and late enough in the story for all of them.
class DriftersTest : public CityTest {
protected:
    // Unlocks are written before the city is loaded, so it starts with them in place. A drifter
    // without an unlockTutorial needs no entry.
    DriftersTest() {
        Dimension& account = ServicesRegistry::Get<Tutorial>()->GetEntity().GetDimension();
        for (const DrifterConfig* drifter : Assets::Get().FindAll<DrifterConfig>()) {
            if (drifter->unlockTutorial)
                Tutorial::MarkOneShotTutorialAsCompleted(account, std::array{*drifter->unlockTutorial});
        }
        VirodaMode::Get()->CheatLoadCenter(1);
        Pass(15);
    }
    static DrifterController& Drifter(DrifterId id) { return DrifterMechanic::Get()->GetDrifter(id); }
    static int Present() { return DrifterCenterMechanic::Current()->PresentDrifters().Count(); }
    // Lets that drifter come now, whoever else would have come.
    static DrifterController& Bring(DrifterId id, int stayTime = 60) {
        // A drifter who may not come fails the test here but is made to appear all the same, and
        // the caller still gets him. stayTime is in seconds.
        DrifterController& drifter = Drifter(id);
        EXPECT_FALSE(drifter.IsForbiddenToAppear()) << NameOf(id);
        drifter.AppearInCenter(stayTime);
        return drifter;
    }
    static void BuildHalls() {
        OneTimeSubscriptionService::Get()->isNewSubscriptionAvailable = false;  // it would offer itself in between
        for (RefContext hall : {Places::Module_Resource_1, Places::Module_Resource_2, Places::Module_Oil}) {
            if (ICenter::Current()->FindModule(hall)) Module(hall).SetLevel(2);
        }
        for (Currency resource : {Currency::CenterResource1, Currency::CenterResource2, Currency::Water, Currency::Oil})
            Give(resource, 1e6);
    }
    // Returned by value, so a result kept in a variable does not follow later payments.
    static BigNumber Amount(Currency currency) { return Data(currency)->Amount(); }
};

// Stories move from one day to another, and whoever was met stays.
TEST_F(DriftersTest, WhoWasMetGoesOnComing) {
    BuildHalls();
    Entity& tutorial = ServicesRegistry::Get<Tutorial>()->GetEntity();
    // Takes back for Rusty alone what the fixture completed. std::erase does nothing if the entry
    // is absent, so the check that follows proves that he really is locked.
    std::erase(tutorial.GetOrAddComponent<TutorialStatusComponent>().completed,
               *Drifter(Traders::Rusty).Config().unlockTutorial);
    EXPECT_TRUE(Drifter(Traders::Rusty).IsForbiddenToAppear());
    // The flag is set by hand because Bring would report him as forbidden. His tutorial stays
    // uncompleted, so the flag alone must lift the ban.
    DrifterMechanic::Get()
        ->GetEntity()
        .GetOrAddComponent<DrifterMechanicStatus>()
        .GetRelationship(Traders::Rusty)
        .everAppeared = true;
    EXPECT_FALSE(Drifter(Traders::Rusty).IsForbiddenToAppear());
}

TEST_F(DriftersTest, TheyCanComeInAnotherWay) {
    // A local struct inside a test may use the fixture's protected static helpers, which is how
    // Activate reaches Bring. The mode brings Rusty and names him as its whole list.
    struct OnlyRusty : IDrifterCenterMechanicMode {
        void Activate(bool) override { Bring(Traders::Rusty, 100000); }
        void Deactivate() override {}
        std::vector<Handle<DrifterController>> Drifters() const override { return {&Drifter(Traders::Rusty)}; }
    };
    BuildHalls();
    DrifterController& earlier = Bring(DrifterId::PirateChick, 100000);
    DrifterCenterMechanic::Current()->SetMode(std::make_shared<OnlyRusty>());
    Pass(600);
    EXPECT_EQ(Present(), 2) << "nobody else comes";
    EXPECT_TRUE(earlier.IsReadyForExchange());
    VirodaMode::Get()->CheatLoadCenter(0);
    Pass(15);
    EXPECT_EQ(earlier.Status(), DrifterCenterStatus::NotPresent) << "he doesn't stay behind in a city that is gone";
}

TEST_F(DriftersTest, TheyComeOneByOneAndLeaveAgain) {
    EXPECT_EQ(Present(), 0) << "nobody knows this city yet";
    Pass(150);
    EXPECT_EQ(Present(), 1);
    int most = 0;
    for (int i = 0; i < 20; ++i) {
        Pass(50);
        most = std::max(most, Present());
    }
    EXPECT_GE(most, 2);
    EXPECT_LE(most, DrifterCenterMechanic::MaxDrifters);
    EXPECT_TRUE(IsTold("wanderer_interaction"));
    Restart();
    EXPECT_EQ(Present(), 1) << "the first is there when the player comes back";
}

TEST_F(DriftersTest, TheirCardsTakeTurnsByTheClock) {
    BuildHalls();
    ASSERT_EQ(Present(), 0);
    const auto survey = SurveyService::Get()->GetTriggeredSurvey();  // it would take its turn, too
    survey->Run();
    survey->Cancel(true);
    // The stays are 3, 60 and 7 seconds. After 5.5 the first is gone and Speedy has 1.5 left, so
    // the panel should have moved on to the Sheikh.
    Bring(DrifterId::PirateChick, 3);
    DrifterController& second = Bring(Traders::Sheikh);
    Bring(Traders::Speedy, 7);
    const auto* carousel = Find("drifterPanel")->GetAbove<DriftersAdsSurveysCarousel>();
    Pass(5.5);
    EXPECT_EQ(carousel->drifterPanel->Context().Get<DrifterController>(), &second) << "who leaves holds nobody up";

    // At 8.5 seconds Speedy's 7 are over too. One card is left, and with it no arrow to turn to
    // another.
    Pass(3);
    ASSERT_FALSE(Find("arrowLeft"));
    float faintest = 1;
    for (int frame = 0; frame < 100; ++frame) {
        Pass(0.05);
        faintest = std::min(faintest, carousel->Owner().Get<CanvasGroup>()->alpha);
    }
    EXPECT_LT(faintest, 0.7f) << "one who is alone blinks";
}

TEST_F(DriftersTest, WhoeverIsTalkedToStays) {
    DrifterController& speedy = Bring(Traders::Speedy, 20);
    // The talk begins within his 20 seconds and outlasts them: 62 have passed at the check. He is
    // then Leaving rather than NotPresent until the popup is hidden.
    speedy.StartInteraction();
    Pass(2);
    ASSERT_TRUE(CanRead("Speedy"));
    Pass(60);
    EXPECT_EQ(speedy.Status(), DrifterCenterStatus::Leaving) << "his time is up, but he is polite";
    ui.HideUiElement(Screens::DrifterPopup);
    Pass(2);
    EXPECT_EQ(speedy.Status(), DrifterCenterStatus::NotPresent);
}

TEST_F(DriftersTest, ATradeIsPaidOnceAndMakesFriends) {
    BuildHalls();
    DrifterRelationship& friendship = Drifter(Traders::Speedy).Relationship();
    const int needed = friendship.ExchangesRequired(), gems = Amount(Currency::Gems).AsInt();
    for (int i = 1; i <= needed; ++i) {
        DrifterController& speedy = Bring(Traders::Speedy);
        const auto exchange = std::dynamic_pointer_cast<TradeDrifterExchange>(speedy.SharedExchange());
        const SingleCurrencyInstance price = exchange->ExchangeOptions()[1]->Price();
        const BigNumber before = Amount(price.type);
        speedy.StartInteraction();
        Pass(2);
        As<DrifterPopup>(ui.GetActiveUiElement(Screens::DrifterPopup))
            ->tradePanel->options->Panels()[1]
            ->button->Click();
        Pass();
        Tap("tradeButton");
        EXPECT_EQ(Amount(price.type), before - price.amount);
        Tap("tradeButton");
        EXPECT_EQ(Amount(price.type), before - price.amount) << "a second tap";
        Pass(6);
        EXPECT_FALSE(ui.IsShowing(Screens::DrifterPopup));
        // If three exchanges were needed, the level would be 1 after the first and second and 2
        // after the third.
        EXPECT_EQ(friendship.CurrentLevel(), i < needed ? 1 : 2);
    }
    EXPECT_EQ(Amount(Currency::Gems).AsInt() - gems, 10);
    ASSERT_TRUE(CanRead("I have never lost a letter.")) << "he has something to tell, and stays for that";
    EXPECT_EQ(Drifter(Traders::Speedy).Status(), DrifterCenterStatus::Leaving);
    Restart();
    EXPECT_EQ(Drifter(Traders::Speedy).Relationship().CurrentLevel(), 2);
}

TEST_F(DriftersTest, AVideoDoublesTheCardThatItWasWatchedFor) {
    BuildHalls();
    // With a chance of 1 the offer of a video is certain. The change is made in the drifter's
    // config and so lasts through the rounds below.
    const_cast<DrifterConfig&>(Drifter(Traders::Speedy).Config()).adsChance = 1;
    enum Then { OtherCard, Trade, Close, Quit };
    // Each pair is one way to leave the card after starting the video. With false no time passes
    // before leaving, and the doubled reward is expected there as well.
    for (const auto& [isWatched, then] :
         {std::pair{true, OtherCard}, {false, OtherCard}, {true, Trade}, {false, Close}, {true, Quit}}) {
        DrifterController& speedy = Bring(Traders::Speedy);
        Rewards given;
        Lifetime listening;
        // The subscription hangs on listening, which is declared after given and so destroyed
        // before it. Each round counts its own messages.
        Message::Receive<DrifterExchangeMessage>().Subscribe(
            listening, [&](const DrifterExchangeMessage& message) { given.push_back(message.ExchangeReward); });
        const auto option = As<TradeDrifterExchange>(speedy.SharedExchange())->ExchangeOptions()[0];
        const BigNumber doubled = option->DoubleRewardAmount();
        auto* popup = As<DrifterPopup>(Open(Screens::DrifterPopup, &speedy, {.force = true}));
        const auto cards = popup->tradePanel->options->Panels();
        cards[0]->button->Click();
        popup->tradePanel->adsButton->button->Click();
        if (isWatched) Pass(5);
        ASSERT_TRUE(given.empty());
        if (then == OtherCard) cards[1]->button->Click();
        else if (then == Trade) popup->tradePanel->tradeButton->button->Click();
        else if (then == Close) popup->Hide();
        else Application::Get().Quit();
        // After Quit no time passes, so the reward has to be given during the quitting itself.
        if (then != Quit) Pass(8);
        ASSERT_EQ(given.size(), 1u) << isWatched << then;
        EXPECT_EQ(given[0]->RewardAmount(), doubled) << isWatched << then;
        ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
        speedy.OnCenterUnload();  // he may have stayed for a talk
    }
}

TEST_F(DriftersTest, WhoClosesTheWindowAfterAVideoSeesWhatFriendshipBrings) {
    BuildHalls();
    const_cast<DrifterConfig&>(Drifter(Traders::Speedy).Config()).adsChance = 1;
    DrifterRelationship& friendship = Drifter(Traders::Speedy).Relationship();
    // Trades until one exchange is missing. If five were required, left would run through 5, 4, 3
    // and 2, which makes four trades without the window.
    for (int left = friendship.ExchangesRequired(); left > 1; --left) {
        DrifterController& speedy = Bring(Traders::Speedy);
        As<TradeDrifterExchange>(speedy.SharedExchange())->TryExchange(0, false);
        speedy.OnCenterUnload();
    }
    auto* popup = As<DrifterPopup>(Open(Screens::DrifterPopup, &Bring(Traders::Speedy), {.force = true}));
    popup->tradePanel->options->Panels()[0]->button->Click();
    popup->tradePanel->adsButton->button->Click();
    Pass(5);
    int flights = 0;
    Lifetime listening;
    // Listening begins after the video, so just the rewards that closing the window brings are
    // counted. No time passes between Hide and the checks: both must come within that call.
    Message::Receive<RewardsClaimedMessage>().Subscribe(listening, [&] { ++flights; });
    popup->Hide();
    EXPECT_EQ(friendship.CurrentLevel(), 2);
    EXPECT_EQ(flights, 2) << "what he traded for, and his friend's gems";
}

TEST_F(DriftersTest, TheWheelGivesWhatWasPaidForHoweverItIsLeft) {
    BuildHalls();
    DrifterController& clown = Bring(DrifterId::Clown);
    auto& option = std::dynamic_pointer_cast<RouletteDrifterExchange>(clown.SharedExchange())->Option();
    // Price and prize are copied before the wheel turns, so they can be compared afterwards
    // whatever becomes of the option. RewardIndex is already settled at this point.
    const SingleCurrencyInstance price = option.Price();
    const RewardInfo prize = option.AllRewardInfos()[static_cast<size_t>(option.RewardIndex())];
    const BigNumber before = Amount(price.type), owned = Amount(prize.type);
    clown.StartInteraction();
    Pass(2);
    Tap("rollButton");
    Pass(0.5);
    Tap("close");
    EXPECT_TRUE(ui.IsShowing(Screens::DrifterPopup)) << "it still turns";
    ui.HideAllElements();
    Pass(5);
    EXPECT_EQ(Amount(price.type), before - price.amount);
    // This and the check above can both hold only if price and prize are different currencies.
    EXPECT_EQ(Amount(prize.type), owned + prize.GetValue().amount);
    EXPECT_EQ(clown.Status(), DrifterCenterStatus::NotPresent);
}

TEST_F(DriftersTest, WhatThePlayerLacksIsOfferedMoreOften) {
    BuildHalls();
    DrifterController& pirate = Drifter(DrifterId::PirateChick);
    ASSERT_FALSE(pirate.IsForbiddenToAppear());
    // The argument is the weight to start from: 3 stays 3 before anything is reported as lacking,
    // and becomes 6 once a missing resource is known.
    EXPECT_EQ(pirate.Weight(3), 3);
    // Gems stand first in the list, so the answer below shows that they are passed over. Of the
    // two resources with the same 1e9 the earlier is taken.
    const CurrencyInstance price(
        {{Currency::Gems, 1e6}, {Currency::CenterResource1, 1e9}, {Currency::CenterResource2, 1e9}});
    Message::Publish(MostRequiredCurrencyMessage{std::make_shared<CurrencyInstance>(price)});
    EXPECT_EQ(DrifterCenterMechanic::Current()->MostRequiredResource(), Currency::CenterResource1)
        << "the first that a city makes";
    ASSERT_FALSE(pirate.IsForbiddenToAppear());
    EXPECT_EQ(pirate.Weight(3), 6);
}

TEST_F(DriftersTest, NobodyBringsWaterToAFullTank) {
    BuildHalls();  // and fills them all
    DrifterController& pirate = Drifter(DrifterId::PirateChick);
    // The exchange is fetched once and its options are read again on each visit, so one object
    // serves them all. Twenty visits give an offer that turns up only now and then the chance to
    // show.
    const auto trade = std::dynamic_pointer_cast<TradeDrifterExchange>(pirate.SharedExchange());
    for (int visit = 0; visit < 20; ++visit) {
        ASSERT_FALSE(pirate.IsForbiddenToAppear());
        pirate.AppearInCenter(60);
        EXPECT_EQ(trade->ExchangeOptions().size(), 1u);
        pirate.OnCenterUnload();
    }
}

// A player who takes whatever is offered, ten times a day for a year, while the city itself stands still: all that he
// gains comes from them.
TEST_F(DriftersTest, NobodyGetsRichByTradingInCircles) {
    BuildHalls();
    constexpr int days = 365, visits = 10;
    const std::vector<DrifterId> all{DrifterId::Archeologist, DrifterId::PirateChick, Traders::Sheikh, Traders::Speedy,
                                     Traders::Rusty,          Traders::DowserTwin,    DrifterId::Clown};
    const auto resources = [] { return Amount(Currency::CenterResource1) + Amount(Currency::CenterResource2); };
    const int gems = Amount(Currency::Gems).AsInt();
    const BigNumber stock = resources();
    int trades = 0;
    Message::Receive<DrifterExchangeMessage>().Subscribe(
        Lifetime::Forever(), [&trades](const DrifterExchangeMessage& message) {
            ++trades;
            EXPECT_GT(message.ExchangeReward->RewardAmount(), 0) << NameOf(message.Drifter->Id());
        });
    for (int visit = 0; visit < days * visits; ++visit) {
        // The visits go round the seven in turn, 3650 in all, which is 521 or 522 for each.
        DrifterController& drifter = Drifter(all[static_cast<size_t>(visit) % all.size()]);
        if (drifter.IsForbiddenToAppear()) continue;
        drifter.AppearInCenter(60);
        // The clown's exchange is a roulette, so the cast gives null and the price check is passed
        // over. His reward is still checked by the message handler.
        if (const auto trade = std::dynamic_pointer_cast<TradeDrifterExchange>(drifter.SharedExchange())) {
            for (const auto& option : trade->ExchangeOptions())
                EXPECT_GT(option->Price().amount, 0) << NameOf(drifter.Id());
        }
        drifter.Exchange().AutoExchange();
        drifter.OnCenterUnload();
    }
    EXPECT_GT(trades, days);
    // The limit is 7300 gems for the year, two a visit on average. The resources must even shrink,
    // so a circle of trades costs something.
    EXPECT_LT(Amount(Currency::Gems).AsInt() - gems, days * 20);
    EXPECT_LT(resources(), stock);
}

// The wheel's prizes grow with its price, which is a share of what is in the tanks.
TEST_F(DriftersTest, WaterIsNotTurnedIntoGems) {
    BuildHalls();
    DrifterController& clown = Drifter(DrifterId::Clown);
    const int gems = Amount(Currency::Gems).AsInt();
    int turns = 0;
    for (; turns < 50; ++turns) {
        // Water is topped up before each turn, so the price can't dwindle with the tank.
        Give(Currency::Water, 1e6);
        ASSERT_FALSE(clown.IsForbiddenToAppear());
        clown.AppearInCenter(60);
        clown.Exchange().AutoExchange();
        clown.OnCenterUnload();
    }
    EXPECT_LT(Amount(Currency::Gems).AsInt() - gems, turns * 5);
}

TEST_F(DriftersTest, HugeAmountsHaveAPrice) {
    BuildHalls();
    const auto* center = DrifterCenterMechanic::Current();
    Give(Currency::CenterResource1, BigNumber(900, 20));
    const auto reward =
        center->GetRelativeReward(Currency::CenterResource2, {Currency::CenterResource1, BigNumber(340, 14)});
    ASSERT_TRUE(reward);
    EXPECT_TRUE(reward->GetValue().amount.IsFinite());
    EXPECT_GT(reward->GetValue().amount, BigNumber(1, 13));
    // An empty result stands for no price, here because the amount is too small and below because
    // the currency has none. Callers have to test it before use.
    EXPECT_FALSE(center->GetRelativeReward(Currency::CenterResource2, {Currency::CenterResource1, 0.5}))
        << "worth nothing";
    EXPECT_FALSE(center->GetRelativeReward(Currency::Gears, {Currency::CenterResource1, 1e6}))
        << "nobody says what it is worth";
}

}  // namespace dawn

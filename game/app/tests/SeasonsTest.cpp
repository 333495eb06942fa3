/*
 * Follows a season of 21 days from its calendar to what it pays after its end. The tests set the
 * clock, let seconds pass, restart the game or come back at a later date, and then compare amounts
 * of currencies and what the services say. The pass, the board and the offers share those
 * currencies and one season end, so a test often spends or tops up an amount first to make its own
 * sum exact. Models are asked of their services anew after a restart, and the board is null once
 * no season runs.
 */
#include "game/app/tests/CalendarTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/chests/Chests.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modes/BattlerMode.h"
#include "game/offers/ChainOfOffers.h"
#include "game/screens/seasons/BattlePassPanels.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/Gambling.h"
#include "game/seasons/SeasonScreenIds.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

// In the second city, on the third day of a mushroom season.
class SeasonsTest : public CalendarTest {
protected:
    SeasonsTest() {
        // The clock is set before the restart, so that the services already start inside the
        // season.
        SetTime(DateTime(2025, 3, 3, 12));
        Restart();
        Visit(1);
    }
    static std::shared_ptr<BattlePassModel> Ladder() { return BattlePassService::Get()->Model(); }
    static std::shared_ptr<GamblingModel> Board() { return EventGamblingService::Get()->Model(); }
    // This adds to what is there. A test that needs an exact total subtracts the present amount
    // first.
    static void Points(int amount) { Data(Currency::BattlePassPoints)->Add(amount); }
};

TEST(SeasonCalendarTest, EachMonthHasItsTurn) {
    SkinableEventSettings settings;
    // A start on the 31st shows what happens in shorter months: the day is cut to the last one of
    // the month, 29 February in 2024 and 28 February in 2025.
    settings.startDate = {.month = 1, .day = 31, .year = 2024};
    struct Case {
        DateTime now;
        int cycle;
        DateTime start;
    };
    for (const Case& each : {
             // A cycle is counted in calendar months from January 2024, so February 2025 is 12 + 1
             // = 13 and December 2025 is 12 + 11 = 23. A date before the first start gives 0, not
             // a negative number.
             Case{DateTime(2023, 7, 1), 0, DateTime(2024, 1, 31)},
             Case{DateTime(2024, 2, 1), 1, DateTime(2024, 2, 29)},
             Case{DateTime(2025, 2, 28), 13, DateTime(2025, 2, 28)},
             Case{DateTime(2025, 12, 31), 23, DateTime(2025, 12, 31)},
         }) {
        EXPECT_EQ(settings.CalculateCycleIndex(each.now), each.cycle);
        EXPECT_EQ(settings.GetStartTime(each.cycle), each.start);
        EXPECT_EQ(settings.GetEndTime(each.cycle), each.start + TimeSpan(21, 0, 0, 0));
    }
}

TEST_F(SeasonsTest, ThePassIsClimbedLevelByLevel) {
    const auto pass = Ladder();
    ASSERT_TRUE(pass);
    int levelUps = 0;
    Lifetime life;
    Message::Receive<BattlePassLevelUpMessage>().Subscribe(life, [&] { ++levelUps; });
    const int third = pass->Levels()[2]->RequiredPoints(), fourth = pass->Levels()[3]->RequiredPoints();
    // The total lands midway between two levels. If they needed 100 and 200 points, it would be
    // 150, which passes three levels in a single addition and so publishes one message.
    Points((third + fourth) / 2 - Amount(Currency::BattlePassPoints));
    EXPECT_EQ(levelUps, 1) << "however many levels";
    EXPECT_EQ(pass->CurrentLevel()->get()->Index, 3);
    // A level that was reached measures the way to the following one, and a level ahead measures
    // what is missing as a negative share. With 100, 200 and 150 points that is 0.5 and -0.5. The
    // tolerance is there for the integer division above.
    EXPECT_NEAR(pass->Levels()[2]->Progress(), 0.5f, 0.05f);
    EXPECT_NEAR(pass->Levels()[3]->Progress(), -0.5f, 0.05f);
    const int gems = Amount(Currency::Gems);
    pass->Levels()[2]->ClaimCommon();
    // The second claim has to do nothing, so the gems grow by 10 and not by 20.
    pass->Levels()[2]->ClaimCommon();
    EXPECT_EQ(Amount(Currency::Gems) - gems, 10);

    // Bought late, the premium row opens at once for the levels already reached, and the others
    // stay locked.
    Buy("season_pass");
    EXPECT_TRUE(pass->IsPremium());
    EXPECT_EQ(pass->Levels()[2]->PremiumRewardState(), RewardState::Unclaimed);
    EXPECT_EQ(pass->Levels()[3]->PremiumRewardState(), RewardState::Locked);
    Restart();
    EXPECT_TRUE(Ladder()->IsPremium());
    EXPECT_EQ(Ladder()->Levels()[2]->CommonRewardState(), RewardState::Claimed);
    // Far more points than the ladder asks for must not lead past its last index, and the progress
    // there stops at 1.
    Points(10000);
    EXPECT_EQ(Ladder()->CurrentLevel()->get()->Index, 29);
    EXPECT_EQ(Ladder()->Levels()[29]->Progress(), 1);
}

TEST_F(SeasonsTest, AThemeMayDoWithoutAPass) {
    const auto* theme = SkinableEventService::Get()->CurrentConfig();
    // The theme is changed in place and before the restart, so the services start with no pass to
    // build.
    const_cast<SkinableEventConfig*>(theme)->battlePassConfig = nullptr;
    Restart();
    // With the tokens gone too, the screen must still open and have its button.
    Data(Currency::EventGamblingToken)->Spend(Data(Currency::EventGamblingToken)->Amount(), {});
    Open(Screens::SkinableEventScreen);
    EXPECT_TRUE(Find("playButton"));
}

TEST_F(SeasonsTest, ItsPackGoesWithTheSeason) {
    const auto pack = [] { return InAppsController::Current()->GetOffer("pack_season"); };
    // Begun on the 10th, the pack has its full seven days and ends on the 17th. Begun on the 20th,
    // it is cut by the end of the season at midnight after the 21st. Two seconds past noon there
    // are 35 whole hours left, which lead to 23:00 on the 21st and not into the 22nd.
    for (const int day : {10, 20}) {
        SetTime(DateTime(2025, 3, day, 12));
        Pass(2);
        ASSERT_TRUE(pack()->TryStart(Now()));
        const DateTime end = pack()->FinishTime();
        EXPECT_EQ(end.Date(), DateTime(2025, 3, day == 10 ? 17 : 21));
        Restart();
        // The end is kept with the offer. If it were reckoned again at each start, it would move
        // with the clock.
        EXPECT_EQ(pack()->FinishTime(), end);
    }
}

TEST_F(SeasonsTest, ItsPackRunsForWholeHoursSoNoneBeginsInTheLastOne) {
    // Half an hour is left, which is no whole hour, so visiting the season and leaving it starts
    // no pack.
    SetTime(DateTime(2025, 3, 21, 23, 30));
    Open(Screens::SkinableEventScreen);
    ui.HideUiElement(Screens::SkinableEventScreen);
    Pass(2);
    EXPECT_FALSE(InAppsController::Current()->GetOffer("pack_season")->IsActive());
}

// Whatever the absence, what was reached is paid once, and the next season begins afresh.
TEST_F(SeasonsTest, ASeasonThatEndsPaysWhatWasReached) {
    struct Case {
        const char* what;
        DateTime back;
        SkinableEventType type;
        int points;
    };
    for (const Case& each : {
             Case{"between two seasons", DateTime(2025, 3, 28), SkinableEventType::None, 0},
             Case{"in the next one", DateTime(2025, 4, 5), SkinableEventType::Sandman, 5},
             Case{"half a year later", DateTime(2025, 11, 5), SkinableEventType::Mushroom, 5},
         }) {
        // Each case goes back to the same day and to a new game, or the payments of the case
        // before would be counted in this one.
        SetTime(DateTime(2025, 3, 3, 12));
        ServicesRegistry::Get<IGameCycle>()->NewGame(false);
        Pass(20);
        // The total is exactly what the third level asks for, and nobody claims it. Its 10 gems
        // must therefore come from the end of the season.
        Points(Ladder()->Levels()[2]->RequiredPoints() - Amount(Currency::BattlePassPoints));
        Pass(2);
        const int gems = Amount(Currency::Gems);
        int brought = 0;  // by notices of the day, which differ
        Lifetime whileHeComes;
        Message::Receive<CurrencyAmountChangedMessage>().Subscribe(
            whileHeComes, [&brought](const CurrencyAmountChangedMessage& message) {
                // What notices bring is summed up here and subtracted below. If they brought 20
                // and the amount were 25, the season itself would have begun with 5.
                if (message.currency == Currency::BattlePassPoints) brought += message.delta.AsInt();
            });
        ComeBackAt(each.back);
        EXPECT_EQ(ISeason::Current(), each.type) << each.what;
        EXPECT_EQ(Amount(Currency::Gems) - gems, 10) << each.what;
        EXPECT_EQ(Amount(Currency::BattlePassPoints) - brought, each.points) << each.what;
        // Another start must not pay the same levels again.
        Restart();
        EXPECT_EQ(Amount(Currency::Gems) - gems, 10) << each.what;
    }
}

// Three main rewards are paid for, tokens of the pass are for the next season, and the odd mushrooms are gone.
TEST_F(SeasonsTest, TheBoardPaysWhatItsResourceSufficedFor) {
    // The quests are read before time moves on, because the return brings another day and may
    // change them.
    const Quests notices = ServicesRegistry::Get<DailyQuestsService>()->All();
    const bool asksForALevel =
        std::ranges::any_of(notices, [](const auto& quest) { return quest->Info().Name() == "S_Level"; });
    // The three main rewards cost 25, 40 and 60. The last price is asked again for a fourth, so
    // the remaining 59 fall one short.
    Data(Currency::EventGamblingResource)->Add(25 + 40 + 60 + 59);
    Points(Ladder()->Levels()[1]->RequiredPoints() - Amount(Currency::BattlePassPoints));
    int chests = 0;
    Lifetime whileHeComes;
    Message::Receive<ChestObtainingAnalyticMessage>().Subscribe(whileHeComes, [&chests] { ++chests; });
    ComeBackAt(DateTime(2025, 3, 28));
    EXPECT_EQ(chests, 3);
    ComeBackAt(DateTime(2025, 4, 5));
    // The chests came with the first return. The next season must not pay them once more, though
    // it is where the tokens are counted.
    EXPECT_EQ(chests, 3);
    EXPECT_EQ(Amount(Currency::EventGamblingResource), 0);
    // That makes 12 tokens, or 16 if a quest named S_Level was among those of the first day.
    EXPECT_EQ(Amount(Currency::EventGamblingToken), 10 + 2 + (asksForALevel ? 4 : 0));
}

// All of it, before there is a city around him.
TEST_F(SeasonsTest, APassThatWasPaidForIsPaidToItsEnd) {
    Buy("season_pass");
    Points(600);
    int chests = 0;
    Lifetime whileHeComes;
    // The return itself pays, so the subscription has to be there before it.
    Message::Receive<ChestObtainingAnalyticMessage>().Subscribe(whileHeComes, [&chests] { ++chests; });
    ComeBackAt(DateTime(2025, 3, 28));
    EXPECT_EQ(chests, 4 + 3) << "for everybody, and of the premium";
    EXPECT_TRUE(ServicesRegistry::Get<ICardCollectionForRewards>()->GetCard(*ParseEnum<CardID>("Cook"))->IsUnlocked());
}

TEST_F(SeasonsTest, WhoeverIsThereWhenItEndsIsToldAtOnce) {
    // This is the price of one main reward, so there is something to pay when the season ends.
    Data(Currency::EventGamblingResource)->Add(25);
    // Ten seconds before midnight, so the 15 that follow carry the running game over the end
    // without a restart.
    SetTime(DateTime(2025, 3, 21, 23, 59, 50));
    Pass(15);
    EXPECT_TRUE(CanRead("The season is over"));
    Tap("okButton");
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen)) << "and opens what he got";
}

TEST_F(SeasonsTest, WhoeverIsInABattleWhenItEndsIsToldAtHome) {
    Data(Currency::EventGamblingResource)->Add(25);
    Game::LoadGameMode(*BattlerMode::Get());
    Pass(5);
    SetTime(DateTime(2025, 3, 21, 23, 59, 50));
    Pass(15);
    // The season is over by now, but the battle must not be held up by a notice that waits for
    // home.
    EXPECT_FALSE(ui.IsLocked());
    Game::LoadGameMode(*VirodaMode::Get());
    Pass(5);
    // The map has to be closed before the notice is looked for.
    ui.HideUiElement(Screens::BattleMapScreen);
    Pass(2);
    EXPECT_TRUE(CanRead("The season is over"));
}

// Notices of the last day may bring some when it is over.
TEST_F(SeasonsTest, PointsThatComeBetweenTwoSeasonsWaitForTheNextOne) {
    ComeBackAt(DateTime(2025, 3, 28));
    // No season runs now, so these points have no ladder to climb.
    Points(40);
    const int gems = Amount(Currency::Gems);
    ComeBackAt(DateTime(2025, 4, 5));
    EXPECT_EQ(ISeason::Current(), SkinableEventType::Sandman);
    EXPECT_EQ(Amount(Currency::Gems), gems) << "the last pass was paid already";
    // They are kept in a currency of their own, apart from the points of the new pass, and they
    // have not been lost or paid out as levels.
    EXPECT_EQ(Amount(Currency::BattlePassPointsCache), 40);
}

TEST_F(SeasonsTest, OneThatEndsWhileThePlayerLooksOnIsOver) {
    Open(Screens::SkinableEventScreen);
    ui.ShowUiElement(UiElementInfo::Of<BattlePassBuyPremiumPopup>(), {}, {.force = true});
    Pass(1);
    ASSERT_TRUE(CanRead("The premium row"));
    // The board and the slot are held here, because the service lets go of its board when the
    // season ends.
    const auto board = Board();
    const auto won = board->OpenSlots()[0];
    const ICurrencyData* tokens = Data(Currency::EventGamblingToken);
    SetTime(DateTime(2025, 3, 21, 23, 59, 50));
    Pass(15);
    EXPECT_EQ(ISeason::Current(), SkinableEventType::None);
    EXPECT_FALSE(Board());
    EXPECT_FALSE(ui.IsShowing(Screens::SkinableEventScreen));
    EXPECT_FALSE(CanRead("The premium row")) << "nobody can buy it any more";
    EXPECT_EQ(Data(Currency::EventGamblingToken), tokens) << "whoever follows them goes on hearing of them";
    EXPECT_EQ(tokens->Amount()->AsInt(), 0);
    // A prize may still arrive on the old board. It is paid to the player, but the service's
    // status must stay empty, or the next season would begin with a slot already taken.
    board->ClaimWon(won);
    EXPECT_TRUE(won->Claimed());
    EXPECT_TRUE(EventGamblingService::Get()->Status().slots.empty()) << "it is paid, and nothing is written";
}

// The program may end while the light still runs, and the season before it begins again.
TEST_F(SeasonsTest, APrizeThatWasNotShownYetIsPaidAtTheNextStart) {
    for (const bool isOver : {false, true}) {
        SetTime(DateTime(2025, 3, 3, 12));
        ServicesRegistry::Get<IGameCycle>()->NewGame(false);
        Pass(20);
        const auto isNitro = [](const auto& slot) {
            return slot->RewardInfo().HasCurrency(Currency::CardLevelResource);
        };
        while (!std::ranges::any_of(Board()->AllSlots().Get(), isNitro)) Board()->Reroll(false);
        const auto prize = *std::ranges::find_if(Board()->AllSlots().Get(), isNitro);
        // Every other slot is claimed, which leaves the prize as the one place where the light can
        // stop.
        for (const auto& slot : Board()->OpenSlots()) {
            if (slot != prize) slot->Claim();
        }
        // Those claims may have brought points and mushrooms. They are spent, so that the end of
        // the season has no levels or main rewards to pay and a gain below can be put down to the
        // prize.
        for (Currency one : {Currency::BattlePassPoints, Currency::EventGamblingResource})
            Data(one)->Spend(Data(one)->Amount(), {});
        // Playing chooses the slot but does not pay it yet, so the amount taken next is still the
        // one before the prize.
        EXPECT_EQ(Board()->Play(), prize);
        const int before = Amount(Currency::CardLevelResource);
        if (isOver) ComeBackAt(DateTime(2025, 3, 28));
        else Restart();
        EXPECT_GT(Amount(Currency::CardLevelResource), before) << isOver;
        const int after = Amount(Currency::CardLevelResource);
        // A second start finds the prize paid and must leave the amount alone.
        Restart();
        EXPECT_EQ(Amount(Currency::CardLevelResource), after) << isOver;
    }
}

TEST_F(SeasonsTest, WhatItSellsIsSoldToItsEnd) {
    const auto& chains = *SkinableEventService::Get()->CurrentConfig()->chainOfferConfig;
    // The offer is looked up at each call, since it appears in the course of the test.
    const auto chain = [&] {
        return ChainOfOffersController::Current()->GetChainOfferScope(chains.Name())->activeOffer.Get();
    };
    const auto lookAtTheSeason = [this] {
        Open(Screens::SkinableEventScreen);
        ui.HideUiElement(Screens::SkinableEventScreen);
        Pass(2);
    };
    const InAppPurchaseConfig &pack = *InAppStore::Get()->FindProduct("pack_season"),
                              &premium = *InAppStore::Get()->FindProduct("season_pass");
    SetTime(DateTime(2025, 3, 21, 20));
    lookAtTheSeason();
    // The season is still on and its products still bring something, but no new chain begins so
    // late.
    EXPECT_FALSE(chain()) << "four hours before its end";
    EXPECT_FALSE(pack.Brings().IsNothing());
    EXPECT_FALSE(premium.Brings().IsNothing());
    SetTime(DateTime(2025, 3, 19, 20));
    lookAtTheSeason();
    ASSERT_TRUE(chain());
    // A chain begun on the 19th may not outlast the season, which ends as the 22nd begins.
    EXPECT_LE(chain()->Timer()->FinishTime(), DateTime(2025, 3, 22));
    // All levels are reached now, so the points in the pack are worth nothing more and what it
    // brings counts as a part.
    Points(10000);
    EXPECT_EQ(pack.Brings().HowMuch(), Gain::Share::Part) << "its points open nothing more";
    SetTime(DateTime(2025, 3, 21, 20));
    ui.ShowUiElement(UiElementInfo::Of<BattlePassBuyPremiumPopup>(), {}, {.force = true});
    Pass(2);
    // Two seconds after 20:00 there are 3:59:58 until midnight, shown without the seconds.
    EXPECT_TRUE(CanRead("3h 59m left"));
    SetTime(DateTime(2025, 3, 22, 1));
    Pass(2);
    EXPECT_TRUE(pack.Brings().IsNothing());
    EXPECT_TRUE(premium.Brings().IsNothing());
}

TEST_F(SeasonsTest, TheBoardIsDrawnByItsTiers) {
    for (int draw = 0; draw < 50; ++draw) {
        // Tiers count from 1 and index this array directly, so place 0 stays unused. A slot of
        // tier 0 would make the sum below fall short of 16.
        int ofTier[4] = {};
        for (const auto& slot : Board()->AllSlots().Get()) ++ofTier[slot->Tier()];
        ASSERT_EQ(ofTier[1] + ofTier[2] + ofTier[3], 16);
        // A board of 2, 5 and 9 would do, for instance. The draw is random, so the bounds are
        // tried on fifty boards.
        EXPECT_TRUE(ofTier[1] >= 1 && ofTier[1] <= 2 && ofTier[2] >= 4 && ofTier[2] <= 6 && ofTier[3] >= 8 &&
                    ofTier[3] <= 11);
        Board()->Reroll(true);
    }
    EXPECT_EQ(EventGamblingService::Get()->Status().resetIndex, 50);
}

TEST_F(SeasonsTest, AFullPassGoesOnCounting) {
    const int last = Ladder()->Levels().back()->RequiredPoints();
    Points(last - Amount(Currency::BattlePassPoints));
    // The points come as a reward this time, and the amount must grow past the last level while
    // its progress stays at 1.
    RewardInfo::AbsoluteResource(Currency::BattlePassPoints, 40, true).CreateReward()->Claim();
    EXPECT_EQ(Amount(Currency::BattlePassPoints), last + 40);
    EXPECT_EQ(Ladder()->Levels().back()->Progress(), 1);
}

TEST_F(SeasonsTest, APlaceOfTheBoardMayHaveAnotherReward) {
    for (const bool hasAnother : {false, true}) {
        const SlotConfig config{.rewardInfo = RewardInfo::AbsoluteResource(Currency::Gems, 3, false),
                                .replaceIfCompleted = hasAnother,
                                .replaceRewardInfo = RewardInfo::AbsoluteResource(Currency::Gems, 7, false)};
        const auto slot = std::make_shared<SlotModel>(*Board(), config, 0, false);
        const int gems = Amount(Currency::Gems);
        // The toggle asks for the other reward, but it counts only where the configuration allows
        // a replacement: 7 gems with it, 3 without.
        slot->ToggleReward(true);
        slot->Claim();
        EXPECT_EQ(Amount(Currency::Gems) - gems, hasAnother ? 7 : 3);
    }
}

TEST_F(SeasonsTest, ThePlayerGetsWhatTheLightStopsAtEvenIfHeLeaves) {
    Open(Screens::SkinableEventScreen);
    ASSERT_TRUE(ui.IsShowing(Screens::SkinableEventScreen));
    const int tokens = Amount(Currency::EventGamblingToken), points = Amount(Currency::BattlePassPoints);
    EXPECT_EQ(Board()->OpenSlots().size(), 16u);
    Tap("playButton");
    EXPECT_EQ(Board()->OpenSlots().size(), 16u) << "the light still runs";
    // Leaving the screen cuts the light short, and the slot it was to stop at is claimed then.
    ui.HideUiElement(Screens::SkinableEventScreen);
    Pass(1);
    EXPECT_EQ(Board()->OpenSlots().size(), 15u);
    EXPECT_GT(Amount(Currency::BattlePassPoints), points);
    EXPECT_LE(Amount(Currency::EventGamblingToken), tokens);
    Restart();
    EXPECT_EQ(Board()->OpenSlots().size(), 15u);

    // All of them, and there is a new board. The main rewards go on to the last one, again and again.
    while (Board()->OpenSlots().size() > 1) Board()->ClaimWon(Board()->OpenSlots()[0]);
    // Claiming the last slot fills the board again. The loop above stops at one for that reason,
    // as it would never see an empty board.
    Board()->ClaimWon(Board()->OpenSlots()[0]);
    EXPECT_EQ(Board()->OpenSlots().size(), 16u);
    for (int i = 0; i < 5; ++i) Board()->ClaimReward();
    // The index goes 0, 1, 2 and stays at 2, while the chests are counted on to 5.
    EXPECT_EQ(EventGamblingService::Get()->Status().rewardIndex, 2);
    EXPECT_EQ(EventGamblingService::Get()->Status().chestIndex, 5);
}

TEST_F(SeasonsTest, EachSeasonHasItsOwnChainOfOffers) {
    const auto* mushrooms = ChainOfOffersController::Current()->GetChainOfferScope("MushroomChains");
    const auto* nights = ChainOfOffersController::Current()->GetChainOfferScope("SandmanChains");
    ASSERT_TRUE(mushrooms && nights);
    EXPECT_FALSE(mushrooms->activeOffer.Get());
    // Visiting the season and leaving it starts a chain, and it must be the one of the running
    // theme alone.
    Open(Screens::SkinableEventScreen);
    ui.HideUiElement(Screens::SkinableEventScreen);
    Pass(2);
    EXPECT_TRUE(mushrooms->activeOffer.Get());
    EXPECT_FALSE(nights->activeOffer.Get());
}

}  // namespace dawn

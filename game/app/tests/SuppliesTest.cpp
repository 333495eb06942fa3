#include "framework/time/TimeSystem.h"
#include "game/app/tests/CityTest.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityScreenIds.h"
#include "game/city/Supplies.h"
#include "game/modes/VirodaMode.h"
#include "game/quests/QuestsController.h"
#include "game/screens/map/MapScreen.h"

namespace dawn {

class SuppliesTest : public CityTest {
protected:
    static SupplyController& SupplyOf(int city, SupplyId id) {
        return VirodaMode::Get()->GetCenter(city)->GetEntity().GetExistingController<SuppliesController>()->GetSupply(
            id);
    }
    static SupplyStatus& StatusOf(int city) {
        return VirodaMode::Get()->GetCenter(city)->GetEntity().GetOrAddComponent<WaterSuppliesStatus>();
    }
    void GoOn() {
        VirodaMode::Get()->CompleteCurrentCenter();
        VirodaMode::Get()->LoadCenter(1);
        Pass(10);
    }
};

TEST_F(SuppliesTest, AnEarlierCityGoesOnMakingWater) {
    SupplyController& water = SupplyOf(0, SupplyId::Water);
    water.UpdateCurrent();
    EXPECT_FALSE(water.HasAny()) << "the player is still there";
    GoOn();
    water.UpdateCurrent();
    EXPECT_TRUE(water.IsFull()) << "nobody has seen it yet";

    StatusOf(0) = {};
    StatusOf(0).remained = 100;
    StatusOf(0).lastUpdateTime = TimeSystem::Get().DateTimeNow() - TimeSpan::FromHours(2);
    water.UpdateCurrent();
    EXPECT_NEAR(water.Current().AsFloat(), 100 + 2 * water.perHour.AsFloat(), 0.1);
    EXPECT_FALSE(SupplyOf(1, SupplyId::Water).IsAvailable());
}

TEST_F(SuppliesTest, AsMuchIsTakenAsFits) {
    GoOn();
    SupplyController& water = SupplyOf(0, SupplyId::Water);
    water.UpdateCurrent();
    const BigNumber before = water.Current();
    ISupplyReceiver& store = *ISupplyReceiver::GetSupplyReceiver(SupplyId::Water);
    const BigNumber room = store.TillCap();
    int gathered = 0;
    Lifetime life;
    Message::Receive<SupplyGatheredMessage>().Subscribe(life, [&] { ++gathered; });
    EXPECT_EQ(store.AddFromSupplies(water), room);
    EXPECT_TRUE(store.IsFull());
    EXPECT_EQ(water.Current(), before - room);
    EXPECT_EQ(gathered, 1);
    EXPECT_EQ(water.Extrude(-100), BigNumber(0)) << "a store that holds more than it should gives nothing back";
    EXPECT_EQ(water.Current(), before - room);
    EXPECT_EQ(gathered, 1);
}

TEST_F(SuppliesTest, AnOverfullStoreIsNotEmptiedByItsWell) {
    ICurrencyData& water = *Data(Currency::Water);
    water.SetCapGetter({});  // as during a battle, which may pay more than there is room for
    water.Add(10'000);
    EXPECT_EQ(WaterModuleController::Current()->ProductionProvider().ProductionResources(1, true).at(0).amount, 0);
}

TEST_F(SuppliesTest, ThePlayerTakesThemOnTheMap) {
    GoOn();
    const WaterSuppliesTabIndicator indicator;  // for a layout that wants it
    Lifetime showing;
    indicator.ShowAt(*Find("tabs[3]"), showing);
    const auto isWaiting = [this] { return Find("tabs[3]")->FindBelow("badge")->IsActive(); };
    EXPECT_TRUE(isWaiting());
    ICurrencyData& water = *Data(Currency::Water);
    const BigNumber room = ISupplyReceiver::GetSupplyReceiver(SupplyId::Water)->TillCap() * 0.95f;
    Data(Currency::Oil)->Add(10'000);
    water.Add(room);  // the well was quicker
    Pass(6);
    EXPECT_FALSE(isWaiting());
    water.TrySpend(room, CurrencySpendContext::Ignore());
    Pass(6);
    EXPECT_TRUE(isWaiting());
    Tap("tabs[3]");
    Tap("waterSupplies");
    EXPECT_EQ(Text("waterMapIndicator"), "1,500/1,500");
    EXPECT_EQ(Text("waterSupplies"), "2,220/3,600");
    Tap("oilSupplies");
    ui.HideUiElement(Screens::MapScreen);
    Pass(1);
    EXPECT_FALSE(isWaiting());
}

TEST_F(SuppliesTest, AQuestLeadsToThem) {
    GoOn();
    const auto quest = QuestsController::Current()->Quests().GetQuest(
        [](const Quest& each) { return each.Info().Name() == "C2_OldFriends"; });
    quest->Activate();
    quest->Info().HelperAction()();
    Pass(1);
    ASSERT_NE(Find("pointer"), nullptr);
    EXPECT_TRUE(Find("pointer")->Parent() == Find("waterSupplies"));
    Tap("oilSupplies");
    EXPECT_EQ(quest->State(), QuestState::Active);
    Tap("waterSupplies");
    EXPECT_EQ(quest->State(), QuestState::AwaitingForClaim);
}

TEST_F(SuppliesTest, WaterCountsWhenItIsTakenAndNoNoticeAsksForItWhileTheTankRunsOver) {
    GoOn();
    const auto quest = QuestsController::Current()->Quests().GetQuest(
        [](const Quest& each) { return each.Info().Name() == "C2_OldFriends"; });
    quest->Activate();
    EXPECT_TRUE(quest->Info().IsPossibleWithin(TimeSpan::FromHours(2)));
    ICurrencyData& water = *Data(Currency::Water);
    auto& absence = ICenter::Current()->CenterEntity().GetOrAddComponent<OfflineStatus>();
    absence.earned.Set(Currency::Water, ISupplyReceiver::GetAtHome(SupplyId::Water)->TillCap());
    EXPECT_FALSE(quest->Info().IsPossibleWithin(TimeSpan::FromHours(2))) << "the night's water is on its way";
    absence.earned.Clear();
    water.SetCapGetter({});  // as during a battle, which may pay more than there is room for
    water.Add(10'000);
    EXPECT_FALSE(quest->Info().IsPossibleWithin(TimeSpan::FromHours(2)));
    quest->Info().HelperAction()();
    Pass(1);
    Tap("waterSupplies");
    EXPECT_EQ(quest->State(), QuestState::Active);
    water.Spend(water.Amount(), CurrencySpendContext::Ignore());
    Tap("waterSupplies");
    EXPECT_EQ(quest->State(), QuestState::AwaitingForClaim);
}

// The second city has no oil module.
TEST_F(SuppliesTest, OilGoesIntoABarrelWhereThereIsNoModule) {
    GoOn();
    ISupplyReceiver* barrel = ISupplyReceiver::GetSupplyReceiver(SupplyId::Oil);
    ASSERT_NE(barrel, nullptr);
    EXPECT_EQ(barrel->Cap(), BigNumber(900));
    SupplyController& oil = SupplyOf(0, SupplyId::Oil);
    oil.UpdateCurrent();
    EXPECT_GT(barrel->AddFromSupplies(oil), BigNumber(0));
    EXPECT_FALSE(oil.HasAny());
    EXPECT_FALSE(SupplyOf(1, SupplyId::Oil).IsAvailable());
    EXPECT_TRUE(SingleCurrencyInstance(Currency::Oil, 1).CanSpend()) << "troops and skills cost oil";
}

// Tanks may be smaller in a new version of the game.
TEST_F(SuppliesTest, WhatATankHeldBeforeItShrankIsKept) {
    const BigNumber cap = ISupplyReceiver::GetSupplyReceiver(SupplyId::Water)->Cap();
    ICurrencyData& water = *Data(Currency::Water);
    water.SetCapGetter({});
    water.Add(cap * 3);
    Restart();
    host.Sleep(3600);
    Restart();
    EXPECT_GT(Data(Currency::Water)->Amount(), cap * 2);
}

// Older games kept the oil of such cities apart, where nothing could be paid with it.
TEST_F(SuppliesTest, TheOilOfOlderGamesCounts) {
    GoOn();
    Data(Currency::OilDontPick)->Add(300);
    ICurrencyData& oil = *Data(Currency::Oil);
    oil.Spend(oil.Amount(), CurrencySpendContext::Ignore());
    Lifetime life;
    const OilTempStorage barrel(life, 900);
    EXPECT_EQ(oil.Amount(), BigNumber(300));
    EXPECT_FALSE(Data(Currency::OilDontPick)->CanSpend(1));
}

}  // namespace dawn

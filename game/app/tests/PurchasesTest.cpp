/*
 * Buys gem packs in a running city and compares the balance before and after. One test covers the
 * bonus on a first purchase, the other a purchase that is still under way when the game starts
 * anew.
 */
#include "framework/session/IGameCycle.h"
#include "game/app/tests/CityTest.h"
#include "game/purchases/GamePurchases.h"
#include "game/purchases/PurchaseConfigs.h"
#include "game/purchases/PurchaseStatistics.h"

namespace dawn {

class PurchasesTest : public CityTest {
protected:
    void Buy(const char* id) {
        InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct(id), "test");
        Pass(2);
    }
    static int Gems() { return Data(Currency::Gems)->Amount()->AsInt(); }
};

TEST_F(PurchasesTest, TheFirstPackOfAKindHoldsMore) {
    const auto& pack = *InAppStore::Get()->FindProduct<GemsPurchaseConfig>();
    const int before = Gems();
    Buy(pack.ProductId().c_str());
    EXPECT_EQ(Gems() - before, pack.gems + pack.bonus);
    EXPECT_EQ(pack.ContentNow().amount, pack.gems);
    Buy(pack.ProductId().c_str());
    // Over two purchases the bonus is counted once. Both cost the same, so the average is the
    // price of one.
    EXPECT_EQ(Gems() - before, 2 * pack.gems + pack.bonus);
    EXPECT_EQ(GlobalInAppStatus::Get().AveragePerPurchase(), pack.segmentationPrice);
    EXPECT_TRUE(IsTold("in_app_purchase"));
    EXPECT_TRUE(IsTold("in_app_completed"));
}

TEST_F(PurchasesTest, WhatIsPaidWhileTheGameBeginsAnewComesWithIt) {
    const int before = Gems();
    InAppStore::Get()->InitiatePurchase(*InAppStore::Get()->FindProduct("gems_handful"));
    // No time passes after the purchase begins, so it has to finish in the game that starts here.
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
    EXPECT_EQ(Gems() - before, 160);
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
    EXPECT_EQ(Gems() - before, 160) << "it is saved";
}

}  // namespace dawn

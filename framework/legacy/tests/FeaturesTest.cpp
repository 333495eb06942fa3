/*
 * Tests battle pass rewards, analytics trackers and date timers against a host and a clock that
 * the fixture owns. Each test starts with a freshly filled type registry, in which Coins takes the
 * place of the controller that content calls "IntQuestController". Rewards then end in a static
 * sum that a test can read without holding the instance that was paid.
 */
#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/host/Host.h"
#include "framework/legacy/DateTimer.h"
#include "framework/legacy/LegacyBattlePass.h"

namespace dawn::utilities {

struct Coins : EntityController, IItem, IAnalyticsItem {
    void Grant(int amount) override { total += amount; }
    std::string ID() const override { return "coins"; }
    std::vector<std::string> StringParams() const override { return {"gold"}; }
    std::vector<int> IntParams() const override { return {}; }
    static inline int total = 0;
};

class OldFeatures : public testing::Test {
protected:
    // The registry is shared by the whole process, so it is emptied before it is filled and again
    // in the destructor. The members exist before this body runs; life is declared after clock and
    // so is destroyed before it.
    OldFeatures() {
        Types::Get().Clear();
        RegisterLegacy(Types::Get());
        AddClass<Coins>(Types::Get(), ClassID::IntQuestController);
        Coins::total = 0;
        ServicesRegistry::Register<ITimeService>(life, clock);
    }
    ~OldFeatures() override { Types::Get().Clear(); }

    struct Clock : ITimeService {
        // A fixed start plus the running real time: the date is the same in each run, yet timers
        // still advance.
        DateTime Now() const override { return DateTime(2063, 5, 4) + TimeSpan::FromSeconds(RealTime::Now()); }
    };
    Host host{{.contentFolder = ""}};
    Clock clock;
    Lifetime life;
};

// 25 points reach the steps at 10 and 20 but not the one at 30, so two rewards are ready.
TEST_F(OldFeatures, ABattlePassPaysEachStepOnce) {
    Assets::Get().AddText("pass.json5", R"({ "utilities.EntityBlueprint": {
        Coin: { controller: "IntQuestController" },
        Pass: { controller: "BattlePassController", components: [{ class: "utilities.BattlePassSettings", progression: [
            { points: 10, reward: { item: "Coin", amount: { value: 5 } } },
            { points: 20, reward: { item: "Coin", amount: { mode: "Range", minValue: 7, maxValue: 8 } } },
            { points: 30, reward: { item: "Coin" } },
        ] }] },
    } })");
    int told = 0, ready = 0;
    GlobalMessenger<ItemAmountChangedMessage>::Listen().Subscribe(life,
                                                                  [&](const auto& message) { told += message.delta; });
    std::shared_ptr<Entity> entity = Assets::Get().Find<EntityBlueprint>("Pass")->Generate();
    {
        Lifetime watching;
        auto* pass = entity->GetController<BattlePassController>();
        pass->ReadyToClaimAmount().Subscribe(watching, [&](int amount) { ready = amount; });
        pass->AddPoints(25);
        EXPECT_EQ(ready, 2);
        pass->Claim(0);
        // The second claim of the same step must change nothing: one reward stays ready and the
        // sum stays 5.
        pass->Claim(0);
        EXPECT_EQ(ready, 1);
        EXPECT_EQ(Coins::total, 5);
    }
    // The same function writes and reads, as the stream decides the direction. The claim of step 0
    // must survive: with it forgotten, 2 would be ready again.
    const std::string saved = SaveStream::Write(3000, [&](SaveStream& s) { SaveObject(s, entity); });
    SaveStream::Read(saved, 3000, [&](SaveStream& s) { SaveObject(s, entity); });
    auto* pass = entity->GetController<BattlePassController>();
    EXPECT_EQ(pass->GetReadyToClaimAmount(), 1);
    pass->Claim(1);
    // 5 from the first step plus a draw of 7 or 8. Comparing the sum with the messages shows that
    // the amount isn't drawn a second time for them.
    EXPECT_TRUE(Coins::total == 12 || Coins::total == 13) << Coins::total;
    EXPECT_EQ(told, Coins::total) << "one draw for both";
    // Points must go too: if only the claims were forgotten, the 25 points would make two steps
    // ready.
    pass->Reset();
    EXPECT_EQ(pass->GetReadyToClaimAmount(), 0);
}

TEST_F(OldFeatures, ACopyOfATrackerSharesItsSubscriptionUntilItHasItsOwn) {
    // Static because a member function of a local class can't use the automatic variables around
    // it.
    static std::string told;
    struct Shop : IAnalyticsItemSource {
        std::string ID() const override { return "shop"; }
        std::vector<std::string> StringParams() const override { return {}; }
        std::vector<int> IntParams() const override { return {}; }
    } shop;
    struct Tracker : AnalyticsItemTracker {
        std::unique_ptr<AnalyticsItemTracker> Clone() const override { return std::make_unique<Tracker>(*this); }
        void SendMessage(const IAnalyticsItemSource& source, const IAnalyticsItem& item, int delta) override {
            told += source.ID() + " " + item.StringParams()[0] + " " + std::to_string(delta) + " ";
        }
    } tracker;
    // Takes the text out while returning it, so each check sees the messages of its own grant.
    const auto grant = [] {
        const Coins coins;
        GlobalMessenger<ItemAmountChangedMessage>::Send({&coins, 2});
        return std::exchange(told, "");
    };
    const auto sharing = tracker.Setup(shop).Clone();
    auto own = tracker.Clone();
    EXPECT_EQ(grant(), "shop gold 2 ");
    // Now there are two subscriptions, the shared one and its own, so one grant is told twice.
    own->Setup(shop);
    EXPECT_EQ(grant(), "shop gold 2 shop gold 2 ");
    // Ends the subscription for the original tracker too; what is still told comes from own.
    sharing->Dispose();
    EXPECT_EQ(grant(), "shop gold 2 ");
    own = nullptr;
    EXPECT_EQ(grant(), "");
}

TEST_F(OldFeatures, ATimerCanBeMovedIntoThePast) {
    int calls = 0;
    DateTimer timer(TimeSpan::FromMinutes(30));
    timer.Start([&] { ++calls; });
    host.Pass(60);
    EXPECT_NEAR(timer.Progress(), 1 / 30.0f, 0.01f);
    // One minute of thirty had passed, so an hour back lies beyond the end. The callback runs
    // before Adjust returns, and Complete must not run it again.
    timer.Adjust(-TimeSpan::FromHours(1));
    EXPECT_EQ(calls, 1) << "inside the call";
    timer.Complete();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(timer.Progress(), 1);
}

}  // namespace dawn::utilities

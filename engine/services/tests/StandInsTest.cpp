#include "engine/services/StandIns.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"

namespace dawn {
namespace {

struct StandInsTest : testing::Test {
    Frame frame;
    std::string folder = testing::TempDir() + "outside";
    Device device{folder};
    std::unique_ptr<StandIns> outside;

    StandInsTest() {
        // A run that broke off may have left purchases here, which would then be remembered by the
        // first store.
        std::filesystem::remove_all(folder);
        Restart();
    }
    ~StandInsTest() override { std::filesystem::remove_all(folder); }
    void Restart() {
        outside.reset();
        outside = std::make_unique<StandIns>(folder);
    }
    void Pass(double seconds) {
        // Rounding adds a frame at times: ten steps of 0.1 sum to just under 1, so Pass(1) runs
        // eleven frames.
        for (double passed = 0; passed < seconds; passed += 0.1) frame.Run(0.1);
    }
};

// Notes what the store says.
struct Customer : IStoreListener {
    std::string heard;
    // False leaves a purchase open: the store reports it again at the next start, until
    // ConfirmPurchase closes it.
    bool canApply = true;
    // Kept so that transactions can be compared across a Restart.
    std::vector<StoreProductPtr> bought;
    Lifetime life;

    void OnInitialized() override { heard += "ready "; }
    void OnInitializeFailed(StoreFailure reason, const std::string&) override { heard += NameOf(reason) + " "; }
    bool ProcessPurchase(StoreProductPtr product) override {
        heard += product->definition.id + " ";
        bought.push_back(product);
        return canApply;
    }
    void OnPurchaseFailed(StoreProductPtr product, PurchaseFailure reason, const std::string&) override {
        heard += product->definition.id + ":" + NameOf(reason) + " ";
    }
    void Enter(IPlatformStore& store) {
        store.Initialize(life, {{"gems"}, {"map", ProductKind::NonConsumable}, {"vip", ProductKind::Subscription}},
                         *this);
    }
};

// Three starts on one folder: the first two hear of the same purchase, the third no longer does.
TEST_F(StandInsTest, ThePurchaseThatTheGameCannotApplyComesAgain) {
    Customer early, late;
    early.canApply = false;
    early.Enter(outside->store);
    EXPECT_EQ(outside->store.GetProduct("gems"), nullptr) << "not ready yet";
    Pass(1);
    EXPECT_FALSE(outside->store.GetProduct("gems")->receipt.size());
    outside->store.Buy("gems");
    Pass(1);
    EXPECT_EQ(early.heard, "ready gems ");
    EXPECT_EQ(Json::Parse(early.bought[0]->receipt)["TransactionID"].AsText(), early.bought[0]->transactionId);

    Restart();
    late.canApply = false;
    late.Enter(outside->store);
    Pass(1);
    EXPECT_EQ(late.heard, "ready gems ");
    // The same transaction shows that this is the old purchase and not a second one.
    EXPECT_EQ(late.bought[0]->transactionId, early.bought[0]->transactionId);
    outside->store.ConfirmPurchase(late.bought[0]->transactionId);
    Restart();
    late.heard.clear();
    // This customer still can't apply anything, so the silence comes from the confirmation alone.
    late.Enter(outside->store);
    Pass(1);
    EXPECT_EQ(late.heard, "ready ");
}

TEST_F(StandInsTest, TheStoreRemembersWhatIsBoughtForGood) {
    Customer customer;
    customer.Enter(outside->store);
    Pass(1);
    outside->store.Buy("map");
    outside->store.Buy("vip");
    Pass(1);
    Restart();
    customer.Enter(outside->store);
    Pass(1);
    EXPECT_NE(outside->store.GetProduct("map")->receipt, "");
    EXPECT_TRUE(outside->store.IsSubscribed("vip"));
    // A map that is already owned can't be bought again. The failure is heard at once, with no
    // frame in between.
    outside->store.Buy("map");
    outside->store.EndSubscription("vip");
    EXPECT_FALSE(outside->store.IsSubscribed("vip"));
    // The second start says only "ready": purchases that were applied are remembered but not
    // reported again.
    EXPECT_EQ(customer.heard, "ready map vip ready map:Unknown ");
}

TEST_F(StandInsTest, ASubscriptionEndsWhenNobodyPaysOn) {
    DateTime now(2025, 3, 1);
    // The clock reads the variable by reference, so moving it moves the device's time, while Pass
    // leaves it alone.
    device.utcTime = [&now] { return now; };
    Customer customer;
    customer.Enter(outside->store);
    Pass(1);
    for (int month = 0; month < 2; ++month) {
        outside->store.Buy("vip");
        Pass(1);
        // Bought on 1 March, the subscription still holds on 30 March and is over on 1 April. The
        // second round buys on that day and goes the same way.
        now += TimeSpan::FromDays(29);
        Restart();
        customer.Enter(outside->store);
        Pass(1);
        EXPECT_TRUE(outside->store.IsSubscribed("vip"));
        now += TimeSpan::FromDays(2);
        // No Restart comes before this, so the end must be noticed by the clock at the time of
        // asking.
        EXPECT_FALSE(outside->store.IsSubscribed("vip")) << "and can be bought again";
    }
}

// As it stands in the files of an older game.
TEST_F(StandInsTest, ASubscriptionWithoutATimeEndsToo) {
    DateTime now(2025, 3, 1);
    device.utcTime = [&now] { return now; };
    ASSERT_TRUE(ReplaceFile(folder + "/store.json", R"([{"product": "vip", "transaction": "1", "isOpen": false}])"));
    // Days 0 to 29 are subscribed, day 30 is not. Every day is a new start, so the 30 days must
    // count from the first one: counted anew each time, they would never run out.
    for (int day = 0; day < 31; ++day, now += TimeSpan::FromDays(1)) {
        Restart();
        Customer customer;
        customer.Enter(outside->store);
        Pass(1);
        EXPECT_EQ(outside->store.IsSubscribed("vip"), day < 30) << day;
    }
}

TEST_F(StandInsTest, APendingPurchaseArrivesAtTheNextStart) {
    Customer customer;
    customer.Enter(outside->store);
    Pass(1);
    // No failure, but no answer in this run either: the purchase is made and stays unreported.
    outside->store.buying.Next(std::nullopt, Never);
    outside->store.Buy("gems");
    Pass(60);
    EXPECT_EQ(customer.heard, "ready ");
    Restart();
    customer.Enter(outside->store);
    Pass(1);
    EXPECT_EQ(customer.heard, "ready ready gems ");
}

TEST_F(StandInsTest, TheStoreFollowsItsScripts) {
    Customer customer;
    // Holds for one call only; the second Enter gets the usual answer and succeeds.
    outside->store.initializing.Next(StoreFailure::Unavailable);
    customer.Enter(outside->store);
    Pass(1);
    customer.Enter(outside->store);
    Pass(1);
    outside->store.buying.Next(PurchaseFailure::UserCancelled);
    outside->store.Buy("gems");
    Pass(1);
    // One purchase with two reports: the first comes before Buy returns, the second a second
    // later.
    outside->store.buying.Next({{std::nullopt, InsideTheCall}, {std::nullopt, 1}});
    outside->store.Buy("gems");
    EXPECT_EQ(customer.heard, "Unavailable ready gems:UserCancelled gems ");
    Pass(2);
    EXPECT_EQ(customer.bought.at(1)->transactionId, customer.bought[0]->transactionId) << "reported twice";

    Callback<void(bool)> answer;
    // The store now waits for the player's answer, which the test keeps and gives when it likes.
    outside->store.askPlayer = [&](StoreProductPtr, Callback<void(bool)> given) { answer = given; };
    customer.heard.clear();
    outside->store.Buy("gems");
    answer(false);
    // Fails without asking the player, and the listener still gets a product that carries the
    // unknown id.
    outside->store.Buy("nothing that is sold");
    EXPECT_EQ(customer.heard, "gems:UserCancelled nothing that is sold:Unknown ");
}

TEST_F(StandInsTest, VideosRunAsWritten) {
    Lifetime life;
    std::string seen;
    IAds& ads = Outside::Get().ads;
    ads.Events().Subscribe(life, [&](const AdEvent& event) { seen += NameOf(event.kind) + " "; });
    // Nothing is loaded yet, so this gives DisplayFailed.
    ads.Show("unit");
    outside->ads.loading.Next(false);
    ads.Load("unit");
    Pass(1);
    ads.Load("unit");
    Pass(1);
    EXPECT_TRUE(ads.IsReady("unit"));
    // The reward may come after the video is closed, so a listener can't take Hidden for the end.
    outside->ads.showing.Next({{AdEventKind::Hidden, 0.1}, {AdEventKind::Rewarded, 0.5}});
    ads.Show("unit");
    // Showing uses the video up at once, before any of its events.
    EXPECT_FALSE(ads.IsReady("unit"));
    Pass(1);
    EXPECT_EQ(seen, "DisplayFailed LoadFailed Loaded Hidden Rewarded ");
}

TEST_F(StandInsTest, WhatTheStartWaitsForAlwaysEnds) {
    // Neither service ever answers by its script, yet both tasks are done after about 11 seconds,
    // though not after 5. They then hold region 0 and false.
    outside->ads.initializing.Next({}, Never);
    outside->online.initializing.Next(true, Never);
    Task<AdsConfiguration> ads = outside->ads.Initialize();
    Task<bool> online = outside->online.Initialize("production");
    Pass(5);
    EXPECT_FALSE(ads.IsDone() || online.IsDone());
    Pass(6);
    EXPECT_EQ(ads.Result().consentRegion, 0);
    EXPECT_FALSE(online.Result());
}

TEST_F(StandInsTest, TheCloudKeepsOneCopyAndWritesOneAtATime) {
    auto& cloud = outside->gameServices;
    EXPECT_FALSE(cloud.Write("save", {}).Result()) << "not signed in";
    Task<bool> signedIn = cloud.SignIn();
    Pass(1);
    ASSERT_TRUE(signedIn.Result());

    // The length is given because the zero byte would otherwise end the text after its first
    // character.
    std::string bytes("\n\0x\n", 4);
    cloud.writing.Next(true, ShortWait);
    Task<bool> written = cloud.Write("save", {bytes, TimeSpan(7), "today"});
    // The first write is still under way, so this one is refused at once and must not replace its
    // bytes.
    EXPECT_FALSE(cloud.Write("save", {}).Result());
    Pass(1);
    EXPECT_TRUE(written.Result());
    // A failed write must leave the old copy whole: the reads below still find the first bytes and
    // their 7 ticks.
    outside->gameServices.writing.Next(false);
    Task<bool> failed = cloud.Write("save", {"other", TimeSpan(9)});
    Pass(1);
    EXPECT_FALSE(failed.Result());

    Task<std::optional<TimeSpan>> played = cloud.Open("save");
    Task<std::optional<std::string>> read = cloud.Read("save"), none = cloud.Read("other");
    // Queued after the first Open has taken its answer, so only the second one fails.
    cloud.opening.Next(false);
    Task<std::optional<TimeSpan>> unopened = cloud.Open("save");
    Pass(1);
    EXPECT_EQ(played.Result(), TimeSpan(7));
    EXPECT_EQ(read.Result(), bytes);
    // A name that was never written reads as empty text, not as a failure.
    EXPECT_EQ(none.Result(), "");
    EXPECT_EQ(unopened.Result(), std::nullopt);
}

TEST_F(StandInsTest, EventsCanBeReadButNotWhoThePlayerIs) {
    outside->events.WriteTo(folder + "/events.txt");
    outside->firstAnalytics.Send("level_up", {{"level", 3}, {"hero", "Anna B"}, {"email", "a@b.c"}});
    outside->secondAnalytics.SetUserId("5f1");
    outside->secondAnalytics.SetUserProperty("custom_device_id", "5f1");
    std::string text = ReadFile(folder + "/events.txt").value();
    // Numbers stand bare, a text with a space is quoted, and the email is masked.
    EXPECT_NE(text.find(" first level_up level=3 hero=\"Anna B\" email=***\n"), text.npos) << text;
    EXPECT_EQ(text.find("5f1"), text.npos);
}

TEST_F(StandInsTest, TheStoreOffersNoReviewAndNoUpdate) {
    Task<ReviewError> review = outside->review.RequestFlow().value();
    Task<StoreUpdateInfo> update = outside->update.GetInfo().value();
    // The first GetInfo already has its answer, so this empties only the next one.
    outside->update.asking.Next(std::nullopt);
    EXPECT_FALSE(outside->update.GetInfo().has_value());
    Pass(1);
    EXPECT_EQ(NameOf(review.Result()), "PlayStoreNotFound");
    EXPECT_FALSE(update.Result().isUpdateAvailable);
}

}  // namespace
}  // namespace dawn

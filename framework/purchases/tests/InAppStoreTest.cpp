/*
 * Buys, restores and restarts against a simulated host whose store answers as the test scripts it,
 * then compares what the player has with what he paid. The fixture's small game can be busy, fail
 * to save, or be put back to an earlier save. A restart makes a new host over the same data
 * folder, so what is kept there outlives it, while a new player begins with that folder removed.
 * The product configs reach the player through one global pointer, which the fixture sets before
 * it registers them.
 */
#include "framework/purchases/InAppStore.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/random/Random.h"
#include "framework/core/MessageService.h"
#include "framework/purchases/InAppSubscriptions.h"
#include "framework/purchases/PurchaseButton.h"
#include "framework/session/UserIdService.h"

namespace dawn {
namespace {

// What the player has, and what is saved of it.
struct Game : IInAppCycleGameImplementation {
    struct Goods {
        int coins = 0, maps = 0;
        std::string status;
    };
    int coins = 0, maps = 0;
    // Mutable, because GetStatus is const and yet gives out a reference through which the status
    // can change.
    mutable InAppsStatusComponent status;
    bool isBusy = false, isDiskFull = false, isLoaded = true, canUseMaps = true;
    Goods saved;
    // What was reported since the last clearing, each with a space behind it. The tests compare
    // this text, so the order of the reports counts.
    std::string heard;

    bool IsPurchaseProcessingAvailable() const override { return !isBusy && InAppStore::Get()->IsActivated(); }
    InAppsStatusComponent& GetStatus() const override { return status; }
    // A full disk leaves the former save untouched, so a restart from it loses what was gained
    // since. Otherwise goods and status are captured together and can't disagree after a restart.
    bool SaveGame() override {
        if (isDiskFull) return false;
        saved = {coins, maps, SaveStream::Write(3000, [this](SaveStream& s) { status.Save(s); })};
        return true;
    }
    void Load(const Goods& goods) {
        coins = goods.coins;
        maps = goods.maps;
        // Without this a save that has no status bytes would go on with the status of the run
        // before. The status's Save method serves for reading as well as for writing.
        status = {};
        if (!goods.status.empty()) SaveStream::Read(goods.status, 3000, [this](SaveStream& s) { status.Save(s); });
        saved = goods;
    }
    void OnPurchaseCantBeInitiated(InitiatePurchaseFailureReason reason) override { heard += NameOf(reason) + " "; }
    void OnPurchaseFailed(PurchaseFailure reason) override { heard += NameOf(reason) + " "; }
    void OnPurchaseCompleted() override { heard += "completed "; }
    void OnPurchasesRestored(bool any) override { heard += any ? "restored " : "nothing "; }
};
Game* game = nullptr;

struct CoinsConfig : InAppPurchaseConfig {
    // The new count is also the answer: the first coin makes 0 into 1, which means applied.
    bool InnerTryApplyPurchase() override { return ++game->coins; }
};
struct MapConfig : InAppPurchaseConfig {
    // While maps can't be used, the count is not reached and the purchase stays unapplied.
    bool InnerTryApplyPurchase() override { return game->canUseMaps && ++game->maps; }
};
struct RadioConfig : InAppSubscriptionConfig {
    bool InnerTryApplyPurchase() override { return true; }
    void ApplyCurrentStatus() override { game->heard += ProductId() + ":" + NameOf(Status()) + " "; }
};

// The inner keys are the product ids by which the tests buy. Week and Month share a group, so one
// of them speaks for both.
constexpr const char* content = R"({
    CoinsConfig: { Coins: {} },
    MapConfig: { Map: { productType: "NonConsumable" } },
    RadioConfig: { Week: {}, Month: {} },
    InAppSubscriptionGroup: { Radio: { subscriptions: ["Week", "Month"] } },
})";

struct InAppStoreTest : testing::Test {
    std::string folder = testing::TempDir() + "in-app-store";
    std::unique_ptr<Host> host;
    Lifetime life;
    MessageService messages;
    Game player;
    // The save that this run began with. Starting from it again drops what was gained in between.
    Game::Goods backup;

    InAppStoreTest() {
        game = &player;
        // The registry is shared by the whole process. Types have to be in it before NewPlayer
        // starts a host with content that names them.
        Types::Get().Clear();
        Types::Get().Add<CoinsConfig>();
        Types::Get().Add<MapConfig>();
        Types::Get().Add<RadioConfig>();
        RegisterPurchases(Types::Get());
        ServicesRegistry::Register(life, messages);
        NewPlayer();
    }
    ~InAppStoreTest() override { Types::Get().Clear(); }

    void NewPlayer() {
        host.reset();
        std::filesystem::remove_all(folder);
        player.Load({});
        Start(player.saved);
    }
    // The program ends at once, and begins anew with that save.
    void Start(Game::Goods from) {
        // Otherwise the new host would be constructed while the old one still lives, both over the
        // same folder.
        host.reset();
        host = std::make_unique<Host>(Host::Options{.dataFolder = folder, .contentFolder = ""});
        Assets::Get().AddText("store", content);
        UserIdService::Get().MarkUserIdSet();
        backup = from;
        player.Load(from);
        // These two belong to the run that has ended. canUseMaps is left alone, so a test can keep
        // it off through a restart.
        player.isBusy = player.isDiskFull = false;
        host->frame.Own<InAppStore>().Activate(player);
        Pass(1);
        Store().OnGameLoaded();
        Pass(3);
    }
    void Pass(double seconds) { host->Pass(seconds, 0.25); }
    InAppStore& Store() { return *InAppStore::Get(); }
    void Buy(const char* id) { Store().InitiatePurchase(*Store().FindProduct(id)); }
    Script<std::optional<PurchaseFailure>>& Answers() { return host->outside.store.buying; }
};

// Everything that can come between a payment and its goods, in every order.
TEST_F(InAppStoreTest, EachPaymentGivesItsGoodsOnce) {
    int paid = 0;
    struct Event {
        const char* name;
        std::function<void()> happens;
    };
    using StoreAnswers = Script<std::optional<PurchaseFailure>>::Answers;
    auto pay = [&](StoreAnswers answers) {
        // Nobody pays for the same twice at a time.
        const bool isAsked = player.IsPurchaseProcessingAvailable() && !Store().IsPurchaseOpen("Coins");
        // An answer is queued only if the store is going to be asked. One left over would be taken
        // by a later purchase and spoil the count.
        if (isAsked) Answers().Next(answers);
        // No failure means paid, and the first answer decides: a second report of the same payment
        // adds nothing, and one that never arrives still counts as money spent.
        paid += isAsked && !answers[0].value;
        Buy("Coins");
    };
    const std::vector<Event> events = {
        {"paid",
         [&] {
             pay({{std::nullopt}});
             Pass(1);
         }},
        {"paid, reported twice",
         [&] {
             pay({{std::nullopt, 0.1}, {std::nullopt, 0.6}});
             Pass(1);
         }},
        {"paid, reported at the next start", [&] { pay({{std::nullopt, Never}}); }},
        {"paid while the game loads",
         [&] {
             pay({{std::nullopt}});
             // Set after the tap, since a busy game would not get as far as paying. The answer
             // then arrives while it can't be processed.
             player.isBusy = true;
             Pass(1);
         }},
        {"cancelled",
         [&] {
             pay({{PurchaseFailure::UserCancelled}});
             Pass(1);
         }},
        {"disk full", [&] { player.isDiskFull = true; }},
        {"goes on",
         [&] {
             // Both obstacles last until here or until a restart, so the events in between happen
             // under them.
             player.isBusy = player.isDiskFull = false;
             Pass(3);
         }},
        {"killed", [&] { Start(player.saved); }},
        {"back to the backup", [&] { Start(backup); }},
        {"map bought or restored",
         [&] {
             Buy("Map");
             Store().RestorePurchases();
             Pass(1);
         }},
    };
    // Ten events make 1000 stories of three steps, and 200 longer ones are drawn by chance.
    const size_t count = events.size(), all = count * count * count, longer = 200;
    // The fixed seed draws the same longer stories in each run, so a failure can be repeated.
    Random dice(25);
    for (size_t order = 0; order < all + longer; ++order) {
        NewPlayer();
        paid = 0;
        std::string story;
        const int steps = order < all ? 3 : dice.Int(4, 13);
        // The digits of the order pick the events, the lowest first: 123 gives 3, 2 and 1, which
        // are paid while the game loads, paid but reported at the next start, and paid but
        // reported twice.
        size_t rest = order;
        for (int step = 0; step < steps; ++step, rest /= count) {
            const Event& event =
                events[order < all ? rest % count : static_cast<size_t>(dice.Int(0, static_cast<int>(count)))];
            story += std::string(event.name) + ", ";
            event.happens();
        }
        player.isBusy = player.isDiskFull = false;
        // A last restart and restore let open payments arrive before the count. Fewer coins than
        // payments would be a loss, more would be goods given twice.
        Start(player.saved);
        Store().RestorePurchases();
        Pass(5);
        ASSERT_EQ(player.coins, paid) << story;
        // The outside store's receipt tells whether the map was bought. A return to an older save
        // must neither lose it nor give it twice.
        ASSERT_EQ(player.maps, host->outside.store.GetProduct("Map")->receipt.empty() ? 0 : 1) << story;
        ASSERT_FALSE(Store().IsPurchaseOpen("Coins")) << story;
    }
}

TEST_F(InAppStoreTest, ThePlayerHearsWhatBecomesOfHisPurchase) {
    player.heard.clear();
    Answers().Next(PurchaseFailure::UserCancelled);
    Buy("Coins");
    Pass(1);
    host->outside.store.products["Map"].isAvailable = false;
    Buy("Map");
    player.isBusy = true;
    Buy("Coins");
    EXPECT_EQ(std::exchange(player.heard, ""), "UserCancelled ProductNotAvailable GameNotReadyForProcessing ");

    player.isBusy = false;
    // Nothing is queued here and yet the purchase is completed below: without a scripted answer
    // the outside store accepts.
    Buy("Coins");
    EXPECT_TRUE(Store().IsPurchaseOpen("Coins"));
    player.isBusy = true;
    Pass(3);
    EXPECT_EQ(player.heard, "") << "it is paid, but he has got nothing yet";
    player.isBusy = false;
    Pass(3);
    EXPECT_EQ(player.heard, "completed ");
}

TEST_F(InAppStoreTest, ASubscriptionIsWhatTheStoreSaysOfIt) {
    EXPECT_EQ(player.heard.find("Week"), std::string::npos) << "one speaks for both";
    // Only the beginning is compared, here the 20 characters of one report, as others may follow.
    EXPECT_EQ(std::exchange(player.heard, "").substr(0, 20), "Month:NotSubscribed ");
    Buy("Week");
    Pass(1);
    player.heard.clear();
    Start(player.saved);
    EXPECT_EQ(std::exchange(player.heard, "").substr(0, 16), "Week:Subscribed ");
    host->outside.store.EndSubscription("Week");
    // No time passes after this, so the changed status has to be applied within the call.
    Store().ResolveSubscriptions();
    EXPECT_EQ(player.heard.substr(0, 20), "Month:NotSubscribed ");
}

TEST_F(InAppStoreTest, WhoHasLostHisGameGetsNoSubscriptionBackThatHadEnded) {
    for (const char* bought : {"Map", "Coins", "Coins", "Coins", "Week"}) {
        Buy(bought);
        Pass(1);
    }
    host->outside.store.EndSubscription("Week");
    player.canUseMaps = false;  // that one waits, perhaps for weeks
    // The save is empty but the data folder stays, so the three coins must come back from outside
    // the save, even with the map still waiting.
    Start({});
    Pass(10);
    EXPECT_EQ(player.coins, 3);
    EXPECT_FALSE(As<InAppSubscriptionConfig>(Store().FindProduct("Week"))->IsSubscribed());
}

TEST_F(InAppStoreTest, ATapTooManyBuysNothing) {
    Buy("Coins");
    // No time has passed since the first tap, so that purchase is still open and this one must
    // come to nothing.
    Buy("Coins");
    Pass(3);
    EXPECT_EQ(player.coins, 1);
    Buy("Coins");
    Pass(3);
    EXPECT_EQ(player.coins, 2);
}

TEST_F(InAppStoreTest, PricesAreWrittenSoThatNobodyIsMistaken) {
    struct Case {
        const char *text, *code;
        double price;
        const char* shown;
    };
    // The store's text is kept where it fits the currency: "$4.99" stays for USD, but becomes "MXN
    // 4.99" for MXN. An empty text stays empty as long as the product is sold.
    for (const Case& each :
         {Case{"$4.99", "USD", 4.99, "$4.99"}, Case{"$4.99", "MXN", 4.99, "MXN 4.99"},
          Case{"160 €", "EUR", 160, "160 €"}, Case{"\U00013080 160", "JPY", 160, "JPY 160"}, Case{"", "USD", 1, ""}}) {
        NewPlayer();  // the first price decides for a whole run
        StoreProduct product{.priceText = each.text, .currencyCode = each.code, .price = each.price};
        EXPECT_EQ(GetLocalizedPrice(&product), each.shown);
        product.isAvailable = false;
        EXPECT_EQ(GetLocalizedPrice(&product), "-");
    }
}

}  // namespace
}  // namespace dawn

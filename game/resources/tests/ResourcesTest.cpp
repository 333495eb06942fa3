/*
 * Checks stores, providers, prices, skins and shown amounts. The fixture fills the type registry,
 * registers the account's stores with life and gathers analytics messages as text in events; tests
 * then change stores and compare amounts, deltas or that text. The city's stores exist but are not
 * registered, so a test that needs them through Data registers them itself. BigNumber takes a base
 * and a count of thousands: BigNumber(1.5f, 2) is 1.5 million.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Log.h"
#include "engine/canvas/Graphic.h"
#include "engine/content/Assets.h"
#include "engine/content/FieldsJson.h"
#include "engine/random/Random.h"
#include "engine/scene/World.h"
#include "framework/core/MessageService.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Components.h"
#include "framework/entities/Entity.h"
#include "framework/time/TimeSystem.h"
#include "game/numbers/ProgressiveValues.h"
#include "game/resources/BigNumberCountdown.h"
#include "game/resources/CurrencyInstance.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/resources/ResourceSkin.h"
#include "game/resources/WhatIsMissing.h"

namespace dawn {
namespace {

struct ResourcesTest : testing::Test {
    // Comes before life, so it is destroyed after it: a registration that is undone, such as that
    // of ResourceSkinProvider, looks up the running frame once more.
    Frame frame;
    Lifetime life;
    VersionsController versions{"0.26.3"};
    MessageService messages;
    GlobalCurrencyStatus account;
    LocalCurrencyStatus city;
    std::string events;  // as analytics get them

    ResourcesTest() {
        Types& types = Types::Get();
        types.Clear();
        RegisterGraphics(types);
        RegisterEntities(types);
        RegisterNumbers(types);
        RegisterResources(types);
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
        CurrencyProvider::Get().Register(life, account);
        // Writes a line for each analytics message: its id, then the values without their names.
        // Other messages are passed over.
        messages.OnMessagePublished().Subscribe(life, [this](const AnyMessage& message) {
            const auto* event = message.As<IProjectAnalyticsMessage>();
            if (!event) return;
            EventParameters parameters;
            event->FillInParameters(parameters);
            events += event->Id();
            for (const auto& [name, value] : parameters.Values()) events += " " + value.Write();
            events += "\n";
        });
    }
    ~ResourcesTest() override { Types::Get().Clear(); }
};

}  // namespace

TEST_F(ResourcesTest, AStoreWithACapTakesWhatFits) {
    CurrencyData store(80);
    std::vector<BigNumber> deltas;
    store.OnValueChangedByDelta().Subscribe(life, [&](BigNumber delta) { deltas.push_back(delta); });
    store.SetCapGetter([] { return 100; });
    CurrencyAddContext context = CurrencyAddContext::Unknown();
    context.SetCurrency(Currency::Water);
    EXPECT_EQ(store.CanBeAdded(50), 20);
    // From 80 to the cap of 100 there is room for 20 of the 50; the event still says 50, beside
    // the new amount of 100.
    EXPECT_EQ(store.Add(50, context), 20);
    EXPECT_EQ(events, "game_currency_add \"water\" 50 100 \"unknown\"\n") << "what was asked for";
    store.SetCapGetter({});
    store.Add(50);
    store.SetCapGetter([] { return 100; });
    EXPECT_EQ(store.CanBeAdded(10), 0);
    // Nothing fits, but a delta of 0 is told all the same, as the list at the end shows.
    store.Add(10);
    EXPECT_EQ(store.Amount(), 150) << "what was there before the cap stays";
    // Unlike Add, TryAdd with a cap also cuts down what is there: 150 becomes 100, and the result
    // is -50.
    EXPECT_EQ(store.TryAdd(0, 100), -50) << "a new cap is enforced";
    EXPECT_EQ(deltas, (std::vector<BigNumber>{20, 50, 0, -50}));
}

TEST_F(ResourcesTest, AStoreNeverGivesMoreThanItHas) {
    CurrencyData store(20);
    EXPECT_FALSE(store.TrySpend(30, CurrencySpendContext::Unknown()));
    EXPECT_EQ(store.Amount(), 20);
    CurrencySpendContext context("hero_level_upgrade", {{"hero", "Anna"}, {"level", 3}});
    context.SetCurrency(Currency::CardLevelResource);
    // Spend takes what there is, where TrySpend refuses: 30 from 20 leaves 0, and the event says
    // 20.
    store.Spend(30, context);
    EXPECT_EQ(store.Amount(), 0);
    // Analytics call CardLevelResource nitra. The parameters arrive as one string of JSON, so its
    // quotes and line breaks are escaped once more.
    EXPECT_EQ(events,
              "game_currency_spend \"nitra\" 20 0 \"hero_level_upgrade\" "
              R"("{\n  \"hero\": \"Anna\",\n  \"level\": 3\n}")"
              "\n");
}

TEST_F(ResourcesTest, WhatIsNoNumberChangesNoStore) {
    LogReader before = SetLogReader([](LogLevel, const std::string&) {});
    CurrencyData store(20);
    // A plain comparison with the store would not stop all of these: a price of minus infinity is
    // below any amount, and NaN is neither less nor more than one. Each way to change a store must
    // leave the 20 alone.
    for (float base : {std::nanf(""), INFINITY, -INFINITY}) {
        EXPECT_FALSE(store.TrySpend(BigNumber(base, 0), CurrencySpendContext::Ignore())) << base;
        store.Spend(BigNumber(base, 0), CurrencySpendContext::Ignore());
        store.Add(BigNumber(base, 0));
        store.TryAdd(BigNumber(base, 0), 100);
        EXPECT_EQ(store.Amount(), 20) << base;
    }
    SetLogReader(before);
}

TEST_F(ResourcesTest, EachCurrencyIsFoundWhereItIsKept) {
    EXPECT_NE(Data(Currency::Gems), nullptr);
    EXPECT_EQ(Data(Currency::CenterResource1), nullptr) << "no city is loaded";
    EXPECT_EQ(Data(Currency::MergeTwoItem), nullptr);
    Lifetime whileLoaded;
    CurrencyProvider::Get().Register(whileLoaded, city);
    EXPECT_EQ(Data(Currency::CenterResource1), &city.GetResource(Currency::CenterResource1));
    EXPECT_NE(Data(Currency::Gears), nullptr);
    ICurrencyData& endless = *Data(Currency::InfiniteResource2);
    EXPECT_TRUE(endless.TrySpend(BigNumber(5, 40), CurrencySpendContext::Unknown()));
    EXPECT_EQ(endless.DisplayedValue(), "∞");
    whileLoaded.End();
    EXPECT_EQ(Data(Currency::Gears), nullptr);
}

TEST_F(ResourcesTest, AllStoresAreListedAsOftenAsTheyAreOffered) {
    const auto listed = [](Currency currency) {
        return std::ranges::count(CurrencyProvider::Get().GetAll(),
                                  std::pair<Currency, ICurrencyData*>(currency, Data(currency)));
    };
    EXPECT_EQ(listed(Currency::Gems), 1);
    EXPECT_EQ(listed(Currency::Water), 0);
    Lifetime loaded;
    CurrencyProvider::Get().Register(loaded, city);
    // The account is now registered twice, and GetAll lists its stores for each time.
    CurrencyProvider::Get().Register(loaded, account);
    EXPECT_EQ(listed(Currency::Gems), 2);
    EXPECT_EQ(listed(Currency::Water), 1);
    // Ends what was registered with loaded: the city and the second entry of the account. The
    // first one hangs on life and stays.
    loaded.Renew();
    EXPECT_EQ(listed(Currency::Gems), 1);
}

TEST_F(ResourcesTest, NotEverythingHasAPriceInABargain) {
    using enum Currency;
    for (const Currency currency : {CenterResource1, Oil, Gems, RaidBeer, ArmyTrucks, ChestRare, TimeSkip2})
        EXPECT_TRUE(IsBargainReward(currency)) << NameOf(currency);
    for (const Currency currency : {OilDontPick, CenterFood, EventCash, ChestCommon, TimeSkipSuperSmall})
        EXPECT_FALSE(IsBargainReward(currency)) << NameOf(currency);
}

TEST_F(ResourcesTest, StoresAreSavedInTheirOrder) {
    Data(Currency::Gems)->Add(BigNumber(1.5f, 2));
    Data(Currency::KeyChestLegendary)->Add(2);
    city.GetResource(Currency::Oil).Add(7);
    std::string bytes = SaveStream::GetBytes({&account, &city});
    auto [loaded, loadedCity] = SaveStream::LoadFromBytes<GlobalCurrencyStatus, LocalCurrencyStatus>(bytes);
    ICurrencyData* store = nullptr;
    ASSERT_TRUE(loaded->Get(Currency::Gems, store));
    EXPECT_EQ(store->Amount(), BigNumber(1.5f, 2));
    ASSERT_TRUE(loaded->Get(Currency::KeyChestLegendary, store));
    EXPECT_EQ(store->Amount(), 2);
    EXPECT_EQ(loadedCity->GetResource(Currency::Oil).Amount(), 7);
    // The length is given because the text has zero bytes, at which a string made from the bare
    // pointer would end.
    const std::string gems("\x21\x4E\x00\x00\xC0\x3F\x02\x00\x00\x00", 10);
    EXPECT_NE(bytes.find(gems), std::string::npos);
    EXPECT_EQ(SaveStream::GetBytes({loaded.get(), loadedCity.get()}), bytes);
}

TEST_F(ResourcesTest, WaterAndOilLeaveTheResourcesOfOldCities) {
    // Each place gets 100 plus its number, so an amount tells where it came from.
    for (int i = 0; i < 14; ++i) city.GetResource(static_cast<Currency>(i)).Add(100 + i);
    EXPECT_TRUE(city.FixWaterOil());
    std::vector<int> amounts;
    for (int i = 0; i < 18; ++i) amounts.push_back(city.GetResource(static_cast<Currency>(i)).Amount()->AsInt());
    // Old places 0 and 3 end up at 16 and 17. Places 1 and 2 move down by one, 4 to 13 by two,
    // while 12 and 13 keep their amounts as well.
    EXPECT_EQ(amounts,
              (std::vector<int>{101, 102, 104, 105, 106, 107, 108, 109, 110, 111, 112, 113, 112, 113, 0, 0, 100, 103}));
    EXPECT_EQ(FixedAfterWaterOilShift(Currency::CenterResource12), Currency::CenterResource10);
    EXPECT_EQ(FixedAfterWaterOilShift(Currency::Gems), Currency::Gems);
    Currency old = Currency::CenterResource1;
    EXPECT_TRUE(FixAfterWaterOilShift(old));
    EXPECT_FALSE(FixAfterWaterOilShift(old)) << "it is water now";
}

TEST_F(ResourcesTest, PricesAreSpentWholeOrNotAtAll) {
    CurrencyProvider::Get().Register(life, city);
    CurrencyInstance price({{Currency::Gems, 10}, {Currency::Gems, 5}, {Currency::Gears, 3}});
    EXPECT_EQ(price.Currencies().size(), 2u);
    std::string told;
    messages.Receive<CurrencyAmountChangedMessage>().Subscribe(life, [&](const CurrencyAmountChangedMessage& change) {
        told += NameOf(change.currency) + " " + change.delta.ToString() + " " + change.newValue.ToString() + "; ";
    });
    // An Add on the store itself sends no CurrencyAmountChangedMessage, so told lacks these 20,
    // while the Grant below is in it.
    Data(Currency::Gems)->Add(20);
    // There are no Gears yet, so the 20 Gems must stay, though they would be enough for their
    // part.
    EXPECT_FALSE(price.TrySpend(CurrencySpendContext("speedup_building")));
    EXPECT_EQ(Data(Currency::Gems)->Amount(), 20);
    SingleCurrencyInstance(Currency::Gears, 4).Grant();
    EXPECT_TRUE(price.TrySpend(CurrencySpendContext("speedup_building")));
    EXPECT_EQ(told, "Gears 4 4; Gems -15 5; Gears -3 1; ");
    EXPECT_EQ(events,
              "game_currency_spend \"gems\" 15 5 \"speedup_building\"\n"
              "game_currency_spend \"gears\" 3 1 \"speedup_building\"\n");

    // A difference may go below zero, and keeps a currency that only the price has: 10 - 15 is -5,
    // and 0 - 3 is -3.
    CurrencyInstance rest = CurrencyInstance(Currency::Gems, 10) - price;
    EXPECT_EQ(rest.Get(Currency::Gems), -5);
    EXPECT_EQ(rest.Get(Currency::Gears), -3);
    EXPECT_EQ((price / 3).Get(Currency::Gems), 5);
    EXPECT_EQ(price.Get(Currency::Gems), 15);
}

TEST_F(ResourcesTest, AnErrorOfThoseWhoWatchLeavesNoPriceHalfPaid) {
    LogReader before = SetLogReader([](LogLevel, const std::string&) {});
    Data(Currency::Gems)->Add(50);
    Data(Currency::ArenaTickets)->Add(50);
    const auto fail = [] { throw InvalidOperation("its counter is gone"); };
    // Four listeners to the payment throw. If one of these errors broke off TrySpend after the
    // Gems, the tickets would not be paid; instead 50 - 20 leaves 30 and 50 - 30 leaves 20.
    Data(Currency::Gems)->Amount().Changes().Subscribe(life, fail);
    Data(Currency::Gems)->OnValueChangedByDelta().Subscribe(life, fail);
    Message::Receive<CurrencySpendMessage>().Subscribe(life, fail);
    Message::Receive<CurrencyAmountChangedMessage>().Subscribe(life, fail);
    const CurrencyInstance price({{Currency::Gems, 20}, {Currency::ArenaTickets, 30}});
    EXPECT_TRUE(price.TrySpend(CurrencySpendContext::Unknown()));
    EXPECT_EQ(Data(Currency::Gems)->Amount(), 30);
    EXPECT_EQ(Data(Currency::ArenaTickets)->Amount(), 20);
    SetLogReader(before);
}

TEST_F(ResourcesTest, AmountsOfDesignersBecomeNumbers) {
    struct Incomes : ICurrencyIncomeSubProvider {
        bool Get(Currency id, CurrencyIncomeInfo& value) override {
            value.maxIncome = 2;
            return id == Currency::CenterFood;
        }
    } incomes;
    CurrencyIncomeProvider::Get().Register(life, incomes);
    // 10 minutes are 600 seconds, which at an income of 2 a second make 1200. The minimum lifts
    // the value to 5000 but leaves the shown time as it is.
    auto timed = ManagedCurrencyInfo::Timed(Currency::CenterFood, 10, 0);
    EXPECT_EQ(timed.GetValue().amount, 1200);
    timed.minAbsoluteAmount = 5000;
    EXPECT_EQ(timed.GetValue().amount, 5000);
    EXPECT_EQ(timed.DisplayedValue(), "10 min");

    ManagedCurrencyInfo random{.amountType = AmountType::AbsoluteRandom, .minAmount = 3, .maxAmount = 2500};
    EXPECT_EQ(random.DisplayedValue(), "3-2500");
    // Both draws are rounded to thousands, halves to the even one: 1.5 and 2.5 give 2, that is
    // 2000. Modify below rounds alike, 4.5 to 4 and 7.5 to 8.
    for (int drawn : {1500, 2500}) {
        Random::Engine().Script({static_cast<double>(drawn)});
        EXPECT_EQ(random.AsAbsolute().GetValue().amount, BigNumber(2, 1)) << drawn;
    }
    ManagedCurrencyInfo fixed{.amount = 3};
    fixed.Modify(1.5f);
    EXPECT_EQ(fixed.amount, 4);
    fixed.amount = 5;
    fixed.Modify(1.5f);
    EXPECT_EQ(fixed.amount, 8);
}

TEST_F(ResourcesTest, HasteHasItsPrice) {
    struct Case {
        float minutes, multiplier;
        int gems;
    };
    // 90 minutes at 0.5 cost 45; half a minute, none at all and an endless time each cost 1.
    for (const Case& c : {Case{0.5f, 1, 1}, {90, 0.5f, 45}, {0, 1, 1}, {INFINITY, 1, 1}}) {
        EXPECT_EQ(SpeedUpCost(c.minutes, c.multiplier).amount, c.gems) << c.minutes;
    }
    EXPECT_EQ(SpeedUpCost(nullptr, 1).amount, 0);
    SimpleTimer idle;
    EXPECT_EQ(SpeedUpCost(&idle, 1).amount, 1);
}

TEST_F(ResourcesTest, LabelsCountUpToAnAmount) {
    World world;
    Label& label = SceneObject::Create("amount").Add<Label>();
    auto count = FromJson<std::shared_ptr<TweenHandler>>(Json::Parse(R"({ class: "BigNumberCountdownTweenComponent",
        duration: 1, toGetter: { manualValue: "12K", selectManually: true } })"));
    As<BigNumberCountdownTweenComponent>(count)->text = &label;
    TweenConstructor constructor;
    constructor.steps = {{.tweenComponent = count}};
    constructor.GetTween().Restart(life);
    // Half of the one second is not enough for the full amount; the four steps below go past the
    // end.
    for (int i = 0; i < 2; ++i) frame.Run(0.25);
    EXPECT_NE(label.Text(), "12K");
    for (int i = 0; i < 4; ++i) frame.Run(0.25);
    EXPECT_EQ(label.Text(), "12K");
}

TEST_F(ResourcesTest, ContextsNameWhatAnalyticsCount) {
    struct Case {
        Currency currency;
        const char* name;
    };
    for (const Case& c : {Case{Currency::Gems, "gems"},
                          {Currency::TimeSkipSuperSmall, "supply_box_super_small"},
                          {Currency::ConstructionTicketsSmall, "construction_tickets_small"}}) {
        EXPECT_EQ(AnalyticsName(c.currency), c.name);
    }
    CurrencyAddContext offer = CurrencyAddContext::OfferPurchase("Feast", "store");
    EXPECT_EQ(offer.GetParam("offer"), "Feast");
    // 3 billion don't fit into an int of 32 bits, whose limit is 2147483647, so they become -1; 2
    // billion fit.
    offer.SetAmount(BigNumber(3, 3));
    EXPECT_EQ(offer.Amount(), -1);
    offer.SetAmount(BigNumber(2, 3));
    EXPECT_EQ(offer.Amount(), 2000000000);
}

TEST_F(ResourcesTest, TheGamesContentHasASkinForEveryCurrencyOfTheAccount) {
    Assets& assets = Assets::Get();
    assets.SetStandIn<Sprite>(Sprite::Named);
    assets.AddFolder("content/resources");
    assets.AddText("chests",
                   "{ Sprite: { ChestCommonIcon: {}, ChestRareIcon: {}, ChestEpicIcon: {}, ChestLegendaryIcon: {} } }");
    EXPECT_EQ(assets.Check(), std::vector<std::string>());
    const auto* builder = assets.Find<EntityBuilder>("AccountResources");
    ASSERT_TRUE(builder);
    // Register does nothing without settings, so a builder that lacks them would show up below as
    // a missing skin for each currency.
    ResourceSkinProvider::Get().Register(life, builder->GetComponent<ResourcesSkinSettings>());
    for (Currency currency : ValuesOf<Currency>()) {
        // Only the account's settings are registered here; what a city makes has its skins in the
        // settings of that city.
        if (IsProductionResource(currency) || currency == Currency::Invalid) continue;
        EXPECT_NE(Skin(currency), nullptr) << NameOf(currency);
    }
}

// Otherwise the player would read "304/304" below a price that he can't pay.
TEST_F(ResourcesTest, WhatIsLessReadsAsLess) {
    // 303.7 is cut to 303 and not rounded. 27.01M and 27.04M read alike, so one step of 0.05%
    // gives 26.9965M. 304.7 is enough and stays, and 0.2 is below 1, where the steps end.
    const struct {
        BigNumber owned, needed;
        const char* shown;
    } all[] = {{303.7f, 304, "303"}, {304.1f, 304.2f, "303"}, {BigNumber(27.01f, 2), BigNumber(27.04f, 2), "26.9M"},
               {304.7f, 304, "304"}, {0.2f, 0.3f, "0"},       {500, 10'000, "500"}};
    for (const auto& one : all) EXPECT_EQ(ShownBeside(one.owned, one.needed), one.shown);
}

}  // namespace dawn

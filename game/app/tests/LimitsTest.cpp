/*
 * Brings a city and a hero card to the edge of what they can hold, and checks that a purchase
 * there is either refused or worth its price. The first test sends a table of purchases through
 * the same steps: make room, prepare, narrow the room, open the screen, pay, and compare what went
 * with what came. The fixture's helpers fix the stocks beforehand. The second test taps nothing.
 * It walks through the cost settings of five cities, notes prices above the matching tank, and
 * then holds the oil of the raids against the largest oil tank it met, so the raids have to come
 * last.
 */
#include "game/ads/AdsController.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/JokerCards.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/drifters/DrifterExchanges.h"
#include "game/drifters/DrifterScreenIds.h"
#include "game/inventory/InventoryService.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/StorageModules.h"
#include "game/offers/AdsOffers.h"
#include "game/raids/RaidMechanic.h"
#include "game/screens/drifters/DrifterScreens.h"
#include "game/screens/inventory/ConsumablePopups.h"
#include "game/subscriptions/OneTimeSubscriptions.h"
#include "game/ui/PriceButton.h"

namespace dawn {

// Limits, and what they cost.
class LimitsTest : public CityTest {
protected:
    LimitsTest() {
        VirodaMode::Get()->CheatLoadCenter(1);
        Pass(15);
    }
    static BigNumber Amount(Currency currency) { return Data(currency)->Amount(); }
    static ISupplyReceiver& Tank() { return *ISupplyReceiver::GetSupplyReceiver(SupplyId::Water); }
    // Empties the tank and then fills the rest, so the result does not depend on what was in it.
    // With a share of 0.1 the tank is nine tenths full, with 0 it is full, with 1 it is empty.
    static void FreeTheTank(float share) {
        Data(Currency::Water)->Spend(Amount(Currency::Water), CurrencySpendContext::Ignore());
        Give(Currency::Water, Tank().Cap() * (1 - share));
    }
    // Sets the stock by spending it all and giving anew, so repeated calls do not add up.
    static void SetAmount(Currency currency, int amount) {
        Data(currency)->Spend(Amount(currency), CurrencySpendContext::Ignore());
        Give(currency, amount);
    }
    // Leaves a hero short of some shards for his last star, in proportion to `share`.
    static void FreeTheHero(float share) {
        CharacterCard& hero = *ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Wrenchgirl);
        // The hero stops one star below the highest, so that the last star is the limit under
        // test. On later calls he is there already and the loop after this does nothing.
        const int last = CharacterCard::MaxStarLevel - 1;
        while (hero.StarLevel() < last) hero.StarLevelUp();
        const int lacking = RoundToInt(share * 10);
        // A share of 0.1 leaves one shard lacking, 1 leaves ten and 0 none. The sum is negative
        // when he has more than wanted: after a round with share 0, making full room takes ten
        // shards away again.
        hero.AddShards(hero.Config().ShardsToStarLevel(last) - lacking - hero.Shards(), CurrencyAddContext::Ignore());
    }
    // Lets the player miss water. Somebody who needs more than the tank holds is led nowhere else.
    static void MissWater() {
        // With a full tank the need must be above the cap, or nothing would be missing. Otherwise
        // one whole tank is asked for, which is more than the tenth of room in the middle case.
        const float share = Tank().IsFull() ? 1.6f : 1;
        Message::Publish(NotEnoughResourceMessage{Currency::Water, Tank().Cap() * share});
    }
    // Lets the pirate come while there is still room.
    void MeetThePirate() {
        OneTimeSubscriptionService::Get()->isNewSubscriptionAvailable = false;  // it would offer itself in between
        // Both halls and both goods are provided for, since her price may be in either of them.
        for (const RefContext hall : {Places::Module_Resource_1, Places::Module_Resource_2}) Module(hall).SetLevel(2);
        for (const Currency goods : {Currency::CenterResource1, Currency::CenterResource2}) SetAmount(goods, 100'000);
        DrifterController& pirate = DrifterMechanic::Get()->GetDrifter(DrifterId::PirateChick);
        const auto exchange = std::dynamic_pointer_cast<TradeDrifterExchange>(pirate.SharedExchange());
        // What she offers differs from visit to visit, so she is sent away and called again until
        // her second option is water. TalkToThePirate relies on that position. After fifty
        // attempts the test fails here, not later at a tap that finds the wrong goods.
        for (int i = 0; i < 50; ++i) {
            pirate.OnCenterUnload();
            if (pirate.IsForbiddenToAppear()) continue;
            pirate.AppearInCenter(600);
            const auto offered = exchange->ExchangeOptions();
            if (offered.size() == 2 && offered[1]->RewardInfo()->Icon() == Icon(Currency::Water)) return;
        }
        FAIL() << "she has no water";
    }
    // Needs a visit arranged by MeetThePirate, because it picks the option at index 1 without
    // looking at what it is.
    void TalkToThePirate() {
        DrifterMechanic::Get()->GetDrifter(DrifterId::PirateChick).StartInteraction();
        Pass(2);
        // The picture chooses, too.
        const auto* panel = As<DrifterPopup>(ui.GetActiveUiElement(Screens::DrifterPopup))->tradePanel.Get();
        // The picture's place on the screen is read straight from its rectangle, so the layout has
        // to be up to date before the tap is aimed.
        Screen::Get().UpdateLayout();
        const RectTransform* picture = panel->options->Panels()[1]->reward->picture->Owner().Rect();
        Input::Get().Tap(Screen::Get().ToPixel(picture->WorldRect().Center()));
        Pass();
    }
};

// With no room nothing is taken. With less than it says, the player reads that before he pays. With room he gets it.
TEST_F(LimitsTest, WhoeverPaysGetsSomething) {
    // One row of the table. The defaults suit a purchase of water, so a row names just what
    // differs; the jokers replace the goods, the way to make room and the text.
    struct WayToPay {
        const char* name;
        std::function<void()> open;      // opens what the player sees before he pays
        std::vector<const char*> taps;   // the taps by which he pays
        std::function<BigNumber()> has;  // how much he has of what it costs
        std::function<BigNumber()> gets = [] { return Amount(Currency::Water); };
        std::function<void(float share)> free = FreeTheTank;  // makes room for that share of the limit
        std::function<void()> before = [] {};                 // done while there still is room
        const char* less = "There is only room for";
    };
    // Returns a function and not an amount, because the stock is read both before and after
    // paying.
    const auto of = [](Currency currency) { return [currency] { return Amount(currency); }; };
    // The popup is opened for the item with this id among those the bag displays. If the box is
    // not there nothing opens, so `before` must have put one in.
    const auto use = [this](Currency box) {
        return [this, box] {
            for (const auto& item : InventoryService::Get()->GetDisplayableItems(ItemType::Consumable)) {
                if (item->Id() == box)
                    ui.ShowUiElement(UiElementInfo::Of<CurrencyConsumableItemPopup>(), item, {.force = true});
            }
        };
    };
    // The pirate's price is read as the sum of both goods, which falls whichever of them she
    // takes. Videos are counted with a minus sign, so that watching one lowers `has` just like
    // spending does.
    const WayToPay all[] = {
        {.name = "gems in the small store", .open = MissWater, .taps = {"button"}, .has = of(Currency::Gems)},
        {.name = "an own box in the small store",
         .open = MissWater,
         .taps = {"button"},
         .has = of(Currency::WaterSkipSmall),
         .before = [] { SetAmount(Currency::WaterSkipSmall, 1); }},
        {.name = "a box from the bag",
         .open = use(Currency::WaterSkipMedium),
         .taps = {"claim"},
         .has = of(Currency::WaterSkipMedium),
         .before = [] { SetAmount(Currency::WaterSkipMedium, 1); }},
        {.name = "the pirate",
         .open = [this] { TalkToThePirate(); },
         .taps = {"tradeButton"},
         .has = [] { return Amount(Currency::CenterResource1) + Amount(Currency::CenterResource2); },
         .before = [this] { MeetThePirate(); }},
        {.name = "a video",
         .open = [this] { Tap("adsPanel"); },
         .taps = {"adsButton", "adsButton"},
         .has = [] { return -ServicesRegistry::Get<AdsController>()->TotalAdsWatched(); },
         .before =
             [this] {
                 AdsOfferController::Current()->GenerateWaterOffer();
                 Pass(1);
             }},
        {.name = "jokers",
         .open =
             [this] {
                 // Choosing an amount belongs to opening, since the text about the room has to be
                 // readable before the paying tap.
                 Open(Screens::JokerExchangePopup, JokerExchange{Currency::JokerRare, Heroes::Wrenchgirl});
                 Tap("plusButton");
             },
         .taps = {"exchangeButton"},
         .has = of(Currency::JokerRare),
         .gets = [] { return ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Wrenchgirl)->Shards().Get(); },
         .free = FreeTheHero,
         .before = [] { SetAmount(Currency::JokerRare, 2); },
         .less = "For all the stars there are"},
    };
    // Given once for the whole table, so the gem row has enough for its rounds with room.
    Give(Currency::Gems, 1000);
    for (const WayToPay& way : all) {
        for (const float share : {0.0f, 0.1f, 1.0f}) {
            SCOPED_TRACE(testing::Message() << way.name << " with " << share << " of the room");
            // Full room comes first, because some preparations, such as the pirate's offer of
            // water, need it. Then the room shrinks to the share under test, and the screen opens
            // on that state.
            way.free(1);
            way.before();
            way.free(share);
            way.open();
            Pass(2);
            // The warning belongs to the middle case alone. Without room there is nothing to sell,
            // and with full room there is nothing to warn of. Comparing floats exactly works here
            // because both sides come from the same literal.
            EXPECT_EQ(CanRead(way.less), share == 0.1f);
            // Read after opening and right before the taps, so that earlier changes do not count
            // as payment.
            const BigNumber had = way.has(), got = way.gets();
            for (const char* button : way.taps) {
                TapOn(button);
                // Two taps mean a video, which needs time to play to its end. The other ways are
                // done in half a second.
                Pass(way.taps.size() > 1 ? 40 : 0.5);
            }
            // Both must move or both must stay: a price taken without goods fails, and so do goods
            // without a price.
            EXPECT_EQ(way.has() < had, share > 0);
            EXPECT_EQ(way.gets() > got, share > 0);
            // A popup left open would stand before the next round, and its buttons have the same
            // names.
            ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
            Pass(3);
        }
    }
}

// Each level of whatever a city has: what it costs of water fits in the tank that one can have by then. And the oil of
// each raid fits in one.
TEST_F(LimitsTest, NothingIsAboveWhatTheTankHolds) {
    std::vector<std::string> mistakes;
    BigNumber mostOil;
    int seen = 0;
    for (int city = 0; city < 5; ++city) {
        VirodaMode::Get()->CheatLoadCenter(city);
        Pass(5);
        // Looked up again for each city, after its loading, since these controllers belong to the
        // city that is current.
        const MainModuleController& generator = *MainModuleController::Current();
        const auto* oilPump = OilModuleController::Current();
        // Tells how far the main module must be before `module` can reach `level`: the highest
        // main module level asked for by any step up to it. If three steps ask for 1, 3 and 2, the
        // third counts as chapter 3. For the main module its own level is the answer.
        const auto chapterOf = [&](const ModuleController& module, int level) {
            if (&module == &generator) return level;
            int chapter = 1;
            const auto& levels = module.GetEntity().GetStaticComponent<ModuleConstructionSettings>()->levels;
            for (int i = 0; i < level && i < std::ssize(levels); ++i) {
                if (levels[static_cast<size_t>(i)].requirement == generator.RefContext())
                    chapter = std::max(chapter, levels[static_cast<size_t>(i)].level);
            }
            return chapter;
        };
        // The largest tank possible in a chapter, taken with its equipment at the cap for that
        // point. A city without a usable pump falls back on the oil cap in force now.
        const auto tank = [&](Currency currency, int chapter) {
            if (currency == Currency::Water)
                return generator.Property0()->GetEffect(generator.Property0()->LevelCapAt(chapter), true);
            if (!oilPump || oilPump->Properties().size() < 2)
                return ISupplyReceiver::GetSupplyReceiver(SupplyId::Oil)->Cap();
            // Finds the highest pump level within the chapter. Stopping at the first level that is
            // too late is enough, because chapterOf does not fall as the level rises.
            int level = 1;
            while (level < oilPump->MaxLevel() && chapterOf(*oilPump, level + 1) <= chapter) ++level;
            return oilPump->Properties()[1]->GetEffect(oilPump->Properties()[1]->LevelCapAt(level), true);
        };
        mostOil = std::max(mostOil, tank(Currency::Oil, generator.MaxLevel()));
        const auto check = [&](const ModuleController& module, const SingleCurrencyInstance& price, int chapter,
                               const std::string& what) {
            if (!IsWaterOrOil(price.type)) return;
            // Counted before the comparison, so the end of the test can tell "all fit" from
            // "nothing was looked at".
            ++seen;
            if (price.amount > tank(price.type, chapter))
                mistakes.push_back(
                    Format("{0}, {1}: {2} of {3}", module.Name(), what, price.amount, tank(price.type, chapter)));
        };
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            const auto& levels = module->GetEntity().GetStaticComponent<ModuleConstructionSettings>()->levels;
            // Levels count from 1 and the settings from 0, so the price of level 1 is at index 0.
            for (int level = 1; level <= std::ssize(levels); ++level) {
                for (const auto& price : levels[static_cast<size_t>(level - 1)].cost)
                    check(*module, price, chapterOf(*module, level), Format("level {0}", level));
            }
            const auto* settings = module->GetEntity().GetStaticComponent<ModulePropertiesSettings>();
            // A module may have no equipment settings; the null check in the condition then skips
            // the loop.
            for (size_t i = 0; settings && i < settings->properties.size(); ++i) {
                const auto& property = settings->properties[i];
                // `needed` is the lowest module level that allows this equipment level. With caps
                // of 5 and 10, equipment level 6 needs module level 2. It is kept between rounds
                // because the level only rises.
                for (int level = 2, needed = 1; level <= property.leveling.MaxLevel(); ++level) {
                    while (needed < module->MaxLevel() && property.leveling.GetCap(needed) < level) ++needed;
                    check(*module, property.cost->Get(level), chapterOf(*module, needed),
                          Format("equipment {0}, level {1}", i + 1, level));
                }
            }
        }
    }
    for (const auto& tier : RaidMechanic::Get()->Settings().tiers) {
        for (const auto& raid : tier->templates) {
            // A reward is compared with the largest oil tank of any of the five cities, since a
            // raid belongs to no city here.
            const BigNumber oil = raid->enemyArmyPower->Get(raid->difficulty) * raid->oilRewardFactor;
            if (oil > mostOil) mistakes.push_back(Format("{0}: {1} of {2}", raid->Name(), oil, mostOil));
        }
    }
    // Comparing with an empty list makes a failure print every mistake at once.
    EXPECT_EQ(mistakes, std::vector<std::string>());
    EXPECT_GT(seen, 100);
}

}  // namespace dawn

/*
 * Compares what the game writes on its offers with what the player then receives. A test builds
 * rows of Promise, and Keep reads the written amounts, counts the player's things, takes the
 * offer, counts again and compares by name. Owned and Written have to form the same names for this
 * to work, since a name found on one side only counts as nothing received. Other tests weigh
 * prices in gems, for packs, sales, boxes and constructions.
 */
#include "game/app/tests/CalendarTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/Chests.h"
#include "game/ministore/Worth.h"
#include "game/modes/BattlerMode.h"
#include "game/modules/ConstructionController.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/offers/OfferScreenIds.h"
#include "game/offers/Offers.h"
#include "game/offers/Packs.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/rewards/TimeSkips.h"
#include "game/screens/store/ChestPanels.h"
#include "game/screens/store/StorePanels.h"
#include "game/screens/store/StoreScreen.h"

namespace dawn {

// So much of each thing, by a name of its own.
using Things = std::map<std::string, double>;

// What the game writes on a price, a pack, a chest or a building is what comes. Each row of a table takes one thing in
// a played game, and a feature adds rows for what it sells, opens or builds:
//
//     Keep({{"the mill's next level", [&] { return Things{{"Wood", NumberIn(Text("nextLevel"))}}; },
//            [&] { Tap("upgradeButton"); }}});
class PromisesTest : public CalendarTest {
protected:
    // Both functions run later, inside Keep, so what they capture must still exist then. Keep
    // calls written before take.
    struct Promise {
        std::string what;
        std::function<Things()> written;  // read where the player reads it
        std::function<void()> take;
    };

    PromisesTest() {
        Visit(2);
        // Chests are opened and gone before Keep can look at them, so each opening is counted
        // under the chest's name as it happens.
        Message::Receive<ChestObtainingAnalyticMessage>().Subscribe(
            life, [this](const auto& opened) { ++chestsOpened[opened.result->config->Name()]; });
    }

    void Keep(const std::vector<Promise>& promises) {
        for (const Promise& promise : promises) {
            SCOPED_TRACE(promise.what);
            const Things written = promise.written();
            // Counted after written has run, because reading a promise may itself open a screen or
            // start a sale.
            const Things before = Owned(), chestsBefore = chestsOpened;
            EXPECT_FALSE(written.empty());
            promise.take();
            Pass(3);
            const Things after = Owned();
            // The contents of a chest land in the same counts as the promised things. Once one was
            // opened, more than the promise is fine and only the lower bound is checked.
            const bool hasChests = chestsOpened != chestsBefore;  // which bring more
            for (const auto& [name, amount] : written) {
                const double came = After(after, name) - After(before, name);
                // The margin of 0.1 covers rounding: for 100 promised, a gain from 99.9 to 100.1
                // passes.
                EXPECT_GE(came, amount - 0.1) << name;
                if (!hasChests) EXPECT_LE(came, amount + 0.1) << name;
            }
            // Each row starts with no window left over from the one before.
            CloseAll();
        }
    }

    // Everything that the player can have, by the names that he reads.
    Things Owned() const {
        // Starts from the opened chests, so that a promised chest is kept by being opened.
        Things all = chestsOpened;
        for (const Currency currency : ValuesOf<Currency>()) {
            const ICurrencyData* data = Data(currency);
            const auto skin = data ? Skin(currency) : nullptr;
            // Adds instead of setting, so currencies that share a shown name are counted together.
            // Those without data or a skin have no name to be found by and are left out.
            if (skin) all[skin->Name()] += data->Amount()->AsFloat();
        }
        const auto* boxes = ServicesRegistry::Get<TimeSkipController>();
        for (const TimeSkipType type : ValuesOf<TimeSkipType>()) {
            if (const TimeSkipConfig* box = boxes->GetConfig(type)) all[box->Name()] = boxes->Count(type);
        }
        for (const auto& hero : ServicesRegistry::Get<ICardCollection>()->All()) {
            all["shards of " + NameOf(hero->ID())] = hero->Shards();
            // Shards are also summed over all heroes under the name for no particular hero, which
            // meets a promise of shards that leaves the hero open.
            all["shards of " + NameOf(CardID::None)] += hero->Shards();
            // An unlocked hero counts as 1 and a locked one as 0, so a hero who joins is a gain of
            // one.
            all[NameOf(hero->ID())] = hero->IsUnlocked();
        }
        return all;
    }
    static Things Written(const RewardInfos& rewards) {
        Things all;
        for (const auto& reward : rewards) {
            const auto* card = dynamic_cast<const CardRewardInfo*>(reward.get());
            const bool isHero = dynamic_cast<const FullCardRewardInfo*>(reward.get());
            // A whole hero goes by his bare name and shards get the prefix, just as in Owned.
            // Rewards that are no cards keep their own name.
            const std::string name = !card ? reward->Name() : (isHero ? "" : "shards of ") + NameOf(card->id);
            // Two rewards of the same name in one pack add up to one promise.
            all[name] += NumberIn(reward->Amount());
        }
        return all;
    }
    // "3,100 gems": all digits of the first number.
    static double NumberIn(const std::string& text) {
        std::string digits;
        for (const char letter : text) {
            // Commas are passed over, and any other character after a digit ends the number: "1.5"
            // gives 1, and "5 and 7" gives 5.
            if (std::isdigit(letter)) digits += letter;
            else if (!digits.empty() && letter != ',') break;
        }
        // A text without digits stands for one piece.
        return digits.empty() ? 1 : std::stod(digits);
    }
    double GemsOn(const GemsPurchaseConfig& pack) const {
        const auto& store = *ui.GetActiveUiElement<StoreScreen>();
        for (auto* panel : store.Owner().GetAllHereAndBelow<GemsStorePanel>(true)) {
            // Finds the panel by the address of its pack. The bonus is added only while its text
            // is switched on, so 500 with a bonus of 100 reads as 600.
            if (panel->IsShowing() && panel->Context().Get<GemsPurchaseConfig>() == &pack)
                return NumberIn(panel->gemsNumber->Text()) +
                       (panel->bonusText->Owner().IsActiveSelf() ? NumberIn(panel->bonusText->Text()) : 0);
        }
        // Without a panel on show the promise is 0, and Keep then fails because the gems still
        // arrive.
        return 0;
    }
    void CloseAll() {
        ui.HideAllElements();
        Pass(1);
    }

private:
    static double After(const Things& things, const std::string& name) {
        // A name that was never counted is worth 0, such as a chest before its first opening.
        const auto found = things.find(name);
        return found == things.end() ? 0 : found->second;
    }
    // Declared before life, and so destroyed after it: the map outlives the member to which its
    // subscription is bound.
    Things chestsOpened;
    Lifetime life;
};

// ---- what is sold ----

TEST_F(PromisesTest, EachPackHoldsWhatStandsOnIt) {
    std::vector<Promise> promises;
    for (LimitedOfferConfig* pack : Assets::Get().FindAll<LimitedOfferConfig>()) {
        // Keep refuses an empty promise, so packs that bring nothing get no row.
        if (pack->Brings().IsNothing()) continue;
        promises.push_back({pack->Name(), [pack] { return Written(pack->GetRewardInfos()); },
                            [this, pack] { Buy(pack->ProductId()); }});
    }
    Keep(promises);
}

// A card that is paid goes on showing what it gave.
TEST_F(PromisesTest, TheHeroStaysOnTheCardThatBroughtHim) {
    auto& pack = *Assets::Get().Find<LimitedOfferConfig>("pack_doctor");
    const auto& crate = *Assets::Get().Find<PackConfig>("Day7Crate");
    const Things written = Written(pack.GetRewardInfos());
    // The test means something only if the pack names the whole hero and not his shards.
    ASSERT_EQ(written.count(NameOf(Heroes::GasDoctor)), 1);
    Buy(pack.ProductId());
    // The hero is owned by now, and still the paid card must not turn him into shards.
    EXPECT_EQ(Written(pack.GetRewardInfos()), written);
    // The hero is known from the pack, so the crate has to name his shards, both before it is
    // given and after.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Written(AsRewardInfos(crate.rewards)).count("shards of " + NameOf(Heroes::GasDoctor)), 1);
        GiveBought(crate.rewards, *crate.price);
    }
}

TEST_F(PromisesTest, GemsAndSubscriptionsAreAllThereAtOnce) {
    const std::string gems = Skin(Currency::Gems)->Name();
    std::vector<Promise> promises;
    // The order matters. The first two rows buy the same pack, with its bonus for a first purchase
    // and then without it. The third buys it again in a sale, and the last takes a pack not bought
    // before.
    for (const char* when : {"first", "again", "in the sale", "for the first time in the sale"}) {
        GemsPurchaseConfig* pack =
            when == std::string("for the first time in the sale") ? GemPacks()[1] : GemPacks()[0];
        promises.push_back({"gems, " + std::string(when),
                            [=, this] {
                                auto& bonus = *GemsBonusOfferController::Get();
                                // The sale starts only when its row is read, so the earlier rows
                                // are sold at usual terms, and a sale that still runs is used
                                // again.
                                if (std::string(when).find("sale") != std::string::npos && !bonus.CurrentOffer().Get())
                                    bonus.TryStartOffer(*bonus.CheatOffer(), true);
                                Open(Screens::Store, StoreTab::Gems, {.force = true});
                                return Things{{gems, GemsOn(*pack)}};
                            },
                            [this, pack] { Buy(pack->ProductId()); }});
    }
    promises.push_back({"gems_plus",
                        [gems] {
                            const std::string about = LocalizableText{"{subscription.gems_plus.about}"}.Localize();
                            // The text names two amounts joined by "and", and both are due at
                            // once. A text like "500 now and 100 daily" gives 500 + 100 = 600.
                            return Things{{gems, NumberIn(about) + NumberIn(about.substr(about.find("and")))}};
                        },
                        [this] { Buy("gems_plus"); }});
    for (OneTimeSubscriptionConfig* term : Assets::Get().FindAll<OneTimeSubscriptionConfig>()) {
        promises.push_back({term->Name(), [term] { return Written(AsRewardInfos(term->rewards)); },
                            [this, term] { Buy(term->ProductId()); }});
        break;  // the next one waits until this one has ended
    }
    Keep(promises);
}

// Whatever runs, no pack holds less than it did before.
TEST_F(PromisesTest, NoSaleTakesAnythingAway) {
    auto& bonus = *GemsBonusOfferController::Get();
    // Works on the settings alone and starts no sale. With 500 gems, a bonus of 100 and a
    // multiplier of 1.5, the sale's 750 passes against 600.
    for (GemsBonusOfferConfig* sale : Assets::Get().FindAll<GemsBonusOfferConfig>()) {
        for (const GemsPurchaseConfig* pack : GemPacks())
            EXPECT_GE(pack->gems * sale->multiplier, pack->gems + pack->bonus);
    }
    EXPECT_FALSE(bonus.CurrentOffer().Get());
}

TEST_F(PromisesTest, AChestThatPromisesAHeroOrHisShardsBringsThem) {
    auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    auto& chest = *As<StoreChestConfig>(chests.Settings().GetChest(ChestType::Legendary));
    // A hero who is already known comes as this many shards instead.
    const auto shardsInstead =
        static_cast<size_t>(ServicesRegistry::Get<ICardCollectionForRewards>()->FullCharacterToShards());
    // One opening sets the usual number of cards, and whatever exceeds it later is taken for a
    // hero's shards. With 10 as usual and 30 shards for a hero, 40 cards mean one hero.
    const size_t always = chests.Open(chest, ChestSource::store)->cards.size();
    size_t joined = 0, known = 0;
    for (int opened = 0; opened < 5 * 20; ++opened) {
        // The text speaks of the next opening, so it is read before the chest is opened.
        const std::string promise = chest.GetRemainingOpenForRewardText();
        const bool isDue = promise.find(">1<") != std::string::npos;
        const auto result = chests.Open(chest, ChestSource::store);
        const size_t shards = result->cards.size() - always;
        // Whole heroes and heroes paid in shards must together be 1 when the text says so, and 0
        // otherwise.
        ASSERT_EQ(result->fullCards.size() + shards / shardsInstead, isDue) << promise;
        joined += result->fullCards.size();
        known += shards / shardsInstead;
    }
    // Both outcomes have to occur at least six times in the hundred openings, or one of them would
    // go nearly untested.
    EXPECT_GT(joined, 5);
    EXPECT_GT(known, 5);
}

// What a pack says that it saves, against what the same money buys in gems on any day.
TEST_F(PromisesTest, APackIsWorthWhatItSays) {
    BattlerMode::Get()->SetCurrentBattleIndex(20);  // nitra comes
    Pass();
    for (const LimitedOfferConfig* pack : Assets::Get().FindAll<LimitedOfferConfig>()) {
        if (pack->fakeProfit == 0) continue;
        // If the rewards are worth 300 gems and the money buys 100, the pack gives 200 percent
        // more. Its label may then say from 185 to 200, so it may understate a little but never
        // overstate.
        const double more = 100 * (WorthInGems(pack->rewards) / GemsForMoney(pack->segmentationPrice) - 1);
        EXPECT_LE(pack->fakeProfit, more) << pack->Name();
        EXPECT_GE(pack->fakeProfit, more - 15) << pack->Name();
    }
    const auto offer = InAppsController::Current()->GetOffer("pack_first_road");
    offer->TryStart(Now());
    Open(Screens::InAppOfferPopup, offer, {.force = true});
    EXPECT_EQ(NumberIn(Text("profitText")), offer->Config().fakeProfit);
}

// The town grows, and what a thing is worth with it: a box always holds its price.
TEST_F(PromisesTest, WhatIsGivenByTheHourKeepsItsWorth) {
    const auto worth = [](const RewardInfo& reward) { return WorthInGems(reward); };
    const RewardInfo nitra = RewardInfo::AbsoluteResource(Currency::CardLevelResource, 1000, true);
    const RewardInfo box = RewardInfo::AbsoluteResource(Currency::NitraSkipMedium, 1, true);
    const double before = worth(nitra), boxBefore = worth(box);
    BattlerMode::Get()->SetCurrentBattleIndex(40);
    Pass();
    // The later battle cuts the worth of a fixed amount of nitra to less than half, while the box
    // of skipped time keeps exactly the same worth.
    EXPECT_LT(worth(nitra), before / 2);
    EXPECT_EQ(worth(box), boxBefore);
}

TEST_F(PromisesTest, GemsAndPermitsShortenAConstructionForTheSame) {
    Give(Currency::CenterResource1, 1000000);
    ModuleController& yard = Module(Places::Module_Resource_1);
    ASSERT_EQ(yard.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    auto& builders = ConstructionController::Get();
    const BigNumber before = builders.SpeedUpCost(yard).amount;
    // A negative step lengthens the construction by 20 hours. The difference of the two costs,
    // divided by 20, is the price of one more hour, whatever the work cost at first.
    builders.FastForward(yard, TimeSpan::FromHours(-20));  // as long as those of the third month
    const double hour = (builders.SpeedUpCost(yard).amount - before).AsFloat() / 20;
    for (const Currency permit : {Currency::ConstructionTicketsSmall, Currency::ConstructionTicketsBig}) {
        // What an hour costs in permits: one worth 5 gems that covers 15 minutes makes 5 * 60 / 15
        // = 20. Gems may then cost between 13.3 and 30 an hour.
        const double permits = WorthInGems({permit, 1}) * 60 / builders.TicketTimeInMinutes(permit);
        EXPECT_LT(hour, 1.5 * permits) << NameOf(permit);
        EXPECT_GT(hour, permits / 1.5) << NameOf(permit);
    }
}

}  // namespace dawn

/*
 * Checks totems, consumables, jokers and the small store in a running city, from the controllers
 * up to what the player reads and taps. Each test starts in a freshly loaded city, gives itself
 * currencies or totems, acts through a service or a tap, and then compares amounts, booked totems
 * or the windows that are open. State is reached through singletons and the current center, so the
 * order within a test matters: grants come before bookings and purchases, and time has to pass
 * before the effects of a load, and mostly of a message or a tap, are looked at.
 */
#include <gtest/gtest.h>

#include "framework/scenarios/Tutorial.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CardInfo.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/JokerCards.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/inventory/InventoryService.h"
#include "game/ministore/MiniStore.h"
#include "game/ministore/MiniStoreScreenIds.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Places.h"
#include "game/modules/Production.h"
#include "game/modules/StorageModules.h"
#include "game/modules/WorkModule.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/inventory/InventoryScreen.h"
#include "game/screens/rewards/RewardsClaimedScreen.h"
#include "game/totems/TotemEquation.h"
#include "game/totems/TotemRewards.h"
#include "game/totems/TotemsMechanic.h"
#include "game/totems/TotemsModuleController.h"

namespace dawn {
namespace {

class InventoryTest : public CityTest {
protected:
    InventoryTest() {
        // The index counts from zero, so this is the second city.
        VirodaMode::Get()->CheatLoadCenter(1);
        Pass(15);
    }
    static TotemsMechanic& Totems() { return *TotemsMechanic::Get(); }
    // A hall that is built.
    static WorkModuleController& Hall(int number = 0) {
        // Finds the hall with the given number among the work modules that have places for totems.
        // The count goes down only for modules that pass both earlier conditions, so Hall(0) is
        // the first such hall and Hall(1) the second, whatever other modules stand between them.
        for (ModuleController* module : ICenter::Current()->Modules()) {
            auto* hall = dynamic_cast<WorkModuleController*>(module);
            if (hall && TotemsModuleController::Of(*hall) && number-- == 0) {
                // A level of 0 becomes 1, and a higher one stays as it is, so calling this again
                // doesn't take levels away.
                hall->SetLevel(std::max(1, hall->Level().Get()));
                return *hall;
            }
        }
        throw InvalidOperation("the city has no hall");
    }
    // Gives one value for each effect type in the order of the enum, so two results can be
    // compared with == to see whether any effect differs.
    static std::vector<float> FactorsOf(const ModuleController& module) {
        std::vector<float> all;
        for (const EnumName& type : EnumNamesOf(TotemEffectType()))
            all.push_back(module.Totems().GetEffectValue(static_cast<TotemEffectType>(type.value)));
        return all;
    }
};

}  // namespace

// ---- totems ----

TEST_F(InventoryTest, TheListOfWhatWasClaimedCountsTotems) {
    // Two rewards of the same totem, 2 and 1, become one entry of 3. The random reward keeps an
    // entry of its own with 4, so three rewards make two lines.
    const TotemConfig& disc = Totems().GetExistingTotem("SunDisc")->Config();
    const auto* any = Assets::Get().Find<TotemList>("AnyTotem");
    const RewardInfos infos =
        CombineRewards({std::make_shared<SpecificTotemReward>(disc, 2), std::make_shared<SpecificTotemReward>(disc, 1),
                        std::make_shared<RandomTotemReward>(*any, 4)});
    ASSERT_EQ(infos.size(), 2);
    EXPECT_EQ(infos[0]->Name() + " " + infos[0]->Amount(), disc.Name() + " 3");
    EXPECT_EQ(infos[1]->Amount(), "4");

    // Each call creates a separate reward. The two closed chests are put together although the
    // disc stands between them, and the entry keeps the place of the first one, so the chests with
    // their 2 come at index 0.
    const auto chest = [] { return RewardInfo::Chest(ChestType::Common, 1).CreateReward(); };
    const RewardInfos closed = ListTogether({chest(), std::make_shared<SpecificTotemReward>(disc, 1), chest()});
    ASSERT_EQ(closed.size(), 2);
    EXPECT_EQ(closed[0]->Amount(), "2");
}

// Books totems one after another into a hall, leaves the city and returns, then empties the
// places. The effect values have to be the same after the return, and those of the bare hall at
// the end.
TEST_F(InventoryTest, TakingATotemOutUndoesWhatItDid) {
    // Just one of each is granted, which is what makes the second booking of PatientStone fail
    // below.
    for (const char* totem :
         {"SunDisc", "PatientStone", "HubcapOwl", "ToasterOfPlenty", "DandelionInGlass", "WhisperingRoot"}) {
        Totems().GrantTotem(Totems().GetExistingTotem(totem)->Config(), 1);
    }
    WorkModuleController& hall = Hall();
    auto& places = *TotemsModuleController::Of(hall);
    // Read before anything is booked, since it is what the emptied hall is compared with at the
    // end.
    const auto before = FactorsOf(hall);
    // Asks the provider anew at each call, so the same lambda shows the output before and after a
    // booking.
    const auto output = [&] { return hall.ProductionProvider().ProductionResources(1, false)[0].amount.AsFloat(); };
    const float alone = output();

    places.BookAndApply(*Totems().GetExistingTotem("SunDisc"));
    // The disc alone adds 5%, so an output of 100 would become 105.
    EXPECT_FLOAT_EQ(output(), alone * 1.05f);
    places.BookAndApply(*Totems().GetExistingTotem("DandelionInGlass"));
    // The second totem strengthens the bonus of the first and not the output itself: 5% times 1.32
    // is 6.6%, so 100 would become 106.6.
    EXPECT_FLOAT_EQ(output(), alone * (1 + 0.05f * 1.32f)) << "good company makes the others better";
    // Booking into a place that is taken puts the earlier totem out. After these three the disc is
    // no longer in use, without anyone having removed it.
    places.BookAndApply(*Totems().GetExistingTotem("ToasterOfPlenty"));
    places.BookAndApply(*Totems().GetExistingTotem("PatientStone"));
    places.BookAndApply(*Totems().GetExistingTotem("WhisperingRoot"));
    EXPECT_EQ(Totems().GetExistingTotem("SunDisc")->Used(), 0) << "replaced";
    EXPECT_FALSE(places.BookAndApply(*Totems().GetExistingTotem("PatientStone"))) << "there is only one";

    // They are in their places again when the player comes back. Elsewhere he has them all.
    const auto with = FactorsOf(hall);
    // Use is counted by city: the stone that was refused a moment ago, because it stands in the
    // hall, is available here.
    VirodaMode::Get()->LoadCenter(0);
    Pass(15);
    EXPECT_TRUE(Totems().GetExistingTotem("PatientStone")->IsAvailable());
    VirodaMode::Get()->LoadCenter(1);
    Pass(15);
    // The hall is looked up again and the earlier references are left alone, since the city has
    // been loaded anew in between.
    EXPECT_EQ(FactorsOf(Hall()), with);
    // One place for each type. With all three empty, nothing of the five bookings may remain in
    // the effect values.
    for (TotemType type : {TotemType::TypeA, TotemType::TypeB, TotemType::TypeC})
        TotemsModuleController::Of(Hall())->RemoveTotem(type);
    EXPECT_EQ(FactorsOf(Hall()), before);
}

TEST_F(InventoryTest, TotemsSayWhereTheyWouldDoNothing) {
    // Each row names a totem, a place and whether the totem would do anything there. The first two
    // totems come twice, once where they are useless and once where they help, so the answer must
    // depend on the place.
    const struct {
        const char* totem;
        RefContext place;
        bool isOfUse;
    } cases[] = {
        {"HubcapOwl", Places::Module_Resource_1, false},  // thrift, where nothing is used
        {"HubcapOwl", Places::Module_Resource_2, true},
        {"PatientStone", Places::Module_Food, false},  // quick hands, where everybody gathers once
        {"PatientStone", Places::Module_Resource_1, true},
        {"LaughingMask", Places::Module_Resource_3, false},  // for a hero, where there is none yet
        {"DandelionInGlass", Places::Module_Resource_2, true},
    };
    for (const auto& [name, place, isOfUse] : cases) {
        SCOPED_TRACE(std::string(name) + " in " + NameOf(place));
        Totem& totem = *Totems().GetExistingTotem(name);
        // Granted in every row, because the rows share one city and nothing is taken out between
        // them. The second row of HubcapOwl needs a second one, as the first still stands in
        // Module_Resource_1.
        Totems().GrantTotem(totem.Config(), 1);
        Module(place).SetLevel(1);
        TotemsModuleController& places = *TotemsModuleController::Of(Module(place));
        // Asked before the booking, as a player would see it when he chooses. A totem that brings
        // nothing can still be booked, which the next line checks.
        EXPECT_EQ(places.Brings(totem).IsNothing(), !isOfUse);
        EXPECT_TRUE(places.BookAndApply(totem)) << "a hero may come, and it can be taken out again";
    }
}

TEST_F(InventoryTest, ThreeTotemsMeltIntoABetterOne) {
    Totem& disc = *Totems().GetExistingTotem("SunDisc");
    // Three are needed for one melting. One of them is put into the hall below, so the test also
    // covers a totem that is in use.
    Totems().GrantTotem(disc.Config(), 3);
    Totems().GrantTotem(Totems().GetExistingTotem("PatientStone")->Config(), 1);
    TotemsModuleController::Of(Hall())->BookAndApply(disc);

    TotemEquation equation;
    // Turns "the disc with this number" into its index among the units of the equation. The number
    // goes down only at units of that totem, so unit(disc, 1) is the second disc. If there are too
    // few, the result is the size of the list, which is no valid index.
    const auto unit = [&](const Totem& totem, size_t number) {
        for (size_t i = 0; i < equation.Units().size(); ++i) {
            if (equation.Units()[i].totem == &totem && number-- == 0) return i;
        }
        return equation.Units().size();
    };
    // The first unit decides what may follow: after a common disc, a common stone is refused and
    // another disc is accepted.
    EXPECT_TRUE(equation.TryAdd(unit(disc, 1)));
    EXPECT_FALSE(equation.TryAdd(unit(*Totems().GetExistingTotem("PatientStone"), 0)))
        << "common ones must be the same";
    EXPECT_TRUE(equation.TryAdd(unit(disc, 0)));
    // Two of three are not enough. The attempt uses nothing up, since the third disc can still be
    // added and the same equation then succeeds.
    EXPECT_EQ(equation.Upgrade(), nullptr);
    EXPECT_TRUE(equation.TryAdd(unit(disc, 2)));
    const Totem* better = equation.Upgrade();
    ASSERT_TRUE(better);
    EXPECT_EQ(better->Rarity(), TotemRarity::CommonPlus);
    // Three discs went in and one better totem came out, so the total of the disc falls from 3 to
    // 0.
    EXPECT_EQ(better->Total(), 1);
    EXPECT_EQ(disc.Total(), 0);
    // The disc that was melted while standing in the hall has left its place too.
    EXPECT_EQ(TotemsModuleController::Of(Hall())->InSlot(TotemType::TypeA), nullptr);
    EXPECT_TRUE(IsTold("totem_evolved"));
}

// ---- consumables ----

TEST_F(InventoryTest, WhatABoxShowsIsWhatItGives) {
    ISupplyReceiver& tank = *ISupplyReceiver::GetSupplyReceiver(SupplyId::Water);
    ICurrencyData& water = *Data(tank.StoredCurrency());
    // The tank is emptied first, so that the water in it afterwards is just what the boxes gave.
    water.Spend(water.Amount(), CurrencySpendContext::Ignore());
    Give(Currency::WaterSkipSmall, 3);
    EXPECT_TRUE(InventoryService::Get()->IsAnyRecentlyReceivedItems());
    IConsumableItem& box = *InventoryService::Get()->GetConsumable(Currency::WaterSkipSmall);
    // The cache holds what two boxes would give now, before any is used. Two fill half the tank,
    // so one is worth a quarter of its cap.
    const auto two = box.GetCache(2);
    EXPECT_NEAR(two.currencies[0].amount.AsFloat(), tank.Cap().AsFloat() / 2, 0.01f);
    // Asking for more than there are gives what there are: 5 becomes 3.
    EXPECT_EQ(box.GetCache(5).amount, 3);
    EXPECT_TRUE(box.Consume(two));
    EXPECT_NEAR(water.Amount()->AsFloat(), tank.Cap().AsFloat() / 2, 0.01f);
    // The same cache still asks for two boxes. It is refused as a whole, and the box that is left
    // stays, as the count of 1 shows.
    EXPECT_FALSE(box.Consume(two)) << "one is left";
    EXPECT_EQ(box.IntAmount(), 1);
}

TEST_F(InventoryTest, TheBagHasADotUntilItHasBeenOpenedAndClosed) {
    const auto hasDot = [] {
        // The tab has to be on the screen, while the badge may be missing. A missing badge and a
        // hidden one both count as no dot.
        const SceneObject* dot = FindOnScreen("tabs[4]")->FindBelow("badge");
        return dot && dot->IsActiveSelf();
    };
    Give(Currency::WaterSkipSmall, 1);
    EXPECT_TRUE(hasDot());
    Open(Screens::InventoryScreen);
    ui.HideUiElement(Screens::InventoryScreen);
    Pass(1);
    EXPECT_FALSE(hasDot());
}

TEST_F(InventoryTest, JokersBecomeShardsOfAHero) {
    Give(Currency::JokerRare, 4);
    Open(Screens::InventoryScreen);
    EXPECT_TRUE(CanRead("4"));
    Open(Screens::JokerExchangePopup, InventoryService::Get()->GetItem(Currency::JokerRare) ? Value() : Value());
    CharacterCard& hero = *ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Wrenchgirl);
    const int shards = hero.Shards();
    auto& jokers = *dynamic_cast<JokerConsumableItem*>(InventoryService::Get()->GetItem(Currency::JokerRare));
    // Without a chosen card the jokers are refused and none is lost: of 4 jokers, the 3 used later
    // leave exactly 1.
    EXPECT_FALSE(jokers.Consume(jokers.GetCache(1))) << "nobody was chosen";
    jokers.SetCard(Heroes::Wrenchgirl);
    EXPECT_TRUE(jokers.Consume(jokers.GetCache(3)));
    EXPECT_EQ(hero.Shards() - shards, 3);
    EXPECT_EQ(jokers.IntAmount(), 1);
}

TEST_F(InventoryTest, OnlyWhatOpensAPopupClicks) {
    // Stands in for the usual click sound and counts how often its clip is asked for, which tells
    // whether a tap made a sound.
    struct Click : SingleAudioClipConfig {
        AudioClipInfo GetInfo() override { return ++times, info; }
        int times = 0;
    };
    const auto clicksOf = [this](Currency thing) {
        Give(thing, 1);
        Open(Screens::InventoryScreen, {}, {.force = true});
        auto& sound = As<InventoryScreen>(ui.GetActiveUiElement(Screens::InventoryScreen))->consumableClickSound;
        const auto click = std::make_shared<Click>();
        // Takes over the clip of the usual sound, so whatever plays it gets a real one.
        click->info = sound.config->GetInfo();
        const AudioClipPlayback usual = std::exchange(sound, {click.get()});
        for (auto* panel : FindOnScreen("sections")->GetAllHereAndBelow<InventoryItemPanel>()) {
            // The bag may show several things, so the panel is found by the Id of its item and
            // tapped at the middle of its name.
            if (panel->Context().Get<IInventoryItem>()->Id() == thing)
                Input::Get().Tap(Screen::Get().ToPixel(panel->nameText->Owner().Rect()->WorldRect().Center()));
        }
        Pass(1);
        // Put back before the lambda ends, because click lives only until then and the screen
        // would be left with a pointer to it.
        sound = usual;
        return click->times;
    };
    EXPECT_EQ(clicksOf(Currency::LuckyBoxSmall), 0) << "it is of no use outside an event";
    EXPECT_EQ(clicksOf(Currency::JokerRare), 1);
}

TEST_F(InventoryTest, AJokerThatNobodyNeedsAsksForNobody) {
    Give(Currency::JokerEpic, 1);
    Open(Screens::JokerExchangePopup, JokerExchange{.jokerType = Currency::JokerEpic});
    EXPECT_TRUE(CanRead("None of your heroes needs it yet"));
    EXPECT_FALSE(CanRead("Who shall it be?"));
}

TEST_F(InventoryTest, WhoHoldsAHeroSeesAllAboutHimAndChoosesNobody) {
    Give(Currency::JokerRare, 1);
    ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Wrenchgirl)->UnlockAndSetLevel(1);
    Open(Screens::JokerExchangePopup, JokerExchange{.jokerType = Currency::JokerRare});
    // Worked out before the hold, while the hero panel is still what lies on top. Press and
    // release then hit the same point.
    const Vector2 hero = Screen::Get().ToPixel(FindOnScreen("JokerHeroPanel")->Rect()->WorldRect().Center());
    const auto isChosen = [] { return FindOnScreen("selectedMark") != nullptr; };
    // A hold of 2 seconds opens the card, and letting go closes it. The release must not count as
    // a tap as well, so the hero stays unchosen until the real tap below.
    Input::Get().PointerDown(hero);
    Pass(2);
    EXPECT_TRUE(UiManager::Get().IsShowing(Screens::CardInfo));
    Input::Get().PointerUp(hero);
    Pass(1);
    EXPECT_FALSE(UiManager::Get().IsShowing(Screens::CardInfo));
    EXPECT_FALSE(isChosen());
    Tap("JokerHeroPanel");
    EXPECT_TRUE(isChosen());
}

// ---- the small store ----

TEST_F(InventoryTest, TheSmallStoreClosesWhenThereIsEnough) {
    ISupplyReceiver& tank = *ISupplyReceiver::GetSupplyReceiver(SupplyId::Water);
    ICurrencyData& water = *Data(tank.StoredCurrency());
    water.Spend(water.Amount(), CurrencySpendContext::Ignore());
    // The tank is empty and 60% of its cap is wanted, so that much has to be bought before the
    // store may close.
    Message::Publish(NotEnoughResourceMessage{tank.StoredCurrency(), tank.Cap() * 0.6f});
    Pass(1);
    ASSERT_TRUE(UiManager::Get().IsShowing(Screens::MiniInventoryPopup));
    // Given only after the popup has opened, since the message about missing water is what opens
    // it.
    Give(Currency::Gems, 500);
    const auto offers = MiniInventoryController::Get()->GetOffers(tank.StoredCurrency());
    ASSERT_EQ(offers.products.size(), 3u);
    for (int i = 0; i < 2; ++i) {
        // Buy takes whatever was set last, so the offer is set again before each purchase.
        MiniInventoryController::Get()->SetReward(offers.products[1]);
        MiniInventoryController::Get()->Buy();
        Pass(1);
    }
    EXPECT_FALSE(UiManager::Get().IsShowing(Screens::MiniInventoryPopup));
}

TEST_F(InventoryTest, NothingBuysItselfAfterTheSmallStore) {
    CharacterCard& hero = *ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Wrenchgirl);
    hero.UnlockAndSetLevel(10);
    // After this star the next level also costs wheels. The check that follows makes sure of it,
    // as otherwise the loop below would buy nothing.
    hero.StarLevelUp();
    const BigNumber wheels = hero.AdditionalResourcesToLevel().amount;
    ASSERT_GT(wheels, 0);
    // More than enough of the usual resource, so that wheels are all that is missing when the
    // button is tapped.
    Give(Currency::CardLevelResource, 100000);
    Give(Currency::Gems, 1000);
    Open(Screens::CardInfo, CardInfoScreenContext::DefaultOpen(hero));
    Tap("levelButton");
    ASSERT_TRUE(UiManager::Get().IsShowing(Screens::MiniInventoryPopup));
    auto& store = *MiniInventoryController::Get();
    // Ends only when there are enough wheels, so the gems given above must pay for every round.
    while (Data(Currency::CardStarLevelResource)->Amount() < wheels) {
        store.SetReward(store.GetOffers(Currency::CardStarLevelResource).products[0]);
        store.Buy();
    }
    Pass(1);
    EXPECT_FALSE(UiManager::Get().IsShowing(Screens::MiniInventoryPopup));
    // The store has closed by itself, but the level that led to it wasn't bought along the way. It
    // takes a second tap.
    EXPECT_EQ(hero.Level(), 10);
    Tap("levelButton");
    EXPECT_EQ(hero.Level(), 11);
}

TEST_F(InventoryTest, EnergyForTheMergeBoardIsSoldForMoneyToo) {
    Message::Publish(NotEnoughResourceMessage{Currency::MergeTwoEnergy, 0});
    Pass(2);
    // Read while the popup is open, so the difference below is what the purchase alone brought.
    const BigNumber energy = Data(Currency::MergeTwoEnergy)->Amount();
    Tap("purchaseButton");
    Pass(2);
    EXPECT_EQ(Data(Currency::MergeTwoEnergy)->Amount(), energy + 2000);
    EXPECT_FALSE(UiManager::Get().IsShowing(Screens::MiniInventoryPopup));
}

TEST_F(InventoryTest, AnEventHasASmallStoreOfItsOwn) {
    EventsMode::Get()->CheatLoadEvent(0);
    Pass(15);
    const ICurrencyData& chips = *Data(Currency::EventChipResource);
    const BigNumber before = chips.Amount();
    // Asks for 15 more than there are. The first pack brings 20, which is enough, so the store
    // closes after one tap.
    Message::Publish(NotEnoughResourceMessage{Currency::EventChipResource, before + 15});
    Pass(2);
    const SceneObject* pack = FindOnScreen("MiniInventoryProductPanel");
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->Get<Image>()->look->Name(), "RanchPanel");
    Tap("button");
    EXPECT_EQ(chips.Amount(), before + 20) << "the first ones cost nothing";
    EXPECT_FALSE(UiManager::Get().IsShowing(Screens::MiniInventoryPopup));
}

TEST_F(InventoryTest, ALatePurchaseGivesWhatWasPaidFor) {
    auto& store = *MiniInventoryController::Get();
    const Currency water = ISupplyReceiver::GetSupplyReceiver(SupplyId::Water)->StoredCurrency();
    // Chooses the water boxes without buying them. Choosing the wheels next replaces this as the
    // current offer, yet the purchase by name must still bring the water.
    store.SetReward(store.GetOffers(water).products[2]);
    // Before it comes, he buys wheels and gets a box from a chest.
    store.SetReward(store.GetOffers(Currency::CardStarLevelResource).products[0]);
    store.Buy();
    EXPECT_EQ(Data(Currency::CardStarLevelResource)->Amount(), 5);
    Give(Currency::WaterSkipBig, 1);
    store.Buy("WaterBoxesToday");
    // One box was there already. Of the five paid for, one went into the tank at once, so 1 + 4 =
    // 5.
    EXPECT_EQ(Data(Currency::WaterSkipBig)->Amount(), 5) << "his own, and four of the five";
    EXPECT_TRUE(store.HasPurchaseToday());
    store.Buy();  // nothing is pending

    // With the tank full, none of the next five can be opened: 5 + 5 = 10.
    Give(water, 1e9);
    store.Buy("WaterBoxes");
    EXPECT_EQ(Data(Currency::WaterSkipBig)->Amount(), 10) << "no room for any of them yet";
}

}  // namespace dawn

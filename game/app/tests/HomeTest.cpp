/*
 * Checks that a player keeps what belongs to his home city while he is in another city, an event
 * or a battle, or after a restart. The fixture settles him at home and has a helper for each kind
 * of journey, which also verifies the arrival. The tests note values at home, travel, and compare
 * again. On the way they reach the home tank through GetAtHome, because Data gives the oil of the
 * city he is looking at.
 */
#include "framework/camera/CameraController.h"
#include "game/app/tests/EventCityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/inventory/InventoryService.h"
#include "game/merge/MergeTwoService.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modes/BattlerMode.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/StorageModules.h"
#include "game/raids/RaidMechanic.h"
#include "game/survivors/AgentsController.h"
#include "game/totems/TotemsMechanic.h"
#include "game/totems/TotemsModuleController.h"
#include "game/truck/TravelTruck.h"
#include "game/ui/PriceButton.h"

namespace dawn {
namespace {

// Counted from zero.
constexpr int HomeIndex = 3;

// The player lives in the fourth city, and goes to all other places there are.
class HomeTest : public EventCityTest {
protected:
    HomeTest() {
        VirodaMode::Get()->CheatLoadCenter(HomeIndex);
        Pass(15);
        // The tests need the oil tank and the totem slots of the resource module, so both get a
        // level first.
        Module(Places::Module_Oil).SetLevel(1);
        Module(Places::Module_Resource_1).SetLevel(1);
    }
    // Uses LoadCenter, unlike the constructor: the city on display changes, but Home() stays the
    // same.
    void Visit(int city) {
        VirodaMode::Get()->LoadCenter(city);
        Pass(10);
        ASSERT_EQ(ICenter::Current()->Index(), city);
    }
    void GoToEvent(EventID id) {
        EventsMode::Get()->CheatLoadEvent(static_cast<int>(id));
        Pass(10);
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(ICenter::Current() && ICenter::Current()->EventId() == id);
    }
    void Fight(IGameMode& mode) {
        Game::LoadGameMode(mode);
        Pass(10);
        ASSERT_EQ(Game::Mode(), &mode);
    }
    static Totem* TotemAtHome() {
        return TotemsModuleController::Of(Module(Places::Module_Resource_1))->InSlot(TotemType::TypeA);
    }
    static int Energy() { return Data(Currency::MergeTwoEnergy)->Amount()->AsInt(); }
};

TEST_F(HomeTest, WhatIsHisStaysHisWhereverHeGoes) {
    auto& totems = *TotemsMechanic::Get();
    Totem& disc = *totems.GetExistingTotem("SunDisc");
    // Three are granted and one goes into a building at home, so 2 are available there and 3
    // everywhere else.
    totems.GrantTotem(disc.Config(), 3);
    ASSERT_TRUE(TotemsModuleController::Of(Module(Places::Module_Resource_1))->BookAndApply(disc));

    CharacterCard& toni = FindHero(Heroes::Wrenchgirl);
    // He is trained until the next level costs wheels as well, since a price of zero would prove
    // nothing when compared elsewhere.
    toni.UnlockAndSetLevel(1);
    while (toni.AdditionalResourcesToLevel().amount == 0) toni.LevelUp();
    toni.AddShards(1, {});
    const BigNumber wheels = toni.LevelCost().Get(Currency::CardStarLevelResource);
    ASSERT_GT(wheels, 0);
    Give(Currency::JokerRare, 1);
    auto& joker = *As<JokerConsumableItem>(InventoryService::Get()->GetItem(Currency::JokerRare));

    // Brought down to 5 so that energy has something to recover and its timer runs.
    Data(Currency::MergeTwoEnergy)->Spend(Energy() - 5, {});
    Pass(1);
    // The moment at which the next point of energy is due; isHome counts from here.
    const DateTime counted = TimeSystem::Get().DateTimeNow() + MergeTwoService::Get()->Energy()->TimeLeft();
    const int energy = Energy();
    const BigNumber cap = OilModuleController::Current()->Cap();
    const int truck = CenterTravelTruckController::Current()->VisualLevel();

    // Makes the checks that hold in every place. With hasOwnHeroes the price of a level is not
    // compared, as the cards there are not those from home.
    const auto look = [&](const char* place, bool hasOwnHeroes = false) {
        SCOPED_TRACE(place);
        Pass(70);
        EXPECT_EQ(VirodaMode::Get()->Home().Index(), HomeIndex);
        const ICenter* city = ICenter::Current();
        const bool isAtHome = city && !city->EventId() && city->Index() == HomeIndex;
        EXPECT_EQ(disc.AvailableAmount(), isAtHome ? 2 : 3) << "those of buildings elsewhere are free";
        EXPECT_EQ(CenterTravelTruckController::LookAtHome(), truck);
        EXPECT_EQ(InventoryService::Get()->GetDisplayableItems(ItemType::Shards).size(), 1);
        joker.SetCard(toni.ID());
        EXPECT_FALSE(joker.Brings(1).IsNothing());
        const auto* cards = ServicesRegistry::Get<ICardCollection>();
        if (!hasOwnHeroes)
            EXPECT_EQ(cards->GetCard(toni.ID())->LevelCost().Get(Currency::CardStarLevelResource), wheels);
        // A battle has no city, so the look ends here and the tank is left as the last place
        // filled it.
        if (!ICenter::Current()) {
            EXPECT_TRUE(ServicesRegistry::Get<IMiniInventory>()->CanShowMiniInventory(Currency::CardStarLevelResource));
            return;
        }
        // The suppliers of other cities and whoever comes back from a raid bring more than there is room for.
        ISupplyReceiver& tank = *ISupplyReceiver::GetAtHome(SupplyId::Oil);
        // Makes room for 10 and adds far more. With a cap of 500 the store goes to 490 and then
        // back to 500, not to 1490. It also leaves the tank full for isHome.
        tank.Store().Spend(10, {});
        tank.Store().Add(1000);
        EXPECT_EQ(tank.Stored(), cap);
    };
    const auto isHome = [&](const char* from) {
        SCOPED_TRACE(from);
        ASSERT_TRUE(ICenter::Current());
        EXPECT_EQ(ICenter::Current()->Index(), HomeIndex);
        EXPECT_FALSE(ICenter::Current()->EventId());
        EXPECT_TRUE(TotemAtHome() && TotemAtHome()->StringId() == "SunDisc");
        EXPECT_NEAR(Data(Currency::Oil)->Amount()->AsFloat(), cap.AsFloat(), 10);
        const double seconds = (TimeSystem::Get().DateTimeNow() - counted).TotalSeconds();
        // One point is due at zero seconds and another every 120: after 130 seconds floor(1.08) +
        // 1 makes 2, and 30 seconds too early floor(-0.25) + 1 makes 0. Before the first one is
        // due a difference of one is accepted, later the number must be exact.
        EXPECT_NEAR(Energy() - energy, std::floor(seconds / 120) + 1, seconds < 0 ? 1 : 0.5) << seconds;
    };

    look("at home");
    for (const EventID event : {EventID::Ranch, EventID::Bullet, EventID::Roguelite}) {
        GoToEvent(event);
        look(NameOf(event).data(), event == EventID::Roguelite);
        GoHome();
        isHome(NameOf(event).data());
    }
    for (IGameMode* mode : std::initializer_list<IGameMode*>{BattlerMode::Get(), AdventureMode::Get()}) {
        Fight(*mode);
        look("a battle");
        Game::LeaveBattle();
        Pass(10);
        isHome("a battle");
    }
    Visit(0);
    look("a visit");
    GoToEvent(EventID::Ranch);
    look("an event after a visit");
    GoHome();
    isHome("an event after a visit");
    Visit(0);
    Pass(70);
    // He is still on the visit when the game restarts, and must wake up at home without going
    // there.
    Restart();
    isHome("a visit that ended with the game");
}

TEST_F(HomeTest, WhatIsForHisOwnCityIsPaidFromItsTankAndFillsItAlsoOnAVisit) {
    Visit(0);
    ICurrencyData &here = *Data(Currency::Oil), &home = ISupplyReceiver::GetAtHome(SupplyId::Oil)->Store();
    // If both were the same store, the comparisons below would say nothing.
    ASSERT_NE(&here, &home);
    // Sets the home tank to 100, acts, and returns the change: a price of 30 leaves 70 and gives
    // -30. The visited city must not notice, so prices have to stay within 100.
    const auto change = [&](const auto& act) {
        home.Spend(home.Amount(), {});
        home.Add(100);
        const BigNumber before = here.Amount();
        act();
        EXPECT_EQ(here.Amount(), before);
        return (home.Amount() - 100).AsInt();
    };

    // These troops belong to city 1, which is neither the one he visits nor his home, and are
    // still paid for from home.
    auto& troops = *VirodaMode::Get()->GetCenter(1)->GetEntity().GetExistingController<TroopsProduction>();
    troops.SetTroopsSelected(1);
    const int price = troops.ProductionCost().amount.AsInt();
    EXPECT_EQ(change([&] { EXPECT_TRUE(troops.TryStartProduction()); }), -price);

    RaidInstance& raid = *RaidMechanic::Get()->ActiveRaids().at(0);
    raid.SetTroops({10, 0, 0});
    const int way = raid.StartPrice().amount.AsInt();
    ASSERT_GT(way, 0);
    EXPECT_EQ(change([&] { EXPECT_TRUE(raid.StartPrice().TrySpend({})); }), -way);

    Give(Currency::OilSkipSmall, 1);
    auto& box = *InventoryService::Get()->GetConsumable(Currency::OilSkipSmall);
    // The share is multiplied with the cap of the home tank, not with that of the city on display.
    const int contents = (ISupplyReceiver::GetAtHome(SupplyId::Oil)->Cap() *
                          InventoryService::Get()->GetWaterOrOilSkipPercent(Currency::OilSkipSmall))
                             .AsInt();
    EXPECT_EQ(change([&] { EXPECT_TRUE(box.Consume(box.GetCache(1))); }), contents);
    EXPECT_FALSE(ServicesRegistry::Get<IMiniInventory>()->CanShowMiniInventory(Currency::Oil))
        << "what it sells would not help here";
}

TEST_F(HomeTest, ABattleLeadsToHisCityWhereverItBegan) {
    const auto view = [] { return ServicesRegistry::Get<ICameraController>()->Movement().Owner().Position(); };
    const auto fight = [this](IGameMode& mode, int city) {
        Fight(mode);
        Game::LeaveBattle();
        Pass(10);
        EXPECT_EQ(ICenter::Current()->Index(), city);
        EXPECT_FALSE(ICenter::Current()->EventId());
        EXPECT_TRUE(ui.IsShowing(Screens::BattleMapScreen));
    };
    const Vector3 atHome = view();
    Visit(1);
    // From a visit a battle leads back to the visited city, while from an event it leads home.
    fight(*BattlerMode::Get(), 1);
    GoToEvent(EventID::Ranch);
    const BigNumber earned = Data(Currency::EventCash)->Amount();
    for (IGameMode* mode : std::initializer_list<IGameMode*>{BattlerMode::Get(), AdventureMode::Get()}) {
        fight(*mode, HomeIndex);
        EXPECT_LT(Distance(view(), atHome), 0.1f);
        // Back to the event, to see that its cash is still there and to let the next battle begin
        // from it as well.
        GoToEvent(EventID::Ranch);
        EXPECT_GE(Data(Currency::EventCash)->Amount(), earned) << "it waits for him";
    }
}

TEST_F(HomeTest, WhoComesBackFindsHisPeopleAtANewHarvest) {
    auto& garden = dynamic_cast<FoodProductionModuleController&>(Module(Places::Module_Food));
    garden.SetLevel(1);
    ASSERT_TRUE(AgentsController::Current()->TryToAssignTo(garden));
    const auto phase = [] { return ScheduleController::Current()->ActivePhase().Get(); };
    const auto food = [] { return Data(Currency::CenterFood)->Amount()->AsFloat(); };
    // Waits for the beginning of another phase that is one of work, so that the checks do not
    // start in the middle of one.
    const auto starts = phase();
    while (phase() == starts || !phase() || phase()->phaseType != PhaseType::Work) Pass(1);
    const float before = food();
    Pass(2);
    ASSERT_EQ(food(), before) << "they are still at it";
    Restart();
    // Ends as soon as food arrives, or after 60 if none does, and the assertion then fails.
    for (int seconds = 0; seconds < 60 && food() <= before; ++seconds) Pass(1);
    const float gathered = food();
    ASSERT_GT(gathered, before);
    // The start time identifies the phase after the next restart, when it must still be the same
    // one; otherwise the new food could be the harvest of a later phase.
    const IntradayTime began = phase()->startTime;
    Pass(20);
    EXPECT_LE(food(), gathered) << "each phase of the day brings one";
    Restart();
    Pass(20);
    ASSERT_EQ(phase()->startTime.ToTimeSpan(), began.ToTimeSpan());
    // The second harvest has to bring more than half of the first: from 10 to 30 before, now above
    // 40.
    EXPECT_GT(food(), gathered + (gathered - before) / 2);
}

TEST_F(HomeTest, OthersLiveInTheCitiesThatHeVisits) {
    Visit(0);
    // Gives the visited city time to fill with people before they are counted.
    Pass(90);
    EXPECT_GE(ICenter::Current()->Survivors()->Count(), 4);
}

}  // namespace
}  // namespace dawn

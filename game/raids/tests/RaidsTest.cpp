/*
 * Plays raids and troop training from end to end in a running city: who wins and what is lost, how
 * a raid pays and brings its survivors home, which camps and tiers come up, and what windows and
 * saves do in between. Many tests let Prepare arm a raid against an enemy of trucks, start it,
 * skip its time with FastForwardSeconds and Pass, and then claim it. WonOil skips the battle and
 * gives a finished victory. Reload stands where a test needs the game to be closed, and raids and
 * productions have to be fetched again after it.
 */
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CenterController.h"
#include "game/city/CityScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/StorageModules.h"
#include "game/quests/QuestsStatus.h"
#include "game/raids/RaidAutopilot.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidQuests.h"
#include "game/raids/RaidScreenIds.h"
#include "game/raids/RaidTutorials.h"

namespace dawn {
namespace {

using enum TroopsType;

class RaidsTest : public CityTest {
protected:
    RaidsTest() { Raids().Activate(true); }

    static RaidMechanic& Raids() { return *RaidMechanic::Get(); }
    static CharacterCard& Hero(CardID id) { return *ServicesRegistry::Get<ICardCollection>()->GetCard(id); }
    static void UnlockHeroes() {
        for (CardID id : {Heroes::Wrenchgirl, Heroes::Policegirl, Heroes::Cook}) Hero(id).UnlockAndSetLevel(1);
    }
    // An army that can be sent against an enemy of that power.
    static RaidInstance& Prepare(int moto, int enemyTrucks) {
        // The troops and 1000 oil are put at home first, since TryStartRaid takes both from there.
        // Setting the amount in the army doesn't take any away yet. The raid belongs to the active
        // list, which drops it when it is claimed, so a test that looks at it later has to hold it
        // with shared_from_this.
        UnlockHeroes();
        Data(ToResource(SupplyId::Oil))->Add(1000);
        Give(Currency::ArmyMoto, moto);
        RaidInstance& raid = *Raids().ActiveRaids().at(0);
        for (TroopsType type : AllTroopsTypes) raid.EnemyArmy().SetAmount(type, type == Trucks ? enemyTrucks : 0);
        for (int i = 0; i < 3; ++i) raid.SetHero(i, raid.SuggestedHeroes(i, false).at(0));
        raid.PlayerArmy().SetAmount(Moto, moto);
        return raid;
    }
    // A raid on an oilfield that was won with so many motorcycles.
    static std::shared_ptr<RaidInstance> WonOil(int moto) {
        auto data = std::make_shared<RaidInstanceData>();
        while (Raids().Settings().GetTemplate(0, data->templateIndex).oilRewardFactor <= 0) ++data->templateIndex;
        // Status and armies are set by hand, so no battle is fought and no losses are entered: all
        // motorcycles come home. The raid isn't in the active list either.
        data->status = RaidStatus::Victory;
        data->enemyArmy->SetAmount(Trucks, 5);
        data->playerArmy->SetAmount(Moto, moto);
        return std::make_shared<RaidInstance>(Raids(), data);
    }
    // The oil of the place where the player is now. In another city that is not the store at home.
    static ICurrencyData& Oil() { return *Data(ToResource(SupplyId::Oil)); }
    static int Bikes() { return AvailableTroops(TroopsType::Moto); }
    void Reload() {
        // Goes on from a save made just now. Raids and productions from before belong to the game
        // that was left, so tests ask for them again.
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(10);
        Raids().Activate(false);
    }
};

// ---- how a raid ends ----

TEST_F(RaidsTest, WhoWinsFollowsFromThePowerOfBothArmies) {
    struct Case {
        int player, enemy;  // motorcycles, of 10 each
        RaidStatus status;
        Losses losses;
        float playerLoses, enemyLoses;
    };
    // Motorcycles have no advantage over motorcycles, so 300 of them are worth 3000 against 2000.
    // An even fight goes to the player, who loses 500 of 2000. The loser is wiped out, as the 1000
    // of 100 motorcycles show. The last two rows have an army without troops, where a ratio of the
    // powers would have a zero in it.
    for (const Case& one : std::initializer_list<Case>{
             {300, 200, RaidStatus::Victory, Losses::Light, 1000.0f / 3, 2000},
             {200, 200, RaidStatus::Victory, Losses::Medium, 500, 2000},
             {100, 200, RaidStatus::Defeat, Losses::Heavy, 1000, 1000},
             {0, 200, RaidStatus::Defeat, Losses::Heavy, 0, 0},
             {5, 0, RaidStatus::Victory, Losses::Light, 0, 0},
         }) {
        RaidInstance raid(Raids(), std::make_shared<RaidInstanceData>());
        raid.PlayerArmy().SetAmount(Moto, one.player);
        raid.EnemyArmy().SetAmount(Moto, one.enemy);
        const RaidPrediction prediction = raid.GetPrediction();
        EXPECT_EQ(prediction.status, one.status) << one.player;
        EXPECT_EQ(prediction.losses, one.losses) << one.player;
        EXPECT_NEAR(prediction.playerLoseTroopsPower, one.playerLoses, 0.1);
        EXPECT_NEAR(prediction.enemyLoseTroopsPower, one.enemyLoses, 0.1);
    }
}

TEST_F(RaidsTest, NoMoreIsLostThanWasToBeLost) {
    RaidPlayerArmy army;
    army.SetAmount(Moto, 10);
    CalculateLosses(army, 33.3f);
    EXPECT_EQ(army.GetLosses(Moto), 3);

    // What one kind of troops has left to lose goes on to the others.
    army.SetAmount(Trucks, 2);
    CalculateLosses(army, 400);
    EXPECT_EQ(army.GetLosses(Moto), 10);
    EXPECT_EQ(army.GetLosses(Trucks), 2);
    // After the total loss above, staying within 120 shows that each call starts over instead of
    // adding to the last. Bounds are enough here, whatever the split between the kinds: up to 50
    // may be left when it is too little for another truck.
    for (int i = 0; i < 50; ++i) {
        CalculateLosses(army, 120);
        EXPECT_LE(army.LossesPower(), 120);
        EXPECT_GE(army.LossesPower(), 70) << "but for less than one truck";
    }
}

TEST_F(RaidsTest, TroopsAreWorthWhatTheEnemyAndTheHeroesMakeOfThem) {
    RaidInstance& raid = Prepare(10, 4);
    RaidPlayerArmy& army = raid.PlayerArmy();
    // The 2 and the 0.5 follow FavoredEnemy: motorcycles beat trucks, and trucks beat cars. The
    // hero adds 0.1, so ten motorcycles of 10 come to 10 * 10 * 2.1 = 210, and to 200 once the
    // hero is taken out.
    EXPECT_NEAR(army.GetTroops(Moto).FormationModifier(), 2, 1e-4) << "nothing but trucks, whom they beat";
    EXPECT_NEAR(army.GetTroops(Cars).FormationModifier(), 0.5, 1e-4);
    EXPECT_NEAR(army.GetTroops(Moto).Factor(), 2.1, 1e-4) << "Toni brought a spare chain";
    EXPECT_EQ(raid.PlayerPower(), 210);
    raid.SetHero(0, nullptr);
    EXPECT_EQ(raid.PlayerPower(), 200);
}

TEST_F(RaidsTest, ARaidTakesItsTimeAndPaysOnce) {
    RaidInstance& raid = Prepare(20, 1);
    // Claim takes the raid out of the active list. This pointer keeps it alive for the second
    // Claim and for its losses.
    const auto kept = raid.shared_from_this();
    const BigNumber oil = Data(ToResource(SupplyId::Oil))->Amount(), beer = Data(Currency::RaidBeer)->Amount();
    ASSERT_TRUE(raid.TryStartRaid());
    EXPECT_EQ(Data(ToResource(SupplyId::Oil))->Amount(), oil - 20);
    EXPECT_EQ(Bikes(), 0);
    EXPECT_TRUE(Raids().IsInRaid(Hero(Heroes::Cook)));
    EXPECT_FALSE(raid.TryStartRaid());
    EXPECT_TRUE(IsTold("raid_interaction"));

    // Stops five seconds short of the end, so that the seven seconds of Pass cross it in the
    // ordinary run of time.
    raid.FastForwardSeconds(raid.Template().durationInMinutes * 60 - 5);
    EXPECT_EQ(raid.Status(), RaidStatus::InProgress);
    Pass(7);
    ASSERT_EQ(raid.Status(), RaidStatus::Victory);
    EXPECT_TRUE(Raids().IsAnyRaidFinished());
    raid.Claim();
    const BigNumber paid = Data(Currency::RaidBeer)->Amount();
    EXPECT_GT(paid, beer);
    EXPECT_EQ(Bikes(), 20 - kept->PlayerArmy().GetLosses(Moto));
    raid.Claim();
    EXPECT_EQ(Data(Currency::RaidBeer)->Amount(), paid);
    EXPECT_EQ(Raids().TierInfo()->completed, 1);
    EXPECT_EQ(Raids().ActiveRaids().size(), 3u) << "another camp has come up";
}

TEST_F(RaidsTest, TheDeadStayAwayAndADefeatPaysNothing) {
    for (const auto& [bikes, trucks, end] : {std::tuple{40, 6, RaidStatus::Victory}, {10, 60, RaidStatus::Defeat}}) {
        RaidInstance& raid = Prepare(bikes, trucks);
        const auto kept = raid.shared_from_this();
        // The survivors of the victory are still at home in the second round, so the ones that
        // Prepare has just given are taken off to get what was there before.
        const int atHome = Bikes() - bikes;
        const BigNumber beer = Data(Currency::RaidBeer)->Amount(), gems = Data(Currency::Gems)->Amount();
        ASSERT_TRUE(raid.TryStartRaid());
        raid.FastForwardSeconds(100000);
        Pass(1);
        ASSERT_EQ(raid.Status(), end);
        const int dead = raid.PlayerArmy().GetLosses(Moto);
        ASSERT_GT(dead, 0);
        raid.Claim();
        EXPECT_EQ(Bikes(), atHome + bikes - dead);
        EXPECT_EQ(Data(Currency::RaidBeer)->Amount() > beer, end == RaidStatus::Victory);
        if (end == RaidStatus::Defeat) EXPECT_EQ(Data(Currency::Gems)->Amount(), gems);
    }
}

TEST_F(RaidsTest, WhoComesBackHearsThatHisArmiesWaitOnTheMap) {
    RaidInstance& raid = Prepare(40, 1);
    const BigNumber beer = Data(Currency::RaidBeer)->Amount();
    ASSERT_TRUE(raid.TryStartRaid());
    raid.FastForwardSeconds(100000);
    Pass(1);
    // In the first round one raid is over. The last line of the loop marks a second one as lost,
    // so the next round has to read 2. The text for a single raid is different, hence both are
    // tried.
    for (const char* said : {"A raid is over", "Raids that are over: 2"}) {
        Reload();
        Open(Screens::WelcomeBack, As<CenterController>(ICenter::Current()), {.force = true});
        EXPECT_TRUE(CanRead(said));
        Tap("continueButton");
        for (int i = 0; i < 10; ++i) {
            Pass(0.5);
            EXPECT_FALSE(CanRead("A raid was won")) << "he has read it already";
        }
        EXPECT_EQ(Bikes(), 0);
        EXPECT_TRUE(Raids().IsInRaid(Hero(Heroes::Cook)));
        EXPECT_EQ(Data(Currency::RaidBeer)->Amount(), beer);
        Raids().ActiveRaids().at(1)->Data().status = RaidStatus::Defeat;  // another one, the next time
    }
}

TEST_F(RaidsTest, HoweverHeClosesTheReportTheRaidIsClaimedUnlessOilWouldBeSpilt) {
    VirodaMode::Get()->CheatLoadCenter(3);
    Pass(15);
    OilModuleController::Current()->SetLevel(1);
    using Taps = std::vector<const char*>;
    const struct {
        bool hasRoom;
        Taps taps;  // without any he presses Escape
        RaidStatus then;
    } cases[] = {{true, {}, RaidStatus::Claimed},
                 {true, {"close"}, RaidStatus::Claimed},
                 {true, {"claimButton"}, RaidStatus::Claimed},
                 {false, {}, RaidStatus::Victory},
                 {false, {"close"}, RaidStatus::Victory},
                 {false, {"claimButton", "cancelButton", "close"}, RaidStatus::Victory},
                 {false, {"claimButton", "confirmButton"}, RaidStatus::Claimed}};
    for (const auto& one : cases) {
        SCOPED_TRACE(Format("{0} {1}", one.hasRoom ? "room" : "full", one.taps.empty() ? "Escape" : one.taps.back()));
        const auto raid = WonOil(40);
        // Fills the store to its cap. For a case with room, just the reward is taken out again, so
        // that it fits exactly. Without room the claim would spill oil, and the button asks first.
        Oil().Add(OilModuleController::Current()->Cap());
        if (one.hasRoom) Oil().Spend(raid->OilReward(), {});
        const BigNumber beer = Data(Currency::RaidBeer)->Amount();
        const int bikes = Bikes();
        ui.ShowUiElement(UiElementInfo::Named("RaidClaim"), raid, {.force = true});
        Pass();
        if (one.taps.empty()) Input::Get().KeyDown(Key::Escape);
        for (const char* button : one.taps) {
            // Checked before each tap, so in the full store claimButton alone has not claimed
            // anything when cancelButton or confirmButton comes.
            EXPECT_EQ(raid->Status(), RaidStatus::Victory) << button;
            Tap(button);
        }
        Pass(2);
        EXPECT_EQ(raid->Status(), one.then);
        const bool isPaid = one.then == RaidStatus::Claimed;
        EXPECT_EQ(Data(Currency::RaidBeer)->Amount() > beer, isPaid);
        EXPECT_EQ(Bikes(), bikes + (isPaid ? 40 : 0));
        ui.HideAllElements();
        Pass(10);
    }
}

TEST_F(RaidsTest, WhoQuitsBeforeTheReportIsPaidOnce) {
    RaidInstance& raid = Prepare(40, 1);
    ASSERT_TRUE(raid.TryStartRaid());
    raid.FastForwardSeconds(100000);
    Pass(1);
    const int left = 40 - raid.PlayerArmy().GetLosses(Moto);
    const auto isBeer = [](const RewardInfo& reward) { return reward.type == Currency::RaidBeer; };
    // Adds the beer of one payment to what he has. The claims after the reload must end at exactly
    // this sum, whether closing the window paid before the save or the loop pays now. That loop
    // goes over a copy, as a claim changes the list.
    const BigNumber beer =
        Data(Currency::RaidBeer)->Amount() + std::ranges::find_if(raid.Template().rewards, isBeer)->GetAmount();
    ui.ShowUiElement(UiElementInfo::Named("RaidClaim"), raid.shared_from_this(), {.force = true});
    Pass();
    Reload();
    // Its window may have closed before the game was saved.
    for (const auto& each : std::vector(Raids().ActiveRaids())) each->Claim();
    EXPECT_EQ(Data(Currency::RaidBeer)->Amount(), beer);
    EXPECT_EQ(Bikes(), left);
}

TEST_F(RaidsTest, AnArmyThatAnOlderVersionBroughtHomeDoesNotComeTwice) {
    auto data = std::make_shared<RaidInstanceData>();
    data->status = RaidStatus::Victory;
    data->playerArmy->SetAmount(Moto, 3);  // who were lost; all others and the heroes have been home since
    // Amount and losses are equal, so there is nobody to bring home, and yet the victory still
    // pays.
    data->playerArmy->SetLosses(Moto, 3);
    const BigNumber beer = Data(Currency::RaidBeer)->Amount();
    std::make_shared<RaidInstance>(Raids(), data)->Claim();
    EXPECT_EQ(Bikes(), 0);
    EXPECT_GT(Data(Currency::RaidBeer)->Amount(), beer);
}

TEST_F(RaidsTest, ThePlayerSeesWhatWasInAChestThatHisArmyBrought) {
    const auto isChest = [](const RewardInfo& reward) { return reward.RewardType() == RewardType::Chest; };
    auto data = std::make_shared<RaidInstanceData>();
    data->status = RaidStatus::Victory;
    // Finds the first template of tier 1 that pays a chest. The tier is set to match below, since
    // the index means something only within its tier.
    while (std::ranges::none_of(Raids().Settings().GetTemplate(1, data->templateIndex).rewards, isChest))
        ++data->templateIndex;
    data->tierIndex = 1;
    std::make_shared<RaidInstance>(Raids(), data)->Claim();
    Pass(2);
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
}

TEST_F(RaidsTest, WhoTakesMoreThanHeHasOilForReadsThatFewerCostLess) {
    const auto raid = Prepare(5000, 1).shared_from_this();
    ui.ShowUiElement(UiElementInfo::Named("RaidScreen"), raid, {.force = true});
    Pass();
    // At one oil each, 5000 motorcycles cost far more than the 1000 that Prepare adds. Once
    // equalizeButton has made the army smaller, the same button starts the raid.
    Tap("startButton");
    EXPECT_TRUE(CanRead("Fewer cost less"));
    EXPECT_FALSE(CanRead("larger one"));
    Pass(10);
    Tap("equalizeButton");
    EXPECT_FALSE(CanRead("Fewer cost less"));
    Tap("startButton");
    EXPECT_EQ(raid->Status(), RaidStatus::InProgress);
}

TEST_F(RaidsTest, TheLevelBesideARaidSkillIsItsOwn) {
    const auto raid = Prepare(10, 1).shared_from_this();
    // 34 and 35 lie on both sides of a step: the fourth one begins at hero level 35. Steps are
    // counted from 0 inside and from 1 on the screen, so index 2 reads as Level 3.
    for (const auto& [heroLevel, shown] : {std::pair{1, "Level 1"}, {34, "Level 3"}, {35, "Level 4"}}) {
        Hero(Heroes::Wrenchgirl).UnlockAndSetLevel(heroLevel);
        ui.ShowUiElement(UiElementInfo::Named("RaidScreen"), raid, {.force = true});
        Pass();
        EXPECT_EQ(Text("skillPanel"), shown) << heroLevel;
        ui.HideAllElements();
    }
}

TEST_F(RaidsTest, SurvivorsComeHomeAfterTheGameWasClosed) {
    RaidInstance& raid = Prepare(40, 1);
    ASSERT_TRUE(raid.TryStartRaid());
    Reload();
    RaidInstance& running = *Raids().ActiveRaids().at(0);
    ASSERT_EQ(running.Status(), RaidStatus::InProgress);
    // Motorcycles get 2 from the enemy's trucks and 0.1 from the hero, so 2.1 shows that both were
    // kept in the save.
    EXPECT_NEAR(running.PlayerArmy().GetTroops(Moto).Factor(), 2.1, 1e-4);
    running.FastForwardSeconds(100000);
    Pass(1);
    ASSERT_EQ(running.Status(), RaidStatus::Victory);
    Reload();
    RaidInstance& decided = *Raids().ActiveRaids().at(0);
    ASSERT_EQ(decided.Status(), RaidStatus::Victory);
    // The result and the losses are in the save, but the survivors stay away until Claim.
    EXPECT_EQ(Bikes(), 0);
    const int lost = decided.PlayerArmy().GetLosses(Moto);
    decided.Claim();
    EXPECT_EQ(Bikes(), 40 - lost);
    EXPECT_GT(Bikes(), 30);
}

TEST_F(RaidsTest, WhoeverIsInAnotherCityHearsOfTheEndAndIsPaid) {
    VirodaMode::Get()->CheatLoadCenter(3);
    Pass(15);
    const auto raid = Prepare(40, 1).shared_from_this();
    ASSERT_TRUE(raid->TryStartRaid());
    // The raid ends while he is in city 0, and the notice is looked for there. He then moves on
    // before claiming, so the result has to outlast the change of city.
    for (const int city : {0, 1, 2}) {
        VirodaMode::Get()->LoadCenter(city);
        Pass(15);
        ASSERT_EQ(ICenter::Current()->Index(), city);
        if (city == 0) {
            raid->FastForwardSeconds(100000);
            Pass(0.5);
            EXPECT_TRUE(CanRead("A raid was won"));
        }
    }
    VirodaMode::Get()->LoadCenter(1);  // which has a barrel for oil
    Pass(15);
    const BigNumber beer = Data(Currency::RaidBeer)->Amount(), oil = Oil().Amount();
    ICurrencyData& home = ISupplyReceiver::GetAtHome(SupplyId::Oil)->Store();
    // Emptied so that any amount found later has come from the claims. WonOil(0) adds a raid that
    // pays oil without bringing motorcycles.
    home.Spend(home.Amount(), {});
    raid->Claim();
    WonOil(0)->Claim();
    EXPECT_GT(Data(Currency::RaidBeer)->Amount(), beer);
    EXPECT_EQ(Oil().Amount(), oil) << "he lives elsewhere";
    EXPECT_GT(home.Amount(), 0);
    EXPECT_GT(Bikes(), 30);
}

TEST_F(RaidsTest, OldSavesKeepTheirRaids) {
    const DateTime end(2063, 6, 1);
    int32_t hero = 8, zero = 0, tier = 1;
    uint8_t none = 0, one = 1, three = 3;
    const auto army = [&](SaveStream& s, TypeAlias alias) {
        s(one, alias);
        if (alias == TypeNamed("RaidPlayerArmy")) s(hero);
        for (int i = 0; i < 2; ++i) s(three, hero, zero, zero);
    };
    // Writes by hand the layout of version 2000, in which an army has one hero. The value 8 serves
    // twice: as the card, which is Cook, and as the number of motorcycles.
    const std::string data = SaveStream::Write(2000, [&](SaveStream& s) {
        DateTime finish = end;
        s(tier, zero, zero, none, one, finish);
        army(s, TypeNamed("RaidPlayerArmy"));
        army(s, TypeNamed("RaidEnemyArmy"));
    });
    RaidInstanceData raid;
    SaveStream::Read(data, 2000, [&](SaveStream& s) { raid.Save(s); });
    EXPECT_EQ(raid.status, RaidStatus::InProgress);
    EXPECT_EQ(raid.finishTime, end);
    EXPECT_EQ(raid.playerArmy->GetCard(0), Heroes::Cook);
    EXPECT_EQ(raid.playerArmy->GetCard(1), CardID::None);
    EXPECT_EQ(raid.enemyArmy->GetAmount(Moto), 8);
}

// ---- which raids there are ----

TEST_F(RaidsTest, EachCampComesUpOnceInAPeriodTheImportantOnesFirst) {
    std::vector<std::string> seen;
    std::vector<int> places;
    for (const auto& raid : Raids().ActiveRaids()) {
        seen.push_back(raid->Id());
        places.push_back(raid->Data().mapRaidIndex);
    }
    ASSERT_EQ(seen.size(), 3u);
    EXPECT_EQ(seen[0], "Raid1_Lookout");
    std::ranges::sort(places);
    EXPECT_EQ(std::ranges::adjacent_find(places), places.end()) << "two camps in one place";

    UnlockHeroes();
    for (int i = 0; i < 3; ++i) {
        // Claiming removes the first raid and puts a new one at the back, so at(0) is another raid
        // each time. Three ids from the start and three that came up later must all differ in the
        // end.
        RaidInstance& raid = *Raids().ActiveRaids().at(0);
        for (int hero = 0; hero < 3; ++hero) raid.SetHero(hero, raid.SuggestedHeroes(hero, false).at(0));
        Give(Currency::ArmyMoto, 50);
        Data(ToResource(SupplyId::Oil))->Add(1000);
        raid.PlayerArmy().SetAmount(Moto, 50);
        ASSERT_TRUE(raid.TryStartRaid());
        raid.FastForwardSeconds(100000);
        Pass(1);
        raid.Claim();
        seen.push_back(Raids().ActiveRaids().back()->Id());
    }
    std::ranges::sort(seen);
    EXPECT_EQ(std::ranges::adjacent_find(seen), seen.end());
    // A copy, which also keeps the old raids alive, so no new one can turn up at the same address
    // and look equal.
    const auto before = Raids().ActiveRaids();
    Raids().ForceRefresh();
    EXPECT_NE(Raids().ActiveRaids(), before);
    EXPECT_EQ(Raids().ActiveRaids().size(), 3u);
}

TEST_F(RaidsTest, ACampThatMovesOnClosesItsWindows) {
    for (const char* window : {"RaidPreview", "RaidScreen"}) {
        const auto raid = Prepare(10, 1).shared_from_this();
        ui.ShowUiElement(UiElementInfo::Named(window), raid, {.force = true});
        Pass();
        ASSERT_TRUE(Find("startButton")) << window;
        // Where there is a hero to tap, this opens a further window with confirmButton, and that
        // has to close as well.
        if (Find("heroes[0]")) Tap("heroes[0]");
        Raids().ForceRefresh();
        Pass(1);
        EXPECT_FALSE(Find("startButton") || Find("confirmButton")) << window;
        EXPECT_TRUE(CanRead("moved on")) << window;
        Pass(10);
    }
}

TEST_F(RaidsTest, ATierThatIsDoneIsShownAtOnceAndInItsOrder) {
    while (Raids().TierInfo()->currentTierIndex < 1) Raids().TryUpgradeTier();
    Pass(5);
    Open(Screens::RaidsScreen);
    Raids().TryUpgradeTier();
    Pass(1);
    ASSERT_TRUE(ui.IsShowing(Screens::Dialogue));
    // The tier is already one further, at number 3, but the screen keeps the old number until the
    // dialogue is gone.
    EXPECT_EQ(Text("raidsLevelText"), "2");
    const BigNumber gems = Data(Currency::Gems)->Amount();
    // Saving pays out the 20 gems early. They must not be paid again when the chest is shown,
    // which the last line checks.
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    Pass(1);
    EXPECT_EQ(Data(Currency::Gems)->Amount().Get(), gems + 20) << "nobody loses it by quitting now";
    EXPECT_FALSE(ui.IsShowing(Screens::ChestOpenScreen));
    ui.HideUiElement(Screens::Dialogue);
    Pass(2);
    EXPECT_EQ(Text("raidsLevelText"), "3");
    ASSERT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    EXPECT_FALSE(CanRead("Raids of level 3"));
    ui.HideUiElement(Screens::ChestOpenScreen);
    Pass(2);
    EXPECT_TRUE(CanRead("Raids of level 3"));
    EXPECT_EQ(Data(Currency::Gems)->Amount().Get(), gems + 20);
}

TEST_F(RaidsTest, ATierIsPaidOnceWhoeverLooksOn) {
    struct Screen {
        SceneObject& object = SceneObject::Create("Panel");
        Lifetime showing;
    };
    const auto gems = [] { return Data(Currency::Gems)->Amount().Get(); };
    const BigNumber start = gems();
    Raids().TryUpgradeTier();
    EXPECT_EQ(gems(), start + 20) << "nobody shows it";
    {
        Screen map, raids;
        Raids().ShowTiers(map.showing, map.object);
        Raids().ShowTiers(raids.showing, raids.object);
        Raids().TryUpgradeTier();
        Raids().TryUpgradeTier();
        // Two screens show tiers and two tiers are done, but the gems wait for a panel. The end of
        // the block ends both Lifetimes, and then 20 and 30 are paid, once each and not per
        // screen.
        EXPECT_EQ(gems(), start + 20) << "the panel has not got so far";
    }
    EXPECT_EQ(gems(), start + 20 + 20 + 30);
    while (!Raids().TierInfo()->isFinal) Raids().TryUpgradeTier();
    const int last = Raids().TierInfo()->CurrentTierNumber();
    Raids().TryUpgradeTier();
    EXPECT_EQ(Raids().TierInfo()->CurrentTierNumber(), last);
}

// ---- troops ----

TEST_F(RaidsTest, TroopsAreTrainedInBatches) {
    TroopsProduction& bikes = *Raids().GetProduction(Moto);
    Give(Currency::Oil, 100);
    bikes.SetTroopsSelected(11);
    EXPECT_EQ(bikes.TroopsSelected(), 0) << "more than the yard holds";
    EXPECT_FALSE(bikes.TryStartProduction());
    bikes.SetTroopsSelected(5);
    ASSERT_TRUE(bikes.TryStartProduction());
    EXPECT_EQ(bikes.State(), TroopsProductionState::InProgress);
    // Five motorcycles take five minutes, or 300 seconds. Half is skipped here, and the 151
    // seconds after the reload bring the rest.
    bikes.FastForwardSeconds(150);
    EXPECT_TRUE(IsTold("raid_troops_hire"));
    EXPECT_FALSE(bikes.TryClaim());

    Reload();
    TroopsProduction& same = *Raids().GetProduction(Moto);
    EXPECT_EQ(same.State(), TroopsProductionState::InProgress);
    Pass(151);
    TroopsProduction& ready = *Raids().GetProduction(Moto);
    ASSERT_EQ(ready.State(), TroopsProductionState::TroopsReady);
    EXPECT_TRUE(ready.TryClaim());
    EXPECT_FALSE(ready.TryClaim());
    EXPECT_EQ(Bikes(), 5);

    EXPECT_FALSE(ready.TryUpgrade());
    Give(Currency::RaidBeer, 10);
    EXPECT_TRUE(ready.TryUpgrade());
    EXPECT_EQ(ready.RawPower(5), 65);

    Give(Currency::RaidBeer, 1000);
    // Stops at the first upgrade that fails. More than 240 beer is left then, so it isn't beer
    // that is lacking.
    while (ready.TryUpgrade()) {}
    EXPECT_EQ(ready.Level(), 6) << "the next one needs a thing of the workbench";
    EXPECT_GT(Data(Currency::RaidBeer)->Amount(), 240);
}

TEST_F(RaidsTest, TheAutomatedPlayerRaids) {
    Tutorial::MarkOneShotTutorialAsCompleted(DimensionsUtility::GetDimension(DimensionName::General),
                                             std::array{Tutorials::C3_RaidTroops});
    Data(Currency::RaidBeer)->Add(50);
    UnlockHeroes();
    int raids = 0;
    Lifetime life;
    Message::Receive<RaidStatusMessage>().Subscribe(life, [&](const RaidStatusMessage& message) {
        // The bool adds 1 for each victory at the moment it is claimed. The counter is declared
        // before life, so it outlives the subscription that refers to it.
        raids += message.raidInstance->Status() == RaidStatus::Claimed && message.raidInstance->IsVictory();
    });
    // 120 rounds of 30 seconds make an hour of play, with 600 oil given in small parts, in which
    // at least three raids have to be won.
    for (int i = 0; i < 120; ++i) {
        Data(Currency::Oil)->Add(5);
        GoRaidingState().Perform();
        Pass(30);
    }
    EXPECT_GT(raids, 2);
}

}  // namespace
}  // namespace dawn

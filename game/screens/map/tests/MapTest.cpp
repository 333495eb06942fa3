/*
 * Plays the map through taps and passing time, then checks both what is shown and what the models
 * of raids, cities and input say. The fixture opens the map and, where a test needs them, prepares
 * heroes, troops and raids. Pass lets transitions, flights and messages run their course, so most
 * steps that start one are followed by it before the next look. The last two tests check rules for
 * data and badges without opening the map.
 */
#include "engine/content/Assets.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/city/CityScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/StorageModules.h"
#include "game/raids/RaidScreenIds.h"
#include "game/screens/city/GameView.h"
#include "game/screens/map/MapScreen.h"
#include "game/screens/raids/RaidScreens.h"
#include "game/truck/TruckModel.h"

namespace dawn {
namespace {

class MapTest : public CityTest {
protected:
    static RaidMechanic& Raids() { return *RaidMechanic::Get(); }
    MapScreen& OpenMap(Value mode = {}) { return *dynamic_cast<MapScreen*>(Open(Screens::MapScreen, std::move(mode))); }
    void PrepareRaids() {
        for (CardID id : {Heroes::Wrenchgirl, Heroes::Policegirl, Heroes::Cook})
            ServicesRegistry::Get<ICardCollection>()->GetCard(id)->UnlockAndSetLevel(1);
        // AnArmyThatStaysForgetsItsHeroes counts on exactly these 50, and on the Cook being among
        // the heroes above.
        Give(Currency::ArmyMoto, 50);
        Data(ToResource(SupplyId::Oil))->Add(500);
        Raids().Activate(true);
    }
    // The number is the raid's index on the map, which need not be its position in ActiveRaids.
    std::string Marker(const RaidInstance& raid) const { return Format("mapRaids[{0}]", raid.Data().mapRaidIndex); }
};

TEST_F(MapTest, TheClansRaidIsThereFromTheBeginningAndSaysWhatItTakes) {
    // PrepareRaids is left out on purpose: the text is the one for a player whose raids are not
    // active yet.
    OpenMap();
    Tap("openButton");
    EXPECT_TRUE(CanRead("First learn to raid"));
}

TEST_F(MapTest, ThePlayerSendsAnArmyAndMeetsItOnTheMap) {
    PrepareRaids();
    const auto raid = Raids().ActiveRaids().at(0);
    // A fixed enemy of two Trucks makes the power to beat independent of the raid's own data.
    for (TroopsType type : AllTroopsTypes) raid->EnemyArmy().SetAmount(type, type == TroopsType::Trucks ? 2 : 0);
    OpenMap();
    Tap("viewButton");
    Pass(1);
    Tap(Marker(*raid));
    EXPECT_TRUE(CanRead(raid->View().title.Localize()));
    Tap("startButton");
    Tap("withdrawAllButton");
    EXPECT_EQ(Text("losses"), LocalizableText{"{raids.noTroops}"}.Localize());
    Tap("equalizeButton");
    // Equalizing picks the smallest army with 1.5 times the enemy's power: enough as it is, too
    // little with one Moto less. Against 100, with units of 40, that would be four: 160 reaches
    // 150, 120 does not.
    EXPECT_GE(raid->PlayerPower(), 1.5 * raid->EnemyArmy().RealPower());
    EXPECT_LT(raid->PlayerPower() - raid->PlayerArmy().GetTroops(TroopsType::Moto).UnitRealPower(),
              1.5 * raid->EnemyArmy().RealPower());
    EXPECT_EQ(Text("losses"), LocalizableText{"{raids.lossesLight}"}.Localize());
    // Emptied again, so that the quick selection has to fill the army by itself.
    Tap("withdrawAllButton");
    Tap("quickSelectButton");
    EXPECT_EQ(Text("losses"), LocalizableText{"{raids.lossesLight}"}.Localize());
    Tap("startButton");
    ASSERT_EQ(raid->Status(), RaidStatus::InProgress);
    EXPECT_TRUE(raid->AreHeroesAssigned()) << "closing the screen keeps those who went";

    raid->FastForwardSeconds(100000);
    Pass(2);
    // Read before the claim window opens, as closing that window is what claims the raid and pays
    // the beer.
    const BigNumber beer = Data(Currency::RaidBeer)->Amount();
    Tap(Marker(*raid));
    ASSERT_TRUE(ui.IsShowing<RaidClaim>());
    Tap("close");
    EXPECT_EQ(raid->Status(), RaidStatus::Claimed);
    EXPECT_GT(Data(Currency::RaidBeer)->Amount(), beer);
}

TEST_F(MapTest, AnArmyThatStaysForgetsItsHeroes) {
    PrepareRaids();
    const auto raid = Raids().ActiveRaids().at(0);
    // Opens the raid's screen directly, without the map.
    ui.ShowUiElement(UiElementInfo::Of<RaidScreen>(), raid);
    Pass();
    EXPECT_TRUE(raid->AreHeroesAssigned());
    Tap("heroes[0]");
    Tap("confirmButton");
    Tap("removeHeroButton");
    EXPECT_EQ(Text("losses"), LocalizableText{"{raids.noHero}"}.Localize());
    Tap("close");
    // Closing without a start takes the heroes off the raid but keeps the troops that were chosen
    // for it.
    EXPECT_FALSE(raid->HasHero(Heroes::Cook));
    EXPECT_EQ(raid->PlayerArmy().GetAmount(TroopsType::Moto), 50);
}

TEST_F(MapTest, EachModeHasItsViews) {
    PrepareRaids();
    using enum MapScreenMode;
    // The view is 0 for the road with the cities and 1 for the camps. The modes that show only one
    // of them have no button to switch.
    for (const auto& [mode, view, canSwitch] : {std::tuple{EverythingUnlocked, 0.0f, true},
                                                {EverythingUnlockedSuburbs, 1.0f, true},
                                                {CitiesOnly, 0.0f, false},
                                                {SuburbsOnly, 1.0f, false}}) {
        MapScreen& map = OpenMap(mode);
        EXPECT_EQ(map.CurrentMode(), view) << NameOf(mode);
        EXPECT_EQ(map.viewButton->Owner().IsActive(), canSwitch) << NameOf(mode);
        ui.HideUiElement(Screens::MapScreen);
        Pass(1);
    }
}

TEST_F(MapTest, TheWayToTheNextCityIsShownToItsEnd) {
    int chases = 0, arrivals = 0;
    // Declared after the counters and so destroyed before them, which ends the subscriptions while
    // the counters still exist.
    Lifetime life;
    Message::Receive<CenterCompletedRoadChaseMessage>().Subscribe(life, [&] { ++chases; });
    Message::Receive<CenterCompletedPreviewFinishedMessage>().Subscribe(life, [&] { ++arrivals; });
    OpenMap(MapScreenMode::RelocationBeforeRoadChase);
    EXPECT_TRUE(ServicesRegistry::Get<InputController>()->RestrictedMode());
    // Closed right after opening: the message has to come and the input has to be released even
    // without the map.
    ui.HideUiElement(Screens::MapScreen);
    Pass(8);
    EXPECT_EQ(chases, 1) << "whoever waits for it gets it, map or no map";
    EXPECT_FALSE(ServicesRegistry::Get<InputController>()->RestrictedMode());
    OpenMap(MapScreenMode::RelocationAfterRoadChase);
    Pass(8);
    EXPECT_EQ(arrivals, 1);
    // The second half of the way reports the arrival only, so the count of chases stays where it
    // was.
    EXPECT_EQ(chases, 1);
}

TEST_F(MapTest, NobodyInterruptsTheFirstLookAtTheMap) {
    const auto& input = *ServicesRegistry::Get<InputController>();
    OpenMap(MapScreenMode::IntroAnimation);
    EXPECT_TRUE(input.RestrictedMode());
    ui.HideUiElement(Screens::MapScreen);
    Pass(6);
    EXPECT_FALSE(input.RestrictedMode()) << "also when the map was closed";
}

TEST_F(MapTest, WhoVisitsAnEarlierCityFindsTheWayBack) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(10);
    // City 0 is the earlier one and 1 the way back. The second round starts where the first has
    // ended, so a wrong city stops the test.
    for (int city : {0, 1}) {
        Tap("tabs[3]");
        Pass(1);
        Tap(Format("cities[{0}]", city));
        Tap("visitButton");
        Pass(10);
        ASSERT_EQ(ICenter::Current()->Index(), city);
    }
}

TEST_F(MapTest, NoSuppliesLieOverTheTruckOfWhoVisitsAnEarlierCity) {
    VirodaMode::Get()->CheatLoadCenter(3);
    Pass(10);
    VirodaMode::Get()->LoadCenter(2);
    Pass(10);
    MapScreen& map = OpenMap();
    Pass(1);
    // FindCity counts from 1 and LoadCenter from 0, so number 3 is the city with index 2, where
    // the player is now.
    const SceneObject& supplies = map.FindCity(3)->waterSupplies->Owner();
    ASSERT_TRUE(supplies.IsActive());
    const MapLand& land = *map.suburbs->land;
    const Vector2 truck = land.ToCanvas(land.Owner().GetHereOrBelow<TruckModel>(true)->Owner().LocalPosition());
    // A square of 60 around the truck: at 100, 200 it reaches from 70 to 130 and from 170 to 230.
    EXPECT_FALSE(supplies.Rect()->WorldRect().Overlaps({truck.x - 30, truck.y - 30, 60, 60}));
}

TEST_F(MapTest, WhatIsTakenInACitysWindowIsGoneFromTheMap) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(10);
    const SceneObject& marker = OpenMap().FindCity(1)->waterSupplies->Owner();
    const SupplyController& supply =
        AllCities().at(0)->GetEntity().GetExistingController<SuppliesController>()->GetSupply(SupplyId::Water);
    ASSERT_TRUE(marker.IsActive() && supply.HasAny());
    Tap("cities[0]");
    // The player's water is spent before each tap, so that what he already holds does not limit
    // what he can take. The limit of 100 ends the loop even if the supply does not run out.
    for (int i = 0; i < 100 && supply.HasAny(); ++i) {
        Data(Currency::Water)->Spend(Data(Currency::Water)->Amount(), CurrencySpendContext::Ignore());
        Tap("waterIndicator");
    }
    Tap("close");
    // The marker stays in the scene and is only faded out, so its alpha is checked and not whether
    // it is active.
    EXPECT_EQ(marker.Get<CanvasGroup>()->alpha, 0);
}

TEST_F(MapTest, WhatIsDrawnCanBeTapped) {
    PrepareRaids();
    MapScreen& map = OpenMap();
    Pass(1);
    const auto tapAt = [&](Vector3 place) {
        // Goes from the land over the canvas to pixels and then through the input, so whatever
        // lies above the place would catch the tap.
        Input::Get().Tap(Screen::Get().ToPixel(map.suburbs->land->ToCanvas(place)));
        Pass(1);
    };
    const int camp = Raids().ActiveRaids().at(0)->Data().mapRaidIndex;
    // The first round taps in the view of the road, the second in that of the camps. The button is
    // tapped after both, so the city below is tapped in the view of the road again.
    for (const char* view : {"the road", "the camps"}) {
        tapAt(map.suburbs->land->CampPlace(0, camp));
        EXPECT_TRUE(ui.IsShowing<RaidPreview>()) << view;
        Tap("close");
        Tap("viewButton");
        Pass(1);
    }
    tapAt(map.suburbs->land->CityPlace(0));
    EXPECT_TRUE(ui.IsShowing<MapCityPopup>());
    Tap("close");

    // The bar has a screen of its own for them.
    const auto& raids = *dynamic_cast<RaidsScreen*>(Open(Screens::RaidsScreen, {}, {.force = true}));
    // This screen has a land of its own, so the place must be worked out with that one and not
    // with the map's.
    const MapLand& land = *raids.suburbs->land;
    Input::Get().Tap(Screen::Get().ToPixel(land.ToCanvas(land.CampPlace(0, camp))));
    Pass(1);
    EXPECT_TRUE(ui.IsShowing<RaidPreview>());
}

TEST_F(MapTest, TheTabsCanBeTappedInEveryWindow) {
    // One window is tall and the other wide, as the layout differs between them.
    for (const Vector2 size : {Vector2{1080, 2196}, Vector2{1920, 1080}}) {
        Application::Get().windowSize = size;
        Pass(1);
        OpenMap();
        Pass(1);
        const SceneObject& home = *ui.GetActiveUiElement<GameView>()->Owner().FindBelow("tabs[2]");
        Input::Get().Tap(Screen::Get().ToPixel(home.Rect()->WorldRect().Center()));
        Pass(1);
        EXPECT_FALSE(ui.IsShowing<MapScreen>()) << size.x;
    }
}

TEST_F(MapTest, TracksGrowTowardTheCamp) {
    PrepareRaids();
    MapLand& land = *OpenMap().suburbs->land;
    land.ShowCamp(0, 0, Assets::Get().Find<Template>(Raids().ActiveRaids().at(0)->View().place),
                  MapLand::CampState::Leaving);
    const auto& tracks = *land.Owner().FindBelow("tracks")->Get<GroundMark>();
    // The tracks have no corners before the first frame has passed; they grow from there.
    EXPECT_TRUE(tracks.corners.empty());
    Pass(0.5f);
    const float atFirst = tracks.WorldBounds().extents.Length();
    Pass(1);
    EXPECT_GT(tracks.WorldBounds().extents.Length(), atFirst + 1);
}

TEST_F(MapTest, NothingStandsOnTheRoad) {
    PrepareRaids();
    MapLand& land = *OpenMap().suburbs->land;
    for (int city = 0; city < land.Count(); ++city) {
        // Fills every city and camp, so that whatever can stand beside the road is there at once.
        land.ShowGreen(city, 0);
        for (int camp = 0; camp < static_cast<int>(land.camps.size()); ++camp)
            land.ShowCamp(city, camp, Assets::Get().Find<Template>("GloomyFactoryPlace"), MapLand::CampState::Raided);
    }
    constexpr float HalfRoad = 2.7f;
    for (const SolidModel* thing : land.Owner().GetAllHereAndBelow<SolidModel>(true)) {
        // The truck belongs on the road.
        if (dynamic_cast<const TruckModel*>(thing)) continue;
        const Vector3 half = thing->Size() / 2;
        // Takes 50 points on each stretch between two cities: 0 to 49 run along the road to index
        // 1, from share 0 to 1, and 50 begins the road to index 2.
        for (int i = 0; i < (land.Count() - 1) * 50; ++i) {
            const Vector3 road = land.OnRoad(i / 50 + 1, static_cast<float>(i % 50) / 49);
            // Measured in the thing's own space, so that a turned one is tested along its own
            // sides, widened by half the road.
            const Vector3 there = thing->Owner().ToLocal(land.Owner().ToWorld(road));
            ASSERT_FALSE(std::abs(there.x) < half.x + HalfRoad && std::abs(there.z) < half.z + HalfRoad)
                << thing->Owner().Name() << " on the way to city " << i / 50 + 2;
        }
    }
}

TEST_F(MapTest, TheRunStaysBehindWhenThePlayerLooksAround) {
    MapScreen& map = OpenMap();
    const auto alpha = [&map] { return map.rogueliteMapButton->Owner().Get<CanvasGroup>()->alpha; };
    EXPECT_EQ(alpha(), 1);
    map.mapScroll->SetNormalizedPosition({0, 1});
    Pass(1);
    EXPECT_EQ(alpha(), 0);
}

TEST_F(MapTest, AWindowOfAnotherShapeShowsTheSamePlace) {
    MapScreen& map = OpenMap();
    map.mapScroll->SetNormalizedPosition({0, 0.5f});
    Pass(1);
    const MapLand& land = *map.suburbs->land;
    // Divided by the scale, because the same place lies at other canvas units once the window has
    // changed.
    const auto above = [&land] { return land.ToCanvas(land.CityPlace(0)).y / land.UnitsPerMetre(); };
    const float before = above();
    for (const Vector2 size : {Vector2{1920, 1080}, Vector2{1080, 2196}}) {
        Application::Get().windowSize = size;
        Pass(1);
        EXPECT_NEAR(above(), before, 1) << size.x;
    }
}

TEST_F(MapTest, RumoursStandForCitiesThatNobodyKnows) {
    FakeCitiesData rumours;
    rumours.fakeCities.resize(2);
    rumours.fakeCities[0].title = {"first"};
    rumours.fakeCities[1].title = {"last"};
    // With 4 known cities, index 4 takes the first rumour and 5 the second. Index 9 would need a
    // sixth and gets the last one; its number is the index plus 1.
    EXPECT_EQ(rumours.GetData(4, 4).Title.key, "first");
    EXPECT_EQ(rumours.GetData(4, 5).Title.key, "last");
    EXPECT_EQ(rumours.GetData(4, 9).Title.key, "last");
    EXPECT_EQ(rumours.GetData(4, 9).Number(), 10);

    VirodaMode::Get()->CheatLoadCenter(3);
    Pass(10);
    const auto skin = [](int city) {
        return MapCityData::FromCenter(*AllCities().at(static_cast<size_t>(city))).SkinId;
    };
    // The player is in the city with index 3: the one just before it counts as completed, those
    // further back as completed long ago.
    EXPECT_EQ(skin(1), MapCityData::CompletedLongTimeAgo);
    EXPECT_EQ(skin(2), static_cast<int>(CenterState::Completed));
    EXPECT_EQ(skin(3), static_cast<int>(CenterState::Active));
    EXPECT_EQ(skin(4), static_cast<int>(CenterState::Locked));
}

TEST_F(MapTest, RanksOfTroopsGoFromColourToColour) {
    const RaidsUiConfig& config = RaidsUiConfig::Get();
    Image& image = SceneObject::Create("Badge").Add<Image>();
    config.SetupLevelIcon(image, 1);
    // Level 1 has no badge, so it is made invisible.
    EXPECT_EQ(image.color.a, 0);
    const int last = static_cast<int>(config.levelTierColors.size()) - 1;
    // Three icons go round within one colour, counted from level 2: level 10 is 8 steps on, which
    // gives icon 2 (8 % 3) and colour 2 (8 / 3). Level 400 would need colour 132 and stays at the
    // last.
    for (const auto& [level, icon, colour] : {std::tuple{2, 0, 0}, {4, 2, 0}, {5, 0, 1}, {10, 2, 2}, {400, 2, last}}) {
        config.SetupLevelIcon(image, level);
        EXPECT_EQ(image.sprite.Get(), config.levelIcons[static_cast<size_t>(icon)].Get()) << level;
        EXPECT_EQ(image.color, config.levelTierColors[static_cast<size_t>(colour)]) << level;
    }
    // The percentage is the distance from 1, rounded: 1.255 is 25.5 above and gives 26.
    EXPECT_EQ(RaidTroopsModifierBubble::PowerToPercent(1.255f), 26);
    EXPECT_EQ(RaidTroopsModifierBubble::PowerToPercent(0.9f), -10);
}

}  // namespace
}  // namespace dawn

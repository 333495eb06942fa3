#include "engine/models/figures/FigureModel.h"
#include "framework/camera/CameraController.h"
#include "game/app/tests/SurvivorsTest.h"
#include "game/cards/CharacterCard.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/CityScreenIds.h"
#include "game/modules/Places.h"
#include "game/survivors/Activators.h"
#include "game/survivors/Arrivals.h"
#include "game/survivors/Happiness.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/Hydration.h"

namespace dawn {

// How survivors are, and what is done for them.
class SurvivorsCareTest : public SurvivorsTest {
protected:
    static VirodaAgentController& First() { return *Agents().Agents()[0]; }
    void GoToTheHospital() {
        GoTo(1);
        Module(Places::Module_Main).SetLevel(3);
        Module(Places::Module_Hospital).SetLevel(1);
        MainModuleController::Current()->SetActive(true);
        Pass(1);
        ASSERT_EQ(MainModuleController::Current()->TemperatureRatio(), 0) << "nobody else is to fall ill";
    }
};

TEST_F(SurvivorsCareTest, MoodsGoUpToTheNext) {
    HappySettings settings;
    settings.HappyRanges = {{.Id = "Bad", .Min = 0}, {.Id = "Normal", .Min = 60}, {.Id = "Good", .Min = 80}};
    for (const auto& [percent, id] : std::map<float, std::string>{
             {0.0f, "Bad"}, {59.5f, "Bad"}, {60.0f, "Normal"}, {79.5f, "Normal"}, {80.0f, "Good"}, {130.0f, "Good"}}) {
        EXPECT_EQ(settings.GetHappyRange(percent).Id, id) << percent;
    }
}

TEST_F(SurvivorsCareTest, OneInThreeComplainsAtMost) {
    FillTheCity();
    for (const auto& agent : Agents().Agents()) agent->Stat(StatType::Food).Set(0);
    for (int hour = 0; hour < 50; ++hour) {
        for (const auto& agent : Agents().Agents()) agent->Stat(StatType::Food).Update(-1);
    }
    EXPECT_EQ(Agents().StatMechanic(StatType::Food)->ComplaintsAmount(), Agents().Agents().Count() / 3);
    for (const auto& agent : Agents().Agents()) agent->Stat(StatType::Food).Set(60);
    EXPECT_EQ(Agents().ComplainingCount(), 0);
}

TEST_F(SurvivorsCareTest, ANewDrinkOutlastsTheOldOne) {
    Give(Currency::Water, 100);
    HydrationMechanic& water = *HydrationMechanic::Current();
    ASSERT_TRUE(water.TryHydrate(First(), HydrationPlacement::RoomerPanel));
    EXPECT_FALSE(water.TryHydrate(First(), HydrationPlacement::RoomerPanel)) << "he has had enough";
    PassHours(20);
    First().Hydration().SetDehydrated();
    ASSERT_TRUE(water.TryHydrate(First(), HydrationPlacement::RoomerPanel));
    PassHours(6);
    EXPECT_TRUE(First().Hydration().IsFullyHydrated());
    PassHours(8);
    EXPECT_EQ(First().Hydration().HydrationStatus(), AgentHydrationStatus::HalfHydrated);
    PassHours(12);
    EXPECT_TRUE(First().Hydration().IsDehydrated());
}

TEST_F(SurvivorsCareTest, NobodySpeaksOfAHungerThatHasPassed) {
    const auto complain = [] {
        return std::ranges::any_of(std::array{"{replica.hungry1}", "{replica.hungry2}", "{replica.hungry3}"},
                                   [](const char* words) { return CanRead(LocalizableText{words}.Localize()); });
    };
    int complaints = 0;
    for (int second = 0; second < 600; ++second) {
        const bool isFed = second / 8 % 2 == 0, didComplain = complain();
        for (const auto& agent : Agents().Agents()) agent->AddToStat(StatType::Food, isFed ? 100 : -100);
        host.Pass(1, 0.1);
        if (didComplain || !complain()) continue;
        ++complaints;
        EXPECT_FALSE(isFed);
    }
    EXPECT_GT(complaints, 2);
}

TEST_F(SurvivorsCareTest, ADormitoryDrinksTogetherOrNotAtAll) {
    auto& dorm = dynamic_cast<LivingModuleController&>(Module(Places::Module_Room_1));
    Module(Places::Module_Food).SetLevel(1);
    First().SetWork(dynamic_cast<WorkModuleController*>(&Module(Places::Module_Food)));
    HydrationMechanic& water = *HydrationMechanic::Current();
    const BigNumber wanted = water.GetPossibleDrinkVolume(dorm);
    ICurrencyData& store = *Data(Currency::Water);
    store.Spend(store.Amount() - wanted + 1, CurrencySpendContext::Ignore());
    EXPECT_FALSE(water.TryHydrateAll(dorm, HydrationPlacement::DormBubble));
    EXPECT_EQ(water.DrunkAgentsAmount(), 0);
    store.Add(1);
    Tap("DormBubble");
    EXPECT_EQ(water.DrunkAgentsAmount(), dorm.Occupants().Count());
    EXPECT_EQ(store.Amount(), BigNumber(0));
    EXPECT_TRUE(Find("SelfAlignedNotification")) << "the generator drinks of the same tank";
    water.DebugDehydrateRandom();
    EXPECT_EQ(water.DrunkAgentsAmount(), dorm.Occupants().Count() - 1);
    water.DebugDehydrateAll();
    water.DebugDehydrateRandom();
    EXPECT_EQ(water.DrunkAgentsAmount(), 0);
}

TEST_F(SurvivorsCareTest, SomebodyTiredAsksForADrink) {
    Give(Currency::Water, 50);
    First().ToggleTired(1);
    Pass(1);
    Tap("TiredBubble");
    Pass(2);
    EXPECT_FALSE(First().IsTired());
    EXPECT_TRUE(First().Hydration().IsFullyHydrated());
    EXPECT_EQ(Find("TiredBubble"), nullptr);
}

TEST_F(SurvivorsCareTest, WhoHadTooMuchHeatIsCuredInTheHospital) {
    GoToTheHospital();
    HospitalModuleController& hospital = *HospitalModuleController::Current();
    VirodaAgentController& ill = First();
    ill.SetWork(dynamic_cast<WorkModuleController*>(&Module(Places::Module_Resource_1)));
    const auto look = [&] { return ill.GameObject()->Get<FigureModel>()->Look().LookId(); };
    const uint64_t healthy = look();
    ASSERT_TRUE(hospital.TryHeatstroke(ill, 1.1f));
    EXPECT_EQ(ill.WorkStatus(), WorkStatus::Heatstroke);
    EXPECT_NE(look(), healthy);
    PassHours(1);
    ASSERT_TRUE(ill.Heatstroke().IsInHospital());
    EXPECT_EQ(hospital.GuysInHospital().size(), 1u);
    const float before = ill.Heatstroke().CurePointsLeft();
    PassHours(2);
    EXPECT_GT(ill.Heatstroke().CurePointsLeft(), before);
    Agents().Cures().at(0)();
    EXPECT_EQ(ill.WorkStatus(), WorkStatus::Working);
    EXPECT_EQ(look(), healthy);
    EXPECT_EQ(hospital.TotalHeatstrokeGuys(), 0);
    EXPECT_NE(hospital.FindFreeBed(), nullptr);
    PassHours(1);
    EXPECT_FALSE(ill.Heatstroke().IsInHospital());
}

TEST_F(SurvivorsCareTest, AHeroCalmsThem) {
    GoToTheHospital();
    First().Stat(StatType::Food).Set(10);
    auto& heroes = dynamic_cast<CharacterCardCollectionController&>(*ServicesRegistry::Get<ICardCollection>());
    heroes.GetCard(*ParseEnum<CardID>("Rastaman"))->UseSkill();
    EXPECT_NEAR(First().Stat(StatType::Food).Value(), 30, 0.1f);
}

TEST_F(SurvivorsCareTest, PatientsAreStillThereWhenThePlayerComesBack) {
    GoToTheHospital();
    for (int i = 0; i < 3; ++i) HospitalModuleController::Current()->TryHeatstroke(*Agents().Agents()[i], 1.1f);
    PassHours(1);
    ASSERT_EQ(HospitalModuleController::Current()->GuysInHospital().size(), 2u);
    GoTo(0);
    GoTo(1);
    PassHours(1);
    EXPECT_EQ(HospitalModuleController::Current()->GuysInHospital().size(), 2u);
    EXPECT_EQ(HospitalModuleController::Current()->TotalHeatstrokeGuys(), 3);
}

TEST_F(SurvivorsCareTest, TheSickestGetsTheNextBed) {
    GoToTheHospital();
    HospitalModuleController& hospital = *HospitalModuleController::Current();
    const auto& all = Agents().Agents();
    ASSERT_GE(all.Count(), 4);
    for (int i = 0; i < 4; ++i) hospital.TryHeatstroke(*all[i], 1.1f);
    all[2]->Heatstroke().DecreaseCurePoints(5);
    all[3]->Heatstroke().DecreaseCurePoints(9);
    PassHours(1);
    ASSERT_EQ(hospital.GuysInHospital().size(), 2u) << "there are two beds";
    all[0]->Heatstroke().ForceCure();
    PassHours(1);
    EXPECT_TRUE(all[3]->Heatstroke().IsInHospital());
    EXPECT_FALSE(all[2]->Heatstroke().IsInHospital());
}

TEST_F(SurvivorsCareTest, TheHeroOfTheHospitalTreatsItsPatients) {
    GoToTheHospital();
    HospitalModuleController& hospital = *HospitalModuleController::Current();
    ASSERT_TRUE(hospital.TryHeatstroke(First(), 1.1f));
    PassHours(1);
    const auto pointsInTwoHours = [this] {
        const float before = First().Heatstroke().CurePointsLeft();
        PassHours(2);
        return First().Heatstroke().CurePointsLeft() - before;
    };
    const float alone = pointsInTwoHours();
    EXPECT_NEAR(alone, 2 * hospital.Settings().curePointsRestoredHourly, 0.1);
    dynamic_cast<CharacterCard&>(*hospital.ManagerInfo().Manager()).UnlockAndSetLevel(1);
    PassHours(0.5);
    EXPECT_GT(pointsInTwoHours(), alone + 3);
}

TEST_F(SurvivorsCareTest, AHeroIsSeenAtHisModuleOnceItIsBuilt) {
    ModuleController& sawmill = Module(Places::Module_Resource_2);
    const auto hero = [&] {
        auto* activator = sawmill.GameObject()->Get<ModuleManagerActivator>();
        return activator->Agent() ? activator->Agent()->GameObject() : nullptr;
    };
    EXPECT_EQ(hero(), nullptr);
    sawmill.SetLevel(1);
    Pass(1);
    ASSERT_NE(hero(), nullptr);
    EXPECT_LT(Distance(hero()->Position(), sawmill.GameObject()->Position()), 18);
    EXPECT_FALSE(hero()->Get<FigureModel>()->isArmed);
    const Handle<SceneObject> figure = hero();
    GoTo(1);
    EXPECT_FALSE(figure);
}

TEST_F(SurvivorsCareTest, AHeroFindsAPlaceAtAModuleWhoseSceneHasNone) {
    for (int visit = 0; visit < 2; ++visit) {
        GoTo(1);
        ModuleController& kitchen = Module(Places::Module_Canteen);
        dynamic_cast<CharacterCard&>(*kitchen.ManagerInfo().Manager()).UnlockAndSetLevel(1);
        kitchen.SetLevel(1);
        Pass(1);
        const auto places = kitchen.GameObject()->GetAll<ModuleManagerActivator>();
        ASSERT_EQ(places.size(), 1u);
        ASSERT_NE(places[0]->Agent(), nullptr);
        const Vector3 at = places[0]->Agent()->GameObject()->Position();
        EXPECT_LT(Distance(at, kitchen.GameObject()->Position()), 18);
        GoTo(0);
    }
}

TEST_F(SurvivorsCareTest, NewcomersOfSubscribersGoWhereFewestWorkWaterFirst) {
    struct : IPremiumTerms {
        bool IsActive() const override { return true; }
        float MinRespawnTime() const override { return 1; }
        float MaxRespawnTime() const override { return 2; }
    } subscription;
    GoTo(2);
    Lifetime subscribed;
    ServicesRegistry::Register<IPremiumTerms>(subscribed, subscription);
    const std::vector<RefContext> workplaces{Places::Module_Water, Places::Module_Oil, Places::Module_Resource_1,
                                             Places::Module_Canteen, Places::Module_Food};
    for (const RefContext place : workplaces) Module(place).SetLevel(1);
    while (Agents().Agents().Count() > 0) Agents().KillAgent(*Agents().Agents()[0]);
    Module(Places::Module_Room_2).SetLevel(1);
    Module(Places::Module_Room_3).SetLevel(1);
    for (int i = 0; i < 300 && Agents().Agents().Count() < 5; ++i) Pass(0.5);
    ASSERT_GE(Agents().Agents().Count(), 5);
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Agents().Agents()[i]->CurrentWork(), &Module(workplaces[i])) << i;
}

// What a day of a full city comes to.
class DayOfTheCity : public SurvivorsTest {
public:
    std::string Figures(bool isWatched) {
        FillTheCity();
        Clock().SetTime(TimeSpan::FromHours(6));
        int eaten = 0;
        Lifetime life;
        Message::Receive<DinnerFinishedMessage>().Subscribe(life, [&] { ++eaten; });
        for (int hour = 0; hour < 24; ++hour) {
            if (isWatched) Look(hour);
            else
                for (const double seconds : {0.5, 1.0, 0.5}) Pass(seconds);
            PassHours(1 - 2 / 30.0);
        }
        std::string figures = Format("eaten {0}", eaten);
        for (const Currency currency : {Currency::Water, Currency::Oil, Currency::CenterFood, Currency::CenterResource1,
                                        Currency::CenterResource2}) {
            figures += Format(", {0} {1}", NameOf(currency), Data(currency)->Amount().Get());
        }
        return figures;
    }

private:
    void TestBody() override {}
    // Looks at the city in several ways, for two seconds.
    void Look(int hour) {
        const std::vector<ModuleController*> modules = ICenter::Current()->Modules();
        const ModuleController& module = *modules[static_cast<size_t>(hour) % modules.size()];
        ServicesRegistry::Get<ICameraController>()->Movement().FocusOnWorldPoint(module.GameObject()->Position());
        Open(Screens::Schedule);
        Pass(1);
        ui.HideUiElement(Screens::Schedule);
        Pass();
    }
};

TEST(SurvivorsDayTest, IsTheSameWhetherAnybodyLooksOrNot) {
    const std::string watched = DayOfTheCity().Figures(true);
    EXPECT_EQ(DayOfTheCity().Figures(false), watched);
}

}  // namespace dawn

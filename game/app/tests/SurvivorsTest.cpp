#include "game/app/tests/SurvivorsTest.h"

#include "framework/session/IGameCycle.h"
#include "framework/time/TimeSystem.h"
#include "game/modules/Places.h"

namespace dawn {

TEST_F(SurvivorsTest, TenDaysLongEverybodyIsWhereHeBelongs) {
    FillTheCity();
    ASSERT_EQ(Agents().Agents().Count(), Agents().MaxAgents());
    int eaten = 0;
    Lifetime life;
    Message::Receive<DinnerFinishedMessage>().Subscribe(life, [&] { ++eaten; });
    Clock().SetTime(TimeSpan::FromMinutes(Agents().Schedule().Phases()[0].startTime.TotalMinutes()));
    for (int day = 0; day < 10; ++day) {
        while (Agents().TryToAssignTo(*Agents().Canteen())) {}  // the heat takes a cook now and then
        for (const auto& phase : Agents().Schedule().Phases()) {
            const double hours = (phase.finishTime - phase.startTime).TotalMinutes() / 60.0;
            PassHours(hours * 0.9);
            EXPECT_EQ(Agents().CurrentPhase(), phase.phaseType);
            EXPECT_EQ(WhatIsWrong(), "") << "day " << day << ", " << phase.startTime.ToString();
            PassHours(hours * 0.1);
        }
    }
    EXPECT_GT(eaten, 10 * 2 * Agents().Agents().Count() * 0.8);
}

TEST_F(SurvivorsTest, AsManyComeAsThereAreBedsWheneverTheCityIsLeft) {
    FillTheCity();
    const int beds = Agents().MaxAgents();
    while (Agents().Agents().Count() > 10) Agents().KillAgent(*Agents().Agents()[0]);
    for (const double after : {0.0, 41.0, 60.0, 0.3}) {
        Pass(after);
        GoTo(1);
        GoTo(0);
        EXPECT_LE(Agents().Agents().Count(), beds);
    }
    Pass(120);
    EXPECT_EQ(Agents().Agents().Count(), beds);
    EXPECT_EQ(Agents().GetFreeRoom(), nullptr);
    EXPECT_EQ(Agents().CreateAgent().Result(), nullptr) << "there is no bed";
}

TEST_F(SurvivorsTest, WhoseRoomIsGoneFindsAnother) {
    for (const auto& agent : Agents().Agents()) {
        agent->GetEntity().GetInstanceComponent<AgentStatus>()->homeRefContext = Places::Module_Room_9;
    }
    GoTo(1);
    GoTo(0);
    ASSERT_GE(Agents().Agents().Count(), 3);
    for (const auto& agent : Agents().Agents()) EXPECT_EQ(agent->Home(), &Module(Places::Module_Room_1));
}

TEST_F(SurvivorsTest, ACycleIsPaidForOnceWhoeverFinishesIt) {
    auto& sawmill = dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_2));
    sawmill.SetLevel(1);
    Give(Currency::CenterResource1, 10'000);
    Clock().SetTime(TimeSpan::FromHours(6));
    const BigNumber paidBefore = Data(Currency::CenterResource1)->Amount(),
                    madeBefore = Data(Currency::CenterResource2)->Amount();
    for (int shift = 0; shift < 25; ++shift) {
        ASSERT_TRUE(Agents().TryToAssignTo(sawmill));
        Pass(shift == 0 ? 25 : 5.3);  // the first has to get there
        Agents().TryToResignFrom(sawmill);
    }
    const float paid = (paidBefore - Data(Currency::CenterResource1)->Amount()).AsFloat();
    const float made = (Data(Currency::CenterResource2)->Amount() - madeBefore).AsFloat();
    const float cyclesPaid = paid / sawmill.ConsumptionProvider().ConsumptionResources(1).front().amount.AsFloat();
    const float cyclesMade =
        made / sawmill.ProductionProvider().TemporaryProductionResources(1, true).front().amount.AsFloat();
    EXPECT_GT(cyclesMade, 2);
    EXPECT_GE(cyclesPaid, cyclesMade - 0.01f);
    EXPECT_LE(cyclesPaid, cyclesMade + 1.01f) << "one may be half done";
}

TEST_F(SurvivorsTest, AMealThatACookHasLeftKeepsNobodyHungry) {
    FillTheCity();
    Please();
    CanteenModuleController& canteen = *Agents().Canteen();
    while (canteen.Workers().Count() > 2) Agents().TryToResignFrom(canteen);
    while (canteen.TakeDinner()) {}
    const auto& stoves = canteen.WorkSlots().Slots().Items();
    const auto areCooking = [&] { return std::ranges::count_if(stoves, [](const auto& s) { return s->IsAtWork(); }); };
    Clock().SetTime(TimeSpan::FromHours(6));
    for (int i = 0; i < 200 && areCooking() < 2; ++i) Pass(0.1);
    ASSERT_EQ(areCooking(), 2);
    Agents().TryToResignFrom(canteen);
    for (int i = 0; i < 60 && canteen.DinnersReady() < Agents().Agents().Count(); ++i) {
        Clock().SetTime(TimeSpan::FromHours(6));
        Pass(10);
    }
    EXPECT_GE(canteen.DinnersReady(), Agents().Agents().Count());
}

TEST_F(SurvivorsTest, TheTractorTakesItsDriverAlongAndComesBack) {
    FillTheCity();
    Please();
    auto* place = ICenter::Current()->CenterObject()->GetHereOrBelow<TransportInteractionHost>();
    ASSERT_TRUE(place);
    SceneObject& tractor = *place->Owner().FindBelow("Body");
    const Vector3 parked = place->Owner().Position();
    const auto hasDriver = [&] {
        return std::ranges::any_of(Agents().Agents().Items(), [&](const auto& agent) {
            return Distance(agent->GameObject()->Position(), tractor.Position()) < 1.5f;
        });
    };
    Clock().SetTime(TimeSpan::FromHours(6));
    bool isRidden = false;
    for (int i = 0; i < 300 && !isRidden; ++i) {
        Pass(0.2);
        isRidden = Distance(tractor.Position(), parked) > 5 && hasDriver();
    }
    EXPECT_TRUE(isRidden);
    Clock().SetTime(TimeSpan::FromHours(13));  // dinner, in the middle of a ride
    Pass(5);
    EXPECT_LT(Distance(tractor.Position(), parked), 0.1f);
    EXPECT_FALSE(hasDriver());
}

TEST_F(SurvivorsTest, ASavedCityComesBackWithItsPeople) {
    FillTheCity();
    const int beds = Agents().MaxAgents();
    for (int i = 0; i < 3; ++i) Agents().KillAgent(*Agents().Agents()[0]);
    const auto people = [] {
        std::string all;
        for (const auto& agent : Agents().Agents()) {
            const ModuleController* work = agent->CurrentWork();
            all += Format("{0} in {1} works in {2}\n", agent->SkinId(), agent->Home()->Name(),
                          work ? work->Name() : "none");
        }
        return all;
    };
    const std::string before = people();
    auto* game = ServicesRegistry::Get<IGameCycle>();
    game->TryCreateAutoSave();
    game->Continue();
    Pass(5);
    EXPECT_EQ(people(), before);
    Pass(120);
    EXPECT_EQ(Agents().Agents().Count(), beds);
}

TEST_F(SurvivorsTest, ACityThatRunsFasterMakesAsMuchInAnHour) {
    FillTheCity();
    // There is more work than people. Food they get anyway.
    auto &greenhouse = dynamic_cast<WorkModuleController&>(Module(Places::Module_Food)),
         &sawmill = dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_2));
    for (int i = 0; i < 3; ++i) Agents().TryToResignFrom(greenhouse);
    while (Agents().TryToAssignTo(sawmill)) {}
    const std::vector<Currency> resources{Currency::CenterResource1, Currency::CenterResource2, Currency::Oil};
    std::vector<std::vector<float>> made;
    for (const float scale : {1.0f, 2.0f, 6.0f}) {
        TimeScale::SetTimeScale(scale);
        Clock().SetTime(TimeSpan::FromHours(7));
        Please();
        Data(Currency::Oil)->Spend(Data(Currency::Oil)->Amount(), CurrencySpendContext::Ignore());
        host.Pass(30 / scale, 0.02);  // they have to get there first
        std::vector<BigNumber> before;
        for (const Currency resource : resources) before.push_back(Data(resource)->Amount());
        host.Pass(4 * 30 / scale, 0.02);
        made.emplace_back();
        for (size_t i = 0; i < resources.size(); ++i)
            made.back().push_back((Data(resources[i])->Amount() - before[i]).AsFloat());
    }
    TimeScale::SetTimeScale(1);
    for (size_t i = 0; i < resources.size(); ++i) {
        EXPECT_GT(made[0][i], 0) << NameOf(resources[i]);
        EXPECT_NEAR(made[1][i], made[0][i], made[0][i] * 0.12f) << NameOf(resources[i]);
        EXPECT_NEAR(made[2][i], made[0][i], made[0][i] * 0.12f) << NameOf(resources[i]);
    }
}

TEST_F(SurvivorsTest, TheWatchtowerMakesThemHurry) {
    ModuleController& tower = Module(Places::Module_Watchtower);
    const auto speed = [] { return Agents().Agents()[0]->RunSpeed(); };
    const float without = speed();
    tower.SetLevel(1);
    const float first = speed();
    EXPECT_GT(first, without * 1.03f);
    tower.Property0()->Upgrade();
    EXPECT_GT(speed(), first);
}

}  // namespace dawn

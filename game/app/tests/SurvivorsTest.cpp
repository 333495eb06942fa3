#include "engine/navigation/NavMeshAgent.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/app/tests/CityTest.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/InteractionHosts.h"
#include "game/survivors/PhaseTasks.h"

namespace dawn {

class SurvivorsTest : public CityTest {
protected:
    static AgentsController& Agents() { return *AgentsController::Current(); }
    static IntradayTimeController& Clock() { return ICenter::Current()->TimeController(); }
    void PassHours(double hours) { host.Pass(hours * 30, 0.1); }

    // All modules at their best, all beds taken, everybody at work.
    void FillTheCity() {
        for (ModuleController* module : ICenter::Current()->Modules()) {
            module->SetLevel(module->MaxLevel());
            for (const auto& property : module->Properties()) {
                while (!property->IsMaxLevel()) property->Upgrade();
            }
        }
        MainModuleController::Current()->SetActive(true);
        PassHours(2);
        for (ModuleController* module : ICenter::Current()->Modules()) {
            auto* work = As<WorkModuleController>(module);
            while (work && Agents().TryToAssignTo(*work)) {}
        }
    }
    void GoTo(int city) {
        VirodaMode::Get()->LoadCenter(city);
        Pass(10);
    }

    template <class Host>
    static int OccupiedPoints() {
        int count = 0;
        for (Host* host : ICenter::Current()->CenterObject()->GetAllHereAndBelow<Host>()) {
            for (const InteractionInfo& info : host->Root().Infos()) count += info.IsOccupied;
        }
        return count;
    }
    template <class T>
    static int CountTasks(const ModuleController* at = nullptr) {
        return static_cast<int>(std::ranges::count_if(Agents().Agents().Items(), [at](const auto& agent) {
            return As<T>(agent->Brain().CurrentTask()) && (!at || agent->CurrentWork() == at);
        }));
    }
    // What is wrong with those who live here, if anything. Around dinner, who walks is on his way; so is at any time who goes home to rest.
    static std::string WhatIsWrong() {
        std::string wrong;
        for (const auto& agent : Agents().Agents()) {
            const ModuleController* place = agent->Home();
            AgentTask* task = agent->Brain().CurrentTask();
            if (As<WorkTask>(task)) place = agent->CurrentWork();
            else if (As<DinnerTask>(task)) place = Agents().Canteen();
            else if (As<AfterDinnerTask>(task) && Agents().CurrentPhase() == PhaseType::Dinner_1st) place = agent->CurrentWork();
            if (!task) wrong += "somebody does nothing; ";
            const bool isDinner = Agents().CurrentPhase() == PhaseType::Dinner_1st || Agents().CurrentPhase() == PhaseType::Dinner_2nd;
            const bool isOnHisWay = (isDinner || As<RestTask>(task)) && Dot(agent->NavMeshAgent()->Velocity(), agent->NavMeshAgent()->Velocity()) > 1;
            if (!place || isOnHisWay) continue;
            const float away = Distance(agent->GameObject()->Position(), place->InScene()->Owner().Position());
            if (away > 18) wrong += Format("{0} is {1} m from {2}; ", ReadableName(typeid(*task).name()), away, place->Name());
        }
        for (ModuleController* module : ICenter::Current()->Modules()) {
            auto* work = As<WorkModuleController>(module);
            if (!work) continue;
            const auto taken = std::ranges::count_if(work->WorkSlots().Slots().Items(), [](const auto& slot) { return slot->occupied; });
            if (taken != CountTasks<WorkTask>(work)) wrong += work->Name() + " keeps a place for nobody; ";
        }
        if (OccupiedPoints<BedInteractionHost>() > CountTasks<SleepTask>()) wrong += "a bed is kept for nobody; ";
        if (OccupiedPoints<TableInteractionHost>() > CountTasks<DinnerTask>()) wrong += "a seat is kept for nobody; ";
        if (static_cast<int>(Agents().Canteen()->WaitingForFood().size()) > CountTasks<DinnerTask>()) wrong += "nobody queues; ";
        return wrong;
    }
};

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
        agent->GetEntity().GetInstanceComponent<AgentStatus>()->homeRefContext = RefContext::Module_Room_9;
    }
    GoTo(1);
    GoTo(0);
    ASSERT_GE(Agents().Agents().Count(), 3);
    for (const auto& agent : Agents().Agents()) EXPECT_EQ(agent->Home(), &Module(RefContext::Module_Room_1));
}

TEST_F(SurvivorsTest, ACityThatRunsFasterMakesAsMuchInAnHour) {
    FillTheCity();
    std::vector<float> made;
    for (const float scale : {1.0f, 2.0f, 6.0f}) {
        TimeScale::SetTimeScale(scale);
        Clock().SetTime(TimeSpan::FromHours(7));
        host.Pass(30 / scale, 0.02);  // they have to get there first
        const BigNumber before = Data(Currency::CenterResource1)->Amount();
        host.Pass(4 * 30 / scale, 0.02);
        made.push_back((Data(Currency::CenterResource1)->Amount() - before).AsFloat());
    }
    TimeScale::SetTimeScale(1);
    EXPECT_NEAR(made[1], made[0], made[0] * 0.1f);
    EXPECT_NEAR(made[2], made[0], made[0] * 0.1f);
}

}  // namespace dawn

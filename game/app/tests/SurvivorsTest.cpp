#include "game/app/tests/SurvivorsTest.h"

#include "framework/time/TimeSystem.h"

namespace dawn {

TEST_F(SurvivorsTest, TenDaysLongEverybodyIsWhereHeBelongs) {
    FillTheCity();
    ASSERT_EQ(Agents().Agents().Count(), Agents().MaxAgents());
    int eaten = 0;
    Lifetime life;
    Message::Receive<DinnerFinishedMessage>().Subscribe(life, [&] { ++eaten; });
    Clock().SetTime(TimeSpan::FromMinutes(Agents().Schedule().Phases()[0].startTime.TotalMinutes()));
    for (int day = 0; day < 10; ++day) {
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
        Please();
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

#include "game/app/tests/CityTest.h"
#include "framework/clock/IntradayTimeController.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/InteractionHosts.h"
#include "game/survivors/PhaseTasks.h"

namespace dawn {

class SurvivorsTest : public CityTest {
protected:
    static AgentsController& Agents() { return *AgentsController::Current(); }
    static void BuildEverything() {
        for (ModuleController* module : ICenter::Current()->Modules()) {
            module->SetLevel(module->MaxLevel());
            for (const auto& property : module->Properties()) {
                while (!property->IsMaxLevel()) property->Upgrade();
            }
        }
        MainModuleController::Current()->SetActive(true);
    }
    static void PutEverybodyToWork() {
        for (ModuleController* module : ICenter::Current()->Modules()) {
            auto* work = dynamic_cast<WorkModuleController*>(module);
            while (work && Agents().TryToAssignTo(*work)) {}
        }
    }
    static float DistanceTo(const VirodaAgentController& agent, const ModuleController* module) {
        return module ? Distance(agent.GameObject()->Position(), module->InScene()->FocusPosition()) : 0;
    }
};

TEST_F(SurvivorsTest, NobodyIsEverStuck) {
    BuildEverything();
    Pass(5 * 60);
    PutEverybodyToWork();
    EXPECT_EQ(Agents().Agents().Count(), Agents().MaxAgents());

    // From six in the morning on, in the middle of each phase.
    const TimeSpan sixOClock = TimeSpan::FromHours(6);
    ICenter::Current()->TimeController().SetTime(sixOClock);
    for (int day = 0; day < 10; ++day) {
        for (const auto& phase : Agents().Schedule().Phases()) {
            const float length = static_cast<float>((phase.finishTime - phase.startTime).TotalMinutes()) / 2;
            host.Pass(length * 0.75, 0.1);
            for (const auto& agent : Agents().Agents()) {
                const std::string who = Format("day {0}, {1}, {2}", day, NameOf(phase.phaseType), agent->GetEntity().Guid());
                ASSERT_NE(agent->Brain().CurrentTask(), nullptr) << who;
                const ModuleController* place = agent->Home();
                if (phase.phaseType == PhaseType::Work && agent->CurrentWork()) place = agent->CurrentWork();
                if (phase.phaseType != PhaseType::Dinner_1st && phase.phaseType != PhaseType::Dinner_2nd) {
                    EXPECT_LT(DistanceTo(*agent, place), 16) << who;
                }
            }
            host.Pass(length * 0.25, 0.1);
        }
    }
}

}  // namespace dawn

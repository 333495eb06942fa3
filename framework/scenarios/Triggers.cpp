#include "framework/core/MessageService.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"

// The triggers that every scenario may use. Only content names them.
namespace dawn {

struct InstantTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override { InvokeOnTrigger(); }
};

struct NeverTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {}
};

// All of these have been completed. Only one-shot scenarios ever are.
struct ScenarioCompletedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { fields.Add("types", types); }
    void OnEnable(Entity*) override {
        Test();
        Message::Receive<ScenarioCompletedMessage>().Subscribe(enabled, [this] { Test(); });
    }
    void Test() {
        if (ServicesRegistry::Get<Tutorial>()->AllCompleted(types)) InvokeOnTrigger();
    }
    std::vector<AuxiliaryTutorialType> types;
};

// Server time. It counts anew after each load.
struct WaitTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { fields.Add("time", time, AtLeast(0)); }
    void OnEnable(Entity*) override {
        TimeSystem::Get().AddTimer(enabled, time, [this] { InvokeOnTrigger(); });
    }
    float time = 5;
};

// When these steps are done. If one of them fails, never.
struct SetupTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { fields.Add("steps", steps); }
    void OnEnable(Entity* activator) override {
        auto sequence = std::make_shared<SequenceSSM>(activator);
        sequence->SetCallback([this, self = weak_from_this()](IStackStateMachine& machine) {
            auto keep = self.lock();
            if (keep && machine.IsCompleted()) InvokeOnTrigger();
        });
        sequence->PushStates(CopiesOf(steps));
        enabled.Add(Subscription([sequence] { sequence->Cancel(); }));
        sequence->Start();
    }
    std::vector<std::shared_ptr<ScenarioStep>> steps;
};

void RegisterScenarioTriggers(Types& types) {
    types.Add<InstantTrigger>();
    types.Add<NeverTrigger>();
    types.Add<ScenarioCompletedTrigger>();
    types.Add<WaitTrigger>();
    types.Add<SetupTrigger>();
}

}  // namespace dawn

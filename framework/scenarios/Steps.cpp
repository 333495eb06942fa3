#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/WaitStates.h"

// The steps that every scenario may use. Only content names them.
namespace dawn {

struct CompositeStep : ScenarioStep {
    void Describe(Fields& fields) override { fields.Add("steps", steps); }
    void PerformState(IStackStateMachine& machine) override { machine.ReplaceStates(CopiesOf(steps)); }
    std::vector<std::shared_ptr<ScenarioStep>> steps;
};

// All at the same time.
struct WhenAllStep : ScenarioStep {
    void Describe(Fields& fields) override { fields.Add("branches", branches); }
    void PerformState(IStackStateMachine& machine) override {
        machine.ReplaceState(std::make_shared<WhenAllState>(CopiesOf(branches)));
    }
    std::vector<std::shared_ptr<ScenarioStep>> branches;
};

struct WaitForFramesStep : ScenarioStep {
    void Describe(Fields& fields) override { fields.Add("frames", frames); }
    void PerformState(IStackStateMachine& machine) override {
        machine.ReplaceState(std::make_shared<WaitForFramesState>(frames));
    }
    int frames = 1;
};

struct WaitInRealTimeScenarioStep : ScenarioStep {
    void Describe(Fields& fields) override { fields.Add("realSeconds", realSeconds); }
    void PerformState(IStackStateMachine& machine) override {
        machine.ReplaceState(std::make_shared<WaitState>(realSeconds));
    }
    float realSeconds = 5;
};

// From here on, no other scenario starts until this one is over.
struct RestrictOtherScenariosActivationStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        Entity* entity = machine.GetContext<Entity>();
        auto* scenario = entity ? entity->MainController<Scenario>() : nullptr;
        if (scenario && !scenario->RestrictOthers()) {
            scenario->SetRestrictOthers();
            ServicesRegistry::Get<Tutorial>()->RestrictScenariosActivation();
        }
        machine.StateCompleted(*this);
    }
};

void RegisterScenarioSteps(Types& types) {
    types.Add<CompositeStep>();
    types.Add<WhenAllStep>();
    types.Add<WaitForFramesStep>();
    types.Add<WaitInRealTimeScenarioStep>();
    types.Add<RestrictOtherScenariosActivationStep>();
}

}  // namespace dawn

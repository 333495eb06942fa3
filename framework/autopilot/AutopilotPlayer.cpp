#include "framework/autopilot/AutopilotPlayer.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/scenarios/Tutorial.h"

namespace dawn {

std::string IAutopilotState::Name() const {
    const std::string name = ReadableName(typeid(*this).name());
    return name.substr(0, std::min(name.find("Autopilot"), name.find("State")));
}

AutopilotActionResult CounterAutopilotStateDecorator::Perform() {
    if (++ticksCounter < ticksInterval) return AutopilotActionResult::Fail();
    ticksCounter = 0;
    return state->Perform();
}

namespace {

class StateAfterScenario : public IAutopilotState {
public:
    StateAfterScenario(std::shared_ptr<IAutopilotState> state, AuxiliaryTutorialType scenario)
        : state(std::move(state)), scenario(scenario) {}
    void Init() override { state->Init(); }
    AutopilotActionResult Perform() override {
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        return tutorial && !tutorial->IsCompleted(scenario) ? AutopilotActionResult::Fail() : state->Perform();
    }
    void Stop() override { state->Stop(); }
    std::string Name() const override { return state->Name(); }

private:
    const std::shared_ptr<IAutopilotState> state;
    const AuxiliaryTutorialType scenario;
};

}  // namespace

std::shared_ptr<IAutopilotState> ActionConfig::CreateState() const {
    auto state = InnerCreateState();
    if (after != AuxiliaryTutorialType::None) state = std::make_shared<StateAfterScenario>(std::move(state), after);
    if (ticksInterval <= 1) return state;
    return std::make_shared<CounterAutopilotStateDecorator>(std::move(state), ticksInterval);
}

void ActionConfig::Describe(Fields& fields) {
    FIELD(ticksInterval, AtLeast(1));
    FIELDS(priority, after);
}

std::vector<std::shared_ptr<IAutopilotState>> AutopilotConfig::CreateStates() const {
    std::vector<std::shared_ptr<IAutopilotState>> states;
    auto inOrder = actions->actions;
    std::ranges::stable_sort(inOrder, std::greater(), [](const auto& action) { return action->priority; });
    for (const auto& action : inOrder) states.push_back(action->CreateState());
    return states;
}

void AutopilotConfig::Describe(Fields& fields) {
    FIELD(timeScale, AtLeast(0.01f));
    FIELD(tickTime, AtLeast(0.01f));
    FIELD(actions, Required());
}

void AutopilotPlayer::StartProcessing() {
    processing.Renew();
    SetTimeScale(config.TimeScale());
    for (const auto& state : states) state->Init();
    Frame::Get().Every(processing, config.TickTime() / config.TimeScale(), [this] { PerformAction(); });
}

void AutopilotPlayer::PerformAction() {
    for (const auto& state : states) {
        if (!state->Perform()) continue;
        Message::Publish(AutopilotActedMessage{state->Name()});
        return;
    }
}

void AutopilotPlayer::StopProcessing() {
    SetTimeScale(1);
    for (const auto& state : states) state->Stop();
    processing.End();
}

void RegisterAutopilot(Types& types) {
    types.Add<AutopilotActionsConfig>();
    types.Add<AutopilotConfig>();
}

}  // namespace dawn

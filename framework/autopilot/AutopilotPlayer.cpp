#include "framework/autopilot/AutopilotPlayer.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"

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

std::shared_ptr<IAutopilotState> ActionConfig::CreateState() const {
    auto state = InnerCreateState();
    if (ticksInterval <= 1) return state;
    return std::make_shared<CounterAutopilotStateDecorator>(std::move(state), ticksInterval);
}

void ActionConfig::Describe(Fields& fields) {
    FIELD(ticksInterval, AtLeast(1));
    FIELDS(priority);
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

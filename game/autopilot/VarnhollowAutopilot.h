#pragma once

#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/scenarios/Scenario.h"

namespace dawn {

class UIElementBase;

// Plays the cities by itself, as its configuration in content/autopilot.json5 says:
//
//     VarnhollowAutopilot player(*Assets::Get().Find<AutopilotConfig>("PatientPlayer"));
//     player.Start();      // before a city loads
//
// It plays whenever a city is loaded. What it can do stands in AutopilotStates.cpp and AutopilotActions.h. Features
// that would wait for a person ask IAutoPilot::IsActive().
class VarnhollowAutopilot : public AutopilotPlayer, public IAutoPilot {
public:
    using AutopilotPlayer::AutopilotPlayer;

    void Start() override;
    void Stop() override;
    ScenarioStatus ResolveTriggeredScenario(const Scenario&, const ScenarioStepsComponent&) override {
        return ScenarioStatus::Finished;
    }

protected:
    void SetTimeScale(float scale) override;
    void StartProcessing() override;
    void StopProcessing() override;

private:
    void HandleRedundantScreens();
    void Dismiss(UIElementBase& element);

    Lifetime started, inCity;
};

void RegisterGameAutopilot(Types& types);

}  // namespace dawn

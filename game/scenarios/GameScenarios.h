#pragma once

namespace dawn {

class Types;

// The glow of a hot city around the screen: ServicesRegistry::Get<IHeatEffectController>().
class IHeatEffectController {
public:
    virtual ~IHeatEffectController() = default;
    virtual void ToggleEffect(bool on) = 0;
};

// The triggers and steps that know the game. Those that any game may use are in framework/scenarios.
void RegisterGameScenarios(Types& types);

void RegisterGameTriggers(Types& types);
void RegisterSoundSteps(Types& types);
void RegisterGameTutorialObjects(Types& types);
void RegisterPointers(Types& types);
void RegisterAgentSteps(Types& types);
void RegisterSwitchSteps(Types& types);
void RegisterFeatureSteps(Types& types);
void RegisterWaitSteps(Types& types);
void RegisterStoryTutorials(Types& types);

}  // namespace dawn

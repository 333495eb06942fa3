#pragma once

namespace dawn {

class Types;

// The triggers and steps that know the game. Those that any game may use are in framework/scenarios.
void RegisterGameScenarios(Types& types);

void RegisterGameTriggers(Types& types);
void RegisterSoundSteps(Types& types);

}  // namespace dawn

#pragma once

namespace dawn {

class Types;

// Scenarios, with the triggers and steps of the framework.
void RegisterScenarios(Types& types);

void RegisterScenarioTriggers(Types& types);
void RegisterScenarioSteps(Types& types);
void RegisterInputSteps(Types& types);
void RegisterTutorialObjects(Types& types);
void RegisterDialogues(Types& types);

}  // namespace dawn

#pragma once

#include <vector>

#include "engine/content/AssetReference.h"

namespace dawn {

class Entity;
class Types;

// The blueprints of all scenarios that a city, a battle or whatever else brings with it.
std::vector<AssetId> ScenariosOf(const Entity& owner);

// Scenarios, with the triggers and steps of the framework.
void RegisterScenarios(Types& types);

void RegisterScenarioLists(Types& types);
void RegisterScenarioConditions(Types& types);
void RegisterScenarioTriggers(Types& types);
void RegisterScenarioSteps(Types& types);
void RegisterInputSteps(Types& types);
void RegisterTutorialObjects(Types& types);
void RegisterDialogues(Types& types);

}  // namespace dawn

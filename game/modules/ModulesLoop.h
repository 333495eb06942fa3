#pragma once

#include <vector>

#include "game/modules/Center.h"

// The orders in which the arrows of a module's screen, and newcomers who look for work, go through the modules of the
// loaded city. Only those count that are built.
namespace dawn::ModulesLoop {

std::vector<ModuleController*> ProductionLoop();
std::vector<ModuleController*> SurvivorsLoop();
std::vector<WorkModuleController*> WorkModules();

// The next one in the order that the module belongs to, round and round. The module itself where there is no other.
ModuleController* Next(ModuleController* module);
ModuleController* Previous(ModuleController* module);
inline bool HasAdjacentModule(ModuleController* module) { return Next(module) != module; }

}  // namespace dawn::ModulesLoop

#pragma once

#include <vector>

#include "game/modules/ModulesData.h"

namespace dawn {

class ModuleController;
class WorkModuleController;

// The orders in which the arrows of a module's screen, and newcomers who look for work, go through the city's modules.
// Only those count that are built.
class ModulesLoop {
public:
    explicit ModulesLoop(ModulesData<ModuleController*> info) : info(std::move(info)) {}

    std::vector<ModuleController*> ProductionLoop() const;
    std::vector<ModuleController*> SurvivorsLoop() const;
    std::vector<WorkModuleController*> WorkModules() const;

    // Round and round, in the order that the module belongs to. The module itself where there is no other.
    ModuleController* Next(ModuleController* module) const { return Neighbour(module, 1); }
    ModuleController* Previous(ModuleController* module) const { return Neighbour(module, -1); }
    bool HasAdjacentModule(ModuleController* module) const { return Next(module) != module; }

private:
    ModuleController* Neighbour(ModuleController* module, int step) const;

    const ModulesData<ModuleController*> info;
};

}  // namespace dawn

#include "game/modules/ModulesLoop.h"

#include <algorithm>

#include "game/modules/ProductionModule.h"

namespace dawn {

namespace {
bool IsFoodProduction(ModuleController* module) { return As<FoodProductionModuleController>(module) != nullptr; }
}  // namespace

std::vector<ModuleController*> ModulesLoop::ProductionLoop() const {
    std::vector<ModuleController*> all;
    if (!IsFoodProduction(info.foodProduction.module)) all.push_back(info.foodProduction.module);
    all.push_back(info.water.module);
    all.push_back(info.oil.module);
    all.insert(all.end(), info.resourceProduction.begin(), info.resourceProduction.end());
    std::erase_if(all, [](ModuleController* module) { return !module || !module->IsBuilt(); });
    return all;
}

std::vector<ModuleController*> ModulesLoop::SurvivorsLoop() const {
    std::vector<ModuleController*> all = {info.canteen};
    if (IsFoodProduction(info.foodProduction.module)) all.push_back(info.foodProduction.module);
    all.push_back(info.hospital.module);
    all.insert(all.end(), info.rooms.begin(), info.rooms.end());
    std::erase_if(all, [](ModuleController* module) { return !module || !module->IsBuilt(); });
    return all;
}

std::vector<WorkModuleController*> ModulesLoop::WorkModules() const {
    std::vector<ModuleController*> all = {info.water.module, info.oil.module};
    all.insert(all.end(), info.resourceProduction.begin(), info.resourceProduction.end());
    all.push_back(info.canteen);
    all.push_back(info.foodProduction.module);
    std::vector<WorkModuleController*> working;
    for (ModuleController* module : all) {
        auto* work = As<WorkModuleController>(module);
        if (work && work->IsBuilt()) working.push_back(work);
    }
    return working;
}

ModuleController* ModulesLoop::Neighbour(ModuleController* module, int step) const {
    for (const auto& loop : {ProductionLoop(), SurvivorsLoop()}) {
        const auto found = std::ranges::find(loop, module);
        if (found == loop.end()) continue;
        const int count = static_cast<int>(loop.size());
        return loop[(static_cast<int>(found - loop.begin()) + step + count) % count];
    }
    return module;
}

}  // namespace dawn

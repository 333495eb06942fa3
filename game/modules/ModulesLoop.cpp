/*
 * Works out fixed orders of the city's built modules and steps through them in a circle. Each call
 * gathers the modules afresh from the current center through one filter, so nothing is cached and
 * a newly built module shows up at once. Two of the orders are loops for stepping back and forth;
 * the third ranks work modules by urgency. Stepping first finds the loop that holds the module,
 * then takes its neighbour there.
 */
#include "game/modules/ModulesLoop.h"

#include <algorithm>

#include "framework/core/ArrayExtensions.h"
#include "game/modules/ModulePlaces.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"

namespace dawn::ModulesLoop {

namespace {

// In the order in which their places are named.
template <class Fits>
std::vector<ModuleController*> Built(Fits fits) {
    std::vector<ModuleController*> all;
    for (ModuleController* module : ICenter::Current()->Modules()) {
        if (module->IsBuilt() && fits(*module)) all.push_back(module);
    }
    return all;
}

bool IsFood(const ModuleController& module) { return module.RefContext() == Places::Module_Food; }
bool IsFoodProduction(const ModuleController& module) {
    return As<const FoodProductionModuleController>(&module) != nullptr;
}

// The production loop is tried first. A module in neither, such as one that is not built, gets a
// loop of itself alone, so Next and Previous lead back to it.
std::vector<ModuleController*> LoopOf(ModuleController* module) {
    for (const auto& loop : {ProductionLoop(), SurvivorsLoop()}) {
        if (std::ranges::find(loop, module) != loop.end()) return loop;
    }
    return {module};
}

}  // namespace

std::vector<ModuleController*> ProductionLoop() {
    return Built([](const ModuleController& module) {
        const RefContext place = module.RefContext();
        // The food place goes by the controller's type: it is here only if it isn't a
        // FoodProductionModuleController, otherwise in SurvivorsLoop.
        return (IsFood(module) && !IsFoodProduction(module)) || place == Places::Module_Water ||
               place == Places::Module_Oil || IsResourceModule(place);
    });
}

std::vector<ModuleController*> SurvivorsLoop() {
    auto all = Built([](const ModuleController& module) {
        const RefContext place = module.RefContext();
        return place == Places::Module_Canteen || IsFoodProduction(module) || place == Places::Module_Hospital ||
               IsRoom(place);
    });
    const auto rank = [](const ModuleController* module) {
        switch (module->RefContext()) {
            case Places::Module_Canteen: return 0;
            case Places::Module_Food: return 1;
            case Places::Module_Hospital: return 2;
            default: return 3;
        }
    };
    // Rooms share rank 3 and keep the order in which the center gives them, since the sort is
    // stable.
    std::ranges::stable_sort(all, {}, rank);
    return all;
}

std::vector<WorkModuleController*> WorkModules() {
    std::vector<WorkModuleController*> working;
    for (ModuleController* module : Built([](const ModuleController&) { return true; })) {
        if (auto* work = As<WorkModuleController>(module)) working.push_back(work);
    }
    // Nothing goes on without water and oil; and people have to eat, but not at once.
    const auto rank = [](const WorkModuleController* module) {
        switch (module->RefContext()) {
            case Places::Module_Water: return 0;
            case Places::Module_Oil: return 1;
            case Places::Module_Canteen: return 3;
            case Places::Module_Food: return 4;
            default: return 2;
        }
    };
    std::ranges::stable_sort(working, {}, rank);
    return working;
}

ModuleController* Next(ModuleController* module) { return NextOrFirst(LoopOf(module), module); }
ModuleController* Previous(ModuleController* module) { return PreviousOrLast(LoopOf(module), module); }

}  // namespace dawn::ModulesLoop

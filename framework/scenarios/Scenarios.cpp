/*
 * Registers all that scenarios need, a few types itself and the others through one function for
 * each group. Those functions are called here, so calling one elsewhere too would add its types
 * twice.
 */
#include "framework/scenarios/Scenarios.h"

#include "framework/core/TypeAlias.h"
#include "framework/scenarios/Tutorial.h"

namespace dawn {

void RegisterScenarios(Types& types) {
    types.Add<Scenario>(10003);
    types.Add<Tutorial>(10004);
    types.Add<ScenarioStepsComponent>(20004);
    types.Add<ScenarioStatusComponent>(20005);
    types.Add<ScenariosComponent>(20006);
    types.Add<TutorialStatusComponent>(5021);
    types.Add<VirodaTutorialStatus>(45015);
    RegisterScenarioLists(types);
    RegisterScenarioConditions(types);
    RegisterScenarioTriggers(types);
    RegisterScenarioSteps(types);
    RegisterInputSteps(types);
    RegisterTutorialObjects(types);
    RegisterDialogues(types);
}

}  // namespace dawn

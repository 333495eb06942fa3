#include "framework/scenarios/Scenarios.h"

#include "framework/core/TypeAliases.h"
#include "framework/scenarios/Tutorial.h"

namespace dawn {

void RegisterScenarios(Types& types) {
    types.Add<Scenario>(TypeAlias::Scenario);
    types.Add<Tutorial>(TypeAlias::Tutorial);
    types.Add<ScenarioStepsComponent>(TypeAlias::ScenarioStepsComponent);
    types.Add<ScenarioStatusComponent>(TypeAlias::ScenarioStatusComponent);
    types.Add<ScenariosComponent>(TypeAlias::ScenariosComponent);
    types.Add<TutorialStatusComponent>(TypeAlias::TutorialStatusComponent);
    types.Add<VirodaTutorialStatus>(TypeAlias::VirodaTutorialStatus);
    RegisterScenarioLists(types);
    RegisterScenarioTriggers(types);
    RegisterScenarioSteps(types);
    RegisterInputSteps(types);
    RegisterTutorialObjects(types);
    RegisterDialogues(types);
}

}  // namespace dawn

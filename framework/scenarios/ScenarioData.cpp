#include "framework/scenarios/ScenarioData.h"

#include <algorithm>

namespace dawn {

void ScenarioInfo::Describe(Fields& fields) {
    fields.Add("type", type, Required());
    fields.Add("restrictOtherScenarios", restrictOtherScenarios);
    fields.Add("ignoreRestriction", ignoreRestriction);
    fields.Add("oneShot", oneShot);
}

void ScenarioStepsComponent::Describe(Fields& fields) {
    fields.Add("priority", priority);
    fields.Add("info", info);
    fields.Add("triggers", triggers);
    fields.Add("steps", steps);
}

bool TutorialStatusComponent::IsCompleted(AuxiliaryTutorialType type) const {
    return std::find(completed.begin(), completed.end(), type) != completed.end();
}

void TutorialStatusComponent::OnCompleted(const ScenarioInfo& info) {
    if (info.oneShot && !IsCompleted(info.type)) completed.push_back(info.type);
}

}  // namespace dawn

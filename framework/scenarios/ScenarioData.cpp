/*
 * Tells content which fields a scenario has, and keeps the player's record, where an id or a
 * blueprint is added only if it isn't there yet.
 */
#include "framework/scenarios/ScenarioData.h"

#include <algorithm>

namespace dawn {

void ScenarioInfo::Describe(Fields& fields) {
    FIELD(type, Required());
    FIELDS(restrictOtherScenarios, ignoreRestriction, oneShot);
}

void ScenarioStepsComponent::Describe(Fields& fields) { FIELDS(priority, info, triggers, steps); }

bool TutorialStatusComponent::IsCompleted(AuxiliaryTutorialType type) const {
    return std::find(completed.begin(), completed.end(), type) != completed.end();
}

void TutorialStatusComponent::Bring(const std::vector<AssetId>& scenarios) {
    for (const int32_t scenario : scenarios) {
        if (!std::ranges::count(brought, scenario)) brought.push_back(scenario);
    }
}

// A scenario without `oneShot` leaves no trace here, however often it is completed.
void TutorialStatusComponent::OnCompleted(const ScenarioInfo& info) {
    if (info.oneShot && !IsCompleted(info.type)) completed.push_back(info.type);
}

}  // namespace dawn

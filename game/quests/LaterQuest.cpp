/*
 * Holds a quest back until the farthest center reaches a minimum index, the extra condition holds
 * and the required scenario passes its check; without a current center the answer is no.
 */
#include "game/quests/LaterQuest.h"

#include "game/modules/Center.h"

namespace dawn {

bool LaterQuestInfo::CreationConditionMet() const {
    const ICenter* center = ICenter::Current();
    if (!center || center->Farthest().Index() < minCenterIndex ||
        (creationCondition && !ConditionsFacade::Check(*creationCondition)))
        return false;
    AuxiliaryTutorialTypeCondition scenario;
    // The fallback only fills the field: without a required scenario the next line returns true
    // before any check.
    scenario.requiredScenario = requiredScenario.value_or(AuxiliaryTutorialType::None);
    return !requiredScenario || ConditionsFacade::Check(scenario);
}

void LaterQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(minCenterIndex, requiredScenario, creationCondition);
}

}  // namespace dawn

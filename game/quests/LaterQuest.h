#pragma once

#include "framework/scenarios/ScenarioData.h"
#include "game/quests/Conditions.h"
#include "game/quests/Quest.h"

namespace dawn {

// A quest that comes only to players who have got far enough: the base of those about heroes, battles, raids, races,
// totems and the kitchen.
class LaterQuestInfo : public QuestInfo {
public:
    int minCenterIndex = 0;
    // This scenario has to be completed first, where the city has it and is not completed itself.
    std::optional<AuxiliaryTutorialType> requiredScenario;
    std::shared_ptr<ScriptableCondition> creationCondition;  // none: there is no other condition

    bool CreationConditionMet() const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn

#pragma once

#include "game/quests/Quest.h"

// Quests about those who live in the city. Each comment says what `requiredValue` counts.
namespace dawn {

class LivingModuleController;

// How many survivors the city has.
class AgentsAmountQuestInfo : public QuestInfo {
public:
    // The first dormitory that could still be made better.
    LivingModuleController* Module() const;
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool BelongsToCity() const override { return true; }
    bool CreationConditionMet() const override;
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// Drinks given to survivors.
class HydrateAgentsQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

}  // namespace dawn

/*
 * Describes a quest that is not always active and passes each modifier to RaiseRequiredValue to
 * change what it asks for.
 */
#pragma once

#include "game/quests/Quest.h"

namespace dawn {

// Exchanges with drifters.
class DrifterExchangeQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

}  // namespace dawn

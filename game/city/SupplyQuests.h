#pragma once

#include "game/modules/StorageModules.h"
#include "game/quests/Quest.h"

namespace dawn {

// Water or oil of an earlier city, to be taken on the map. Once is enough.
class GatherSuppliesQuestInfo : public QuestInfo {
public:
    SupplyId supply = SupplyId::Water;

    void Follow(Quest& quest) const override;
    std::string UiEntry() const override { return "Gather" + NameOf(supply) + "Supplies"; }
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    // Not while the tank holds more than it should: it may have no room for weeks.
    bool IsPossibleWithin(TimeSpan time) const override;
    void ModifyRequiredValues(float, int) override { requiredValue = 1; }
    void Describe(Fields& fields) override;
};

}  // namespace dawn

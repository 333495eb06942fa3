#pragma once

#include "game/modules/StorageModules.h"
#include "game/quests/Quest.h"

namespace dawn {

// Water or oil of an earlier city, to be taken on the map. Once is enough, and whoever comes for it with a full tank
// has done what he could.
class GatherSuppliesQuestInfo : public QuestInfo {
public:
    SupplyId supply = SupplyId::Water;

    void Follow(Quest& quest) const override;
    std::string UiEntry() const override { return "Gather" + NameOf(supply) + "Supplies"; }
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float, int) override { requiredValue = 1; }
    void Describe(Fields& fields) override;
};

}  // namespace dawn

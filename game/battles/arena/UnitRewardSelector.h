#pragma once

#include "game/battles/BattlerUnit.h"

namespace dawn {

// After a stage that was won, one of three new units joins the player's.
class UnitRewardSelector : public Mortal {
public:
    static constexpr int REWARD_OPTIONS = 3;

    // Draws whom to offer, and asks the player.
    void InitiateSelection(std::vector<UnitGroup::Unit> aliveUnits, int difficultyLevel, CancellationToken cancel);
    void SelectOption(int index);

    const std::vector<UnitGroup::Unit>& Units() const { return units; }
    const std::vector<UnitGroup::Unit>& Options() const { return options; }
    Stream<UnitGroup::Unit> OnOptionSelected() const { return onOptionSelected.Stream(); }

private:
    std::vector<UnitGroup::Unit> units, options;
    Subject<UnitGroup::Unit> onOptionSelected;
};

}  // namespace dawn

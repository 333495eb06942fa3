#pragma once

#include "game/battles/BattleInstance.h"

namespace dawn {

// A fight that nobody watches: it is over inside the call. For those who want to know how it would end.
class UnseenBattle : public IBattleController {
public:
    // The player's side may do without its skills.
    explicit UnseenBattle(bool usesSkills = true) : skills(usesSkills) {}

    bool Fight(std::vector<UnitGroup::Unit> players, std::vector<UnitGroup::Unit> enemies);
    float Seconds() const { return seconds; }
    // How clearly it ended, from -1 to 1: the share of their health that the player's units kept, less that of the
    // enemies.
    float Lead() const { return lead; }

    const Property<BattlerTimeScaleMode>& TimeScaleMode() const override { return speed; }
    const Property<bool>& PlayerSkills() const override { return skills; }

private:
    Property<BattlerTimeScaleMode> speed{BattlerTimeScaleMode::X1};
    Property<bool> skills;
    float seconds = 0, lead = 0;
};

}  // namespace dawn

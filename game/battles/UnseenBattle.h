#pragma once

#include "game/battles/BattleInstance.h"

namespace dawn {

// A fight that nobody watches: it is over inside the call. For those who want to know how it would end.
class UnseenBattle : public IBattleController {
public:
    bool Fight(std::vector<UnitGroup::Unit> players, std::vector<UnitGroup::Unit> enemies);
    float Seconds() const { return seconds; }

    const Property<BattlerTimeScaleMode>& TimeScaleMode() const override { return speed; }
    const Property<bool>& PlayerSkills() const override { return skills; }

private:
    Property<BattlerTimeScaleMode> speed{BattlerTimeScaleMode::X1};
    Property<bool> skills{true};
    float seconds = 0;
};

}  // namespace dawn

#pragma once

#include "game/cards/CardConfig.h"

namespace dawn {

// How all screens show where a unit stands.
class BattleRowsUIConfig : public Asset {
public:
    SpriteSource frontIcon, middleIcon, backIcon;

    // Finds the row's icon in the game's content. It is empty for a unit without a row.
    static SpriteSource GetBattleRowIcon(BattleRowType row);
    void Describe(Fields& fields) override;
};

}  // namespace dawn

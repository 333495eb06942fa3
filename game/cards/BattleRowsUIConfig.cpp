/*
 * Looks up the icon of a battle row in the one BattleRowsUIConfig among the assets.
 */
#include "game/cards/BattleRowsUIConfig.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"

namespace dawn {

SpriteSource BattleRowsUIConfig::GetBattleRowIcon(BattleRowType row) {
    const auto* icons = Assets::Get().FindUnique<BattleRowsUIConfig>();
    // Without that asset a row has no icon, just like a unit without a row.
    if (!icons) return {};
    switch (row) {
        case BattleRowType::Front: return icons->frontIcon;
        case BattleRowType::Middle: return icons->middleIcon;
        case BattleRowType::Back: return icons->backIcon;
        case BattleRowType::None: break;
    }
    return {};
}

void BattleRowsUIConfig::Describe(Fields& fields) { FIELDS(frontIcon, middleIcon, backIcon); }

}  // namespace dawn

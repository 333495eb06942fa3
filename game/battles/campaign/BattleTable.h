#pragma once

#include <string>

#include "game/battles/BattlerUnit.h"

// For those who balance the campaign: what it takes to win each of its battles, found by fighting them.
namespace dawn {

// Whom a player would take along to that battle if all his heroes had that level: the strongest who may stand beside
// each other, of those whom he has met by then.
std::vector<UnitGroup::Unit> UsualTeam(int battle, int level);

// A line for each battle: how strong the enemies are, and the lowest level and power of the usual team that beats them.
std::string BattleTable();

}  // namespace dawn

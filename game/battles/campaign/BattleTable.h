#pragma once

#include <string>

#include "game/battles/BattlerUnit.h"

// For those who balance the campaign: what it takes to win each of its battles, found by fighting them.
namespace dawn {

// The heroes of the game whom a player would take along if all had that level: the strongest who may stand beside each other.
std::vector<UnitGroup::Unit> UsualTeam(int level);

// A line for each battle: how strong the enemies are, and the lowest level and power of the usual team that beats them.
std::string BattleTable();

}  // namespace dawn

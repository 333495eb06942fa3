#pragma once

#include <array>

#include "game/battles/BattlerAgent.h"

namespace dawn {

// Where the units of both sides stand: the player's before the middle of the field, his enemies behind it.
class BattleFieldLayout : public Asset {
public:
    float firstRow = 2.5f, rowDistance = 3;  // from the middle to the front row, and from row to row
    float gap = 3;                           // between two units of a row
    float mostWidth = 9;                     // of a row: in a full one, units stand closer
    float drawnBack = 4;                     // how much farther from the middle they stand before the battle
    float shiftOffset = 3;                   // how far a side advances for each front row that the other one has lost
    // The row that each of the player's slots belongs to.
    std::vector<BattleRowType> slots{BattleRowType::Front,  BattleRowType::Front, BattleRowType::Middle,
                                     BattleRowType::Middle, BattleRowType::Back,  BattleRowType::Back};

    // The place of unit number `index` among the `count` units of that row.
    Vector3 Place(BattleSide side, int row, int index, int count, float advanced) const;
    // Where one of the player's slots is before a battle.
    Vector3 SlotPlace(int slot) const;
    static Vector3 Ahead(BattleSide side) { return {0, 0, side == BattleSide::Player ? 1.0f : -1.0f}; }
    void Describe(Fields& fields) override;
};

// Lets the units of a row stand side by side, and advance when the rows before them are gone.
class BattleRows {
public:
    static constexpr int Rows = 3;
    // The row where the unit stands, counted from 0 at the front.
    static int RowOf(const BattlerUnitInfo& unit);

    // Puts all units into their places before the battle, without a walk.
    static void LineUp(const BattlerAgents& agents, const BattleFieldLayout& layout);

    BattleRows(const BattlerAgents& agents, const BattleFieldLayout& layout);
    // Lets the rows advance after somebody has died.
    void Update();

private:
    int FrontRowsGone(BattleSide side) const;

    const BattlerAgents& agents;
    const BattleFieldLayout& layout;
    std::array<int, 2> rowsGone{-1, -1};  // of each side
};

}  // namespace dawn

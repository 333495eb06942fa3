#pragma once

#include <array>

#include "game/battles/BattlerAgent.h"

namespace dawn {

// Where the units of both sides stand: the player's before the middle of the field, his enemies behind it.
class BattleFieldLayout : public Asset {
public:
    float firstRow = 2.5f, rowDistance = 3;  // the front row's distance from the middle, and that of the next from it
    float gap = 3;                           // between two units of a row
    float mostWidth = 9;                     // of a row; a full one stands closer
    float drawnBack = 4;                     // how much farther from the middle they stand before the battle
    float shiftOffset = 3;                   // how far a side advances for each front row that the other one lost
    // The row that each of the player's slots belongs to.
    std::vector<BattleRowType> slots{BattleRowType::Front,  BattleRowType::Front, BattleRowType::Middle,
                                     BattleRowType::Middle, BattleRowType::Back,  BattleRowType::Back};

    // The how many-th of the units in that row.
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

    // Before a battle: at once, each in the middle of its row.
    static void LineUp(const BattlerAgents& agents, const BattleFieldLayout& layout);

    BattleRows(const BattlerAgents& agents, const BattleFieldLayout& layout);
    // After somebody has died.
    void Update();

private:
    int FrontRowsGone(BattleSide side) const;

    const BattlerAgents& agents;
    const BattleFieldLayout& layout;
    std::array<int, 2> rowsGone{-1, -1};  // of each side
};

}  // namespace dawn

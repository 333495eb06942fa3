/*
 * Works out where units stand and sends a side forward when the other one loses its front rows.
 * LineUp sets the living units down at their drawn-back places; constructing BattleRows then gives
 * them their first move targets, and later calls of Update give new ones when a front row has
 * fallen.
 */
#include "game/battles/BattleField.h"

#include <algorithm>

namespace dawn {

void BattleFieldLayout::Describe(Fields& fields) {
    FIELDS(firstRow, rowDistance, gap, mostWidth, drawnBack, shiftOffset);
    FIELD(slots, AtLeast(1));
}

Vector3 BattleFieldLayout::Place(BattleSide side, int row, int index, int count, float advanced) const {
    const float gaps = static_cast<float>(count - 1);
    // Centers the row on 0. By default four units stand 3 apart, from -4.5 to 4.5, and seven only
    // 9 / 6 = 1.5 apart. The inner max avoids a division by zero for a single unit.
    const float aside = std::min(gap, mostWidth / std::max(gaps, 1.0f)) * (static_cast<float>(index) - gaps * 0.5f);
    // The player's side looks along positive z, so its units stand at negative z: row 1 at -5.5 by
    // default. A negative `advanced` draws them back.
    return Vector3{aside, 0, 0} - Ahead(side) * (firstRow + rowDistance * static_cast<float>(row) - advanced);
}

Vector3 BattleFieldLayout::SlotPlace(int slot) const {
    const auto row = slots.at(static_cast<size_t>(slot));
    // Counts the earlier slots of the same row: by default slot 3 is number 1 of the two in the
    // middle.
    const int index = static_cast<int>(std::count(slots.begin(), slots.begin() + slot, row));
    return Place(BattleSide::Player, static_cast<int>(row) - 1, index, static_cast<int>(std::ranges::count(slots, row)),
                 -drawnBack);
}

int BattleRows::RowOf(const BattlerUnitInfo& unit) {
    return std::max(static_cast<int>(unit.CardConfig.possibleRow) - 1, 0);
}

// Calls for all living units of a side with their places.
template <class Call>
static void EachPlace(const BattlerAgents& agents, const BattleFieldLayout& layout, BattleSide side, float advanced,
                      Call call) {
    for (int row = 0; row < BattleRows::Rows; ++row) {
        std::vector<BattlerAgent*> members;
        for (const auto& agent : agents) {
            if (agent->Side() == side && agent->Alive() && BattleRows::RowOf(agent->Info()) == row)
                members.push_back(agent.get());
        }
        const int count = static_cast<int>(members.size());
        for (int i = 0; i < count; ++i)
            call(*members[static_cast<size_t>(i)], layout.Place(side, row, i, count, advanced));
    }
}

void BattleRows::LineUp(const BattlerAgents& agents, const BattleFieldLayout& layout) {
    for (BattleSide side : ValuesOf<BattleSide>()) {
        EachPlace(agents, layout, side, -layout.drawnBack,
                  [side](BattlerAgent& agent, Vector3 place) { agent.PlaceAt(place, BattleFieldLayout::Ahead(side)); });
    }
}

BattleRows::BattleRows(const BattlerAgents& agents, const BattleFieldLayout& layout) : agents(agents), layout(layout) {
    Update();
}

int BattleRows::FrontRowsGone(BattleSide side) const {
    // Stays at `Rows` when nobody on the side is alive. A gap behind a living front row does not
    // count.
    int first = Rows;
    for (const auto& agent : agents) {
        if (agent->Side() == side && agent->Alive()) first = std::min(first, RowOf(agent->Info()));
    }
    return first;
}

void BattleRows::Update() {
    for (BattleSide side : ValuesOf<BattleSide>()) {
        const int gone = FrontRowsGone(side);
        // The initial -1 matches no result, so the first Update moves both sides. Later, a death
        // that leaves the front row standing changes nothing.
        if (std::exchange(rowsGone[static_cast<size_t>(side)], gone) == gone) continue;
        const BattleSide other = side == BattleSide::Player ? BattleSide::Enemy : BattleSide::Player;
        EachPlace(agents, layout, other, layout.shiftOffset * static_cast<float>(gone),
                  [](BattlerAgent& agent, Vector3 place) { agent.SetMoveTarget(place); });
    }
}

}  // namespace dawn

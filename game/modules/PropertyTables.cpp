/*
 * Looks up costs, effects and tiers by level in tables whose rows each hold up to some level or
 * from some tier on. For costs and effects, FindRow picks the row and the level's place within it,
 * and a progression turns these into an amount. Costs then pass through the balance modifier
 * service if there is one. Tier lookups scan their table directly and rely on rows in rising
 * order.
 */
#include "game/modules/PropertyTables.h"

#include <algorithm>
#include <ranges>

#include "game/resources/BalanceModifier.h"

namespace dawn {

namespace {

// The row of a level, and the level's place in it, counted from 1.
template <class Row>
struct RowOfLevel {
    // Refers into the table that was searched, so it must not outlive that table.
    const Row& row;
    int relativeLevel;
};
template <class Row>
RowOfLevel<Row> FindRow(const std::vector<Row>& table, int level) {
    if (table.empty()) throw InvalidOperation("a table of levels has no rows");
    // Levels past the table stay at its last one. With rows up to 10 and 25, level 12 is place 2
    // in the second row, and level 30 counts as 25, which is place 15.
    level = std::min(level, table.back().toLevel);
    int before = 0;
    for (const Row& row : table) {
        if (row.toLevel >= level) return {row, level - before};
        before = row.toLevel;
    }
    return {table.back(), level - before};
}

}  // namespace

void LevelRow::Describe(Fields& fields) {
    FIELD(toLevel, Required());
    FIELD(baseValue, Required());
    FIELDS(delta);
}

void CostInfo::ElementInfo::Describe(Fields& fields) {
    LevelRow::Describe(fields);
    FIELDS(resource);
}

SingleCurrencyInstance CostInfo::Get(int level) const {
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    if (!modifier) return GetRaw(level);
    const auto [row, relativeLevel] = FindRow(table, level);
    // The modifier acts twice: on the base value before the progression is applied, and on the
    // finished cost after it. GetRaw leaves out both.
    const float base = modifier->GetModifiedValueForCostInfo(row.baseValue, row.resource);
    return modifier->ModifyPropertyCost(
        {row.resource, CommonProgressiveValue::Get(base, progressionType, row.delta, relativeLevel, round)});
}

SingleCurrencyInstance CostInfo::GetRaw(int level) const {
    const auto [row, relativeLevel] = FindRow(table, level);
    return {row.resource, CommonProgressiveValue::Get(row.baseValue, progressionType, row.delta, relativeLevel, round)};
}

void CostInfo::Describe(Fields& fields) {
    FIELDS(progressionType, round);
    FIELD(table, AtLeast(1));
}

void UniversalCostInfo::ElementInfo::Describe(Fields& fields) { FIELDS(toLevel, resource); }

SingleCurrencyInstance UniversalCostInfo::Get(int level) const {
    // The row only chooses the currency; the amount follows from the whole level, not from its
    // place in the row.
    const Currency resource = FindRow(table, level).row.resource;
    const BigNumber amount = progression.Get(level);
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    if (!modifier) return {resource, amount};
    return modifier->ModifyPropertyCost({resource, modifier->GetModifiedValueForUniversalCostInfo(amount, resource)});
}

void UniversalCostInfo::Describe(Fields& fields) {
    FIELD(table, AtLeast(1));
    FIELD(progression, Required());
}

BigNumber LevelEffectInfo::Get(int level) const {
    // Unlike a cost, an effect may have no rows; FindRow would throw on that.
    if (table.empty()) return 0;
    const auto [row, relativeLevel] = FindRow(table, level);
    return CommonProgressiveValue::Get(row.baseValue, progressionType, row.delta, relativeLevel, round);
}

void LevelEffectInfo::Describe(Fields& fields) { FIELDS(progressionType, round, table); }

void LevelingInfo::ElementInfo::Describe(Fields& fields) { FIELDS(tier, moduleLevel, effectMultiplier, bonus); }

int LevelingInfo::GetCap(int moduleLevel) const {
    // With tier 10 from module level 1 and tier 25 from module level 3, module level 2 allows 10,
    // level 3 allows 25 and level 0 gives 0.
    for (const ElementInfo& row : table | std::views::reverse) {
        if (row.moduleLevel <= moduleLevel) return row.tier;
    }
    return 0;
}

int LevelingInfo::GetNextTier(int level) const {
    for (const ElementInfo& row : table) {
        if (row.tier > level) return row.tier;
    }
    return MaxLevel();
}

int LevelingInfo::GetNextTierDelta(int level) const {
    // Starts at the last row but one, so that i + 1 exists; the table must not be empty. With
    // tiers 10, 25 and 50, level 30 gives 50 - 25 = 25, as does any level past 50, while level 5
    // falls through to 10 - 1 = 9.
    for (size_t i = table.size() - 1; i-- > 0;) {
        if (table[i].tier <= level) return table[i + 1].tier - table[i].tier;
    }
    return table.front().tier - 1;
}

const LevelingInfo::ElementInfo* LevelingInfo::LastTierReached(int level) const {
    for (const ElementInfo& row : table | std::views::reverse) {
        // A tier counts as reached at its own level. Only this one row applies; multipliers and
        // bonuses of earlier tiers aren't added to it.
        if (row.tier <= level) return &row;
    }
    return nullptr;
}

float LevelingInfo::GetLastEffectMultiplier(int level) const {
    const ElementInfo* row = LastTierReached(level);
    // Below the first tier the multiplier is 1, which leaves a product unchanged.
    return row ? row->effectMultiplier : 1;
}

BigNumber LevelingInfo::GetEffectBonus(int level) const {
    const ElementInfo* row = LastTierReached(level);
    return row ? row->bonus : BigNumber::Zero;
}

void LevelingInfo::Describe(Fields& fields) { FIELD(table, AtLeast(1)); }

}  // namespace dawn

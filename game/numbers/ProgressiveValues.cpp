/*
 * Works out the amount that belongs to a level, by several kinds of curve. One applies its deltas
 * step by step, one pays only on certain levels, and two evaluate a closed formula in floats and
 * turn the result into a BigNumber. Each can round its result for display-sized figures at the
 * very end. The Describe methods name the fields of each curve, and RegisterNumbers makes the
 * asset types and BigNumber known to Types.
 */
#include "game/numbers/ProgressiveValues.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "framework/core/TypeAlias.h"

namespace dawn {

void ProgressionInfo::Describe(Fields& fields) { FIELDS(fromLevel, delta); }

// ---- common ----

BigNumber CommonProgressiveValue::Get(int level) const {
    float value = baseValue;
    for (size_t i = 0; i < table.size(); ++i) {
        int top = i + 1 < table.size() ? std::min(level, table[i + 1].fromLevel) : level;
        // Each row continues from the value the row before reached. The count includes the
        // starting level, which takes no step. With base 100, Linear, +10 from level 1 and +20
        // from level 5, level 7 gives 100 + 4 * 10 = 140, then 140 + 2 * 20 = 180. Rows that start
        // above the level get a count below 1 and change nothing. Rows must be in rising order of
        // fromLevel.
        value = Get(value, type, table[i].delta, top - table[i].fromLevel + 1).AsFloat();
    }
    return round ? Round(value) : value;
}

BigNumber CommonProgressiveValue::Get(BigNumber base, ProgressionType type, float delta, int level) {
    constexpr int beyondAllGames = 100'000;  // a damaged save may say anything
    // Level n takes n - 1 steps, so level 1 and anything below it return the base. Every step
    // normalises and may round to three decimals, so a single power would not give quite the same
    // figures.
    for (int i = 1; i < std::min(level, beyondAllGames); ++i) {
        if (type == ProgressionType::Power) base *= delta;
        if (type == ProgressionType::Linear) base += delta;
    }
    return base;
}

BigNumber CommonProgressiveValue::Get(float base, ProgressionType type, float delta, int level, bool round) {
    BigNumber value = Get(BigNumber(base), type, delta, level);
    return round ? Round(value) : value;
}

BigNumber CommonProgressiveValue::Round(BigNumber value) {
    float whole = std::floor(value.base);
    if (whole >= 100 || value.grade == 0) return {whole, value.grade};
    // One digit before the point leaves two after it, two leave one: 1.239K becomes 1.23K and
    // 12.39K becomes 12.3K.
    float digits = whole < 10 ? 100 : 10;
    return {std::floor(value.base * digits) / digits, value.grade};
}

void CommonProgressiveValue::Describe(Fields& fields) { FIELDS(type, round, baseValue, table); }

// ---- on some levels only ----

BigNumber CurrentLevelProgressiveValue::Get(int level) const {
    if (level % stepForLevel > 0) return BigNumber::Zero;
    float delta = table.empty() ? 0 : table.front().delta;
    // The last row reached replaces the delta instead of adding to it, and the search stops at the
    // first row above the level, so rows must rise. With base 10, a step of 10, +5 from level 1
    // and +8 from level 20, level 10 gives 15, level 15 nothing and level 20 gives 18.
    for (size_t i = 1; i < table.size() && table[i].fromLevel <= level; ++i) delta = table[i].delta;
    BigNumber value = baseValue + delta;
    return round ? CommonProgressiveValue::Round(value) : value;
}

void CurrentLevelProgressiveValue::Describe(Fields& fields) {
    FIELDS(round, baseValue);
    // Get takes the remainder by this number, so it must not be 0.
    FIELD(stepForLevel, AtLeast(1));
    FIELD(table, AtLeast(1));
}

// ---- formulas ----

void VariableSettings::Describe(Fields& fields) { FIELDS(offset); }

BigNumber SteppedProgressiveValue::Get(int level) const {
    int x = xSettings.Get(level);
    // Past limX the bracket is negative, and a negative number to a fractional power is NaN. The
    // growth factor is then modMin alone.
    float untilLimit = Pow(1 - x / limX, pow);
    if (std::isnan(untilLimit)) untilLimit = 0;  // beyond the limit a broken power has no value
    float growth = BigNumber(modMin + modAdd * untilLimit).AsFloat();
    // With a step of 5, x = 12 gives floor(2.4) = 2, so modStep counts twice. The factor is a
    // BigNumber of its own, so the product below is not bound to the range of a float.
    BigNumber stepFactor = Pow(modStep, std::floor(x / step));
    BigNumber value = BigNumber(base * Pow(growth, static_cast<float>(x - 1))) * stepFactor;
    return round ? Round(value) : value;
}

BigNumber SteppedProgressiveValue::Round(BigNumber value) {
    auto toEven = [](float number) { return static_cast<float>(std::nearbyint(number)); };
    float whole = toEven(value.base);
    if (whole < 10) return {toEven(value.base * 10) / 10, value.grade};
    if (whole < 100) return {whole, value.grade};
    // 125 becomes 120 and 135 becomes 140, as 12.5 and 13.5 both go to the even neighbour.
    return {toEven(value.base / 10) * 10, value.grade};
}

void SteppedProgressiveValue::Describe(Fields& fields) {
    FIELDS(base, modMin, modAdd, limX, pow, step, modStep, xSettings, round);
}

BigNumber UniversalProgressiveFormulaAsset::Get(int level, float base) const {
    float steps = static_cast<float>(level - 1);
    // At level 1 the power is 1 and the linear part 0, leaving (baseMod + expMod) * base. With 1,
    // 0.5, 0.1, a pow of 2 and base 100, level 4 gives (1 + 0.5 * 8 + 0.1 * 3) * 100 = 530.
    BigNumber value = (baseMod + expMod * Pow(pow, steps) + addMod * steps) * base;
    return round ? SteppedProgressiveValue::Round(value) : value;
}

void UniversalProgressiveFormulaAsset::Describe(Fields& fields) { FIELDS(baseMod, expMod, addMod, pow, round); }

BigNumber UniversalProgressiveValue::Get(int level) const {
    if (!formula) throw InvalidOperation("a universal progressive value has no formula");
    return formula->Get(level, base);
}

void UniversalProgressiveValue::Describe(Fields& fields) {
    FIELD(formula, Required());
    FIELDS(base);
}

void SimpleValueAsset::Describe(Fields& fields) { FIELDS(value); }

void RegisterNumbers(Types& types) {
    // This number precedes each amount in a save, so changing it would make existing saves
    // unreadable.
    types.Add<BigNumber>(20001);
    types.Add<CommonProgressiveValueAsset>();
    types.Add<CurrentLevelProgressiveValueAsset>();
    types.Add<SteppedProgressiveValueAsset>();
    types.Add<UniversalProgressiveFormulaAsset>();
    types.Add<UniversalProgressiveValueAsset>();
    types.Add<SimpleValueAsset>();
}

}  // namespace dawn

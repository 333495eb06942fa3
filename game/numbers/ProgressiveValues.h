#pragma once

#include <vector>

#include "engine/base/Enums.h"
#include "engine/content/Asset.h"
#include "game/numbers/BigNumber.h"

// Numbers that grow with a level: prices, hero stats, strengths of effects. Designers choose a kind of curve and its
// figures; whoever needs a value holds a ProgressiveValueAsset and asks it for a level.
namespace dawn {

class ProgressiveValueAsset : public Asset {
public:
    virtual BigNumber Get(int level) const = 0;
};

#define PROGRESSION_TYPES(X) X(Power, 0) X(Linear, 1)
NAMED_ENUM(ProgressionType, int32_t, PROGRESSION_TYPES)

// From this level on, each level changes the value by delta.
struct ProgressionInfo {
    int fromLevel = 1;
    float delta = 0;
    void Describe(Fields& fields);
};

// Multiplies by delta or adds it, once per level. The level at which a new delta starts is still reached with the
// one before.
struct CommonProgressiveValue {
    ProgressionType type = ProgressionType::Power;
    bool round = false;
    float baseValue = 0;
    std::vector<ProgressionInfo> table;

    BigNumber Get(int level) const;
    void Describe(Fields& fields);

    // Uses one delta for all levels, from `base`, the value of level 1.
    static BigNumber Get(BigNumber base, ProgressionType type, float delta, int level);
    static BigNumber Get(float base, ProgressionType type, float delta, int level, bool round);
    // Cuts to three digits; below a thousand to whole numbers.
    static BigNumber Round(BigNumber value);
};

// base + delta on every level divisible by `stepForLevel`, nothing on the others.
struct CurrentLevelProgressiveValue {
    bool round = false;
    float baseValue = 0;
    int stepForLevel = 1;
    std::vector<ProgressionInfo> table;

    BigNumber Get(int level) const;
    void Describe(Fields& fields);
};

// How a formula takes the level.
struct VariableSettings {
    int offset = 0;

    int Get(int level) const { return level + offset; }
    void Describe(Fields& fields);
};

// Growth that slows down towards a limit, with an extra factor every few levels:
// Base * (ModMin + ModAdd * (1 - X / LimX) ^ Pow) ^ (X - 1) * ModStep ^ Floor(X / Step)
struct SteppedProgressiveValue {
    float base = 0;
    float modMin = 0, modAdd = 0, limX = 0, pow = 0;
    float step = 0, modStep = 0;
    VariableSettings xSettings;
    bool round = false;

    BigNumber Get(int level) const;
    void Describe(Fields& fields);

    // To the nearest tenth below 10, whole number below 100, ten above; halves to the even neighbour.
    static BigNumber Round(BigNumber value);
};

// (BaseMod + ExpMod * Pow ^ (Level - 1) + AddMod * (Level - 1)) * Base, where each user brings a base of its own.
class UniversalProgressiveFormulaAsset : public Asset {
public:
    float baseMod = 0, expMod = 0, addMod = 0, pow = 0;
    bool round = false;

    BigNumber Get(int level, float base) const;
    void Describe(Fields& fields) override;
};

struct UniversalProgressiveValue {
    Handle<UniversalProgressiveFormulaAsset> formula;
    float base = 0;

    BigNumber Get(int level) const;
    void Describe(Fields& fields);
};

// A curve as an asset of its own.
template <class Curve>
class ProgressiveValueAssetOf : public ProgressiveValueAsset {
public:
    Curve data;

    BigNumber Get(int level) const override { return data.Get(level); }
    void Describe(Fields& fields) override { data.Describe(fields); }
};
class CommonProgressiveValueAsset : public ProgressiveValueAssetOf<CommonProgressiveValue> {};
class CurrentLevelProgressiveValueAsset : public ProgressiveValueAssetOf<CurrentLevelProgressiveValue> {};
class SteppedProgressiveValueAsset : public ProgressiveValueAssetOf<SteppedProgressiveValue> {};
class UniversalProgressiveValueAsset : public ProgressiveValueAssetOf<UniversalProgressiveValue> {};

// One amount, the same for every level.
class SimpleValueAsset : public Asset {
public:
    BigNumber value;

    BigNumber Get() const { return value; }
    void Describe(Fields& fields) override;
};

class Types;
void RegisterNumbers(Types& types);

}  // namespace dawn

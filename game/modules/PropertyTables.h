#pragma once

#include <vector>

#include "game/numbers/ProgressiveValues.h"
#include "game/resources/CurrencyInstance.h"

// What the levels of a module's property cost and yield, and how far the module lets it grow.
namespace dawn {

class ICostInfo : public Object {
public:
    // What it costs to reach that level.
    virtual SingleCurrencyInstance Get(int level) const = 0;
};

// Each row goes on from the level after the previous row's last, with a base value of its own. Beyond the last row, all
// levels are like its last one.
struct LevelRow {
    int toLevel = 1;
    float baseValue = 0, delta = 0;
    void Describe(Fields& fields);
};

class CostInfo : public ICostInfo {
public:
    struct ElementInfo : LevelRow {
        Currency resource = Currency::CenterResource1;
        void Describe(Fields& fields);
    };
    ProgressionType progressionType = ProgressionType::Power;
    bool round = false;
    std::vector<ElementInfo> table;

    // The price after the city has changed it; GetRaw gives the one before.
    SingleCurrencyInstance Get(int level) const override;
    SingleCurrencyInstance GetRaw(int level) const;
    void Describe(Fields& fields) override;
};

// Many properties share one curve, each with a base of its own.
class UniversalCostInfo : public ICostInfo {
public:
    struct ElementInfo {
        int toLevel = 1;
        Currency resource = Currency::CenterResource1;
        void Describe(Fields& fields);
    };
    std::vector<ElementInfo> table;  // the last entry holds for all further levels
    UniversalProgressiveValue progression;

    SingleCurrencyInstance Get(int level) const override;
    void Describe(Fields& fields) override;
};

struct LevelEffectInfo {
    ProgressionType progressionType = ProgressionType::Power;
    bool round = false;
    std::vector<LevelRow> table;

    BigNumber Get(int level) const;
    void Describe(Fields& fields);
};

// The levels of a property in tiers. The module must have grown enough for each.
struct LevelingInfo {
    struct ElementInfo {
        int tier = 1;         // its last level
        int moduleLevel = 1;  // from which the module allows it
        float effectMultiplier = 1;
        BigNumber bonus;  // on the effect, from its last level on
        void Describe(Fields& fields);
    };
    std::vector<ElementInfo> table;

    int MaxLevel() const { return table.back().tier; }
    int GetCap(int moduleLevel) const;
    int GetNextTier(int level) const;
    int GetNextTierDelta(int level) const;
    float GetLastEffectMultiplier(int level) const;
    BigNumber GetEffectBonus(int level) const;
    void Describe(Fields& fields);

private:
    const ElementInfo* LastTierReached(int level) const;
};

}  // namespace dawn

/*
 * Checks how level curves turn a level into a number and how they round it. Most tests build a
 * curve from chosen parameters and compare Get with fixed results, so a changed formula shows up
 * as a changed number. The last test loads curves from text through the global Types and Assets,
 * and gets two of the earlier results again by that path.
 */
#include "game/numbers/ProgressiveValues.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"

namespace dawn {

// A row of the table takes effect on the level after its own. In twoSegments level 5 is 100 + 4 *
// 10 = 140, and the step of 20 counts from level 6 on, so level 7 is 180.
TEST(ProgressiveValues, CommonCurveChangesOncePerLevel) {
    CommonProgressiveValue doubling{.baseValue = 10, .table = {{1, 2}}};
    CommonProgressiveValue lateDoubling{.baseValue = 10, .table = {{3, 2}}};
    CommonProgressiveValue twoSegments{ProgressionType::Linear, false, 100, {{1, 10}, {5, 20}}};
    struct Case {
        const CommonProgressiveValue& curve;
        int level;
        BigNumber value;
    };
    for (const Case& c : {
             Case{doubling, 1, 10},
             {doubling, 4, 80},
             {doubling, 0, 10},
             {lateDoubling, 3, 10},
             {lateDoubling, 4, 20},
             {twoSegments, 1, 100},
             {twoSegments, 5, 140},
             {twoSegments, 7, 180},
         }) {
        EXPECT_EQ(c.curve.Get(c.level), c.value) << "level " << c.level;
    }
}

// Digits are cut off, not rounded up: 5.678 becomes 5.67.
TEST(ProgressiveValues, CommonRoundingCutsToThreeDigits) {
    struct Case {
        BigNumber from, to;
    };
    for (const Case& c : {Case{{12.3456f, 1}, {12.3f, 1}},
                          {{5.678f, 1}, {5.67f, 1}},
                          {{345.67f, 1}, {345, 1}},
                          {{12.7f, 0}, {12, 0}}}) {
        EXPECT_TRUE(IsSameValue(CommonProgressiveValue::Round(c.from), c.to)) << c.from.base;
    }
    // At level 3 this is 10 * 1.5 * 1.5 = 22.5, of which 22 is left.
    EXPECT_EQ(CommonProgressiveValue::Get(10.0f, ProgressionType::Power, 1.5f, 3, true), 22);
}

// Unlike in the common curve, a row counts from its own level on: level 20 gives 5 + 5 = 10.
TEST(ProgressiveValues, CurrentLevelCurvePaysOnEveryTenthLevel) {
    CurrentLevelProgressiveValue curve{.baseValue = 5, .stepForLevel = 10, .table = {{1, 0}, {20, 5}}};
    for (auto [level, value] : {std::pair(10, 5), {11, 0}, {19, 0}, {20, 10}, {30, 10}}) {
        EXPECT_EQ(curve.Get(level), value) << "level " << level;
    }
}

// Level 5 has four factors of 1.1 and one of 2 for the step: 100 * 1.4641 * 2 = 292.82.
TEST(ProgressiveValues, SteppedCurve) {
    SteppedProgressiveValue curve{.base = 100, .modMin = 1.1f, .limX = 10, .pow = 1, .step = 5, .modStep = 2};
    EXPECT_EQ(curve.Get(1), 100);
    EXPECT_NEAR(curve.Get(5).AsFloat(), 292.82f, 1e-3);
    curve.round = true;
    EXPECT_EQ(curve.Get(5), 290);
}

TEST(ProgressiveValues, SteppedCurveHasAPriceBeyondItsLimit) {
    SteppedProgressiveValue curve{
        .base = 100, .modMin = 1, .modAdd = 0.5f, .limX = 10, .pow = 1.5f, .step = 5, .modStep = 1};
    EXPECT_EQ(curve.Get(12), 100);
}

// Two digits stay, and a half goes to the even neighbour: 12.5 to 12, but 135 to 140.
TEST(ProgressiveValues, SteppedRoundingKeepsTheGrade) {
    struct Case {
        float from, to;
    };
    for (auto [from, to] :
         {Case{4.37f, 4.4f}, {47.6f, 48}, {437, 440}, {9.97f, 10}, {999.7f, 1000}, {12.5f, 12}, {135, 140}}) {
        EXPECT_TRUE(IsSameValue(SteppedProgressiveValue::Round({from, 1}), {to, 1})) << from;
    }
}

// The linear formula gives base * (1 + 0.5 * (level - 1)), the other one base * (1 + 2^(level -
// 1)).
TEST(ProgressiveValues, UniversalFormulaScalesWithItsUsersBase) {
    UniversalProgressiveFormulaAsset linear, power;
    linear.baseMod = power.baseMod = power.expMod = 1;
    linear.addMod = 0.5f;
    power.pow = 2;
    UniversalProgressiveValue price{&linear, 10};
    EXPECT_EQ(price.Get(1), 10);
    EXPECT_EQ(price.Get(2), 15);
    EXPECT_EQ(power.Get(1, 10), 20);
    EXPECT_EQ(power.Get(2, 10), 30);
}

TEST(ProgressiveValues, AreChosenInContent) {
    Types::Get().Clear();
    RegisterNumbers(Types::Get());
    Frame frame;
    Assets& assets = Assets::Get();
    assets.AddText("prices.json5", R"({
        CommonProgressiveValueAsset: { HeroCost: { type: "Linear", baseValue: 100, table: [[1, 10], [5, 20]] } },
        UniversalProgressiveFormulaAsset: { Steady: { baseMod: 1, addMod: 0.5 } },
        UniversalProgressiveValueAsset: { DrillCost: { formula: "Steady", base: 10 } },
        SimpleValueAsset: { Plain: { value: 1500 }, Short: { value: "20aa" } },
    })");
    EXPECT_EQ(assets.Check(), std::vector<std::string>{});
    EXPECT_EQ(assets.Find<ProgressiveValueAsset>("HeroCost")->Get(7), 180);
    EXPECT_EQ(assets.Find<ProgressiveValueAsset>("DrillCost")->Get(2), 15);
    EXPECT_EQ(assets.Find<SimpleValueAsset>("Plain")->Get(), 1500);
    EXPECT_EQ(assets.Find<SimpleValueAsset>("Short")->Get(), BigNumber(20, 5));
    // A failed EXPECT does not leave the test, so the global registry is emptied in that case,
    // too.
    Types::Get().Clear();
}

}  // namespace dawn

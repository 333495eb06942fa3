/*
 * A road drawn only as far as 120 must still colour a place at 6010 when the plan repeats;
 * clearing the roads then proves that the colour was theirs.
 */
#include "engine/models/ground/PaintedGround.h"

#include <gtest/gtest.h>

namespace dawn {

TEST(PaintedGroundTest, ARoadThatRepeatsIsThereFarFromWhereItWasDrawn) {
    GroundPlan plan;
    plan.roads.push_back({.points = {{0, -40}, {0, 120}}, .width = 13});
    plan.repeats = 48;
    const Rect seen{-10, 6000, 20, 20};
    const Color road = PaintedGround(plan, {}, &seen).At({3, 6010});
    EXPECT_EQ(road, plan.At({3, 6010}));
    plan.roads.clear();
    EXPECT_NE(road, plan.At({3, 6010}));
}

}  // namespace dawn

/*
 * Checks ShareAt against a table of angles and points, in a rect twice as wide as it is high.
 */
#include "engine/canvas/GradientTint.h"

#include <gtest/gtest.h>

namespace dawn {

TEST(GradientTint, RunsWhereItsAngleLeads) {
    const Rect wide{-100, -50, 200, 100};
    // At 0 the share grows with y, from -50 to 50; at 90 it grows with x, from -100 to 100.
    const struct {
        float angle;
        bool ignoreRatio;
        Vector2 point;
        float share;
    } cases[] = {
        {0, true, {70, -50}, 0},   {0, true, {-70, 50}, 1},       {90, true, {-100, 20}, 0},
        {90, true, {100, -20}, 1}, {45, true, {-100, 50}, 0.5f},  // the other diagonal
        {45, true, {0, 0}, 0.5f},  {45, false, {0, 50}, 0.7236f},
    };
    for (const auto& [angle, ignoreRatio, point, share] : cases) {
        const GradientColors colors{.angle = angle, .ignoreRatio = ignoreRatio};
        EXPECT_NEAR(colors.ShareAt(wide, point), share, 1e-4f) << angle << " " << point.x << " " << point.y;
    }
}

}  // namespace dawn

#include "engine/base/Math.h"

#include <gtest/gtest.h>

namespace dawn {

TEST(Math, RotationsTurnAboutZThenXThenY) {
    Vector3 turned = Quaternion::Euler({90, 90, 0}) * Vector3{0, 0, 1};
    EXPECT_NEAR(turned.x, 0, 1e-5);
    EXPECT_NEAR(turned.y, -1, 1e-5);

    Vector3 angles = Quaternion::Euler({30, 200, 40}).EulerAngles();
    EXPECT_NEAR(angles.x, 30, 1e-2);
    EXPECT_NEAR(angles.y, 200, 1e-2);
    EXPECT_NEAR(angles.z, 40, 1e-2);
}

TEST(Math, LookRotationTurnsForwardToTheDirection) {
    for (Vector3 direction : {Vector3{1, 0, 0}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}, {-3, 2, 1}}) {
        Vector3 turned = Quaternion::LookRotation(direction) * Vector3{0, 0, 1};
        EXPECT_LT(Distance(turned, direction.Normalized()), 1e-4f) << direction.x << direction.y << direction.z;
    }
}

TEST(Math, SineIsRightInEveryQuarter) {
    for (float x = -20; x < 20; x += 0.37f) {
        EXPECT_NEAR(Sin(x), std::sin(x), 1e-6) << x;
        EXPECT_NEAR(Cos(x), std::cos(x), 1e-6) << x;
    }
}

TEST(Math, RoundsToWholeNumbersWithinTheRangeOfInt) {
    struct Case { double value; int32_t rounded, cut; };
    for (auto [value, rounded, cut] : {Case{2.5, 2, 2}, {3.5, 4, 3}, {-2.5, -2, -2}, {-1.7, -2, -1}, {3e9, INT32_MAX, INT32_MAX},
                                       {-INFINITY, INT32_MIN, INT32_MIN}, {NAN, 0, 0}}) {
        EXPECT_EQ(RoundToInt(value), rounded) << value;
        EXPECT_EQ(TruncateToInt(value), cut) << value;
    }
}

}  // namespace dawn

#include "engine/base/Math.h"

#include <gtest/gtest.h>

#include <limits>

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

TEST(Math, NumbersBecomeWholeWithoutLeavingTheRange) {
    EXPECT_EQ(RoundToInt(2.5), 2);
    EXPECT_EQ(RoundToInt(3.5), 4);
    EXPECT_EQ(RoundToInt(-1.5), -2);
    EXPECT_EQ(ToInt(-1.9), -1);
    EXPECT_EQ(FloorToInt(-1.1), -2);
    EXPECT_EQ(CeilToInt(1.1), 2);
    EXPECT_EQ(RoundToInt(2147483647.4), 2147483647);
    EXPECT_EQ(ToInt(3e9), 2147483647);
    EXPECT_EQ(ToInt(-3e9), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(ToLong(9.3e18), std::numeric_limits<int64_t>::max());
    EXPECT_EQ(ToLong(1e15f), 999999986991104);
    EXPECT_EQ(ToInt(INFINITY), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(ToInt(NAN), 0);
}

}  // namespace dawn

/*
 * Checks the noise functions at points where the result is known exactly, and then along a slanted
 * line for continuity, range and spread.
 */
#include "framework/core/Noise.h"

#include <gtest/gtest.h>

namespace dawn {

TEST(Noise, IsKnownOnWholeCoordinates) {
    // At a whole coordinate nothing is blended, so the result is a single table entry divided by
    // 255; negative coordinates must find an entry too.
    EXPECT_EQ(Noise(NoiseMethodType::Value, 1, {2}, 1), 137 / 255.0f);
    EXPECT_EQ(Noise(NoiseMethodType::Value, 1, {-1}, 1), 180 / 255.0f);
    for (int dimensions = 1; dimensions <= 3; ++dimensions) {
        EXPECT_EQ(Noise(NoiseMethodType::Perlin, dimensions, {3, -7, 260}, 1), 0) << dimensions;
    }
}

TEST(Noise, HasNoJumpsAndKeepsItsRange) {
    for (NoiseMethodType type : {NoiseMethodType::Value, NoiseMethodType::Perlin}) {
        for (int dimensions = 1; dimensions <= 3; ++dimensions) {
            float lowest = 1, highest = -1, last = 0;
            for (int i = 0; i < 5000; ++i) {
                float along = static_cast<float>(i) * 0.01f;
                // The line runs from 0 to 49.99 in steps of 0.01, and its third coordinate falls
                // from 5 to below zero, so cell borders are crossed on both sides of zero.
                float value = NoiseSum(type, dimensions, {along, along * 0.7f, 5 - along}, 1, 3, 2, 0.5f);
                // The first sample has no predecessor; last is still its initial 0.
                if (i > 0) EXPECT_NEAR(value, last, 0.1f);
                lowest = std::min(lowest, value);
                highest = std::max(highest, value);
                last = value;
            }
            EXPECT_GE(lowest, type == NoiseMethodType::Value ? 0 : -1);
            EXPECT_LE(highest, 1);
            // Without this, a constant result would pass the checks above.
            EXPECT_GT(highest - lowest, 0.3f);
        }
    }
}

}  // namespace dawn

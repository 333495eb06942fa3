/*
 * Pins the exact strings that the number, percent and colour helpers return, including zero,
 * negatives and values past the ends of the range.
 */
#include "framework/ui/UIHelper.h"

#include <gtest/gtest.h>

namespace dawn::UIHelper {

TEST(UIHelper, FormatsNumbers) {
    EXPECT_EQ(FormatNumber(1234567), "1,234,567");
    EXPECT_EQ(FormatNumber(0, true), "+0");
    EXPECT_EQ(FormatNumber(-5, true), "-5");
    EXPECT_EQ(FormatMultiplierFloat(1.2345, "0.##"), "×1.23");
    EXPECT_EQ(FormatRaiting(3), "#3");
}

TEST(UIHelper, FormatsPercents) {
    struct Case { float chance; const char* text; };
    // Halves go to the even neighbour: 12.5 gives 12, 37.5 gives 38 and 0.5 gives 0. Shares
    // outside 0 to 1 are clamped to the nearer end.
    for (auto [chance, text] : {Case{0.125f, "12%"}, {0.375f, "38%"}, {0.005f, "0%"}, {1.5f, "100%"}, {-1, "0%"}}) {
        EXPECT_EQ(AsIntPercent(chance), text) << chance;
    }
    EXPECT_EQ(AsIntPercent(150), "100%");
    EXPECT_EQ(AsIntPercent(-3), "0%");
    EXPECT_EQ(AsFloatPercent(1.5f, "0"), "100%");
    EXPECT_EQ(AsFloatPercent(0.1234f, "0.#"), "12.3%");
}

TEST(UIHelper, ColoursTexts) {
    EXPECT_EQ(Colorize("x", "#B9FF72"), "<color=#B9FF72>x</color>");
    EXPECT_EQ(Colorize("x", ""), "x");
    EXPECT_EQ(FormatColor("x", false), "<color=#F83D3D>x</color>");
}

}  // namespace dawn::UIHelper

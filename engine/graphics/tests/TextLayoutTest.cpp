#include "engine/graphics/TextLayout.h"

#include <gtest/gtest.h>

namespace dawn {

// The space at which a line ends takes no room: a label just as wide as its text keeps its letters.
TEST(TextLayoutTest, LinesKeepWithinTheirWidth) {
    const std::string text = "A bit of wire, a bit of luck. Hand pump: upgrade to level 3";
    for (float width = 250; width < 600; width += 1) {
        EXPECT_LE(TextLayout::Make(text, {.size = 34}, width).size.x, width + 0.01f);
    }
}

}  // namespace dawn

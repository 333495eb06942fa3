/*
 * Checks where lines break, how wide they count and how far Fit shrinks letters.
 */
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

TEST(TextLayoutTest, ANumberThatEndsATextHasCompany) {
    const TextLook look{.size = 34};
    // Just enough for the text without its number, so that the 3 goes over the limit.
    const float width = TextLayout::Make("upgrade to level", look, 0).size.x + 1;
    const TextLayout text = TextLayout::Make("upgrade to level 3", look, width);
    std::vector<std::string> lines;
    for (const auto& piece : text.pieces) lines.push_back(piece.text);
    // The space at the break stays in the first line's text, though the line's width leaves it
    // out.
    EXPECT_EQ(lines, (std::vector<std::string>{"upgrade to ", "level 3"}));
}

TEST(TextLayoutTest, LettersAreOnlyAsMuchSmallerAsTheyMustBe) {
    for (const char* text : {"Belfry", "27.8M", "Level 70"}) {
        for (const float share : {0.98f, 0.9f, 0.7f}) {
            const Vector2 whole = TextLayout::Make(text, {.size = 40}, 0).size;
            const TextLayout fitted = TextLayout::Fit(text, {.size = 40}, {whole.x * share, whole.y}, true);
            // For "Belfry" at 0.98 the cut word makes two lines, so the size first drops to 28.3.
            // Halving then climbs over 34.1 and 37.1 to 38.5 and stops there, as 39.3 fails.
            EXPECT_NEAR(fitted.pieces[0].size, 40 * share, 1.5f) << text;
            EXPECT_LE(fitted.size.y, whole.y);
        }
    }
}

}  // namespace dawn

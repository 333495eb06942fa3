/*
 * Checks the exact markup that text formatting and font tags produce.
 */
#include "framework/core/TextFormatter.h"

#include <gtest/gtest.h>

namespace dawn {

TEST(TextFormatter, ClosesSizeFirstAndColourLast) {
    TextFormatter all{
        .prefix = "(", .suffix = ")", .bold = true, .italic = true, .color = Color{1, 0, 0, 0.5f}, .size = 40};
    // Tags open as b, i, color, size but close as size, b, i, color; the alpha of 0.5 does not
    // appear in the colour.
    EXPECT_EQ(all.Format("x"), "<b><i><color=#FF0000><size=40>(x)</size></b></i></color>");
    EXPECT_EQ(TextFormatter{}.Format("x"), "x");
}

TEST(TextFormatter, NamesFontsAndRewritesMarks) {
    EXPECT_EQ((FontInfo{"Main", "Outline"}.OpenTag()), "<font=\"Main\" material=\"Outline\">");
    EXPECT_EQ((FontInfo{"Main", ""}.OpenTag()), "<font=\"Main\">");
    EXPECT_EQ((FontInfo{"", "Outline"}.OpenTag()), "");
    // A lone < that starts no tag stays as it is.
    EXPECT_EQ(FormatStyle("a <b>x</b> 1 < 2", "[", "]"), "a [b]x[/b] 1 < 2");
}

}  // namespace dawn

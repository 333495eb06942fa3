/*
 * Checks the text helpers, the regular expressions and the markup together. The text tests lean on
 * Cyrillic letters and an emoji, for which bytes, characters and UTF-16 units all give different
 * counts. The markup tests turn runs into one short string with Describe, so that style, order and
 * borders of the runs are compared at once.
 */
#include "engine/text/Text.h"

#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/text/Markup.h"
#include "engine/text/Regex.h"

namespace dawn {
namespace {

TEST(Text, LengthsAndCutsCountUtf16Units) {
    std::string text = "Ёж 🦔!";
    // Two letters, a blank, two units for the hedgehog and the exclamation mark make 6.
    EXPECT_EQ(TextLength(text), 6);
    EXPECT_EQ(Substring(text, 1, 2), "ж ");
    EXPECT_EQ(Substring(text, 0, 4), "Ёж ") << "half a hedgehog is none";
    EXPECT_EQ(Substring(text, 4), "!");
    EXPECT_EQ(Substring(text, 9), "");
}

TEST(Text, ConvertsToOtherEncodingsAndBack) {
    for (std::string text : {"", "abc", "Пустошь", "€ 🦔 \U0010FFFF"}) EXPECT_EQ(FromUtf16(ToUtf16(text)), text);
    EXPECT_EQ(ToUtf16("🦔"), u"\xD83E\xDD94");
    EXPECT_EQ(ToAscii("Ёж 🦔!"),
              "?? ?"
              "?!");
}

TEST(Text, BrokenBytesReadAsOneReplacementEach) {
    // A lone follower, a cut-off character, an overlong slash, a surrogate, one beyond the last character.
    for (std::string text : {"\x80", "\xD0", "\xC0\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80"}) {
        // The expected length is the number of bytes, as NextCharacter moves on by one byte after
        // each failure.
        EXPECT_EQ(ToUtf16(text), std::u16string(text.size(), u'\xFFFD')) << TextLength(text);
    }
    // Split so that the b is not read as one more hexadecimal digit of the escape.
    EXPECT_EQ(FromUtf16(u"a\xD83E"
                        u"b"),
              "a\uFFFDb");
}

TEST(Text, CaseChangesInLatinAndCyrillic) {
    EXPECT_EQ(ToUpper("dust, пыль, ёж, é"), "DUST, ПЫЛЬ, ЁЖ, É");
    EXPECT_EQ(ToLower("DUST, ПЫЛЬ, ЁЖ, É"), "dust, пыль, ёж, é");
}

TEST(Regex, CountsLettersNotBytes) {
    // These are 11 characters but 20 bytes, so a count of bytes would fail the limit; the next
    // text has 12 characters.
    EXPECT_TRUE(Matches("Привет, мир", "[а-яА-Я .,!?]{1,11}"));
    EXPECT_FALSE(Matches("Привет, мир!", "[а-яА-Я .,!?]{1,11}"));
    // A $ at the end of an expression would let a final line break pass, but anchoring the end
    // does not.
    EXPECT_FALSE(Matches("Hi\n", "[a-zA-Z]{1,20}"));
    EXPECT_FALSE(Matches("\xD0", ".*")) << "no text at all";
    EXPECT_THROW(Matches("a", "["), FormatError);
}

// Writes each run in brackets, its style first and in a fixed order. Sizes lose their decimals, a
// raise shows only as "up", and a material shows only beside a font.
std::string Describe(const std::vector<TextRun>& runs) {
    std::string all;
    for (const TextRun& run : runs) {
        all += "[";
        if (run.style.bold) all += "b ";
        if (run.style.italic) all += "i ";
        if (run.style.color) all += TextForm<Color>::Write(*run.style.color) + " ";
        if (run.style.size) all += std::to_string(static_cast<int>(*run.style.size)) + " ";
        if (run.style.raise != 0) all += "up ";
        if (!run.style.font.empty()) all += run.style.font + "/" + run.style.material + " ";
        all += run.sprite >= 0 ? "sprite " + std::to_string(run.sprite) : run.text;
        all += "]";
    }
    return all;
}

TEST(Markup, Parses) {
    struct Case {
        std::string text, runs;
    };
    // The cases cover tags that nest badly, a closing tag without an opening one, which
    // disappears, and a > outside a tag, which stays. In the last case nothing is a tag, so all
    // pieces gather in a single run.
    for (const Case& c : std::vector<Case>{
             {"plain", "[plain]"},
             {"<b>A<i>B</b>C</i>D", "[b A][b i B][i C][D]"},
             {"<b><i><color=#FF0000><size=40>x</size></b></i></color>y", "[b i #FF0000 40 x][y]"},
             {"<color=#FF0000>a<color=#00FF00>b</color>c</color>d", "[#FF0000 a][#00FF00 b][#FF0000 c][d]"},
             {"5<sprite=3>6", "[5][sprite 3][6]"},
             {"<voffset=0.12em>1</voffset></b>2", "[up 1][2]"},
             {"<font=\"Main Bold\" material=\"Outline\">x</font>", "[Main Bold/Outline x]"},
             {"1 < 2 <b>> 0</b> <3", "[1 < 2 ][b > 0][ <3]"},
             {"<c> <color=red> <sprite=x> <b\n>", "[<c> <color=red> <sprite=x> <b\n>]"},
         }) {
        EXPECT_EQ(Describe(ParseMarkup(c.text)), c.runs) << c.text;
    }
}

TEST(Markup, ForeignTextIsShownLetterForLetter) {
    // The name holds a size tag, the very tag that Literal writes, a closing tag for the bold
    // around it, and a lone < at its end. All of them must show, and the bold must last until the
    // real closing tag.
    std::string name = "<size=900><lt>Boss</b><";
    EXPECT_EQ(Describe(ParseMarkup("<b>" + Literal(name) + "</b>!")), "[b " + name + "][!]");
}

}  // namespace
}  // namespace dawn

/*
 * Pins down how values become text and how text becomes numbers again. Tables of cases run through
 * Format and ToText with patterns, then without, and at the end ParseFloat and ParseInt read
 * numbers back. Wrong patterns and placeholders have to raise FormatError, whereas unreadable
 * numbers just give nothing.
 */
#include "engine/text/Format.h"

#include <gtest/gtest.h>

#include <cfloat>
#include <cmath>

#include "engine/base/Enums.h"
#include "engine/base/Errors.h"

namespace dawn {
namespace {

#define ROADS(X) X(Closed, 0) X(Open, 1)
NAMED_ENUM(Road, int32_t, ROADS)

struct Truck {
    // Has only the form without a pattern, so it takes the last branch of FormatValue::Write.
    std::string ToString() const { return "truck"; }
};

TEST(Format, FillsInValuesOfEveryKind) {
    std::string name = "Olga";
    const char* nothing = nullptr;
    EXPECT_EQ(Format("{0}, {1} Entities", name, 5), "Olga, 5 Entities");
    EXPECT_EQ(Format("{1}{0}{1}", 'a', "-"), "-a-");
    // The null pointer is expected to add nothing, so the text ends right after "True".
    EXPECT_EQ(Format("{0} {1} {2}{3}", Road::Open, Truck(), true, nothing), "Open truck True");
    // Of the three braces at the end the first closes the value, and the other two make one brace.
    EXPECT_EQ(Format("{{{0:00}:{1:00}}}", 7, 5), "{07:05}");
    EXPECT_EQ(Format(Culture::Russian(), "{0:N2}%", 1234.5f), "1\u00a0234,50%");
    // Only one value is passed, so "{1}" asks for one that is not there.
    for (const char* wrong : {"{1}", "{", "}", "{0", "{x}", "{}"}) EXPECT_THROW(Format(wrong, 1), FormatError) << wrong;
}

TEST(Format, WritesNumbersByPattern) {
    struct Case {
        double value;
        const char* pattern;
        const char* text;
    };
    // Among the edges are a carry that adds a digit and a group (-999.5 to "-1,000"), a minus that
    // goes when only zero is left (-0.4 to "0"), a # that drops the zero after rounding (99.95 to
    // "100"), and 1e21, which is more than 64 bits hold.
    for (const Case& c : std::initializer_list<Case>{
             {9.876, "0.##", "9.88"},
             {0.125, "0.##", "0.13"},
             {2.5, "0", "3"},
             {-2.5, "0", "-3"},
             {-0.4, "0", "0"},
             {99.95, "0.#", "100"},
             {0.05, "0.#", "0.1"},
             {0.04, "0.00", "0.04"},
             {0, "#.#", ""},
             {0.5, "#.#", ".5"},
             {7, "00", "07"},
             {5, "0.##", "5"},
             {1234567, "N0", "1,234,567"},
             {-999.5, "N0", "-1,000"},
             {100, "N0", "100"},
             {1234.5, "F0", "1235"},
             {60, "F", "60.00"},
             {7, "D3", "007"},
             {1e21, "F1", "1000000000000000000000.0"},
             {0, "N0", "0"},
             {0.001, "F1", "0.0"},
             {INFINITY, "N0", "∞"},
             {20, "", "20"},
         }) {
        EXPECT_EQ(ToText(c.value, c.pattern), c.text) << c.value << " as " << c.pattern;
    }
    for (const char* wrong : {"0.0.0", "x", "N-1", "0%", "Q2"}) EXPECT_THROW(ToText(1, wrong), FormatError) << wrong;
}

TEST(Format, WithoutPatternANumberHasItsShortestText) {
    // A float must be written as a float: widened to double first, 0.1f would show as
    // 0.10000000149011612.
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(0.1), "0.1");
    EXPECT_EQ(ToText(16777216.0f), "16777216");
    EXPECT_EQ(ToText(-1.5e-7f), "-0.00000015");
    // The size of INT64_MIN does not fit int64_t, which is why FormatValue::Write negates in
    // uint64_t.
    EXPECT_EQ(ToText(INT64_MIN), "-9223372036854775808");
    EXPECT_EQ(ToText(UINT64_MAX, "N0"), "18,446,744,073,709,551,615");
    // uint8_t is not char, so it is written as a number and not as a letter.
    EXPECT_EQ(ToText(uint8_t{7}), "7");
}

TEST(Format, ReadsNumbersBack) {
    EXPECT_EQ(ParseFloat("1,50", Culture::Russian()), 1.5f);
    EXPECT_EQ(ParseFloat(" 1,234.5 "), 1234.5f);
    // The largest float has to survive the way through its own text without being taken for too
    // large.
    EXPECT_EQ(ParseFloat(ToText(FLT_MAX)), FLT_MAX);
    EXPECT_EQ(ParseInt("+7"), 7);
    EXPECT_EQ(ParseInt("-2147483648"), INT32_MIN);
    for (const char* wrong : {"", "1.5.2", "nan", "inf", "7 apples", "1e99", "+-1"}) {
        EXPECT_EQ(ParseFloat(wrong), std::nullopt) << wrong;
        EXPECT_EQ(ParseInt(wrong), std::nullopt) << wrong;
    }
    // One more than INT32_MAX: it has to be refused, not wrapped round to a negative number.
    EXPECT_EQ(ParseInt("2147483648"), std::nullopt);
}

}  // namespace
}  // namespace dawn

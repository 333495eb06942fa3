/*
 * Pins down the small helpers for lists, texts, numbers, vectors, rectangles and tables by worked
 * examples, most of all at their edges: empty input, ties, values out of range and shapes that
 * only just touch. The tests share no state and can run in any order. Many go through a table of
 * cases in a loop, where only the first case names its type and the others take it from there.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/base/Errors.h"
#include "framework/core/ArrayExtensions.h"
#include "framework/core/CsvTable.h"
#include "framework/core/MathHelper.h"
#include "framework/core/RectExtensions.h"
#include "framework/core/StringExtensions.h"

namespace dawn {

// An element that is not in the list, here 'x', leads to the first one in both directions.
TEST(Extensions, StepThroughAListInACircle) {
    const std::vector<char> list{'a', 'b', 'c'};
    struct Case {
        char current, next, previous;
    };
    for (auto [current, next, previous] : {Case{'a', 'b', 'c'}, {'c', 'a', 'b'}, {'x', 'a', 'a'}}) {
        EXPECT_EQ(NextOrFirst(list, current), next) << current;
        EXPECT_EQ(PreviousOrLast(list, current), previous) << current;
    }
    // The type comes from the 5 alone, and an empty list gives the zero value of that type.
    EXPECT_EQ(NextOrFirst({}, 5), 0);
}

// Each capital becomes an underscore and its small letter, except that the first letter of the
// name gets no underscore. Runs of capitals are not kept together, so "HTTP" falls apart into
// "h_t_t_p". An underscore already there stays as it is.
TEST(Extensions, NamesBecomeAnalyticsNames) {
    for (auto [name, converted] : {std::pair("ModuleLevel", "module_level"),
                                   {"HTTPTime", "h_t_t_p_time"},
                                   {"Already_lower", "already_lower"},
                                   {"", ""}}) {
        EXPECT_EQ(ConvertToUnderscore(name), converted);
    }
}

// With one side smaller than both others the result is the product of those two: {1, 2, 3} gives 2
// * 3, {3, 1, 2} gives 3 * 2. In {2, 2, 5} x and y tie for the smallest, and the result is x * y =
// 4, not 10.
TEST(Extensions, MeasureTheWidestSide) {
    for (auto [size, volume] : {std::pair(Vector3{1, 2, 3}, 6), {{3, 1, 2}, 6}, {{2, 3, 1}, 6}, {{2, 2, 5}, 4}}) {
        EXPECT_EQ(TwoDimensionFakeVolume(size), volume);
    }
    // 15 lies one and a half ranges from 0, so the result is 100 + 1.5 * 100: values outside the
    // first range are carried on, not clamped.
    EXPECT_EQ(Remap(15, 0, 10, 100, 200), 250);
}

// Of equal measures the first in the list wins, so 'b' comes before 'c', and the NaN at the end
// does not displace it. An empty list gives a default value instead of an error.
TEST(Extensions, PickTheSmallestAndTheNearest) {
    const std::vector<std::pair<char, float>> measured{{'a', 3}, {'b', 1}, {'c', 1}, {'d', NAN}};
    EXPECT_EQ(SelectMin(measured, [](auto& one) { return one.second; }).first, 'b');
    EXPECT_EQ(SelectMin(std::vector<int>(), [](int one) { return one; }), 0);
    // On the ground the places are 4, about 1.41 and 2 away from the origin. If the height of 900
    // counted, the second would be the farthest.
    const std::vector<Vector3> places{{4, 0, 0}, {1, 900, 1}, {0, 0, 2}};
    EXPECT_EQ(NearestToAgent2D(places, {}, [](Vector3 place) { return place; }), places[1]) << "whatever the heights";
}

// The text before is cut at the first separator and the text after at the last one, so "b" is in
// neither. Without a separator both give the whole text.
TEST(Extensions, CutTexts) {
    EXPECT_EQ(SubstringBefore("a.b.c", '.'), "a");
    EXPECT_EQ(SubstringAfter("a.b.c", '.'), "c");
    EXPECT_EQ(SubstringBefore("abc", '.'), "abc");
    EXPECT_EQ(SubstringAfter("abc", '.'), "abc");
    // Roman numbers run from 1 to 3999; outside that the text is empty. 1994 is written as M, CM,
    // XC and IV.
    for (auto [number, roman] :
         {std::pair(4, "IV"), {1994, "MCMXCIV"}, {3999, "MMMCMXCIX"}, {0, ""}, {-5, ""}, {4000, ""}}) {
        EXPECT_EQ(ToRoman(number), roman);
    }
}

TEST(Extensions, TextsTravelAsOtherBytes) {
    // This is UTF-16 with the low byte first: 61 00 for the a, 4F 04 for U+044F, and the surrogate
    // pair D83E DD94 for the last character. The length is given because the second byte is zero,
    // where a plain C string would end.
    const std::string bytes("a\0\x4F\x04\x3E\xD8\x94\xDD", 8);
    EXPECT_EQ(ToBytesArrayUnicode("aя🦔"), bytes);
    EXPECT_EQ(ToStringUnicode(bytes), "aя🦔");
    // Three bytes are one whole unit and half of another; the odd byte becomes the replacement
    // character.
    EXPECT_EQ(ToStringUnicode(bytes.substr(0, 3)), "a\uFFFD");
    // The second letter takes two bytes in UTF-8, and each of them becomes a question mark of its
    // own.
    EXPECT_EQ(ToStringASCII("aя"), "a??");
    // Numbers below ten get a leading zero, so the three texts are "09", "10" and "59". 60 is
    // already out of range.
    EXPECT_EQ(StringsFrom00To59(9) + StringsFrom00To59(10) + StringsFrom00To59(59), "091059");
    EXPECT_THROW(StringsFrom00To59(60), IndexError);
}

// A quarter turn takes z to x and leaves the height of 5 alone. The comparisons allow a small
// error, since the sine and cosine are not exact in floats.
TEST(Extensions, TurnAroundTheVertical) {
    EXPECT_LT((RotatedVectorAroundYAxis({0, 5, 1}, 90) - Vector3{1, 5, 0}).Length(), 1e-4);
    // The angle is random, so only what holds for every angle is checked. The first rotation
    // leaves the up axis in place, while the second turns the forward axis upright.
    EXPECT_NEAR((RandomRotationAroundY() * Vector3{0, 1, 0}).y, 1, 1e-4);
    EXPECT_NEAR((RandomRotationAroundYWithoutParentPrefabCorrect() * Vector3{0, 0, 1}).y, 1, 1e-4);
}

TEST(Extensions, CirclesOverlapWhenTheyDoMoreThanTouch) {
    EXPECT_FALSE(DistanceLessThanBothRadiuses(Vector3{0, 0, 0}, 1, {3, 7, 0}, 2));
    EXPECT_TRUE(DistanceLessThanBothRadiuses(Vector3{0, 0, 0}, 1, {3, 7, 0}, 2.1f));
    // Here the radii are not added, and the distance has to be below the larger one: 2 is not
    // below 2, but 1.9 is.
    EXPECT_FALSE(DistanceLessThanAnyRadius({0, 0}, 1, {0, 2}, 2));
    EXPECT_TRUE(DistanceLessThanAnyRadius({0, 0}, 1, {0, 1.9f}, 2));
}

// Both ends belong to the range, so 3 to 5 holds three numbers, and three rolls must give each of
// them once, in whatever order. After that a roll gives nothing. A range whose lower end is above
// its upper one is empty from the start.
TEST(Extensions, HandOutEachNumberOnce) {
    RandomMinMaxInclusive numbers(3, 5);
    std::set<int> seen;
    for (int i = 0; i < 3; ++i) seen.insert(numbers.RollNewRandom().value());
    EXPECT_EQ(seen, (std::set{3, 4, 5}));
    EXPECT_FALSE(numbers.RollNewRandom());
    EXPECT_FALSE(RandomMinMaxInclusive(5, 3).RollNewRandom());
}

// A Rect is written as x, y, width and height, so the page reaches from 10 to 110 across and from
// 20 to 70 down. Moving one edge keeps the opposite one: with the left edge at 30 the right one
// stays at 110, and the width becomes 80.
TEST(Extensions, ArrangeRectangles) {
    constexpr Rect page{10, 20, 100, 50};
    struct Case {
        const char* what;
        Rect given, expected;
    };
    // In the grids the last argument is an index counted from 0, row by row. Two cells of 40 fit
    // in a width of 100, so index 3 is the second cell of the second row, at 50, 30. A cell wider
    // than the page still gets a row to itself, which puts index 3 at 20 + 3 * 10 = 50.
    // SplitTableGrid is given the number of columns instead of a cell width: two columns are 50
    // wide each.
    for (auto& [what, given, expected] : {Case{"SetXMin", SetXMin(page, 30), {30, 20, 80, 50}},
                                          {"SetMax", SetMax(page, {20, 40}), {10, 20, 10, 20}},
                                          {"AddMin", AddMin(page, {5, 10}), {15, 30, 95, 40}},
                                          {"SetCenter", SetCenter(page, {0, 0}), {-50, -25, 100, 50}},
                                          {"MinWidth", MaxHeight(MinWidth(page, 120), 30), {10, 20, 120, 30}},
                                          {"VerticalPadding", VerticalPadding(page, 5, 10), {10, 25, 100, 35}},
                                          {"SplitVertical", SplitVertical(page, 1, 5), {10, 30, 100, 10}},
                                          {"Expand", Expand(page, 1, 2, 3, 4), {9, 17, 103, 57}},
                                          {"Padding", Padding(page, 10), {20, 30, 80, 30}},
                                          {"ExpandTo", ExpandTo(page, {0, 100}), {0, 20, 110, 80}},
                                          {"ExpandTo inside", ExpandTo(page, {50, 50}), page},
                                          {"AlignRight", AlignRight(page, 150), {-40, 20, 150, 50}},
                                          {"AlignRight clamped", AlignRight(page, 150, true), page},
                                          {"AlignCenter", AlignCenter(page, 20, 10), {50, 40, 20, 10}},
                                          {"Split", Split(page, 1, 4), {35, 20, 25, 50}},
                                          {"SplitGrid", SplitGrid(page, 40, 10, 3), {50, 30, 40, 10}},
                                          {"SplitGrid of wide cells", SplitGrid(page, 400, 10, 3), {10, 50, 400, 10}},
                                          {"SplitTableGrid", SplitTableGrid(page, 2, 10, 3), {60, 30, 50, 10}}}) {
        EXPECT_EQ(given, expected) << what;
    }
    // Each call cuts a strip off the rectangle it is given, so the second works on what the first
    // left, 70 wide. Asking for 500 of a height of 50 takes just the 50, and the rest ends with a
    // height of 0, not a negative one.
    Rect rest = page;
    EXPECT_EQ(TakeFromRight(rest, 30), (Rect{80, 20, 30, 50}));
    EXPECT_EQ(TakeFromBottom(rest, 500), (Rect{10, 20, 70, 50}));
    EXPECT_EQ(rest, (Rect{10, 20, 70, 0}));
}

// Every row comes out as long as the header: "left out" is a fourth cell and is dropped, and the
// short or blank lines are filled up with empty cells. Quotes keep the comma inside from splitting
// the cell but stay in its text. Lines may end in either \r\n or \n.
TEST(Extensions, ReadTables) {
    const CsvTable table = CsvTable::Parse("name,text,count\r\na,\"b,c\",d,left out\n\nx", ',');
    EXPECT_EQ(table.columns, (std::vector<std::string>{"name", "text", "count"}));
    EXPECT_EQ(table.rows, (std::vector<std::vector<std::string>>{{"a", "\"b,c\"", "d"}, {"", "", ""}, {"x", "", ""}}));
    // A text without a header and a header that names a column twice are both errors of form; a
    // file that is not there has an error of its own.
    EXPECT_THROW(CsvTable::Parse("", ','), FormatError);
    EXPECT_THROW(CsvTable::Parse("a,a", ','), FormatError);
    EXPECT_THROW(CsvTable::FromFile("/no/such/table.csv", ','), FileNotFound);
}

}  // namespace dawn

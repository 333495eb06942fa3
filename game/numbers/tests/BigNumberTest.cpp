/*
 * Pins down the arithmetic, texts and saved bytes of BigNumber, often to the last bit of the
 * float. Many inputs are built with the two-value constructor, which keeps them unnormalised, so
 * that the code under test has to do the normalising. Results are compared in two ways: by worth,
 * with ==, or field by field, with ExpectExactly and IsSameValue. The last test also needs the
 * type registry and a version service, which it sets up itself.
 */
#include "framework/core/TypeAlias.h"
#include "game/numbers/BigNumber.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "framework/core/SaveStream.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/core/VersionsController.h"
#include "game/numbers/ProgressiveValues.h"

namespace dawn {

namespace {

constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr float nan = std::numeric_limits<float>::quiet_NaN();

// Expects exactly this number, to the last bit.
void ExpectExactly(BigNumber result, float base, int32_t grade, const char* what) {
    // The fields are compared one by one because == normalises first and would accept 1000 at
    // grade 0 for 1 at grade 1. NaN can't be expected this way, as it equals nothing.
    EXPECT_EQ(result.base, base) << what;
    EXPECT_EQ(result.grade, grade) << what;
}

}  // namespace

TEST(BigNumber, NormalisesToTheLastBit) {
    struct Case {
        BigNumber from, to;
    };
    // The odd decimals are what float arithmetic yields. 999999.6 is shifted to 999.9996 and then
    // rounded up to 1000.00006, still at grade 1; the next case shows that another call makes it 1
    // at grade 2. Zero loses even the highest grade at once, and infinity keeps its own.
    for (const Case& c : {
             Case{{1000, 0}, {1, 1}},
             {{999999, 0}, {999.999f, 1}},
             {{999999.6f, 0}, {1000.00006f, 1}},
             {{1000.00006f, 1}, {1, 2}},
             {{1234.5678f, 0}, {1.235f, 1}},
             {{999.99f, 0}, {999.99f, 0}},
             {{0.5f, 2}, {499.99997f, 1}},
             {{0.0004f, 1}, {0.39999998f, 0}},
             {{-1500, 0}, {-1.5000001f, 1}},
             {{5, -3}, {5, -3}},
             {{0, 7}, {0, 0}},
             {{0, INT32_MAX}, {0, 0}},
             {{infinity, 2}, {infinity, 2}},
             {{-infinity, 2}, {-infinity, 2}},
         }) {
        ExpectExactly(c.from.CorrectGrade(), c.to.base, c.to.grade, std::to_string(c.from.base).c_str());
    }
    // NaN fails every comparison in CorrectGrade, so it passes through unscaled.
    EXPECT_TRUE(std::isnan(BigNumber(nan, 4).CorrectGrade().base));
}

TEST(BigNumber, Calculates) {
    ExpectExactly(BigNumber(1, 3) + 1, 1, 3, "three grades below is dropped");
    // Neither number can take the route for whole numbers here, as grade 2 is outside it; the 1 is
    // scaled by 0.001 twice.
    ExpectExactly(BigNumber(1, 2) + 1, 1.000001f, 2, "two grades below still counts");
    ExpectExactly(1 + BigNumber(1, 2), 1.000001f, 2, "in any order");
    ExpectExactly(BigNumber(1, 2) - BigNumber(1, 2), 0, 0, "nothing left");
    ExpectExactly(BigNumber(600, 0) + 600, 1.2f, 1, "sum grows a grade");
    ExpectExactly(BigNumber(2, 1) * BigNumber(600, 2), 1.2f, 4, "product");
    ExpectExactly(BigNumber(6, 3) / BigNumber(2, 1), 3, 2, "quotient");
    ExpectExactly(BigNumber(6, 0) / BigNumber(2, 2), 3e-6f, 0, "small by large");
    ExpectExactly(BigNumber(-5) / 0, -infinity, 0, "by zero");
    // 500 * 4 is 2000, which shifts to 2, but the grade is already at its end and stays there.
    ExpectExactly(BigNumber(500, INT32_MAX) * 4, 2, INT32_MAX, "the last grade");
}

TEST(BigNumber, SumsOfWholeNumbersAreWhole) {
    // Up to 200 every number is tried, after that steps of about half a percent keep the loop
    // short. With b = a - 1 nearly everything cancels, which is where a float error would show
    // most.
    for (int a = 1; a < 1'000'000; a += 1 + a / 200) {
        for (const int b : {1, 7, 900, 1001, 49'999, a / 3, a - 1}) {
            ASSERT_TRUE(IsSameValue(BigNumber(a) - b, a - b)) << a << " - " << b;
            // Sums from a million on are left out: at grade 2 three decimals stand for thousands,
            // so single pieces have no place there.
            ASSERT_TRUE(a + b >= 1'000'000 || IsSameValue(BigNumber(a) + b, a + b)) << a << " + " << b;
        }
    }
    EXPECT_EQ(BigNumber(1.1f, 1) - 900, 200) << "as content writes it";
    BigNumber counted;
    // Any small error would pile up over 30,000 additions, and the count also crosses from grade 0
    // to grade 1 on its way.
    for (int i = 0; i < 30'000; ++i) counted += 1;
    EXPECT_EQ(counted, 30'000);
    // 0.25 is no whole number, so both steps are done in floats and the result is only near
    // 200.25.
    EXPECT_NEAR((BigNumber(1100) + 0.25f - 900).AsFloat(), 200.25f, 0.001f) << "parts of a piece stay";
}

TEST(BigNumber, WhatOlderVersionsSummedUpIsWholeAgain) {
    // Each pair is the stored amount and what loading must make of it. 1.1999995 at grade 1 is
    // 1199.9995, only 0.0005 off where 0.012 is allowed, so it becomes 1200. 199.5 and 1200.5 are
    // real fractions and stay; 0.002 rounds to 0 and -0.001 is negative, so neither is touched.
    const std::pair<BigNumber, BigNumber> cases[] = {
        {{199.99998f, 0}, 200}, {{200.0002f, 0}, 200}, {{1.1999995f, 1}, 1200},      {{999.9999f, 0}, 1000},
        {199.5f, 199.5f},       {0.002f, 0.002f},      {{1.2005f, 1}, {1.2005f, 1}}, {-0.001f, -0.001f},
    };
    for (auto [number, loaded] : cases) {
        // Version 3300 lies before 3400, from which on loading no longer repairs. Reading puts its
        // result into the same `number` that was written.
        const std::string bytes = SaveStream::Write(3300, [&](SaveStream& s) { s(number); });
        SaveStream::Read(bytes, 3300, [&](SaveStream& s) { s(number); });
        ExpectExactly(number, loaded.base, loaded.grade, "loaded");
    }
}

TEST(BigNumber, ComparesWhatNumbersAreWorth) {
    EXPECT_GT(BigNumber(5, 1), 900);
    // The base of -900 is far lower than that of -5K, so this fails if the grades of negative
    // numbers aren't compared in reverse.
    EXPECT_LT(BigNumber(-5, 1), BigNumber(-900, 0));
    EXPECT_GT(BigNumber(-5, 1), BigNumber(-6, 1));
    EXPECT_LT(BigNumber(0.5f, 1), 500);  // what it normalises to is 499.99997
    EXPECT_EQ(BigNumber(2000, 0), BigNumber(2, 1));
    EXPECT_LT(BigNumber(nan, 0), BigNumber(-5, 1));
    EXPECT_EQ(BigNumber(nan, 0), BigNumber(nan, 0));
    // Equal in worth, but not the same pair of fields.
    EXPECT_FALSE(IsSameValue(BigNumber(2000, 0), BigNumber(2, 1)));
}

TEST(BigNumber, BecomesPlainNumbers) {
    struct Case {
        BigNumber number;
        int32_t asInt;
    };
    // MaxInt counts as 2.147 at grade 3 once normalised. 2.148B is above it and gives 0, while
    // MaxInt itself is not above itself and is converted. Infinity keeps its grade and grades are
    // compared first: at grade 0 it stands below MaxInt and is converted, at grade 3 it stands
    // above and gives 0. -1.5 and 2.5 show halves going to the even neighbour.
    for (const Case& c : {
             Case{{2.147f, 3}, 2147000064},
             {{2.148f, 3}, 0},
             {BigNumber::MaxInt, INT32_MAX},
             {-1.5f, -2},
             {2.5f, 2},
             {{-9, 5}, INT32_MIN},
             {{infinity, 0}, INT32_MIN},
             {{infinity, 3}, 0},
         }) {
        EXPECT_EQ(c.number.AsInt(), c.asInt) << c.number.base << " " << c.number.grade;
    }
    EXPECT_EQ(BigNumber(-1.9f).AsLong(), -1);
    EXPECT_EQ(BigNumber(4, 3).AsLong(), 4'000'000'000);
    EXPECT_EQ(BigNumber(infinity, 0).AsLong(), INT64_MIN);
    // 1000^99 is beyond a float, so without the check for zero this would be NaN.
    EXPECT_EQ(BigNumber(0, 99).AsFloat(), 0);
}

TEST(BigNumber, NamesItsGrades) {
    // The grades stand at the edges of the scheme: 5 and 30 are the ends of the doubled letters,
    // 31 and 56 those of the row of A, and 706 = 5 + 26 * 26 + 25 is the last pair.
    for (auto [grade, name] : {std::pair(0, ""),
                               {1, "K"},
                               {2, "M"},
                               {3, "B"},
                               {4, "T"},
                               {5, "aa"},
                               {30, "zz"},
                               {31, "Aa"},
                               {56, "Az"},
                               {57, "Ba"},
                               {706, "Zz"},
                               {707, "ZZ"},
                               {5000, "ZZ"}}) {
        EXPECT_EQ(BigNumber(1, grade).ShortGrade(), name) << grade;
    }
}

TEST(BigNumber, ContentWritesItAsOneWord) {
    struct Case {
        const char* text;
        BigNumber number;
    };
    for (const Case& c : {Case{"1500", 1500},
                          {"1.5K", {1.5f, 1}},
                          {"-2.25", -2.25},
                          {"20aa", {20, 5}},
                          {"0.5M", {0.5f, 2}},
                          {"7Ba", {7, 57}},
                          {"1ZZ", {1, 707}}}) {
        BigNumber read;
        ASSERT_TRUE(TextForm<BigNumber>::Read(c.text, read)) << c.text;
        // Compared by worth, because the expected numbers are written unnormalised: "0.5M" is read
        // as 499.99997 at grade 1.
        EXPECT_EQ(read, c.number) << c.text;
        BigNumber again;
        EXPECT_TRUE(TextForm<BigNumber>::Read(TextForm<BigNumber>::Write(read), again)) << c.text;
        // Writing and reading again must give the same bits, even for a base such as 499.99997.
        EXPECT_TRUE(IsSameValue(again, read)) << c.text;
    }
    BigNumber number;
    // "K" has no number, "nan" is parsed but isn't finite, and the others leave a rest that is no
    // suffix: small k, a comma, a mixed pair of small letters, or a space before the K.
    for (const char* text : {"", "K", "many", "1.5k", "1,5", "5ab", "nan", "1.5 K"}) {
        EXPECT_FALSE(TextForm<BigNumber>::Read(text, number)) << text;
    }
}

TEST(BigNumber, ReadsShortly) {
    struct Case {
        BigNumber number;
        const char *text, *stat;
    };
    // The two texts differ below grade 1, where stats drop the fraction, and from 10K to just
    // under 100K, which stats write out. 999.5K rounds to a thousand thousands and moves on to
    // "1M" in both.
    for (const Case& c : {
             Case{{0, 0}, "0", "0"},
             {{5.5f, 0}, "5.5", "6"},
             {{12.4f, 0}, "12.4", "12"},
             {{999, 0}, "999", "999"},
             {{1.5f, 1}, "1,500", "1,500"},
             {{9.999f, 1}, "9,999", "9,999"},
             {{10, 1}, "10K", "10,000"},
             {{12.34f, 1}, "12.3K", "12,340"},
             {{99, 1}, "99K", "99,000"},
             {{100, 1}, "100K", "100K"},
             {{999.5f, 1}, "1M", "1M"},
             {{1.5f, 2}, "1.5M", "1.5M"},
             {{-1.25f, 3}, "-1.25B", "-1.25B"},
             {{250, 5}, "250aa", "250aa"},
             {{1, 707}, "1ZZ", "1ZZ"},
         }) {
        EXPECT_EQ(c.number.ToString(), c.text);
        EXPECT_EQ(c.number.ToStatFormat(), c.stat);
    }
}

TEST(BigNumber, ShowsChangesWithTheirSign) {
    EXPECT_EQ(UIHelper::FormatNumberDelta(12300), "+12.3K");
    // Zero counts as a gain and gets a plus.
    EXPECT_EQ(UIHelper::FormatNumberDelta(0), "+0");
    EXPECT_EQ(UIHelper::FormatNumberDelta(-12300), "-12.3K");
    EXPECT_EQ(UIHelper::FormatNumberAbs(-12300), "12.3K");
}

TEST(BigNumber, HasAFormForSpreadsheets) {
    EXPECT_EQ(BigNumber(1.5f, 2).ToEFormat(), "1,50E+6");
    EXPECT_EQ(BigNumber(7, 0).ToEFormat(), "7,00");

    struct Case {
        const char* text;
        float base;
        int32_t grade;
    };
    // An exponent that three doesn't divide moves its remainder into the base, so 1.5E+7 is 15 at
    // grade 2. A text without an exponent stays at grade 0, even above 1000.
    for (auto [text, base, grade] :
         {Case{"1,5E+7", 15, 2}, {"1,50E+6", 1.5f, 2}, {"1234,5", 1234.5f, 0}, {"5E-3", 5, -1}}) {
        ExpectExactly(BigNumber::FromEFormat(text), base, grade, text);
    }
    // The base is multiplied by a tenth here, which a float can't hold exactly, so only closeness
    // is asked for.
    EXPECT_FLOAT_EQ(BigNumber::FromEFormat("1E-4").AsFloat(), 1e-4f);
    for (const char* text : {"1,5e+7", "1E", "E5", "1E2E3", "oneE2", "1E2,5", ""}) {
        EXPECT_THROW(BigNumber::FromEFormat(text), FormatError) << text;
    }
}

// Holds nothing but the amount, so the amount's bytes are the last ones of the save.
struct Purse : Object, IBinarySerializable {
    BigNumber amount;
    void Save(SaveStream& s) override { s.Object(amount); }
};

TEST(BigNumber, IsSavedInEightBytesAfterItsAlias) {
    // The registry is shared by the whole process; it is emptied before and after, so types don't
    // carry over between tests.
    Types::Get().Clear();
    RegisterNumbers(Types::Get());
    Types::Get().Add<Purse>(20000, "TestComponent");
    Lifetime life;
    VersionsController versions("0.26.3");
    ServicesRegistry::Register(life, versions);

    Purse purse;
    purse.amount = {1.5f, 1};
    const auto saved = SaveStream::GetBytes({&purse});
    // The alias 20001 is 0x4E21, low byte first, in two bytes. Then come the float 1.5, which is
    // 0x3FC00000, and the grade 1, four bytes each.
    const std::vector<uint8_t> expected{0x21, 0x4E, 0, 0, 0xC0, 0x3F, 1, 0, 0, 0};
    EXPECT_EQ(std::vector<uint8_t>(saved.end() - 10, saved.end()), expected);
    // NaN is written as it is; the repair to 1 happens on loading, and the grade 3 survives.
    purse.amount = {nan, 3};
    auto [loaded] = SaveStream::LoadFromBytes<Purse>(SaveStream::GetBytes({&purse}));
    ExpectExactly(loaded->amount, 1, 3, "a damaged amount");
    Types::Get().Clear();
}

}  // namespace dawn

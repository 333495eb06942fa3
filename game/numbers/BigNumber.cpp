/*
 * Calculates with amounts held as a float base and a power of 1000, and turns them into text or
 * saves and back. Sums, products and quotients work on the raw pairs and pass the result through
 * CorrectGrade, which shifts the base by thousands into its usual range; comparing normalises both
 * sides first. Whole numbers below a million take a route of their own in sums, so that counted
 * things stay exact. ShortGrade writes the letters of a grade and ParseShortGrade reads them, so
 * the two must change together.
 */
#include "game/numbers/BigNumber.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>

#include "engine/base/Errors.h"
#include "engine/base/Math.h"
#include "engine/text/Format.h"
#include "framework/core/SaveStream.h"
#include "framework/localization/UnitWords.h"

namespace dawn {

namespace {

constexpr float Max = 1000, Min = 1;
constexpr float GradesStep = 0.001f;

// Grades are added in 64 bits and then held at the int32 ends, so one more than INT32_MAX stays
// INT32_MAX instead of overflowing.
int32_t LimitedGrade(int64_t grade) { return static_cast<int32_t>(std::clamp<int64_t>(grade, INT32_MIN, INT32_MAX)); }
int64_t GradeDifference(BigNumber a, BigNumber b) { return int64_t{a.grade} - b.grade; }

// The whole number below a million that it stands for. Thousandths have no exact form: 1,100 is a hair beside 1.1K.
std::optional<double> AsWhole(BigNumber number) {
    if (number.grade != 0 && number.grade != 1) return std::nullopt;
    // The tolerance is relative, about 2.4e-7 of the whole number: 1.1f at grade 1 is 1100.00002
    // and passes for 1100. At 0 it shrinks to nothing, so 0.0001 isn't taken for 0. NaN and
    // infinity fail the test against a million.
    constexpr double Hair = 2 * std::numeric_limits<float>::epsilon(), Million = 1e6;
    const double value = double{number.base} * (number.grade == 1 ? 1000 : 1), whole = std::round(value);
    const bool isWhole = std::abs(whole) < Million && std::abs(value - whole) <= std::abs(whole) * Hair;
    return isWhole ? std::optional(whole) : std::nullopt;
}

// Expects the number of the higher or equal grade first. Two whole numbers are added as doubles,
// so 1.1K - 900 is 200 without the float error of 1.1 - 0.9. Otherwise the smaller base is scaled
// to the bigger grade: 1K + 0.5 is 1 + 0.5 * 0.001 at grade 1.
BigNumber Add(BigNumber bigger, BigNumber smaller) {
    if (const auto a = AsWhole(bigger)) {
        if (const auto b = AsWhole(smaller)) return *a + *b;
    }
    // Stays 0 when the grades are three or more apart, which drops the smaller number.
    float multiplier = 0;
    switch (GradeDifference(bigger, smaller)) {
        case 0: multiplier = 1; break;
        case 1: multiplier = GradesStep; break;
        case 2: multiplier = GradesStep * GradesStep; break;
    }
    return BigNumber(bigger.base + smaller.base * multiplier, bigger.grade).CorrectGrade();
}

// Grades 1 to 4 have a letter of their own; the others count through pairs: aa bb ... zz, Aa Ab ... Zz.
constexpr std::string_view FirstGrades = "KMBT";
// Pairs fill 27 rows of 26, one of doubled small letters and one for each capital. They name
// grades 5 to 706, and 707 is the first without a pair of its own.
constexpr int FirstPair = 5, Letters = 26, GradeZZ = FirstPair + 27 * Letters;

std::optional<int32_t> ParseShortGrade(std::string_view text) {
    if (text.empty()) return 0;
    // Has to come before the check of the second letter, which refuses capitals.
    if (text == "ZZ") return GradeZZ;
    if (text.size() == 1) {
        size_t index = FirstGrades.find(text[0]);
        return index == text.npos ? std::nullopt : std::optional<int32_t>(index + 1);
    }
    if (text.size() != 2 || text[1] < 'a' || text[1] > 'z') return std::nullopt;
    int second = text[1] - 'a';
    if (text[0] == text[1]) return FirstPair + second;
    if (text[0] < 'A' || text[0] > 'Z') return std::nullopt;
    // Doubled letters are row 0, so capitals start at row 1: "Ba" is 5 + 2 * 26 + 0 = 57.
    return FirstPair + (text[0] - 'A' + 1) * Letters + second;
}

// The base with its suffix, in three digits or a little more.
std::string Shortened(BigNumber number) {
    float size = std::abs(number.base);
    // Rounding would show 999.5K as "1,000K"; it becomes "1M". The new base is 1 or -1, so this
    // calls itself once at most.
    if (number.grade > 0 && std::round(size) == Max)  // a thousand thousands are a million
        return Shortened({std::copysign(1.0f, number.base), number.grade + 1});
    return ToText(number.base,
                  size < 10    ? "0.##"
                  : size < 100 ? "0.#"
                               : "N0",
                  UnitWords::Numbers()) +
           number.ShortGrade();
}

}  // namespace

BigNumber BigNumber::CorrectGrade() const {
    // Infinity times 0.001 is still infinity, so the loop below would never end.
    if (std::isinf(base)) return *this;
    // Zero never reaches 1 however often it is scaled, and would walk down through all its grades.
    if (base == 0) return Zero;
    BigNumber result = *this;
    if (std::abs(base) >= Max) {
        do {
            result.base *= GradesStep;
            result.grade = LimitedGrade(int64_t{result.grade} + 1);
        } while (std::abs(result.base) >= Max);
        // Rounds to three decimals only after a shift upwards: 1234.5678 becomes 1.2345678, then
        // 1235 thousandths, so 1.235.
        result.base = static_cast<float>(RoundToInt(result.base * 1000)) * GradesStep;
    } else {
        // Stops at grade 0, where amounts below 1 stay fractions; negative grades are never raised
        // here. Nothing is rounded on this way: 0.5 at grade 2 becomes 499.99997 at grade 1.
        while (result.grade > 0 && std::abs(result.base) < Min) {
            result.base /= GradesStep;
            --result.grade;
        }
    }
    return result;
}

bool BigNumber::IsFinite() const { return std::isfinite(base); }

BigNumber operator+(BigNumber a, BigNumber b) { return b.grade < a.grade ? Add(a, b) : Add(b, a); }

BigNumber operator*(BigNumber a, BigNumber b) {
    return BigNumber(a.base * b.base, LimitedGrade(int64_t{a.grade} + b.grade)).CorrectGrade();
}

BigNumber operator/(BigNumber a, BigNumber b) {
    int64_t grade = GradeDifference(a, b);
    // The quotient stays at grade 0 and its base takes the scaling: 6 / 2M is 6 / 1000^2 / 2 =
    // 0.000003.
    if (grade < 0) return BigNumber(a.base / Pow(1000, static_cast<float>(-grade)) / b.base, 0).CorrectGrade();
    return BigNumber(a.base / b.base, LimitedGrade(grade)).CorrectGrade();
}

std::weak_ordering operator<=>(BigNumber a, BigNumber b) {
    a = a.CorrectGrade();
    b = b.CorrectGrade();
    // "Is a number" is compared as false or true, so NaN comes out less than any number and
    // equivalent to another NaN.
    if (std::isnan(a.base) || std::isnan(b.base)) return !std::isnan(a.base) <=> !std::isnan(b.base);
    if (auto sign = (a.base >= 0) <=> (b.base >= 0); sign != 0) return sign;
    // Among negative numbers the higher grade is the lesser one, so the order is turned round: -5K
    // is below -900.
    if (auto grade = a.grade <=> b.grade; grade != 0) return a.base < 0 ? 0 <=> grade : grade;
    return a.base < b.base   ? std::weak_ordering::less
           : a.base > b.base ? std::weak_ordering::greater
                             : std::weak_ordering::equivalent;
}

// Zero is answered first, because at a high grade the power overflows to infinity and 0 times
// infinity is NaN.
float BigNumber::AsFloat() const { return base == 0 ? 0 : base * Pow(1000, static_cast<float>(grade)); }

int32_t BigNumber::AsInt() const { return *this > MaxInt ? 0 : RoundToInt(AsFloat()); }
int64_t BigNumber::AsLong() const { return ToLong(AsFloat()); }

std::string BigNumber::ToString() const {
    return grade == 1 && std::abs(base) < 10 ? ToText(base * 1000, "N0", UnitWords::Numbers()) : Shortened(*this);
}

std::string BigNumber::ToStatFormat() const {
    if (grade == 0) return ToText(base, "N0", UnitWords::Numbers());
    if (grade == 1 && std::abs(base) < 100) return ToText(base * 1000, "N0", UnitWords::Numbers());
    return Shortened(*this);
}

std::string BigNumber::ToEFormat() const {
    std::string text = ToText(base, "0.00", Culture::Russian());
    // Widened before the multiplication, since three times a large int32 grade doesn't fit an
    // int32.
    return grade == 0 ? text : Format("{0}E+{1}", text, int64_t{grade} * 3);
}

BigNumber BigNumber::FromEFormat(std::string_view text) {
    auto parse = [](std::string_view part) {
        std::optional<float> number = ParseFloat(part, Culture::Russian());
        if (!number) throw FormatError("not a number: " + std::string(part));
        return *number;
    };
    if (text.find_first_of("eE") == text.npos) return {parse(text), 0};

    // Only a capital E separates the exponent. A small one passes the check above, finds no mark
    // here, and so ends in the exception for an empty exponent.
    size_t mark = text.find('E');
    std::string_view exponentText = mark == text.npos ? "" : text.substr(mark + 1);
    if (mark == 0 || exponentText.empty() || exponentText.find('E') != text.npos) {
        throw FormatError("Invalid input format.");
    }
    std::optional<int> exponent = ParseInt(exponentText);
    if (!exponent) throw FormatError("not a whole number: " + std::string(exponentText));
    float base = parse(text.substr(0, mark));
    // The remainder goes into the base and keeps the exponent's sign: "1,5E+7" is 1.5 * 10 at
    // grade 2, "1E-4" is 1 * 0.1 at grade -1. The result isn't normalised.
    if (*exponent % 3 != 0) base *= Pow(10, static_cast<float>(*exponent % 3));
    return {base, *exponent / 3};
}

std::string BigNumber::ShortGrade() const {
    if (grade <= 0) return "";
    if (grade < FirstPair) return {FirstGrades[grade - 1]};
    if (grade >= GradeZZ) return "ZZ";
    // Grade 57 is 52 past the first pair: row 2, letter 0, hence "Ba".
    int row = (grade - FirstPair) / Letters;
    char second = static_cast<char>('a' + (grade - FirstPair) % Letters);
    return {row == 0 ? second : static_cast<char>('A' + row - 1), second};
}

BigNumber WholePieces(BigNumber amount) { return amount.grade == 0 ? BigNumber(std::trunc(amount.base), 0) : amount; }

void BigNumber::Save(SaveStream& s) {
    s(base, grade);
    if (!s.IsLoading()) return;
    // A damaged base is replaced by 1 while the grade stays as loaded.
    if (!IsFinite()) base = 1;
    if (s.Since(3400) || (grade != 0 && grade != 1)) return;
    // Sums of older versions strayed a little from whole numbers, the larger the more: 199.99998 gems are 200.
    const double value = AsFloat(), whole = std::round(value);
    // The tolerance is 0.005 up to 500 and a hundred-thousandth of the number above: 1200.5 is 0.5
    // off where 0.012 is allowed, and stays. Negative amounts and those that round to 0 are left
    // alone. Assigning the whole number also normalises it, so 999.9999 becomes 1 at grade 1.
    if (whole >= 1 && std::abs(value - whole) < std::max(0.005, whole * 1e-5)) *this = whole;
}

std::string UIHelper::FormatNumberDelta(BigNumber value) { return (value < 0 ? "" : "+") + value.ToString(); }
std::string UIHelper::FormatNumberAbs(BigNumber value) { return (value < 0 ? -value : value).ToString(); }

std::string TextForm<BigNumber>::Write(BigNumber number) {
    char text[32];
    // Without a precision, to_chars writes the shortest text that reads back as the same float.
    auto [end, error] = std::to_chars(text, text + sizeof text, number.base);
    return std::string(text, end) + number.ShortGrade();
}

bool TextForm<BigNumber>::Read(std::string_view text, BigNumber& number) {
    float base = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), base);
    // Whatever follows the number must be a complete suffix, so "1,5" fails on ",5". For "K" alone
    // the suffix is valid and only `error` tells that the number is absent.
    std::optional<int32_t> grade = ParseShortGrade(text.substr(end - text.data()));
    if (error != std::errc() || !std::isfinite(base) || !grade) return false;
    // Both ways normalise, so "0.5M" is kept as 499.99997 at grade 1. `number` is untouched when
    // reading fails.
    number = *grade == 0 ? BigNumber(base) : BigNumber(base, *grade).CorrectGrade();
    return true;
}

}  // namespace dawn

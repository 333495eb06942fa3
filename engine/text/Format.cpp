/*
 * Writes numbers by a pattern and a culture, puts them into texts, and reads numbers back. Whole
 * and real numbers both become a Decimal, so that WriteDecimal alone does the rounding, padding
 * and grouping. Fill hands each value what follows the colon of its place as a pattern. A bad
 * pattern or a place without a value throws FormatError, while text that is no number gives an
 * empty optional.
 */
#include "engine/text/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <system_error>

#include "engine/base/Errors.h"
#include "engine/text/Text.h"

namespace dawn {

namespace {

// 0.DIGITS times ten to the power of `point`, without zeros at the end. Zero has no digits.
struct Decimal {
    bool negative = false;
    std::string digits;
    // 12.5 is "125" with point 2, 0.05 is "5" with point -1, and 1200 is "12" with point 4.
    int point = 0;

    // Places before and after the digits read as '0', which gives WriteDecimal its padding on both
    // sides.
    char DigitAt(int place) const {
        return place >= 0 && place < static_cast<int>(digits.size()) ? digits[static_cast<size_t>(place)] : '0';
    }

    // Halves go away from zero.
    void RoundTo(int decimals) {
        // The count of digits that stay. 12.345 to two decimals keeps 2 + 2 = 4, and the '5' after
        // them makes it 12.35. Below zero, the number is less than half of the last place and
        // vanishes.
        int kept = point + decimals;
        if (kept >= static_cast<int>(digits.size())) return;
        bool up = kept >= 0 && DigitAt(kept) >= '5';
        digits.resize(static_cast<size_t>(std::max(kept, 0)));
        // Going up, nines at the end would turn to zeros and carry, so they are dropped and the
        // digit before them is raised. Otherwise only zeros are dropped, as Decimal has none at
        // the end.
        char last = up ? '9' : '0';
        while (!digits.empty() && digits.back() == last) digits.pop_back();
        if (!up) return;
        // All were nines: 9.99 to one decimal loses both kept digits and becomes "1" with point 2,
        // which is 10.
        if (digits.empty()) {
            digits = "1";
            ++point;
        } else {
            ++digits.back();
        }
    }
};

// How many digits stand before and after the point.
struct NumberPattern {
    int whole = 0;
    int leastDecimals = 0, mostDecimals = 0;
    bool grouped = false;
};

NumberPattern ReadPattern(std::string_view pattern) {
    // The pattern must not be empty; WriteDecimal asks before it calls.
    char kind = pattern[0];
    if (kind == 'N' || kind == 'F' || kind == 'D') {
        // A letter alone means two decimals, or one digit for D. Anything after it that is no
        // number becomes -1 and ends at the throw below.
        int figure = ParseInt(pattern.substr(1)).value_or(pattern.size() > 1 ? -1 : kind == 'D' ? 1 : 2);
        if (figure >= 0 && figure < 100) {
            if (kind == 'D') return {.whole = figure};
            return {.whole = 1, .leastDecimals = figure, .mostDecimals = figure, .grouped = kind == 'N'};
        }
    } else if (pattern.find_first_not_of("0#.") == std::string_view::npos) {
        std::string_view whole = pattern.substr(0, pattern.find('.'));
        std::string_view decimals = pattern.substr(std::min(whole.size() + 1, pattern.size()));
        if (decimals.find('.') == std::string_view::npos) {
            // The first '0' before the point and the last one after it set what is always written:
            // "#0.0#" gives one whole digit and one to two decimals. Without a '0' both come out
            // as 0.
            return {.whole = static_cast<int>(whole.size() - std::min(whole.find('0'), whole.size())),
                    .leastDecimals = static_cast<int>(decimals.rfind('0') + 1),
                    .mostDecimals = static_cast<int>(decimals.size())};
        }
    }
    throw FormatError("no pattern of a number: " + std::string(pattern));
}

void WriteDecimal(std::string& out, Decimal number, std::string_view patternText, const Culture& culture) {
    int allDecimals = std::max(static_cast<int>(number.digits.size()) - number.point, 0);
    NumberPattern pattern{.whole = 1, .mostDecimals = allDecimals};
    if (!patternText.empty()) {
        pattern = ReadPattern(patternText);
        number.RoundTo(pattern.mostDecimals);
    }

    // Asked after rounding, so -0.001 with two decimals is written as 0.00 without a sign.
    if (number.negative && !number.digits.empty()) out += '-';
    int wholeDigits = std::max(number.digits.empty() ? 0 : number.point, pattern.whole);
    for (int left = wholeDigits; left > 0; --left) {
        out += number.DigitAt(number.point - left);
        // `left` counts the digit just written, so 1234567 gets its separators at 7 and 4, and
        // none after the last digit.
        if (pattern.grouped && left > 1 && left % 3 == 1) out += culture.groupSeparator;
    }
    // Digits minus point is how many decimals the number has; it is negative for 1200, where the
    // least number applies.
    int decimals =
        std::clamp(static_cast<int>(number.digits.size()) - number.point, pattern.leastDecimals, pattern.mostDecimals);
    if (decimals > 0) out += culture.decimalPoint;
    for (int i = 0; i < decimals; ++i) out += number.DigitAt(number.point + i);
}

template <class Real>
void WriteAnyReal(std::string& out, Real value, std::string_view pattern, const Culture& culture) {
    if (!std::isfinite(value)) {
        out += std::isnan(value) ? "NaN" : value > 0 ? "∞" : "-∞";
        return;
    }
    // The shortest digits that stand for this very number, as d.ddde+xx.
    char text[32];
    // The sign is kept apart, and 32 characters are more than the longest double takes. As
    // rounding works on these digits, 2.675 to two decimals becomes 2.68, though the stored double
    // is slightly less.
    char* end = std::to_chars(text, std::end(text), std::abs(value), std::chars_format::scientific).ptr;
    char* exponent = std::find(text, end, 'e');
    Decimal number{.negative = std::signbit(value), .digits = std::string(text, exponent)};
    std::erase(number.digits, '.');
    // from_chars takes a minus but no plus, so the plus is skipped.
    std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, number.point);
    // Here one digit stands before the point, in Decimal none: 1.25e+01 becomes "125" with point
    // 2.
    ++number.point;
    while (!number.digits.empty() && number.digits.back() == '0') number.digits.pop_back();
    if (number.digits.empty()) number.point = 0;
    WriteDecimal(out, std::move(number), pattern, culture);
}

std::string_view Trim(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return text;
}

template <class Number>
std::optional<Number> Parse(std::string_view text) {
    // from_chars refuses a leading plus, so it is taken off, except in "+-5", which has to stay
    // wrong.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up: "12x" gives nothing, and neither does a number too large for
    // the type.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace

void FormatValue::WriteLiteral(std::string& out, const void* text, std::string_view, const Culture&) {
    if (text) out += static_cast<const char*>(text);
}

void FormatValue::WriteWhole(std::string& out, uint64_t size, bool negative, std::string_view pattern,
                             const Culture& culture) {
    std::string digits = std::to_string(size);
    // Taken before the zeros go, as they still count for the size.
    int point = static_cast<int>(digits.size());
    while (!digits.empty() && digits.back() == '0') digits.pop_back();
    WriteDecimal(out, {negative, std::move(digits), point}, pattern, culture);
}

void FormatValue::WriteReal(std::string& out, float value, std::string_view pattern, const Culture& culture) {
    WriteAnyReal(out, value, pattern, culture);
}
void FormatValue::WriteReal(std::string& out, double value, std::string_view pattern, const Culture& culture) {
    WriteAnyReal(out, value, pattern, culture);
}

std::string ToText(FormatValue value, std::string_view pattern, const Culture& culture) {
    std::string out;
    value.AppendTo(out, pattern, culture);
    return out;
}

std::string Fill(const Culture& culture, std::string_view text, std::initializer_list<FormatValue> values) {
    std::string out;
    for (size_t at = 0; at < text.size(); ++at) {
        char c = text[at];
        if (c != '{' && c != '}') {
            out += c;
            continue;
        }
        if (text.substr(at + 1).starts_with(c)) {
            out += c;
            ++at;
            continue;
        }
        size_t end = text.find('}', at + 1);
        // A single '}' or a '{' that is never closed gives an empty place, which has no index and
        // so throws below.
        std::string_view place = c == '{' && end != text.npos ? text.substr(at + 1, end - at - 1) : "";
        std::string_view index = place.substr(0, place.find(':'));
        // -1 becomes the largest size_t, so one comparison catches a missing, a negative and a too
        // large index.
        size_t which = static_cast<size_t>(ParseInt(index).value_or(-1));
        if (which >= values.size()) throw FormatError("no value for a place in: " + std::string(text));
        // In "{0:N2}" the pattern is "N2"; without a colon the start is held at the end of the
        // place and the pattern is empty.
        values.begin()[which].AppendTo(out, place.substr(std::min(index.size() + 1, place.size())), culture);
        at = end;
    }
    return out;
}

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(Trim(text)); }

std::optional<float> ParseFloat(std::string_view text, const Culture& culture) {
    // Separators go before the decimal point is replaced: where "1.234,5" is written, the other
    // order would remove the new point as well.
    std::string plain = ReplaceAll(std::string(Trim(text)), culture.groupSeparator, "");
    std::optional<float> number = Parse<float>(ReplaceAll(std::move(plain), culture.decimalPoint, "."));
    // from_chars also reads "inf" and "nan", which are not wanted here.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

}  // namespace dawn

/*
 * Converts texts between notations: names for analytics, Roman numerals, clock digits, and UTF-8
 * to and from other byte forms. The functions stand alone and share no state, apart from one table
 * of clock texts that is built once.
 */
#include "framework/core/StringExtensions.h"

#include <utility>

#include "engine/base/Errors.h"
#include "engine/text/Text.h"

namespace dawn {

std::string ConvertToUnderscore(std::string_view name) {
    std::string result;
    for (char c : name) {
        bool upper = c >= 'A' && c <= 'Z';
        // Each capital gets its own underscore, except at the start: "ABTest" becomes "a_b_test".
        if (upper && !result.empty()) result += '_';
        result += upper ? static_cast<char>(c - 'A' + 'a') : c;
    }
    return result;
}

std::string_view SubstringBefore(std::string_view text, char mark) { return text.substr(0, text.find(mark)); }
// Without the mark, rfind gives npos, and adding 1 wraps it to 0, so the whole text comes back.
// Both views point into the caller's text and must not outlive it.
std::string_view SubstringAfter(std::string_view text, char mark) { return text.substr(text.rfind(mark) + 1); }

std::string ToRoman(int number) {
    static constexpr std::pair<int, const char*> symbols[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string roman;
    if (number >= 4000) return roman;
    // Takes the largest value that still fits, so the pairs must stay in falling order: 1994 takes
    // M, leaving 994, then CM, 94, XC, 4 and IV. For 0 and below nothing fits, and the text stays
    // empty.
    for (auto [value, symbol] : symbols) {
        for (; number >= value; number -= value) roman += symbol;
    }
    return roman;
}

const std::string& StringsFrom00To59(int index) {
    static const std::vector<std::string> all = [] {
        std::vector<std::string> texts;
        for (int i = 0; i < 60; ++i) texts.push_back((i < 10 ? "0" : "") + std::to_string(i));
        return texts;
    }();
    if (index < 0 || index >= 60) throw IndexError("no clock shows " + std::to_string(index));
    return all[static_cast<size_t>(index)];
}

std::string ToBytesArrayUnicode(std::string_view text) {
    std::string bytes;
    // The unit 0x20AC becomes the bytes AC 20.
    for (char16_t unit : ToUtf16(text)) bytes += {static_cast<char>(unit & 255), static_cast<char>(unit >> 8)};
    return bytes;
}

std::string ToStringUnicode(std::string_view bytes) {
    // Goes through uint8_t, because a signed char of 0x80 or more would spread its sign over the
    // upper byte.
    const auto at = [bytes](size_t i) { return static_cast<uint8_t>(bytes[i]); };
    std::u16string units;
    for (size_t i = 0; i + 1 < bytes.size(); i += 2) units += static_cast<char16_t>(at(i) | at(i + 1) << 8);
    if (bytes.size() % 2 != 0) units += u'\uFFFD';  // half a unit
    return FromUtf16(units);
}

std::string ToStringASCII(std::string bytes) {
    for (char& byte : bytes) {
        if (static_cast<uint8_t>(byte) >= 0x80) byte = '?';
    }
    return bytes;
}

}  // namespace dawn

#include "framework/core/StringExtensions.h"

#include <utility>

namespace dawn {

std::string ConvertToUnderscore(std::string_view name) {
    std::string result;
    for (char c : name) {
        bool upper = c >= 'A' && c <= 'Z';
        if (upper && !result.empty()) result += '_';
        result += upper ? static_cast<char>(c - 'A' + 'a') : c;
    }
    return result;
}

std::string_view SubstringBefore(std::string_view text, char mark) { return text.substr(0, text.find(mark)); }
std::string_view SubstringAfter(std::string_view text, char mark) { return text.substr(text.rfind(mark) + 1); }

std::string ToRoman(int number) {
    static constexpr std::pair<int, const char*> symbols[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string roman;
    if (number >= 4000) return roman;
    for (auto [value, symbol] : symbols) {
        for (; number >= value; number -= value) roman += symbol;
    }
    return roman;
}

}  // namespace dawn

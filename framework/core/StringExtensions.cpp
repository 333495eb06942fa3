#include "framework/core/StringExtensions.h"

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

}  // namespace dawn

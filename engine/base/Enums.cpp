#include "engine/base/Enums.h"

#include <algorithm>
#include <charconv>

namespace dawn {

std::string NameOf(std::span<const EnumName> names, int64_t value) {
    for (const EnumName& entry : names) {
        if (entry.value == value) return std::string(entry.name);
    }
    return std::to_string(value);
}

std::optional<int64_t> ParseEnum(std::span<const EnumName> names, std::string_view text) {
    for (const EnumName& entry : names) {
        if (entry.name == text) return entry.value;
    }
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::vector<int64_t> ValuesOf(std::span<const EnumName> names) {
    std::vector<int64_t> values;
    for (const EnumName& entry : names) values.push_back(entry.value);
    std::stable_sort(values.begin(), values.end(),
                     [](int64_t a, int64_t b) { return static_cast<uint64_t>(a) < static_cast<uint64_t>(b); });
    values.erase(std::unique(values.begin(), values.end()), values.end());
    return values;
}

}  // namespace dawn

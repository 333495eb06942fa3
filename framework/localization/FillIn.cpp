/*
 * Replaces bracketed names in one pass from left to right; values go straight to the result, which
 * is never scanned.
 */
#include "framework/localization/FillIn.h"

#include "engine/base/OrderedMap.h"

namespace dawn {

std::string FillIn(std::string_view text, const Callback<std::optional<std::string>(std::string_view name)>& valueOf) {
    std::string filled;
    OrderedMap<std::string_view, std::string> values;  // asked for once, however often it stands there
    while (true) {
        const size_t open = text.find_first_of("{[");
        filled += text.substr(0, open);
        if (open == text.npos) return filled;
        text.remove_prefix(open);

        const size_t close = text.find(text[0] == '{' ? '}' : ']');
        // A bracket that is never closed gives a name of one character, which is copied as plain
        // text.
        const std::string_view name = text.substr(0, close == text.npos ? 1 : close + 1);
        if (name.size() > 1 && !values.Contains(name)) {
            if (const auto value = valueOf(name)) values.Set(name, *value);
        }
        const std::string* value = values.Find(name);
        filled += value ? *value : text.substr(0, 1);
        // Without a value only the bracket is passed, so "[x {k}]" still gets its "{k}" filled.
        text.remove_prefix(value ? name.size() : 1);
    }
}

}  // namespace dawn

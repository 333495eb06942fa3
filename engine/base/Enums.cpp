/*
 * Translates between the names and numbers of enumerations by walking a table of entries, where
 * the first match wins. Open enumerations register their tables here by name and fill them entry
 * by entry. A refused entry leaves a sentence in one list of clashes that all tables share.
 */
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
    // The number need not belong to an entry, but it must fill the whole text: "-3" gives -3,
    // while "12a" or a number too big for int64_t gives nothing.
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::vector<int64_t> ValuesOf(std::span<const EnumName> names) {
    std::vector<int64_t> values;
    for (const EnumName& entry : names) values.push_back(entry.value);
    // Negative numbers come last when taken as unsigned: {5, -1, 0, 5} ends up as 0, 5, -1.
    // Sorting also brings equal values together, which unique needs.
    std::stable_sort(values.begin(), values.end(),
                     [](int64_t a, int64_t b) { return static_cast<uint64_t>(a) < static_cast<uint64_t>(b); });
    values.erase(std::unique(values.begin(), values.end()), values.end());
    return values;
}

namespace {
// Made at first use, since tables may register while static variables of other files are still
// being initialised.
std::vector<OpenNames*>& Tables() {
    static std::vector<OpenNames*> tables;
    return tables;
}
std::vector<std::string>& FoundClashes() {
    static std::vector<std::string> clashes;
    return clashes;
}
}  // namespace

OpenNames::OpenNames(std::string_view ofWhat) : ofWhat(ofWhat) { Tables().push_back(this); }

OpenNames* OpenNames::Find(std::string_view ofWhat) {
    const auto found = std::ranges::find_if(Tables(), [&](const OpenNames* each) { return each->ofWhat == ofWhat; });
    return found == Tables().end() ? nullptr : *found;
}

const std::vector<std::string>& OpenNames::Clashes() { return FoundClashes(); }

bool OpenNames::Add(std::string_view name, int64_t value) {
    for (const EnumName& other : names) {
        if (other.name == name && other.value == value) return true;
        // Past this line exactly one of the two matches, as when Heat claims 5 and Sandstorm
        // already has it.
        if (other.name != name && other.value != value) continue;
        FoundClashes().push_back(ofWhat + ": " + std::string(name) + " claims the number " + std::to_string(value) +
                                 ", and " + std::string(other.name) + " has the number " + std::to_string(other.value));
        return false;
    }
    // The entry views the copy in `texts`, a deque, whose elements stay put as it grows. A span
    // taken from All() earlier may dangle after this.
    names.push_back({texts.emplace_back(name), value});
    return true;
}

bool OpenNames::Add(std::initializer_list<EnumName> more) {
    // Counting visits every entry, so one clash doesn't keep the later ones out.
    return std::ranges::count_if(more, [this](const EnumName& each) { return !Add(each.name, each.value); }) == 0;
}

}  // namespace dawn

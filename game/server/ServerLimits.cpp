/*
 * Bounds what a server's answer may hold, in two steps. A count on the raw text tells before
 * parsing whether there are too many values; after parsing, a recursive copy shortens long texts
 * and lists. The limit comes from the name of the field a value stands in, and one flag gathers
 * whether anything was dropped.
 */
#include "game/server/ServerLimits.h"

#include <algorithm>
#include <string_view>

#include "engine/text/Text.h"

namespace dawn {

namespace {

constexpr size_t LongestName = 100, LongestText = 2000;  // in letters

// By the name of the field. What isn't written by people or as JSON is a name, an id or a number.
size_t LongestIn(std::string_view field) {
    static constexpr std::string_view texts[] = {"text", "description", "news", "data"};
    return std::ranges::count(texts, field) ? LongestText : LongestName;
}
size_t MostIn(std::string_view field) {
    constexpr size_t page = 250;  // of a leaderboard
    return field == "actions" ? MostActions : field == "events" ? MostClanEvents : page;
}

// size() counts bytes while the limit is in letters. A text with no more bytes than that cannot
// have more letters, so it stays whole.
std::string Cut(const std::string& text, size_t longest) {
    return text.size() <= longest ? text : Substring(text, 0, longest);
}

Json Limited(const Json& said, std::string_view field, bool& isCut) {
    switch (said.GetKind()) {
        case Json::Kind::Text: {
            std::string text = Cut(said.AsText(), LongestIn(field));
            isCut |= text.size() < said.AsText().size();
            return text;
        }
        case Json::Kind::List: {
            const size_t count = std::min(said.Count(), MostIn(field));
            isCut |= count < said.Count();
            Json list = Json::List();
            // Items inherit the name of their list, so each text in a list called "news" may have
            // 2000 letters.
            for (size_t i = 0; i < count; ++i) list.Add(Limited(said[i], field, isCut));
            return list;
        }
        case Json::Kind::Object: {
            Json object = Json::Object();
            for (size_t i = 0; i < said.Count(); ++i)
                object.Add(said.NameAt(i), Limited(said[i], said.NameAt(i), isCut));
            return object;
        }
        default: return said;
    }
}

}  // namespace

bool HasTooManyValues(std::string_view json) {
    constexpr ptrdiff_t most = 50'000;  // a full wall of nothing but commas has 32,000
    // Separators inside texts count too, so the number is an estimate made without parsing:
    // [1,2,3] gives 3.
    return std::ranges::count_if(json, [](char each) { return each == ',' || each == '[' || each == '{'; }) > most;
}

// The outermost value has no name, so a bare list keeps its first 250 items.
Json WithinLimits(const Json& answer, bool& isCut) { return Limited(answer, "", isCut); }

std::string LimitedText(const std::string& text) { return Cut(text, LongestText); }

}  // namespace dawn

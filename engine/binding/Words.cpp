/*
 * Splits an identifier into lower-case words and puts them together again as a subject, a readable
 * caption or a key. The three differ in which of the words in `kinds` they drop and in how they
 * join the rest.
 */
#include "engine/binding/Words.h"

#include <algorithm>
#include <cctype>

namespace dawn {

namespace {

// Must be lower case, as the split words are. A word added here changes subjects, captions and
// keys alike.
constexpr std::string_view kinds[] = {"button",   "text",      "label",   "icon",    "image",  "picture", "object",
                                      "root",     "panel",     "parent",  "group",   "toggle", "slider",  "skin",
                                      "switcher", "container", "holder",  "handler", "elem",   "element", "info",
                                      "screen",   "popup",     "caption", "loader",  "sprite", "avatar",  "portrait",
                                      "bar",      "state",     "field",   "input",   "badge",  "invoker", "bubble"};

bool IsKind(const std::string& word) { return std::ranges::find(kinds, word) != std::end(kinds); }

}  // namespace

// A capital starts a word after a small letter or digit, or when a small letter follows it:
// "HTTPServer" gives "http" and "server", "level2Up" gives "level2" and "up". Other characters
// separate words, and a trailing one leaves an empty word that is erased at the end.
Words::Words(std::string_view name) {
    bool wasLower = false;
    for (size_t i = 0; i < name.size(); ++i) {
        const char c = name[i];
        if (!std::isalnum(static_cast<unsigned char>(c))) {
            wasLower = false;
            if (!all.empty() && !all.back().empty()) all.emplace_back();
            continue;
        }
        const bool isUpper = std::isupper(static_cast<unsigned char>(c)) != 0;
        const bool endsCapitals =
            isUpper && i + 1 < name.size() && std::islower(static_cast<unsigned char>(name[i + 1]));
        if (all.empty() || (isUpper && (wasLower || endsCapitals) && !all.back().empty())) all.emplace_back();
        all.back() += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
        wasLower = !isUpper;
    }
    std::erase(all, "");
}

bool Words::Has(std::initializer_list<std::string_view> any) const {
    return std::ranges::any_of(all, [&](const std::string& word) { return std::ranges::find(any, word) != any.end(); });
}

bool Words::EndsWith(std::initializer_list<std::string_view> any) const {
    return std::ranges::find(any, Last()) != any.end();
}

// Drops kind words wherever they stand, so "iconButton" gives an empty subject.
std::string Words::Subject() const {
    std::string subject;
    for (const std::string& word : all) {
        if (!IsKind(word)) subject += subject.empty() ? word : "." + word;
    }
    return subject;
}

// Drops kind words from the end alone and keeps the first word: "iconButton" gives "Icon".
std::string Words::Readable() const {
    size_t count = all.size();
    while (count > 1 && IsKind(all[count - 1])) --count;
    std::string text;
    for (size_t i = 0; i < count; ++i) text += (i > 0 ? " " : "") + all[i];
    if (!text.empty()) text[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(text[0])));
    return text;
}

std::string Words::Key() const {
    size_t count = all.size();
    while (count > 1 && IsKind(all[count - 1])) --count;
    std::string key;
    for (size_t i = 0; i < count; ++i) {
        key += all[i];
        // The word just added begins at the new length minus its own: 15 - 8 = 7 in
        // "restorePurchase".
        if (i > 0)
            key[key.size() - all[i].size()] = static_cast<char>(std::toupper(static_cast<unsigned char>(all[i][0])));
    }
    return key;
}

}  // namespace dawn

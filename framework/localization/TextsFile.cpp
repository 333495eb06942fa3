/*
 * Turns a translators' file into a list of keys with their texts by language. ReadTexts cuts off
 * one line at a time, trims it and sorts it by its first characters, while a pointer to the text
 * read last lets set-in lines extend it.
 */
#include "framework/localization/TextsFile.h"

#include <algorithm>

namespace dawn {

namespace {

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r";
    size_t first = text.find_first_not_of(blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string_view TakeLine(std::string_view& text) {
    std::string_view line = text.substr(0, text.find('\n'));
    // The last line may have no line break: for "ab" the size is 2, and removing 3 would be
    // undefined.
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    return line;
}

}  // namespace

std::vector<Translations> ReadTexts(std::string_view text, const Callback<void(int line)>& onUnreadable) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());

    std::vector<Translations> all;
    std::string* last = nullptr;
    for (int number = 1; !text.empty(); ++number) {
        const std::string_view line = TakeLine(text);
        const std::string_view said = Trimmed(line);
        const size_t colon = said.find(':');
        if (said.empty() || said.starts_with("//")) continue;
        if (last && (line[0] == ' ' || line[0] == '\t')) {
            *last += "\n" + std::string(said);
        } else if (said.starts_with('{') && said.find('}') == said.size() - 1) {
            all.push_back({std::string(said), number});
            // A set-in line after a key must not extend the text of the key before, and push_back
            // may have moved that text anyway.
            last = nullptr;
        } else if (!all.empty() && colon == 2) {
            last = &all.back().texts[std::string(said.substr(0, colon))];
            *last = Trimmed(said.substr(colon + 1));
        } else {
            onUnreadable(number);
        }
    }
    return all;
}

}  // namespace dawn
